#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct BattleBoxVO;
struct BattleNormalSetVO;

// A wave's id is its level's id and two digits more, a level's id its chapter and two digits more.
constexpr int32_t LevelOfWave(int32_t wave) { return wave / 100; }
constexpr int32_t ChapterOfWave(int32_t wave) { return wave / 10000; }
constexpr int32_t NumberInLevel(int32_t wave) { return wave % 100; }
constexpr int32_t WaveOfLevel(int32_t level, int32_t number) { return level * 100 + number; }
inline constexpr int32_t kTutorialWave = 100001;  // which no level has

// The kind of a wave; no row is of no kind.
struct EnumCollection {
  static bool IsNormal(Ptr<const BattleNormalSetVO> wave);       // neither elite nor nightmare
  static bool IsNormalFight(Ptr<const BattleNormalSetVO> wave);  // nor the fight for a box
  static bool IsElite(Ptr<const BattleNormalSetVO> wave);
  static bool IsNightmare(Ptr<const BattleNormalSetVO> wave);
  static bool IsNormalBoss(Ptr<const BattleNormalSetVO> wave);
  static bool IsBox(Ptr<const BattleNormalSetVO> wave);
};

namespace MUtils {
int32_t GetNextBattleFieldId(int32_t waveID);  // -1 for a wave without a row
}

// Monsters of one kind that come one after the other. Times are milliseconds of the big wave.
struct SpawnGroup {
  int32_t monster = 0, count = 1, interval = 0;
  int32_t begin = 0, end = 0;  // of the first and of the last monster
  int32_t path_percent = 0;    // where on the path they start, in ten-thousandths
  int32_t birth_time = 0;
  int32_t group = 0;  // the BattleGroupVO
  int32_t path = 0;   // 0: each monster takes one of `paths` at random
  std::vector<int32_t> paths;
};

// What comes together, or a pause between two of these.
struct BigWave {
  bool is_pause = false;
  int32_t duration = 0;  // until the last monster comes, or of the pause
  int32_t count = 0;     // of monsters
  std::vector<int32_t> paths;
  std::vector<SpawnGroup> groups;
};

// The column `monster` of a wave: 1000,5,7|2500,6,7,8~3000~0,9,7. Faults are logged and leave out the rest of
// their group.
std::vector<BigWave> ReadSpawns(std::string_view monster);

// Boxes of a battle: how long until the next one, and which of three kinds a draw below 10000 gives.
int32_t BoxInterval(const BattleBoxVO& boxes, int32_t battle_time);
int32_t BoxKind(const BattleBoxVO& boxes, int32_t drawn);

}  // namespace game
