/*
 * Shows the pools as controls on a sliding strip and keeps the page around them in step with the
 * one in sight. BuildStrip places the open pools from the table and puts one in the middle;
 * dragging, the arrows and BuildStrip itself all end in OnCtrlCenter, which sets the index that
 * the help, the preview and the money bar go by. New data comes in through Redraw, which rebuilds
 * the strip if a pool has opened and refreshes the controls. The controls do the drawing
 * themselves, through the handle and the movie of the RecruitHost that the panel is.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/gift_offers.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/RECRUIT_SHOW.h"
#include "engine/draw/text_direction.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/recruit/faction_recruit.h"
#include "features/recruit/newbie_up_view.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/public/recruit_movie.h"
#include "features/recruit/recruit_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitPreviewPanel.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "panels/UIRechargePanel.h"
#include "panels/UIRecruitEggPanel.h"
#include "panels/UITenRecruitHeroPopPanel.h"
#include "protocol/system.h"
#include "shell/audio_manager.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/recruit.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/money/money_bar.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::recruit {
namespace {

// The main pool, with the events that favour some of its heroes.
class UIRecruitAdvanceCtrl : public TimedOnceAndTenCtrl {
 public:
  // Repeats from the result go through the buttons here, so that tickets, diamonds or a free draw
  // are chosen anew each time.
  UIRecruitAdvanceCtrl() : TimedOnceAndTenCtrl(EmRecruitType::Senior, EmRecruitType::Senior10) {
    repeats_by_button_ = true;
  }

  // The events have their own subscriptions, apart from the panel's, which live from here to
  // ClosePanel. The favoured heroes depend on both the list of activities and their details, the
  // eggs on the list alone.
  void OpenPanel() override {
    newbieUpView->OnOpen(advanceTipObj);
    subscriptions_.Watch({EmDataType::OperationActivityShowList, EmDataType::OperationActivityShowItemDetail},
                         {this, &UIRecruitAdvanceCtrl::RefreshItemDetail});
    subscriptions_.Watch(EmDataType::OperationActivityShowList, {this, &UIRecruitAdvanceCtrl::ShowEggs});
    subscriptions_.AskWith({this, &UIRecruitAdvanceCtrl::AskForFavoured});
  }
  void ClosePanel() override {
    newbieUpView->OnClose();
    subscriptions_.End();
  }
  void SetRecruitLimitCount(int32_t count) override {
    curRecruitLimitCountLab->SetText(
        TextOf("recruitmentRestrictions3", count, StaticDataCenter::GetConstVO()->recruitmentRestrictions1));
  }

 protected:
  // Not a coroutine itself: the sound plays as soon as this is called, and the returned routine is
  // the movie.
  Routine Celebrate(Shared<GC_Hero_Recruit_Msg> answer) override {
    AudioMgr::PlaySound(AudioMgr::RECRUIT_SOUND);
    return UIRecruitBaseCtrl::Celebrate(std::move(answer));
  }

 private:
  void AskForFavoured() { RequestRecruitUpActivityData(); }
  void ShowEggs() {
    recruitEggFrame->SetActive(RecruitEggDataCenter::CheckActivityPopStatus());
    if (const auto activity = RecruitEggDataCenter::Current())
      recruitEggTime->SetText(PeriodText("heroEgg6", activity->startTime, activity->endTime));
  }
  void RefreshItemDetail() {
    const auto heroes = GiftOffers::OpenRecruitUp();
    recruitUpFrame->SetActive(heroes.has_value());
    // Stops here without an event, because the lookup below counts on the activity being listed.
    if (!heroes) return;
    recruitUpGrid->SetInfoList(*heroes, recruitHeroItemObj);
    recruitUpGrid->SetItemCallbackAction(
        [](UISuperGridItemCtrl&) { Open(panels::UIHeroRecruitUpPopPanel, false); });
    const auto activity =
        ListedActivities::GetActivityByTYpe(ActivityType::NEWLIMIT_RECRUIT)->activityListData;
    timeLab->SetText(PeriodText("heroUP2", activity->startTime, activity->endTime));
  }

  Field<UILabel> curRecruitLimitCountLab{"curRecruitLimitCountLab"};
  Field<Node> advanceTipObj{"advanceTipObj"};
  Field<UINewbieUpView> newbieUpView{"newbieUpView"};
  Field<Node> recruitUpFrame{"recruitUpFrame"};
  Field<UISuperGrid> recruitUpGrid{"recruitUpGrid"};
  Field<Node> recruitHeroItemObj{"recruitHeroItemObj"};
  Field<UILabel> timeLab{"timeLab"};
  Field<Node> recruitEggFrame{"recruitEggFrame"};
  Field<UILabel> recruitEggTime{"recruitEggTime"};
  Subscriptions subscriptions_;
};

// The pool that is paid with the points of friendship.
class UIRecruitFriendCtrl : public OnceAndTenCtrl {
 public:
  UIRecruitFriendCtrl() : OnceAndTenCtrl(EmRecruitType::Friendship, EmRecruitType::Friendship10) {}
};

// A mark below the pools, which grows wide for the one in sight.
class UIRecruitBottomTabItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { SetSelectedState(*Data<int32_t>() == 1); }
  void SetSelectedState(bool selected) override {
    const Vec3 kNarrow{0.4f, 1, 1}, kWide{1, 1, 1};
    constexpr float kSeconds = 0.2f;
    // A mark that is chosen again within 0.2 seconds of losing its place still has a HideMark
    // pending, which would hide it while selected.
    CancelCall(&UIRecruitBottomTabItemCtrl::HideMark);
    if (selected) select->SetActive(true);
    select->SetScale(selected ? kNarrow : kWide);
    TweenScale::Start(*select, kSeconds, selected ? kWide : kNarrow);
    if (!selected) CallLater(&UIRecruitBottomTabItemCtrl::HideMark, kSeconds);
  }

 private:
  void HideMark() { select->SetActive(false); }

  Field<Node> select{"select"};
};

// The row of marks below the pools, one for each.
class UIRecruitBottomTabCtrl : public Component {
 public:
  void SetTabs(const std::vector<int32_t>& states) {
    constexpr float kStep = 52, kGap = 12;
    // The last mark has no gap behind it: three pools give 52 * 3 - 12 = 144.
    row->SetWidth(kStep * static_cast<float>(states.size()) - kGap);
    grid->SetInfoList(states, itemTemplate);
  }
  void NotifySelect(int index) { grid->NotifySelect(index); }

 private:
  Field<UIWidget> row{"marks"};
  Field<UISuperGrid> grid{"grid"};
  Field<Node> itemTemplate{"itemTemplate"};
};

// The pools from which heroes are drawn, side by side on a strip that the player moves.
class UIRecruitPanel : public PanelOf<panels::RecruitPanel, RecruitHost> {
 public:
  UIRecruitPanel() {
    isFullscreen = true;
    showMoney = true;
    manualShowMoney = true;
  }

  void OnOpen() override {
    HideMovie();
    // A nudge cut off by closing would leave the flag set and the arrows dead.
    isNudgeRunning_ = false;
    // With the list empty, Centred is null and BuildStrip begins at the first pool; without this
    // it would return to the pool of the last visit.
    ctrlList_.clear();
    BuildStrip();
    // All three, also those whose pool is closed: one may open while the panel is shown, and
    // Redraw does not call OpenPanel.
    for (const auto& control : Controls()) control->OpenPanel();
    constexpr int32_t kRecruitPanelType = 1;
    SystemCGMessage::CG_OpenPanle(kRecruitPanelType, false);
    AskWith(&UIRecruitPanel::AskForDraws);
    Watch({EmDataType::PLAYERINFO, EmDataType::NEW_FUNCTION_OPEN, EmDataType::ITEM_IN_SLOT,
           EmDataType::RECRUIT_SHOW},
          &UIRecruitPanel::Redraw);
  }
  void OnResume() override { ChangeMoneyType(); }
  void OnClose() override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
    for (const auto& control : Controls()) control->ClosePanel();
    RecruitDataCenter::EndDraws();
  }

  void OnClickLeft() { Nudge(-1); }
  void OnClickRight() { Nudge(1); }
  void OnEmHelpBtnClicked() {
    if (const auto control = Centred()) ShowHelp(control->helpKey);
  }
  void OnCastClicked() { Open(panels::RecruitPreviewPanel, Centred() == Control(&*friendRecruit)); }
  void OnRechargeClick() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Recharge)) Open(panels::UIRechargePanel);
  }
  void OnClickContinueRecruitBtn() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::ContinuousRecruitHero) &&
        CheckNoDebt(kRecruitFunction)) {
      Open(panels::UITenRecruitHeroPopPanel);
    }
  }
  void OnClickRecruitEggHelpBtn() { Open(panels::UIRecruitEggPanel, false); }

 private:
  using Control = Ref<UIRecruitBaseCtrl>;
  static constexpr int32_t kAdvancedEntry = 1, kDirectionalEntry = 2, kFriendshipEntry = 3, kScoreRow = 11;
  static constexpr float kStripStep = 1800;  // wider than any screen

  void AskForDraws() { RecruitCGMessage::CG_Show_Recruit(false); }
  // In fixed order, whether open or not; ctrlList_ has only the open ones, in the order of the
  // strip.
  std::array<Control, 3> Controls() const {
    return {&*advanceRecruit, &*directionalRecruit, &*friendRecruit};
  }
  Control Centred() const {
    return curActiveIndex_ < ctrlList_.size() ? ctrlList_[curActiveIndex_] : Control();
  }

  // An id that is not one of the three counts as closed, which also lets BuildStrip take its last
  // branch for friendship.
  static bool IsOpenPool(const recruitPanelOrderTemplateVO& row) {
    if (row.id == kDirectionalEntry) return RoleDataCenter::IsFunctionOpened(EmFunctionID::TreeOfProphet);
    if (row.id == kFriendshipEntry) return RoleDataCenter::IsFunctionOpened(EmFunctionID::FriendshipRecruit);
    return row.id == kAdvancedEntry;
  }

  // Begins with the pool that was in sight, if there was one.
  void BuildStrip() {
    // Read before the list is cleared, since Centred looks into it.
    const Control before = Centred();
    ctrlList_.clear();
    for (const auto& control : Controls()) control->node().SetActive(false);
    for (const auto& row : recruitPanelOrderTemplateVODataCenter::All()) {
      if (!IsOpenPool(row)) continue;
      if (row.id == kAdvancedEntry) {
        Place(&*advanceRecruit, row, EmRecruitType::Senior, "Help_RecruitPanel");
      } else if (row.id == kDirectionalEntry) {
        Place(&*directionalRecruit, row, EmRecruitType::DirectionRecruitA,
              "Help_DirectionalRecruitEntranceUIpanel01");
      } else {
        Place(&*friendRecruit, row, EmRecruitType::Friendship, "Help_FriendshipRecruit");
      }
    }
    // Pools of equal order keep their sequence from the table.
    std::ranges::stable_sort(ctrlList_, {}, [](const Control& control) { return control->recruitCtrlOrder; });
    std::vector<int32_t> tabs;
    for (const auto& control : ctrlList_) {
      // The number of tabs so far is the place of the control: 0, 1800, 3600, or to the left where
      // ReadingWay is negative.
      control->node().SetPosition({kStripStep * ReadingWay() * static_cast<float>(tabs.size()), 0, 0});
      tabs.push_back(tabs.empty());  // 1, which means selected, for the first
    }
    bottomTabCtrl->SetTabs(tabs);
    turners->SetActive(tabs.size() > 1);
    scrollView->disableDrag = tabs.size() < 2;
    scrollView->DisableSpring();
    childCtrl->onCenter.AddOnce(this, &UIRecruitPanel::OnCtrlCenter);
    if (ctrlList_.empty()) return;
    const Control first = before ? before : ctrlList_.front();
    // Moves by the difference, not to the goal: with the strip at 0 and the control at 1800 that
    // is -1800. It jumps there, so opening shows no scrolling.
    scrollView->MoveRelative(RestOf(*first) - scrollView->node().Position());
    childCtrl->CenterOn(first->node());
    // Called directly, so that background, marks and money fit at once, whether or not CenterOn
    // reports a change.
    OnCtrlCenter(first->node());
  }

  void Place(const Control& control, const recruitPanelOrderTemplateVO& row, EmRecruitType price,
             std::string_view help) {
    // The pool's single draw tells its currency and whether it earns score. Without its row the
    // control still stands on the strip, with no score bar and no currency of its own.
    const auto cost = PoolRow(IdOf(price));
    control->recruitCtrlOrder = row.order;
    control->background = row.iconID;
    control->helpKey = help;
    control->counts_score = cost && cost->rewardPoints > 0;
    control->consumeKind = cost ? EItemType{cost->itmeType} : EItemType::None;
    control->consumeId = cost ? cost->itmeID : 0;
    control->node().SetActive(true);
    ctrlList_.push_back(control);
  }

  void OnCtrlCenter(Node& child) {
    const auto found =
        std::ranges::find(ctrlList_, &child, [](const Control& control) { return &control->node(); });
    if (found == ctrlList_.end()) return;
    curActiveIndex_ = static_cast<size_t>(found - ctrlList_.begin());
    bottomTabCtrl->NotifySelect(static_cast<int>(curActiveIndex_));
    bgTexture->SetTexture((*found)->background);
    scoreBar->SetActive((*found)->counts_score);
    ChangeMoneyType();
  }

  void ChangeMoneyType() {
    const auto control = Centred();
    UIMoneyPanel::ShowMoneyCustom(*this, EItemType::Diamond, 0, EItemType::Silver, 0,
                                  control ? control->consumeKind : EItemType::None,
                                  control ? control->consumeId : 0);
  }

  void Redraw() {
    // Redraw runs at each change of player or items, so the strip is rebuilt only when the number
    // of open pools differs from what it holds; else the player's scrolling would be disturbed
    // each time.
    if (std::ranges::count_if(recruitPanelOrderTemplateVODataCenter::All(), IsOpenPool) !=
        std::ssize(ctrlList_)) {
      BuildStrip();  // one has opened
    }
    rechargeBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Recharge));
    continueBtn->SetActive(
        RoleDataCenter::IsFunctionShowed(static_cast<int32_t>(EmFunctionID::ContinuousRecruitHero)));
    UpdateScore();
    for (const auto& control : Controls()) control->SetData();
    if (const auto state = RecruitDataCenter::State().recruitData) {
      advanceRecruit->SetRecruitLimitCount(state->valhallaCount);
      directionalRecruit->SetRecruitLimitCount(state->treeCount);
    }
  }

  void UpdateScore() {
    // The row's itmeNum is the goal for the score: 300 of 1000 fills the bar to 0.3, and 1200 is
    // clamped to 1 while the label still gets 1200. Without a goal the division is skipped.
    const auto row = PoolRow(kScoreRow);
    const int64_t target = row ? row->itmeNum : 0, score = RoleDataCenter::Resources().pubscore;
    pubScore->SetValue(
        target > 0 ? std::clamp(static_cast<float>(score) / static_cast<float>(target), 0.0f, 1.0f) : 0);
    part::ShowCount(lblScore, score, target);
    reach->SetActive(score >= target);
    unReach->SetActive(score < target);
  }

  void Nudge(int step) {
    // The exchange tests and sets the flag in one step, so presses during a nudge are dropped. The
    // empty list is tested first, otherwise the flag would be set with no routine to reset it.
    if (!ctrlList_.empty() && !std::exchange(isNudgeRunning_, true)) StartRoutine(RunNudge(step));
  }

  // The strip takes a run-up, passes the next control a little and settles on it.
  Routine RunNudge(int step) {
    const Vec3 unit{20.0f * ReadingWay() * static_cast<float>(step), 0, 0};
    const float strength = childCtrl->springStrength;
    // Away from the goal first. In numbers, left to right from the first control to the second,
    // the strip springs from 0 to 40, then to -1780 and at last to -1800.
    scrollView->SpringTo(RestOf(*Centred()) + unit * 2, strength);
    co_await Seconds(0.1);
    // Index and count are read after the wait, during which the strip may have been rebuilt.
    // Adding count keeps the sum from going negative: from 0 with step -1 and three pools, (0 - 1
    // + 3) % 3 is 2, so the ends join.
    const auto count = static_cast<int>(ctrlList_.size());
    const Control next =
        ctrlList_[static_cast<size_t>((static_cast<int>(curActiveIndex_) + step + count) % count)];
    childCtrl->CenterOn(next->node());
    // Set after CenterOn, so that the strip aims 20 units beside the resting place.
    scrollView->SpringTo(RestOf(*next) + unit, strength);
    co_await Seconds(0.8);
    // Asks Centred again instead of using next, since the player may have dragged to another pool
    // meanwhile.
    scrollView->SpringTo(RestOf(*Centred()), strength);
    co_await Seconds(0.1);
    isNudgeRunning_ = false;
  }
  // The strip moves against its controls: one at 1800 is in the middle when the strip stands at
  // -1800.
  static Vec3 RestOf(const UIRecruitBaseCtrl& control) { return Vec3() - control.node().Position(); }

  Field<Node> scoreBar{"score"};
  Field<UIProgressBar> pubScore{"pubScore"};
  Field<UILabel> lblScore{"lblScore"};
  Field<Node> reach{"reach"};
  Field<Node> unReach{"unReach"};
  Field<UICenterOnChild> childCtrl{"childCtrl"};
  Field<UIScrollView> scrollView{"strip"};
  Field<Node> turners{"turners"};
  Field<Node> rechargeBtn{"rechargeBtn"};
  Field<Node> continueBtn{"continueBtn"};
  Field<UIRecruitBottomTabCtrl> bottomTabCtrl{"bottomTabCtrl"};
  Field<UIRecruitAdvanceCtrl> advanceRecruit{"advanceRecruit"};
  Field<UIRecruitDirectionalCtrl> directionalRecruit{"directionalRecruit"};
  Field<UIRecruitFriendCtrl> friendRecruit{"friendRecruit"};
  Field<UITextureCtrl> bgTexture{"bgTexture"};
  std::vector<Control> ctrlList_;
  // Index into ctrlList_, not into Controls; it is out of date from the clearing of the list until
  // OnCtrlCenter.
  size_t curActiveIndex_ = 0;
  bool isNudgeRunning_ = false;
};

const ComponentClass<UIRecruitAdvanceCtrl, &UIRecruitAdvanceCtrl::OnPlayOnceBtnClicked,
                     &UIRecruitAdvanceCtrl::OnPlayTenTimesBtnClicked>
    kAdvanceClass;
const ComponentClass<UIRecruitFriendCtrl, &UIRecruitFriendCtrl::OnPlayOnceBtnClicked,
                     &UIRecruitFriendCtrl::OnPlayTenTimesBtnClicked>
    kFriendClass;
const ComponentClass<UIRecruitBottomTabItemCtrl> kBottomTabItemClass;
const ComponentClass<UIRecruitBottomTabCtrl> kBottomTabClass;
const PanelClass<UIRecruitPanel, &UIRecruitPanel::OnClickLeft, &UIRecruitPanel::OnClickRight,
                 &UIRecruitPanel::OnEmHelpBtnClicked, &UIRecruitPanel::OnCastClicked,
                 &UIRecruitPanel::OnRechargeClick, &UIRecruitPanel::OnClickContinueRecruitBtn,
                 &UIRecruitPanel::OnClickRecruitEggHelpBtn>
    kRecruitPanel(panels::RecruitPanel);

}  // namespace
}  // namespace game::recruit
