#include "data/infinite_tower/infinite_tower_data_center.h"

#include <map>

#include "core/lifetime.h"
#include "data/arena/arena_data_center.h"
#include "data/items/cost.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/data_types.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "panels/InfiniteTowerPanel.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/constants.h"
#include "tables/rows/recharge.h"
#include "tables/rows/towers.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using InfiniteTower = InfiniteTowerDataCenter;

constexpr int32_t kFoldedAttribute = -1;
constexpr int32_t kMysteriousFloorOpen = 1;
constexpr int32_t kMysteriousFloor = 9999, kMysteriousLevel = 3, kMysteriousDifficulty = 3;
constexpr int32_t kPassConditions = 4;

PerLogin<InfiniteTowerState> infinite_tower;

template <class Method, class... Arguments>
void TellTowerScreen(Method method, Arguments... args) {
  if (!infinite_tower->isGoingToFight) ScreenSlot<InfiniteTowerScreen>::Call(method, args...);
}

// Adds all bonuses of a kind to the first of them. The others stay in the list, where screens skip them.
void MergeSameAttributes(const List<Shared<AddAtt>>& attributes) {
  std::map<int32_t, Shared<AddAtt>> first_of_type;
  for (const auto& attribute : attributes) {
    if (attribute->atttype < 0) continue;
    const auto [first, is_first] = first_of_type.emplace(attribute->atttype, attribute);
    if (is_first) continue;
    first->second->attvalue += attribute->attvalue;
    attribute->atttype = kFoldedAttribute;
  }
}

bool CheckTowerLineUp() {
  if (ArenaDataCenter::HasHeroInFormation()) return true;
  Toast("NoneHeroONTower");
  return false;
}

void GC_Climb_Info(const Shared<GC_Climb_Info_Msg>& msg) {
  InfiniteTower::OnClimbInfoReceived(msg);
  Publish(EmDataType::INFINITE_TOWER_INFO);
}

// Without a replay the player never leaves the tower, whose scene would otherwise ask again.
template <class Answer>
void EndSkippedChallenge(const Shared<Answer>&) {
  if (!PvpDataCenter::State().pvpSkipPlay) return;
  infinite_tower->isGoingToFight = false;
  InfiniteTower::RequirestSeverData();
}

const FightRoute kSkippedFights(EmPVPType::Tower, [](const Shared<GC_PVP_Battle_Msg>&) {
  return PvpDataCenter::State().pvpSkipPlay;
});

const AnswerHandlers kInfiniteTowerHandlers{GC_Climb_Info,
                                            InfiniteTower::OnClimbStepsInfoReceived,
                                            InfiniteTower::OnClimbExpandInfoReceived,
                                            InfiniteTower::OnSweepFinished,
                                            InfiniteTower::OnAttainRewardGot,
                                            EndSkippedChallenge<GC_Dekaron_Pass_Msg>,
                                            EndSkippedChallenge<GC_Dekaron_HiddenPass_Msg>};

// The first guard at his easiest has the condition of the whole floor.
Ptr<const EndlessDekaronTemplateVO> FirstStageOf(int32_t floor) {
  constexpr int32_t kFirstStage = 11;
  return EndlessDekaronTemplateVODataCenter::GetTemplateVO(floor * 100 + kFirstStage, true);
}

}  // namespace

InfiniteTowerState::InfiniteTowerState() {
  climbInfo->pass = climbInfo->lastresult = climbInfo->status = 1;
  floorInfo->steps = 1;
}

InfiniteTowerState& InfiniteTowerDataCenter::State() { return *infinite_tower; }

void InfiniteTowerDataCenter::OnClimbInfoReceived(const Shared<GC_Climb_Info_Msg>& msg) {
  InfiniteTowerState& state = State();
  state.climbInfo = msg;
  state.isClimbInfoReceived = true;
  MergeSameAttributes(ItemsOf(msg->addAttList));
  if (!state.preFloorStarList && !ItemsOf(msg->upPassStarList).empty())
    state.preFloorStarList = msg->upPassStarList;
  TellTowerScreen(&InfiniteTowerScreen::OnClimbInfoReceived);
  OnClimbInfoAndFloorInfoBothReceived();
}

