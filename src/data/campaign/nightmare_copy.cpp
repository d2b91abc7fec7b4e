/*
 * Joins two sources on the difficulty steps of campaign waves: the waves built from the tables and
 * the results sent by the server. When a role is loaded, the waves are built and all results
 * requested; what arrives is merged by wave id and then published. A reply for all levels or the
 * end of a fight also renews the furthest waves, from which the map chooses where to open. For a
 * fight, the step's rules decide whether it has a team of its own or uses the campaign's.
 */
#include "data/campaign/nightmare_copy.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/campaign/campaign_ports.h"
#include "data/campaign/map_position.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data_types/BATTLE_FIELD_WAR_INFO.h"
#include "data_types/UpdateNightmareChallengeTimes.h"
#include "enums/battle.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kStepPassed = 1;

PerLogin<NightmareCopyState> nightmare_state;

// The id of the furthest wave that passes, or `otherwise`.
int32_t FurthestOf(bool (NightmareWaveData::*test)() const, int32_t otherwise) {
  int32_t furthest = otherwise;
  for (const auto& wave : nightmare_state->newNightmareWaveList) {
    // The last match wins, so the list must run from the nearest wave to the furthest. The inner
    // brackets are needed because a call binds tighter than `.*`.
    if ((*wave.*test)()) furthest = wave->ngihtmareWaveID;
  }
  return furthest;
}

void FindFurthestWaves() {
  NightmareCopyState& state = *nightmare_state;
  // The old id is the fallback, so a value does not drop to 0 when no wave passes: if 40 was the
  // last wave to fight and its steps are now won, 40 stays.
  state.furthestShownWave = FurthestOf(&NightmareWaveData::HasStepToClick, state.furthestShownWave);
  state.furthestWaveToFight = FurthestOf(&NightmareWaveData::HasStepToFight, state.furthestWaveToFight);
  // No wave has been open to fight so far, so the furthest one that can be looked at stands in.
  if (state.furthestWaveToFight <= 0) state.furthestWaveToFight = state.furthestShownWave;
}

void LoadTrials() {
  // The waves must exist before the reply comes, as the furthest ids are found by walking them.
  NightmareCopy::BuildNightmareWaves();
  NightmareCopy::RequestNightmareLevelInfo(0);
}
const Registered<RoleFollower> kTrialsFollowRole{{.loaded = LoadTrials}};

}  // namespace

bool TeamCondition::Covers(const HeroTemplateVO& hero) const {
  // A condition of another kind covers no hero.
  return (kind == kCamp && hero.campType == value) || (kind == kType && hero.heroType == value);
}

NightmareCopyState& NightmareCopy::State() { return *nightmare_state; }

void NightmareCopy::BuildNightmareWaves() {
  // Emptied first, so that a second load does not double the waves. They keep the order of the
  // table, on which FurthestOf relies.
  State().newNightmareWaveList.clear();
  for (const hardDetailsTemplateVO& row : hardDetailsTemplateVODataCenter::All())
    State().newNightmareWaveList.push_back(MakeShared<NightmareWaveData>(row));
}

void NightmareCopy::RequestNightmareLevelInfo(int32_t levelID) {
  WarCGMessage::CG_Relation_War_Info(levelID, kWarType, true);
}

Shared<NightmareWaveData> NightmareCopy::GetNightmareWaveData(int32_t waveId) {
  return FirstWhere(State().newNightmareWaveList,
                    [&](const auto& wave) { return wave->ngihtmareWaveID == waveId; });
}

Shared<WaveNightmareInfo> NightmareCopy::GetNewNightmareServerData(int32_t waveId, int32_t difficultyId) {
  const auto wave =
      FirstWhere(State().newNightmareWaveInfos, [&](const auto& info) { return info->waveId == waveId; });
  if (!wave) return nullptr;
  return FirstWhere(*wave->nightmareList, [&](const auto& step) { return step->hardId == difficultyId; });
}

bool NightmareCopy::IsNightmareStepPassed(int32_t waveId, int32_t difficultyId) {
  const auto step = GetNewNightmareServerData(waveId, difficultyId);
  // A step on which the server has sent nothing counts as not passed.
  return step && step->status == kStepPassed;
}

std::vector<const hardConfigureTemplateVO*> NightmareCopy::GetNightmareDifficultyList(int32_t waveId,
                                                                                      int32_t totalNum) {
  auto steps = AllBy<&hardConfigureTemplateVO::waveID>(waveId);
  // `first` must not be asked for more than there is: of 5 steps, a total of 3 gives three, while
  // 8 or 0 leaves all five.
  if (totalNum > 0 && totalNum < std::ssize(steps)) steps = steps.first(static_cast<size_t>(totalNum));
  return {steps.begin(), steps.end()};
}

