#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "tables/groups.h"

namespace game {

struct hardConfigureTemplateVO;
struct hardDetailsTemplateVO;
struct hardDifficultyTemplateVO;

enum class NightmareUnlockConditionType : int32_t { None, NormalWave, NightmareWave, Level };

// One condition of a difficulty step.
struct NightmareDifficultyUnlockData {
  NightmareUnlockConditionType conditionType = NightmareUnlockConditionType::None;
  int32_t unlockWaveIDOrLevel = 0;  // a wave, a step or a role level
  std::string_view tip;
  int32_t viewCondition = -1;  // 1: a step that is locked by it can be looked at
  int32_t gotoCondition = -1;  // 0: a button leads to where it can be met

  std::string GetTip() const;
  bool JudgeIsUnlockFight() const;
  bool JudgeIsUnlcokClick() const { return viewCondition == 1 || JudgeIsUnlockFight(); }
  bool IsShowGoTo() const { return gotoCondition == 0; }
};

// A box of debuffs as it is shown. A box of one debuff looks like that debuff.
struct NightmareDifficultyDebuffData {
  explicit NightmareDifficultyDebuffData(int32_t buffId);
  int32_t GetLimit() const;  // -1 without a row
  std::string GetTip() const;

  int32_t buffID, iconID = 0, bgIconID = 0;

 private:
  std::string_view name_key_, description_key_;
};

// One difficulty step of a nightmare wave.
struct NightmareWaveDifficultyData {
  explicit NightmareWaveDifficultyData(const hardConfigureTemplateVO& temp);

  bool JudgeCanClick() const;
  bool JudgeCanFight() const;
  bool IsPassed() const;
  bool WasUnlockEffectPlayed() const;
  void UnlockEffectPlayed() const;

  int32_t GetID() const;
  int32_t GetWaveID() const;
  int32_t GetDifficultyRatio() const;
  int32_t GetSortID() const;
  std::vector<int32_t> GetDebuffID() const;
  Ptr<const hardDifficultyTemplateVO> Appearance() const;
  std::string GetTitle() const;  // of the difficulty

  Ptr<const hardConfigureTemplateVO> hardConfigureTemp;
  std::vector<NightmareDifficultyUnlockData> unlockList;
  std::vector<Reward> firstPassAwardList;
  std::vector<NightmareDifficultyDebuffData> debuffList;
};

// A campaign wave that can be fought again in steps of rising difficulty.
struct NightmareWaveData : Record {
  explicit NightmareWaveData(const hardDetailsTemplateVO& temp);

  int32_t GetThisWaveDifficultyNum() const;
  int32_t GetPassedStepNum() const;
  bool HasStepToClick() const;
  bool HasStepToFight() const;  // a step that is not passed yet
  std::string GetTitle() const;

  int32_t ngihtmareWaveID;
  Ptr<const hardDetailsTemplateVO> hardDetailsTemp;
  std::vector<NightmareWaveDifficultyData> difficultyList;
};

}  // namespace game
