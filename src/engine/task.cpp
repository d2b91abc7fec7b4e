/*
 * Moves a task source from pending to one final status and passes that on to its waiters. Plain
 * callbacks are wrapped as waiters, so they share one list with coroutines; Complete empties the
 * list by running it, Abandon by destroying it. GetResult turns the status back into a return or a
 * throw and marks a failure as seen, which the destructor checks.
 */
#include "engine/task.h"

#include <algorithm>

#include "engine/task_values.h"

namespace game {
namespace {

class CallWaiter : public Waiter {
 public:
  explicit CallWaiter(std::function<void()> call) : call_(std::move(call)) {}
  void Run() override { call_(); }

 private:
  std::function<void()> call_;
};

}  // namespace

std::string ToString(AwaiterStatus status) {
  constexpr std::string_view kNames[] = {"(Pending)", "()", "(Faulted)", "(Canceled)"};
  return std::string(kNames[static_cast<size_t>(status)]);
}

TaskSource::~TaskSource() {
  if (status_ != AwaiterStatus::Faulted || observed_) return;
  Guarded("task that nobody awaited", [this] { std::rethrow_exception(error_); });
}

bool TaskSource::Complete(AwaiterStatus status, std::exception_ptr error) {
  if (IsCompleted()) return false;
  // A waiter may release the last outside reference to this source, so this one keeps it alive
  // until the loop ends.
  const Shared<TaskSource> alive(this);
  status_ = status;
  error_ = std::move(error);
  // The status is set and the list taken out first: a waiter that calls OnCompleted from inside
  // the loop runs at once and leaves the vector under iteration alone.
  for (auto& waiter : std::exchange(waiters_, {})) {
    Guarded("waiter of a task", [&] { waiter->Run(); });
  }
  return true;
}

void TaskSource::Abandon() {
  if (IsCompleted()) return;
  const Shared<TaskSource> alive(this);
  status_ = AwaiterStatus::Canceled;
  // Destroying a FrameWaiter destroys its suspended coroutine frame, which may hold a reference to
  // this source.
  std::exchange(waiters_, {}).clear();
}

void TaskSource::OnCompleted(std::unique_ptr<Waiter> waiter) {
  if (IsCompleted()) {
    waiter->Run();
  } else {
    waiters_.push_back(std::move(waiter));
  }
}

void TaskSource::OnCompleted(std::function<void()> call) {
  OnCompleted(std::make_unique<CallWaiter>(std::move(call)));
}

bool TaskSource::TrySetEscaped(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const TaskCanceled&) {
    return TrySetCanceled(error);
  } catch (...) {
    return TrySetException(error);
  }
}

bool TaskSource::Deserted() const {
  return !waiters_.empty() &&
         std::none_of(waiters_.begin(), waiters_.end(), [](const auto& waiter) { return waiter->Alive(); });
}

void TaskSource::GetResult() {
  if (status_ == AwaiterStatus::Succeeded) return;
  if (status_ == AwaiterStatus::Pending) {
    throw GameError(
        "KXTask does not allow call GetResult directly when task not completed. Please use 'await'.");
  }
  observed_ = true;
  if (error_) std::rethrow_exception(error_);
  throw TaskCanceled();
}

void TaskSource::Require(bool completed) {
  if (!completed) throw GameError("TaskT_TransitionToFinal_AlreadyCompleted");
}

}  // namespace game
