/*
 * Keeps the progress of three wish events, each with a personal and a server-wide reward ladder. A
 * full answer stores the counts and rebuilds a ladder, while a claim in either festival event
 * changes one step; the state is written before the event is published. The wishing well and the
 * spring festival share a template for their state, and the Christmas event has its own. The rest
 * registers the festival's entry check and the events' red dots.
 */
#include "data/wishes/wish_events.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/dots/server_dots.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data_types/ChristmasWishCrossServerUpdate.h"
#include "data_types/ChristmasWishSelfUpdate.h"
#include "data_types/SpringFestivalCrossServerUpdate.h"
#include "data_types/SpringFestivalSelfUpdate.h"
#include "data_types/WishingWell.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<ChristmasWishDataCenter::Wishes> christmas_wishes;

// Works on its own copy, so the message's list keeps its order. Equal ranks stay as sent: ranks 2,
// 1, 2 become 1, 2, 2 with the two seconds in their former order.
template <class Rank>
std::vector<Shared<Rank>> SortedByRank(std::vector<Shared<Rank>> ranks) {
  std::ranges::stable_sort(ranks, {}, [](const Shared<Rank>& entry) { return entry->rank; });
  return ranks;
}

// Serves the two festival events, whose answers name these fields alike. The wishing well's answer
// names them differently and is read in its own handler.
template <class Step, class Answer>
void TakeOwnWishes(PersonalWishState<Step>& state, const Answer& msg) {
  state.PayGivenWishingCoinNum = msg.buyChristmaNum;
  state.PersonWishNum = msg.christmaNum;
  state.PersonWishDataList.Rebuild(*msg.christmaRewardList);
}

// Claims of both festival events use the wishing well's numbers for the ladder. A type other than
// the personal one is taken as the server-wide ladder.
bool IsOwnLadder(int32_t type) { return WishingWellType{type} == WishingWellType::PersonWishingWell; }

// Publishes only when the ladder reports the step as set, so a claim it does not take causes no
// redraw.
template <class Step, class Answer>
void TakeWishClaim(WishLadder<Step>& ladder, DataType changed, const Shared<Answer>& msg) {
  if (ladder.SetRewardState(msg->rewardId, msg->rewardState)) Publish(changed, {msg});
}

const AnswerHandlers kWishHandlers{WishingWellDataCenter::ReceiveWishingWellMsg,
                                   SpringFestivalDataCenter::GC_Show_Role_ChristmaParty_Info,
                                   SpringFestivalDataCenter::GC_Show_Server_ChristmaParty_Info,
                                   SpringFestivalDataCenter::UpdateRewardStatus,
                                   ChristmasWishDataCenter::ReceiveSelfWishingMsg,
                                   ChristmasWishDataCenter::ReceiveCrossServerWishingMsg,
                                   ChristmasWishDataCenter::UpdateRewardStatus};

// The first field of the event's parameter is 0 while it can be entered.
bool IsSpringFestivalEntered() {
  const auto event = ListedActivities::GetActivityByTYpe(ActivityType::SpringFestivalActivity);
  // With "0|20" the first field is 0 and the answer is true; with "1|20" it is false. An event
  // that is not listed gives false before its parameter is read.
  return event && ParseNumber<int32_t>(ProgressParts(event->activityListData->param, '|').Text(0)) == 0;
}
const Registered<TopicFunction> kSpringFestivalFunction{
    {.id = EmFunctionID::SpringFestivalActivity, .has_data = IsSpringFestivalEntered}};

// Each row ties a server dot's type and number to a dot of the client. Both events number alike: 1
// for personal rewards, 2 for server-wide ones, 3 for unused items.
const Registered<ServerDot> kWishDots{
    {EmRedPointType::CHRISTMA, 1, EmRedPointType::CHRISTMA_PerUnreceived},
    {EmRedPointType::CHRISTMA, 2, EmRedPointType::CHRISTMA_allSerUnreceived},
    {EmRedPointType::CHRISTMA, 3, EmRedPointType::CHRISTMA_UnusedItem},
    {EmRedPointType::SpringFestival, 1, EmRedPointType::SpringFestival_PerUnreceived},
    {EmRedPointType::SpringFestival, 2, EmRedPointType::SpringFestival_allSerUnreceived},
    {EmRedPointType::SpringFestival, 3, EmRedPointType::SpringFestival_UnusedItem}};
// The activity ids are looked up at each run, not at registration, when no activities have been
// listed yet.
const Registered<AfterServerDots> kNewWishEvents{{[](const RedPointList&) {
  SetFirstOpenDot(EmRedPointType::CHRISTMA_FirstOpen,
                  ListedActivities::GetActivityIdByType(ActivityType::ChristmasWishActivity));
  SetFirstOpenDot(EmRedPointType::SpringFestival_FirstOpen,
                  ListedActivities::GetActivityIdByType(ActivityType::SpringFestivalActivity));
}}};

}  // namespace

