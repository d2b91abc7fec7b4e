/*
 * Shows activity gifts and sends the requests that collect them. The hall panel lists several
 * activities and shows one at a time, while the three membership panels share a base class and
 * show one activity each, picked by its type. In both cases opening sets the collect callback,
 * watches the data and asks for it, and arriving details rebuild all the reward lines. A collect
 * click sends back the id that the line got when it was built.
 */
#include <algorithm>

#include "data/activities/activity_centre.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/progress_texts.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationDavevezActivity.h"
#include "panels/z_YellowDiamondDailyGiftPanel.h"
#include "panels/z_YellowDiamondLvUpGiftPanel.h"
#include "panels/z_YellowDiamondNewPlayerGiftPanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/reward_list.h"

// The game hall is the portal of one publisher. Those who play through it get gifts, and its paying members
// get more.
namespace game::hall {
namespace {

using Activity = Shared<OperationActiviyData>;

// The id kept here is what comes back to Collect() as line.id, so it must stay the item's own id
// and not its place in the list.
RewardLine LineOf(const ActivityItemBean& item) {
  return {.id = item.activityItemId,
          .title = ProgressTexts::GetProgressText(item),
          .rewards = item.itemRewardList,
          .state = activities::StateOf(item.rewardState)};
}

// Dereferences the activity, so a caller must hold one. Ask() checks for that first.
void AskFor(const Activity& activity) { activities::RequestDetail(*activity, true); }

// An activity in the list.
class UIDavevezHallItem : public UISuperGridItemCtrl {
 public:
  // The selection is taken from the info along with the name, so a cell that is given another
  // activity also gets the right mark.
  void SetInfo() override {
    title->SetText(Localization::Get(Data<OperationActiviyData>()->activityListData->activityName));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UILabel> title{"title"};
  Field<Node> chosen{"chosen"};
};
const ComponentClass<UIDavevezHallItem> kEntryClass;

// What the game hall gives to its players: gifts that are collected, or news.
class UIDavevezPrivilegeGiftPanel : public PanelOf<panels::OperationDavevezActivity> {
 public:
  // The callbacks are set before the data is watched and asked for, so that lines and entries can
  // be clicked as soon as they appear.
  void OnOpen() override {
    activityItemGrid->SetItemCallbackAction({this, &UIDavevezPrivilegeGiftPanel::OnActivityItemClick});
    rewards->onCollect = {this, &UIDavevezPrivilegeGiftPanel::Collect};
    Watch(EmDataType::OperationActivityShowList, &UIDavevezPrivilegeGiftPanel::RefreshList);
    Watch(EmDataType::OperationActivityShowItemDetail, &UIDavevezPrivilegeGiftPanel::RefreshItemDetail);
    AskWith(&UIDavevezPrivilegeGiftPanel::Ask);
  }

 private:
  // Until a list has arrived there is no activity to ask about. The first request for details then
  // comes from Select().
  void Ask() {
    if (shown_) AskFor(shown_);
  }
  // Keeps the player's choice when the list is renewed. The activity is found by its id, as its
  // place may have changed: if the one shown is now third, Select(2) follows, and if it is gone,
  // Select(0).
  void RefreshList() {
    const auto activities = ActivityCentre::GetOperationDavevezActivity();
    activityItemGrid->SetInfoList(activities, activityItem);
    const auto same = [&](const Activity& each) {
      return shown_ && each->activityListData->activityId == shown_->activityListData->activityId;
    };
    const auto kept = std::ranges::find_if(activities, same);
    // An empty list has no entry 0, so nothing is selected then.
    if (!activities.empty())
      Select(kept == activities.end() ? 0 : static_cast<int>(kept - activities.begin()));
  }
  void OnActivityItemClick(UISuperGridItemCtrl& cell) { Select(cell.nDataIndex); }
  // Both clicks and renewed lists end here. It moves the mark in the grid, and changes the details
  // only if the activity is another one.
  void Select(int index) {
    activityItemGrid->SelectItem(index);
    const auto chosen = activityItemGrid->GetBaseData<OperationActiviyData>(index);
    // Stores the new activity and compares it with the former in one go. Without this return, each
    // renewal of the list would send another request for the same details.
    if (std::exchange(shown_, chosen) == chosen) return;
    // Draws what is already known of the activity at once. The answer to the request below draws
    // it again through the watch on the details.
    RefreshItemDetail();
    AskFor(shown_);
  }

