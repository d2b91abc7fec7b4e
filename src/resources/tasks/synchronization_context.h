#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/task.h"

namespace game {

// A task that completes once its condition holds. The condition is looked at once a frame.
class AggregateKXTaskCompletionSource : public KXTaskCompletionSource<> {
 public:
  explicit AggregateKXTaskCompletionSource(std::function<bool()> holds) : holds_(std::move(holds)) {}
  void Check() {
    if (holds_()) TrySetResult();
  }

 private:
  std::function<bool()> holds_;
};

// The main thread's place for what waits on several tasks, and for calls from other threads. The resource
// manager updates it once a frame.
class SingleThreadSynchronizationContext {
 public:
  // Made at its first use, which decides what the main thread is.
  static SingleThreadSynchronizationContext& Instance();

  // Runs the call at once on the main thread; from another thread at the next update, in order.
  void Post(std::function<void()> call);
  void Watch(Shared<AggregateKXTaskCompletionSource> aggregate);
  void Update();

 private:
  SingleThreadSynchronizationContext() = default;

  const std::thread::id main_thread_ = std::this_thread::get_id();
  std::vector<Shared<AggregateKXTaskCompletionSource>> watched_;
  std::mutex mutex_;
  std::vector<std::function<void()>> posted_;
  std::atomic<bool> has_posted_ = false;  // spares most frames the lock
};

}  // namespace game
