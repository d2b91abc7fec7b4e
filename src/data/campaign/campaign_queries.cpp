/*
 * Answers questions about the campaign from the held CampaignState, the role's war progress and
 * the static tables: stars, plays left, chapter rows and whether something new is open. Stars come
 * from two sources, the per-level sums in normalBattleInfoList or the wave records of a held
 * level. The checks for a new level or chapter compare the furthest wave with the one before it.
 * Some of these queries go through GetOrAddWave and so can add a wave record.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Level ids carry the chapter in front: level 203 / 100 gives chapter 2.
constexpr int32_t kLevelsPerChapter = 100;
constexpr int32_t kEliteChapterRow = 1, kOtherChapterRow = 2;

template <class Test>
int32_t StarsOfLevels(Test counts) {
  int32_t stars = 0;
  for (const auto& level : BattleFieldDataCenter::State().normalBattleInfoList) {
    if (counts(level->levelId)) stars += level->levelStar;
  }
  return stars;
}

// Tells normal waves by their number within the level, without the table. A level that isn't held
// gives an empty list, so its stars count as 0.
std::vector<Shared<WaveInfo>> NormalWavesOf(int32_t levelID) {
  const auto level = BattleFieldDataCenter::FindLevel(levelID);
  if (!level) return {};
  return Where(*level->WaveInfoList, [](const auto& wave) {
    return NumberInLevel(wave->waveId) < BattleFieldDataCenter::ELITE_WAVE_ID;
  });
}

int32_t FurthestWave() { return RoleDataCenter::War().maxWave; }

// Whether the furthest wave is uncleared and the first of its level or chapter.
bool OpensNew(int32_t (*group_of)(int32_t wave)) {
  if (!BattleFieldDataCenter::HasNewNormalWave()) return false;
  // If the wave before lies in a lower group, the furthest wave is the first of its own. Without a
  // held wave before it the answer is false, as for the very first wave.
  const auto before = BattleFieldDataCenter::GetPreNormalWave(FurthestWave());
  return before && group_of(before->waveId) < group_of(FurthestWave());
}

}  // namespace

// The rows only name the next wave, so the one before is found by going through the held levels
// for a wave that leads to waveId. A predecessor in a level that isn't held isn't found.
Shared<WaveInfo> BattleFieldDataCenter::GetPreNormalWave(int32_t waveId) {
  for (const auto& level : State().battleFieldLevelInfoList) {
    for (const auto& wave : *level->WaveInfoList) {
      const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave->waveId, false);
      if (row && row->nextWaveID == waveId) return wave;
    }
  }
  return nullptr;
}

int32_t BattleFieldDataCenter::GetWaveRemainTimes(Ptr<const BattleNormalSetVO> waveTmpl,
                                                  int32_t defaultValue) {
  if (!waveTmpl) return 0;
  const RoleWarBean& war = RoleDataCenter::War();
  // Elite and nightmare plays are counted for the role, not for the wave, so waves of one kind
  // share them: 1 bought + 3 from the settings - 2 used leaves 2.
  if (EnumCollection::IsElite(waveTmpl))
    return war.eleteWaveBuyTimes + StaticDataCenter::GetConstVO()->eliteBattle - war.eliteWaveUseTimes;
  if (EnumCollection::IsNightmare(waveTmpl))
    return war.hardWaveBuyTimes + StaticDataCenter::GetConstVO()->hardBattle - war.hardWaveUseTimes;
  // Beyond the furthest wave there is no record to count from. A defaultValue of 0 or more is the
  // answer then; a negative one asks for the full rePlayTimes.
  if (war.maxWave < waveTmpl->waveID) return defaultValue >= 0 ? defaultValue : waveTmpl->rePlayTimes;
  // With rePlayTimes 5 and num 2, 3 plays are left. If the level isn't held the answer is 0, the
  // same as when they are used up.
  const auto wave = GetOrAddWave(waveTmpl->levelID, waveTmpl->waveID);
  return wave ? waveTmpl->rePlayTimes - wave->num : 0;
}

// If both flags are set, iselite wins. Without either, the kill is looked for in the wave's level
// and is null while that isn't held.
Shared<WarFirstKillInfo> BattleFieldDataCenter::GetFirstKillInfoByWaveID(int32_t waveid, bool iselite,
                                                                         bool isnightmare) {
  const auto of_wave = [&](const auto& kill) { return kill->waveId == waveid; };
  if (iselite) return FirstWhere(State().eliteFirstKillList, of_wave);
  if (isnightmare) return FirstWhere(State().nightmareFirstKillList, of_wave);
  const auto level = FindLevel(LevelOfWave(waveid));
  return level ? FirstWhere(*level->warFirstKillInfoList, of_wave) : nullptr;
}

int32_t BattleFieldDataCenter::GetNormalLevelStar(int32_t levelID) {
  return StarsOfLevels([&](int32_t level) { return level == levelID; });
}

int32_t BattleFieldDataCenter::GetNormalStarTotalNumber() {
  return StarsOfLevels([](int32_t) { return true; });
}

int32_t BattleFieldDataCenter::GetNormalStarTotalNumberByChapterID(int32_t chapterID) {
  return StarsOfLevels([&](int32_t level) { return level / kLevelsPerChapter == chapterID; });
}

// Counted from the wave records, which UpdateWaveInfo changes after a battle, while
// GetNormalLevelStar reads the sum that came with the level list.
int32_t BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(int32_t levelID) {
  int32_t stars = 0;
  for (const auto& wave : NormalWavesOf(levelID)) stars += wave->star;
  return stars;
}

int32_t BattleFieldDataCenter::GetNormalLevelTotalStar(int32_t levelID) {
  int32_t waves = 0;
  // Counts rows from wave 1 up and stops at the first gap or at NORMAL_WAVE_MAX, so a wave that
  // follows a gap adds no stars.
  while (waves < NORMAL_WAVE_MAX && BattleNormalSetVODataCenter::CheckHasID(WaveOfLevel(levelID, waves + 1)))
    ++waves;
  return kMaxStars * waves;
}

bool BattleFieldDataCenter::HasStarReward(int32_t levelID) {
  const int32_t stars = GetNormalStarTotalNumberByLevelID(levelID);
  return std::ranges::any_of(AllBy<&BattleStarRewardTemplateVO::levelID>(levelID), [&](const auto* row) {
    // Taken rewards are remembered by the row's ID, not the level's, so one level can have several
    // that are claimed separately.
    return stars >= row->chapterGiftSet1 && !Contains(State().starRewardGotIds, row->ID);
  });
}

std::vector<int32_t> BattleFieldDataCenter::GetLevelByChapterID(int32_t chapterID) {
  std::vector<int32_t> levels;
  for (const BattleLevelInfoVO& row : BattleLevelInfoVODataCenter::All()) {
    if (row.levelID / kLevelsPerChapter == chapterID) levels.push_back(row.levelID);
  }
  return levels;
}

Ptr<const BattleChapterTemplateVO> BattleFieldDataCenter::GetBattleChapterTemplateVO(int32_t chapterID,
                                                                                     bool isElite) {
  // The int32_t constants select the overload below; passing isElite itself would call this one
  // again without end.
  return GetBattleChapterTemplateVO(chapterID, isElite ? kEliteChapterRow : kOtherChapterRow);
}

Ptr<const BattleChapterTemplateVO> BattleFieldDataCenter::GetBattleChapterTemplateVO(int32_t chapterID,
                                                                                     int32_t type) {
  return FirstBy<&BattleChapterTemplateVO::levelID, &BattleChapterTemplateVO::levelType>(chapterID, type);
}

// No stars on the furthest wave means that it isn't cleared yet. If its level isn't held, nothing
// counts as new.
bool BattleFieldDataCenter::HasNewNormalWave() {
  const auto wave = GetOrAddWave(LevelOfWave(FurthestWave()), FurthestWave());
  return wave && wave->star == 0;
}

bool BattleFieldDataCenter::HasNewNormalLevel() { return OpensNew(LevelOfWave); }
bool BattleFieldDataCenter::HasNewNormalChapter() { return OpensNew(ChapterOfWave); }

// Only the furthest wave can be new: another wave gives false even if it has no stars.
bool BattleFieldDataCenter::IsNewNormalWave(int32_t waveId) {
  return HasNewNormalWave() && waveId == FurthestWave();
}

}  // namespace game
