#pragma once

#include <string>
#include <vector>

#include "data/friends/social_port.h"
#include "protocol/friend.h"

namespace game {

struct FBInvitationTemplateVO;

// A friend on the social network who plays. His name is his identity.
struct FBFriendPhysicalTempVO : Record {
  std::string fbName;
  bool isComplete = false;  // today's stamina has been sent, or collected
};

// A friend on the social network who might be invited.
struct FBInvite : Record {
  std::string fbId, fbName;
  int32_t physicalNum = 0;
  bool isCheck = false;
};

// Invitations and stamina gifts among the friends of a social network. The login centre keeps the link, the
// invitations and what was sent; the game server hands out what was received. A callback gets the centre's
// reply, and is not called after a failure.
class FBInviteDataCenter {
 public:
  using voidfunc = SocialPort::voidfunc;
  using Players = std::vector<Shared<FBFriendPhysicalTempVO>>;
  using Invites = std::vector<Shared<FBInvite>>;

  struct Data {
    Players fbFriendPhysicalSendList, fbFriendPhysicalGetList;
    Invites fbInviteAllList, fbInviteHasList, fbInviteNoList;  // all, invited, still to invite
    int32_t physicalSend = 0, physicalGet = 0;                 // stamina of today
    std::string fbName;
    bool isBind = false;
  };
  static const Data& State();
  static const FBInvitationTemplateVO& Limits();

  static void CheckFaceBook(voidfunc callback);  // whether the account is linked
  static void FBGetMyInfo(voidfunc callback);    // links it
  static void FBFriendListFromSDK(voidfunc callback);
  static void FBFriendFromServer(voidfunc callback);
  static void FaceBookInvite(const std::string& invitelist, voidfunc callback);  // ids joined by "|"
  static void FBPhysicalSendAll(voidfunc callback);
  static void FBPhysicalGet();

  static void FBGetResultFromServer(const std::string& message);
  static void FilterFriendList();
  static void ClearFBInviteList();
};

}  // namespace game
