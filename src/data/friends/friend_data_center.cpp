/*
 * Keeps the player's friends, applicants and suggestions in one message object, and answers
 * questions about them. Operate sends a request; the server's list answers replace the matching
 * part of that object, and its answers about a single player patch it in place. Each change is
 * followed by a Publish for the list concerned. Until the first list answer there is no object, so
 * the queries return false or nothing and the patches are skipped.
 */
#include "data/friends/friend_data_center.h"

#include <algorithm>
#include <tuple>

#include "core/lifetime.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/FriendApplyListData.h"
#include "data_types/FriendListData.h"
#include "data_types/FriendSearchData.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "protocol/send.h"
#include "shell/server_errors.h"
#include "shell/toast.h"

namespace game {
namespace {

using Operation = CG_Friend_OperationEnum;
using Players = List<Shared<FriendBean>>;

PerLogin<Shared<GC_Friend_Init_Msg>> friend_data;

// Gives each null pointer a new empty list of its own type and leaves the others as they are.
template <class... Lists>
void FillAbsent(Shared<Lists>&... lists) {
  ((lists = lists ? lists : MakeShared<Lists>()), ...);
}

// Removes the first match and keeps the order of the rest; tells whether there was one.
bool RemovePlayer(Players& players, int64_t roleId) {
  const int32_t at = IndexWhere(players, [=](const auto& player) { return player->roleId == roleId; });
  if (at >= 0) players.erase(players.begin() + at);
  return at >= 0;
}

// The stored greeting goes only if the player was really on the list.
void DropWithGreeting(Players& players, int64_t roleId) {
  if (RemovePlayer(players, roleId)) PlayerPreferEntries::ApplyFriendTextID.Delete(roleId);
}

void SuggestNoMore(int64_t roleId) {
  if (!*friend_data) return;
  DropWithGreeting(*(*friend_data)->findFriendBean, roleId);
  Publish(EmDataType::FriendSearchData);
}

void ShowFriendshipPoints(int64_t points) {
  CommonRewardPanel::Show(Rewards{{EItemType::FriendShip, 0, points}}.ToRewardData(),
                          {.mode = EnumRewardType::OneByOne});
}

void GC_Friend_Single(const Shared<GC_Friend_Single_Msg>& msg) {
  FriendDataCenter::OnReceiveFriendSingleOperationData(msg);
  MUtils::ShowGCMessageError(msg->tipsCode);
}

const AnswerHandlers kFriendHandlers{FriendDataCenter::OnReceiveFriendOperationData, GC_Friend_Single};

}  // namespace

const Shared<GC_Friend_Init_Msg>& FriendDataCenter::FriendDataBuffer() { return *friend_data; }

// Wraps the caller's `ended`: an answer that arrived but carries an error code is passed on as
// Refused with that code, and anything else goes through unchanged. The values are captured by
// copy, because the answer comes after this call has returned.
void FriendDataCenter::Operate(Operation operation, int64_t roleId, const RequestEnded& ended) {
  const auto on_end = [=](const RequestEnd& end) {
    const auto answer = OutcomeOf<GC_Friend_Single_Msg>(end);
    const bool refused = answer && answer->tipsCode != kSuccess;
    // The answer's own handler has no case for RequestAddFriend, so the suggestion is removed
    // here, and only after a success.
    if (operation == Operation::RequestAddFriend && answer && !refused) SuggestNoMore(roleId);
    ended(refused ? RequestEnd{RequestEnd::Refused, answer->tipsCode} : end);
  };
  NewfriendCGMessage::CG_Friend_Operate(static_cast<int32_t>(operation), roleId, true, on_end);
}

// Each answer fills the part named by its state and leaves the others alone.
void FriendDataCenter::OnReceiveFriendOperationData(const Shared<GC_Friend_Init_Msg>& msg) {
  // This comes before the message is kept or its lists are handed over, so that no null pointer
  // can enter the stored object.
  FillAbsent(msg->canReceieveFriendShipList, msg->receieveFriendShipList, msg->sendFriendShipList,
             msg->friendList, msg->applyList, msg->findFriendBean);
  // The first answer becomes the store itself, whatever its state. If that was a search, the other
  // lists are there at once, though perhaps empty.
  if (!*friend_data) *friend_data = msg;
  GC_Friend_Init_Msg& data = **friend_data;
  switch (static_cast<Operation>(msg->state)) {
    case Operation::RequestFriendList:
      data.canReceieveFriendShipList = msg->canReceieveFriendShipList;
      data.receieveFriendShipList = msg->receieveFriendShipList;
      data.sendFriendShipList = msg->sendFriendShipList;
      data.friendList = msg->friendList;
      data.sendCount = msg->sendCount;  // begins anew each day
      return Publish(EmDataType::FriendListData);
    case Operation::RequestApplyList:
      data.applyList = msg->applyList;
      return Publish(EmDataType::FriendApplyListData);
    case Operation::SearchFriend:
      data.findFriendBean = msg->findFriendBean;
      return Publish(EmDataType::FriendSearchData);
    default: return;
  }
}

// A refused operation changes nothing. Cases that touch the applicants or no list at all return by
// themselves; those that break out share the FriendListData publish at the end.
void FriendDataCenter::OnReceiveFriendSingleOperationData(const Shared<GC_Friend_Single_Msg>& msg) {
  const Shared<GC_Friend_Init_Msg> data = *friend_data;
  if (!data || msg->tipsCode != kSuccess) return;
  const int64_t role = msg->roleId;
  switch (static_cast<Operation>(msg->state)) {
    // Accepting differs from refusing only by the toast; both take the player off the applicants.
    // The friend list is not changed here.
    case Operation::ArageAddFriend: Toast("Friend_addFriendSucceed"); [[fallthrough]];
    case Operation::RefuseAddFriend:
      DropWithGreeting(*data->applyList, role);
      return Publish(EmDataType::FriendApplyListData);
    case Operation::RequestDelateAllApply:
      // The greetings are stored by role id, so they have to go before the list that holds the ids
      // is cleared.
      for (const auto& player : *data->applyList)
        PlayerPreferEntries::ApplyFriendTextID.Delete(player->roleId);
      data->applyList->clear();
      return Publish(EmDataType::FriendApplyListData);
    case Operation::GetAndSendFriendShip:  // `roleId` is the number of points collected
      // Here 3 shows a reward of three points, while 0 means that points were only sent, which
      // gets a toast.
      if (role < 1) return Toast("Friend_sendFriendshipSucceed");
      return ShowFriendshipPoints(role);
    case Operation::SendFriendship:
      data->sendFriendShipList->push_back(role);
      ++data->sendCount;
      Toast("Friend_sendFriendshipSucceed");
      break;
    case Operation::ReceiveFriendship: {
      auto& waiting = *data->canReceieveFriendShipList;
      // Moves the player from those with a point waiting to those collected from. A player who was
      // not waiting is still recorded as collected.
      if (const auto at = std::ranges::find(waiting, role); at != waiting.end()) waiting.erase(at);
      data->receieveFriendShipList->push_back(role);
      ShowFriendshipPoints(1);
      break;
    }
    case Operation::GetFriendship: data->canReceieveFriendShipList->push_back(role); break;
    case Operation::RequestDeleteFriend: RemovePlayer(*data->friendList, role); break;
    default: return;
  }
  Publish(EmDataType::FriendListData);
}

// False also while no list has come yet, as in the three queries below.
bool FriendDataCenter::IsMyFriend(int64_t playerUID) {
  const auto is_player = [=](const auto& player) { return player->roleId == playerUID; };
  return *friend_data && IndexWhere(*(*friend_data)->friendList, is_player) >= 0;
}

bool FriendDataCenter::IsSendFriendship(int64_t playerUID) {
  return *friend_data && Contains(*(*friend_data)->sendFriendShipList, playerUID);
}

bool FriendDataCenter::IsReceivedFriendship(int64_t playerUID) {
  return *friend_data && Contains(*(*friend_data)->receieveFriendShipList, playerUID);
}

bool FriendDataCenter::IsCanReceivedFriendship(int64_t playerUID) {
  return *friend_data && Contains(*(*friend_data)->canReceieveFriendShipList, playerUID);
}

// `lastLoginTime` is the time since the player was last seen.
bool FriendDataCenter::IsOnline(const FriendBean& player) {
  // In milliseconds, 300,000; a player last seen exactly that long ago is already offline.
  constexpr int64_t kFiveMinutes = 5 * 60'000;
  return player.lastLoginTime < kFiveMinutes;
}

std::vector<Shared<FriendBean>> FriendDataCenter::SortedFriends() {
  if (!*friend_data) return {};
  // A copy is sorted, so the stored list keeps the server's order.
  std::vector<Shared<FriendBean>> friends = *(*friend_data)->friendList;
  std::ranges::sort(friends, {}, [](const Shared<FriendBean>& player) {
    // Smaller tuples come first. The negation puts friends with a point to collect in front, as
    // false sorts before true; ~level turns the order round, since ~30 is -31 and ~20 is -21, so
    // the higher level leads. The id settles what is still equal and keeps the order stable
    // between calls.
    return std::tuple(!IsCanReceivedFriendship(player->roleId), player->lastLoginTime, ~player->level,
                      player->roleId);
  });
  return friends;
}

}  // namespace game
