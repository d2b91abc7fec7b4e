#include "core/main_thread.h"

#include "engine/scene/world.h"

namespace game {
namespace {

Routine CallAfter(float seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  action();
}

}  // namespace

Shared<RoutineRun> CoroutineManager::StartCoroutine(Routine ie) {
  return World::Current().Routines().Start(std::move(ie), RoutineRunner::First::NextPass);
}

void CoroutineManager::StopCoroutine(const Shared<RoutineRun>& ie) {
  if (ie && !ie->Done()) ie->Stop();
}

void Loom::QueueOnMainThread(std::function<void()> action, float time) {
  World& world = World::Current();
  if (time == 0) return world.Post(std::move(action));
  // The clock belongs to the main thread, so the wait begins there, less the frame that it took to arrive.
  world.Post([&world, time, action = std::move(action)] {
    const float left = time - world.Clock().delta;
    if (left <= 0) return action();
    world.Routines().Start(CallAfter(left, action));
  });
}

}  // namespace game
