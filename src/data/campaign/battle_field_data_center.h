#pragma once

#include <cstdint>
#include <vector>

#include "protocol/war.h"

namespace game {

struct BattleChapterTemplateVO;
struct BattleNormalSetVO;

// The page of the campaign map. `Nightmare` is the mode of difficulty steps, not the third difficulty.
enum class FbMode : int32_t { Normal, Nightmare };

// GiftInfo::state
enum GiftState : int32_t { kGiftLocked, kGiftClaimable, kGiftTaken };

// What lasts for one login.
struct CampaignState {
  std::vector<Shared<GC_War_Info_Msg>> battleFieldLevelInfoList;  // in the order of their arrival
  // Remembered placements; here `LevelId` is a wave's `isSaveSquad`.
  std::vector<Shared<GC_War_Info_Msg>> battleFieldLevelInfoListInClient;
  std::vector<Shared<WaveLevelInfo>> normalBattleInfoList;
  std::vector<int32_t> requiringLevelList;
  std::vector<int32_t> starRewardGotIds;
  bool isStartFirstBattle = false;

  std::vector<Shared<WaveInfo>> eliteBattleFieldList, nightmareBattleFieldList;
  std::vector<Shared<EliteWaveGiftInfo>> eliteWaveGiftList, nightmareWaveGiftList;
  std::vector<Shared<WarFirstKillInfo>> eliteFirstKillList, nightmareFirstKillList;

  Shared<GC_War_End_Msg> battleJieSuanMsg;  // the result of the running or last battle
  FbMode SelectCopyMode = FbMode::Normal;   // of the map
};

// The player's progress in the campaign. The mode of difficulty steps is in nightmare_copy.h.
class BattleFieldDataCenter {
 public:
  // The kinds of waves by their NumberInLevel(): ordinary ones up to the first of these, then from each of
  // the others on elite ones, nightmare ones, and fights for a gift box.
  static constexpr int32_t NORMAL_WAVE_MAX = 20, ELITE_WAVE_ID = 51, NIGHTMARE_WAVE_ID = 61,
                           AWARD_WAVE_ID = 71;
  static constexpr int32_t kFirstWave = 10101, kMaxStars = 3;

  static CampaignState& State();
  static void EnterGameInit();
  static bool IsSelectNormal() { return State().SelectCopyMode == FbMode::Normal; }
  static void SelectMode(FbMode mode) { State().SelectCopyMode = mode; }

  // True if the level is known. Otherwise the server is asked for it, unless that request is under way.
  static bool RequireLevel(int32_t levelID);
  // Starts the campaign's first wave, as soon as its level is known.
  static void StartFirstBattle();
  static void FirstBattle();  // at once
  // A wave that the player has looked at for `time` milliseconds is marked as known to him. False if it was.
  static bool StartScanWave(int32_t waveId, int64_t time);

  // Look-ups without side effects; null for what the server has not described.
  static Shared<GC_War_Info_Msg> FindLevel(int32_t levelID);
  static Shared<WaveInfo> FindWave(int32_t waveID);  // of any difficulty
  static int32_t StarsOf(int32_t waveID);            // 0 without a record

  // Appends an empty record to a known level that lacks the wave. Null for an unknown level.
  static Shared<WaveInfo> GetOrAddWave(int32_t levelid, int32_t waveID);
  static Shared<WaveInfo> GetPreNormalWave(int32_t waveId);
  // Elite waves share one pool of fights, and so do nightmare waves. A negative default is the row's limit.
  static int32_t GetWaveRemainTimes(Ptr<const BattleNormalSetVO> waveTmpl, int32_t defaultValue = -1);
  static Shared<WarFirstKillInfo> GetFirstKillInfoByWaveID(int32_t waveid, bool iselite, bool isnightmare);

  // Stars earned, by the list of all levels.
  static int32_t GetNormalLevelStar(int32_t levelID);
  static int32_t GetNormalStarTotalNumber();
  static int32_t GetNormalStarTotalNumberByChapterID(int32_t chapterID);
  // Stars earned, by the level's record.
  static int32_t GetNormalStarTotalNumberByLevelID(int32_t levelID);
  // Stars possible, by the table.
  static int32_t GetNormalLevelTotalStar(int32_t levelID);
  static bool HasStarReward(int32_t levelID);

