/*
 * Shows how popular the players of one stage are and opens the panel for cheering them. The stage
 * given on opening is turned into one ranking, which then decides the title, what is asked of the
 * server and which answers are accepted. News of the championship's data leads to a new request,
 * and the list is drawn when the answer reaches the listener. Rows and buttons carry no ids of
 * their own but read them from the record shown.
 */
#include "features/all_star/popularity.h"

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/server_label.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "data_types/CrossServAllStarScoreBattlePopularityRanking.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarPopularityRankingPanel.h"
#include "panels/CrossServerAllStarInspirePanel.h"
#include "protocol/read_fields.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "widgets/players/ranking.h"

namespace game::all_star {
namespace {

// Cheers for the player of its line in the ranking.
class CheerButton : public Component {
 public:
  // The player comes from the RankRow above the button in the scene, so the button works only
  // inside such a row. Two kinds of record can fill it, hence the two names under which the id is
  // looked up.
  void OnClickInspireBtn() {
    const auto player = node().GetComponentInParent<RankRow>()->Data<MessageRecord>();
    CheerFor(ReadNumber(*player, {"roleKey", "roleId"}), PlayerLook::Of(*player).name);
  }
};

// How popular the players of a stage are. Everybody may cheer for them here.
class CrossServerAllStarPopularityRankingPanel
    : public PanelOf<panels::CrossServAllStarPopularityRankingPanel> {
 public:
  void OnOpen(int32_t stage) override {
    type_ = RankingOf(Stage{stage});
    // Left before anything is listened to or asked for, so Ask never sends None.
    if (type_ == CrowdRanking::None) return ClosePanel();
    title_->SetText(TextOf(type_ == CrowdRanking::Qualifying ? "interfaceId128" : "interfaceId64"));
    ranking_->onTap = [](const Shared<MessageRecord>& player) {
      profiles::Open(ReadNumber(*player, {"roleKey", "roleId"}), OtherPlayerInfoType::CrossServ);
    };
    // The listener is in place before Ask can send its request.
    Listen(EmDataType::CrossServAllStarScoreBattlePopularityRanking,
           &CrossServerAllStarPopularityRankingPanel::ShowRanking);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServerAllStarPopularityRankingPanel::Ask);
  }

 private:
  void Ask() { CrossallstarCGMessage::CG_Cross_AllStar_Rank(static_cast<int32_t>(type_), true); }

  void ShowRanking(const Shared<GC_Cross_AllStar_Rank_Msg>& msg) {
    // One message type serves all the rankings, so an answer for another one must not replace this
    // list.
    if (msg->rankType != static_cast<int32_t>(type_)) return;
    const auto& players = ItemsOf(msg->rankList);
    // Only the ranking of the battle for scores has a substitute; the others are shown empty.
    if (players.empty() && type_ == CrowdRanking::Scores) return ShowContenders();
    ranking_->Show(msg->rankList, &AllStarRoleInfo::popularity, [](const AllStarRoleInfo& player) {
      return MUtils::ServerIdFormatString(player.serverId);
    });
  }
  // Before anybody is popular.
  void ShowContenders() {
    if (const auto players = WorldStars::GetScoreBattlePlayers())
      ranking_->Show(players, &CrossArenaRankBean::popularity);
  }

  CrowdRanking type_ = CrowdRanking::None;
  Field<UILabel> title_{"title"};
  Field<Ranking> ranking_{"ranking"};
};

const ComponentClass<CheerButton, &CheerButton::OnClickInspireBtn> kCheerClass;
const PanelClass<CrossServerAllStarPopularityRankingPanel> kPopularityPanel(
    panels::CrossServAllStarPopularityRankingPanel);
const PanelSample kPopularitySample(panels::CrossServAllStarPopularityRankingPanel,
                                    {.player = "star3", .args = [] { return Args{3}; }});

}  // namespace

CrowdRanking RankingOf(Stage stage) {
  // Relies on the order of the stages' values. Both ends count: the qualifying and all before the
  // battle for scores give Qualifying, that battle gives Scores, and whatever follows up to the
  // championship battle itself gives Groups.
  if (stage < Stage::CSASS_Prebattle || stage > Stage::CSASS_Championbattle) return CrowdRanking::None;
  if (stage < Stage::CSASS_Scorebattle) return CrowdRanking::Qualifying;
  return stage == Stage::CSASS_Scorebattle ? CrowdRanking::Scores : CrowdRanking::Groups;
}

void CheerFor(int64_t player, std::string_view name) {
  const auto& state = WorldStars::State();
  // The name is copied, since a view does not keep its characters alive for the panel.
  Open(panels::CrossServerAllStarInspirePanel, state.levelInspireTimes, state.buyInspireTimes, player,
       std::string(name));
}

}  // namespace game::all_star
