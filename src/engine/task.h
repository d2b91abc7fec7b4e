#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/ref.h"
#include "engine/base/shared.h"

namespace game {

enum class AwaiterStatus : int32_t { Pending, Succeeded, Faulted, Canceled };

// What awaiting a cancelled task throws.
class TaskCanceled : public GameError {
 public:
  TaskCanceled() : GameError("the operation was cancelled") {}
};

// Whatever goes on when a task completes. Destroyed without being run, it is dropped.
class Waiter {
 public:
  virtual ~Waiter() = default;
  virtual void Run() = 0;
  virtual bool Alive() const { return true; }  // whether running it still reaches somebody
};

// The part of a completion source that does not depend on its result. Completing runs the waiters inside the
// call, in the order in which they came.
class TaskSource : public Record {
 public:
  TaskSource() = default;
  ~TaskSource() override;  // a failure that nobody awaited reaches the log

  AwaiterStatus Status() const { return status_; }
  bool IsCompleted() const { return status_ != AwaiterStatus::Pending; }

  // The Set forms throw where the Try forms return false: the task was completed already.
  bool TrySetException(std::exception_ptr error) {
    return Complete(AwaiterStatus::Faulted, std::move(error));
  }
  void SetException(std::exception_ptr error) { Require(TrySetException(std::move(error))); }
  // With an error, awaiting throws that one.
  bool TrySetCanceled(std::exception_ptr error = nullptr) {
    return Complete(AwaiterStatus::Canceled, std::move(error));
  }
  // An escaped TaskCanceled cancels, anything else is a failure.
  bool TrySetEscaped(std::exception_ptr error);
  // The producer is gone: whoever waits is dropped, never resumed. Breaks the circle between a waiting frame
  // and the task that it holds.
  void Abandon();
  // Somebody waited, and all of them are gone: a result would reach nobody.
  bool Deserted() const;

  // Throws the failure again, and while the task is pending.
  void GetResult();

  // Runs at once if the task is completed already.
  void OnCompleted(std::unique_ptr<Waiter> waiter);
  void OnCompleted(std::function<void()> call);

 protected:
  bool Complete(AwaiterStatus status, std::exception_ptr error);
  static void Require(bool completed);

 private:
  AwaiterStatus status_ = AwaiterStatus::Pending;
  bool observed_ = false;
  std::exception_ptr error_;
  std::vector<std::unique_ptr<Waiter>> waiters_;
};

template <class T = void>
class KXTask;

// The producer's end of a task.
template <class T = void>
class KXTaskCompletionSource : public TaskSource {
 public:
  KXTask<T> Task();
  bool TrySetResult(T value) {
    if (IsCompleted()) return false;
    value_ = std::move(value);
    return Complete(AwaiterStatus::Succeeded, nullptr);
  }
  void SetResult(T value) { Require(TrySetResult(std::move(value))); }
  const T& GetResult() {
    TaskSource::GetResult();
    return *value_;
  }

 private:
  std::optional<T> value_;
};

template <>
class KXTaskCompletionSource<void> : public TaskSource {
 public:
  KXTask<void> Task();
  bool TrySetResult() { return Complete(AwaiterStatus::Succeeded, nullptr); }
  void SetResult() { Require(TrySetResult()); }
};

namespace detail {

// The waiting side of a coroutine. One that is a member of a scene object belongs to it: once the object is
// destroyed, or the Scope() that it offers has ended, the coroutine is dropped instead of resumed.
struct TaskFrame {
  Ref<Object> owner;
  bool owned = false;
  std::coroutine_handle<> handle;

  TaskFrame() = default;
  template <class Self, class... Rest>
  explicit TaskFrame(Self& self, Rest&...) {
    if constexpr (requires { owner = &self.Scope(); }) {
      owner = &self.Scope();
      owned = true;
    } else if constexpr (std::is_base_of_v<Object, Self>) {
      owner = static_cast<Object*>(&self);
      owned = true;
    }
  }
};

class FrameWaiter : public Waiter {
 public:
  FrameWaiter(TaskFrame& frame, const TaskSource& outcome) : frame_(&frame), outcome_(outcome) {}
  ~FrameWaiter() override {
    if (frame_) frame_->handle.destroy();
  }
  void Run() override {
    if (!OwnerLives()) return;
    std::exchange(frame_, nullptr)->handle.resume();
  }
  bool Alive() const override { return OwnerLives() && !outcome_.Deserted(); }

 private:
  bool OwnerLives() const { return !frame_->owned || frame_->owner; }

  TaskFrame* frame_;
  const TaskSource& outcome_;
};

}  // namespace detail

// A completion source that is abandoned when the last copy goes. For callbacks that may never be run.
template <class T = void>
class KXTaskProducer {
 public:
  KXTaskCompletionSource<T>* operator->() const { return held_->source.Get(); }

 private:
  struct Held {
    Shared<KXTaskCompletionSource<T>> source = MakeShared<KXTaskCompletionSource<T>>();
    ~Held() { source->Abandon(); }
  };
  std::shared_ptr<Held> held_ = std::make_shared<Held>();
};

struct Wait;
KXTask<void> WaitInScene(Wait wait);

// The one awaitable type: the outcome of something that may take frames. A coroutine that returns it starts
// at once; awaiting a completed task goes on without a pause, any other resumes inside the completing call.
template <class T>
class KXTask {
 public:
  // A task without a result may stand for one with a result.
  using Source = std::conditional_t<std::is_void_v<T>, TaskSource, KXTaskCompletionSource<T>>;
  struct promise_type;

