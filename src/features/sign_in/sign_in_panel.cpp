/*
 * Shows the sign-in rewards as a week or a month and sends the player's claims. Ask requests
 * SignInData, and Redraw decides by the number of tracks: one means the week, more mean the month
 * with its daily and luxury tabs. DaysOf turns a track into a list of Day, from which the grid
 * cells draw themselves. Claims go through SignInLogic::ClaimToday, and nothing is marked as
 * signed here; that comes with the next data. shown_ and could_sign_ carry over from one drawing
 * to the next what was scrolled to and what could be signed.
 */
#include <algorithm>

#include "data/go_to.h"
#include "data/items/after_rewards.h"
#include "data/items/item_tips.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/role/role_screens.h"
#include "data/sign_in/sign_in_logic.h"
#include "data_types/SignInData.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/SignInPanel.h"
#include "panels/UIRechargePanel.h"
#include "platform/analytics.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/sign_in.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::sign_in {
namespace {

using enum EmSignInStatus;
using Day = SignIn30DaysData;

constexpr PublisherEvent kSignedIn{24}, kOpened{52};

// A day with Charge is marked as today like one with Can, though only Can makes it claimable.
bool IsWaiting(EmSignInStatus status) { return status == Can || status == Charge; }

// A day of the week, with all that it brings.
class SignIn7DaysItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto day = Data<Day>();
    dayLabel->SetText(TextOf("SignIn_XthDay", day->day));
    if (const auto row = Days7CheckinsTemplateVODataCenter::GetTemplateVO(day->day, true)) {
      awards->ShowAwards(Rewards(row->rewards()).ToRewardData());
      // Bounded by both lists, as the row's effects and the award cells need not be equally many.
      for (size_t i = 0; i < row->Effect.size() && i < awards->listAwardCtrl().size(); ++i) {
        if (row->Effect[i] == 1 && !IsOver(day->status)) awards->listAwardCtrl()[i]->PlayImportantEffect();
      }
    }
    signBtn->SetActive(day->status == Can);
    signedMark->SetActive(day->status == Done);
    missedMark->SetActive(day->status == Expried);
    // With progress 3 only day 4 gets the mark; later days that cannot be signed stay without one.
    tomorrowMark->SetActive(day->status == CanNot && day->day == day->progress + 1);
  }
  void OnSignInBtnClicked() {
    SignInLogic::ClaimToday(EmSignInType::sevenDays);
    // Counts the tap: the outcome of the claim is not looked at.
    Analytics::Get().SendAnalyticsEvt(kSignedIn);
  }

 private:
  static bool IsOver(EmSignInStatus status) { return status == Done || status == Expried; }

  Field<UILabel> dayLabel{"dayLabel"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> signBtn{"signBtn"};
  Field<Node> signedMark{"signedMark"};
  Field<Node> missedMark{"missedMark"};
  Field<Node> tomorrowMark{"tomorrowMark"};
};

// A day of the month, with the first of its rewards.
class SignIn30DaysItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto day = Data<Day>();
    dayLabel->SetText(TextOf("SignIn_XthDay", day->day));
    const RewardData shown = *MakeRewardData(RewardOf(*day));
    icon->SetReward(shown);
    icon->SetGray(day->status == Done);
    today->SetActive(IsWaiting(day->status));
    ready->SetActive(day->status == Can);
    signedMark->SetActive(day->status == Done);
  }
  // Static and shared with the panel's click handler, so the tip shows the same reward as the
  // cell. A missing row or an empty list gives an empty Amount.
  static Amount RewardOf(const Day& day) {
    const auto row = Days30CheckinsTemplateVODataCenter::GetTemplateVO(day.day, true);
    if (!row) return {};
    const Rewards rewards =
        day.type == EmSignInType::luxury ? Rewards(row->luxuryRewards()) : Rewards(row->rewards());
    return rewards.empty() ? Amount() : rewards.front();
  }

 private:
  Field<UILabel> dayLabel{"dayLabel"};
  Field<UIIconCtrl> icon{"icon"};
  Field<Node> today{"today"};
  Field<Node> ready{"ready"};
  Field<Node> signedMark{"signedMark"};
};

