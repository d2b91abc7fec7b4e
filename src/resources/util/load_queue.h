#pragma once

#include <algorithm>
#include <vector>

#include "resources/load_priority.h"

namespace game {

// What is waited for, most urgent first and otherwise in the order in which it came. Info is a plain record
// with Priority and Done. Entries may be added and all be cleared while the queue is walked: added ones join
// after the walk, and the entry at hand stays valid until then.
template <class Info>
class LoadQueue {
 public:
  // Returns the entry. It may move when the next one is added.
  Info& Add(Info info) {
    if (walking_) return added_.emplace_back(std::move(info));
    sorted_ = false;
    return entries_.emplace_back(std::move(info));
  }
  void Clear() {
    added_.clear();
    // The step under way still uses its entry.
    if (walking_ && !entries_.empty()) dropped_ = std::exchange(entries_, {});
    entries_.clear();
  }
  void SortAgain() { sorted_ = false; }
  bool Walking() const { return walking_; }

  // Calls step(entry) until it returns false; then entries that are done leave.
  template <class Step>
  void Walk(Step step) {
    if (walking_) return;
    if (!std::exchange(sorted_, true)) {
      std::stable_sort(entries_.begin(), entries_.end(),
                       [](const Info& a, const Info& b) { return a.Priority > b.Priority; });
    }
    walking_ = true;
    for (size_t i = 0; i < entries_.size(); ++i) {
      if (!step(entries_[i])) break;
    }
    walking_ = false;
    dropped_.clear();
    std::erase_if(entries_, [](const Info& info) { return info.Done; });
    if (added_.empty()) return;
    std::move(added_.begin(), added_.end(), std::back_inserter(entries_));
    added_.clear();
    sorted_ = false;
  }

  // The first entry that matches, also among those just added; null if there is none.
  template <class Matches>
  Info* Find(Matches matches) {
    for (auto* list : {&entries_, &added_}) {
      const auto found = std::find_if(list->begin(), list->end(), matches);
      if (found != list->end()) return &*found;
    }
    return nullptr;
  }
  template <class Call>
  void ForEach(Call call) {
    for (auto* list : {&entries_, &added_}) std::for_each(list->begin(), list->end(), call);
  }
  size_t Count() const { return entries_.size() + added_.size(); }

 private:
  std::vector<Info> entries_;
  std::vector<Info> added_;
  std::vector<Info> dropped_;
  bool walking_ = false;
  bool sorted_ = true;
};

}  // namespace game
