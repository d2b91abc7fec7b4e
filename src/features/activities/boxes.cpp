/*
 * Sells one box per day and gives a big prize for the whole set. Fill sorts the boxes by day, lets
 * BoxToShow choose the one to begin with and passes it to Select, which keeps pager, grid, awards
 * and buy button on the same box; turning the pager or clicking a box ends there too. For the big
 * prize a click starts a routine that opens the chest and then asks the server, while OnBigPrize
 * stores the state from the answer. The flag opening_ keeps redraws off the chest meanwhile.
 */
#include "features/activities/boxes.h"

#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/charge/charge_data_center.h"
#include "data/lists.h"
#include "data/under_way.h"
#include "data_types/NewDailyRechargeGetBigPrize.h"
#include "engine/scene/palette.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DailyRechargeBigPrizePreviewPanel.h"
#include "protocol/send.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/pager.h"
#include "widgets/items/pack_list.h"
#include "widgets/motion/shake.h"

namespace game::activities {
namespace {

// An entry's rewardState. The big prize has the same: not yet, to be taken, taken.
enum BoxState { kNotYet, kOnSale, kBoxBought };

// A box of one day.
class OperationDailyRechargeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto box = Data<ActivityItemBean>();
    boxNameLabel->SetText(TextOf("dailyCharge8", box->activityItemId));
    boxNameLabel->SetColor(box->rewardState == kBoxBought ? palette::kQuiet : palette::kText);
    alreadyBuyGo->SetActive(box->rewardState == kBoxBought);
    cannotBuyGo->SetActive(box->rewardState == kNotYet);
    canBuyGo->SetActive(box->rewardState == kOnSale);
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectGo->SetActive(selected); }

 private:
  Field<UILabel> boxNameLabel{"boxNameLabel"};
  Field<Node> selectGo{"selectGo"};
  Field<Node> alreadyBuyGo{"alreadyBuyGo"};
  Field<Node> cannotBuyGo{"cannotBuyGo"};
  Field<Node> canBuyGo{"canBuyGo"};
};
const ComponentClass<OperationDailyRechargeItem> kBox;

// A box for money each day, and a big prize for all of them.
class BoxesView : public ActivityView {
 public:
  void OnEnable() override { Listen(EmDataType::NewDailyRechargeGetBigPrize, &BoxesView::OnBigPrize); }

  void OnBuyClick() {
    const auto& detail = activity()->activityItemDetail;
    if (!detail || detail->endTime <= ServerNow()) return Toast("LimitActivity_OutTime");
    const auto product = ProductOf(EntryAt(boxes_, pager->Place()));
    if (product) ChargeDataCenter::ChooseWayToCharge(*product);
  }
  void OnBigPrizeClick() {
    const auto& detail = activity()->activityItemDetail;
    if (!detail || opening_) return;
    if (detail->globalRewardState == kOnSale) {
      opening_ = true;
      StartRoutine(OpenBigPrize());
    } else {
      // Both before the prize can be taken and afterwards, a click shows what it may hold.
      Open(panels::DailyRechargeBigPrizePreviewPanel, detail->globalRewardList);
    }
  }

 private:
  void Fill() override {
    const auto& detail = activity()->activityItemDetail;
    content->SetActive(detail && !activity()->Items().empty());
    // Select reads a box by its index without a check, so nothing below may run with an empty
    // list.
    if (!content->IsActive()) return;
    CountDownTo(detail->endTime, AtEnd::Nothing);
    pager->onTurn = {this, &BoxesView::Select};
    boxGrid->SetItemCallbackAction([this](UISuperGridItemCtrl& box) { Select(box.nDataIndex); });
    // Read before Select moves the pager: this is the place the player was on.
    const int32_t selected = pager->Place();
    boxes_ = activity()->Items();
    std::ranges::stable_sort(boxes_, {}, [](const auto& box) { return box->activityItemId; });
    boxGrid->SetInfoList(boxes_, box);
    const int32_t first = BoxToShow(boxes_, detail->curDay);
    // The player's own choice survives a new Fill as long as the suggested box stays the same.
    // With first_ at 2 and the player on 0, another 2 keeps 0; once the box at 2 is bought the
    // suggestion becomes 3 and the view jumps there. The -1 set at the start and by Leave differs
    // from every valid place, so the next Fill follows the suggestion.
    const bool next_day = std::exchange(first_, first) != first;
    Select(next_day || selected < 0 ? first : selected);
    ShowBigPrize();
  }
  void Leave() override {
    first_ = -1;
    opening_ = false;
  }

