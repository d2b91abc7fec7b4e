/*
 * Shows what the season arena gives for places and for points. Both panels redraw from the shared
 * ArenaNewData whenever a message they watch comes in, and build their RewardLines anew from the
 * tables each time. Neither requests the season data itself, which is why the samples ask for it
 * beforehand. Collecting a reward just sends a request, and the row changes when the answer sets
 * off the next redraw.
 */
#include "data/arena/arena_new_data_center.h"
#include "data/items/rewards.h"
#include "data_types/ArenaNew_CG_PointReward_Arenanew.h"
#include "data_types/ArenaNew_CG_Show_Arenanew.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArenaPanel_new_AwardPanel.h"
#include "panels/ArenaPanel_new_IntegralAward.h"
#include "shell/texts.h"
#include "tables/rows/arena.h"
#include "tables/static_data_center.h"
#include "widgets/items/reward_list.h"

namespace game::arena {
namespace {

// Serves the daily and the season table alike. A row type needs the two rank limits under these
// names and a rewards() method.
template <class Row>
RewardLine LineOfPlaces(const Row& row) {
  return RewardLine::ForPlaces(row.seasonRankMinLevel, row.seasonRankMaxLevel, Rewards(row.rewards()));
}

// Whoever hasn't fought has no place.
std::string PlaceText(std::string_view key, int32_t place) {
  // Also used for the best place ever reached, so 0 there reads as no place as well.
  return place > 0 ? TextOf(key, place) : TextOf("ArenaNew_NoRank");
}

// What the places give each day and at the end of the season, and what the player's own would give.
class ArenaPanel_new_AwardPanel : public PanelOf<panels::ArenaPanel_new_AwardPanel> {
 public:
  void OnOpen() override { Watch(EmDataType::ArenaNew_CG_Show_Arenanew, &ArenaPanel_new_AwardPanel::Redraw); }

 private:
  void Redraw() {
    const auto season = ArenaNewDataCenter::State().ArenaNewData;
    // Until the season data has come the rank counts as 0. The tables are listed all the same,
    // while the footers stay hidden and the label says that there is no place.
    const int32_t rank = season ? season->rank : 0;
    Show<ArenaDailyRewardTemplateVO>(*daily_, *daily_own_,
                                     ArenaNewDataCenter::GetArenaDailyRewardByRank(rank));
    Show<ArenaSeasonRewardTemplateVO>(*season_, *season_own_,
                                      ArenaNewDataCenter::GetArenaSeasonRewardByRank(rank));
    for (const auto& footer : {&daily_footer_, &seasonal_footer_}) (*footer)->SetActive(rank > 0);
    place_->SetText(PlaceText("ArenaNew_YourPlace", rank));
  }

  template <class Row>
  static void Show(RewardList& list, AwardGridCtrl& own, Ptr<const Row> current) {
    std::vector<RewardLine> lines;
    for (const Row& row : DataCenter<Row>::All()) lines.push_back(LineOfPlaces(row));
    list.Show(std::move(lines));
    // Without a matching row an empty set is shown, which clears what an earlier redraw may have
    // left in the grid.
    own.ShowAwards((current ? Rewards(current->rewards()) : Rewards()).ToRewardData());
  }

  Field<RewardList> daily_{"daily"}, season_{"seasonal"};
  Field<AwardGridCtrl> daily_own_{"dailyOwn"}, season_own_{"seasonalOwn"};
  Field<Node> daily_footer_{"dailyFooter"}, seasonal_footer_{"seasonalFooter"};
  Field<UILabel> place_{"place"};
};

// Rewards for points, each of which is collected once a season.
class ArenaPanel_new_IntegralAward : public PanelOf<panels::ArenaPanel_new_IntegralAward> {
 public:
  void OnOpen() override {
    // Set before Watch, so that the rows can be collected from as soon as they are drawn. Nothing
    // is marked as collected here; that waits for the server.
    rewards_->onCollect = [](const RewardLine& line) {
      ArenanewCGMessage::CG_PointReward_Arenanew(line.id, true);
    };
    // The second message is the answer to a collection, and without it the collected row would
    // keep its old state.
    Watch({EmDataType::ArenaNew_CG_Show_Arenanew, EmDataType::ArenaNew_CG_PointReward_Arenanew},
          &ArenaPanel_new_IntegralAward::Redraw);
  }

 private:
  void Redraw() {
    const auto season = ArenaNewDataCenter::State().ArenaNewData;
    // Leaves the panel as it is until the data arrives, since both the points and the best place
    // come from it.
    if (!season) return;
    std::vector<RewardLine> lines;
    for (const ArenaTaskTemplateVO& row : ArenaTaskTemplateVODataCenter::All()) {
      constexpr int32_t kReady = 1, kCollected = 2;
      const int32_t state = ArenaNewDataCenter::GetIntegralAwardState(row.ID);
      const int32_t need = row.taskLevel + 1;  // the row has the last count that is too low
      // A reward that is ready or collected shows a full count whatever the player has now. With a
      // taskLevel of 999, `need` is 1000: a player who reached it and fell back to 950 still sees
      // 1000 of 1000, while one with state 0 sees 950.
      lines.push_back({.id = row.ID,
                       .title = TextOf(row.levelName),
                       .rewards = Rewards(row.rewards()),
                       .state = RewardLine::StateOf(state == kReady, state == kCollected),
                       .have = state == 0 ? season->point : need,  // points may have been lost since
                       .need = need});
    }
    rewards_->Show(std::move(lines));
    // This label takes a place, not a number of points, so it goes through PlaceText.
    best_->SetText(PlaceText("ArenaNew_curryIntegral", season->historyMaxRank));
  }

  Field<RewardList> rewards_{"rewards"};
  Field<UILabel> best_{"best"};
};

const PanelClass<ArenaPanel_new_AwardPanel> kPlaces(panels::ArenaPanel_new_AwardPanel);
const PanelClass<ArenaPanel_new_IntegralAward> kPoints(panels::ArenaPanel_new_IntegralAward);
const PanelSample kPlacesSample(panels::ArenaPanel_new_AwardPanel,
                                {.before = [] { ArenanewCGMessage::CG_Show_Arenanew(); }});
const PanelSample kPointsSample(panels::ArenaPanel_new_IntegralAward,
                                {.before = [] { ArenanewCGMessage::CG_Show_Arenanew(); }});

}  // namespace
}  // namespace game::arena
