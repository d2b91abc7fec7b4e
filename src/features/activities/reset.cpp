/*
 * Runs an activity in which the player picks one pack out of several, buys it while a countdown
 * runs, and fills a bar towards a reward by paying. The view takes its state out of the activity's
 * `param` whenever it is filled, and the buttons then act on that copy. The main button opens the
 * choice while nothing runs and buys once a pack does. A confirmed choice goes to the server with
 * touches blocked until the answer, and after a success until the curtain effect is over. Two
 * further grid cells draw club bags, one for those still closed and one for those opened.
 */
#include "features/activities/reset.h"

#include "core/numbers.h"
#include "data/activities/activity_dots.h"
#include "data/activities/resident_activities.h"
#include "data/charge/charge_data_center.h"
#include "data/items/item_info.h"
#include "data/lists.h"
#include "engine/text.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/packs.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/inner_dialog.h"
#include "framework/ui_context.h"
#include "protocol/club.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"
#include "tables/rows/club.h"
#include "widgets/live_values.h"
#include "widgets/meters.h"
#include "widgets/parts/show_count.h"

namespace game::activities {
namespace {

// The parts of `progress` of a pack that can be chosen.
enum ChoicePart : size_t {
  // The order is that of the parts in the string, counted from 0, so a new entry may only go where
  // the string has its part.
  kTimesBought,
  kTimesAllowed,
  kGiftExperience,
  kPackGift,
  kGiftType,
  kPrice,
  kPackExperience,
  kPictures
};

// With 2 bought of 5 allowed this gives 3. It is not held at zero, so whoever decides by it tests
// for less than 1 or more than 0.
int32_t TimesLeft(const ActivityItemBean& pack) {
  const ProgressParts parts(pack.progress);
  return parts.Int(kTimesAllowed) - parts.Int(kTimesBought);
}

// Takes the second of the parts between bars, so "7|42" gives 42.
int32_t IconOf(std::string_view pictures) { return ProgressParts(pictures, '|').Int(1); }

// A pack that the player may choose to run.
class UIOperationRechargeResetItem : public UISuperGridItemCtrl {
 public:
  // The string is split in two stages: first into the parts of ChoicePart, then the picture part
  // again at its bars by IconOf.
  void SetInfo() override {
    const auto pack = Data<ActivityItemBean>();
    const ProgressParts parts(pack->progress);
    icon->SetImage(IconOf(parts.Text(kPictures)));
    awards->ShowAwards(pack->itemRewardList);
    priceLab->SetText(TextOf("Pay_Price", parts.Text(kPrice)));
    experience->SetText(TextOf("VIP_VipAddExp", parts.Int(kPackExperience)));
    restrictionTimes->SetText(TextOf("LimitBuyTimes", TimesLeft(*pack)));
    choose->SetIsEnabled(TimesLeft(*pack) > 0);
  }
  void OnResetBtnClick() { OnClick(); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UILabel> priceLab{"priceLab"};
  Field<UILabel> experience{"experience"};
  Field<UILabel> restrictionTimes{"restrictionTimes"};
  Field<UIButton3> choose{"choose"};
};
const ComponentClass<UIOperationRechargeResetItem, &UIOperationRechargeResetItem::OnResetBtnClick> kResetItem;

// The player chooses one of several packs, which is then on sale for a time. What he pays meanwhile fills a
// bar with a reward at its end.
class ResetView : public ActivityView {
 public:
  // Nothing is sent before the bar is full; the player just gets a notice.
  void OnClickGetGiftBag() {
    if (!IsBarFull()) return Toast("resetgiftpack23");
    ActivityCGMessage::CG_ResetCopy_GetTotalAward(activity()->activityListData->activityType, true);
  }
  // The order of the tests matters: without a running pack there is nothing to buy, and a pack
  // that is used up must stop here before either way of paying begins.
  void OnMainButton() {
    if (state_.status != ResetState::kRunning) return choice->Show(true);
    // This is null when `state_.gift` is no row of the gifts but already names a product. The
    // purchase then goes past the item branch to Product(), which can deal with both.
    const auto gift = GiftsTemplateVODataCenter::GetTemplateVO(state_.gift, false);
    if (state_.Left() < 1) return Toast("LimitActivity_BuyEnough");
    if (gift && gift->mode == kForItem) return ActivityCGMessage::CG_Resident_GiftBuy(gift->statusID, true);
    if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
  }
  void CloseChoice() { choice->Show(false); }

