#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>
#include <utility>

namespace game {

// A bounded pool of things that can be used again, the longest unused first.
template <class T>
class MemoryPool {
 public:
  explicit MemoryPool(size_t max_size) : max_size_(max_size) {}

  // A default T if there is none.
  T Alloc() {
    if (objects_.empty()) return T();
    T object = std::move(objects_.front());
    objects_.pop_front();
    return object;
  }
  // False if the pool is full: the caller keeps the object.
  bool Free(T object) {
    if (objects_.size() >= max_size_) return false;
    objects_.push_back(std::move(object));
    return true;
  }
  bool Contains(const T& object) const {
    return std::find(objects_.begin(), objects_.end(), object) != objects_.end();
  }
  void Dispose() { objects_.clear(); }
  size_t Count() const { return objects_.size(); }

 private:
  std::deque<T> objects_;
  size_t max_size_;
};

}  // namespace game