void InfiniteTowerDataCenter::OnClimbStepsInfoReceived(const Shared<GC_Climb_StepsInfo_Msg>& msg) {
  InfiniteTowerState& state = State();
  state.floorInfo = msg;
  state.isFloorInfoReceived = true;
  TellTowerScreen(&InfiniteTowerScreen::OnFloorInfoReceived);
  if (!state.couldCreateBoss) state.couldCreateBoss = std::exchange(state.curFloor, msg->steps) != msg->steps;
  OnClimbInfoAndFloorInfoBothReceived();
}

void InfiniteTowerDataCenter::OnClimbInfoAndFloorInfoBothReceived() {
  InfiniteTowerState& state = State();
  if (!state.needClimbAndFloorMsg || !state.isClimbInfoReceived || !state.isFloorInfoReceived) return;
  TellTowerScreen(&InfiniteTowerScreen::OnClimbInfoAndFloorInfoReceived);
  state.needClimbAndFloorMsg = state.isClimbInfoReceived = state.isFloorInfoReceived = false;
  CreateBossModels();
}

void InfiniteTowerDataCenter::OnClimbExpandInfoReceived(const Shared<GC_Climb_ExpandInfo_Msg>& msg) {
  InfiniteTowerState& state = State();
  state.expandInfo = msg;
  const bool floor_opens =
      msg->hiddenpassstatus == kMysteriousFloorOpen && state.mysteriousFloorLastStatu != kMysteriousFloorOpen;
  const bool treasure_opens = msg->preciousstatus >= 1 && state.infiniteTreasureLastStatu == 0;
  state.isMysteriousFloorNewOpen =
      !state.isMysteriousFloorOpened && (state.isMysteriousFloorNewOpen || floor_opens);
  state.isInfiniteTreasureNewOpen =
      !state.isInfiniteTreasureOpened && (state.isInfiniteTreasureNewOpen || treasure_opens);
  state.mysteriousFloorLastStatu = msg->hiddenpassstatus;
  state.infiniteTreasureLastStatu = msg->preciousstatus;
  TellTowerScreen(&InfiniteTowerScreen::OnExpandInfoReceived);
}

void InfiniteTowerDataCenter::OnSweepFinished(const Shared<GC_Sweep_Steps_Msg>&) {
  TellTowerScreen(&InfiniteTowerScreen::ShowSweepResult, State().floorInfo->steps);
}

void InfiniteTowerDataCenter::OnAttainRewardGot(const Shared<GC_Pass_Reward_Msg>& msg) {
  const auto row = LayerRewardTemplateVODataCenter::GetTemplateVO(msg->rewardid, true);
  if (!row) return;
  CommonRewardPanel::Clear();
  for (const Reward& reward : row->rewards())
    CommonRewardPanel::AddItem(reward.kind, reward.id, reward.count);
  CommonRewardPanel::ShowList();
}

void InfiniteTowerDataCenter::OnAttriubtesUpdated() {
  TellTowerScreen(&InfiniteTowerScreen::SetAdditionalAttribute);
}

void InfiniteTowerDataCenter::RequirestSeverData() {
  ClimbCGMessage::CG_Get_ClimbInfo(true);
  ResetMsgReceivedStatus();
  State().curFloor = -1;
}

void InfiniteTowerDataCenter::ResetMsgReceivedStatus() {
  InfiniteTowerState& state = State();
  state.needClimbAndFloorMsg = true;
  state.isClimbInfoReceived = state.isFloorInfoReceived = state.couldCreateBoss = false;
}

// Leads back to the tower, where the next guard waits, and not to the choice before the fight.
static Fight FightAgainst(int64_t power) {
  return {.pvpType = EmPVPType::Tower, .back = {panels::InfiniteTowerPanel}, .opponent = {power}};
}

