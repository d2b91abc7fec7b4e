#pragma once

#include <cstdint>
#include <string>

#include "engine/base/port.h"

namespace game {

// What decides the map of a PvP fight.
struct PvpFight {
  bool lostBattleHymn = false;
  bool clubBoss = false;
  bool airfight = false;
  bool worldBoss = false;
  int32_t doubleTowerTeam = 0;  // the team type of a double-tower fight that is no replay
};
std::string PvpMapOf(const PvpFight& fight);

// What the ways into scenes need of the game modes' stores.
class ModePort : public Port<ModePort> {
 public:
  virtual void RequestLevelInfo(int32_t /*levelID*/) {}  // unless the campaign has it
  virtual void RequestTowerData() {}                     // and the arena's line-up
  virtual void RequestArenaList() {}
  virtual void RequestClubBattleStatus() {}
  virtual std::string EnterWarHighestWave(int32_t /*levelID*/) { return {}; }  // its map; empty: the wave's
  virtual PvpFight CurrentPvpFight() { return {}; }
  virtual bool IsDoubleTower() { return false; }
};

}  // namespace game