 private:
  // The state has to be read first, as the bar, the price and the button below all work from
  // `state_`.
  void Fill() override {
    state_ = ResetState::Read(activity()->activityListData->param);
    const auto& detail = activity()->activityItemDetail;
    // The status alone is not enough, since the rewards and the times come from the detail, which
    // may be absent. ShowRunning may be given `*detail` only because of this test.
    const bool runs = detail && state_.status == ResetState::kRunning;
    running->SetActive(runs);
    emptyImage->SetActive(!runs);
    countDownTimer->node().Parent()->SetActive(runs);
    choiceGrid->SetInfoList(activity()->Items(), resetGiftBagItem);
    // The pack is taken from the cell at the moment of the tap, so a cell that has been filled
    // anew gives its present pack.
    choiceGrid->SetItemCallbackAction(
        [this](UISuperGridItemCtrl& cell) { StartRoutine(AskForChoice(cell.Data<ActivityItemBean>())); });
    ShowBar();
    // Without a running pack the button stays enabled because it leads to the choice. With one it
    // needs purchases left: 3 bought of 3 disables it.
    resetBtn->SetIsEnabled(!runs || state_.Left() > 0);
    resetBtn->label->SetText(runs ? PriceOf(Product()) : TextOf("resetgiftpack3"));
    if (runs) ShowRunning(*detail);
  }
  // Once the page has been seen, its dot stays only for a reward that can be collected. Giving up
  // `busy_` here keeps touches from staying blocked if the player leaves during the request or the
  // curtain.
  void Leave() override {
    if (activity() && UiContext::Exists()) SetActivityDot(activity()->Type(), IsBarFull());  // seen
    busy_ = nullptr;
    choice->node().SetActive(false);
  }

  void ShowRunning(const GC_Show_ActivityDetail_Msg& detail) {
    // A copy, as experience may be added below and the message itself must stay as it came.
    Rewards rewards = detail.globalRewardList;
    const auto product = Product();
    const auto is_experience = [](const Amount& reward) { return reward.kind == EItemType::vipnumber; };
    // Experience from the product is added only if the list has none, or it would appear twice.
    if (product && std::ranges::none_of(rewards, is_experience))
      rewards.emplace_back(EItemType::vipnumber, 0, product->getVIPExp);
    awards->ShowAwards(rewards.ToRewardData());
    restrictionTimes->SetText(TextOf("LimitBuyTimes", state_.Left()));
    // The picture is found in two steps, from the gift to its function row by `TypeID`, and from
    // there to the icon. If either row is missing, the icon stays as it was.
    const auto source = GiftsTemplateVODataCenter::GetTemplateVO(state_.source, false);
    const auto function =
        source ? ResidentActivities::GetFunctionTemplateVOByFuncId(source->TypeID) : nullptr;
    if (function) icon->SetImage(IconOf(function->pictureID));
    CountDownTo(detail.endTime, AtEnd::Nothing);
    const double whole = static_cast<double>(detail.endTime - detail.startTime);
    // The gauge shows the time that has passed, not what is left: of 200 with 50 left it is 1 -
    // 0.25, so 75%. A length of zero or less gives 0 instead of a division. `whole` is captured by
    // value because `detail` is only a reference.
    countDownTimer->SetShowTimeFunc([this, whole](int64_t left, UILabel& label) {
      label.SetText(TimeLeftText(left));
      ShowPassed(whole > 0 ? 1 - Ratio(static_cast<double>(left), whole) : 0);
    });
  }
  void ShowPassed(float passed) {
    gauge->SetSlider(1, passed);
    gauge->SetSliderText(Format("{0:F0}%", passed * 100));
  }
  void ShowBar() {
    const int32_t goal = Goal();
    moneySlider->SetValue(Ratio(state_.money, goal));
    part::ShowCount(moneyValue, state_.money, goal);
    getGiftBagDot->SetActive(IsBarFull());
    bagReady->SetActive(IsBarFull());
  }
  // The goal is in row 1 of the constants and is 0 if that row is missing.
  static int32_t Goal() {
    const auto row = RefreshConstantTemplateVODataCenter::GetTemplateVO(1, false);
    return row ? row->amountMoney : 0;
  }
  // The goal must be above 0, or a missing row would make the bar full with nothing paid.
  bool IsBarFull() const { return Goal() > 0 && state_.money >= static_cast<float>(Goal()); }
  // The number in `state_.gift` is first looked up as a gift row, whose `statusID` names the
  // product. If there is no such row, the number itself is taken as that status.
  Ptr<const ChargeTemplateVO> Product() const {
    const auto gift = GiftsTemplateVODataCenter::GetTemplateVO(state_.gift, false);
    return ChargeDataCenter::GetChargeTemplateVOByStatus(gift ? gift->statusID : state_.gift);
  }

