/*
 * Runs the refining of one artifact: shows its slots, lets the player lock some, and asks the
 * server for new attributes for the rest, once or repeatedly. A reply doesn't change the page
 * directly. The page is opened again with the new record, which shows what was drawn and lets the
 * automatic loop go on. The number of locks picks the cost row, and the costs decide whether a
 * refine may start. While is_automatic_ is set, the other controls refuse with a toast, and the
 * shared refining state keeps a click from sending a second request.
 */
#include "data/help.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "data_types/ArtifactAutoShengjiButtonUpdate.h"
#include "engine/ui/toggle.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/artifacts/pages.h"
#include "features/artifacts/refine_rules.h"
#include "framework/panels/in_reach.h"
#include "panels/ArtifactAutomaticPanel.h"
#include "panels/ArtifactRefinePreviewPanel.h"
#include "protocol/artifact.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"

namespace game::artifacts {
namespace {

// locks_ has this many entries whatever the record holds, and is indexed by the place of a slot
// item. The layout must therefore not contain more slot items than this.
constexpr int32_t kSlots = 5;

// A slot with its attribute. A locked one is spared by the next refine.
class UIArtifactRefineAttItem : public Component {
 public:
  Callback<> onLock;

  // Tells three cases apart. A null slot isn't open yet and names the grade that opens it, a slot
  // with value 0 is open but still empty, and any other shows its attribute. The first has no
  // lock.
  void ShowSlot(const Shared<SuccinctPropData>& slot, int32_t opens_at) {
    const RefinedAttribute attribute = slot ? RefinedAttribute::Of(*slot) : RefinedAttribute();
    const bool empty = attribute.value == 0;
    const std::string title = empty ? TextOf("Artifact_NoAtt_CanRefine") : attribute.Title();
    lblNotOpend->SetText(slot ? "" : TextOf("Artifact_SlotOpensAt", opens_at));
    lblRefineProperty->SetText(slot ? title : "");
    lblRefineAddValue->SetText(empty ? "" : attribute.ValueText());
    lockToggle->node().SetActive(!!slot);
  }
  void SetLock(bool locked) { lockToggle->SetValue(locked, false); }
  void PlayChange() { attChangeEffect->Play(); }
  void OnCheckStatusBtnClick() { onLock(); }

 private:
  Field<UILabel> lblNotOpend{"lblNotOpend"};
  Field<UILabel> lblRefineProperty{"lblRefineProperty"};
  Field<UILabel> lblRefineAddValue{"lblRefineAddValue"};
  Field<UIToggle> lockToggle{"lockToggle"};
  Field<UIParticleEffect> attChangeEffect{"attChangeEffect"};
};
const ComponentClass<UIArtifactRefineAttItem, &UIArtifactRefineAttItem::OnCheckStatusBtnClick> kSlotClass;

// Slots count from 0. If artifactSuccinctOpen were 2, slots 0 to 2 would open at grade 2, slot 3
// at grade 3 and slot 4 at grade 4.
int32_t GradeThatOpens(int32_t slot) {
  constexpr int32_t kFirstSlots = 3;  // come with the refining itself
  return StaticDataCenter::GetConstVO()->artifactSuccinctOpen + std::max(0, slot + 1 - kFirstSlots);
}

// Draws new attributes for an artifact's slots, one refine at a time, or until one is drawn that the player
// wants. Some names in layouts call it "baptize".
class UIArtifactRefinePanel : public UIArtifactTabContentBase {
 public:
  void OnWake() override {
    int32_t place = 0;
    // The capture takes the place when the callback is made, so each slot keeps its own number.
    // The numbers hold because Open and ShowLocksAndCosts walk Slots() in the same order.
    for (auto* slot : Slots()) slot->onLock = Callback<>(this, [this, at = place++] { ToggleLock(at); });
  }
  void OnDisable() override { StopAutomatic(); }

  // The artifact must have a bag record, since its slots are read without a check for null.
  void Open(const Artifact& artifact) override {
    subscriptions_.Listen(EmDataType::ArtifactAutoShengjiButtonUpdate, this,
                          &UIArtifactRefinePanel::StartAutomatic);
    // Opening the same artifact again must not stop the loop, because that is how each new record
    // reaches it.
    if (artifact_ != artifact) StopAutomatic();
    artifact_ = artifact;
    const Shared<ArtifactData> before = std::exchange(record_, artifact->artifactBagInfo);
    // A new record brings the locks that the server knows. With the same record, locks that the
    // player has just changed are kept. All are cleared first, because the record may have fewer
    // slots than kSlots.
    if (before != record_) {
      locks_.assign(kSlots, false);
      for (int32_t place = 0; place < SlotCount(); ++place)
        locks_[place] = SlotAt(record_, place)->lockState == 1;
    }
    bool changed = false;
    int32_t place = 0;
    for (auto* row : Slots()) {
      const auto slot = SlotAt(record_, place);
      row->ShowSlot(slot, GradeThatOpens(place));
      // The effect is for attributes drawn on the same artifact. Turning to another one, or
      // opening after Close, changes the slots too but plays nothing.
      if (before && before->artifactKey == record_->artifactKey && IsNew(SlotAt(before, place), slot)) {
        row->PlayChange();
        changed = true;
      }
      ++place;
    }
    constexpr float kAfterSlots = 0.3f;
    if (changed) refineEffect->Play(kAfterSlots);
    ShowLocksAndCosts();
    ShowMode();
  }
  void Close() override {
    subscriptions_.End();
    StopAutomatic();
    // Makes the next Open take its locks from the record and play no effects. It also ends an
    // AskAndRefine that is still waiting for an answer, as the record no longer matches.
    record_ = nullptr;
  }
  bool CanTurn() const override { return !is_automatic_; }