  void Select(int place) {
    std::vector<int64_t> days;
    for (const auto& each : boxes_) days.push_back(each->activityItemId);
    const ActivityItemBean& chosen = *boxes_[static_cast<size_t>(place)];
    // The pager is given day ids, while place is an index into boxes_: for days 1 to 7, place 2
    // stands for day 3.
    pager->Show(days, chosen.activityItemId);
    boxGrid->SelectItem(place);
    awardCtrl->ShowAwards(chosen.itemRewardList);
    giftDiscountLabel->SetText(chosen.param.empty() ? "" : TextOf("dailyCharge5", chosen.param));
    giftDiscountLabel->node().Parent()->SetActive(!chosen.param.empty());
    const auto product = ProductOf(boxes_[static_cast<size_t>(place)]);
    // A box on sale whose product isn't found stays disabled, as OnBuyClick would have nothing to
    // charge.
    buyButton->SetIsEnabled(chosen.rewardState == kOnSale && product);
    buyButton->label->SetText(chosen.rewardState == kBoxBought ? TextOf("dailyCharge6")
                              : chosen.rewardState == kNotYet  ? TextOf("dailyCharge7", chosen.activityItemId)
                                                               : PriceOf(product));
  }
  static Ptr<const ChargeTemplateVO> ProductOf(const Shared<ActivityItemBean>& box) {
    return box ? ChargeDataCenter::GetChargeTemplateVOByStatus(IntOrZero(box->jumpTo)) : nullptr;
  }

  UIShakeCtrl& Chest() const { return *bigPrize->node().GetComponent<UIShakeCtrl>(); }
  void ShowBigPrize() {
    const int32_t state = activity()->activityItemDetail->globalRewardState;
    const auto bought =
        std::ranges::count(boxes_, kBoxBought, [](const auto& box) { return box->rewardState; });
    bigBoxProgressLabel->SetText(TextOf("dailyCharge10", bought, boxes_.size()));
    bigBoxProgressLabel->SetColor(state == kNotYet ? palette::kLack : palette::kGain);
    bigPrizeAlreadyGetGo->SetActive(state == kBoxBought);
    bigPrizeCanGetGo->SetActive(state == kOnSale);
    // While the chest is being opened the routine owns its picture and its motion. The progress
    // and marks above are still brought up to date, so an answer that arrives meanwhile changes
    // those but not the chest.
    if (opening_) return;
    bigPrize->SetSprite(state == kBoxBought ? "items/chest_open" : "items/chest_violet");
    Chest().Rock(state == kOnSale);
  }
  // The prize is asked for once its chest has opened. After a refusal that closes again.
  Routine OpenBigPrize() {
    constexpr float kShaking = 1, kLeap = 0.4f;
    openEffect->Play(kShaking, {});
    Chest().StartShake({0, 0, -10}, {0, 0, 10}, {}, 0.06f, kShaking, kShaking);
    co_await Seconds(kShaking);
    Chest().StopShake();
    // The shake may stop at a tilt, so the chest is set upright before it leaps.
    Chest().node().SetAngles({});
    bigPrize->SetSprite("items/chest_open");
    Chest().node().SetScale(1.4f);
    TweenScale::Start(Chest().node(), kLeap, {1, 1, 1}).easing = Easing::Overshoot;
    co_await Seconds(kLeap);
    const auto asking = Send(ActivityCGMessage::CG_Every_Day_Charge_Reward);
    // Waits with opening_ still set, which blocks further clicks and redraws of the chest. After
    // that ShowBigPrize draws from the stored state: if it is still kOnSale the chest turns violet
    // and rocks again, while kBoxBought leaves it open.
    co_await asking;
    opening_ = false;
    // The activity or its detail may have gone during the waits, and ShowBigPrize reads both
    // without a check.
    if (activity() && activity()->activityItemDetail) ShowBigPrize();
  }
  void OnBigPrize(const Shared<GC_Every_Day_Charge_Reward_Msg>& answer) {
    if (!activity() || !activity()->activityItemDetail) return;
    activity()->activityItemDetail->globalRewardState = answer->state;
    ShowBigPrize();
  }

