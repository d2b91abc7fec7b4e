/*
 * Sells a row of gifts whose rewards the player picks before paying. Redraw turns the store's
 * tiers into boxes, ShowTier changes to one of them and ShowChoices draws its rewards with their
 * ticks. Pick collects ids in ids_, the buy button sends them through Choose, and Pay starts the
 * purchase once the server announces the reward or when the tier was chosen before. shown_ and
 * ids_ belong together: the picks always refer to the tier that is shown.
 */
#include <algorithm>

#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/ZiriGiftReward.h"
#include "data_types/ZiriGiftShow.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/offers/public/box_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ZiriGiftPanel.h"
#include "platform/payment/purchases.h"
#include "protocol/activity.h"
#include "protocol/send.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/pack_list.h"
#include "widgets/parts/touch.h"
#include "widgets/texts/count_down_timer.h"

namespace game::offers {
namespace {

enum TierState { kOpen, kChosen, kBought };  // a tier's rewardstate

// One of the things that the player may choose for a gift.
struct Choice {
  Shared<RoyalRewardData> reward;
  bool picked = false;
};

// A reward that may be chosen for the gift.
class UIZiriGiftEachItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto choice = Data<Choice>();
    icon->SetInfo(choice->reward->rewardId, choice->reward->rewardKind, choice->reward->rewardCount);
    select->SetActive(choice->picked);
  }
  void OnLongPress() override {
    UISuperGridItemCtrl::OnLongPress();
    // The touch is ended without a click, so that letting go after a long press doesn't also reach
    // Pick and change the choice.
    part::EndTouchWithoutClick();
    OnShowTips();
  }
  void OnShowTips() {
    const auto choice = Data<Choice>();
    MUtils::ShowItemPoptips(choice->reward->rewardKind, choice->reward->rewardId, &node());
  }

 private:
  Field<UIIconCtrl> icon{"icon"};
  Field<Node> select{"select"};
};
const ComponentClass<UIZiriGiftEachItemCtrl, &UIZiriGiftEachItemCtrl::OnShowTips> kChoiceCell;

// Gifts for money whose content the player chooses, bought one after the other.
class UIZiriGiftPanel : public PanelOf<panels::ZiriGiftPanel> {
 public:
  void OnOpen() override {
    shown_ = 0;
    ids_.clear();
    // Opening the panel counts as having seen it, so the dot goes out.
    SetDot(EmRedPointType::ZiriGiftRedPointEveryDay, 0);
    Watch(EmDataType::ZiriGiftShow, &UIZiriGiftPanel::Redraw);
    // The server's word on a chosen gift leads straight to the payment, without another press.
    Listen(EmDataType::ZiriGiftReward, &UIZiriGiftPanel::Pay);
    AskWith(&UIZiriGiftPanel::Ask);  // after a payment that was begun here, too
    activities::CloseWithEvent(*this, ActivityType::ZiriGiftActivity);
  }

  void OnBtnBuyClick() {
    const auto tier = Tier(shown_);
    if (!tier) return;
    // SaleEnd reads the store's offer without a check; that a tier was found shows that the offer
    // is there.
    if (IsOver()) return Toast("ziriGiftTips19");
    // The place before exists whenever shown_ is above 0, as places run without gaps from 0. It
    // must have left the open state before this tier can be chosen.
    if (shown_ > 0 && Tier(shown_ - 1)->rewardstate == kOpen) return Toast("ziriGiftTips23");
    // The choice was already accepted, so only the payment is left, for instance after it was
    // broken off.
    if (tier->rewardstate == kChosen) return Pay(tier);
    // Pick refuses more than rewardCount, so here only too few can be the trouble.
    if (std::ssize(ids_) < tier->rewardCount) return Toast("ziriGiftTips21");
    Choose(tier, ids_);
  }

 private:
  void Ask() { ActivityCGMessage::CG_RoyalTreasure_Show_ILR(true); }
  // From the cheapest on.
  static List<Shared<RoyalTreasureData>> Tiers() {
    const auto& offer = ActivityStore::State().ziriGiftData;
    auto tiers = ItemsOf(offer ? offer->royalTreasureDataList : nullptr);
    // The order rests on chargeId, not on the price itself. A place is an index into this sorted
    // list, which is built anew on each call, so other code must not index the unsorted one.
    std::ranges::stable_sort(tiers, {}, [](const auto& tier) { return tier->chargeId; });
    return tiers;
  }
  static Shared<RoyalTreasureData> Tier(int32_t place) { return EntryAt(Tiers(), place); }
  static Deadline SaleEnd() {
    // Sales stop before the event does: with an end of 10000 and a ziriGiftTime of 600 the
    // deadline is 9400.
    return Deadline::At(ActivityStore::State().ziriGiftData->endTime -
                        StaticDataCenter::GetConstVO()->ziriGiftTime);
  }
  static bool IsOver() { return SaleEnd().Passed(); }
  static ChargeDataCenter::Product ProductOf(const RoyalTreasureData& tier) {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(tier.chargeId);
  }