  // The first two checks can tell the player why nothing happens; a request that is still under
  // way is passed over in silence.
  void onRefineClick() {
    if (!RefusesWhileAutomatic() && CheckCanRefine() && !ArtifactDataCenter::State().refining)
      StartRoutine(AskAndRefine());
  }
  void OnClickAutoMaticBaptize() {
    if (is_automatic_) {
      StopAutomatic();
      // The owner opens the page again on this, which puts the title and the button text back.
      return onChanged();
    }
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::ArtifactAutoMatic) || !CheckCanRefine())
      return;
    // This only asks for the wishes. The loop begins in StartAutomatic, once the update for it
    // arrives. The panel gets a copy of the locks, so later changes here don't reach it.
    game::Open(panels::ArtifactAutomaticPanel, record_->artifactId, record_->succinctConf,
               record_->artifactKey, MakeShared<List<bool>>(locks_));
  }
  void OnPreviewSuccientAttClicked() {
    if (!RefusesWhileAutomatic()) game::Open(panels::ArtifactRefinePreviewPanel, record_->artifactId);
  }
  void OnHelpClicked() {
    if (!RefusesWhileAutomatic()) ShowHelp("ArtifactRefine_Help");
  }

 private:
  Routine AskAndRefine() {
    const RefineLosses losses = LossesOf(*record_, locks_);
    const Shared<ArtifactData> asked_for = record_;
    if (!losses.empty()) {
      const auto asking = Ask(TextOf("ArtifactRefine_NotLock_HighAtt", TextOfLosses(losses)));
      const bool agreed = co_await asking;
      // The player agreed to lose the attributes of one particular record. If another has taken
      // its place during the question, the answer no longer applies.
      if (!agreed || record_ != asked_for) co_return;
    }
    Refine();
  }
  std::vector<UIArtifactRefineAttItem*> Slots() const {
    return node().GetComponentsInChildren<UIArtifactRefineAttItem>(Inactive::Include);
  }
  static Shared<SuccinctPropData> SlotAt(const Shared<ArtifactData>& record, int32_t place) {
    return EntryAt(ItemsOf(record->succinctPropList), place);
  }
  // Bounded on both sides: a record with 3 entries gives 3, one with 7 gives 5, so locks_ can be
  // indexed by the result.
  int32_t SlotCount() const {
    return std::min<int32_t>(kSlots, static_cast<int32_t>(ItemsOf(record_->succinctPropList).size()));
  }
  static bool IsNew(const Shared<SuccinctPropData>& before, const Shared<SuccinctPropData>& now) {
    const auto values = [](const SuccinctPropData& slot) {
      // The two parts of the value count as a sum, so 10 + 5 and 12 + 3 are the same attribute.
      // The lock state isn't compared, and a slot that has just opened doesn't count as new.
      return std::tuple(slot.propKind, slot.exclusiveType, slot.attributeGrade,
                        slot.propValue + slot.addPropValue);
    };
    return before && now && values(*before) != values(*now);
  }

  // Shows a toast as a side effect, so a caller should ask once and keep the answer, as ToggleLock
  // does.
  bool RefusesWhileAutomatic() const {
    if (is_automatic_) Toast("ArtifactAutomatic10");
    return is_automatic_;
  }

  void ToggleLock(int32_t place) {
    const bool refused = RefusesWhileAutomatic();
    // Releasing a lock needs no permission. CanLockAtt is given the number of locks before this
    // one is added.
    if (!refused && !locks_[place] && !ArtifactDataCenter::CanLockAtt(*record_, LockedCount())) {
      Toast("Artifact_CanNot_Lock_AllAtt");
    } else if (!refused) {
      locks_[place] = !locks_[place];
    }
    // Runs after a refusal too, so that the toggle that was clicked shows the state in locks_
    // again.
    ShowLocksAndCosts();
  }
  int32_t LockedCount() const { return static_cast<int32_t>(std::ranges::count(locks_, true)); }
  void ShowLocksAndCosts() {
    const int32_t locked = LockedCount();
    int32_t place = 0;
    for (auto* row : Slots()) row->SetLock(locks_[place++]);
    const auto row = ArtifactDataCenter::GetArtifactRefineCostTemplateVO(locked);
    // CheckCanRefine judges by these costs, so they have to be rebuilt after each change of a
    // lock. The refine itself comes first and the price of the locks, if there is one, second; the
    // lines below rely on that order.
    costs_.clear();
    if (row) {
      costs_.emplace_back(EItemType::NormalItem, StaticDataCenter::GetConstVO()->artifactsuccinctitemid,
                          row->costItem);
      if (row->lockCostItemNum > 0)
        costs_.emplace_back(row->lockCostItemType, row->lockCostItemId, row->lockCostItemNum);
    }
    lockCostitem->node().SetActive(costs_.size() > 1);
    if (!costs_.empty()) costItem->Show(costs_.front());
    if (costs_.size() > 1) lockCostitem->Show(costs_.back());
  }