  // It is for some days.
  Routine AskForChoice(Shared<ActivityItemBean> pack) {
    // Tested before the question, so that nobody is asked to confirm a pack that can't be chosen.
    // The shared pointer is passed by value and keeps the pack alive while the answer is awaited.
    if (TimesLeft(*pack) < 1) {
      Toast("LimitActivity_BuyEnough");
      co_return;
    }
    const auto asking = game::Ask(TextOf("resetgiftpack_Ask"));
    const bool agreed = co_await asking;
    if (agreed) Choose(pack);
  }
  // Touches wait until the server has answered, and then for the curtain.
  KXTask<> Choose(Shared<ActivityItemBean> pack) {
    const std::string progress = pack->progress;
    const ProgressParts parts(progress);
    // Blocked before the request goes out, so a second tap can't send another choice.
    busy_ = BlockTouches();
    const auto sending =
        Send(ActivityCGMessage::CG_ResetCopy_Activity, parts.Int(kGiftType), parts.Int(kPackGift));
    const auto chosen = co_await sending;
    choice->node().SetActive(false);  // at once, as the curtain takes its place
    if (chosen) {
      startEffect->Play(kCurtain, {});
      // Here the block stays and EndWait lifts it; a failed request has no curtain to wait for and
      // lifts it at once.
      StartRoutine(EndWait());
    } else {
      busy_ = nullptr;
    }
  }
  Routine EndWait() {
    co_await Seconds(kCurtain);
    busy_ = nullptr;
  }
  // In seconds. The effect and the wait for it share this value, so touches return just as the
  // curtain ends.
  static constexpr float kCurtain = 1.2f;

  Field<Node> running{"running"};
  Field<Node> emptyImage{"emptyImage"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UILabel> restrictionTimes{"left"};
  Field<UIImageCtrl> icon{"packIcon"};
  Field<SliderCtrl> gauge{"gauge"};
  Field<UIButton3> resetBtn{"resetBtn"};
  Field<UIProgressBar> moneySlider{"moneySlider"};
  Field<UILabel> moneyValue{"moneyValue"};
  Field<Node> getGiftBagDot{"getGiftBagDot"}, bagReady{"bagReady"};
  Field<UIParticleEffect> startEffect{"startEffect"};
  Field<InnerDialog> choice{"choice"};
  Field<UISuperGrid> choiceGrid{"choiceGrid"};
  Field<UIOperationRechargeResetItem> resetGiftBagItem{"resetGiftBagItem"};
  // Replaced as a whole by each Fill, and what the buttons go by in between.
  ResetState state_;
  // Touches are blocked while this holds a token. EndWait, a failed Choose and Leave let it go.
  BlockToken busy_;
};
const ComponentClass<ResetView, &ResetView::OnClickGetGiftBag, &ResetView::OnMainButton,
                     &ResetView::CloseChoice>
    kResetView;
const CentrePage kResetPage("ActivityReset", {ActivtyTemplateType::RechargeReset});

// Whoever buys such a pack brings the members of his club a bag, too. The club lists those bags.
void ShowBagIcon(UIImageCtrl& icon, int32_t pack) {
  const auto row = RefreshGiftPackTemplateVODataCenter::GetTemplateVO(pack, false);
  icon.SetImage(row ? row->alliancePackIcon : 0);
}

// A bag that waits to be opened, with who has brought it.
class UIOperationRechargeResetClubGiftBagItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto bag = Data<ClubResetGiftBean>();
    ShowBagIcon(*icon, bag->templateId);
    // Escaped so that markup characters in a name appear as text and don't style the label.
    giver->SetText(EscapeMarkup(bag->name));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> giver{"giver"};
};
const ComponentClass<UIOperationRechargeResetClubGiftBagItem> kClubBag;

// Who has opened a bag, and what he found.
class UIOperationRechargeResetClubGetGiftBagItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto bag = Data<ClubResetGiftBean>();
    ShowBagIcon(*icon, bag->templateId);
    // One field carries both names with a bar between them. With fewer than two parts the texts
    // are left alone, though the icon has already been set.
    const ProgressParts names(bag->name, '|');  // who gave it, and who has opened it
    if (names.size() < 2) return;
    const Rewards rewards(bag->rewardDataList);
    giver->SetText(TextOf("Giftbagrecord1", EscapeMarkup(names.Text(0))));
    // Only the first reward is named, and an empty list shows 0.
    received->SetText(TextOf("Giftbagrecord2", MUtils::GetTimeDescription(ServerNow() - bag->receiveTime),
                             rewards.empty() ? 0 : rewards.front().count, EscapeMarkup(names.Text(1))));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> giver{"giver"};
  Field<UILabel> received{"received"};
};
const ComponentClass<UIOperationRechargeResetClubGetGiftBagItem> kClubRecord;

}  // namespace

ResetState ResetState::Read(std::string_view param) {
  const ProgressParts parts(param);
  return {.status = parts.Int(0),
          .money = ParseNumber<float>(parts.Text(1)).value_or(0),
          .gift = parts.Int(2),
          .bought = parts.Int(3),
          .limit = parts.Int(4),
          .source = parts.Int(5)};
}

}  // namespace game::activities
