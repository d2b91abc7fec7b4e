/*
 * Rolls changes for the refined attributes of a piece, keeps them on request and promotes the
 * piece to the next grade. Show builds state_ from the piece's template and its refine record, and
 * draws the page from that. The tab sets mode_ and the chooser sets refineTimes_; both go into the
 * costs and into the request for a roll. Requests are awaited in coroutines, where auto_refining_
 * says that automatic rolling is wanted and rolling_ that its loop still runs. That loop calls
 * Show after each roll, since its next test reads state_.
 */
#include "data/items/owned.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "engine/scene/palette.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/equipment/workshop.h"
#include "framework/anim/part_motions.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/in_reach.h"
#include "panels/MaterialOriginPanel.h"
#include "protocol/send.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/price.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/attribute_line.h"

namespace game::equipment {
namespace {

std::string AttributeText(int32_t type) { return TextOf(Join("propertyName", type)); }

// A refined attribute: its value, its limit, and the change that waits.
class ItemEquipRefiningAtt : public Component {
 public:
  // A change of nothing is told only while others wait.
  void SetData(const RefineState::Attribute& attribute, bool waits) {
    const int32_t change = attribute.change;
    const bool full = attribute.IsFull();
    // A negative number brings its own minus sign, so 5 gives "+5", -3 gives "-3" and 0 gives
    // "+0".
    const std::string gain = Join(change < 0 ? "" : "+", change);
    // A full attribute takes the gain colour whatever its change is.
    const Color color = full || change > 0 ? palette::kGain : change < 0 ? palette::kLack : palette::kQuiet;
    lblAtt->SetText(AttributeText(attribute.type));
    part::ShowCount(lblValue, attribute.value, attribute.limit);
    energyCtrl->SetValue(Ratio(attribute.value, attribute.limit));
    // Being full outranks a waiting change, and the arrows follow the same rule.
    lblAddValue->SetText(full ? TextOf("Refine_Max") : waits ? gain : "");
    lblAddValue->SetColor(color);
    upArrow->SetActive(!full && change > 0);
    downArrow->SetActive(!full && change < 0);
    // The effect is started or stopped just when its state has to change, so that a redraw doesn't
    // restart it.
    if (full && !fullEffect->IsPlaying()) fullEffect->Play();
    if (!full && fullEffect->IsPlaying()) fullEffect->Stop();
    // The flying label keeps the last waiting change. Once a change is kept nothing waits any
    // more, and a redraw at that point must not wipe the text that PlaySuccessAnimation needs.
    if (!waits) return;
    flyLblValue->SetText(change == 0 ? "" : gain);
    flyLblValue->SetColor(change > 0 ? palette::kGainOnDark : palette::kLackOnDark);
  }
  // The change that was kept flies into the value.
  void PlaySuccessAnimation() {
    // An empty text means that this attribute had no change to fly.
    if (flyLblValue->Text().empty() || !node().IsActiveInScene()) return;
    refineOKEffect->Play();
    moveAni->Play();
  }

 private:
  Field<UILabel> lblAtt{"lblAtt"};
  Field<UILabel> lblValue{"lblValue"};
  Field<UILabel> lblAddValue{"lblAddValue"};
  Field<UIProgressBar> energyCtrl{"energyCtrl"};
  Field<Node> upArrow{"upArrow"};
  Field<Node> downArrow{"downArrow"};
  Field<UILabel> flyLblValue{"flyLblValue"};
  Field<MoveToTargetAnimation> moveAni{"moveAni"};
  Field<UIParticleEffect> fullEffect{"fullEffect"};
  Field<UIParticleEffect> refineOKEffect{"refineOKEffect"};
};
const ComponentClass<ItemEquipRefiningAtt> kRefiningAttClass;

// How many the player has is told only if all of them count here.
void ShowSourcesOf(const PromotionNeed& need) {
  // The last argument is false when just some of the stock counts, such as 3 usable out of 5
  // owned.
  Open(panels::MaterialOriginPanel, need.id, need.kind, need.owned == OwnedCount(need.kind, need.id));
}

// One of the things that a promotion takes. A tap shows where to get it.
class PromotionNeedCtrl : public Component {
 public:
  void Show(const PromotionNeed& need) {
    need_ = need;
    // The icon gets a count of 0, since the label beside it tells owned and needed.
    icon->SetInfo(need.id, static_cast<int32_t>(need.kind), 0);
    part::ShowOwned(amount, need.owned, need.needed);
  }
  void OnClick() { ShowSourcesOf(need_); }

