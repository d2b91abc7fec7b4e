/*
 * Fills the tower's ranking panel from three sources. The place rewards come from static tables
 * and are shown once on opening. The ranking is asked from the server and drawn when
 * CLIMB_RANK_SHOW arrives, while the floor rewards and the highest floor are rebuilt from the
 * player's own climb record whenever ShowFloors runs.
 */
#include <algorithm>

#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data_types/CLIMB_RANK_SHOW.h"
#include "data_types/INFINITE_TOWER_INFO.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClimbRankingPanel.h"
#include "shell/texts.h"
#include "tables/rows/infinite_tower.h"
#include "widgets/items/place_rewards.h"
#include "widgets/players/ranking.h"

namespace game::rankings {
namespace {

// Who has climbed the infinite tower highest, what the places bring, and what the floors do.
class UIClimbRankingPanel : public PanelOf<panels::ClimbRankingPanel> {
 public:
  void OnOpen() override {
    places->Show(
        PlaceRewards<&ChallengeRankingTemplateVO::rankedCap, &ChallengeRankingTemplateVO::rankedBottom>());
    // Collecting only sends the row's ID. The line keeps its old state until ShowFloors rebuilds
    // the whole list from the climb record.
    floors->onCollect = [](const RewardLine& line) { ClimbCGMessage::CG_Pass_Reward(line.id, true); };
    Watch(EmDataType::INFINITE_TOWER_INFO, &UIClimbRankingPanel::ShowFloors);
    Listen(EmDataType::CLIMB_RANK_SHOW, &UIClimbRankingPanel::ShowRanking);
    AskWith(&UIClimbRankingPanel::Ask);
  }

 private:
  void Ask() { ClimbCGMessage::CG_Get_ClimbRanking(true); }
  void ShowRanking(const Shared<GC_Get_ClimbRanking_Msg>& answer) {
    ranking->Show(answer->roleAttList, &ClimbRole::star);
  }
  void ShowFloors() {
    const GC_Climb_Info_Msg& climb = *InfiniteTowerDataCenter::State().climbInfo;
    std::vector<RewardLine> lines;
    for (const LayerRewardTemplateVO& row : LayerRewardTemplateVODataCenter::All()) {
      // A null passrewardids counts as nothing collected; otherwise the row's ID must be among the
      // IDs listed there.
      const bool collected = climb.passrewardids && std::ranges::count(*climb.passrewardids, row.ID);
      lines.push_back({.id = row.ID,
                       .title = TextOf("InfiniteTower_AttainCondition", row.reachLayer),
                       .rewards = row.rewards(),
                       .state = RewardLine::StateOf(climb.historymaxpass >= row.reachLayer, collected)});
    }
    floors->Show(lines);
    labelMaxFloor->SetText(TextOf("InfiniteTower_TotalMaxFloor", climb.historymaxpass));
  }

  Field<Ranking> ranking{"ranking"};
  Field<RewardList> places{"places"};
  Field<RewardList> floors{"floors"};
  Field<UILabel> labelMaxFloor{"labelMaxFloor"};
};
const PanelClass<UIClimbRankingPanel> kTowerPanel(panels::ClimbRankingPanel);
// The tower data is requested before the sample opens, because ShowFloors works from the climb
// record.
const PanelSample kTowerSample(panels::ClimbRankingPanel,
                               {.player = "veteran", .before = InfiniteTowerDataCenter::RequirestSeverData});

}  // namespace
}  // namespace game::rankings
