/*
 * Numbers each request, so that a late end cannot clear a newer mark.
 */
#include "data/under_way.h"

namespace game {

RequestEnded UnderWay::Begin(int64_t key, std::function<void()> failed) {
  const uint64_t number = (*marks_)[key] = ++begun_;
  return [weak = std::weak_ptr(marks_), key, number, failed = std::move(failed)](const RequestEnd& end) {
    const auto marks = weak.lock();
    if (!marks) return;
    const auto mark = marks->find(key);
    if (mark == marks->end() || mark->second != number) return;
    // Cleared before `failed` runs, so that it can begin the same key again.
    marks->erase(mark);
    if (end != RequestEnd::Done && failed) failed();
  };
}

}  // namespace game
