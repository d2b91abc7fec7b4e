#include "core/waiting.h"

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<BehaviourProxy> kProxyClass;

}  // namespace

void BehaviourProxy::OnUpdate() {
  const Callback<> action = UpdateAction;  // it may replace itself
  action();
}

void BehaviourProxy::OnDestroy() {
  UpdateAction = {};
  std::exchange(OnDestroyAction, {})();
}

}  // namespace game
