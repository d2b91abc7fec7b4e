#include "core/main_thread.h"

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<BehaviourProxy> kProxyClass;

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

void BehaviourProxy::OnUpdate() {
  const Callback<> action = UpdateAction;  // it may replace itself
  action();
}

void BehaviourProxy::OnDestroy() {
  UpdateAction = {};
  std::exchange(OnDestroyAction, {})();
}

}  // namespace game