 private:
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> amount{"amount"};
  PromotionNeed need_;
};
const ComponentClass<PromotionNeedCtrl, &PromotionNeedCtrl::OnClick> kNeedClass;

// A number of refines at a time, which may take a VIP level.
class UIEquipRefineTimeItem : public Component {
 public:
  void SetInfo(int32_t vip) {
    button->SetState(RoleDataCenter::Info().vipLv >= vip);
    // Reads back the state that was set one line above, so the VIP hint shows exactly while the
    // button is off.
    lblVipOpenLev->SetText(button->isEnabled() ? "" : TextOf("Refine_FromVip", vip));
  }

 private:
  Field<UIButton3> button{"button"};
  Field<UILabel> lblVipOpenLev{"lblVipOpenLev"};
};
const ComponentClass<UIEquipRefineTimeItem> kTimeItemClass;

int32_t FirstVipWith(int32_t VipPrivilegeTemplateVO::*column) {
  int32_t lowest = std::numeric_limits<int32_t>::max();
  for (const VipPrivilegeTemplateVO& row : VipPrivilegeTemplateVODataCenter::All()) {
    // If the privilege is 1 at VIP 4, 5 and 6, the result is 4. If no row has it, the largest int
    // remains, a level that leaves the button off.
    if (row.*column == 1) lowest = std::min(lowest, row.vipLv);
  }
  return lowest;
}

// Rolls changes for a piece's four refined attributes, keeps them, and promotes the piece once all are full.
class UIEquipRefiningPanel : public WorkshopPage {
 public:
  void OnWake() override { tabCtrl->OnTabSelected = {this, &UIEquipRefiningPanel::OnTabSelected}; }
  // This clears the wish alone. A loop that is waiting for a reply ends at its next test.
  void OnDisable() override { auto_refining_ = false; }
  void Reset() override {
    refineTimes_ = 1;
    ShowTimesChooser(false);
    // mode_ isn't set here: it follows from the tab, through OnTabSelected.
    if (mode_ != kPlain) tabCtrl->SelectTab(0);
  }

  void Show(const Shared<EquipDataInfo>& piece) override {
    // Another piece, or none, ends automatic rolling. The keys are compared, not the pointers, so
    // a new object for the same piece lets it go on. The test needs the old piece_, so it comes
    // before the assignment.
    if (!piece_ || !piece || piece_->Key() != piece->Key()) auto_refining_ = false;
    piece_ = piece;
    // Without a piece the state is a default one, which must count as empty: the early return
    // below then protects the methods that read piece_ unchecked.
    state_ =
        piece ? RefineState::Of(*piece->equipTemplateVO, *EquipRefine::GetEquipRefineInfoByKey(piece->Key()))
              : RefineState();
    const auto view = state_.Shown();
    const bool refinable = !state_.IsEmpty();
    emptyObj->SetActive(!refinable);
    objRefineAtt->SetActive(refinable && view == RefineState::View::Refine);
    objRefineUpLevel->SetActive(refinable && view == RefineState::View::Promote);
    objFullLevel->SetActive(refinable && view == RefineState::View::Full);
    if (!refinable) return objRefineCanUpNotice->SetText("");
    size_t i = 0;
    // Rows and attributes are paired by index without a bounds check, so the scene must not hold
    // more rows than state_ has attributes.
    for (auto* row : Attributes()) row->SetData(state_.attributes[i++], state_.Waits());
    ShowNotice();
    ShowGates();
    ShowCosts();
    // The needs belong to the promotion view and are left alone in the others.
    if (view == RefineState::View::Promote) ShowNeeds();
    btnSaveRefineAtt->SetActive(state_.HasGain());
    btnRefine->node().SetActive(state_.CanReroll() && !FunctionOpenMgr::Current().hideInReview);
    btnAutoRefine->SetActive(DeveloperMode::IsOn());
  }

