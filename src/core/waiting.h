#pragma once

#include "engine/scene/component.h"

namespace game {

// Lets code without a component of its own follow a node's frames and its end. It waits for such code.
class BehaviourProxy : public Component {
 public:
  Callback<> UpdateAction;
  Callback<> OnDestroyAction;

  void OnUpdate() override;
  void OnDestroy() override;
};

}  // namespace game
