/*
 * Turns table rows into the waves and difficulty steps that the player sees, with their
 * conditions, awards, debuffs and texts. A wave asks its steps, and a step its conditions, whether
 * it can be looked at or fought. Progress is not stored in these objects: each such question goes
 * to the role's data or back to NightmareCopy, which owns the list of waves. They therefore need
 * no rebuilding when new results arrive.
 */
#include "data/campaign/nightmare_steps.h"

#include <algorithm>

#include "data/campaign/nightmare_copy.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/battle.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using UnlockType = NightmareUnlockConditionType;

constexpr int32_t kPlainDebuffFrame = 9090440;  // the frames of colours 1 and 2 follow

std::string NameOfWave(int32_t waveID) {
  const auto row = StaticDataCenter::GetBattleNormalTemplate(waveID);
  return row ? TextOf(row->levelInfoName) : "";
}

// Debuffs of the same `limit` exclude each other, so a step that has two is a fault of the table.
void CheckDebuffsDiffer(const NightmareWaveDifficultyData& step) {
  // The check ends at the first fault and only logs it; the step keeps all its debuffs.
  std::vector<int32_t> seen;
  for (const auto& debuff : step.debuffList) {
    const int32_t limit = debuff.GetLimit();
    if (limit == -1)
      return LogInfo("噩梦副本 难度波次ID  : ", step.GetID(),
                     " debuff 在表里找不到 debuffId : ", debuff.buffID);
    if (Contains(seen, limit))
      return LogInfo("噩梦副本 难度波次ID  : ", step.GetID(),
                     " debuff 相同  DebuffBoxTemplateVO.limit  : ", limit);
    seen.push_back(limit);
  }
}

}  // namespace

std::string NightmareDifficultyUnlockData::GetTip() const {
  if (conditionType == UnlockType::Level) return TextOf(tip, unlockWaveIDOrLevel);
  if (conditionType == UnlockType::NormalWave) {
    const std::string wave = NameOfWave(unlockWaveIDOrLevel);
    return wave.empty() ? "" : TextOf(tip, wave);
  }
  if (conditionType != UnlockType::NightmareWave) return "";
  // Here the number is the id of a step, whose row gives both the wave and, through `sort`, the
  // difficulty to name.
  const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(unlockWaveIDOrLevel, true);
  if (!step) return "";
  const std::string wave = NameOfWave(step->waveID);
  const auto difficulty = hardDifficultyTemplateVODataCenter::GetTemplateVO(step->sort, true);
  return wave.empty() || !difficulty ? "" : TextOf(tip, wave, TextOf(difficulty->key));
}

bool NightmareDifficultyUnlockData::JudgeIsUnlockFight() const {
  if (conditionType == UnlockType::Level) return RoleDataCenter::GetLevel() >= unlockWaveIDOrLevel;
  if (conditionType == UnlockType::NormalWave) {
    // A wave is won once the next one is open, behind which the last has none.
    const bool is_last = unlockWaveIDOrLevel == StaticDataCenter::GetConstVO()->theMaximumLevel;
    // For a condition on wave 120, maxWave must be at least 121; if 120 is the last wave,
    // maxTongguanWave has to reach 120.
    return is_last ? RoleDataCenter::War().maxTongguanWave >= unlockWaveIDOrLevel
                   : RoleDataCenter::War().maxWave > unlockWaveIDOrLevel;
  }
  if (conditionType != UnlockType::NightmareWave) return false;
  const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(unlockWaveIDOrLevel, true);
  return step && NightmareCopy::IsNightmareStepPassed(step->waveID, step->id);
}

NightmareDifficultyDebuffData::NightmareDifficultyDebuffData(int32_t buffId) : buffID(buffId) {
  // Box rows and debuff rows share these column names, so one generic lambda serves both. The two
  // keys are views, so the text of the tables must outlive this object.
  const auto look_like = [this](const auto& row) {
    iconID = row.icon;
    // Colour 1 gives 9090441 and colour 2 gives 9090442; any other keeps 9090440.
    bgIconID = kPlainDebuffFrame + (row.color == 1 || row.color == 2 ? row.color : 0);
    name_key_ = row.buffName;
    description_key_ = row.descId;
  };
  const auto box = DebuffBoxTemplateVODataCenter::GetTemplateVO(buffID, true);
  // bgIconID stays 0 on this path, by which GetTip knows that there is nothing to show.
  if (!box || box->BuffGroup.empty()) return;
  if (box->BuffGroup.size() > 1) {
    look_like(*box);
  } else if (const auto buff = BuffTemplateVODataCenter::GetTemplateVO(box->BuffGroup.front(), true)) {
    look_like(*buff);
  }
}

int32_t NightmareDifficultyDebuffData::GetLimit() const {
  const auto box = DebuffBoxTemplateVODataCenter::GetTemplateVO(buffID, false);
  return box ? box->limit : -1;
}

std::string NightmareDifficultyDebuffData::GetTip() const {
  if (bgIconID == 0) return "";
  return Join(" [d0af86]", TextOf(name_key_), "  [-][9dbbf7]", TextOf(description_key_), "[-]");
}

