/*
 * Holds the state of the tower climb for one login, turns the server's answers into calls to the
 * tower's screen and scene, and sends challenges, sweeps and resets. A request that renews the
 * tower raises two wait flags. The climb info and the floor info each store their message and
 * lower one flag, in whichever order they come; the second tells the screen that both are there
 * and has the guards made. While isGoingToFight is set, answers still update the state, but the
 * screen hears nothing.
 */
#include "data/infinite_tower/infinite_tower_data_center.h"

#include <map>

#include "core/lifetime.h"
#include "data/arena/arena_data_center.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data_types/INFINITE_TOWER_INFO.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "panels/InfiniteTowerPanel.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/infinite_tower.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using InfiniteTower = InfiniteTowerDataCenter;

// Negative, so that MergeSameAttributes passes over entries it has already folded.
constexpr int32_t kFoldedAttribute = -1;
constexpr int32_t kMysteriousFloorOpen = 1;
// These are recorded as the challenge on the mysterious floor, so StarsOfFight answers 3 for it.
constexpr int32_t kMysteriousFloor = 9999, kMysteriousLevel = 3, kMysteriousDifficulty = 3;
constexpr int32_t kPassConditions = 4;

PerLogin<InfiniteTowerState> infinite_tower;

// A call during a challenge is dropped, not kept for later. The screen has to read the state again
// when the player returns.
template <class Method, class... Arguments>
void TellTowerScreen(Method method, Arguments... args) {
  if (!infinite_tower->isGoingToFight) ScreenSlot<InfiniteTowerScreen>::Call(method, args...);
}

