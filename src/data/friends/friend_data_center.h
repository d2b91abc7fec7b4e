#pragma once

#include "protocol/newfriend.h"

namespace game {

enum class CG_Friend_OperationEnum : int32_t {
  RequestFriendList = 1,
  RequestApplyList = 2,
  RequestAddFriend = 3,
  ArageAddFriend = 4,
  RefuseAddFriend = 5,
  SendFriendship = 6,
  ReceiveFriendship = 7,
  GetFriendship = 8,  // only from the server: a friend has sent a point
  OtherPlayerInfo = 9,
  SearchFriend = 10,
  RequestDeleteFriend = 11,
  RequestDelateAllApply = 12,
  GetAndSendFriendShip = 13,
  RequestAgreedAllApply = 15,
};

// Friends, applicants, suggested players, and the day's exchange of friendship points.
class FriendDataCenter {
 public:
  // Null before the first list has come. From then on none of its lists is null.
  static const Shared<GC_Friend_Init_Msg>& FriendDataBuffer();

  static void Operate(CG_Friend_OperationEnum operation, int64_t roleId = 0, const RequestEnded& ended = {});
  static void OnReceiveFriendOperationData(const Shared<GC_Friend_Init_Msg>& msg);
  static void OnReceiveFriendSingleOperationData(const Shared<GC_Friend_Single_Msg>& msg);

  static bool IsMyFriend(int64_t playerUID);
  static bool IsSendFriendship(int64_t playerUID);
  static bool IsReceivedFriendship(int64_t playerUID);
  static bool IsCanReceivedFriendship(int64_t playerUID);

  static bool IsOnline(const FriendBean& player);
  // As the list shows them: those with a point to collect, then the most recently seen.
  static std::vector<Shared<FriendBean>> SortedFriends();
};

}  // namespace game