  void RefreshItemDetail() {
    // Details can be announced before any activity has been chosen.
    if (!shown_) return;
    // One type of activity is news to read, the others are gifts. Both contents are filled below
    // whatever the type, and only the page that fits is active.
    const bool is_text = shown_->Type() == ActivityType::QQGAME_SPECIALGIFT;
    textPage->SetActive(is_text);
    giftPage->SetActive(!is_text);
    std::string text;
    std::vector<RewardLine> lines;
    for (const auto& item : shown_->Items()) {
      // For the text page, an item's progress serves as the key of a text, one paragraph for each
      // item.
      text += Localization::Get(item->progress) + "\n";
      lines.push_back(LineOf(*item));
    }
    lblNotice->SetText(text);
    rewards->Show(std::move(lines));
  }
  // The lines on display were made from shown_, so its id and the line's id belong together.
  void Collect(const RewardLine& line) {
    ActivityCGMessage::CG_Get_ActivityReward(shown_->activityListData->activityId, line.id, 0, true);
  }

  Field<UISuperGrid> activityItemGrid{"activityItemGrid"};
  Field<UIDavevezHallItem> activityItem{"activityItem"};
  Field<Node> giftPage{"giftPage"};
  Field<RewardList> rewards{"rewards"};
  Field<Node> textPage{"textPage"};
  Field<UILabel> lblNotice{"lblNotice"};
  // Null until the first selection. The details, the requests and the collecting all refer to it.
  Activity shown_;
};
const PanelClass<UIDavevezPrivilegeGiftPanel> kHallPanel(panels::OperationDavevezActivity);

// The membership that comes from the player's social network.
struct YellowDiamond {
  static int32_t Level() { return RoleDataCenter::Info().showYellowVipLevel; }
  // Needs both a level and a state. Level 2 with state 3 is a member, level 0 with state 3 is not.
  static bool IsMember() { return Level() >= 1 && State() >= kRunning; }
  static bool IsYearly() { return State() & kYearly; }

 private:
  // The state is read in two ways: as a number that must reach kRunning, and as bits of which
  // kYearly is one. State 131, which is 128 + 3, passes both tests, while state 3 passes only the
  // first.
  static constexpr int32_t kRunning = 3, kYearly = 128;
  static int32_t State() { return RoleDataCenter::Info().showYellowVipState; }
};

// The gifts of one activity for members.
class YellowDiamondPanel : public UIPanelCtrlBase {
 protected:
  // Selects the activity for asking, showing and collecting alike, so it must give the same answer
  // as long as the panel is open.
  virtual ActivityType Type() const = 0;
  // Can only hold back a gift that the data calls collectable. It doesn't make any other gift
  // collectable.
  virtual bool MayCollect(const ActivityItemBean&) const { return YellowDiamond::IsMember(); }
  virtual bool IsPast(const ActivityItemBean&) const { return false; }  // and no longer of use
  // Runs only after a collect request that succeeded.
  virtual void Collected() {}

