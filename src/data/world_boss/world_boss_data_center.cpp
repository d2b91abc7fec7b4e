/*
 * Holds what the server last said about the timed boss and sends the player's requests about it. A
 * full answer goes through ReceiveData, which replaces the state, tells the listeners, updates the
 * red point and arranges the next question; the answers about fights and buffs replace just their
 * own fields. State is written before anything is published, so that listeners read the new
 * values. It lives in one per-login object, reached through State().
 */
#include "data/world_boss/world_boss_data_center.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/feedback/feedback_data_center.h"
#include "data/formation/common_formation.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "data_types/WorldBossBuffUpdate.h"
#include "data_types/WorldBossFightTimesUpdate.h"
#include "data_types/WorldBossUpdate.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "panels/WorldBossUIPanel.h"
#include "protocol/answers.h"
#include "tables/rows/world_boss.h"

namespace game {
namespace {

constexpr int64_t kAskBossState = 1, kBuyBossFight = 2;

PerLogin<WorldBossState> world_boss;

void GC_WorldBoss_Buy_Buff(const Shared<GC_WorldBoss_Buy_Buff_Msg>& msg) {
  WorldBossDataCenter::ReceiveBuff(msg->bufflsit);
}

void GC_WorldBoss_FightTimes(const Shared<GC_WorldBoss_FightTimes_Msg>& msg) {
  WorldBossDataCenter::ReceiveFightTimes(msg->canFightTimes, msg->haveBuyTimes);
}

const AnswerHandlers kWorldBossHandlers{WorldBossDataCenter::ReceiveData, GC_WorldBoss_Buy_Buff,
                                        GC_WorldBoss_FightTimes, WorldBossDataCenter::KeepResult};

// Counts as having data until activityCountDown has passed, whatever the boss's status.
const Registered<TopicFunction> kWorldBossFunction{
    {.id = EmFunctionID::WorldBoss, .opened = WorldBossDataCenter::RequestData, .has_data = [] {
       return !WorldBossDataCenter::State().activityCountDown.Passed();
     }}};

}  // namespace

// Needs both an awake boss and a fight left. The cooldown doesn't decide whether the dot is
// cleared; it goes along as the deadline for lighting it. Must be called again after a change to
// crtStatus, fightTimes or fightCoolDown.
void DispatchWorldBossRedPoint() {
  constexpr auto kDot = EmRedPointType::WorldBossCanFight;
  const bool can_fight = world_boss->IsAwake() && world_boss->fightTimes > 0;
  can_fight ? LightDotAt(kDot, world_boss->fightCoolDown) : ClearDot(kDot);
}

WorldBossState& WorldBossDataCenter::State() { return *world_boss; }

void WorldBossDataCenter::RequestData() { WorldbossCGMessage::CG_WorldBoss_Operate(kAskBossState, true); }

void WorldBossDataCenter::FollowData() { WorldbossCGMessage::CG_WorldBoss_Operate(kAskBossState, false); }

void WorldBossDataCenter::BuyFightTimes(RequestEnded ended) {
  WorldbossCGMessage::CG_WorldBoss_Operate(kBuyBossFight, true, std::move(ended));
}
void WorldBossDataCenter::BuyBuff(int32_t buffid, RequestEnded ended) {
  WorldbossCGMessage::CG_WorldBoss_Buy_Buff(buffid, true, std::move(ended));
}

void WorldBossDataCenter::FightBoss() {
  FeedbackDataCenter::OnLinePatchLogMethod(
      {"WorldBoss StarFight Log : roleKey: ", Join(RoleDataCenter::Info().roleKey),
       "serverId: ", Join(RolePort::Get().ServerId()), "time: ", Join(ServerNow())});
  WorldbossCGMessage::CG_WorldBoss_Fight(
      CommonFormation::GetFormation(CommonFormation::WorldBossFormationTag), true,
      BeginFight({.pvpType = EmPVPType::WorldBoss, .back = {panels::WorldBossUIPanel}}));
}

// Leaves result alone, so a kept fight survives an update.
void WorldBossDataCenter::ReceiveData(const Shared<GC_WorldBoss_Update_Msg>& data) {
  WorldBossState& state = State();
  state.crtStatus = data->type;
  state.activityCountDown = data->worldBossActivityEndTime;
  state.bossRefreshCountDown = data->worldBossRefreshTime;
  state.fightCoolDown = data->canFightCd;
  state.fightTimes = data->canFightTimes;
  state.boughtTimes = data->haveBuyTimes;
  state.buffIDs = data->bufflsit;
  state.bossInfo = data->WorldBosssInfo;
  state.myRankInfo = data->myRankInfo;
  state.rankListInfo = data->WorldBosssRankInfoList;
  Publish(EmDataType::WorldBossUpdate);
  Publish(EmDataType::TimeLimitEntryUpdate);
  DispatchWorldBossRedPoint();
  // It comes and goes while the player is elsewhere, too.
  const Deadline change =
      state.bossRefreshCountDown.Passed() ? state.activityCountDown : state.bossRefreshCountDown;
  // The boss's return is awaited first, then the activity's deadline: with 5 minutes to the one
  // and 30 to the other, the question goes out after 5, and an answer that comes once the first
  // has passed sets up the wait for the second. A deadline already passed is skipped, as there is
  // nothing left to wait for.
  if (!change.Passed()) AskAtEnd("WorldBossChange", change, RequestData);
}

void WorldBossDataCenter::ReceiveFightTimes(int32_t leftTimes, int32_t havBuyTimes) {
  State().fightTimes = leftTimes;
  State().boughtTimes = havBuyTimes;
  Publish(EmDataType::WorldBossFightTimesUpdate);
  // A purchase can light the dot and the last fight can clear it, so it is decided again here.
  DispatchWorldBossRedPoint();
}

// The dot doesn't depend on buffs, so it isn't updated.
void WorldBossDataCenter::ReceiveBuff(Shared<List<int32_t>> buffList) {
  State().buffIDs = std::move(buffList);
  Publish(EmDataType::WorldBossBuffUpdate);
}

std::span<const worldBossRewardTemplateVO> WorldBossDataCenter::rankRewardList() {
  return worldBossRewardTemplateVODataCenter::All();
}

}  // namespace game