// Rewards for coming each day: a week at first, later a month with a second track for those who pay.
class SignInPanel : public PanelOf<panels::SignInPanel> {
 public:
  void OnOpen() override {
    Analytics::Get().SendAnalyticsEvt(kOpened);
    // The handler is taken off while tab 0 is selected, so the selection cannot draw the month
    // before shown_ and could_sign_ are reset.
    tabs->OnTabSelected = {};
    tabs->SelectTab(0);
    tabs->OnTabSelected = {this, &SignInPanel::OnTabSelected};
    monthGrid->SetItemCallbackAction({this, &SignInPanel::OnSignIn30DaysItemClicked});
    shown_ = {};
    // Starting from false, the first drawing cannot pass for a sign-in that has just happened.
    could_sign_ = false;
    Watch(EmDataType::SignInData, &SignInPanel::Redraw);
    Listen(EmDataType::SignInData, &SignInPanel::CloseIfNone);
    AskWith(&SignInPanel::Ask);
  }
  void OnClose() override {
    luxuryTip->Show(false);
    ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::SignIn);
  }

  void OnRechargeBtnClicked() {
    CloseTip();
    GoTo(panels::UIRechargePanel);
  }
  void CloseTip() { luxuryTip->Show(false); }

 private:
  static constexpr int kLuxuryTab = 1;

  void OnTabSelected(int) { ShowMonth(); }

  void Ask() { SignInCGMessage::CG_Show_SignIn(true); }
  // Without a track Redraw merely hides both pages; leaving the panel is done here.
  void CloseIfNone() {
    if (SignInLogic::signInDataList().empty()) ClosePanel();
  }
  void Redraw() {
    const size_t tracks = SignInLogic::signInDataList().size();
    weekPage->SetActive(tracks == 1);
    monthPage->SetActive(tracks > 1);
    if (tracks == 1) ShowWeek();
    if (tracks > 1) ShowMonth();
  }

  static std::vector<Shared<Day>> DaysOf(const SignInInfo& track) {
    std::vector<Shared<Day>> days;
    const std::vector<EmSignInStatus> states = SignInLogic::PraseSignInfo(track);
    // If progress is 10 and AdjustedProgress gives 3, before is 7, so the states are numbered from
    // day 8 and the third is day 10.
    const int32_t before = track.progress - Sign7DaysProgressAdj::AdjustedProgress(track);  // earlier weeks
    for (size_t i = 0; i < states.size(); ++i) {
      const auto day = days.emplace_back(MakeShared<Day>());
      day->progress = track.progress;
      day->day = before + static_cast<int32_t>(i) + 1;
      day->type = EmSignInType{track.type};
      day->status = states[i];
    }
    return days;
  }

  void ShowWeek() {
    const SignInInfo& track = *SignInLogic::signInDataList().front();
    weekGrid->SetInfoList(DaysOf(track), weekItem);
    ComeTo(*weekGrid, track);
    if (const auto row = Days7CheckinsTemplateVODataCenter::GetTemplateVO(track.progress, true)) {
      picture->SetTexture(row->showPicture);
      title->SetText(TextOf(row->showDes));
    }
    // True only on the change from signable to not: exchange yields the old value and stores the
    // new one, and && evaluates the right side after that.
    const bool has_signed = std::exchange(could_sign_, SignInLogic::CanSign()) && !could_sign_;
    // No row for the next day means that the weekly table has ended, so the notice about what
    // follows is due.
    const auto next = Days7CheckinsTemplateVODataCenter::GetTemplateVO(track.progress + 1, false);
    if (has_signed && !next) StartRoutine(TellOfMonth());
  }
  // The city's button goes with the weeks.
  Routine TellOfMonth() {
    // Waits until the rewards have been seen, so that the notice does not cover them.
    Routine seen = RewardsSeen();
    co_await std::move(seen);
    MUtils::ShowNoticeWithoutCancel(TextOf("SignIn_GoesOn"));
  }
  void ShowMonth() {
    const bool luxury = tabs->curSelect() == kLuxuryTab;
    const EmSignInType type = luxury ? EmSignInType::luxury : EmSignInType::thirtyDays;
    title->SetText(TextOf("SignIn_Month"));
    // Both marks are set whichever tab is open, since each tells of its own track.
    dailyReady->SetActive(SignInLogic::IsReady(EmSignInType::thirtyDays));
    luxuryReady->SetActive(SignInLogic::IsReady(EmSignInType::luxury));
    // The track of the chosen tab can be missing; the tab then still gets its tip but shows an
    // empty grid.
    const auto track = FirstWhere(SignInLogic::signInDataList(),
                                  [=](const auto& each) { return EmSignInType{each->type} == type; });
    const bool signed_today = track && EmSignInStatus{track->status} == Done;
    // The luxury tip goes before the signed one, so that tab keeps it after the day is done.
    tipLabel->SetText(TextOf(luxury         ? "SignIn_30DayRechargeTip"
                             : signed_today ? "SignIn_30DaySignedTip"
                                            : "SignIn_30DayNormalTip"));
    if (!track) return monthGrid->SetInfoList(std::vector<Shared<Day>>(), monthItem);
    daysIn30->SetText(TextOf("SignIn_SignedDays", SignInLogic::GetSignInDays(type)));
    monthGrid->SetInfoList(DaysOf(*track), monthItem);
    ComeTo(*monthGrid, *track);
  }
  // Scrolls to the day that waits, but not again after it was signed.
  void ComeTo(UISuperGrid& grid, const SignInInfo& track) {
    // The exchange stores the track while comparing, so redrawing the same one leaves the player's
    // scroll position alone, and changing tabs scrolls again.
    if (std::exchange(shown_, track.type) == track.type) return;
    // Turns a day counted from 1 into an index from 0: 5 gives 4, and 0 stays at 0 through max.
    grid.SelectItem(std::max(Sign7DaysProgressAdj::AdjustedProgress(track) - 1, 0), {.beSelect = false});
  }

  void OnSignIn30DaysItemClicked(UISuperGridItemCtrl& cell) {
    const auto day = cell.Data<Day>();
    if (day->status == Can) return SignInLogic::ClaimToday(day->type);
    // After this line the day is neither claimable nor over: a daily one shows its item tip, a
    // luxury one opens the dialog, where the recharge button is enabled for Charge alone.
    if (day->status == Done || day->status == Expried) return;
    const Shared<RewardData> reward = MakeRewardData(SignIn30DaysItemCtrl::RewardOf(*day));
    if (day->type != EmSignInType::luxury) return MUtils::ShowItemPoptips(reward, &cell.node());
    luxuryReward->SetRewardData(reward, {.isshowitemname = true});
    rechargeBtn->SetIsEnabled(day->status == Charge);
    luxuryTip->Show(true);
  }

  Field<UILabel> title{"title"};
  Field<Node> weekPage{"weekPage"};
  Field<UITextureCtrl> picture{"picture"};
  Field<UISuperGrid> weekGrid{"weekGrid"};
  Field<SignIn7DaysItemCtrl> weekItem{"weekItem"};
  Field<Node> monthPage{"monthPage"};
  Field<UITabCtrl> tabs{"tabs"};
  Field<Node> dailyReady{"dailyReady"}, luxuryReady{"luxuryReady"};
  Field<UISuperGrid> monthGrid{"monthGrid"};
  Field<SignIn30DaysItemCtrl> monthItem{"monthItem"};
  Field<UILabel> daysIn30{"daysIn30"};
  Field<UILabel> tipLabel{"tipLabel"};
  Field<InnerDialog> luxuryTip{"luxuryTip"};
  Field<AwardCtrl> luxuryReward{"luxuryReward"};
  Field<UIButton3> rechargeBtn{"rechargeBtn"};
  int32_t shown_ = 0;  // the track that was scrolled to its day
  bool could_sign_ = false;
};

const ComponentClass<SignIn7DaysItemCtrl, &SignIn7DaysItemCtrl::OnSignInBtnClicked> kWeekItem;
const ComponentClass<SignIn30DaysItemCtrl> kMonthItem;
const PanelClass<SignInPanel, &SignInPanel::OnRechargeBtnClicked, &SignInPanel::CloseTip> kPanel(
    panels::SignInPanel);

}  // namespace
}  // namespace game::sign_in
