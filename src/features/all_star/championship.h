#pragma once

#include <optional>
#include <string_view>

#include "data/all_star/cross_all_star_data_center.h"
#include "data/items/rewards.h"
#include "data/pvp/fight.h"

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

// The constants write a prize as "id,kind,count".
Rewards PrizeOf(std::string_view text);

// Shows a recorded fight. `won` tells how it went for the player, if he was in it.
void Replay(EmBattleResultStatus kind, int64_t report, WayBack back, std::optional<bool> won = {});

}  // namespace game::all_star
