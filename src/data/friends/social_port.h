#pragma once

#include <string>

#include "engine/base/port.h"
#include "engine/base/signal.h"

namespace game {

// The social network's SDK. Without one, or if the player cancels, no callback is called.
class SocialPort : public Port<SocialPort> {
 public:
  using voidfunc = Callback<const std::string&>;

  virtual bool IsAvailable() { return false; }
  virtual void FaceBookGetMyInfo(voidfunc) {}  // "id,name"
  // {"fbname": who is signed in, "friends": "id,name,picture;id,name,picture"}
  virtual void FaceBookGetFriendList(voidfunc) {}
  virtual void FaceBookFriendInvite(const std::string& /*friendList*/, const std::string& /*inviteTitle*/,
                                    const std::string& /*inviteMessage*/, voidfunc) {}
  // To the player's public feed. False if there is none.
  virtual bool PostLink(const std::string& /*text*/, const std::string& /*link*/, Callback<> /*posted*/) {
    return false;
  }
};

}  // namespace game
