#pragma once

#include <vector>

#include "engine/scene/box_collider.h"

namespace game {

// A component that hears what a `BoxTrigger` on its node, or below it, touches.
class TriggerTarget {
 public:
  virtual void OnTriggerEnter(BoxCollider& other) = 0;
  virtual void OnTriggerStay(BoxCollider& other) = 0;  // with each further step
  virtual void OnTriggerExit(BoxCollider& other) = 0;

 protected:
  ~TriggerTarget() = default;
};

// Marks the box beside it as a trigger: after each fixed step the nearest `TriggerTarget` hears which other
// boxes of its layer it touches, seen from the front. Those above and below that target don't count.
class BoxTrigger : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Update();

  std::vector<Ref<BoxCollider>> touched_;
};

}  // namespace game
