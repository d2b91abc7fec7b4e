/*
 * Shows the player's gift bags as a list and lets the player fill one in a panel. BagsView sorts
 * the bags for the grid, whose items open the panel, start a payment or ask for a free bag. The
 * panel writes its picks into the bag and the device's preferences, publishes a refresh that
 * redraws the list, and sends a full choice to the server after a short closing animation. List
 * items and panel both see a bag through SlotsOf.
 */
#include <algorithm>

#include "core/split.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/coustom_gift_bag.h"
#include "data/activities/gift_offers.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/items/item_tips.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/CoustomGiftBagInit.h"
#include "data_types/CoustomGiftBagRefresh.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/pool_picker.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/CoustomGiftBagPanel.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"
#include "widgets/items/pack_list.h"

namespace game::activities {
namespace {

using Bag = CoustomGiftBagData;
using State = CoustomGiftBagAwardState;

std::string TitleOf(const Bag& bag) { return TextOf(bag.TitleKey, PriceOf(bag.chargeTemplate)); }

// Makes one slot for each place, in the order of GiftBagAwardList, because SaveSelectAward matches
// slots and places by index. Leaving a place out here would put picks into the wrong places.
std::vector<PoolSlot> SlotsOf(const Bag& bag) {
  std::vector<PoolSlot> slots;
  for (const auto& place : bag.GiftBagAwardList) {
    PoolSlot& slot =
        slots.emplace_back(PoolSlot{.reward = place->HaveAwardData ? place->rewardData : nullptr});
    if (place->IsFixedBonus) continue;
    for (const auto& choice : place->allGiftBagBoxList)
      slot.choices.push_back(MakeRewardData({choice->itemType, choice->itemId, choice->item}));
  }
  return slots;
}

// A bag with what the player has put into it.
class OperationCoustomGiftBagItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto bag = Data<Bag>();
    const bool done = bag->RewardStatus == State::Completed,
               composed = bag->RewardStatus == State::AlreadyCoustom;
    titleLabel->SetText(TitleOf(*bag));
    limitBuyLabel->SetText(TextOf("LimitBuyTimes", bag->RemainBuyCount));
    vipLabel->SetText(bag->chargeTemplate ? TextOf("VIP_VipAddExp", bag->chargeTemplate->getVIPExp) : "");
    if (bag->coustomGiftBagTemplate)
      boxBottomImageCtrl->SetImage(bag->coustomGiftBagTemplate->giftPackTexture);
    std::vector<Shared<RewardData>> rewards;
    // A place without a reward still gets a blank RewardData, so the grid keeps a cell for it.
    // OnSlotClick tells the two apart with IsReward and opens the panel for a blank one.
    for (const PoolSlot& slot : SlotsOf(*bag))
      rewards.push_back(slot.reward ? slot.reward : MakeShared<RewardData>());
    slotGrid->SetInfoList(rewards, slotCell);
    slotGrid->SetItemCallbackAction({this, &OperationCoustomGiftBagItem::OnSlotClick});
    // While the bag is in NotReach the buy button itself leads to the panel, so this second way in
    // is shown just for AlreadyCoustom.
    coustomButton->SetActive(composed);
    buyBtn->SetIsEnabled(!done);
    buyBtn->label->SetText(done              ? TextOf("designbag11")
                           : !composed       ? TextOf("designbag5")
                           : bag->IsFreeGift ? TextOf("designbag0")
                                             : PriceOf(bag->chargeTemplate));
  }
  void OnClickCoustomButton() { Open(panels::CoustomGiftBagPanel, Data<Bag>()); }
  void OnBuyBtnClick() {
    const auto bag = Data<Bag>();
    // This check comes first so that neither payment nor request can start for an unfilled bag.
    // After it a charge template leads to payment, and a bag without one is requested if it is
    // free.
    if (bag->RewardStatus == State::NotReach) return OnClickCoustomButton();
    if (bag->chargeTemplate) return ChargeDataCenter::ChooseWayToCharge(*bag->chargeTemplate);
    const int32_t activity = ListedActivities::GetActivityIdByType(ActivityType::COUSTOMGIFTBAGACTIVITY);
    if (bag->IsFreeGift) ActivityCGMessage::CG_Get_ActivityReward(activity, bag->ActivityItemID, 1, true);
  }

