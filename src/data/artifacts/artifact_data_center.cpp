/*
 * Keeps the player's artifacts and fragment stacks in step with the server's answers and publishes
 * what has changed. Full lists and updates of artifacts end in the same sort, dots and
 * publication. The answers to advancing and inheriting carry no result that is used here: they set
 * flags, and the modified record that follows is matched against them in ModifyArtifact. A flag
 * therefore has to be set before that record comes. While advingPlaying is set, the success screen
 * of a new grade is put off, and its two records wait in the state until ShowHeldAdvance.
 */
#include "data/artifacts/artifact_data_center.h"

#include <memory>

#include "core/lifetime.h"
#include "data/bag/bag_dots.h"
#include "data/dots/dots.h"
#include "data/feedback/feedback_data_center.h"
#include "data/heroes/hero_dots.h"
#include "data/items/after_rewards.h"
#include "data/login_timers.h"
#include "data/missing_rows.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/ArtifactAutoSaveSuccinctConf.h"
#include "data_types/ArtifactAutoShengjiButtonUpdate.h"
#include "data_types/ArtifactData.h"
#include "data_types/ArtifactInherit.h"
#include "data_types/ArtifactInheritTip.h"
#include "data_types/ArtifactStrengthen.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/ArtifactAdvanceSuccessPanel.h"
#include "panels/ArtifactInheritanceInfoPanel.h"
#include "panels/ArtifactInheritancePanel.h"
#include "protocol/answers.h"
#include "tables/rows/artifacts.h"

