#include <tuple>

#include "data/items/item_helpers.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "features/all_star/championship.h"
#include "features/all_star/duels.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarOtherPlayerShowPanel.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarSpeciallyTipsPanel.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::all_star {
namespace {

// How the fight went for the player, if he was in it.
std::optional<bool> OwnResult(const CrossWarLogBean& fight) {
  const int64_t own = RoleDataCenter::Info().roleKey;
  if (own != fight.roleKey && own != fight.targetRoleKey) return {};
  return (own == fight.roleKey) == (fight.result == 1);
}

// The team of a contender for scores, and how his fights went.
class CrossServerAllStarOtherPlayerShowPanel : public PanelOf<panels::CrossServAllStarOtherPlayerShowPanel> {
 public:
  void OnOpen(Shared<CrossArenaRankBean> player) override {
    player_->Show(PlayerLook::Of(*player));
    id_->SetText(Join("ID ", player->roleId));
    fights_->onReplay = [](const DuelLine& line) {
      const auto fight = line.entry.As<CrossWarLogBean>();
      Replay(EmBattleResultStatus::CROSS_ALLSTAR_SCORE_SUCC, fight->logId,
             {.panel = panels::CrossServAllStarScorebattle_Rank}, OwnResult(*fight));
    };
    Listen(EmDataType::CrossServAllStarScoreBattleOtherPlayer, &CrossServerAllStarOtherPlayerShowPanel::Show);
    CrossallstarCGMessage::CG_Cross_AllStar_Request_Score_other(player->roleId, true);
  }

 private:
  void Show(const Shared<GC_Cross_AllStar_Request_Score_other_Msg>& msg) {
    heroes_->SetInfoList(MUtils::MakeItemInfo(ItemsOf(msg->listArenaInfo)), hero_);
    std::vector<DuelLine> lines;
    for (const auto& fight : ItemsOf(msg->warLogList)) {
      lines.push_back({.entry = fight,
                       .players = {PlayerLook::Of(*fight), TargetOf(*fight)},
                       .title = TextOf("AllStar32_WhatRound", fight->round),
                       .winner = fight->result == 1 ? 0 : 1,
                       .hasReplay = true});
    }
    fights_->Show(lines);
  }

  Field<PlayerTag> player_{"player"};
  Field<UILabel> id_{"playerId"};
  Field<UISuperGrid> heroes_{"formationGrid"};
  Field<UIChooseHeroItem> hero_{"heroItem"};
  Field<DuelList> fights_{"fights"};
};

// What the bonus of the edition is, beside its badge.
class CrossServerAllStarSpeciallyTipsPanel
    : public PanelOf<panels::CrossServerAllStarSpeciallyTipsPanel, tips::TipPanel> {
 public:
  void OnOpen(Value text, Value at) override {
    text_->SetText(text.Or(std::string()));
    MofifyPosition(at.Or(Ref<Node>()));
  }

 private:
  Field<UILabel> text_{"bonusText"};
};

// Somebody whom the player has met.
Args SampleOpponent() {
  const auto opponent = MakeShared<CrossArenaRankBean>();
  const auto scores = World::GetDataByStatus(Stage::CSASS_Scorebattle, false);
  if (scores.Is<GC_Cross_Scorebattle_msg_Msg>()) {
    const auto& fights = ItemsOf(scores.As<GC_Cross_Scorebattle_msg_Msg>()->warLogList);
    if (!fights.empty())
      std::tie(opponent->roleId, opponent->name) =
          std::tuple(fights.front()->targetRoleKey, fights.front()->targetName);
  }
  return {opponent};
}

const PanelClass<CrossServerAllStarOtherPlayerShowPanel> kLineUpPanel(
    panels::CrossServAllStarOtherPlayerShowPanel);
const PanelClass<CrossServerAllStarSpeciallyTipsPanel> kBonusTip(
    panels::CrossServerAllStarSpeciallyTipsPanel);
const PanelSample kLineUpSample(panels::CrossServAllStarOtherPlayerShowPanel,
                                {.player = "star5",
                                 .before = [] { World::RequestDataByStatus(Stage::CSASS_Scorebattle); },
                                 .args = SampleOpponent});
const PanelSample kBonusSample(panels::CrossServerAllStarSpeciallyTipsPanel,
                               {.player = "star2", .args = [] {
                                  return Args{BonusText(World::State().specialId), Value()};
                                }});

}  // namespace
}  // namespace game::all_star
