#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "data/pvp/fight.h"
#include "data/role/hall_membership.h"
#include "protocol/ornament.h"
#include "protocol/pvp.h"

namespace game {

struct GC_Show_RoleHero_Msg;

// One side of a recorded fight.
struct PvpPlayerInfo {
  std::string name;
  int32_t level = 0, image = 0, imageFrame = 0;
  Shared<RolePet> godBeast;
  Shared<List<Shared<HeroBean>>> heroBeanList = MakeShared<List<Shared<HeroBean>>>();  // the answer's own
  HallMembership hall;
  bool showFight = false;  // whether the side's power may be shown in a fight of alliances
  bool hidesPower = false, hidesLevel = false;  // by the mode
};

struct PvpState {
  int32_t result = 0;  // 1: won
  int64_t battleID = 0;
  PvpPlayerInfo leftInfo, rightInfo;  // the player is on the left
  Shared<List<Shared<PVPBattleInfo>>> pvpBattleList = MakeShared<List<Shared<PVPBattleInfo>>>();
  std::vector<Shared<StatueSimpleInfoNData>> myStatueInfo, otherStatueInfo;  // in the order of their skills

  Shared<GC_Grab_Result_Msg> pvpBattleResult;  // kept until a result panel has shown it

  bool pvpSkipPlay = false;  // the player skips the replays of the towers and the ornament grab
};

// The one fight, computed by the server, that is about to be replayed or is being replayed.
class PvpDataCenter {
 public:
  static PvpState& State();
  static void KeepResult(const Shared<GC_Grab_Result_Msg>& result) { State().pvpBattleResult = result; }
  static Shared<GC_Grab_Result_Msg> TakeResult() { return std::exchange(State().pvpBattleResult, nullptr); }
  static void SkipReplays(bool skips) { State().pvpSkipPlay = skips; }
  static EmPVPType pvpType() { return CurrentFight().pvpType; }
  static bool IsAirfight();
  static bool IsDoubleTower();

  // Stores the fight and starts its scene; while another one loads, once that has been left.
  static void SetPvpBattleInfo(const GC_PVP_Battle_Msg& msg);
  // Once the fight runs: monsters have no level, and the sum of their power would say nothing.
  static void HideStrength();
  static void ShowRoleHero(const Shared<GC_Show_RoleHero_Msg>& msg);
  static bool IsDressSkin(int32_t skinId, const std::vector<Shared<HeroBean>>& heroBeanList);
};

// Lets a mode collect the fights of its kind and start their replay itself. Declare one beside its store; a
// fight for which `take` returns false is replayed at once, like those of all other kinds.
class FightRoute {
 public:
  using Take = bool (*)(const Shared<GC_PVP_Battle_Msg>& msg);
  FightRoute(EmPVPType kind, Take take);
};

}  // namespace game
