/*
 * Steps coroutines frame by frame and completes a task when one ends by itself. Start() lists a
 * run; Tick() and TickEnd() walk the list and call Resume(), which runs the coroutine to its next
 * suspension, where await_transform() or MakeWaiter() has noted what it waits for. A run that
 * awaits a task is passed over until its waiter resumes it. Finished runs stay listed until
 * DropDone().
 */
#include "engine/scene/routine.h"

#include "engine/scene/component.h"

namespace game {

// Resumes a routine that awaited a task, unless it was stopped meanwhile.
class RoutineRun::TaskWaiter : public Waiter {
 public:
  explicit TaskWaiter(RoutineRun* run) : run_(run) {}
  void Run() override {
    if (!run_->done_) run_->Resume();
  }
  bool Alive() const override { return !run_->done_; }

 private:
  Shared<RoutineRun> run_;
};

std::suspend_always Routine::promise_type::await_transform(Wait wait) {
  run->wait_ = wait;
  // TickEnd() counts up before it compares: a wait begun at 7 ends in the pass that makes it 8,
  // while one begun during that pass notes 8 and has to wait for 9.
  run->begun_ = wait.kind == Wait::EndOfFrame ? run->runner_.ends_ : run->runner_.clock_.frame;
  return {};
}

KXTask<> Routine::promise_type::await_transform(Routine routine) {
  run->awaited_ = run->runner_.Start(std::move(routine), RoutineRunner::First::Now, run->owner_);
  return run->awaited_->Finished();
}

std::unique_ptr<Waiter> Routine::promise_type::MakeWaiter() {
  run->on_task_ = true;
  return std::make_unique<RoutineRun::TaskWaiter>(run);
}

RoutineRun::RoutineRun(Routine routine, RoutineRunner& runner, Ref<Component> owner, std::string_view name)
    : routine_(std::move(routine)), runner_(runner), owner_(owner), name_(name) {
  routine_.handle_.promise().run = this;
}

void RoutineRun::Resume() {
  // The body may drop the last other reference to this run, for instance by calling StopAll().
  const Shared<RoutineRun> alive(this);
  wait_ = {Wait::Nothing};
  on_task_ = false;
  stepping_ = true;
  const bool fine = Guarded("routine", [this] { routine_.handle_.resume(); });
  stepping_ = false;
  if (done_) {
    routine_ = Routine(nullptr);  // stopped from within
  } else if (!fine || routine_.handle_.done()) {
    End(fine);
  }
}

void RoutineRun::Stop() {
  if (!done_) End(false);
}

void RoutineRun::End(bool by_itself) {
  const Shared<RoutineRun> alive(this);
  done_ = true;
  if (awaited_) awaited_->Stop();
  // A coroutine must not be destroyed while it runs; if it is stopped from within, Resume()
  // destroys it after the step.
  if (!stepping_) routine_ = Routine(nullptr);
  if (by_itself) {
    finished_->TrySetResult();
  } else {
    finished_->Abandon();
  }
}

Shared<RoutineRun> RoutineRunner::Start(Routine routine, First first, Ref<Component> owner,
                                        std::string_view name) {
  const auto run = MakeShared<RoutineRun>(std::move(routine), *this, owner, name);
  runs_.push_back(run);
  if (first == First::Now) run->Resume();
  return run;
}

void RoutineRunner::Tick() {
  walking_ = true;
  for (size_t i = 0; i < runs_.size(); ++i) {
    const Shared<RoutineRun> run = runs_[i];
    if (run->done_ || run->on_task_ || run->wait_.kind == Wait::EndOfFrame) continue;
    if (run->wait_.kind != Wait::Nothing) {
      // The delta of this frame passed before the wait began, so it does not count.
      if (run->begun_ == clock_.frame) continue;
      if (run->wait_.kind == Wait::GameTime) run->wait_.seconds -= clock_.delta;
      if (run->wait_.kind == Wait::RealTime) run->wait_.seconds -= clock_.real_delta;
      // Frame times are floats: their sum may miss a whole number of seconds by a little.
      if (run->wait_.seconds > 1e-6) continue;
    }
    run->Resume();
  }
  walking_ = false;
  DropDone();
}

void RoutineRunner::TickEnd() {
  ++ends_;
  walking_ = true;
  for (size_t i = 0; i < runs_.size(); ++i) {
    const Shared<RoutineRun> run = runs_[i];
    if (!run->done_ && run->wait_.kind == Wait::EndOfFrame && run->begun_ < ends_) run->Resume();
  }
  walking_ = false;
  DropDone();
}

// Erasing during a walk would shift the indices, so it is left to the end of the pass.
void RoutineRunner::DropDone() {
  if (!walking_) std::erase_if(runs_, [](const Shared<RoutineRun>& run) { return run->Done(); });
}

void RoutineRunner::StopAll() {
  StopWhere([](const RoutineRun&) { return true; });
  DropDone();
}

}  // namespace game
