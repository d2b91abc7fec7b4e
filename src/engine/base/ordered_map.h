#pragma once

#include <deque>
#include <optional>
#include <unordered_map>
#include <utility>

#include "engine/base/error.h"

namespace game {

// A map that is walked in the order of insertion. Entries may be added and erased during a walk: erased ones
// are skipped, added ones are reached. References to values stay valid until an entry is added.
template <class Key, class T, class Hash = std::hash<Key>>
class OrderedMap {
  using Entry = std::optional<std::pair<const Key, T>>;
  // How many walks are under way. They belong to this map: a copy has none, and being overwritten ends none.
  struct Walks {
    int count = 0;
    Walks() = default;
    Walks(const Walks&) {}
    Walks& operator=(const Walks&) { return *this; }
  };

 public:
  template <class Map, class Item>
  class Walk {
   public:
    explicit Walk(Map* map) : map_(map) {
      if (map_) ++map_->walks_.count;
      Skip();
    }
    Walk(const Walk&) = delete;
    ~Walk() {
      if (map_) --map_->walks_.count;
    }
    Item& operator*() const { return *map_->entries_[at_]; }
    Item* operator->() const { return &**this; }
    Walk& operator++() {
      ++at_;
      Skip();
      return *this;
    }
    bool operator!=(const Walk&) const { return at_ < map_->entries_.size(); }

   private:
    void Skip() {
      while (map_ && at_ < map_->entries_.size() && !map_->entries_[at_]) ++at_;
    }
    Map* map_;
    size_t at_ = 0;
  };
  using Iterator = Walk<OrderedMap, std::pair<const Key, T>>;
  using ConstIterator = Walk<const OrderedMap, const std::pair<const Key, T>>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<std::pair<const Key, T>> items) {
    for (const auto& item : items) Set(item.first, item.second);
  }

  Iterator begin() { return Iterator(this); }
  Iterator end() { return Iterator(nullptr); }
  ConstIterator begin() const { return ConstIterator(this); }
  ConstIterator end() const { return ConstIterator(nullptr); }

  size_t Size() const { return index_.size(); }
  bool Empty() const { return index_.empty(); }
  bool Has(const Key& key) const { return index_.contains(key); }

  T* Find(const Key& key) {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : &entries_[found->second]->second;
  }
  const T* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  T& At(const Key& key) {
    T* found = Find(key);
    if (!found) throw GameError("key not in map");
    return *found;
  }
  const T& At(const Key& key) const { return const_cast<OrderedMap*>(this)->At(key); }

  // The value of the key, made at the end of the order if the key is new.
  T& operator[](const Key& key) {
    if (T* found = Find(key)) return *found;
    Compact();
    entries_.emplace_back(std::in_place, std::piecewise_construct, std::forward_as_tuple(key),
                          std::tuple<>());
    index_.emplace(key, entries_.size() - 1);
    return entries_.back()->second;
  }
  // Overwriting keeps the place in the order.
  T& Set(const Key& key, T value) { return (*this)[key] = std::move(value); }

  bool Erase(const Key& key) {
    const auto found = index_.find(key);
    if (found == index_.end()) return false;
    const size_t at = found->second;
    index_.erase(found);
    entries_[at].reset();
    return true;
  }
  void Clear() {
    index_.clear();
    for (Entry& entry : entries_) entry.reset();
    Compact();
  }

 private:
  // Drops erased entries once they are most of the list and nobody walks it.
  void Compact() {
    if (walks_.count > 0 || entries_.size() < 16 || entries_.size() < index_.size() * 2) return;
    std::deque<Entry> kept;
    for (Entry& entry : entries_) {
      if (!entry) continue;
      index_[entry->first] = kept.size();
      kept.emplace_back(std::in_place, entry->first, std::move(entry->second));
    }
    entries_ = std::move(kept);
  }

  std::deque<Entry> entries_;
  std::unordered_map<Key, size_t, Hash> index_;
  mutable Walks walks_;
};

}  // namespace game