  // If the player can't refine, he is told what is missing.
  bool CheckCanRefine() const {
    // Stops at the first thing that is missing. After Close there is no record, and the answer is
    // no.
    return record_ && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipmentRefine, true) &&
           std::ranges::all_of(costs_, &Cost::Check);
  }
  // Needs record_; the result is true only if the request ended with Done. The locks travel as the
  // list of slots to draw anew.
  KXTask<bool> Refine() const {
    // The server counts the slots from 2. With four slots and place 1 locked, the list is 2, 4, 5.
    constexpr int32_t kFirstSlotOnServer = 2;
    List<int32_t> slots;
    for (int32_t place = 0; place < SlotCount(); ++place) {
      if (!locks_[place]) slots.push_back(place + kFirstSlotOnServer);
    }
    const KXTaskProducer<bool> producer;
    const RequestEnded ended = ArtifactDataCenter::State().refining.Begin();
    // "Stop" has to answer at any time.
    ArtifactCGMessage::CG_Succinct_Artifact(record_->artifactKey, slots, !LossesOf(*record_, locks_).empty(),
                                            !is_automatic_, [producer, ended](const RequestEnd& end) {
                                              // The shared state learns of the end before the
                                              // waiting routine gets its result. The callback
                                              // holds copies and doesn't touch the page, so it
                                              // also works if the page has been closed meanwhile.
                                              ended(end);
                                              producer->TrySetResult(end == RequestEnd::Done);
                                            });
    return producer->Task();
  }

  // The server has taken the player's wishes.
  void StartAutomatic(ArtifactRefineMode mode) {
    // Ignoring a second update keeps a single loop running.
    if (mode != ArtifactRefineMode::AUTOMATIC || is_automatic_) return;
    is_automatic_ = true;
    StartRoutine(RefineOn());
    onChanged();
  }
  // Also drops a question begun by AskAndRefine, as that is a routine of the page too. A request
  // already sent isn't recalled; its callback still reports the end.
  void StopAutomatic() {
    is_automatic_ = false;
    StopRoutines();
  }
  void ShowMode() {
    titleLab->SetText(TextOf(is_automatic_ ? "ArtifactAutomatic12" : "ArtifactRefinePanel_title"));
    autoBaptizeLabel->SetText(TextOf(is_automatic_ ? "ArtifactAutomatic5" : "ArtifactAutomatic1"));
  }

  // Until an attribute is drawn that the player wants, a refine fails, the means run out or something covers
  // "Stop".
  Routine RefineOn() {
    while (ArtifactDataCenter::State().refining) co_await NextFrame();
    while (IsInReach(*this) && CheckCanRefine()) {
      // Remembered before the request so that the wait below can see Open replace the record.
      // Without that wait, the search for wishes and the next refine would work on the old
      // attributes.
      const Shared<ArtifactData> before = record_;
      const auto refining = Refine();
      const bool refined = co_await refining;
      if (!refined) break;
      while (record_ == before) co_await NextFrame();
      const std::string found = ArtifactDataCenter::DescribeFoundWishes(*artifact_);
      if (!found.empty()) {
        MUtils::ShowNoticeWithoutCancel(TextOf("ArtifactAutomatic9", found));
        break;
      }
      // The setting is in milliseconds: 1500 gives 1.5 seconds. Dividing by 1000.0 keeps the
      // fraction.
      co_await RealSeconds(StaticDataCenter::GetConstVO()->automaticWashingFrequency / 1000.0);
    }
    // Reached when the loop ends by itself. StopAutomatic clears the flag on its own, because a
    // stopped routine doesn't get here.
    is_automatic_ = false;
    onChanged();
  }

  Field<UILabel> titleLab{"titleLab"};
  Field<PriceCtrl> costItem{"costItem"};
  Field<PriceCtrl> lockCostitem{"lockCostitem"};
  Field<UILabel> autoBaptizeLabel{"autoBaptizeLabel"};
  Field<UIParticleEffect> refineEffect{"refineEffect"};
  Subscriptions subscriptions_;
  Artifact artifact_;
  Shared<ArtifactData> record_;  // as it is shown
  std::vector<bool> locks_ = std::vector<bool>(kSlots);
  std::vector<Cost> costs_;
  bool is_automatic_ = false;
};
using RefinePage = UIArtifactRefinePanel;
const ComponentClass<RefinePage, &RefinePage::onRefineClick, &RefinePage::OnClickAutoMaticBaptize,
                     &RefinePage::OnPreviewSuccientAttClicked, &RefinePage::OnHelpClicked>
    kRefineClass;

}  // namespace
}  // namespace game::artifacts
