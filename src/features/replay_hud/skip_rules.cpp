/*
 * Works out whether the running fight can be skipped, what still locks that, and how long the
 * player waits first. SkipOfFight decides in that order from the battle type, the tower floor, the
 * opened functions and the role's level, and turns to the mode's own wait only if no newcomer's
 * wait applies. SkipAllOfFight answers the same for a whole double tower, and NextSpeed picks the
 * pace after a tap.
 */
#include "features/replay_hud/skip_rules.h"

#include "core/numbers.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/text.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "shell/game_state.h"
#include "tables/rows/base.h"
#include "tables/rows/cross_arena.h"
#include "tables/rows/twin_towers.h"
#include "tables/rows/world_boss.h"
#include "tables/static_data_center.h"

// When a replayed fight can be skipped or sped up.
namespace game::replay_hud {
namespace {

// The division drops the rest: 1999 milliseconds give 1 second, 999 give none.
float WholeSecondsOf(int64_t milliseconds) { return static_cast<float>(milliseconds / 1000); }

// Some modes want the player to see something of the fight, or of the first one of several, before he skips.
float WaitOfMode() {
  constexpr int32_t kArenaWaitRow = 9;
  // The world boss comes before the check for reports, so his wait holds for those as well.
  if (PvpDataCenter::pvpType() == EmPVPType::WorldBoss) {
    const auto row = worldBossConsTemplateVODataCenter::GetTemplateVO(1, true);
    return row ? WholeSecondsOf(row->skipTime) : 0;
  }
  if (CurrentFight().IsReport()) return 0;
  if (PvpDataCenter::pvpType() == EmPVPType::CrossArena &&
      CrossArenaDataCenter::State().curGroundIndex == 0) {
    const auto row = CrossArenaConsTemplateVODataCenter::GetTemplateVO(kArenaWaitRow, true);
    // The row's value is a text; one that is not a number means no wait.
    return row ? WholeSecondsOf(ParseNumber<int64_t>(row->value).value_or(0)) : 0;
  }
  if (PvpDataCenter::IsDoubleTower() && DoubleClimbTowerDataCenter::State().CurrentFightIndex == 0) {
    const auto row = DoubleClimbTowerDataCenter::GetConstantTemplate();
    return row ? WholeSecondsOf(row->jumpTime) : 0;
  }
  return 0;
}

}  // namespace

float NewcomersWait(std::string_view setting, int32_t level) {
  const std::vector<int32_t> numbers = MUtils::SplitToIntList(setting, ",");
  // With "20,5" a role of level 20 waits 5 seconds and one of level 21 not at all. Fewer than two
  // numbers, or seconds below 1, give 0.
  return numbers.size() >= 2 && level <= numbers[0] && numbers[1] >= 1 ? static_cast<float>(numbers[1]) : 0;
}

bool IsBelowSkippedFloors() {
  return CurrentFight().type == BattleType::CLIMBTOWER_BATTLE &&
         ClimbTowerDataCenter::State().CurrentTowerLayerID <
             StaticDataCenter::GetConstVO()->endlessToweJumpUse;
}

bool NeedsSkipFunction() {
  const BattleType type = CurrentFight().type;
  // These two types are not locked by the PvpSkipBattle function; the tower has its floors
  // instead.
  return type != BattleType::CLIMBTOWER_BATTLE && type != BattleType::CROSSALLIANCE;
}

SkipRule SkipOfFight() {
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  const BattleType type = CurrentFight().type;
  // Two floor limits apply: below endlessToweJumpShow the button is hidden, below
  // endlessToweJumpUse it is shown but locked.
  const bool is_low_floor = type == BattleType::CLIMBTOWER_BATTLE &&
                            ClimbTowerDataCenter::State().CurrentTowerLayerID < constants.endlessToweJumpShow;
  if (is_low_floor || type == BattleType::LOSTBATTLEHYMN ||
      !RoleDataCenter::IsFunctionOpened(EmFunctionID::BattleSkip)) {
    return {.isShown = false};
  }
  const float newcomer = NewcomersWait(constants.pVPBattleSkip, RoleDataCenter::GetLevel());
  // A newcomer's wait replaces the mode's wait even if it is the shorter one; the two are not
  // added.
  return {.isLocked = IsBelowSkippedFloors() ||
                      (NeedsSkipFunction() && !RoleDataCenter::IsFunctionOpened(EmFunctionID::PvpSkipBattle)),
          .wait = newcomer > 0 ? newcomer : WaitOfMode()};
}

SkipRule SkipAllOfFight() {
  if (!PvpDataCenter::IsDoubleTower() || CurrentFight().IsReport()) return {.isShown = false};
  const auto row = DoubleClimbTowerDataCenter::GetConstantTemplate();
  const bool is_first = DoubleClimbTowerDataCenter::State().CurrentFightIndex == 0;
  // Only the first fight makes the player wait; without a constants row there is no wait either.
  return {.wait = is_first && row ? WholeSecondsOf(row->allJumpTime) : 0};
}

float NextSpeed(float now, const Speeds& speeds) {
  // With a normal speed of 1 the taps give 2, 3, 1, or just 2, 1 without the triple speed. Any
  // other speed above normal falls back to normal.
  if (now <= speeds.normal) return 2;
  return now == 2 && speeds.hasTriple ? 3 : speeds.normal;
}

}  // namespace game::replay_hud