// Each condition pairs its number with a tip, a view setting and a go-to setting. The role level
// is given no go-to, so its gotoCondition stays -1 and IsShowGoTo is false.
NightmareWaveDifficultyData::NightmareWaveDifficultyData(const hardConfigureTemplateVO& temp)
    : hardConfigureTemp(&temp),
      unlockList{{UnlockType::NormalWave, temp.unlockWaveID, temp.tips1, temp.visual1, temp.goTo1},
                 {UnlockType::NightmareWave, temp.difficultyId1, temp.tips2, temp.visual2, temp.goTo2},
                 {UnlockType::NightmareWave, temp.difficultyId2, temp.tips3, temp.visual3, temp.goTo3},
                 {UnlockType::Level, temp.unlockLvl, temp.tips4, temp.visual4}} {
  // A number of 0 or less sets no condition. It has to go, because a step condition whose id has
  // no row can never be met and would keep the step locked.
  std::erase_if(unlockList, [](const auto& condition) { return condition.unlockWaveIDOrLevel <= 0; });
  if (const auto spoils = StaticDataCenter::GetBattleSpoilsTemplate(temp.spoilsID)) {
    for (const Reward& reward : spoils->rewards()) firstPassAwardList.push_back(reward);
  }
  for (const int32_t box : temp.debuffs()) debuffList.emplace_back(box);
  CheckDebuffsDiffer(*this);
}

bool NightmareWaveDifficultyData::JudgeCanClick() const {
  // A step without conditions passes, as all_of is true for an empty list. A step that can be
  // fought can also be looked at, since a met condition passes both tests.
  return std::ranges::all_of(unlockList, &NightmareDifficultyUnlockData::JudgeIsUnlcokClick);
}

bool NightmareWaveDifficultyData::JudgeCanFight() const {
  return std::ranges::all_of(unlockList, &NightmareDifficultyUnlockData::JudgeIsUnlockFight);
}

bool NightmareWaveDifficultyData::IsPassed() const {
  return NightmareCopy::IsNightmareStepPassed(GetWaveID(), GetID());
}

bool NightmareWaveDifficultyData::WasUnlockEffectPlayed() const {
  // This is kept in the preferences under the step's id, not in the object, which
  // BuildNightmareWaves replaces.
  return PlayerPreferEntries::IsPlayNightmareUnlockEffect.Get(GetID()) == 1;
}

void NightmareWaveDifficultyData::UnlockEffectPlayed() const {
  PlayerPreferEntries::IsPlayNightmareUnlockEffect.Set(GetID(), 1);
}

int32_t NightmareWaveDifficultyData::GetID() const { return hardConfigureTemp->id; }
int32_t NightmareWaveDifficultyData::GetWaveID() const { return hardConfigureTemp->waveID; }
int32_t NightmareWaveDifficultyData::GetDifficultyRatio() const { return hardConfigureTemp->difficultyRatio; }
int32_t NightmareWaveDifficultyData::GetSortID() const { return hardConfigureTemp->sort; }

std::vector<int32_t> NightmareWaveDifficultyData::GetDebuffID() const {
  const auto boxes = hardConfigureTemp->debuffs();
  return {boxes.begin(), boxes.end()};
}

Ptr<const hardDifficultyTemplateVO> NightmareWaveDifficultyData::Appearance() const {
  return hardDifficultyTemplateVODataCenter::GetTemplateVO(GetSortID(), true);
}

std::string NightmareWaveDifficultyData::GetTitle() const {
  const auto appearance = Appearance();
  return appearance ? TextOf(appearance->key) : "";
}

NightmareWaveData::NightmareWaveData(const hardDetailsTemplateVO& temp)
    : ngihtmareWaveID(temp.waveID), hardDetailsTemp(&temp) {
  // hurdleNum caps the steps, and 0 takes them all. A wave left without steps stays in the list,
  // but both HasStep tests are false for it, so FurthestOf passes over it.
  for (const auto* step : NightmareCopy::GetNightmareDifficultyList(temp.waveID, temp.hurdleNum))
    difficultyList.emplace_back(*step);
  if (difficultyList.empty())
    LogInfo("NightmareWaveData GetDifficultyList() tempList.Count is 0, ngihtmareWaveID :: ",
            ngihtmareWaveID);
}

// This is the table's figure, not the size of difficultyList: with a hurdleNum of 3 and only two
// step rows it gives 3.
int32_t NightmareWaveData::GetThisWaveDifficultyNum() const { return hardDetailsTemp->hurdleNum; }

int32_t NightmareWaveData::GetPassedStepNum() const {
  return static_cast<int32_t>(std::ranges::count_if(difficultyList, &NightmareWaveDifficultyData::IsPassed));
}

bool NightmareWaveData::HasStepToClick() const {
  return std::ranges::any_of(difficultyList, &NightmareWaveDifficultyData::JudgeCanClick);
}

bool NightmareWaveData::HasStepToFight() const {
  // Both tests must hold for the same step. A wave whose open steps are all won does not count,
  // even if others in it are still locked.
  return std::ranges::any_of(difficultyList,
                             [](const auto& step) { return step.JudgeCanFight() && !step.IsPassed(); });
}

std::string NightmareWaveData::GetTitle() const { return NameOfWave(ngihtmareWaveID); }

}  // namespace game
