#pragma once

#include "data/friends/social_port.h"

namespace game {

// The social network of the plain edition: pages below the login centre's "social/". An edition with a
// network's SDK plugs its own port.
class WebSocial : public SocialPort {
 public:
  bool IsAvailable() override { return true; }
  void FaceBookGetMyInfo(voidfunc callback) override { Fetch("me", std::move(callback)); }
  void FaceBookGetFriendList(voidfunc callback) override { Fetch("friends", std::move(callback)); }
  // This network has no dialog of its own: the centre passes on the invitations that are reported to it.
  void FaceBookFriendInvite(const std::string& friendList, const std::string&, const std::string&,
                            voidfunc callback) override {
    callback(friendList);
  }

 private:
  static void Fetch(std::string_view page, voidfunc callback);
};

}  // namespace game