  void Redraw() {
    const auto tiers = Tiers();
    content->SetActive(!tiers.empty());
    if (tiers.empty()) return;
    TimeLabel->ShowAs("ziriGiftTips3");
    TimeLabel->SetCounting(false);
    IsOver() ? TimeLabel->SetText(TextOf("ziriGiftTips4")) : TimeLabel->StartCountDown(SaleEnd());
    std::vector<BoxLook> looks;
    for (const auto& tier : tiers) {
      // The id is offset by kFirstName, so id 1 reads the text ziriGiftTips9.
      looks.push_back({TextOf(Join("ziriGiftTips", tier->activityItemId + kFirstName)),
                       tier->rewardstate == kBought ? RewardState::Collected : RewardState::NotYet,
                       PriceOf(ProductOf(*tier))});
    }
    boxes->onSelect = {this, &UIZiriGiftPanel::ShowTier};
    boxes->Show(looks, shown_);
    // Selecting a box from within Show doesn't call onSelect, so the rewards have to be drawn
    // here.
    ShowTier(shown_);
  }

  // What was accepted keeps its ticks while the payment is under way.
  KXTask<> Choose(Shared<RoyalTreasureData> tier, List<int32_t> ids) {
    const auto asking = Send(ActivityCGMessage::CG_RoyalTreasure_GetReward_ILR, ids, tier->activityItemId);
    const auto chosen = co_await asking;
    // After a refusal nothing is marked, and the player's picks stay as they were.
    if (!chosen) co_return;
    for (const auto& reward : ItemsOf(tier->itemRewardList)) {
      if (Contains(ids, reward->id)) reward->rewardState = kAccepted;
    }
    // Draws the tier that is shown by now, which needn't be the one the answer was about.
    ShowTier(shown_);
  }

  void ShowTier(int32_t place) {
    const auto tier = Tier(place);
    if (!tier) return;
    // The exchange runs first, so shown_ is always updated. Picks are dropped on a change of tier
    // or once the tier is no longer open; a plain redraw of the same open tier keeps them.
    if (std::exchange(shown_, place) != place || tier->rewardstate != kOpen) ids_.clear();
    gridList->SetItemCallbackAction({this, &UIZiriGiftPanel::Pick});
    ShowChoices(*tier);
  }
  void ShowChoices(const RoyalTreasureData& tier) {
    // A tick stands for a reward that the server has accepted or that is still only in ids_, so
    // the count below is right before and after the choice is sent.
    std::vector<Choice> choices;
    for (const auto& reward : ItemsOf(tier.itemRewardList))
      choices.push_back({reward, reward->rewardState == kAccepted || Contains(ids_, reward->id)});
    gridList->SetInfoList(choices, choice);

    const auto product = ProductOf(tier);
    const auto picked = std::ranges::count(choices, true, &Choice::picked);
    const bool complete = picked == tier.rewardCount;
    chosen->SetText(tier.rewardstate == kBought
                        ? ""
                        : TextOf("ziriGiftTips5",
                                 MUtils::Colored(complete ? palette::kGain : palette::kLack, Join(picked)),
                                 tier.rewardCount));
    gems->SetText(product && tier.rewardstate != kBought ? TextOf("ziriGiftTips24", product->awardNum) : "");
    // Without a product there is nothing to charge for, so the button stays off even if the choice
    // is complete.
    BuyBtn->SetIsEnabled(tier.rewardstate != kBought && product);
    BuyBtn->label->SetText(tier.rewardstate == kBought ? TextOf("ziriGiftTips6") : PriceOf(product));
  }

  void Pick(UISuperGridItemCtrl& cell) {
    const auto tier = Tier(shown_);
    const int32_t id = cell.Data<Choice>()->reward->id;
    if (!tier) return;
    if (IsOver()) return Toast("ziriGiftTips19");
    if (tier->rewardstate != kOpen) return Toast("ziriGiftTips22");
    // A tap on a picked reward takes it off again, even when the list is full. With room for 2 and
    // picks 4 and 7, tapping 7 leaves 4, whereas tapping 9 only brings the toast.
    if (std::erase(ids_, id) == 0) {
      if (std::ssize(ids_) >= tier->rewardCount) return Toast("ziriGiftTips20");
      ids_.push_back(id);
    }
    ShowChoices(*tier);
  }

  // What was accepted is paid, whichever tier the player looks at by now.
  void Pay(const Shared<RoyalTreasureData>& tier) {
    if (!tier) return;
    // The panel is brought up to date before the purchase starts, because the tier's state may
    // have changed since it was last drawn.
    Redraw();
    if (const auto product = ProductOf(*tier)) Purchases::SDKRecharge(*product);
  }

  static constexpr int32_t kAccepted = 1;   // a reward's state before the payment
  static constexpr int32_t kFirstName = 8;  // the number of the first tier's text, less its id

  Field<Node> content{"content"};
  Field<BoxRow> boxes{"boxes"};
  Field<UISuperGrid> gridList{"choiceGrid"};
  Field<UIZiriGiftEachItemCtrl> choice{"choice"};
  Field<UILabel> chosen{"chosen"};
  Field<UILabel> gems{"gems"};
  Field<UIButton3> BuyBtn{"buy"};
  Field<UICountDownTimer> TimeLabel{"timeLeft"};
  int32_t shown_ = 0;
  List<int32_t> ids_;  // what the player has picked for it
};
const PanelClass<UIZiriGiftPanel, &UIZiriGiftPanel::OnBtnBuyClick> kFestivalPanel(panels::ZiriGiftPanel);
const PanelSample kFestivalSample(panels::ZiriGiftPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
