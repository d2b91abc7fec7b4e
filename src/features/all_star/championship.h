#pragma once

#include <optional>
#include <string_view>

#include "data/all_star/cross_all_star_data_center.h"
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/data_types.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game {
enum class EmBattleResultStatus : int32_t;
}

// What the screens of the World Championship share, in which the best players of all servers meet. It has
// four sections: the qualifying, the battle for scores, the groups and the final. `Prebattle`, `Scorebattle`,
// `Teambattle` and `Championbattle` are their names in messages. Each takes one or more stages.
namespace game::all_star {

using WorldStars = CrossServAllStarDataCenter;
using Stage = EmCrossServAllStarStatus;
using Section = EmCrossServAllStarStatus_UI;

// What CG_Cross_AllStar_Request_buy asks for, which isn't always bought.
enum WorldRequest : int32_t {
  kMoreFights = 1,
  kMoreCheers,
  kStrongerBlessing,
  kCheeringReward,
  kPlaceReward,
  kApplause,
  kNoticeSeen  // an announcement of the city, which it needn't repeat
};

// The rows of what the crowd's three favourites gain, the most popular one first.
constexpr int32_t kFavouriteBlessings[] = {301, 401, 501};

// The constants write a prize as "id,kind,count".
Rewards PrizeOf(std::string_view text);

// Why the player can't set the team that the server fights with: the key of a text, or nothing if he can.
struct TeamQuestion {
  Section section = {};
  Stage stage = {};
  bool takes_part = false;
  int32_t fight = 0;     // of the round
  bool unlocked = true;  // no fight is near
  bool fighting = false;
};
std::string_view TeamRefusal(const TeamQuestion& question);
// Opens the player's team for changes, or tells him why he can't change it now.
void SetTeam(Section section, Callback<> saved = {});

// The power of the team that fights for the player here, whether he has set one or not.
int64_t OwnPower();

// Shows a recorded fight. `won` tells how it went for the player, if he was in it.
void Replay(EmBattleResultStatus kind, int64_t report, WayBack back, std::optional<bool> won = {});

// Which stage runs, and what is left of it. The piece is `StageClock`.
class StageClock : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &StageClock::Redraw); }

 private:
  void Redraw();
};

// How near the player is to the reward for cheering, which he collects here. The piece is `CheeringReward`.
class CheeringReward : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &CheeringReward::Redraw); }
  void OnCollect();

 private:
  void Redraw();

  Field<AwardCtrl> award_{"award"};
  Field<UILabel> cheers_{"cheers"};
  Field<UIButton3> collect_{"collect"};
};

// What is special about this edition; a tap tells more. The piece is `SpecialBonus`.
class SpecialBonus : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &SpecialBonus::Redraw); }
  void OnAbout();

 private:
  void Redraw();

  Field<Node> badge_{"badge"};
};
// What cheering or a reward brings while the edition's bonus is on it.
enum EditionBonus : int32_t { kMoreForCheering = 1, kMoreForBets, kMoreForPlaces };
int64_t WithBonus(int64_t count, EditionBonus bonus);
Rewards WithBonus(Rewards rewards, EditionBonus bonus);
std::string BonusText(int32_t bonus);  // with what the three favourites of the crowd gain

// A player with the figure of his first hero, his server if it is told, and how popular he is. The piece is
// `StarPlayer`.
class StarPlayer : public PlayerTag {
 public:
  void ShowStar(const MessageRecord& player, int32_t vip = 0);

 private:
  Field<UITextureCtrl> figure_{"figure"};
  Field<UILabel> server_{"server"}, popularity_{"popularity"};
};
int32_t FigureOf(const MessageRecord& player);

}  // namespace game::all_star
