/*
 * Keeps the place that the campaign map shows, as a wave with its level, chapter and difficulty,
 * and finds how far the role has come on each page. A request comes in through OpenAt, TurnToMap
 * or ChangeDifficulty, is fitted to what the role has reached, and ends in GoToWave, which sets
 * the whole position at once. The arrow is kept apart from it. While
 * BattleFieldDataCenter::IsSelectNormal() is false, NightmareCopy decides which levels are open
 * and where the map opens.
 */
#include "data/campaign/map_position.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/campaign/stage_rules.h"
#include "data/role/role_data_center.h"
#include "engine/base/log.h"
#include "enums/functions.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kStagesOnAMap = 10;

PerLogin<MapPosition> map_position;

Ptr<const BattleNormalSetVO> WaveOrNull(int32_t id) {
  return BattleNormalSetVODataCenter::GetTemplateVO(id, false);
}

// A box wave is on no map: the last ordinary wave of its level stands for it.
int32_t StageForBox(const BattleNormalSetVO& box) {
  int32_t stage = WaveOfLevel(box.levelID, 1);
  for (const int32_t id : StaticDataCenter::GetBattleNormalsInLevel(box.levelID)) {
    // `id` must lie below maxWave, and the last match in the list wins. With maxWave 58 and
    // ordinary waves 55 to 60, a box of that level gives 57.
    if (id < RoleDataCenter::War().maxWave && NumberInLevel(id) <= BattleFieldDataCenter::NORMAL_WAVE_MAX &&
        EnumCollection::IsNormalFight(WaveOrNull(id)))
      stage = id;
  }
  return stage;
}

// Only a role without an idle wave is given one: a stale link must not move the idle team.
int32_t StageForUnknownWave() {
  HangUpDataCenter& idle = HangUpDataCenter::State();
  const int32_t highest = RoleDataCenter::War().maxOnHookWaveId;
  if (!WaveOrNull(highest)) return RoleDataCenter::War().maxWave;
  // Until isInit is set, a waveId of 0 is not taken to mean that the role has no idle wave.
  if (idle.isInit && idle.waveId == 0) idle.ChangeIdleWave(highest);
  return highest;
}

}  // namespace

EmFbDifficulty DifficultyOfWave(int32_t waveID) {
  const auto row = WaveOrNull(waveID);
  if (EnumCollection::IsElite(row)) return EmFbDifficulty::Elite;
  return EnumCollection::IsNightmare(row) ? EmFbDifficulty::Nightmare : EmFbDifficulty::Normal;
}

int32_t ReachedWaveOf(EmFbDifficulty difficulty) {
  const RoleWarBean& war = RoleDataCenter::War();
  if (difficulty == EmFbDifficulty::Elite) return war.maxWaveEssence;
  return difficulty == EmFbDifficulty::Nightmare ? war.maxHardWave : war.maxWave;
}

// For elite and nightmare waves the maximum is kept, so the order of the table does not matter.
// The result is 0 if no row fits, which OpenAt takes as a page that has not opened.
int32_t FurthestWaveOf(EmFbDifficulty difficulty) {
  const int32_t reached = ReachedWaveOf(difficulty);
  if (difficulty == EmFbDifficulty::Normal) return reached;
  int32_t furthest = 0;
  for (const BattleNormalSetVO& row : BattleNormalSetVODataCenter::All()) {
    if (row.waveID <= reached && DifficultyOfWave(row.waveID) == difficulty && StageConditions::Of(row).level)
      furthest = std::max(furthest, row.waveID);
  }
  return furthest;
}

EmFunctionID FunctionOf(EmFbDifficulty difficulty) {
  if (difficulty == EmFbDifficulty::Elite) return EmFunctionID::JingYingFuBen;
  return difficulty == EmFbDifficulty::Nightmare ? EmFunctionID::EMengFuBen : EmFunctionID{};
}

int32_t GetMaxNormalChapterID() {
  const int32_t furthest = RoleDataCenter::War().maxWave, chapter = ChapterOfWave(furthest);
  const int32_t next = MUtils::GetNextBattleFieldId(furthest);
  // The bracket adds 1 or 0. With the furthest wave in chapter 3 and the next in chapter 4, the
  // result is 4 once the furthest has a star, and 3 before.
  return chapter +
         (next > 0 && ChapterOfWave(next) != chapter && BattleFieldDataCenter::StarsOf(furthest) > 0);
}

bool IsLevelOpen(int32_t levelID) {
  if (!BattleFieldDataCenter::IsSelectNormal()) return NightmareCopy::JudgeLevelCanClick(levelID);
  return levelID <= LevelOfWave(RoleDataCenter::War().maxWave);
}

MapPosition& MapPosition::Current() { return *map_position; }

std::vector<int32_t> MapPosition::WavesOnMap() const {
  if (!isNormal()) {
    const auto waves = curDifficulty == EmFbDifficulty::Elite
                           ? StaticDataCenter::GetBattleSpecialsInChapter(curChapterID)
                           : StaticDataCenter::GetBattleNightmaresInChapter(curChapterID);
    return {waves.begin(), waves.end()};
  }
  std::vector<int32_t> waves;
  // Ids are walked one by one, up to ten or to the first without a row: from 101 to 110, or to 104
  // if 105 has no row.
  for (int32_t id = WaveOfLevel(curLevelID, 1); std::ssize(waves) < kStagesOnAMap && WaveOrNull(id); ++id)
    waves.push_back(id);
  return waves;
}

