#pragma once

#include <algorithm>
#include <functional>
#include <unordered_map>
#include <vector>

#include "data/derived.h"
#include "engine/base/shared.h"

namespace game {

// The items of a list in an answer; an absent list has none.
template <class T>
const List<T>& ItemsOf(const Shared<List<T>>& list) {
  static const List<T> kEmpty;
  return list ? *list : kEmpty;
}

// Replaces the first item that has the same key, or appends. `key_of` is a member or a function of the
// record.
template <class T, class KeyOf>
void Upsert(std::vector<Shared<T>>& list, Shared<T> item, KeyOf key_of) {
  const auto same = [&](const Shared<T>& other) {
    return std::invoke(key_of, *other) == std::invoke(key_of, *item);
  };
  const auto found = std::find_if(list.begin(), list.end(), same);
  if (found == list.end()) return list.push_back(std::move(item));
  *found = std::move(item);
}

// Which of several entries with the same key an operation means.
enum class Match { First, Last, All };

// A list of the player's things as the server reports them: ordered, and indexed by a key that may repeat.
// `kKeyOf` is a member or a function of the entry, as in Mirror<Email, &Email::key>; an entry keeps its key.
template <class Entry, auto kKeyOf>
class Mirror {
 public:
  using Entries = List<Shared<Entry>>;

  const Entries& All() const { return *entries_; }
  // The list itself, for a payload: it follows later changes until Replace() starts another.
  const Shared<Entries>& Share() const { return entries_; }
  auto begin() const { return All().begin(); }
  auto end() const { return All().end(); }
  size_t size() const { return All().size(); }
  bool empty() const { return All().empty(); }
  const Version& version() const { return version_; }

  // The first entry with the key, or null.
  Shared<Entry> Find(int64_t key) const {
    const auto found = first_.find(key);
    return found == first_.end() ? nullptr : found->second;
  }
  template <class Test>
  Shared<Entry> FindIf(Test test) const {
    const auto found = std::find_if(begin(), end(), [&](const Shared<Entry>& entry) { return test(*entry); });
    return found == end() ? nullptr : *found;
  }
  template <class Test>
  std::vector<Shared<Entry>> Where(Test test) const {
    std::vector<Shared<Entry>> found;
    for (const Shared<Entry>& entry : All()) {
      if (test(*entry)) found.push_back(entry);
    }
    return found;
  }

  void Replace(std::vector<Shared<Entry>> entries) {
    entries_ = MakeShared<Entries>(std::move(entries));
    Index();
    Touch();
  }
  void Append(Shared<Entry> entry) {
    first_.try_emplace(KeyOf(entry), entry);
    entries_->push_back(std::move(entry));
    Touch();
  }
  // Takes the place of the first entry with the same key, or appends.
  void Upsert(Shared<Entry> entry) {
    const Shared<Entry> old = Find(KeyOf(entry));
    if (!old) return Append(std::move(entry));
    *std::find(entries_->begin(), entries_->end(), old) = entry;
    first_[KeyOf(entry)] = entry;
    Touch();
  }
  // Calls `change` with every entry that has the key. Returns whether there was one.
  template <class Change>
  bool Patch(int64_t key, Change change) {
    const Shared<Entry> first = Find(key);
    if (!first) return false;
    if (HasRepeats()) {
      for (const Shared<Entry>& entry : All()) {
        if (KeyOf(entry) == key) change(*entry);
      }
    } else {
      change(*first);
    }
    Touch();
    return true;
  }
  bool Remove(int64_t key, Match match = Match::All) {
    return RemoveIf([key](const Entry& entry) { return std::invoke(kKeyOf, entry) == key; }, match);
  }
  template <class Test>
  bool RemoveIf(Test test, Match match = Match::All) {
    bool removed = false;
    const size_t count = size();
    for (size_t step = 0; step < count && (!removed || match == Match::All); ++step) {
      const size_t at = match == Match::First ? step : count - 1 - step;
      if (!test(*All()[at])) continue;
      RemoveAt(at);
      removed = true;
    }
    return removed;
  }

  // Stable, and linear when only the tail is out of order. `order_of` returns what is compared, such as a
  // tuple.
  template <class OrderOf>
  void SortBy(OrderOf order_of) {
    const auto less = [&](const Shared<Entry>& a, const Shared<Entry>& b) {
      return std::invoke(order_of, *a) < std::invoke(order_of, *b);
    };
    const auto tail = std::is_sorted_until(entries_->begin(), entries_->end(), less);
    if (tail == entries_->end()) return;
    std::stable_sort(tail, entries_->end(), less);
    std::inplace_merge(entries_->begin(), tail, entries_->end(), less);
    if (HasRepeats()) Index();
    Touch();
  }

  // For whoever changes an entry in place.
  void Touch() { version_.Bump(); }

 private:
  static int64_t KeyOf(const Shared<Entry>& entry) { return std::invoke(kKeyOf, *entry); }
  bool HasRepeats() const { return first_.size() != size(); }

  void Index() {
    first_.clear();
    first_.reserve(size());
    for (const Shared<Entry>& entry : All()) first_.try_emplace(KeyOf(entry), entry);
  }
  void RemoveAt(size_t at) {
    const int64_t key = KeyOf(All()[at]);
    entries_->erase(entries_->begin() + at);
    first_.erase(key);
    if (HasRepeats()) {
      const auto next = FindIf([key](const Entry& entry) { return std::invoke(kKeyOf, entry) == key; });
      if (next) first_.emplace(key, next);
    }
    Touch();
  }

  Shared<Entries> entries_ = MakeShared<Entries>();
  std::unordered_map<int64_t, Shared<Entry>> first_;
  Version version_;
};

}  // namespace game
