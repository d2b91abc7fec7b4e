#pragma once

#include <coroutine>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"

namespace game {

class Component;
class RoutineRunner;

// The clocks of one frame. Frame times are constant within a frame and never capped; time stands in double,
// so that it stays exact after days.
struct FrameClock {
  int64_t frame = 0;
  float delta = 0;       // seconds of game time since the last frame
  float real_delta = 0;  // seconds of real time since the last frame
  double time = 0;
  double real_time = 0;  // also counts while the device sleeps
  float scale = 1;
};

// What a routine or a task can await besides tasks. A wait never ends in the frame in which it began, save
// the end of the frame.
struct Wait {
  enum Kind { Nothing, Frame, EndOfFrame, GameTime, RealTime } kind;
  double seconds = 0;
};
inline Wait NextFrame() { return {Wait::Frame}; }
inline Wait EndOfFrame() { return {Wait::EndOfFrame}; }
inline Wait Seconds(double seconds) { return {Wait::GameTime, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::RealTime, seconds}; }

// A coroutine that a runner steps frame by frame: `Routine Blink() { ... co_await Seconds(1); ... }`. It can
// await waits, tasks and other routines.
class [[nodiscard]] Routine {
 public:
  struct promise_type;

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

 private:
  friend class RoutineRun;
  explicit Routine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};

// A started routine: the handle to stop it or to wait for it.
class RoutineRun : public Record {
 public:
  bool Done() const { return done_; }
  void Stop();  // also ends the routine that this one waits for
  // Completes when the routine ends by itself; dropped when it is stopped.
  KXTask<> Finished() { return finished_->Task(); }

  const Ref<Component>& Owner() const { return owner_; }
  const std::string& Name() const { return name_; }

 private:
  friend class RoutineRunner;
  friend struct Routine::promise_type;
  class TaskWaiter;
  RoutineRun(Routine routine, RoutineRunner& runner, Ref<Component> owner, std::string_view name);
  template <class T, class... Args>
  friend Shared<T> MakeShared(Args&&...);

  void Resume();
  void End(bool by_itself);

  Routine routine_;
  RoutineRunner& runner_;
  Ref<Component> owner_;
  std::string name_;
  Shared<KXTaskCompletionSource<>> finished_ = MakeShared<KXTaskCompletionSource<>>();
  Wait wait_ = {Wait::Nothing};
  int64_t begun_ = 0;  // the frame, or the pass over the ends of frames, in which the wait began
  bool on_task_ = false;
  bool stepping_ = false;
  bool done_ = false;
  Shared<RoutineRun> awaited_;  // the routine that this one waits for
};

struct Routine::promise_type {
  Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
  std::suspend_always initial_suspend() { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { throw; }

  std::suspend_always await_transform(Wait wait);
  KXTask<> await_transform(Routine routine);
  template <class T>
  KXTask<T> await_transform(KXTask<T> task) {
    return task;
  }
  std::unique_ptr<Waiter> MakeWaiter();

  RoutineRun* run = nullptr;
};

// Steps routines in the order in which they were started. The scene has one; code may have runners of its
// own.
class RoutineRunner {
 public:
  explicit RoutineRunner(const FrameClock& clock) : clock_(clock) {}
  RoutineRunner(const RoutineRunner&) = delete;
  ~RoutineRunner() { StopAll(); }

  // Runs to the first wait at once, or first steps in the next pass.
  enum class First { Now, NextPass };
  Shared<RoutineRun> Start(Routine routine, First first = First::Now, Ref<Component> owner = {},
                           std::string_view name = "");
  void Tick();     // waits for frames and times
  void TickEnd();  // waits for the end of the frame
  void StopAll();
  template <class Matches>
  void StopWhere(Matches matches) {
    for (size_t i = 0; i < runs_.size(); ++i) {
      const Shared<RoutineRun> run = runs_[i];
      if (!run->Done() && matches(*run)) run->Stop();
    }
  }

 private:
  friend class RoutineRun;
  friend struct Routine::promise_type;
  void DropDone();

  const FrameClock& clock_;
  int64_t ends_ = 0;
  std::vector<Shared<RoutineRun>> runs_;
  bool walking_ = false;
};

}  // namespace game