  void OnBtnOpenChooseRefineClicked() {
    // While rolling runs by itself, the chooser doesn't open.
    if (!auto_refining_) ShowTimesChooser(true);
  }
  void OnBtnChooseRefineTimesClicked(int32_t times) {
    refineTimes_ = times;
    ShowTimesChooser(false);
    ShowCosts();
  }
  void OnBtnRefineClicked() {
    // The chooser closes even if the roll is then refused.
    ShowTimesChooser(false);
    if (!auto_refining_ && CanPay()) Refine();
  }
  void OnBtnReplaceClicked() {
    if (!auto_refining_ && piece_) StartRoutine(KeepRolled());
  }
  void OnBtnUpLevelClicked() {
    if (!piece_) return;
    for (const PromotionNeed& need : NeedsOf(*piece_->equipTemplateVO, state_.grade + 1)) {
      // The first need that falls short opens its sources instead, and no promotion is sent.
      if (!need.Enough()) return ShowSourcesOf(need);
    }
    EquipCGMessage::CG_SuccinctPromotion_Equip(piece_->Key());
  }
  void OnBtnAutoRefine() {
    // A second tap, or having no piece, turns it off. Stopping isn't immediate: a roll already
    // sent is still awaited.
    auto_refining_ = !auto_refining_ && piece_;
    labelAutoRefine->SetText(TextOf(auto_refining_ ? "Refine_Stop" : "Refine_Auto"));
    if (auto_refining_) AutoRefine();
  }

 private:
  static constexpr int32_t kPlain = 1, kForGold = 2;  // modes, which are the tabs; the third takes gems

  std::vector<ItemEquipRefiningAtt*> Attributes() const {
    return node().GetComponentsInChildren<ItemEquipRefiningAtt>(Inactive::Include);
  }
  Ptr<const SuccinctIDTemplateVO> Mode() const {
    return SuccinctIDTemplateVODataCenter::GetTemplateVO(mode_, true);
  }
  std::vector<Cost> Costs() const {
    const auto mode = Mode();
    if (!mode) return {};
    std::vector<Cost> costs;
    // The currency comes first, and the plain mode has none. For gold, with itemNum2 at 100,
    // itemNum1 at 2 and five refines at a time, the costs are 500 silver and 10 of the item.
    if (mode_ != kPlain) {
      costs.push_back({mode_ == kForGold ? EItemType::Silver : EItemType::Diamond, 0, mode->itemNum2});
    }
    costs.push_back({mode->itemType1, mode->itemID1, mode->itemNum1});
    for (Cost& cost : costs) cost = cost.Times(refineTimes_);
    return costs;
  }
  void ShowTimesChooser(bool shown) {
    objChooseRefineTimes->SetActive(shown);
    openTimes->SetActive(!shown);
  }
  bool CanPay() const { return std::ranges::all_of(Costs(), &Cost::Check); }

  void OnTabSelected(int index) {
    // While rolling by itself, a tap on another tab is sent back, which keeps the cost and the
    // mode of the run. The call for the present tab has a matching index and passes, so this
    // doesn't go round in circles.
    if (auto_refining_ && index != mode_ - 1) return tabCtrl->SelectTab(mode_ - 1);
    mode_ = index + 1;
    ShowCosts();
  }
  void ShowCosts() {
    const auto costs = Costs();
    const auto prices = priceRow->GetComponentsInChildren<PriceCtrl>(Inactive::Include);
    for (size_t i = 0; i < prices.size(); ++i) {
      // Price slots beyond the costs are hidden, such as the second one in plain mode.
      prices[i]->node().SetActive(i < costs.size());
      if (i < costs.size()) prices[i]->Show(costs[i]);
    }
    // Any number other than 10 or 5 is labelled as a single refine.
    lblRefineTimes->SetText(TextOf(refineTimes_ == 10  ? "EquipRefine_Use_TenTimes"
                                   : refineTimes_ == 5 ? "EquipRefine_Use_FiveTimes"
                                                       : "EquipRefine_Use_OneTimes"));
    refine5TimesItem->SetInfo(FirstVipWith(&VipPrivilegeTemplateVO::times5));
    refine10TimesItem->SetInfo(FirstVipWith(&VipPrivilegeTemplateVO::times10));
  }

