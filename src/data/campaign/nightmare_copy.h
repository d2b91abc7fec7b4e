#pragma once

#include <cstdint>
#include <vector>

#include "data/campaign/nightmare_steps.h"
#include "protocol/war.h"

namespace game {

struct Fight;

// What lasts for one login.
struct NightmareCopyState {
  std::vector<Shared<NightmareWaveData>> newNightmareWaveList;  // the furthest last
  std::vector<Shared<WaveInfo>> newNightmareWaveInfos;
  int32_t unlockMaxCanClickWaveId = 0, unlockedMaxWaveId = 0;

  int32_t nightmareCurChallengeTimes = 0, nightmareAllChallengeTimes = 0;
  int64_t nightmareRestoreTimesTimer = 0;  // when the next challenge comes back; -1 while none is missing
};

// The campaign map's second page: waves with difficulty steps.
class NightmareCopy {
 public:
  static constexpr int32_t kWarType = 1;

  static NightmareCopyState& State();
  static void BuildNightmareWaves();  // builds the waves from the tables
  static void RequestNightmareLevelInfo(int32_t levelID);

  static Shared<NightmareWaveData> GetNightmareWaveData(int32_t waveId);
  static Shared<WaveNightmareInfo> GetNewNightmareServerData(int32_t waveId, int32_t difficultyId);
  static bool IsNightmareStepPassed(int32_t waveId, int32_t difficultyId);
  // At most `totalNum` steps; 0 means all.
  static std::vector<const hardConfigureTemplateVO*> GetNightmareDifficultyList(int32_t waveId,
                                                                                int32_t totalNum);
  static bool JudgeLevelCanClick(int32_t levelId);
  static bool JudgeShowNightmareBtn();
  static int32_t GetNightmareMaxUnlockWaveID() { return State().unlockMaxCanClickWaveId; }
  static int32_t GetNightmareMaxCanFightWaveID() { return State().unlockedMaxWaveId; }
  static int32_t GetNightmareLevelWaveID();
  static int32_t GetNightmareNextLevel(int32_t id);
  static Fight FightOfTrial(int32_t stepID);
  static std::vector<int32_t> DebuffsOfTrial(int32_t stepID);
  static bool JudgeFormationCanFight(int32_t stepID);  // whether the campaign's team keeps the step's rules

  static void SetNewNightmareInfo(const Shared<GC_Relation_War_Info_Msg>& msg);
  static void UpdateNewNightmareInfo(const Shared<GC_Relation_War_End_Msg>& msg);
  static void UpdateNightmareChallengeTimesInfo(const Shared<GC_WaveNightmare_Challenge_info_Msg>& msg);
};

}  // namespace game
