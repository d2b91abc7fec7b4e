/*
 * Parts that sit on single city buttons and keep their extras in step with the data: count-downs,
 * marks for something new, pictures and captions. Two of them look at the clock in OnUpdate and
 * touch their label only when something has changed; others redraw when their kind of data is
 * announced. Count-downs carry callbacks, so a button can change at zero, or in its last hour,
 * without fresh data.
 */
#include "core/deadline.h"
#include "core/durations.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limited_offers.h"
#include "data/activities/online_reward.h"
#include "data/charge/charge_data_center.h"
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/recruit/recruit_events.h"
#include "data/role/city_dots.h"
#include "data/role/role_screens.h"
#include "data/sign_in/sign_in_logic.h"
#include "data_types/OnlineRewardData.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/OperationNewActivity.h"
#include "data_types/SignInData.h"
#include "engine/format.h"
#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "enums/functions.h"
#include "features/city/button_rules.h"
#include "features/city/function_buttons.h"
#include "framework/panels/screen_part.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/OperationLimitActivityPanel.h"
#include "protocol/charge.h"
#include "shell/screen_slot.h"
#include "shell/script_entries.h"
#include "shell/text_view.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

// What some of the city's buttons have beside their picture: a count-down, a mark for something new.
namespace game::city {
namespace {

// A count-down that writes "3 days": there is no room for "3d 04:05" in all languages.
class ButtonClock : public UICountDownTimer {
  // Below 24 hours the base class writes its usual form. From there on only full days are written,
  // rounded down: 47 hours give 1, 71 hours give 2.
  std::string FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) override {
    if (hours < 24) return UICountDownTimer::FormatTimeLabel(hours, minutes, seconds);
    return Format(ViewOfText("limitTime_showTime"), hours / 24);
  }
};

// Counts down the offer for a first purchase, and takes its button away at the end.
class MainCityUIFirstRechargeBtnCdTime : public Component {
 public:
  // Reads the offer in each frame, so a purchase or a moved end shows without a listener. A
  // missing or bought offer counts as end 0, which hides the timer.
  void OnUpdate() override {
    const auto& offer = ChargeDataCenter::State().firstRechargeDayInfo;
    const bool is_bought = offer && offer->chargeFirst != 0;
    const int64_t end = offer && !is_bought ? offer->surplusTime : 0;
    // exchange stores the new end and yields the old one, so the lines below run only after a
    // change. Without this the count-down would start afresh in each frame.
    if (std::exchange(end_, end) == end) return;
    timer->node().SetActive(end > ServerNow());
    timer->StartCountDown(Deadline::At(end), {this, &MainCityUIFirstRechargeBtnCdTime::endTimer});
  }

 private:
  void endTimer() {
    ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::FisrtRecharge);
  }

  Field<UICountDownTimer> timer{"timer"};
  // -1 differs from the 0 of a missing offer, so the first update sets the timer's visibility even
  // then.
  int64_t end_ = -1;  // of the count-down that runs
};

// Counts down the limited offer that ends first, in its last day.
class MainCityUIPanelLimitActivityBtn : public ScreenPart {
 public:
  void OnEnable() override {
    Listen(EmDataType::OperationNewActivity, &MainCityUIPanelLimitActivityBtn::RefreshBtn);
    RefreshBtn();
  }

  void OnUpdate() override {
    if (end_ > 0 && end_ <= ServerNow()) RefreshBtn();  // on to the next one
    const int64_t left = end_ - ServerNow();
    // An end_ of 0 makes left negative, so without an offer there is no label.
    const bool counts = left > 0 && left <= UICountDownTimer::DayTime;
    // RefreshBtn sets counts_ to false, so if the next offer also ends within a day, the change
    // back to true starts the label with the new end.
    if (std::exchange(counts_, counts) == counts) return;
    countdownLabel->node().SetActive(counts);
    if (!counts) return;
    // The label may still have the colour of the former offer's last hour.
    SetHurry(false);
    countdownLabel->SetWarning(kHour, {this, [this] { SetHurry(true); }});
    countdownLabel->StartCountDown(Deadline::At(end_));
  }

  void OnClickLimitActivity() {
    Open(panels::OperationLimitActivityPanel);
    LimitedOffers::LimitOffersSeen();
    newActivityObj->SetActive(false);
  }

 private:
  void RefreshBtn() {
    newActivityObj->SetActive(ActivityStore::State().hasNewOffer);
    const int64_t left = LimitedOffers::GetLimitActivityLessTime();
    // Turns the time left into a point in time, which OnUpdate can compare with the clock in later
    // frames. Nothing left becomes 0.
    end_ = left > 0 ? ServerNow() + left : 0;
    counts_ = false;
    countdownLabel->node().SetActive(false);
  }
  void SetHurry(bool hurry) {
    countdownLabel->node().GetComponent<UILabel>()->SetColor(hurry ? palette::kLackOnDark : palette::kGold);
  }

  Field<UICountDownTimer> countdownLabel{"countdownLabel"};
  Field<Node> newActivityObj{"newActivityObj"};
  int64_t end_ = 0;  // 0 without an offer
  bool counts_ = false;
};

