#pragma once

#include <functional>

#include "engine/task.h"

namespace game {

// The same load for somebody who may stop wanting it: from then on he counts as gone, so that a change of the
// scene ends the load instead of asking for it again.
template <class T>
KXTask<T> WhileWanted(const KXTask<T>& load, std::function<bool()> wanted) {
  class Handover : public Waiter {
   public:
    Handover(KXTask<T> load, std::function<bool()> wanted)
        : load_(std::move(load)), wanted_(std::move(wanted)) {}
    void Run() override {
      try {
        outcome->TrySetResult(load_.GetResult());
      } catch (...) {
        outcome->TrySetEscaped(std::current_exception());
      }
    }
    bool Alive() const override { return wanted_(); }

    KXTaskProducer<T> outcome;

   private:
    KXTask<T> load_;
    std::function<bool()> wanted_;
  };
  if (load.IsCompleted()) return load;
  auto handover = std::make_unique<Handover>(load, std::move(wanted));
  const KXTask<T> outcome = handover->outcome->Task();
  load.GetSource()->OnCompleted(std::move(handover));
  return outcome;
}

}  // namespace game
