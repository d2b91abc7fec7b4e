/*
 * Turns a type of data into the server request that brings it, by scanning one constant table. A
 * row pairs a type with a sender and, for some types, with a function that must be open to the
 * player. A type without a row, or one whose function is closed, sends nothing and the caller is
 * not told. The senders get an empty callback, so nothing here learns when an answer arrives.
 */
#include "data/role/first_requests.h"

#include "data/role/role_data_center.h"
#include "data_types/ARENA_DATA.h"
#include "data_types/Competition_HistoryKnockout.h"
#include "data_types/Competition_MyBattleData.h"
#include "data_types/Competition_MyHistory.h"
#include "data_types/Competition_SignState.h"
#include "data_types/Competition_TodayKnockout.h"
#include "data_types/Competition_YesterdayTop3.h"
#include "data_types/FBInvitation_CanGetPhysicFriendList.h"
#include "data_types/HeroSlotState.h"
#include "data_types/ORNAMENTCHIPS_INFO.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PLAYER_ALL_TASK.h"
#include "data_types/WORLDBOSS_CLUBRANK_INFO.h"
#include "data_types/WORLDBOSS_INFO.h"
#include "data_types/WORLDBOSS_PRE_INFO.h"
#include "data_types/WORLDBOSS_ROLERANKINFO.h"
#include "enums/functions.h"
#include "protocol/arena.h"
#include "protocol/boss.h"
#include "protocol/contest.h"
#include "protocol/friend.h"
#include "protocol/heronew.h"
#include "protocol/ornament.h"
#include "protocol/task.h"

namespace game {
namespace {

struct DataRequest {
  DataType type;
  void (*send)(bool needWait, RequestEnded);
  // Rows that name no function leave this at None; the test in RequestDataOf accepts ids of zero
  // or below as open.
  EmFunctionID function = EmFunctionID::None;  // must be open
};

// Fixes the kind of ranking at compile time, so that each instance is a plain function that fits
// DataRequest::send. A lambda that captured the number could not become such a pointer.
template <int32_t kRankType>
void RequestBossRanking(bool needWait, RequestEnded ended) {
  BossCGMessage::CG_Get_BossRanking(kRankType, needWait, std::move(ended));
}

// Several Competition types name the same request, because a type is looked up by itself: asking
// for two of them calls that sender twice.
constexpr DataRequest kDataRequests[] = {
    {EmDataType::ORNAMENT_IN_SLOT, OrnamentCGMessage::CG_Get_OrnamentsList, EmFunctionID::OrnamentBag},
    {EmDataType::ORNAMENTCHIPS_INFO, OrnamentCGMessage::CG_Get_OrnamentsChipList, EmFunctionID::OrnamentBag},
    {EmDataType::PLAYERINFO, RoleCGMessage::CG_Loading_Role},
    {EmDataType::PLAYER_ALL_TASK, TaskCGMessage::CG_Task_OpenTaskPanel},
    {EmDataType::ARENA_DATA, ArenaCGMessage::CG_Show_Arena, EmFunctionID::Arena},
    {EmDataType::WORLDBOSS_INFO, BossCGMessage::CG_Get_CrrBoss},
    {EmDataType::WORLDBOSS_PRE_INFO, BossCGMessage::CG_Get_BossList},
    {EmDataType::WORLDBOSS_ROLERANKINFO, RequestBossRanking<1>},
    {EmDataType::WORLDBOSS_CLUBRANK_INFO, RequestBossRanking<2>},
    {EmDataType::Competition_SignState, ContestCGMessage::CG_Get_MainContestInfo},
    {EmDataType::Competition_YesterdayTop3, ContestCGMessage::CG_Get_MainContestInfo},
    {EmDataType::Competition_TodayKnockout, ContestCGMessage::CG_Get_MainContestInfo},
    {EmDataType::Competition_HistoryKnockout, ContestCGMessage::CG_Get_LastContest},
    {EmDataType::Competition_MyHistory, ContestCGMessage::CG_Get_SelfContest},
    {EmDataType::Competition_MyBattleData, ContestCGMessage::CG_Get_SelfScheduleInfo},
    {EmDataType::FBInvitation_CanGetPhysicFriendList, FriendCGMessage::CG_Show_Draw_Data},
    {EmDataType::HeroSlotState, HeronewCGMessage::CG_Open_Hero_Index},
};

}  // namespace

void RequestDataOf(DataType dataType) {
  // The scan does not stop at a match, so a type given a second row would send both requests.
  for (const DataRequest& request : kDataRequests) {
    if (request.type == dataType && RoleDataCenter::IsFunctionOpened(request.function))
      request.send(true, {});
  }
}

}  // namespace game