  static std::vector<int32_t> GetLevelByChapterID(int32_t chapterID);
  static Ptr<const BattleChapterTemplateVO> GetBattleChapterTemplateVO(int32_t chapterID, bool isElite);
  static Ptr<const BattleChapterTemplateVO> GetBattleChapterTemplateVO(int32_t chapterID, int32_t type);

  // About the role's furthest wave, while it has no star.
  static bool HasNewNormalWave();
  static bool HasNewNormalLevel();
  static bool HasNewNormalChapter();
  static bool IsNewNormalWave(int32_t waveId);

  // Where the heroes stood in the last fight; null if nothing is remembered.
  static Shared<GC_War_Info_Msg> GetPlacement(int32_t levelID, int32_t waveID);
  static void RememberPlacement(int32_t levelID, int32_t waveID, const List<Shared<HeroXYInfo>>& infoList);

  // Elite and nightmare waves.
  static Shared<WaveInfo> GetSpecialBattleWaveInfoByID(int32_t waveid);
  static Shared<WaveInfo> GetNightmareBattleWaveInfoByID(int32_t waveid);
  static int32_t GetEliteLevelStar(int32_t waveID);
  static int32_t GetEliteStarTotalNumberByChapterID(int32_t chapterID);
  static int32_t GetNightmareStarTotalNumberByChapterID(int32_t chapterID);
  static Shared<EliteWaveGiftInfo> GetEliteWaveGiftInfo(int32_t chapterID);
  static Shared<EliteWaveGiftInfo> GetNightmareWaveGiftInfo(int32_t chapterID);
  // The last wave up to this level that opens an elite wave, or 0.
  static int32_t GetEliteWaveOpenWave(int32_t levelID);
  // Whether the hero stands guard on a nightmare wave, which earns something.
  static bool IsThisHeroInNightmareStationByHeroKey(int64_t heroKey);

  // For the answers.
  static void SetNormalBattleInfo(const Shared<GC_War_Level_Msg>& msg);
  static void UpdateNormalBattleInfo(const Shared<WaveLevelInfo>& newInfo);
  static void SetBattleFieldLevelInfo(const Shared<GC_War_Info_Msg>& msg);
  static void UpdateWaveInfo(const GC_War_End_Msg& msg);
  static void UnlockStarGifts(GC_War_Info_Msg& info);
  static void OnStarGiftTaken(const Shared<GC_War_getReward_Msg>& msg);
  static void ReplaceWaveRecord(const Shared<WaveInfo>& msg, bool showTipText);
  static void UpdateNormalFirstKillInfo(const Shared<WarFirstKillInfo>& msg);

  static void SetEliteBattleInfo(const Shared<GC_War_Xtreme_Info_Msg>& msg);
  static void UpdateEliteBattleInfo(const List<Shared<WaveInfo>>& specialInfo);
  static void UpdateSpecialBattleWaveInfoSingle(const Shared<WaveInfo>& specialInfo);
  static void UpdateEliteWaveGiftInfo(const List<Shared<EliteWaveGiftInfo>>& msg);
  static void UpdateEliteFirstKillInfo(const Shared<WarFirstKillInfo>& msg);
  static void SetNightmareBattleInfo(const Shared<GC_War_HardWave_Info_Msg>& msg);
  static void UpdateNightmareBattleInfo(const List<Shared<WaveInfo>>& specialInfo);
  static void UpdateNightmareBattleWaveInfoSingle(const Shared<WaveInfo>& specialInfo);
  static void UpdateNightmareWaveGiftInfo(const List<Shared<EliteWaveGiftInfo>>& msg);
  static void UpdateNightmareFirstKillInfo(const Shared<WarFirstKillInfo>& msg);
  static void UpdateNightmareStationGetReward(const Shared<GC_QuickIncome_StationedInfo_Msg>& msg);
};

// Dots: lit while the pool has fights left and some wave can take one.
void CheckSpecialWaves();
void CheckNightmareWaves();

}  // namespace game
