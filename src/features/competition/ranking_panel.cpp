/*
 * Fills the tournament's ranking panel when it opens. The standings are requested through the
 * shared ServerRanking part, which is told only the type of ranking, while the rewards come from
 * the table rows of CompetitionRankRewardTemplateVO. Neither half waits for the other.
 */
#include "engine/scene/field.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CompetitionRankingPanel.h"
#include "shell/ask.h"
#include "tables/rows/competition.h"
#include "widgets/items/place_rewards.h"

namespace game::competition {
namespace {

// Who has gathered the most points in this tournament, and what the places bring.
class CompetitionRankingPanel : public PanelOf<panels::CompetitionRankingPanel> {
 public:
  void OnOpen() override {
    ranking_->Ask(ERankingType::CompetitionRanking);
    // The two member pointers tell the general PlaceRewards which columns bound the places of a
    // row, the top limit first.
    rewards_->Show(PlaceRewards<&CompetitionRankRewardTemplateVO::topLimit,
                                &CompetitionRankRewardTemplateVO::lowerLimit>());
  }

 private:
  Field<rankings::ServerRanking> ranking_{"ranking"};
  Field<RewardList> rewards_{"rewards"};
};

const PanelClass<CompetitionRankingPanel> kRankingPanel(panels::CompetitionRankingPanel);
const PanelSample kRankingSample(panels::CompetitionRankingPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::competition
