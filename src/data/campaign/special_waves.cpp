/*
 * Keeps the elite and the nightmare waves of the campaign state, each with its own lists of waves,
 * chapter gifts and first kills, and decides when their red dots are lit. The Set methods replace
 * the lists whole, the Update methods merge single records into them by wave or chapter id.
 * Changes to whole lists of waves or gifts end in SpecialWavesChanged, which tells the screens and
 * has the dot checked again. The updates of one wave or one first kill stay silent, so whoever
 * calls them has to publish.
 */
#include <algorithm>

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_STATION_GETREWARD.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

// The chapters' elite waves, which many names call special, and their nightmare ones.
namespace game {
namespace {

using SpecialWaves = std::vector<Shared<WaveInfo>>;

// Null when the list has no record of the wave, which callers have to check.
Shared<WaveInfo> SpecialWave(const SpecialWaves& waves, int32_t waveID) {
  return FirstWhere(waves, [&](const auto& wave) { return wave->waveId == waveID; });
}

Shared<EliteWaveGiftInfo> GiftsOfChapter(const std::vector<Shared<EliteWaveGiftInfo>>& gifts,
                                         int32_t chapterID) {
  return FirstWhere(gifts, [&](const auto& gift) { return gift->chapterId == chapterID; });
}

// Waves of other chapters are passed over: stars of 3, 2 and 0 in the chapter give 5, whatever the
// list holds besides. No records give 0.
int32_t StarsInChapter(const SpecialWaves& waves, int32_t chapterID) {
  int32_t stars = 0;
  for (const auto& wave : waves) {
    if (ChapterOfWave(wave->waveId) == chapterID) stars += wave->star;
  }
  return stars;
}

// A function that is still closed ends the check before a wave is looked at. A wave without a
// table row does not count. For nightmare waves both conditions rest on GetWaveRemainTimes; for
// elite ones FightsLeft compares the fights of the record with the row's limit.
bool CanFightAny(EmFunctionID function, const SpecialWaves& waves) {
  return RoleDataCenter::IsFunctionOpened(function) && std::ranges::any_of(waves, [](const auto& wave) {
           const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave->waveId, false);
           return row && FightsLeft(*row) > 0 && BattleFieldDataCenter::GetWaveRemainTimes(row) > 0;
         });
}

// Whose stars are earned, but which is not opened yet.
bool HasFullBox(EmFbDifficulty difficulty, const std::vector<Shared<EliteWaveGiftInfo>>& gifts) {
  // Since 0 stars before rules out no existing box, this finds whichever can be claimed now; taken
  // boxes are in another state and do not count. Only chapters with a gift record are tried.
  return std::ranges::any_of(gifts, [&](const auto& chapter) {
    return StarBoxes::Of(difficulty, chapter->chapterId).FirstReachedSince(0) > 0;
  });
}

// Both difficulties publish the same event; only the dot to check differs. Call it after the lists
// are changed, as the checks read them.
void SpecialWavesChanged(DotCheck dot) {
  Publish(EmDataType::BATTLE_FIELD_LEVEL_INFO);
  TouchDots(dot);
}

}  // namespace

// Either reason lights the dot. The boxes are not tied to the function being open, so an unclaimed
// one is enough even when no wave can be fought.
void CheckSpecialWaves() {
  const auto& campaign = BattleFieldDataCenter::State();
  SetDot(EmRedPointType::BattleWaveSpacialCanFight,
         CanFightAny(EmFunctionID::JingYingFuBen, campaign.eliteBattleFieldList) ||
             HasFullBox(EmFbDifficulty::Elite, campaign.eliteWaveGiftList));
}

// Works as CheckSpecialWaves does, on the nightmare lists and their own function and dot.
void CheckNightmareWaves() {
  const auto& campaign = BattleFieldDataCenter::State();
  SetDot(EmRedPointType::BattleWaveNightmareCanFight,
         CanFightAny(EmFunctionID::EMengFuBen, campaign.nightmareBattleFieldList) ||
             HasFullBox(EmFbDifficulty::Nightmare, campaign.nightmareWaveGiftList));
}

Shared<WaveInfo> BattleFieldDataCenter::GetSpecialBattleWaveInfoByID(int32_t waveid) {
  return SpecialWave(State().eliteBattleFieldList, waveid);
}

Shared<WaveInfo> BattleFieldDataCenter::GetNightmareBattleWaveInfoByID(int32_t waveid) {
  return SpecialWave(State().nightmareBattleFieldList, waveid);
}

// A wave without a record counts as one without stars, so 0 does not tell the two apart.
int32_t BattleFieldDataCenter::GetEliteLevelStar(int32_t waveID) {
  const auto wave = GetSpecialBattleWaveInfoByID(waveID);
  return wave ? wave->star : 0;
}

int32_t BattleFieldDataCenter::GetEliteStarTotalNumberByChapterID(int32_t chapterID) {
  return StarsInChapter(State().eliteBattleFieldList, chapterID);
}

int32_t BattleFieldDataCenter::GetNightmareStarTotalNumberByChapterID(int32_t chapterID) {
  return StarsInChapter(State().nightmareBattleFieldList, chapterID);
}

Shared<EliteWaveGiftInfo> BattleFieldDataCenter::GetEliteWaveGiftInfo(int32_t chapterID) {
  return GiftsOfChapter(State().eliteWaveGiftList, chapterID);
}

Shared<EliteWaveGiftInfo> BattleFieldDataCenter::GetNightmareWaveGiftInfo(int32_t chapterID) {
  return GiftsOfChapter(State().nightmareWaveGiftList, chapterID);
}