// Adds all bonuses of a kind to the first of them. The others stay in the list, where screens skip them.
void MergeSameAttributes(const List<Shared<AddAtt>>& attributes) {
  // Bonuses (type 3, value 10), (5, 4), (3, 7) become (3, 17), (5, 4), (-1, 7). The map shares the
  // entries with the list, so the message itself is changed.
  std::map<int32_t, Shared<AddAtt>> first_of_type;
  for (const auto& attribute : attributes) {
    if (attribute->atttype < 0) continue;
    // Emplace leaves an existing entry alone and returns it, so `first` is the earliest bonus of
    // this type either way.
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

// The state is replaced before publishing, so that listeners who read it find the new message.
void GC_Climb_Info(const Shared<GC_Climb_Info_Msg>& msg) {
  InfiniteTower::OnClimbInfoReceived(msg);
  Publish(EmDataType::INFINITE_TOWER_INFO);
}

// Without a replay the player never leaves the tower, whose scene would otherwise ask again.
template <class Answer>
void EndSkippedChallenge(const Shared<Answer>&) {
  // With a replay there is nothing to do here. Without one, the flag has to fall before the
  // answers to the new request arrive, or TellTowerScreen would drop them.
  if (!PvpDataCenter::State().pvpSkipPlay) return;
  infinite_tower->isGoingToFight = false;
  InfiniteTower::RequirestSeverData();
}

// Tests the same setting as EndSkippedChallenge, so the two have to change together.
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

// Opening asks for the climb info without raising the wait flags, so this request by itself
// doesn't bring the guards.
const Registered<TopicFunction> kInfiniteTowerFunction{
    {.id = EmFunctionID::InfiniteTower,
     .opened = [] { ClimbCGMessage::CG_Get_ClimbInfo(true); },
     .has_city_dot = true}};

// The first guard at his easiest has the condition of the whole floor.
Ptr<const EndlessDekaronTemplateVO> FirstStageOf(int32_t floor) {
  // Guard 1 at difficulty 1: floor 12 gives row 1211, by the same digits as in Challenge.
  constexpr int32_t kFirstStage = 11;
  return EndlessDekaronTemplateVODataCenter::GetTemplateVO(floor * 100 + kFirstStage, true);
}

}  // namespace

// Until the first answers come, the climb stands at the first guard of floor 1.
InfiniteTowerState::InfiniteTowerState() {
  climbInfo->pass = climbInfo->lastresult = climbInfo->status = 1;
  floorInfo->steps = 1;
}

InfiniteTowerState& InfiniteTowerDataCenter::State() { return *infinite_tower; }

void InfiniteTowerDataCenter::OnClimbInfoReceived(const Shared<GC_Climb_Info_Msg>& msg) {
  InfiniteTowerState& state = State();
  state.climbInfo = msg;
  // Must precede the call to the screen, which would otherwise find the same kind of bonus several
  // times.
  MergeSameAttributes(ItemsOf(msg->addAttList));
  // A list that the panel hasn't taken yet is kept, even if another climb info arrives. Empty
  // lists aren't stored, so null means that there is nothing to show.
  if (!state.preFloorStarList && !ItemsOf(msg->upPassStarList).empty())
    state.preFloorStarList = msg->upPassStarList;
  TellTowerScreen(&InfiniteTowerScreen::OnClimbInfoReceived);
  EndWait(state.awaitsClimb);
}

void InfiniteTowerDataCenter::OnClimbStepsInfoReceived(const Shared<GC_Climb_StepsInfo_Msg>& msg) {
  // Stored before EndWait, as CreateBossModels reads the floor from it.
  State().floorInfo = msg;
  TellTowerScreen(&InfiniteTowerScreen::OnFloorInfoReceived);
  EndWait(State().awaitsFloor);
}

// `awaited` refers to a flag of the state. If the climb info comes first, its flag falls and the
// other stops the method here; the floor info then lowers the second and goes on. An answer nobody
// waited for finds its flag already down and ends at once.
void InfiniteTowerDataCenter::EndWait(bool& awaited) {
  if (!std::exchange(awaited, false) || State().awaitsClimb || State().awaitsFloor) return;
  TellTowerScreen(&InfiniteTowerScreen::OnClimbInfoAndFloorInfoReceived);
  CreateBossModels();
}

void InfiniteTowerDataCenter::OnClimbExpandInfoReceived(const Shared<GC_Climb_ExpandInfo_Msg>& msg) {
  State().expandInfo = msg;
  TellTowerScreen(&InfiniteTowerScreen::OnExpandInfoReceived);
}

bool InfiniteTowerDataCenter::IsMysteryOpen() {
  return State().expandInfo->hiddenpassstatus == kMysteriousFloorOpen;
}

// The mark is set only when the floor is open, so asking too early doesn't use up the news. The
// first call after that gets true, later ones false.
bool InfiniteTowerDataCenter::TakeMysteryNews() {
  return IsMysteryOpen() && !std::exchange(State().isMysteryTold, true);
}

bool InfiniteTowerDataCenter::TakeTreasureNews() {
  return IsTreasureOffered() && !std::exchange(State().isTreasureTold, true);
}

void InfiniteTowerDataCenter::OnSweepFinished(const Shared<GC_Sweep_Steps_Msg>&) {
  TellTowerScreen(&InfiniteTowerScreen::ShowSweepResult, State().floorInfo->steps);
}

void InfiniteTowerDataCenter::OnAttainRewardGot(const Shared<GC_Pass_Reward_Msg>& msg) {
  const auto row = LayerRewardTemplateVODataCenter::GetTemplateVO(msg->rewardid, true);
  if (!row) return;
  // Cleared first, so that nothing from an earlier reward is shown again.
  CommonRewardPanel::Clear();
  for (const Reward& reward : row->rewards())
    CommonRewardPanel::AddItem(reward.kind, reward.id, reward.count);
  CommonRewardPanel::ShowList();
}

void InfiniteTowerDataCenter::OnAttriubtesUpdated() {
  TellTowerScreen(&InfiniteTowerScreen::SetAdditionalAttribute);
}

// Raises both flags for one request, as the floor info is expected along with the climb info.
// Forgetting guardedFloor makes CreateBossModels build the guards again even if the floor is the
// same.
void InfiniteTowerDataCenter::RequirestSeverData() {
  ClimbCGMessage::CG_Get_ClimbInfo(true);
  AwaitAnswers();
  State().guardedFloor = InfiniteTowerState::kNone;  // some may be beaten
}

void InfiniteTowerDataCenter::AwaitAnswers() { State().awaitsClimb = State().awaitsFloor = true; }

// Leads back to the tower, where the next guard waits, and not to the choice before the fight.
static Fight FightAgainst(int64_t power) {
  return {.pvpType = EmPVPType::Tower, .back = {panels::InfiniteTowerPanel}, .opponent = {power}};
}

// Copies floor, guard, difficulty and record into the state before the request goes out.
// StarsOfFight, CouldSKipPVP and TellMissedGoal need them as they were at the start, while later
// answers replace climbInfo and floorInfo.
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
  // The callback lowers the flag that was raised above; while it stays up, the screen hears
  // nothing.
  ClimbCGMessage::CG_Dekaron_Pass(difficulty, true,
                                  BeginFight(fight, [] { State().isGoingToFight = false; }));
}

