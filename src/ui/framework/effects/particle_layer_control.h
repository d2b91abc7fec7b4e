#pragma once

#include "engine/ui/widget.h"

namespace game {

// Draws the effects at and below its node right above a widget, wherever that one stands in the order.
class ParticleLayerControl : public Component {
 public:
  Field<UIWidget> dependRenderObj{"dependRenderObj"};
  Field<int> renderQueue{"renderQueue", 1};            // above the widget's draw call
  Field<bool> isSupportChild{"isSupportChild", true};  // off: only what is on its own node

  void SetRenderQueue();
  void OnEnable() override { drawn_at_ = -1; }
  void OnLateUpdate() override;

 private:
  int drawn_at_ = -1;  // the widget's place when it was last looked at
};

}  // namespace game
