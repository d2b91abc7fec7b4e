#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/random.h"

namespace game {

// The names under which code asks for sounds. Several recordings of one thing share a name: each time another
// one is heard.
class SoundList {
 public:
  struct Entry {
    std::string file;  // the asset's name
    bool loop = false;
  };

  // Reads the list that lies beside the sounds. Throws GameError.
  explicit SoundList(std::string_view json);

  // Null for an unknown name.
  const Entry* Pick(std::string_view name);
  // All recordings, for loading them ahead.
  std::span<const Entry> Recordings(std::string_view name) const;

 private:
  struct Choice {
    std::vector<Entry> entries;
    size_t last = 0;
  };
  std::map<std::string, Choice, std::less<>> choices_;
  Random random_;
};

}  // namespace game
