/*
 * Shows a row of boxes that open with payment, and lets the player pay towards the next one or
 * collect those already open. The boxes come from the stored LIMITTIMEOFFER activity, which
 * Items() looks up at each use, so the panel keeps no list of its own. Opening asks for the
 * detail, and news of it runs Redraw, which fills the row and hands the selected place to ShowBox.
 * A tap on a box runs ShowBox alone. Both buttons act on the box that is selected at that moment.
 */
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_store.h"
#include "data/go_to.h"
#include "data/lists.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/city/public/timed_event.h"
#include "features/offers/public/box_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationLimitedTimeOffersPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/toast.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"
#include "widgets/items/award_grid.h"

namespace game::offers {
namespace {

using Boxes = List<Shared<ActivityItemBean>>;

// Boxes that unlock one after the other as the player pays; what is in them is free.
class UIOperationLimitedTimeOffersPanel : public PanelOf<panels::OperationLimitedTimeOffersPanel> {
 public:
  void OnOpen() override {
    // An event that is over ends here, before anything is watched or asked for.
    if (activities::LeaveIfOver(*this, ActivityType::LIMITTIMEOFFER)) return;
    Watch(EmDataType::OperationActivityShowItemDetail, &UIOperationLimitedTimeOffersPanel::Redraw);
    AskWith(&UIOperationLimitedTimeOffersPanel::Ask);
  }

  void OnChargeBtnClick() {
    // Places count from 0. With boxes collected, collectable, locked, locked, NextLocked gives 2:
    // paying at box 3 only brings the notice, while box 2 leads to the recharge panel.
    if (boxes->Selected() > NextLocked(Items())) return Toast("OperationLimitTimeOfferUnlockNext");
    GoTo(panels::UIRechargePanel);
  }
  void OnReceiveBtnClick() {
    // No request goes out for a place without a box. A box also proves that Offer() isn't null, as
    // Items() is empty without an offer.
    if (const auto box = EntryAt(Items(), boxes->Selected()))
      ActivityCGMessage::CG_Get_ActivityReward(Offer()->activityListData->activityId, box->activityItemId, 0,
                                               true);
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::LIMITTIMEOFFER); }
  static ActivityStore::Activity Offer() {
    return ListedActivities::GetActivityByTYpe(ActivityType::LIMITTIMEOFFER);
  }
  static const Boxes& Items() {
    // Static, because a reference to it is returned and must outlive the call.
    static const Boxes kNone;
    const auto offer = Offer();
    return offer ? offer->Items() : kNone;
  }
  // The last one if all are unlocked.
  static int32_t NextLocked(const Boxes& items) {
    const auto is_locked = [](const auto& box) {
      return activities::StateOf(box->rewardState) == RewardState::NotYet;
    };
    const int32_t locked = IndexWhere(items, is_locked);
    // A negative index means that no box is locked. Four unlocked boxes then give 3, and an empty
    // list gives -1, which is no box.
    return locked < 0 ? static_cast<int32_t>(items.size()) - 1 : locked;
  }

  void Redraw() {
    const Boxes& items = Items();
    content->SetActive(!items.empty());
    // Only an offer has items, so Offer() can be followed without a check below.
    if (items.empty()) return;
    activities::CloseAtEnd(*countDownTimer, Offer()->activityItemDetail->endTime);
    std::vector<BoxLook> looks;
    for (const auto& box : items) {
      looks.push_back({NameOf(*box), activities::StateOf(box->rewardState),
                       TextOf("Pay_Price", ProgressParts(box->progress).Text(0))});
    }
    boxes->onSelect = {this, &UIOperationLimitedTimeOffersPanel::ShowBox};
    boxes->Show(looks, NextLocked(items));
    // Draws the box again even if the selection stayed, because its state may have changed from
    // locked to collectable. The place is read from the row, as it may be the player's choice and
    // not NextLocked.
    ShowBox(boxes->Selected());
  }
  static std::string NameOf(const ActivityItemBean& box) {
    // A box is named after its first reward; without rewards the name is empty.
    const Rewards rewards(box.itemRewardList);
    return rewards.empty() ? "" : GetCommonItemInfo(rewards.front().kind, rewards.front().id).myName;
  }

  void ShowBox(int32_t place) {
    const auto box = EntryAt(Items(), place);
    if (!box) return;
    const ProgressParts parts(box->progress);
    lblChargeNum->SetText(TextOf("OperationLimitTimeOfferChargeNum", parts.Text(0)));
    lblGiftValue->SetText(TextOf("OperationLImitTimeOfferGiftValue", parts.Text(1)));
    const RewardState state = activities::StateOf(box->rewardState);
    // The three nodes test one state for different values, so at most one of them is shown.
    buyObj->SetActive(state == RewardState::NotYet);
    canReceiveObj->SetActive(state == RewardState::Collect);
    alreadyReceiveObj->SetActive(state == RewardState::Collected);
    ShowContents(*box);
  }
  // A gift pack is shown by what it holds.
  void ShowContents(const ActivityItemBean& box) {
    const Rewards rewards(box.itemRewardList);
    // Only a NormalItem can be a pack, so other kinds skip the lookup. Its useID must then be
    // found in the gift table too. If either row is missing, or there are no rewards, the box's
    // own reward list is shown.
    const auto pack = rewards.empty() || rewards.front().kind != EItemType::NormalItem
                          ? nullptr
                          : ItemTemplateVODataCenter::GetTemplateVO(rewards.front().id, false);
    const bool holds = pack && giftTemplateVODataCenter::GetTemplateVO(pack->useID, false);
    holds ? gridCtrl->ShowGiftItem(pack->useID) : gridCtrl->ShowAwards(box.itemRewardList);
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> countDownTimer{"timeLeft"};
  Field<BoxRow> boxes{"boxes"};
  Field<AwardGridCtrl> gridCtrl{"awards"};
  Field<UILabel> lblChargeNum{"amount"};
  Field<UILabel> lblGiftValue{"worth"};
  Field<Node> buyObj{"charge"};
  Field<Node> canReceiveObj{"receive"};
  Field<Node> alreadyReceiveObj{"received"};
};
const PanelClass<UIOperationLimitedTimeOffersPanel, &UIOperationLimitedTimeOffersPanel::OnChargeBtnClick,
                 &UIOperationLimitedTimeOffersPanel::OnReceiveBtnClick>
    kOffersPanel(panels::OperationLimitedTimeOffersPanel);
const PanelSample kOffersSample(panels::OperationLimitedTimeOffersPanel, {.player = "reveller"});

constexpr city::TimedEvent kFlashOffersEvents[] = {
    {.activity = ActivityType::LIMITTIMEOFFER, .served = "FlashOffers"}};
const city::TimedEvents kFlashOffersListed(kFlashOffersEvents);

}  // namespace
}  // namespace game::offers