  Field<Node> content{"boxes"};
  Field<UISuperGrid> boxGrid{"boxGrid"};
  Field<OperationDailyRechargeItem> box{"box"};
  Field<Pager> pager{"pager"};
  Field<AwardGridCtrl> awardCtrl{"awards"};
  Field<UILabel> giftDiscountLabel{"discount"};
  Field<UIButton3> buyButton{"buyButton"};
  Field<UILabel> bigBoxProgressLabel{"bigBoxProgressLabel"};
  Field<UISprite> bigPrize{"bigPrize"};
  Field<Node> bigPrizeAlreadyGetGo{"bigPrizeAlreadyGetGo"};
  Field<Node> bigPrizeCanGetGo{"bigPrizeCanGetGo"};
  Field<UIParticleEffect> openEffect{"openEffect"};
  int32_t first_ = -1;                    // the box to begin with, which the player may leave
  List<Shared<ActivityItemBean>> boxes_;  // by their days
  bool opening_ = false;
};
const ComponentClass<BoxesView, &BoxesView::OnBuyClick, &BoxesView::OnBigPrizeClick> kBoxesView;
const CentrePage kBoxesPage("ActivityBoxes", {ActivtyTemplateType::NewDailyRecharge});

// What the big prize may be: one of these.
class UIDailyRechargeBigPrizePreviewPanel : public PanelOf<panels::DailyRechargeBigPrizePreviewPanel> {
 public:
  void OnOpen(AwardList prizes) override { rewards->ShowAwards(prizes); }

 private:
  Field<AwardGridCtrl> rewards{"rewards"};
};
const PanelClass<UIDailyRechargeBigPrizePreviewPanel> kPreview(panels::DailyRechargeBigPrizePreviewPanel);
const PanelSample kPreviewSample(
    panels::DailyRechargeBigPrizePreviewPanel,
    {.before = [] { ActivityDetails::RequestActivityDetail(ActivityType::NewDailyRecharge); },
     .args =
         [] {
           const auto boxes = ListedActivities::GetActivityByTYpe(ActivityType::NewDailyRecharge);
           return Args{boxes->activityItemDetail->globalRewardList};
         }});

}  // namespace

int32_t BoxToShow(const List<Shared<ActivityItemBean>>& boxes, int32_t today) {
  const auto last = static_cast<int32_t>(boxes.size()) - 1;
  // Finds the first box whose day is today or later, which needs the order by day. For days 1 to 7
  // and today 3 that is place 2, or 3 once it is bought. Day 7 bought gives min(7, 6) = 6, and a
  // today of 9 finds nothing and also gives 6. An empty list yields -1, which is no valid place;
  // Fill turns back before that.
  const int32_t place = IndexWhere(boxes, [=](const auto& box) { return box->activityItemId >= today; });
  if (place < 0) return last;
  return std::min(boxes[static_cast<size_t>(place)]->rewardState == kBoxBought ? place + 1 : place, last);
}

}  // namespace game::activities
