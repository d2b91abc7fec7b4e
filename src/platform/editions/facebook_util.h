#pragma once

#include "data/friends/social_port.h"
#include "platform/editions/sdk_events.h"

namespace game {

// The social network of the editions that carry its SDK. A second question of a kind replaces the first.
class FaceBookUtil : public SocialPort {
 public:
  bool IsAvailable() override { return true; }
  void FaceBookGetMyInfo(voidfunc callback) override;
  void FaceBookGetFriendList(voidfunc callback) override;
  void FaceBookFriendInvite(const std::string& friendList, const std::string& inviteTitle,
                            const std::string& inviteMessage, voidfunc callback) override;

  static void FaceBookLogin();  // its end comes to a receiver
  static std::vector<SdkReceiver> Receivers();

 private:
  static SdkReaction Tell(voidfunc FaceBookUtil::*waiting);

  voidfunc my_info_, friend_list_, invited_;
};

}  // namespace game