 private:
  void OnSlotClick(UISuperGridItemCtrl& slot) {
    const auto reward = slot.Data<RewardData>();
    if (IsReward(reward)) return MUtils::ShowItemPoptips(reward, &slot.node());
    OnClickCoustomButton();
  }

  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> vipLabel{"vipLabel"};
  Field<UILabel> limitBuyLabel{"limitBuyLabel"};
  Field<UIImageCtrl> boxBottomImageCtrl{"boxBottomImageCtrl"};
  Field<UISuperGrid> slotGrid{"slotGrid"};
  Field<PoolCell> slotCell{"slotCell"};
  Field<Node> coustomButton{"coustomButton"};
  Field<UIButton3> buyBtn{"buyBtn"};
};
const ComponentClass<OperationCoustomGiftBagItem, &OperationCoustomGiftBagItem::OnClickCoustomButton,
                     &OperationCoustomGiftBagItem::OnBuyBtnClick>
    kBagItem;

// Bags whose content the player puts together.
class BagsView : public ActivityView {
 public:
  void OnEnable() override {
    Watch(EmDataType::CoustomGiftBagInit, &BagsView::Redraw);
    Watch(EmDataType::CoustomGiftBagRefresh, &BagsView::Redraw);
  }

 private:
  void Fill() override {
    activityNotice->SetText(TextOf("designbag4"));
    CountDownTo(activity()->activityListData->endTime, AtEnd::Remove);
    Redraw();
  }
  void Leave() override {
    // Leaving while the activity still runs keeps the cache; it is dropped once the end time is
    // reached. There may be no activity at all here, hence the first check.
    if (activity() && activity()->activityListData->endTime <= ServerNow())
      GiftOffers::ClearCoustomGiftBagCache();
  }
  // The bag that was put together last stays in front until it is bought.
  void Redraw() {
    const int32_t in_front = ActivityStore::State().CacheCoustomGiftItemID;
    auto bags = ActivityStore::State().CoustomGiftBagList;
    // false sorts before true, so the bag in front gets the smaller pair whatever its order. With
    // orders 1, 2, 3 and the third bag in front the pairs are (true, 1), (true, 2), (false, 3),
    // which gives 3, 1, 2.
    std::ranges::stable_sort(
        bags, {}, [=](const auto& bag) { return std::pair(bag->ActivityItemID != in_front, bag->Order()); });
    itemsGrid->SetInfoList(bags, activityItemTemp);
  }

  Field<UISuperGrid> itemsGrid{"itemsGrid"};
  Field<OperationCoustomGiftBagItem> activityItemTemp{"activityItemTemp"};
};
const ComponentClass<BagsView> kBagsView;
const CentrePage kBagsPage("ActivityBags", {ActivtyTemplateType::CoustomGiftBag});

// Where the player fills a bag. What was chosen is kept on this device until it is sent.
class UICoustomGiftBagPanel : public PanelOf<panels::CoustomGiftBagPanel> {
 public:
  void OnOpen(Shared<Bag> bag) override {
    bag_ = bag;
    titleLabel->SetText(TitleOf(*bag_));
    if (bag_->coustomGiftBagTemplate) {
      boxBottomImageCtrl->SetImage(bag_->coustomGiftBagTemplate->propsPackIcon);
      boxTopImageCtrl->SetImage(bag_->coustomGiftBagTemplate->propsLidIcon);
    }
    boxTopImageCtrl->node().SetActive(false);
    packingEffect->Play();
    picker->onPick = {this, &UICoustomGiftBagPanel::ShowButton};
    picker->Show(SlotsOf(*bag_));
    // The slots may come already filled, so the button has to match them before the first pick.
    ShowButton();
    Watch(EmDataType::OperationActivityShowList, &UICoustomGiftBagPanel::CheckOpen);
  }
  // Drops the touch block and with it the mark that a closing is under way, also when CheckOpen
  // closes the panel during the animation.
  void OnClose() override { closing_ = nullptr; }
  // A full bag that the server doesn't know yet counts as wanted.
  void CloseClick() override {
    // Picks count as news, and so does a bag still in NotReach, even without a new pick. News is
    // sent if the slots are complete; a half-filled bag is just saved on the device and the panel
    // closes at once.
    const bool is_news = bag_->RewardStatus == State::NotReach || picker->HasPicks();
    if (is_news && IsComplete(picker->Slots())) return OnClickCompleteButton();
    SaveSelectAward();
    ClosePanel();
  }
  void OnClickCompleteButton() {
    // The token doubles as a flag: a second click during the animation must not start a second
    // routine and send the choice twice.
    if (closing_) return;
    closing_ = BlockTouches();
    // Comes before the routine because Send reads the ids from the bag's places, not from the
    // picker.
    SaveSelectAward();
    StartRoutine(CloseBox());
  }

