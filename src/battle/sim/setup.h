#pragma once

#include <cstdint>
#include <vector>

#include "battle/sim/level.h"
#include "engine/base/shared.h"
#include "protocol/common.h"

namespace game {
enum class BattleType : int32_t;
}

namespace game::battle {

// A hero whom the player may send.
struct HeroEntry {
  int64_t roleKey = 0;        // the owner; 0 for the guide's and assistant heroes, who start levelled up
  int64_t xyKey = 0;          // what a placement records
  bool isBorrowed = false;    // lent by another player for one fight
  bool scripted = false;      // only placed by AutoSendHero, and not in the player's list
  int32_t attack = 0;         // in tower defence, with all additions
  int32_t artifactModel = 0;  // what he holds; only seen
  Shared<HeroAttributeBean> heroBean;
};

// Which hero stands on which post.
struct Placement {
  int64_t key = 0;      // the hero's xyKey
  int32_t coordId = 0;  // the post
  bool operator==(const Placement&) const = default;
};

// Where the player has had the melee hero of a post stand guard.
struct SavedGuard {
  int32_t post = 0;
  Vec3 position;
};

// Everything that a battle takes from outside, apart from the tables and the commands.
struct BattleSetup {
  uint64_t seed = 1;
  int32_t waveId = 0;
  BattleType battleType{};
  Level level;

  int64_t roleKey = 0;
  int16_t reportCode = 1;  // counts the battles of this run
  bool isRestart = false;  // skips the opening animation
  std::vector<HeroEntry> heroes;
  std::vector<Placement> placement;  // as remembered from the last fight
  std::vector<SavedGuard> guards;
  std::vector<int32_t> lockedPosts;

  // The ids of the boxes in force in an elite or nightmare battle.
  std::vector<int32_t> debuffBoxes, buffBoxes;
  int64_t elitePower = 0;      // the player's, by which an elite battle's monsters get their hit points
  int32_t fightRatio = 10000;  // scales the enemies of club and war-highest battles
  int32_t attackRatio = 100, armorRatio = 100,
          magicResistanceRatio = 100;  // the same for one value of theirs
  int32_t nightmareHpRatio = 100;
};

}  // namespace game::battle