  // Each derived panel calls this from its OnOpen(). Without it there would be no callback, no
  // watch and no request.
  void Begin() {
    rewards->onCollect = {this, [this](const RewardLine& line) { Collect(line.id); }};
    Watch(EmDataType::OperationActivityShowItemDetail, &YellowDiamondPanel::SetData);
    AskWith(&YellowDiamondPanel::Ask);
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(Type()); }
  // Rebuilds the whole list. If there is no activity of this type, the list is shown empty, which
  // also removes earlier lines.
  void SetData() {
    std::vector<RewardLine> lines;
    if (const auto activity = ListedActivities::GetActivityByTYpe(Type())) {
      for (const auto& item : activity->Items()) {
        if (IsPast(*item)) continue;
        lines.push_back(LineOf(*item));
        // Only a collectable line is turned into one that must wait. A gift that was already taken
        // keeps its state, even if the membership has ended since.
        if (lines.back().state == RewardState::Collect && !MayCollect(*item))
          lines.back().state = RewardState::NotYet;
      }
    }
    rewards->Show(std::move(lines));
  }
  // Takes the id by value, because the line comes to the callback by reference and need not
  // outlive the wait for the answer.
  KXTask<> Collect(int32_t gift) {
    const int32_t activity = ListedActivities::GetActivityIdByType(Type());
    const auto collecting = Send(ActivityCGMessage::CG_Get_ActivityReward, activity, gift, 1);
    const auto collected = co_await collecting;
    if (collected) Collected();
  }

  Field<RewardList> rewards{"rewards"};
};

// One gift a day for the level of the membership, and one for a yearly one.
class YellowDiamondDailyGiftPanel
    : public PanelOf<panels::z_YellowDiamondDailyGiftPanel, YellowDiamondPanel> {
 public:
  void OnOpen() override { Begin(); }

 private:
  // The yearly gift has an item id of its own, while the other gifts use the level as their id.
  static constexpr int32_t kYearlyGift = 9;
  ActivityType Type() const override { return ActivityType::QQZONE_DAILY; }
  // A yearly member of level 3 may collect items 3 and 9. Item 5 stays visible but has to wait.
  bool MayCollect(const ActivityItemBean& item) const override {
    if (item.activityItemId == kYearlyGift) return YellowDiamond::IsYearly();
    return YellowDiamond::IsMember() && item.activityItemId == YellowDiamond::Level();
  }
  // Hides the gifts below a member's level: at level 3, items 1 and 2 go. Those who are no members
  // see the gifts of all levels.
  bool IsPast(const ActivityItemBean& item) const override {
    return YellowDiamond::IsMember() && item.activityItemId < YellowDiamond::Level();
  }
};
const PanelClass<YellowDiamondDailyGiftPanel> kDailyPanel(panels::z_YellowDiamondDailyGiftPanel);

// Gifts for the levels that the player reaches, whether he is a member or not.
class YellowDiamondLvUpGiftPanel : public PanelOf<panels::z_YellowDiamondLvUpGiftPanel, YellowDiamondPanel> {
 public:
  void OnOpen() override { Begin(); }

 private:
  ActivityType Type() const override { return ActivityType::QQZONE_UPGRADE; }
  // Leaves the state from the data as it is, with no test of membership.
  bool MayCollect(const ActivityItemBean&) const override { return true; }
};
const PanelClass<YellowDiamondLvUpGiftPanel> kLevelPanel(panels::z_YellowDiamondLvUpGiftPanel);

// The gift that welcomes a new player.
class YellowDiamondNewPlayerGiftPanel
    : public PanelOf<panels::z_YellowDiamondNewPlayerGiftPanel, YellowDiamondPanel> {
 public:
  void OnOpen() override { Begin(); }

 private:
  ActivityType Type() const override { return ActivityType::QQZONE_NEWBIE; }
  // After a failed request the panel stays open, so the player can try again.
  void Collected() override { ClosePanel(); }
};
const PanelClass<YellowDiamondNewPlayerGiftPanel> kWelcomePanel(panels::z_YellowDiamondNewPlayerGiftPanel);

constexpr PanelSample::Opening kMember{.player = "reveller"};
const PanelSample kSamples[] = {{panels::OperationDavevezActivity, kMember},
                                {panels::z_YellowDiamondDailyGiftPanel, kMember},
                                {panels::z_YellowDiamondLvUpGiftPanel, kMember},
                                {panels::z_YellowDiamondNewPlayerGiftPanel, kMember}};

}  // namespace
}  // namespace game::hall
