#pragma once

#include "core/durations.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "features/cross_alliance/alliance_rules.h"

namespace game::cross_alliance {

// What marching orders are exchanged for.
enum class Gain : int32_t { Morale, Strength };

// What the map opens by itself.
enum class MapOpens : int32_t { Nothing, Reports, Territory };

// Which fort a territory opens by itself.
enum class FortOpens : int32_t { Nothing, Chosen, Own };

// What the small tip of the war tells, and of other modes whose challenges come back by time.
enum class Tip : int32_t {
  Free,
  Occupied,
  Exclusive,
  Strength,
  RewardBox,
  Morale,
  NightmareTries,
  AirshipStrength,
  HeroEgg,
  HeroHelp
};

// What the war is about, which is told before its map is first seen.
constexpr std::string_view kIntroduction = "CrossAlliance_FirstPopTip";

constexpr std::string_view kWarIsOver = "crossAlliance115";
bool IsWarOn();

// Asks for the map, the player's strength and his forts, unless the answer is on its way already.
void AskForWar();
constexpr int64_t kNewsPause = kHour / 12;  // between two looks at the forts, for which the others fight on
// The exchange, or the shop for whoever has no orders left.
void OfferOrders(Gain gain, const Shared<CrossMineFortData>& fort = {});
// Shows a territory, and there the player's first fort or a chosen one.
void OpenTerritory(int32_t territory);
void OpenOwnFort(const CrossMineFortData& fort);
void ShowTerritory(FortOpens opens = FortOpens::Nothing);  // the one that is chosen already
void Collect(const CrossMineFortData& fort);
// What was collected last, unless the player has seen it.
void ShowCollected();
void ShowTip(Tip tip, Node& at);
// A place that tables give in whole units.
inline Vec3 PointAt(int32_t x, int32_t y) { return {static_cast<float>(x), static_cast<float>(y), 0}; }
void ShowMorale(UIProgressBar& bar, UILabel& caption, int32_t morale);

}  // namespace game::cross_alliance
