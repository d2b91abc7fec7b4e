/*
 * Keeps the client's picture of the artifact crystal: the baseline artifacts, the slots and how
 * many of them are unlocked. The init answer stores the raw keys and records and builds both
 * working lists from them; later answers only patch the slots or the unlocked count. The questions
 * about slots go to the shared crystal helpers with this state as their argument. The red dot
 * combines all of it, so it can only be worked out once both lists are built.
 */
#include "data/resonance/artifact_crystal.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/dots/dots.h"
#include "data/publish.h"
#include "data_types/ResonanceArtifactBuySlot.h"
#include "data_types/ResonanceArtifactInit.h"
#include "data_types/ResonanceArtifactOperate.h"
#include "enums/red_points.h"
#include "protocol/answers.h"

namespace game {
namespace {

using ArtifactCrystal = ArtifactResonanceCrystalDataCenter;

PerLogin<ArtifactCrystalState> artifact_crystal;

void BuildBaselineArtifacts() {
  using Baseline = ResonanceCrystalBaselineArtifactData;
  auto& baseline = artifact_crystal->BaselineArtifactList;
  baseline.clear();
  // Every key gets an entry, even if its artifact is not found. The length of the list therefore
  // matches the number of keys, which JudgeBaselineArtifactNumIsReached counts on.
  for (const int64_t key : artifact_crystal->BaselineArtifactKeyList) {
    baseline.push_back(MakeShared<Baseline>());
    baseline.back()->artifactData = ArtifactDataCenter::GetArtifactByKey(key);
    if (!baseline.back()->artifactData)
      LogInfo("ResonanceCrystalBaselineArtifactData() artifactData is null,key = ", key);
  }
  // From here on positions follow the sorted order, not the order of the keys in the answer.
  // GetBaselineArtifactData counts in this sorted list.
  crystal::SortBaseline(baseline, &Baseline::GetArtifactLevel, &Baseline::GetArtifactKey);
}

void BuildArtifactSlots() {
  // Only logged: the number of slots comes from the settings row below, not from this table.
  if (crystalArtifactPositionTemplateDataCenter::All().empty())
    LogInfo("ArtifactResonanceCrystalDataCenter GetAllSlotArtifactData  tempArray is null");
  const auto settings = ArtifactCrystal::GetArtifactCrystalConsTemplate();
  // Without a settings row the slots are built for 0 positions.
  crystal::Build(artifact_crystal->AllSlotDataArtifactList, settings ? settings->positionNum : 0,
                 artifact_crystal->ServerSlotDataArtifactList);
}

const AnswerHandlers kArtifactCrystalHandlers{ArtifactCrystal::ReceiveResonanceArtifactInitMsg,
                                              ArtifactCrystal::ReceiveResonanceArtifactOperateMsg,
                                              ArtifactCrystal::ReceiveResonanceArtifactBuySlotMsg};

}  // namespace

bool ResonanceCrystalOneSlotArtifactData::SlotIsUnlock() const {
  // Read from the shared state at each call, so a bought slot opens without rebuilding the list.
  // With a count of 3, position 3 is unlocked and position 4 is not.
  return artifact_crystal->UnlockSlotArtifactNum >= GetPosID();
}

Shared<ArtifactDataInfo> ResonanceCrystalOneSlotArtifactData::GetArtifactData() const {
  // An empty slot has no artifact to look up. For a filled one the artifact is fetched anew each
  // time, so no copy is held here.
  return SlotHaveArtifact() ? ArtifactDataCenter::GetArtifactByKey(GetArtifactKey()) : nullptr;
}

ArtifactCrystalState& ArtifactCrystal::State() { return *artifact_crystal; }

void ArtifactCrystal::ReceiveResonanceArtifactInitMsg(const Shared<GC_Show_Artifact_Info_Msg>& msg) {
  State().UnlockSlotArtifactNum = msg->posNum;
  State().BaselineArtifactKeyList = ItemsOf(msg->artifactKeys);
  State().ServerSlotDataArtifactList = ItemsOf(msg->crystalPosList);
  // Both lists are built from the fields stored above, so these calls must follow the assignments.
  // The dot comes after them because it asks for free slots and for artifacts outside both lists.
  BuildBaselineArtifacts();
  BuildArtifactSlots();
  HandleArtifactRedPoint();
  Publish(EmDataType::ResonanceArtifactInit, {msg});
}

void ArtifactCrystal::ReceiveResonanceArtifactOperateMsg(const Shared<GC_Artifact_Hero_Operate_Msg>& msg) {
  // Patches the slots that are already built, so it relies on an earlier init answer. The baseline
  // list is not touched.
  crystal::Update(State().AllSlotDataArtifactList, msg->crystalPosList);
  Publish(EmDataType::ResonanceArtifactOperate, {msg});
}

void ArtifactCrystal::ReceiveResonanceArtifactBuySlotMsg(const Shared<GC_Artifact_Buy_Pos_Msg>& msg) {
  // The new total replaces the old count; it is not added to it. The slots need no update because
  // SlotIsUnlock compares with this count.
  State().UnlockSlotArtifactNum = msg->posNum;
  Publish(EmDataType::ResonanceArtifactBuySlot, {msg});
}

Ptr<const crystaArtifactlConsTemplateVO> ArtifactCrystal::GetArtifactCrystalConsTemplate() {
  // All settings are in the row with id 1. The result can be null, and each caller in this file
  // has its own fallback for that.
  const auto row = crystaArtifactlConsTemplateVODataCenter::GetTemplateVO(1, true);
  if (!row) LogError("ArtifactResonanceCrystalDataCenter GetArtifactCrystalConsTemplate() temp is null");
  return row;
}

int32_t ArtifactCrystal::GetClearCountdownCostArtifact() {
  const auto settings = GetArtifactCrystalConsTemplate();
  // Only the amount is handed on, not what it is paid in. Without settings the cost reads as 0.
  return settings ? ReadCrystalPrice(settings->spend).count : 0;
}

Shared<ResonanceCrystalBaselineArtifactData> ArtifactCrystal::GetBaselineArtifactData(int32_t posId) {
  const auto settings = GetArtifactCrystalConsTemplate();
  // Positions count from 1, the list from 0. With an artifactNum of 5, position 5 reads entry 4
  // and position 6 gives null, even if the list were longer.
  return settings && posId <= settings->artifactNum ? EntryAt(State().BaselineArtifactList, posId - 1)
                                                    : nullptr;
}

bool ArtifactCrystal::JudgeBaselineArtifactNumIsReached() {
  const auto settings = GetArtifactCrystalConsTemplate();
  // Has to match exactly, so a longer list does not count as reached either. Without settings the
  // answer is false.
  return settings && std::ssize(State().BaselineArtifactList) == settings->artifactNum;
}

bool ArtifactCrystal::JudgeIsBaselineArtifact(int64_t artifactKey) {
  return std::ranges::any_of(State().BaselineArtifactList,
                             [=](const auto& each) { return each->GetArtifactKey() == artifactKey; });
}

Shared<CrystalPos> ArtifactCrystal::GetArtifactServerData(int32_t posId) {
  return crystal::RecordAt(State().ServerSlotDataArtifactList, posId);
}

int32_t ArtifactCrystal::GetInSlotArtifactNum() {
  return crystal::CountFilled(State().AllSlotDataArtifactList);
}

bool ArtifactCrystal::JudgeSlotCanUnlock(int32_t posId) {
  return crystal::CanUnlock(posId, State().UnlockSlotArtifactNum);
}

bool ArtifactCrystal::JudgeArtifactInTheSlot(int64_t artifactKey) {
  return crystal::Holds(State().AllSlotDataArtifactList, artifactKey);
}

bool ArtifactCrystal::HasFreeArtifactSlot() { return crystal::HasFreeSlot(State().AllSlotDataArtifactList); }

ArtifactList ArtifactCrystal::GetArtifactDataList() {
  // Leaves the artifacts that can still be put into a slot: those in the baseline and those
  // already in a slot are out. Both lists are searched for each artifact, so the cost grows with
  // their lengths.
  return Where(ArtifactDataCenter::GetServerArtifactList(false), [](const auto& each) {
    return !JudgeIsBaselineArtifact(each->Key()) && !JudgeArtifactInTheSlot(each->Key());
  });
}

std::string ArtifactCrystal::LevelTextChangeColor(std::string_view lv, int64_t artifactKey) {
  return crystal::LevelText(State().AllSlotDataArtifactList, lv, artifactKey);
}

bool ArtifactCrystal::JudgeCanShowArtifactRedPoint() {
  // Once ShowOnceArtifactRedPoint is set the dot stays off. Otherwise it takes both a free slot
  // and an artifact to put there; the filtering comes last, so it is skipped when an earlier test
  // fails.
  return !State().ShowOnceArtifactRedPoint && HasFreeArtifactSlot() && !GetArtifactDataList().empty();
}

void ArtifactCrystal::HandleArtifactRedPoint() {
  // The flag holds back only this automatic path from the init answer. UpdateDot can still be
  // called directly and ignores it.
  if (!State().AlreadyHandleArtifactRedPoint) UpdateDot();
}

void ArtifactCrystal::UpdateDot() {
  // Passes the result on either way, so the same call also puts the dot out when the condition no
  // longer holds.
  SetDot(EmRedPointType::ResonanceArtifactRedPoint, JudgeCanShowArtifactRedPoint());
}

}  // namespace game