  // A task that is completed already.
  KXTask() requires std::is_void_v<T>
  = default;
  template <class U>
  requires(!std::is_void_v<T> && std::is_convertible_v<U, T> && !std::is_same_v<std::decay_t<U>, KXTask>)
      KXTask(U&& result)
      : direct_(std::forward<U>(result)) {}
  explicit KXTask(Shared<Source> source) : source_(std::move(source)) {}
  template <class U>
  requires(std::is_void_v<T> && !std::is_void_v<U>) KXTask(const KXTask<U>& task)
      : source_(task.GetSource()) {}
  static KXTask FromException(std::exception_ptr error) {
    const auto source = MakeShared<KXTaskCompletionSource<T>>();
    source->TrySetException(std::move(error));
    return KXTask(source);
  }
  static KXTask FromCanceled() {
    static const auto source = [] {
      auto canceled = MakeShared<KXTaskCompletionSource<T>>();
      canceled->TrySetCanceled();
      return canceled;
    }();
    return KXTask(source);
  }

  AwaiterStatus Status() const { return source_ ? source_->Status() : AwaiterStatus::Succeeded; }
  bool IsCompleted() const { return !source_ || source_->IsCompleted(); }
  // The result, or the failure thrown again. Throws while the task is pending.
  decltype(auto) GetResult() const {
    if constexpr (std::is_void_v<T>) {
      if (source_) source_->GetResult();
    } else {
      return source_ ? source_->GetResult() : *direct_;
    }
  }
  template <class F>
  void OnCompleted(F call) const {
    if (source_) {
      source_->OnCompleted(std::function<void()>(std::move(call)));
    } else {
      call();
    }
  }
  const Shared<Source>& GetSource() const { return source_; }
  // Over the same source, or both without one and with equal results.
  bool operator==(const KXTask& other) const {
    if constexpr (!std::is_void_v<T>) {
      if (!source_ && !other.source_) return *direct_ == *other.direct_;
    }
    return source_ == other.source_;
  }

  // The awaiter protocol.
  bool await_ready() const { return IsCompleted(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) const {
    source_->OnCompleted(handle.promise().MakeWaiter());
  }
  T await_resume() const { return GetResult(); }

 private:
  struct Nothing {};
  Shared<Source> source_;
  std::optional<std::conditional_t<std::is_void_v<T>, Nothing, T>> direct_;
};

namespace detail {

template <class T>
struct TaskPromise : TaskFrame {
  using Source = KXTaskCompletionSource<T>;
  using TaskFrame::TaskFrame;
  ~TaskPromise() {
    if (source) source->Abandon();  // destroyed half-way
  }

  KXTask<T> get_return_object() { return KXTask<T>(source); }
  std::suspend_never initial_suspend() { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
  std::unique_ptr<Waiter> MakeWaiter() { return std::make_unique<FrameWaiter>(*this, *source); }

  template <class Awaited>
  decltype(auto) await_transform(Awaited&& awaited) {
    if constexpr (std::is_same_v<std::decay_t<Awaited>, Wait>) {
      return WaitInScene(awaited);
    } else {
      return std::forward<Awaited>(awaited);
    }
  }

  Shared<Source> source = MakeShared<Source>();
  std::exception_ptr error;
};

// Ends the frame first and resumes the waiters then, so that they find its guards released.
template <class Promise>
struct FinishTask {
  bool await_ready() noexcept { return false; }
  void await_suspend(std::coroutine_handle<Promise> handle) noexcept {
    auto source = std::move(handle.promise().source);
    auto error = std::move(handle.promise().error);
    auto result = std::move(handle.promise().result);
    handle.destroy();
    Guarded("end of a task", [&] {
      if (error) {
        source->TrySetEscaped(error);
      } else if constexpr (requires { source->TrySetResult(); }) {
        source->TrySetResult();
      } else {
        source->TrySetResult(std::move(*result));
      }
    });
  }
  void await_resume() noexcept {}
};

}  // namespace detail

template <class T>
struct KXTask<T>::promise_type : detail::TaskPromise<T> {
  template <class... Arguments>
  explicit promise_type(Arguments&... arguments) : detail::TaskPromise<T>(arguments...) {
    this->handle = std::coroutine_handle<promise_type>::from_promise(*this);
  }
  void return_value(T value) { result = std::move(value); }
  detail::FinishTask<promise_type> final_suspend() noexcept { return {}; }
  std::optional<T> result;
};

template <>
struct KXTask<void>::promise_type : detail::TaskPromise<void> {
  template <class... Arguments>
  explicit promise_type(Arguments&... arguments) : detail::TaskPromise<void>(arguments...) {
    handle = std::coroutine_handle<promise_type>::from_promise(*this);
  }
  void return_void() {}
  detail::FinishTask<promise_type> final_suspend() noexcept { return {}; }
  int result = 0;
};

template <class T>
KXTask<T> KXTaskCompletionSource<T>::Task() {
  return KXTask<T>(Shared<KXTaskCompletionSource>(this));
}
inline KXTask<void> KXTaskCompletionSource<void>::Task() {
  return KXTask<void>(Shared<KXTaskCompletionSource>(this));
}

}  // namespace game
