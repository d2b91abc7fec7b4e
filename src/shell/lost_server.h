#pragma once

#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

// Whoever knows more of a server than that it does not answer.
class ServerWatch : public Port<ServerWatch> {
 public:
  // What is wrong with it, for the player; empty if that is not known.
  virtual std::string FindTrouble() { return {}; }
  // False once it has begun anew since the player has signed in: only another login helps.
  virtual bool KnowsLogin() { return true; }
};

// What to tell a player whose server does not answer: the text of this key, unless more is known.
std::string LostServerText(std::string_view key);

}  // namespace game