void InfiniteTowerDataCenter::Challenge(int32_t difficulty) {
  if (!CheckTowerLineUp()) return;
  InfiniteTowerState& state = State();
  state.isGoingToFight = true;
  state.challengeFloor = state.floorInfo->steps;
  state.challengeLevel = state.climbInfo->pass;
  state.challengeDifficulty = difficulty;
  state.chalengingHistoryMaxFloor = state.climbInfo->historymaxpass;
  // A guard's row has the digits of all three.
  const int32_t guard = state.challengeFloor * 100 + state.challengeLevel * 10 + difficulty;
  const auto row = EndlessDekaronTemplateVODataCenter::GetTemplateVO(guard, true);
  const Fight fight = FightAgainst(row ? row->fightingForce : 0);
  ClimbCGMessage::CG_Dekaron_Pass(difficulty, true,
                                  BeginFight(fight, [] { State().isGoingToFight = false; }));
}

void InfiniteTowerDataCenter::ChallengeMysteriousFloor() {
  InfiniteTowerState& state = State();
  if (state.expandInfo->hiddenpassstatus != kMysteriousFloorOpen) return;
  state.challengeFloor = kMysteriousFloor;
  state.challengeLevel = kMysteriousLevel;
  state.challengeDifficulty = kMysteriousDifficulty;
  const auto row = MysticalTemplateVODataCenter::GetTemplateVO(state.expandInfo->hiddenpass, true);
  const Fight fight = FightAgainst(row ? row->fightingForce : 0);
  ClimbCGMessage::CG_Dekaron_HiddenPass(true, BeginFight(fight));
}

void InfiniteTowerDataCenter::SweepOut() {
  if (!CheckTowerLineUp()) return;
  if (!Contains(ItemsOf(State().climbInfo->threeStepList), State().floorInfo->steps))
    return Toast("Id_InfiniteTower_CannotSweep");
  ClimbCGMessage::CG_Sweep_Steps(true);
  ResetMsgReceivedStatus();
}

void InfiniteTowerDataCenter::Reset() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  const int32_t granted = vip ? vip->endlessCount : 0, left = State().climbInfo->resetcount;
  if (left <= 0) {
    const auto top = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(StaticDataCenter::GetConstVO()->vip);
    const bool is_max = !top || granted >= top->endlessCount;
    return Toast(is_max ? "Id_InfiniteTower_CannotReset2" : "Id_InfiniteTower_CannotReset");
  }
  const auto price = RestartCostTemplateVODataCenter::GetTemplateVO(granted - left + 1, true);
  if (!price || !Cost{EItemType::Diamond, 0, price->cost}.Check()) return;
  ClimbCGMessage::CG_Reset_Climb(true);
  ResetMsgReceivedStatus();
  State().curFloor = -1;
}

void InfiniteTowerDataCenter::CreateBossModels() {
  const auto screen = ScreenSlot<InfiniteTowerScreen>::Get();
  if (!screen || !State().couldCreateBoss || State().isGoingToFight || screen->IsSweepResultShown()) return;
  ScreenSlot<InfiniteTowerScene>::Call(&InfiniteTowerScene::CreateBosses);
  State().couldCreateBoss = false;
}

std::string InfiniteTowerDataCenter::GetPassConditionText(int32_t condition, int32_t arg) {
  if (condition < 1 || condition > kPassConditions) return "Error";
  return TextOf(Join("Id_InfiniteTower_PassConditon", condition), arg);
}

std::string InfiniteTowerDataCenter::GoalOfFloor(int32_t floor) {
  const auto row = FirstStageOf(floor);
  return row ? GetPassConditionText(row->condition, row->conditionType) : "";
}

std::string InfiniteTowerDataCenter::TellMissedGoal() {
  constexpr int32_t kRounds = 1;  // the condition that nobody can follow in the fight
  const int32_t floor = State().challengeFloor;
  const auto row = FirstStageOf(floor);
  if (!row || row->condition != kRounds) return TextOf("Tower_GoalMissed", GoalOfFloor(floor));
  int32_t rounds = 0;
  for (const auto& duel : ItemsOf(PvpDataCenter::State().pvpBattleList)) {
    if (!duel->roundInfoList->empty()) rounds += duel->roundInfoList->back()->round;
  }
  return TextOf("Tower_RoundsMissed", GoalOfFloor(floor), rounds);
}

}  // namespace game
