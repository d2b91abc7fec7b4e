#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/template.h"

namespace game {

// What lies behind scenes of widgets: hills by day, unless the topic of the layout has a scenery of its own.
class Landscape : public Component {
 public:
  void OnWake() override;
  void Show(const Ref<Template>& scenery);  // null: the hills

  Field<Template> scenery{"scenery"};
  // How high above the horizon the ground has to begin, so that nothing stands in a sea or on a wall behind
  // it. 0 leaves it where it is.
  Field<float> groundAt{"groundAt", 0};

 private:
  Field<Node> far_{"far"}, near_{"near"};
  Ref<Template> shown_;
  Ref<Node> view_;
};

}  // namespace game