// Finds the highest marked wave that is not beyond the level's last normal wave, whatever the
// order of the table. With marked rows 5, 12 and 30 and a limit of 20 the result is 12; with none
// up to the limit it is 0.
int32_t BattleFieldDataCenter::GetEliteWaveOpenWave(int32_t levelID) {
  int32_t last = 0;
  for (const BattleNormalSetVO& row : BattleNormalSetVODataCenter::All()) {
    if (row.xtremeWave > 0 && row.waveID <= WaveOfLevel(levelID, NORMAL_WAVE_MAX))
      last = std::max(last, row.waveID);
  }
  return last;
}

bool BattleFieldDataCenter::IsThisHeroInNightmareStationByHeroKey(int64_t heroKey) {
  return std::ranges::any_of(State().nightmareBattleFieldList,
                             [&](const auto& wave) { return wave->stationedHeroKey == heroKey; });
}

// What the message leaves out is gone afterwards. The dot is checked last because it needs both
// the new waves and the new gifts.
void BattleFieldDataCenter::SetEliteBattleInfo(const Shared<GC_War_Xtreme_Info_Msg>& msg) {
  State().eliteBattleFieldList = ItemsOf(msg->WaveInfoList);
  State().eliteWaveGiftList = ItemsOf(msg->eliteWaveGiftList);
  State().eliteFirstKillList = ItemsOf(msg->warFirstKillInfoList);
  SpecialWavesChanged(CheckSpecialWaves);
}

// Merges first and announces once, so that a long list does not publish for each wave.
void BattleFieldDataCenter::UpdateEliteBattleInfo(const List<Shared<WaveInfo>>& specialInfo) {
  for (const auto& wave : specialInfo) UpdateSpecialBattleWaveInfoSingle(wave);
  SpecialWavesChanged(CheckSpecialWaves);
}

// Replaces the record with the same waveId. Silent: UpdateEliteBattleInfo announces after its
// loop, and GC_Update_WavePvp publishes by itself.
void BattleFieldDataCenter::UpdateSpecialBattleWaveInfoSingle(const Shared<WaveInfo>& specialInfo) {
  Upsert(State().eliteBattleFieldList, specialInfo, &WaveInfo::waveId);
}

// Gifts are matched by chapter, as one record holds all the boxes of its chapter. A newly taken
// box can put out the dot, hence the check.
void BattleFieldDataCenter::UpdateEliteWaveGiftInfo(const List<Shared<EliteWaveGiftInfo>>& msg) {
  for (const auto& gifts : msg) Upsert(State().eliteWaveGiftList, gifts, &EliteWaveGiftInfo::chapterId);
  SpecialWavesChanged(CheckSpecialWaves);
}

// Silent too, since GC_UpdateFirstKill_Info sends several kills through here and publishes after
// the last. The dots do not depend on first kills.
void BattleFieldDataCenter::UpdateEliteFirstKillInfo(const Shared<WarFirstKillInfo>& msg) {
  Upsert(State().eliteFirstKillList, msg, &WarFirstKillInfo::waveId);
}

// The nightmare counterpart of SetEliteBattleInfo, with the same rule: all three lists are
// replaced before the dot is checked.
void BattleFieldDataCenter::SetNightmareBattleInfo(const Shared<GC_War_HardWave_Info_Msg>& msg) {
  State().nightmareBattleFieldList = ItemsOf(msg->WaveInfoList);
  State().nightmareWaveGiftList = ItemsOf(msg->hardWaveGiftList);
  State().nightmareFirstKillList = ItemsOf(msg->warFirstKillInfoList);
  SpecialWavesChanged(CheckNightmareWaves);
}

void BattleFieldDataCenter::UpdateNightmareBattleInfo(const List<Shared<WaveInfo>>& specialInfo) {
  for (const auto& wave : specialInfo) UpdateNightmareBattleWaveInfoSingle(wave);
  SpecialWavesChanged(CheckNightmareWaves);
}

// Changes the list without telling anyone, so that callers can merge many waves and announce them
// together.
void BattleFieldDataCenter::UpdateNightmareBattleWaveInfoSingle(const Shared<WaveInfo>& specialInfo) {
  Upsert(State().nightmareBattleFieldList, specialInfo, &WaveInfo::waveId);
}

void BattleFieldDataCenter::UpdateNightmareWaveGiftInfo(const List<Shared<EliteWaveGiftInfo>>& msg) {
  for (const auto& gifts : msg) Upsert(State().nightmareWaveGiftList, gifts, &EliteWaveGiftInfo::chapterId);
  SpecialWavesChanged(CheckNightmareWaves);
}

void BattleFieldDataCenter::UpdateNightmareFirstKillInfo(const Shared<WarFirstKillInfo>& msg) {
  Upsert(State().nightmareFirstKillList, msg, &WarFirstKillInfo::waveId);
}

void BattleFieldDataCenter::UpdateNightmareStationGetReward(
    const Shared<GC_QuickIncome_StationedInfo_Msg>& msg) {
  for (const auto& wave : ItemsOf(msg->WaveInfoList)) {
    // Only waves that are already in the list are renewed; others in the answer are skipped, so
    // this never adds a stage.
    if (GetNightmareBattleWaveInfoByID(wave->waveId)) UpdateNightmareBattleWaveInfoSingle(wave);
  }
  // This has an event of its own and leaves the red dots as they are.
  Publish(EmDataType::BATTLE_STATION_GETREWARD);
}

}  // namespace game
