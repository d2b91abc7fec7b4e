#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/campaign/nightmare_steps.h"
#include "protocol/war.h"

namespace game {

struct Fight;

// What lasts for one login.
struct NightmareCopyState {
  std::vector<Shared<NightmareWaveData>> newNightmareWaveList;  // the furthest last
  std::vector<Shared<WaveInfo>> newNightmareWaveInfos;
  int32_t furthestShownWave = 0, furthestWaveToFight = 0;  // ids

  int32_t nightmareCurChallengeTimes = 0;
  int64_t nightmareRestoreTimesTimer = 0;  // when the next challenge comes back; -1 while none is missing
};

// The campaign map's second page: waves with difficulty steps.
class NightmareCopy {
 public:
  static constexpr int32_t kWarType = 1;  // of the difficulty steps, in the requests of such fights

  static NightmareCopyState& State();
  static void BuildNightmareWaves();                       // builds the waves from the tables
  static void RequestNightmareLevelInfo(int32_t levelID);  // 0: of all levels

  static Shared<NightmareWaveData> GetNightmareWaveData(int32_t waveId);
  static Shared<WaveNightmareInfo> GetNewNightmareServerData(int32_t waveId, int32_t difficultyId);
  static bool IsNightmareStepPassed(int32_t waveId, int32_t difficultyId);
  // At most `totalNum` steps; 0 means all.
  static std::vector<const hardConfigureTemplateVO*> GetNightmareDifficultyList(int32_t waveId,
                                                                                int32_t totalNum);
  static bool JudgeLevelCanClick(int32_t levelId);
  static bool JudgeShowNightmareBtn();
  static int32_t GetFurthestShownWave() { return State().furthestShownWave; }
  static int32_t GetFurthestWaveToFight() { return State().furthestWaveToFight; }
  static int32_t GetWaveToSelect();            // the one fought last, or the furthest
  static int32_t GetNextStep(int32_t stepID);  // 0 after the last
  static Fight FightOfTrial(int32_t stepID);
  static std::vector<int32_t> DebuffsOfTrial(int32_t stepID);
  // Under which tag the step's team is kept. One whose rules leave heroes out has its own, which only this
  // client knows; until the player has set it, the campaign's stands in.
  static std::string TeamOfTrial(int32_t stepID);
  static bool JudgeFormationCanFight(int32_t stepID);  // whether that team keeps the step's rules

  static void SetNewNightmareInfo(const Shared<GC_Relation_War_Info_Msg>& msg);
  static void UpdateNewNightmareInfo(const Shared<GC_Relation_War_End_Msg>& msg);
  static void UpdateNightmareChallengeTimesInfo(const Shared<GC_WaveNightmare_Challenge_info_Msg>& msg);
};

}  // namespace game