  // What the next grade will bring, once half the way is done.
  void ShowNotice() {
    const AdvanceGain gain = AdvanceOf(piece_->equipTemplateVO->equipID, state_.grade);
    const auto percent = [](double value) { return Format("{0:0.##}%", value); };
    // Type 0 means that the advance has no attribute to show.
    nextGrade->node().SetActive(gain.type != 0);
    nextGrade->Show(AttributeText(gain.type), percent(gain.now), percent(gain.next),
                    MUtils::GetAttrIconID(EmHeroAttributes{gain.type}));
    // At most one of the two texts below is filled. The notice shows from half full until full, if
    // there is a next grade; otherwise the other text names that grade, and at the last grade both
    // are empty.
    const bool shown = state_.IsHalfFull() && state_.has_next && !state_.IsFull();
    objRefineCanUpNotice->SetText(
        shown ? TextOf("EquipRefine_RefineFourAtt_CanUpLevel", AttributeText(gain.type), gain.next - gain.now)
              : "");
    toPromote->SetText(shown || !state_.has_next ? "" : TextOf("Refine_ToPromote", state_.grade + 1));
  }
  void ShowGates() {
    // Gives the level still to be reached, or 0 if the gate is open. With a limit of 40, a player
    // at level 35 gets 40 and one at level 40 gets 0. A grade without a row has no gate.
    const auto level_for = [](int32_t grade) {
      const auto stage = SuccinctslimitTemplateVODataCenter::GetTemplateVO(grade, false);
      return stage && RoleDataCenter::GetLevel() < stage->succinctLimitLv ? stage->succinctLimitLv : 0;
    };
    // Refining is gated by the present grade, promotion by the next one, so one button can be on
    // while the other is off.
    const int32_t to_refine = level_for(state_.grade), to_promote = level_for(state_.grade + 1);
    btnRefine->SetState(to_refine == 0);
    lblCanContinueRefineLev->SetText(to_refine > 0 ? TextOf("EquipRefine_Get{0}Lev_CanContinue", to_refine)
                                                   : "");
    upLevelBtn->SetState(to_promote == 0);
    lblCanLevelUpLev->SetText(to_promote > 0 ? TextOf("EquipRefine_Get{0}Lev_CanLevelUp", to_promote) : "");
  }
  void ShowNeeds() {
    // The same list that OnBtnUpLevelClicked checks, so what is shown is what a promotion asks
    // for.
    const auto needs = NeedsOf(*piece_->equipTemplateVO, state_.grade + 1);
    size_t i = 0;
    for (auto* slot : needItemGrid->GetComponentsInChildren<PromotionNeedCtrl>(Inactive::Include)) {
      slot->node().SetActive(i < needs.size());
      if (i < needs.size()) slot->Show(needs[i++]);
    }
  }

