/*
 * Shows the ranking of the Summit War and the rewards for its places on a tabbed panel. The
 * rewards come from a table and are filled in on opening, while the ranking is drawn by
 * ShowRanking whenever one of three kinds of data changes. Ask requests the ranking from the
 * server.
 */
#include "data/war_highest/warhighest_data_center.h"
#include "data_types/WarHighestMyRank.h"
#include "data_types/WarHighestMyScore.h"
#include "data_types/WarHighestRankInfo.h"
#include "engine/scene/field.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WarHighestRankingPanel.h"
#include "tables/rows/war_highest.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/place_rewards.h"
#include "widgets/players/ranking.h"

namespace game::war_highest {
namespace {

using WarHighest = WarhighestDataCenter;

// Who has scored best this week, and what the places bring.
class UIWarHighestRankingPanel : public PanelOf<panels::WarHighestRankingPanel> {
 public:
  void OnOpen() override {
    rewards->Show(PlaceRewards<&WarhighestRewardTemplateVO::rankUp, &WarhighestRewardTemplateVO::rankDown>());
    // One handler serves all three, since ShowRanking draws the list and the player's own line
    // together; they may arrive in any order.
    Watch({EmDataType::WarHighestRankInfo, EmDataType::WarHighestMyRank, EmDataType::WarHighestMyScore},
          &UIWarHighestRankingPanel::ShowRanking);
    AskWith(&UIWarHighestRankingPanel::Ask);
    tabs->SelectTab(0);
  }

 private:
  void Ask() { WarhighestCGMessage::CG_WarHighest_Rank(true); }
  void ShowRanking() {
    const WarhighestState& war = WarHighest::State();
    // The list is copied for the widget, so later changes to the list in the state do not reach
    // what is on show until the next call. The entries themselves are shared.
    ranking->Show(MakeShared<List<Shared<WarhighestRankBean>>>(war.warhighestRankList),
                  &WarhighestRankBean::score);
    // The player's own line uses the state's rank and total, so it does not depend on the player
    // being in the list.
    ranking->ShowOwn(war.rank, war.totalScore);
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<Ranking> ranking{"ranking"};
  Field<RewardList> rewards{"rewards"};
};

const PanelClass<UIWarHighestRankingPanel> kRankingPanel(panels::WarHighestRankingPanel);
const PanelSample kRankingSample(panels::WarHighestRankingPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::war_highest
