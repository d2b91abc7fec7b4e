/*
 * Lists the activities that are open now, each as a cell that leads to its screen. The panel goes
 * through the whole activity table at every redraw, keeps the rows that pass the filter, and
 * collects a guide point for each of them. The grid gets the rows, and the guide gets the points
 * together with the grid. Cells handle their own clicks, so the panel sets no callback for them.
 */
#include "data/activities/activity_list.h"
#include "data/activities/activity_row.h"
#include "data/betting/betting_logic.h"
#include "data/go_to.h"
#include "data/role/city_dots.h"
#include "data_types/BettingData.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/guide/public/mount_point.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ActivityPanel.h"
#include "shell/texts.h"
#include "tables/rows/small_events.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::small_events {
namespace {

using Row = ActivityTemplateVO;

// Gives 0 for a row without a guide point instead of leaving it out, because the points have to
// match the rows one to one.
int32_t GuidePointOf(const Row& row) {
  switch (EmFunctionID{row.functionId}) {
    case EmFunctionID::SignIn: return 1261;
    case EmFunctionID::Impress: return 1262;
    case EmFunctionID::Betting: return 1263;
    default: return 0;
  }
}

// The races and the games of luck are there only while they run.
bool IsListed(const Row& row) {
  // The function has to be open for every row. The switch below adds a second condition for some
  // of them.
  if (!ActivityTemplateVOExpand::IsFunctionOpen(row)) return false;
  switch (EmFunctionID{row.functionId}) {
    case EmFunctionID::LevelRank: return ListedActivities::IsActivityOpen(ActivityType::RANK_LEVEL);
    case EmFunctionID::PowerRank: return ListedActivities::IsActivityOpen(ActivityType::RANK_POWER);
    case EmFunctionID::Roulette: return ListedActivities::IsActivityOpen(ActivityType::ROULETTE_ACTIVITY);
    case EmFunctionID::Betting:
    case EmFunctionID::DiamondClone: return !BettingLogic::IsBettingOver(row.functionId);
    default: return true;
  }
}

// An entry of the list, which leads to its screen.
class UIActivityItemDetail : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<Row>();
    bgImage->SetImage(row->pictureId);
    nameLabel->SetText(TextOf(row->nameId));
    promptLabel->SetText(TextOf(row->name));
    // An empty path is followed while the dots of the activities are switched off, whatever the
    // row names.
    FollowDots(node(), IsMainUIPanelRedPointActive_Activity() ? std::string(row->redPoint) : "");
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    GoTo(Data<Row>()->jumpStr);
  }

 private:
  Field<UIImageCtrl> bgImage{"bgImage"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> promptLabel{"promptLabel"};
};

// What is always on, beside the events that come and go.
class UIActivity : public PanelOf<panels::ActivityPanel> {
 public:
  void OnOpen() override {
    // The filter depends on both: the list of activities for the rankings and the roulette, the
    // betting data for the bets.
    Watch({EmDataType::OperationActivityShowList, EmDataType::BettingData}, &UIActivity::Redraw);
  }

 private:
  void Redraw() {
    std::vector<Ptr<const Row>> rows;
    std::vector<int32_t> guide_points;
    for (const Row& row : ActivityTemplateVODataCenter::All()) {
      if (!IsListed(row)) continue;
      rows.emplace_back(&row);
      // Pushed in step with rows, so that one index means the same entry in both. SignIn,
      // LevelRank and Betting, listed in this order, give 1261, 0, 1263.
      guide_points.push_back(GuidePointOf(row));
    }
    grid->SetInfoList(rows, activityItem);
    guide::BindUIObject(*grid, guide_points);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<UIActivityItemDetail> activityItem{"activityItem"};
};

const ComponentClass<UIActivityItemDetail> kShowsItem;
const PanelClass<UIActivity> kShowsPanel(panels::ActivityPanel);
const PanelSample kShowsSample(panels::ActivityPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::small_events