  Routine KeepRolled() {
    const auto keeping = Send(EquipCGMessage::CG_SuccinctConfirm_Equip, piece_->Key());
    const auto kept = co_await keeping;
    // If the request fails, nothing flies.
    if (!kept) co_return;
    for (auto* row : Attributes()) row->PlaySuccessAnimation();
  }
  KXTask<Outcome<GC_Succinct_Equip_Msg>> Roll() {
    return Send<GC_Succinct_Equip_Msg>(EquipCGMessage::CG_Succinct_Equip, piece_->Key(), mode_, refineTimes_);
  }
  KXTask<> Refine() {
    const auto rolling = Roll();
    const auto rolled = co_await rolling;
    // A failed roll brings no message from here.
    if (rolled) Toast("EquipRefining_Success");
  }
  // Until a roll brings a gain, all are full, the means run out or something covers "Stop".
  KXTask<> AutoRefine() {
    // Stop and start again during one awaited roll, and the old loop finds auto_refining_ true
    // once more and carries on. A second loop beside it would roll and pay twice.
    if (std::exchange(rolling_, true)) co_return;  // the last run goes on
    int32_t times = 0;
    // Tested before the first roll too: if a gain already waits, the run ends with 0 rolls and
    // leaves it for the player to keep.
    while (auto_refining_ && IsInReach(*this) && !state_.IsFull() && !FirstChangeIsGain() && CanPay()) {
      ++times;
      const auto rolling = Roll();
      const auto rolled = co_await rolling;
      if (!rolled) break;
      // piece_ may have changed during the wait, hence the test. Show renews state_, without which
      // the loop would judge the former roll.
      if (piece_) Show(piece_);
    }
    // Both flags are cleared together, whatever ended the loop, so that the next tap can start a
    // new one.
    auto_refining_ = rolling_ = false;
    labelAutoRefine->SetText(TextOf("Refine_Auto"));
    // Counts the rolls sent, a failed last one included, and tells beside it how many refines each
    // had.
    Toast("Refine_AutoEnded", times, refineTimes_);
  }
  bool FirstChangeIsGain() const {
    for (const RefineState::Attribute& each : state_.attributes) {
      // The first attribute that isn't full and has a change decides for all. Changes of 0, 2 and
      // -9 count as a gain, 0, -3 and 5 don't.
      if (!each.IsFull() && each.change != 0) return each.change > 0;
    }
    return false;
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> emptyObj{"emptyObj"};
  Field<Node> objRefineAtt{"objRefineAtt"};
  Field<Node> objRefineUpLevel{"objRefineUpLevel"};
  Field<Node> objFullLevel{"objFullLevel"};
  Field<UILabel> objRefineCanUpNotice{"objRefineCanUpNotice"};
  Field<UILabel> toPromote{"toPromote"};
  Field<UILabel> lblCanContinueRefineLev{"lblCanContinueRefineLev"};
  Field<UILabel> lblCanLevelUpLev{"lblCanLevelUpLev"};
  Field<AttributeLine> nextGrade{"nextGrade"};
  Field<Node> needItemGrid{"needItemGrid"};
  Field<UIButton3> upLevelBtn{"upLevelBtn"};
  Field<Node> priceRow{"priceRow"};
  Field<UILabel> lblRefineTimes{"lblRefineTimes"};
  Field<Node> openTimes{"openTimes"};
  Field<Node> objChooseRefineTimes{"objChooseRefineTimes"};
  Field<UIEquipRefineTimeItem> refine5TimesItem{"refine5TimesItem"};
  Field<UIEquipRefineTimeItem> refine10TimesItem{"refine10TimesItem"};
  Field<UIButton3> btnRefine{"btnRefine"};
  Field<Node> btnSaveRefineAtt{"btnSaveRefineAtt"};
  Field<Node> btnAutoRefine{"btnAutoRefine"};
  Field<UILabel> labelAutoRefine{"labelAutoRefine"};
  Shared<EquipDataInfo> piece_;
  // A snapshot of the refine record from the last Show; it doesn't follow the record by itself.
  RefineState state_;
  int32_t mode_ = kPlain, refineTimes_ = 1;
  // They differ between a tap on "Stop" and the end of the roll under way: the first is already
  // false, the second still true.
  bool auto_refining_ = false, rolling_ = false;
};
using RefinePage = UIEquipRefiningPanel;
const ComponentClass<RefinePage, &RefinePage::OnBtnOpenChooseRefineClicked,
                     &RefinePage::OnBtnChooseRefineTimesClicked, &RefinePage::OnBtnRefineClicked,
                     &RefinePage::OnBtnReplaceClicked, &RefinePage::OnBtnUpLevelClicked,
                     &RefinePage::OnBtnAutoRefine>
    kRefineClass;

}  // namespace
}  // namespace game::equipment