// A role's first week has gifts of its own, and its second day the best of them.
class MainCityUIPanelSigninBtn : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::SignInData, &MainCityUIPanelSigninBtn::SetIcon); }

 private:
  // Outside the first week both icons are off. Within it 1 day lights the first and 2 days the
  // second. The label depends on the days alone and goes at 7.
  void SetIcon() {
    const bool first_week = SignInLogic::IsSevenDaySignIn();
    const int32_t days = SignInLogic::GetSignInDays(EmSignInType::sevenDays);
    sevenDayBefore2Icon->SetActive(first_week && days < 2);
    sevenDayAfter2Icon->SetActive(first_week && days >= 2);
    countdownLabel->SetActive(days < 7);
  }

  Field<Node> sevenDayBefore2Icon{"sevenDayBefore2Icon"};
  Field<Node> sevenDayAfter2Icon{"sevenDayAfter2Icon"};
  Field<Node> countdownLabel{"countdownLabel"};
};

// Counts down to the gift for a stretch of time online, which a tap then collects. Before, it tells what the
// gift is.
class OnlineRewardButtonCtrl : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::OnlineRewardData, &OnlineRewardButtonCtrl::ShowOnlineRewardInfo);
  }

  // Serves both states: with no time left the tap collects, otherwise it only shows a tip with the
  // gift's name, count and description. Without the gift's data an early tap does nothing.
  void OnReward() {
    if (Online::timeLeft() <= 0) return Online::OnBtnClick();
    const auto& gift = Online::State().rData;
    if (!gift) return;
    const CommonItemInfoBundle thing = GetCommonItemInfo(gift->rewardKind, gift->rewardId);
    MUtils::ShowTextTip(Format("{0} ×{1:N0}", thing.ColoredName(), gift->rewardCount), thing.desc, tipPlace);
  }

 private:
  using Online = OnlineRewardDataCenter;

  void ShowOnlineRewardInfo() {
    const auto& gift = Online::State().rData;
    // Until both parts of the data are there, the button keeps its look.
    if (!Online::State().trData || !gift) return;
    img->SetInfo(gift->rewardId, gift->rewardKind, 0);
    const int64_t left = Online::timeLeft();
    SetReady(left <= 0);
    // At zero the callback makes the button ready by itself, as no new data need arrive at that
    // moment.
    if (left > 0) countDownTimer->StartCountDown(Deadline::In(left), {this, [this] { SetReady(true); }});
  }
  // The timer's node and the effect are opposites. The red point needs IsShowRedPoint as well, so
  // a ready gift may glow without it.
  void SetReady(bool ready) {
    countDownTimer->node().SetActive(!ready);
    rewardRedPoint->SetActive(ready && IsShowRedPoint());
    ready ? rewardEffect->PlayLoop() : rewardEffect->Stop();
  }

  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UIIconCtrl> img{"img"};
  Field<UIParticleEffect> rewardEffect{"rewardEffect"};
  Field<Node> rewardRedPoint{"rewardRedPoint"};
  Field<Node> tipPlace{"tipPlace"};  // below the gift and its time
};

// Marked as new the first time that a role sees it.
class MainCityUIPanelPrivilegeBtn : public Component, public PointerTarget {
 public:
  void OnStart() override {
    constexpr std::string_view kSeen = "MainCityUIPanelPrivilegeBtnNewState";
    // Read before the write below, or the mark would be missing on the first sight already. An
    // entry that does not exist reads as 0, which is unseen.
    newActivityObj->SetActive(PlayerPreferEntries::GetInt(kSeen, 0) == 0);
    // A button that starts while it is not shown does not use up its first time.
    if (IsShown()) PlayerPreferEntries::SetInt(kSeen, 1);
  }
  void OnClick() override { newActivityObj->SetActive(false); }

 private:
  Field<Node> newActivityObj{"newActivityObj"};
};

// A race has the picture and the name of the recruit that earns points in it.
class RecruitRaceButton : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::OperationActivityShowList, &RecruitRaceButton::SetRecruitRankImage);
  }

 private:
  void SetRecruitRankImage() {
    // The number of the button on this same node tells the races apart: 30006 asks
    // CrossRecruitRankControl, any other number CrossRecruitRankControlNew.
    const int32_t function = node().GetComponent<FunctionBtnCtrl>()->functionID;
    const bool is_first = function == kRecruitRace;
    icon->SetImage(is_first ? CrossRecruitRankControl::GetCurrentActivityIcon()
                            : CrossRecruitRankControlNew::GetCurrentActivityIcon());
    caption->SetText(is_first ? CrossRecruitRankControl::GetCurrentActivityTitle()
                              : CrossRecruitRankControlNew::GetCurrentActivityTitle());
    ILRContext::CallStaticFunc("ILRFunctionBtnCtrl", "SetRecruitRankImage", {function});
  }

  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> caption{"caption"};
};

const ComponentClass<ButtonClock> kButtonClockClass;
const ComponentClass<RecruitRaceButton> kRecruitRaceClass;
const ComponentClass<MainCityUIFirstRechargeBtnCdTime> kFirstRechargeClass;
const ComponentClass<MainCityUIPanelPrivilegeBtn> kPrivilegeButtonClass;
const ComponentClass<MainCityUIPanelLimitActivityBtn, &MainCityUIPanelLimitActivityBtn::OnClickLimitActivity>
    kLimitedOffersButtonClass;
const ComponentClass<MainCityUIPanelSigninBtn> kSignInButtonClass;
const ComponentClass<OnlineRewardButtonCtrl, &OnlineRewardButtonCtrl::OnReward> kTimeGiftButtonClass;

}  // namespace
}  // namespace game::city
