/*
 * Sells gifts one after the other and moves a bar along the row as they are bought. The buy button
 * sets bought_ and starts the payment; when the list then changes, Redraw keeps the bought gift in
 * view. The closing of the reward panel calls RunOn, which sets runs_, and OnUpdate moves the bar
 * frame by frame up to the next gift, clears both flags and redraws. While runs_ is set, closing
 * and buying do nothing. Which gift is next isn't stored but worked out from rewardState at each
 * use.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_store.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/CommonRewardPanelClose.h"
#include "data_types/GIFTLIMITACTIVITY_SHOW.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/offers/public/box_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIGiftsLimitActivityPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/texts/count_down_timer.h"

namespace game::offers {
namespace {

using Gifts = List<Shared<ActivityItemBean>>;

constexpr float kFillSpeed = 0.3f;                               // of the bar, a second
enum GiftPart : size_t { kProduct, kNotShown, kValue, kPrice };  // what a gift's `param` lists

// Gifts for money that are bought one after the other. Once a purchase has been admired, the bar runs on to
// the next one.
class UIGiftsLimitActivityPanel : public PanelOf<panels::UIGiftsLimitActivityPanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::GIFTLIMIT_ACTIVITY)) return;
    // Clears what an earlier opening may have left, so that the bar doesn't start to run by
    // itself.
    bought_ = runs_ = false;
    Watch(EmDataType::GIFTLIMITACTIVITY_SHOW, &UIGiftsLimitActivityPanel::Redraw);
    Listen(EmDataType::CommonRewardPanelClose, &UIGiftsLimitActivityPanel::RunOn);
    SetDot(EmRedPointType::GIFTSLIMIT_ACTIVITY, 0);
    AskWith(&UIGiftsLimitActivityPanel::Ask);
  }
  void CloseClick() override {
    if (!runs_) ClosePanel();
  }

  void OnUpdate() override {
    if (!runs_) return;
    // Worked out in each frame, so a list that changes during the run moves the target too.
    const float target = FillAt(NextGift());
    // The step grows with the frame time, so the pace doesn't depend on the frame rate. With five
    // gifts the way to the next one is 0.2 of the bar and takes about two thirds of a second.
    // std::min stops the last step at the target.
    slider->SetValue(std::min(slider->Value() + kFillSpeed * world().Clock().delta, target), false);
    if (slider->Value() < target) return;
    // Both flags must fall before Redraw: with bought_ still set, it would select the old gift
    // again and put the bar back below it.
    runs_ = bought_ = false;
    Redraw();
  }

  void OnClickBuyBtn() {
    const auto gift = EntryAt(Items(), boxes->Selected());
    const auto product = gift ? ProductOf(*gift) : nullptr;
    if (runs_ || !product) return;
    // Only notes that a purchase was begun. Whether it went through is seen from the gift's
    // rewardState.
    bought_ = true;
    ChargeDataCenter::ChooseWayToCharge(*product);
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::GIFTLIMIT_ACTIVITY); }
  static ActivityStore::Activity Chain() {
    return ListedActivities::GetActivityByTYpe(ActivityType::GIFTLIMIT_ACTIVITY);
  }
  static const Gifts& Items() {
    const auto chain = Chain();
    // The chain can be there before its detail is, so each is checked by itself.
    const auto detail = chain ? chain->activityNoGlobalNormalDetail : nullptr;
    return ItemsOf(detail ? detail->activityItemBeanList : nullptr);
  }
  // Any state other than 0 counts as bought.
  static bool IsBought(const Shared<ActivityItemBean>& gift) { return gift->rewardState != 0; }
  // The last one if all are bought.
  static int32_t NextGift() {
    const int32_t next = IndexWhere(Items(), [](const auto& gift) { return !IsBought(gift); });
    // With gifts bought, bought, open, open the result is 2; an empty list gives -1.
    return next < 0 ? static_cast<int32_t>(Items().size()) - 1 : next;
  }
  // The bar ends below the box.
  static float FillAt(int32_t place) {
    // Half a box is added to reach its middle: of five gifts, place 0 gives 0.1, place 2 gives 0.5
    // and place 4 gives 0.9.
    return Ratio(static_cast<double>(place) + 0.5, static_cast<double>(Items().size()));
  }
  static ChargeDataCenter::Product ProductOf(const ActivityItemBean& gift) {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(ProgressParts(gift.param, '|').Int(kProduct));
  }

  void Redraw() {
    content->SetActive(!Items().empty());
    if (Items().empty()) return;
    activities::CloseAtEnd(*timer, Chain()->activityListData->endTime);
    std::vector<BoxLook> looks;
    for (const auto& gift : Items()) {
      // The size is read before the new look is added, so the captions count from 1.
      looks.push_back({TextOf("GiftChain_Number", looks.size() + 1),
                       IsBought(gift) ? RewardState::Collected : RewardState::NotYet});
    }
    // What was just bought stays in sight until its rewards have been shown.
    const bool waits = bought_ && boxes->Selected() >= 0 && IsBought(EntryAt(Items(), boxes->Selected()));
    // Say place 1 of five was just bought. NextGift is already 2, but the selection stays at 1 and
    // the bar at 0.3, from where the run later goes on to 0.5.
    const int32_t selected = waits ? boxes->Selected() : NextGift();
    boxes->onSelect = {this, &UIGiftsLimitActivityPanel::ShowGift};
    boxes->Show(looks, selected);
    slider->SetValue(FillAt(selected), false);
    ShowGift(boxes->Selected());
  }

  void ShowGift(int32_t place) {
    const auto gift = EntryAt(Items(), place);
    if (!gift) return;
    awardGrid->ShowAwards(gift->itemRewardList);
    showPriceLab->SetText(TextOf("giftBagActivities4", ProgressParts(gift->param, '|').Text(kPrice)));
    const auto product = ProductOf(*gift);
    // Each gift can be looked at, but only the next one can be bought; a later one shows a text in
    // place of its price.
    const bool is_next = !IsBought(gift) && place == NextGift();
    buyBtn->SetIsEnabled(is_next && product);
    buyBtn->label->SetText(IsBought(gift) ? TextOf("giftBagActivities7")
                           : is_next      ? PriceOf(product)
                                          : TextOf("giftBagActivities8"));
  }

  // Without bought_, the closing of a reward panel that has nothing to do with a purchase here
  // would count too. After the last gift NextGift stays at that place, so the bar has no way left
  // to go and runs_ stays false.
  void RunOn() { runs_ = bought_ && !Items().empty() && slider->Value() < FillAt(NextGift()); }

  Field<Node> content{"content"};
  Field<BoxRow> boxes{"boxes"};
  Field<UIProgressBar> slider{"bar"};
  Field<AwardGridCtrl> awardGrid{"awards"};
  Field<UIButton3> buyBtn{"buyBtn"};
  Field<UILabel> showPriceLab{"worth"};
  Field<UICountDownTimer> timer{"timeLeft"};
  bool bought_ = false;  // a purchase was begun, and the bar has not run on since
  bool runs_ = false;
};
const PanelClass<UIGiftsLimitActivityPanel, &UIGiftsLimitActivityPanel::OnClickBuyBtn> kChainPanel(
    panels::UIGiftsLimitActivityPanel);
const PanelSample kChainSample(panels::UIGiftsLimitActivityPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
