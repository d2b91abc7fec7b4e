/*
 * Reads the monster column of a wave into big waves and answers small questions about waves and
 * boxes. The text is cut from the outside in: "~" parts big waves, "|" parts groups, "," parts
 * numbers. Each group names a BattleGroupVO row, whose columns are cut the same way into
 * SpawnGroups. All of these add to one BigWave, which gathers the paths, the count and the
 * duration as they come.
 */
#include "tables/rules/waves.h"

#include <algorithm>

#include "core/split.h"
#include "engine/text.h"
#include "enums/battle.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

// A null wave is of no kind, so the callers that negate this must test for null themselves.
bool IsOneOf(Ptr<const BattleNormalSetVO> wave, std::initializer_list<BattleXtreme> kinds) {
  return wave && std::ranges::find(kinds, static_cast<BattleXtreme>(wave->isXtreme)) != kinds.end();
}

// What is no number reads as 0, so that the others keep their places.
std::vector<int32_t> Numbers(std::string_view text) {
  std::vector<int32_t> numbers;
  // Empty pieces count too: "5,,7" gives 5, 0, 7.
  for (const std::string_view piece : Split(text, ',', EmptyPieces::Kept)) {
    numbers.push_back(ParseNumber<int32_t>(piece).value_or(0));
  }
  return numbers;
}

void AddNew(std::vector<int32_t>& list, int32_t number) {
  if (std::ranges::find(list, number) == list.end()) list.push_back(number);
}

// One column of monsters on one path, or on any of the paths. False where the column holds none.
bool AddMonsters(BigWave& wave, std::string_view monsters, const SpawnGroup& common) {
  // An entry is delay, monster, count, interval, path percent, birth time; the first two are
  // required. Entries before a faulty one are already in the wave and stay there.
  const auto entries = Split(monsters, '|', EmptyPieces::Dropped);
  for (const std::string_view entry : entries) {
    const auto numbers = Numbers(entry);
    if (numbers.size() < 2) return false;
    SpawnGroup group = common;
    // The delay counts from the begin of the whole group: 1000 and a delay of 200 give 1200.
    group.begin += numbers[0];
    group.monster = numbers[1];
    // Count and interval come only as a pair; with three numbers the group keeps one monster and
    // no interval.
    if (numbers.size() >= 4) {
      group.count = numbers[2];
      group.interval = numbers[3];
    }
    if (numbers.size() >= 5) group.path_percent = numbers[4];
    // A start outside of the path costs only the percentage, not the monsters.
    if (group.path_percent < 0 || group.path_percent > 9999) {
      LogInfo("Wrong Path Percent in ", entry, " of BattleGroupVO");
      group.path_percent = 0;
    }
    if (numbers.size() >= 6) group.birth_time = numbers[5];
    // Three monsters from 1000 on, 500 apart, end at 2000: the first one needs no interval.
    group.end = group.begin + group.interval * (group.count - 1);
    wave.duration = std::max(wave.duration, group.end);
    wave.count += group.count;
    wave.groups.push_back(std::move(group));
  }
  return !entries.empty();
}

// False where something is missing; what came before it stays.
bool AddGroup(BigWave& wave, std::vector<int32_t> numbers) {
  if (numbers.size() < 2) return false;
  // "1000,5,7,8" is begin 1000, group 5 and the paths 7 and 8.
  SpawnGroup common{.begin = numbers[0], .group = numbers[1], .paths = {numbers.begin() + 2, numbers.end()}};
  const auto row = BattleGroupVODataCenter::GetTemplateVO(common.group, true);
  if (!row) return false;
  // Here only the first column counts. `path` stays 0 and each SpawnGroup keeps the whole list of
  // paths to draw from.
  if (row->random == 1) {
    if (!AddMonsters(wave, row->monster1, common)) return false;
    for (const int32_t path : common.paths) AddNew(wave.paths, path);
    return true;
  }
  const auto columns = row->monsters();
  // Otherwise path and column go by position: the first path gets the first column, and so on. The
  // list is emptied so that the copies carry just their one `path`. More paths than columns is a
  // fault; without paths nothing is added and the group still passes.
  const std::vector<int32_t> paths = std::move(common.paths);
  common.paths.clear();
  for (size_t i = 0; i < paths.size(); ++i) {
    common.path = paths[i];
    if (i >= columns.size() || !AddMonsters(wave, columns[i], common)) return false;
    AddNew(wave.paths, paths[i]);
  }
  return true;
}

BigWave ReadBigWave(std::string_view text) {
  BigWave wave;
  const auto groups = Split(text, '|', EmptyPieces::Dropped);
  for (size_t i = 0; i < groups.size(); ++i) {
    const auto numbers = Numbers(groups[i]);
    // A number is a pause only if it stands alone in its big wave, as in "~3000~"; beside other
    // groups it is a faulty group.
    if (groups.size() == 1 && numbers.size() == 1) {
      wave.is_pause = true;
      wave.duration = numbers[0];
    } else if (!AddGroup(wave, numbers) && groups.size() > 1) {
      LogInfo("GenerateSubWaveMonster Error: content=", text, " in pos=", i);
    }
  }
  return wave;
}

}  // namespace

using enum BattleXtreme;
bool EnumCollection::IsNormal(Ptr<const BattleNormalSetVO> wave) {
  // Everything else is normal, boss and box waves included. The null test comes first, since
  // IsOneOf is false for null and its negation would be true.
  return wave && !IsOneOf(wave, {ELITE, NIGHTMARE});
}
bool EnumCollection::IsNormalFight(Ptr<const BattleNormalSetVO> wave) {
  return wave && !IsOneOf(wave, {ELITE, NIGHTMARE, BOX});
}
bool EnumCollection::IsElite(Ptr<const BattleNormalSetVO> wave) { return IsOneOf(wave, {ELITE}); }
bool EnumCollection::IsNightmare(Ptr<const BattleNormalSetVO> wave) { return IsOneOf(wave, {NIGHTMARE}); }
bool EnumCollection::IsNormalBoss(Ptr<const BattleNormalSetVO> wave) { return IsOneOf(wave, {NORMAL_BOSS}); }
bool EnumCollection::IsBox(Ptr<const BattleNormalSetVO> wave) { return IsOneOf(wave, {BOX}); }

std::vector<BigWave> ReadSpawns(std::string_view monster) {
  std::vector<BigWave> waves;
  for (const std::string_view text : Split(monster, '~', EmptyPieces::Dropped))
    waves.push_back(ReadBigWave(text));
  while (!waves.empty() && waves.back().is_pause) waves.pop_back();
  // Pauses at the end are gone by now, as nothing follows them: "1000,5,7~3000" gives one big
  // wave.
  return waves;
}

// The first interval holds before `time2`, the second from `time2` itself on.
int32_t BoxInterval(const BattleBoxVO& boxes, int32_t battle_time) {
  return battle_time < boxes.time2 ? boxes.interval1 : boxes.interval2;
}

// With weights 5000 and 3000 a draw of 4999 gives 1, 5000 gives 2 and 8000 gives 3. The third kind
// takes whatever the first two leave.
int32_t BoxKind(const BattleBoxVO& boxes, int32_t drawn) {
  if (drawn < boxes.weight1) return 1;
  return drawn < boxes.weight1 + boxes.weight2 ? 2 : 3;
}

int32_t MUtils::GetNextBattleFieldId(int32_t waveID) {
  // A missing row is an ordinary answer here, so it is not logged.
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  return wave ? wave->nextWaveID : -1;
}

}  // namespace game
