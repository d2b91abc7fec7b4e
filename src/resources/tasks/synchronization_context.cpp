/*
 * Completes tasks whose condition has come to hold, then runs the calls that other threads posted.
 * The mutex covers only the posted calls, so Watch and Update belong on the same thread.
 */
#include "resources/tasks/synchronization_context.h"

namespace game {

SingleThreadSynchronizationContext& SingleThreadSynchronizationContext::Instance() {
  static SingleThreadSynchronizationContext instance;
  return instance;
}

void SingleThreadSynchronizationContext::Post(std::function<void()> call) {
  if (std::this_thread::get_id() == main_thread_) return call();
  std::lock_guard lock(mutex_);
  posted_.push_back(std::move(call));
  has_posted_ = true;
}

void SingleThreadSynchronizationContext::Watch(Shared<AggregateKXTaskCompletionSource> aggregate) {
  watched_.push_back(std::move(aggregate));
}

void SingleThreadSynchronizationContext::Update() {
  // What a completion adds is looked at in the same pass.
  for (size_t i = 0; i < watched_.size(); ++i) {
    // A copy of the pointer, since a completion may call Watch and make the vector reallocate.
    const auto aggregate = watched_[i];
    Guarded("tasks waited for", [&] { aggregate->Check(); });
  }
  std::erase_if(watched_, [](const auto& aggregate) { return aggregate->IsCompleted(); });

  while (has_posted_) {
    // Swapped out so that the calls run without the lock and other threads can post meanwhile; the
    // loop then fetches those too.
    std::vector<std::function<void()>> calls;
    {
      std::lock_guard lock(mutex_);
      std::swap(calls, posted_);
      has_posted_ = false;
    }
    for (const auto& call : calls) Guarded("posted call", call);
  }
}

}  // namespace game