namespace game {
namespace {

PerLogin<ArtifactState> artifact_state;

void SortAndPublishArtifacts() {
  // The order depends on grade, hero and levels, all of which an update may change, so the bag is
  // sorted again before anyone is told to read it.
  artifact_state->artifactInBag.SortBy(&ArtifactDataInfo::Order);
  TouchDots(HeroDots::HeroHasStrongEquip);
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Publish(EmDataType::ArtifactData);
}

void ShowAdvance(const Shared<ArtifactData>& before, const Shared<ArtifactData>& after) {
  // Cleared on both paths, so that one advance answer leads to one success screen. While the
  // screen is held back, a further advance would overwrite the waiting pair.
  artifact_state->isAdvance = false;
  if (!artifact_state->advingPlaying) return Open(panels::ArtifactAdvanceSuccessPanel, before, after);
  artifact_state->oldDataCache = before;
  artifact_state->newDataCache = after;
}

bool IsOlder(const Shared<ArtifactData>& record, const Shared<ArtifactData>& held) {
  // Equal serial numbers do not count as older, so a record sent twice is applied twice. A missing
  // record on either side is not older, either.
  return record && held && record->serialNumber < held->serialNumber;
}

// False if the record is older than the one that is held.
bool ModifyArtifact(const Shared<ArtifactData>& record) {
  // Lives outside the callback because the caller needs the verdict. It stays false if the
  // callback never runs, so an unknown key is not reported as stale.
  bool is_stale = false;
  artifact_state->artifactInBag.Patch(record->artifactKey, [&](ArtifactDataInfo& held) {
    is_stale = is_stale || IsOlder(record, held.artifactBagInfo);
    if (is_stale) return;
    // The record is replaced as a whole and not edited, which keeps the old one intact for the
    // comparison below, the success screen and the listeners.
    const Shared<ArtifactData> before = std::exchange(held.artifactBagInfo, record);
    // Only a higher grade uses up the flag. From grade 3 to 4 the screen is due; a change that
    // leaves the grade at 3 lets the flag wait for a later record.
    if (artifact_state->isAdvance && before->artifactGrade < record->artifactGrade)
      ShowAdvance(before, record);
    Publish(EmDataType::ArtifactStrengthen, {before, record});
    // An artifact in its initial state is passed over, so the event names one that has something
    // to show. The flag is not cleared here but by EndInheritance.
    if (artifact_state->isInheritance && !ArtifactDataCenter::CheckIsInitArtifact(held))
      Publish(EmDataType::ArtifactInherit, {record});
  });
  return !is_stale;
}

// The server changes a stack that it has told of, and never adds it again. If it does, that is reported.
void AddFragments(const Shared<ArtifactFragmentBean>& record) {
  auto& stacks = artifact_state->artifactDebrisList;
  // For a key that is already held, the stack and its count stay as they are.
  if (!stacks.Find(record->key)) return stacks.Append(ArtifactDataCenter::MakeFragmentStack(record));
  FeedbackDataCenter::OnLinePatchLogMethod({"roleKey", Join(RoleDataCenter::Info().roleKey), "servID",
                                            Join(RolePort::Get().ServerId()), "Artifactkey",
                                            Join(record->key)});
}

void GC_Show_Artifact_List(const Shared<GC_Show_Artifact_List_Msg>& msg) {
  ArtifactDataCenter::ReceiveArtifactInBag(ItemsOf(msg->showArtifactList));
}

void GC_UpDate_Artifact_List(const Shared<GC_UpDate_Artifact_List_Msg>& msg) {
  ArtifactDataCenter::UpdateArtifactInBag(ItemsOf(msg->updateArtifactList), msg->statusType);
}

void GC_Advance_Artifact(const Shared<GC_Advance_Artifact_Msg>&) { artifact_state->isAdvance = true; }

void GC_Transmit_Artifact(const Shared<GC_Transmit_Artifact_Msg>&) {
  artifact_state->isInheritance = true;
  ArtifactDataCenter::TellOfInheritance();
  CloseLocalPanel(panels::ArtifactInheritancePanel);
  CloseLocalPanel(panels::ArtifactInheritanceInfoPanel);
}

void GC_Artifact_Auto_Succinct_Conf_Change(const Shared<GC_Artifact_Auto_Succinct_Conf_Change_Msg>&) {
  Publish(EmDataType::ArtifactAutoSaveSuccinctConf, {ArtifactRefineMode::AUTOMATIC});
  Publish(EmDataType::ArtifactAutoShengjiButtonUpdate, {ArtifactRefineMode::AUTOMATIC});
}

const AnswerHandlers kArtifactHandlers{GC_Show_Artifact_List,
                                       GC_UpDate_Artifact_List,
                                       GC_Advance_Artifact,
                                       GC_Transmit_Artifact,
                                       GC_Artifact_Auto_Succinct_Conf_Change,
                                       ArtifactDataCenter::ReceiveStrengthenResult,
                                       ArtifactDataCenter::OnArtifactDebrisListReceived};

}  // namespace

ArtifactState& ArtifactDataCenter::State() { return *artifact_state; }

void ArtifactDataCenter::ShowHeldAdvance() {
  // Lifted before anything else, so that later grades open their screen at once. Taking both
  // records out of the state means that a second call finds nothing to show.
  artifact_state->advingPlaying = false;
  const auto before = std::exchange(artifact_state->oldDataCache, nullptr);
  const auto after = std::exchange(artifact_state->newDataCache, nullptr);
  if (!before || !after) return;
  // The timer's function owns RewardsHeld first and the completion callback shares it before the
  // function is gone. It thus lasts without a gap from this call until the panel has opened.
  StartLoginTimer("ArtifactAdvance", 0, [=, held = std::make_shared<RewardsHeld>()] {
    const auto opening =
        OpenIn(UIPanelManagerLocal::Instance(), panels::ArtifactAdvanceSuccessPanel, before, after);
    opening.OnCompleted([held] {});  // by then the screen holds them
  });
}

void ArtifactDataCenter::ReceiveArtifactInBag(Records records) {
  ArtifactList artifacts;
  for (const auto& record : records) artifacts.push_back(MakeArtifact(record));
  State().artifactInBag.Replace(std::move(artifacts));
  SortAndPublishArtifacts();
}

void ArtifactDataCenter::UpdateArtifactInBag(Records records, int32_t statusType) {
  for (const auto& record : records) {
    if (statusType == updateDelete) State().artifactInBag.Remove(record->artifactKey);
    if (statusType == updateAdd) State().artifactInBag.Append(MakeArtifact(record));
    // A stale record ends the update here, before the sort and the publication.
    if (statusType == updateModify && !ModifyArtifact(record)) return;
  }
  SortAndPublishArtifacts();
}

void ArtifactDataCenter::OnArtifactDebrisListReceived(const Shared<GC_Update_ArtifactFragment_Msg>& msg) {
  for (const auto& record : ItemsOf(msg->artifactFragmentBean)) {
    if (record->statusType == updateDelete) State().artifactDebrisList.Remove(record->key);
    if (record->statusType == updateAdd) AddFragments(record);
    // Unlike artifacts, whose whole message has one status, each fragment record carries its own,
    // so one message can mix removals, additions and changes.
    if (record->statusType != updateModify) continue;
    State().artifactDebrisList.Patch(record->key, [&](ArtifactDebrisData& stack) {
      // The new values are copied into the bean that is held, whereas an artifact gets a new
      // record. Since canCompound is derived from the count, it has to be worked out again after
      // each change.
      stack.stackRecord->artifactFragmentId = record->artifactFragmentId;
      stack.stackRecord->count = record->count;
      UpdateCanCompound(stack);
    });
  }
  TouchDots(CheckBagDots);
  Publish(EmDataType::FRAGMENT_IN_SLOT);
}

void ArtifactDataCenter::ReceiveStrengthenResult(const Shared<GC_Streng_Artifact_Msg>& msg) {
  State().strengthenArtifactCrit = msg;
}

void ArtifactDataCenter::TellOfInheritance() { Publish(EmDataType::ArtifactInheritTip, {1}); }

Shared<ArtifactDataInfo> ArtifactDataCenter::MakeArtifact(const Shared<ArtifactData>& record) {
  auto artifact = MakeShared<ArtifactDataInfo>();
  artifact->artifactBagInfo = record;
  // An id that the table lacks still gives an artifact, only with a null row, so readers of
  // artifactTempVO have to check it.
  artifact->artifactTempVO = RowLoggedOnce<ArtifactTemplateVO>(record->artifactId);
  return artifact;
}

Shared<ArtifactDebrisData> ArtifactDataCenter::MakeFragmentStack(const Shared<ArtifactFragmentBean>& record) {
  auto stack = MakeShared<ArtifactDebrisData>();
  stack->stackRecord = record;
  stack->debrisTemplate = RowLoggedOnce<ArtifactFragmentTemplateVO>(record->artifactFragmentId);
  UpdateCanCompound(*stack);
  return stack;
}

void ArtifactDataCenter::UpdateCanCompound(ArtifactDebrisData& stack) {
  // Exactly the needed count is enough: 50 of 50 will do and 49 will not. Without a row the need
  // is unknown and the answer is false.
  stack.canCompound = stack.debrisTemplate && stack.stackRecord->count >= stack.debrisTemplate->synthesis;
}

}  // namespace game
