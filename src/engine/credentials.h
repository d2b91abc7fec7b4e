#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/singular.h"
#include "engine/files.h"

namespace game {

// The store for passwords. On a desktop it is a file that only the player's account may read, encrypted with
// a key that is bound to this device, so that a copied or backed-up folder gives nothing away. A phone keeps
// such things in the key store of its system.
class Credentials : public Singular<Credentials> {
 public:
  explicit Credentials(const Path& folder);

  std::string Get(std::string_view name) const;              // empty if there is none
  void Set(std::string_view name, std::string_view secret);  // written at once; empty: forgotten

 private:
  std::string Key() const;
  void Load();
  void Save() const;

  Path file_;
  Path key_file_;
  std::map<std::string, std::string, std::less<>> secrets_;
};

// Bytes that nobody can guess.
std::string RandomBytes(size_t count);

}  // namespace game