 private:
  void ShowButton() { completeButton->SetIsEnabled(IsComplete(picker->Slots())); }
  void CheckOpen() {
    if (!ListedActivities::IsActivityOpen(ActivityType::COUSTOMGIFTBAGACTIVITY)) ClosePanel();
  }

  // The lid falls, and then the choice is sent.
  Routine CloseBox() {
    constexpr float kFall = 0.2f;
    const Vec3 kAbove(0, 40, 0);
    boxEffect->Play(1, {});
    co_await Seconds(0.6);
    packingEffect->Stop();
    Node& lid = boxTopImageCtrl->node();
    // Read before the lid is lifted by 40, since the tween has to end here.
    const Vec3 place = lid.Position();
    lid.SetPosition(place + kAbove);
    lid.SetActive(true);
    TweenPosition::Start(lid, kFall, place);
    // The fall takes 0.2 of these 0.5 seconds, so the closed box stays in view for about 0.3 more.
    co_await Seconds(0.5);
    // At least 1.1 seconds after the click the activity may be gone. Then nothing is sent, but the
    // panel closes all the same.
    if (const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::COUSTOMGIFTBAGACTIVITY))
      Send(*activity);
    ClosePanel();
  }
  void Send(const OperationActiviyData& activity) {
    std::vector<int32_t> choices;
    for (const auto& slot : bag_->GiftBagAwardList) {
      if (!slot->IsFixedBonus) choices.push_back(slot->GetGiftBagBoxTemplateID());
    }
    GiftOffers::KeepInFront(bag_->ActivityItemID);
    ActivityCGMessage::CG_CustomizedGiftSelect(activity.activityListData->activityId, bag_->ActivityItemID,
                                               choices, true);
  }
  void SaveSelectAward() {
    const auto& saved = PlayerPreferEntries::CoustomGiftBagID;
    const auto& slots = picker->Slots();
    for (size_t i = 0; i < slots.size(); ++i) {
      CoustomGiftBagOneAwardData& place = *bag_->GiftBagAwardList[i];
      // A negative index means no pick, and the place keeps what it had. Otherwise the index
      // counts into allGiftBagBoxList, from which SlotsOf built the choices in the same order.
      if (slots[i].picked < 0) continue;
      place.Pick(place.allGiftBagBoxList[static_cast<size_t>(slots[i].picked)]->ID);
      // The known keys are read anew in each round because the round before may have added one.
      // Saving keys 11 and 12 turns an empty list into 11 and then 11|12; saving 11 again writes
      // its value but leaves the list alone.
      const std::string key = std::to_string(place.SlotKey(bag_->ActivityItemID)), known = saved.Get();
      PlayerPreferEntries::CoustomGiftBagAward.Set(key, place.GetGiftBagBoxTemplateID());
      if (!Contains(Split(known, '|', EmptyPieces::Dropped), key))
        saved.Set(known.empty() ? key : Join(known, "|", key));
    }
    Publish(EmDataType::CoustomGiftBagRefresh, {bag_});
  }

  Field<UILabel> titleLabel{"title"};
  Field<UIImageCtrl> boxBottomImageCtrl{"boxBottomImageCtrl"};
  Field<UIImageCtrl> boxTopImageCtrl{"boxTopImageCtrl"};
  Field<UIParticleEffect> boxEffect{"boxEffect"}, packingEffect{"packingEffect"};
  Field<PoolPicker> picker{"picker"};
  Field<UIButton3> completeButton{"completeButton"};
  Shared<Bag> bag_;
  BlockToken closing_;
};
const PanelClass<UICoustomGiftBagPanel, &UICoustomGiftBagPanel::OnClickCompleteButton> kBagPanel(
    panels::CoustomGiftBagPanel);
const PanelSample kBagSample(
    panels::CoustomGiftBagPanel,
    {.before = [] { ActivityDetails::RequestActivityDetail(ActivityType::COUSTOMGIFTBAGACTIVITY); },
     .args = [] { return Args{FirstOf(ActivityStore::State().CoustomGiftBagList)}; }});

}  // namespace
}  // namespace game::activities
