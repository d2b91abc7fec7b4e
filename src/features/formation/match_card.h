#pragma once

#include "data/items/rewards.h"
#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "features/formation/public/formation.h"
#include "features/formation/public/halo.h"
#include "features/formation/team_draft.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/player_tag.h"

namespace game::formation {

// What the team is for: a stage with the reward of its first win, or an opponent.
class MatchCard : public Component {
 public:
  void Show(const Request& request, const ModeRule& mode);
  void ShowOdds(const Request& request, int64_t ownPower);  // colours the opponent's power
  bool IsEmpty() const { return !opponentRoot->IsActive() && !awardTrans->IsActive(); }
  void OnOffensive();  // explains who strikes first

 private:
  void ShowFirstWin(const Request& request);
  void TakePassPoints(Rewards& rewards);
  void ShowWorldBossBuffs(bool shown);
  void ShowOpponent(const MineralMaster& rival, const ModeRule& mode);

  Field<UILabel> stageName{"stageName"};
  Field<Node> awardTrans{"awardTrans"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> readyGet{"readyGet"};
  Field<Node> newCopyBattlePassGo{"newCopyBattlePassGo"};
  Field<UILabel> newCopyBattlePassPoint{"newCopyBattlePassPoint"};
  Field<Node> worldBossBuffRoot{"worldBossBuffRoot"};
  Field<Node> opponentRoot{"opponentRoot"};
  Field<PlayerTag> opponent{"opponent"};
  Field<UILabel> opponentPowerLbl{"opponentPowerLbl"};
  Field<UISprite> enemyPowerfulBg{"enemyPowerfulBg"};
  Field<UISprite> oppoAuroraSp{"oppoAuroraSp"};
  Field<UIBox> opponentFormationGrid{"opponentFormationGrid"};
  Field<Node> offensive{"offensive"};
};

Shared<MineralMaster> SampleRival(size_t heroes = 6);  // for the samples of screens with such a card

}  // namespace game::formation
