#pragma once

#include <string>
#include <vector>

#include "data/all_star/all_star_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/all_star/bet_choice.h"
#include "framework/panels/panel.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"

// Stakes of gems on a match of the server's own championship, which come back by odds.
namespace game::all_star {

enum StakeOn : int32_t { kOnWinner, kOnScore };  // the `betType` of a bet that has a result

struct StakeResult {
  int32_t id = 0;  // the `betResult`
  std::string name = {};
  int32_t odds = 0;    // in ten-thousandths
  int32_t staked = 0;  // so far
};
std::vector<StakeResult> ResultsOf(StakeOn on, const AllstarBattleInfo& match,
                                   const GC_AllStar_BetInfo_Msg& info);
std::string OddsText(int32_t odds);
int64_t LeastStake(int32_t odds);  // that wins something

// What a stake is paid with: chits as long as there are some, then gems.
struct StakeSplit {
  int64_t chits = 0, gems = 0;
};
StakeSplit SplitStake(int64_t count, int64_t chits_owned);

// One of the results. The piece is `StakeOption`.
class StakeOption : public Component {
 public:
  void Show(const StakeResult& result, bool chosen, bool open);

 private:
  Field<UIButton3> choose_{"choose"};
  Field<UILabel> odds_{"odds"}, staked_{"staked"};
  Field<Node> chosen_{"chosen"};
};

// The fights that a player wins and loses with the chosen score. The piece is `ScoredFights`.
class ScoredFights : public Component {
 public:
  void Show(int32_t won, int32_t lost);

 private:
  Field<std::vector<Ref<UISprite>>> fights_{"fights"};
};

// The results of a match, and how much the player stakes on one of them. The piece is `StakePage`.
class StakePage : public Component {
 public:
  void Show(const Shared<AllstarBattleInfo>& match, const Shared<GC_AllStar_BetInfo_Msg>& info);
  void ShowResults(StakeOn on);
  void ShowTime(const BetTime& time);
  void OnChoose(int32_t option);
  bool TakesStakes() const;  // on any of the results

  // Asks the player, pays and tells the server. Without a choice he is told so.
  Routine Stake(UIPanelCtrlBase& panel);

 private:
  void Redraw();
  void ShowGain();
  void ShowFights();
  int32_t Room(const StakeResult& result) const;  // how much more is taken

  Shared<AllstarBattleInfo> match_;
  Shared<GC_AllStar_BetInfo_Msg> info_;
  StakeOn on_ = kOnWinner;
  std::vector<StakeResult> results_;
  int32_t chosen_ = -1;
  bool open_ = true;
  Field<PlayerTag> first_{"stakeFirst"}, second_{"stakeSecond"};
  Field<ScoredFights> first_fights_{"firstFights"}, second_fights_{"secondFights"};
  Field<std::vector<Ref<StakeOption>>> options_{"options"};
  Field<CountStepper> count_{"stepper"};
  Field<UILabel> gain_{"stakeGain"};
  Field<UICountDownTimer> left_{"stakesLeft"};
};

}  // namespace game::all_star
