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

 private:
  Field<Node> far_{"far"}, near_{"near"};
  Ref<Template> shown_;
  Ref<Node> view_;
};

}  // namespace game