void InfiniteTowerDataCenter::ChallengeMysteriousFloor() {
  InfiniteTowerState& state = State();
  if (!IsMysteryOpen()) return;
  state.challengeFloor = kMysteriousFloor;
  state.challengeLevel = kMysteriousLevel;
  state.challengeDifficulty = kMysteriousDifficulty;
  // The opponent comes from a table of its own, by the number in expandInfo, and not from the
  // digits used in Challenge.
  const auto row = MysticalTemplateVODataCenter::GetTemplateVO(state.expandInfo->hiddenpass, true);
  const Fight fight = FightAgainst(row ? row->fightingForce : 0);
  ClimbCGMessage::CG_Dekaron_HiddenPass(true, BeginFight(fight));
}

void InfiniteTowerDataCenter::SweepOut() {
  if (!CheckTowerLineUp()) return;
  // Only floors in threeStepList can be swept.
  if (!Contains(ItemsOf(State().climbInfo->threeStepList), State().floorInfo->steps))
    return Toast("Id_InfiniteTower_CannotSweep");
  ClimbCGMessage::CG_Sweep_Steps(true);
  // guardedFloor stays as it is, so new guards are made only if the answer names another floor.
  AwaitAnswers();
}

int32_t InfiniteTowerDataCenter::ResetsOfDay() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return vip ? vip->endlessCount : 0;
}

std::optional<Cost> InfiniteTowerDataCenter::PriceOfReset() {
  // resetcount is what is left today: with 3 resets a day and 2 left, the next is 3 - 2 + 1 = 2,
  // the second.
  const int32_t next = ResetsOfDay() - State().climbInfo->resetcount + 1;
  const auto row = RestartCostTemplateVODataCenter::GetTemplateVO(next, false);
  // No row means no price, and Reset then sends nothing. That differs from a row with cost 0,
  // which is free.
  if (!row) return {};
  return Cost(EItemType::Diamond, 0, row->cost);
}

void InfiniteTowerDataCenter::Reset() {
  if (State().climbInfo->resetcount <= 0) {
    const auto top = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(StaticDataCenter::GetConstVO()->vip);
    // The texts differ by whether a higher VIP level would allow more resets. Without a row for
    // the top level, the player counts as being there.
    const bool is_max = !top || ResetsOfDay() >= top->endlessCount;
    return Toast(is_max ? "Id_InfiniteTower_CannotReset2" : "Id_InfiniteTower_CannotReset");
  }
  if (const auto price = PriceOfReset(); !price || !price->Check()) return;
  ClimbCGMessage::CG_Reset_Climb(true);
  AwaitAnswers();
  // The climb may start again on the floor whose guards were already made.
  State().guardedFloor = InfiniteTowerState::kNone;
}

// Can be called at any time: it does nothing without a screen, under a sweep result, during a
// challenge, before the floor is known, or if its guards already stand. A refused call leaves
// guardedFloor unchanged, so a later one can make up for it.
void InfiniteTowerDataCenter::CreateBossModels() {
  InfiniteTowerState& state = State();
  const auto screen = ScreenSlot<InfiniteTowerScreen>::Get();
  if (!screen || screen->IsSweepResultShown() || state.isGoingToFight) return;
  if (state.awaitsFloor || state.guardedFloor == state.floorInfo->steps) return;
  ScreenSlot<InfiniteTowerScene>::Call(&InfiniteTowerScene::CreateBosses);
  state.guardedFloor = state.floorInfo->steps;
}

std::string InfiniteTowerDataCenter::GetPassConditionText(int32_t condition, int32_t arg) {
  // The number becomes part of the text's key, so anything outside 1 to 4 would ask for a key that
  // isn't provided for.
  if (condition < 1 || condition > kPassConditions) return "Error";
  return TextOf(Join("Id_InfiniteTower_PassConditon", condition), arg);
}

std::string InfiniteTowerDataCenter::GoalOfFloor(int32_t floor) {
  const auto row = FirstStageOf(floor);
  return row ? GetPassConditionText(row->condition, row->conditionType) : "";
}

std::string InfiniteTowerDataCenter::TellMissedGoal() {
  constexpr int32_t kRounds = 1;  // the condition that nobody can follow in the fight
  // The floor of the fight, as floorInfo may have moved on since.
  const int32_t floor = State().challengeFloor;
  const auto row = FirstStageOf(floor);
  if (!row || row->condition != kRounds) return TextOf("Tower_GoalMissed", GoalOfFloor(floor));
  int32_t rounds = 0;
  for (const auto& duel : ItemsOf(PvpDataCenter::State().pvpBattleList)) {
    // The last entry of a duel tells how many rounds it took: duels that ended in rounds 5 and 7
    // make 12. A duel without entries adds nothing, and back() must not be called on it.
    if (!duel->roundInfoList->empty()) rounds += duel->roundInfoList->back()->round;
  }
  return TextOf("Tower_RoundsMissed", GoalOfFloor(floor), rounds);
}

}  // namespace game