bool NightmareCopy::JudgeLevelCanClick(int32_t levelId) {
  return std::ranges::any_of(State().newNightmareWaveList, [&](const auto& wave) {
    return LevelOfWave(wave->ngihtmareWaveID) == levelId && wave->HasStepToClick();
  });
}

bool NightmareCopy::JudgeShowNightmareBtn() {
  return RoleDataCenter::War().maxWave >= StaticDataCenter::GetConstVO()->hardBattleFieldSee;
}

int32_t NightmareCopy::GetWaveToSelect() {
  const int32_t tried = MapPosition::Current().triedWaveID;
  return tried > 0 ? tried : State().furthestWaveToFight;
}

int32_t NightmareCopy::GetNextStep(int32_t stepID) {
  const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(stepID, true);
  return step ? step->nextId : 0;
}

std::string NightmareCopy::TeamOfTrial(int32_t stepID) {
  const int32_t most = StaticDataCenter::GetConstVO()->squad_max_num;
  TeamRulesPort& rules = TeamRulesPort::Get();
  // Either rule is enough for a tag of its own: a team smaller than a full squad, say 4 where a
  // squad has 6, or a condition on its heroes.
  const bool leaves_some_out = rules.TrialTeamSize(stepID, most) < most || rules.TrialCondition(stepID);
  return leaves_some_out ? Join("Trial", stepID) : std::string(CommonFormation::BattleFormationTag);
}

Fight NightmareCopy::FightOfTrial(int32_t stepID) {
  const std::string tag = TeamOfTrial(stepID);
  const bool has_own = tag != CommonFormation::BattleFormationTag;
  return {.type = BattleType::NEWNIGHTMARE_BATTLE,
          .back = {.scene = SceneStart::LevelMap},
          .team = MUtils::MakeXYInfoToArenaEmbattleInfo(has_own ? CommonFormation::GetFormation(tag)
                                                                : CommonFormation::Keys()),
          .trial = stepID};
}

std::vector<int32_t> NightmareCopy::DebuffsOfTrial(int32_t stepID) {
  if (stepID == 0) return {};
  const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(stepID, true);
  return step ? NightmareWaveDifficultyData(*step).GetDebuffID() : std::vector<int32_t>();
}

bool NightmareCopy::JudgeFormationCanFight(int32_t stepID) {
  TeamRulesPort& rules = TeamRulesPort::Get();
  const auto own = CommonFormation::Load(TeamOfTrial(stepID));
  // If no team is stored under the step's tag, the campaign's is tested against the step's rules
  // instead.
  const auto& team = own ? *own : CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
  if (CommonFormation::FormationHaveHeroNum(team) >
      rules.TrialTeamSize(stepID, StaticDataCenter::GetConstVO()->squad_max_num))
    return false;
  const auto condition = rules.TrialCondition(stepID);
  // With a max of 2, two covered heroes pass and a third is refused. Keys that lead to no hero are
  // not counted.
  return !condition || std::ranges::count_if(team, [&](int64_t key) {
                         const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
                         return hero && hero->heroTmpl && condition->Covers(*hero->heroTmpl);
                       }) <= condition->max;
}

void NightmareCopy::SetNewNightmareInfo(const Shared<GC_Relation_War_Info_Msg>& msg) {
  const bool is_whole = msg->LevelId == 0;
  // A reply for level 0 replaces all results, so waves it does not name are forgotten. One for a
  // single level is merged in and leaves the furthest ids alone.
  if (is_whole) State().newNightmareWaveInfos.clear();
  for (const auto& wave : ItemsOf(msg->WaveInfoList))
    Upsert(State().newNightmareWaveInfos, wave, &WaveInfo::waveId);
  // This has to follow the merge, since HasStepToFight asks which steps are passed.
  if (is_whole) FindFurthestWaves();
  Publish(EmDataType::BATTLE_FIELD_WAR_INFO);
}

void NightmareCopy::UpdateNewNightmareInfo(const Shared<GC_Relation_War_End_Msg>& msg) {
  auto wave = MakeShared<WaveInfo>();
  wave->waveId = msg->waveId;
  *wave->nightmareList = ItemsOf(msg->nightmareList);
  Upsert(State().newNightmareWaveInfos, std::move(wave), &WaveInfo::waveId);
  // A step that is won can unlock steps of other waves, so the whole list is tested again.
  FindFurthestWaves();
  Publish(EmDataType::BATTLE_FIELD_WAR_INFO);
}

void NightmareCopy::UpdateNightmareChallengeTimesInfo(
    const Shared<GC_WaveNightmare_Challenge_info_Msg>& msg) {
  State().nightmareCurChallengeTimes = msg->challengeNum;
  // With 3 of 5 challenges left the end time is kept; with 5 of 5 it becomes -1.
  State().nightmareRestoreTimesTimer = msg->challengeNum < msg->challengeMaxNum ? msg->endTime : -1;
  Publish(EmDataType::UpdateNightmareChallengeTimes, {"TRUE"});
}

}  // namespace game
