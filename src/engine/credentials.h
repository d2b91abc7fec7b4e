#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/singular.h"
#include "engine/files.h"

namespace game {

// The store for passwords, none of which is ever written to the disk. The system's keyring holds them for
// this user until the machine is switched off. Where it lets nobody in, they end with the program.
class Credentials : public Singular<Credentials> {
 public:
  // Each folder of a player's data has passwords of its own. Without one the keyring is left alone.
  explicit Credentials(const Path& folder = {});

  std::string Get(std::string_view name) const;              // empty if there is none
  void Set(std::string_view name, std::string_view secret);  // empty: forgotten

 private:
  std::string folder_;
  std::map<std::string, std::string, std::less<>> secrets_;
};

}  // namespace game
