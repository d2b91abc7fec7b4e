/*
 * Shows what lies behind an entry of the score battle: another contender's team with his fights,
 * and the words about the bonus. The contender's panel puts up his look and id from the bean it is
 * opened with, asks for the rest by his role id, and fills the team and the fights when the answer
 * arrives as a data event. The tip asks for nothing, since its text and its place are passed in.
 */
#include <tuple>

#include "data/items/item_helpers.h"
#include "data/mirror.h"
#include "data_types/CrossServAllStarScoreBattleOtherPlayer.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/modes.h"
#include "features/all_star/bonus.h"
#include "features/all_star/championship.h"
#include "features/all_star/duels.h"
#include "features/all_star/scores.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarOtherPlayerShowPanel.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarSpeciallyTipsPanel.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::all_star {
namespace {

// The team of a contender for scores, and how his fights went.
class CrossServerAllStarOtherPlayerShowPanel : public PanelOf<panels::CrossServAllStarOtherPlayerShowPanel> {
 public:
  // The key is stored before Ask is handed over, because Ask takes no arguments and reads the
  // field. Listen comes before AskWith, so that the answer finds its receiver.
  void OnOpen(Shared<CrossArenaRankBean> player) override {
    key_ = player->roleId;
    player_->Show(PlayerLook::Of(*player));
    id_->SetText(TextOf("General_ID", player->roleId));
    fights_->onReplay = [](const DuelLine& line) {
      // The way back from the replay leads to the score ranking with the entrance below it, not to
      // this panel.
      ReplayForScores(*line.entry.As<CrossWarLogBean>(),
                      {.panel = panels::CrossServAllStarScorebattle_Rank,
                       .below = panels::CrossServerAllStarEntranceUIpanel});
    };
    Listen(EmDataType::CrossServAllStarScoreBattleOtherPlayer, &CrossServerAllStarOtherPlayerShowPanel::Show);
    AskWith(&CrossServerAllStarOtherPlayerShowPanel::Ask);
  }

 private:
  void Ask() { CrossallstarCGMessage::CG_Cross_AllStar_Request_Score_other(key_, true); }
  void Show(const Shared<GC_Cross_AllStar_Request_Score_other_Msg>& msg) {
    heroes_->SetInfoList(MUtils::MakeItemInfo(ItemsOf(msg->listArenaInfo)), hero_);
    std::vector<DuelLine> lines;
    for (const auto& fight : ItemsOf(msg->warLogList)) {
      DuelLine line = DuelOf(fight, "", "target");
      line.title = TextOf("AllStar32_WhatRound", fight->round);
      // The winner is the index of a side: result 1 gives 0, and any other result, such as 0 or 2,
      // gives 1.
      line.winner = fight->result == 1 ? 0 : 1;
      line.hasReplay = true;
      lines.push_back(std::move(line));
    }
    fights_->Show(lines);
  }

  int64_t key_ = 0;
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
    // Either value may be left out. The sample below passes no place, so a null Ref<Node> goes on
    // from here.
    MofifyPosition(at.Or(Ref<Node>()));
  }

 private:
  Field<UILabel> text_{"bonusText"};
};

// Somebody whom the player has met.
Args SampleOpponent() {
  const auto opponent = MakeShared<CrossArenaRankBean>();
  const auto scores = WorldStars::GetDataByStatus(Stage::CSASS_Scorebattle, false);
  // The type is checked before the cast. Without scores, or with an empty log, the opponent keeps
  // the initial values of a new bean.
  if (scores.Is<GC_Cross_Scorebattle_msg_Msg>()) {
    const auto& fights = ItemsOf(scores.As<GC_Cross_Scorebattle_msg_Msg>()->warLogList);
    if (!fights.empty())
      std::tie(opponent->roleId, opponent->name, opponent->headIcon) =
          std::tuple(fights.front()->targetRoleKey, fights.front()->targetName, fights.front()->targetImage);
  }
  return {opponent};
}

const PanelClass<CrossServerAllStarOtherPlayerShowPanel> kLineUpPanel(
    panels::CrossServAllStarOtherPlayerShowPanel);
const PanelClass<CrossServerAllStarSpeciallyTipsPanel> kBonusTip(
    panels::CrossServerAllStarSpeciallyTipsPanel);
// The scores are requested first because SampleOpponent takes its opponent from their log of
// fights.
const PanelSample kLineUpSample(panels::CrossServAllStarOtherPlayerShowPanel,
                                {.player = "star5",
                                 .before = [] { WorldStars::RequestDataByStatus(Stage::CSASS_Scorebattle); },
                                 .args = SampleOpponent});
const PanelSample kBonusSample(panels::CrossServerAllStarSpeciallyTipsPanel,
                               {.player = "star2",
                                .before = [] { Open(panels::CrossServerAllStarEntranceUIpanel); },
                                .args =
                                    [] {
                                      return Args{BonusText(WorldStars::State().specialId), Value()};
                                    }});

}  // namespace
}  // namespace game::all_star