// The static belongs to the instantiation, so each pair of Step and Rank has wishes of its own.
// Two events with the same pair would share them.
template <class Step, class Rank>
typename WishEventDataCenter<Step, Rank>::Wishes& WishEventDataCenter<Step, Rank>::State() {
  static PerLogin<Wishes> wishes;
  return *wishes;
}

// The body of State is visible only in this file, so each event built on the template needs its
// instantiation here, or its users will not link.
template class WishEventDataCenter<WishingWellProgressData, TreviRankBean>;
template class WishEventDataCenter<SpringFestivalProgressData, ChristmaPartyRankInfo>;

// One kind of answer serves both ladders. The counts are taken from each answer, but its type
// chooses the ladder to rebuild, and the other keeps what it last received. An unknown type
// changes the counts and the type, and is still published.
void WishingWellDataCenter::ReceiveWishingWellMsg(const Shared<GC_Show_TreviInfo_List_Msg>& msg) {
  Wishes& well = State();
  well.WishType = WishingWellType{msg->type};
  well.PayGivenWishingCoinNum = msg->buyGetTreviNum;
  well.PersonWishNum = msg->personalTreviNum;
  well.AllServerWishNum = msg->globalTreviNum;
  if (well.WishType == WishingWellType::PersonWishingWell) {
    well.PersonWishDataList.Rebuild(*msg->treviRewardBean);
  } else if (well.WishType == WishingWellType::AllServerWishingWell) {
    well.AllServerWishRankList = SortedByRank(*msg->treviRankBean);
    well.AllServerWishDataList.Rebuild(*msg->treviRewardBean);
  }
  Publish(EmDataType::WishingWell, {msg});
}

// The festival's answers come as two messages, so each handler sets WishType itself to tell which
// view arrived last.
void SpringFestivalDataCenter::GC_Show_Role_ChristmaParty_Info(
    const Shared<GC_Show_Role_ChristmaParty_Info_Msg>& msg) {
  State().WishType = SpringFestivalType::PersonWishingWell;
  TakeOwnWishes(State(), *msg);
  Publish(EmDataType::SpringFestivalSelfUpdate, {msg});
}

void SpringFestivalDataCenter::GC_Show_Server_ChristmaParty_Info(
    const Shared<GC_Show_Server_ChristmaParty_Info_Msg>& msg) {
  State().WishType = SpringFestivalType::AllServerWishingWell;
  // The server-wide answer also brings the player's own count. The personal ladder and the number
  // of coins given for payment stay as the personal answer left them.
  State().PersonWishNum = msg->christmaNum;
  State().AllServerWishNum = msg->serverChristmaNum;
  State().AllServerWishRankList = SortedByRank(*msg->christmaPartyRankList);
  State().AllServerWishDataList.Rebuild(*msg->christmaPartyRewardList);
  Publish(EmDataType::SpringFestivalCrossServerUpdate, {msg});
}

void SpringFestivalDataCenter::UpdateRewardStatus(const Shared<GC_Fecth_ChristmaParty_Reward_Msg>& msg) {
  if (IsOwnLadder(msg->type))
    return TakeWishClaim(State().PersonWishDataList, EmDataType::SpringFestivalSelfUpdate, msg);
  TakeWishClaim(State().AllServerWishDataList, EmDataType::SpringFestivalCrossServerUpdate, msg);
}

ChristmasWishDataCenter::Wishes& ChristmasWishDataCenter::State() { return *christmas_wishes; }

void ChristmasWishDataCenter::ReceiveSelfWishingMsg(const Shared<GC_Show_Role_Christma_Info_Msg>& msg) {
  TakeOwnWishes(State(), *msg);
  Publish(EmDataType::ChristmasWishSelfUpdate, {msg});
}

// Unlike the spring festival's server-wide answer, this one leaves the player's own count alone;
// only ReceiveSelfWishingMsg sets it.
void ChristmasWishDataCenter::ReceiveCrossServerWishingMsg(
    const Shared<GC_Show_Server_Christma_Info_Msg>& msg) {
  State().serverChristmaNum = msg->serverChristmaNum;
  State().CrossServerWishDataList.Rebuild(*msg->christmaRewardList);
  State().CrossServerWishRankList = SortedByRank(*msg->christmaRankList);
  Publish(EmDataType::ChristmasWishCrossServerUpdate, {msg});
}

// The type selects the ladder and the data type together, so only the screen of the ladder that
// changed is told.
void ChristmasWishDataCenter::UpdateRewardStatus(const Shared<GC_Fecth_Christma_Reward_Msg>& msg) {
  if (IsOwnLadder(msg->type))
    return TakeWishClaim(State().PersonWishDataList, EmDataType::ChristmasWishSelfUpdate, msg);
  TakeWishClaim(State().CrossServerWishDataList, EmDataType::ChristmasWishCrossServerUpdate, msg);
}

}  // namespace game
