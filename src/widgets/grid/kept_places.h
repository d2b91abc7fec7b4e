#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

namespace game {

// Where the entries of a list have stood since the player came to it. What is sold out or collected meanwhile
// stays there: otherwise the next thing, which may cost money, would come under the finger.
class KeptPlaces {
 public:
  template <class Entry, class Id>
  void Arrange(std::vector<Entry>& entries, Id id) {
    std::ranges::stable_sort(entries, {}, [&](const Entry& entry) {
      return std::ranges::find(ids_, std::invoke(id, entry)) - ids_.begin();
    });
    for (const Entry& entry : entries) {
      if (std::ranges::find(ids_, std::invoke(id, entry)) == ids_.end())
        ids_.push_back(std::invoke(id, entry));
    }
  }
  void Forget() { ids_.clear(); }

 private:
  std::vector<int64_t> ids_;
};

}  // namespace game