int32_t MapPosition::MaxChapterID() const {
  if (!isNormal()) return ChapterOfWave(FurthestWaveOf(curDifficulty));
  return BattleFieldDataCenter::IsSelectNormal() ? GetMaxNormalChapterID()
                                                 : ChapterOfWave(NightmareCopy::GetFurthestShownWave());
}

void MapPosition::OpenAt(std::optional<int32_t> waveID, std::optional<int32_t> arrowWaveID) {
  if (!BattleFieldDataCenter::IsSelectNormal()) return GoToWave(NightmareCopy::GetWaveToSelect());
  if (!waveID) waveID = arrowWaveID = RoleDataCenter::War().maxWave;
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(*waveID, *waveID != 0);
  if (!row) waveID = arrowWaveID = StageForUnknownWave();
  if (row && (EnumCollection::IsBox(row) || NumberInLevel(*waveID) >= BattleFieldDataCenter::AWARD_WAVE_ID))
    waveID = arrowWaveID = StageForBox(*row);

  const EmFbDifficulty difficulty = DifficultyOfWave(*waveID);
  int32_t furthest = FurthestWaveOf(difficulty);
  if (furthest <= 0 || !RoleDataCenter::IsFunctionOpened(FunctionOf(difficulty)))
    waveID = furthest = RoleDataCenter::War().maxWave;  // that page has not opened yet
  GoToWave(std::min(*waveID, furthest));
  // It leads on, but not before the next stage has been seen to open.
  const int32_t next = RoleDataCenter::State().isNewNormalWaveOpened ? *waveID : furthest;
  // With furthest 57 and wave 55 asked without an arrow, the arrow stands at 55 while a new wave
  // waits to be shown, otherwise at 57. A given arrow is capped at 57 too.
  curShowArrowWaveID = std::min(arrowWaveID.value_or(next), furthest);
}

bool MapPosition::TakeNewWave() const {
  RoleState& role = RoleDataCenter::State();
  // Reading the flag clears it, so OpenAt, which only looks at the normal one, has to run first if
  // its arrow is to wait. Elite and nightmare waves share a flag.
  return std::exchange(isNormal() ? role.isNewNormalWaveOpened : role.isNewSpecialWaveOpened, false);
}

void MapPosition::GoToWave(int32_t waveID) {
  curDifficulty = DifficultyOfWave(waveID);
  curWaveID = waveID;
  curLevelID = LevelOfWave(waveID);
  curChapterID = ChapterOfWave(waveID);
}

void MapPosition::GoToMap(int32_t key) {
  (isNormal() ? curLevelID : curChapterID) = key;
  // WavesOnMap reads the key from the position, so it had to be stored first.
  const std::vector<int32_t> waves = WavesOnMap();
  if (waves.empty()) return LogError("the map ", key, " has no waves");
  const int32_t furthest = BattleFieldDataCenter::IsSelectNormal() ? FurthestWaveOf(curDifficulty)
                                                                   : NightmareCopy::GetFurthestShownWave();
  // The first wave is the fallback. On a map of waves 31 to 40, a furthest wave of 34 selects 34,
  // and one of 28 selects 31.
  GoToWave(waves.front());
  for (const int32_t wave : waves) {
    if (wave <= furthest) GoToWave(wave);
  }
}

void MapPosition::TurnToMap(int32_t key) {
  GoToMap(key);
  PointAt(FurthestWaveOf(curDifficulty));
  // With a trial fought in level 12, turning to 12 or beyond forgets it, and GetWaveToSelect
  // returns to the furthest wave to fight; turning to 11 keeps it.
  if (!BattleFieldDataCenter::IsSelectNormal() && key >= LevelOfWave(triedWaveID)) LeaveTrials();
}

int32_t MapPosition::Neighbour(int32_t step) const {
  if (!isNormal()) {
    const int32_t chapter = curChapterID + step;
    return chapter >= 1 && chapter <= MaxChapterID() ? chapter : 0;
  }
  for (const BattleLevelInfoVO& level : BattleLevelInfoVODataCenter::All()) {
    // Only the sign of `step` counts here, and going back reads the link from its other end. If
    // level 7 has nextLevel 8, a positive step from 7 finds 8, and a negative one from 8 finds 7.
    const auto [from, to] =
        step > 0 ? std::pair(level.levelID, level.nextLevel) : std::pair(level.nextLevel, level.levelID);
    if (from == curLevelID) return to > 0 && IsLevelOpen(to) ? to : 0;
  }
  return 0;
}

bool MapPosition::ChangeDifficulty(EmFbDifficulty difficulty) {
  const int32_t furthest = FurthestWaveOf(difficulty), reached = ChapterOfWave(furthest);
  if (reached <= 0) return false;
  // On the newest chapter the player is told what opens its elite waves, not led back to an older one.
  const bool is_newest = curChapterID == MaxChapterID();
  // `is_newest` had to be found before curDifficulty changes, as MaxChapterID depends on it. With
  // elite waves reached up to chapter 4, a player in chapter 6 is refused if 6 is the newest, and
  // otherwise taken to 4.
  if (difficulty == EmFbDifficulty::Elite && is_newest && curChapterID > reached) return false;
  curDifficulty = difficulty;
  curShowArrowWaveID = furthest;
  const int32_t chapter = std::min(curChapterID, reached);
  if (!isNormal()) {
    GoToMap(chapter);
    return true;
  }
  // The last open level in the list wins; if none is open, curLevelID stays as it was.
  for (const int32_t level : BattleFieldDataCenter::GetLevelByChapterID(chapter)) {
    if (IsLevelOpen(level)) curLevelID = level;
  }
  GoToMap(curLevelID);
  return true;
}

}  // namespace game
