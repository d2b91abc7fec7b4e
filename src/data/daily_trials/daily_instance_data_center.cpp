/*
 * Holds what the server has told about the daily trials and answers questions about today's trial,
 * its tries and its waves. Each receiver stores its part of the state, and those that change
 * counts, waves or the open status publish it afterwards. Counts are merged into the list, while a
 * full wave list replaces the old one and a single wave is updated in place. SendSavedTeam() joins
 * the locally saved team with the posts that the server last sent.
 */
#include "data/daily_trials/daily_instance_data_center.h"

#include "core/lifetime.h"
#include "core/split.h"
#include "data/charge/charge_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data_types/DAILY_INSTANCE_CHALLEGE_TIME.h"
#include "data_types/DAILY_INSTANCE_IS_PASSED_PVP.h"
#include "data_types/DailyInstanceStatus.h"
#include "enums/functions.h"
#include "protocol/answers.h"
#include "protocol/war.h"
#include "tables/rows/charge.h"
#include "tables/rows/daily_trials.h"

namespace game {
namespace {

using DailyInstances = DailyInstanceDataCenter;

PerLogin<DailyInstanceState> daily_instances;

// Gives the post from the server's last answer if the hero is in it, so its other fields are sent
// back unchanged. Otherwise a new record is made that has nothing but the key filled in.
Shared<HeroXYInfo> DailyPostOf(int64_t key) {
  if (const auto known = daily_instances->warDailyShowHeroMsg) {
    if (auto post =
            FirstWhere(ItemsOf(known->HeroXYInfoList), [&](const auto& post) { return post->key == key; }))
      return post;
  }
  auto post = MakeShared<HeroXYInfo>();
  post->key = key;
  return post;
}

void GC_WarDaily_ChallengeTimes(const Shared<GC_WarDaily_ChallengeTimes_Msg>& msg) {
  DailyInstances::ReceiveChallegeTimes(msg);
  DailyInstances::ReceiveWarDailyWaveInfoList(msg);
}

const AnswerHandlers kDailyInstanceHandlers{
    GC_WarDaily_ChallengeTimes, DailyInstances::UpdateWarDailyWaveInfoList, DailyInstances::ReceiveShowHero,
    DailyInstances::ReceiveOpenStatus};

const Registered<TopicFunction> kDailyTrials{{.id = EmFunctionID::DailyInstance,
                                              .opened = DailyInstanceDataCenter::RequestTodaysChallengeTimes,
                                              .has_city_dot = true}};

}  // namespace

DailyInstanceState& DailyInstanceDataCenter::State() { return *daily_instances; }

void DailyInstanceDataCenter::ReceiveChallegeTimes(const Shared<GC_WarDaily_ChallengeTimes_Msg>& msg) {
  // Matched by customsId, so the counts of customs that this answer doesn't mention stay in the
  // list.
  Upsert(State().SubCustomsList, msg->SubCustoms, &SubCustomsCountData::customsId);
  Publish(EmDataType::DAILY_INSTANCE_CHALLEGE_TIME, {msg});
}

void DailyInstanceDataCenter::ReceiveWarDailyWaveInfoList(const Shared<GC_WarDaily_ChallengeTimes_Msg>& msg) {
  State().warDailyWaveInfoList = ItemsOf(msg->WaveInfoList);
  Publish(EmDataType::DAILY_INSTANCE_IS_PASSED_PVP);
}

void DailyInstanceDataCenter::UpdateWarDailyWaveInfoList(const Shared<GC_Update_WarDailyPvp_Msg>& msg) {
  // Despite its name, WaveInfoList is a single wave here. A known one is changed through the
  // shared record in the list, which avoids a second entry with the same waveId.
  if (const auto wave = GetWarDailyWaveInfo(msg->WaveInfoList->waveId)) {
    wave->isPvp = msg->WaveInfoList->isPvp;
  } else {
    State().warDailyWaveInfoList.push_back(msg->WaveInfoList);
  }
  Publish(EmDataType::DAILY_INSTANCE_IS_PASSED_PVP);
}

void DailyInstanceDataCenter::ReceiveShowHero(const Shared<GC_WarDaily_Show_Hero_Msg>& msg) {
  State().warDailyShowHeroMsg = msg;
  // The help list is dropped together with the old posts, so it has to be set again after this
  // answer.
  HeroQueries::SetHeroHelpList(nullptr);
}

void DailyInstanceDataCenter::ReceiveOpenStatus(const Shared<GC_WarDaily_Info_Msg>& msg) {
  State().openStatus = msg;
  State().warDailyEndList = ItemsOf(msg->warDailyEnd);
  Publish(EmDataType::DailyInstanceStatus);
}

int32_t DailyInstanceDataCenter::GetCurrentInstanceType() {
  const std::string today = std::to_string(ServerWeekday());
  for (const auto& row : DailyInstanceTemplateVODataCenter::All()) {
    // The weekday is compared with whole pieces of the text: on day 3, "1,3,5" matches. The first
    // matching row wins, and 0 means that no row names today.
    if (Contains(Split(row.openWeek, ',', EmptyPieces::Dropped), today)) return row.instanceType;
  }
  return 0;
}

void DailyInstanceDataCenter::RequestTodaysChallengeTimes() {
  // On a day without a matching row, the request goes out with type 0.
  WarDailyCGMessage::CG_WarDaily_ChallengeTimes(GetCurrentInstanceType(), true);
}

Shared<SubCustomsCountData> DailyInstanceDataCenter::GetSubCustomsCountData(int32_t customsId) {
  return FirstWhere(State().SubCustomsList,
                    [&](const auto& counts) { return counts->customsId == customsId; });
}

int32_t DailyInstanceDataCenter::DailyInstanceAllTimes(int32_t customsId) {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  if (!vip) return 0;
  const auto counts = GetSubCustomsCountData(customsId);
  // The purchases made so far are the allowed ones, with the card's extra, less those still left.
  // With 3 allowed, 1 from the card and 3 left, 1 was bought; with 2 basic tries that makes 3.
  // Without counts nothing is added, and without a VIP row the result is 0.
  const int32_t bought =
      counts ? vip->buyDailyInstance + ChargeDataCenter::ExtraTriesOfCard() - counts->surplusBuyCount : 0;
  return vip->dailyInstance + bought;
}

bool DailyInstanceDataCenter::CheckDailyIsOpen(int32_t dailyType) {
  // Until the open status has come, each type counts as closed.
  return State().openStatus && Contains(ItemsOf(State().openStatus->WarDailyTypes), dailyType);
}

Shared<WarDailyPvp> DailyInstanceDataCenter::GetWarDailyWaveInfo(int32_t waveid) {
  return FirstWhere(State().warDailyWaveInfoList, [&](const auto& wave) { return wave->waveId == waveid; });
}

void DailyInstanceDataCenter::SendSavedTeam(int32_t warDailyType) {
  const auto keys = CommonFormation::LoadFormation(CommonFormation::DailyInstanceTag);
  // Without a saved team nothing is sent.
  if (!keys) return;
  List<Shared<HeroXYInfo>> posts;
  // The posts follow the order of the saved keys.
  for (const int64_t key : *keys) posts.push_back(DailyPostOf(key));
  WarDailyCGMessage::CG_WarDaily_Hero_In(warDailyType, posts, true);
}

}  // namespace game
