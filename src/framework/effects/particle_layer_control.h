#pragma once

#include <vector>

#include "engine/draw/material.h"
#include "engine/ui/widget.h"

namespace game {

class Drawable;

// Draws the effects at and below its node right above a widget, wherever that one stands in the order. They
// are clipped and faded like the widget.
class ParticleLayerControl : public Component {
 public:
  Field<UIWidget> dependRenderObj{"dependRenderObj"};
  Field<int> renderQueue{"renderQueue", 1};              // above the widget's draw call
  Field<int> defaultQueue{"defaultQueue", kUsualQueue};  // without a widget
  Field<bool> runOnlyOnce{"runOnlyOnce", true};          // off: looks for new effects in every frame
  Field<bool> isSupportChild{"isSupportChild", true};    // off: only what is on its own node

  void Follow(const Ref<UIWidget>& widget);
  void SetRenderQueue();

  void OnWake() override;
  void OnEnable() override { stale_ = true; }

 private:
  void AfterLayout();

  std::vector<Ref<Drawable>> effects_;
  std::pair<int, int> followed_;  // sorting order and render queue
  bool stale_ = true;
};

// An invisible widget with a draw call of its own: what follows it is drawn exactly where it stands in the
// tree.
class UIEffectLayer : public UIWidget {
 public:
  void OnWake() override { SetMeasured(false); }

 protected:
  void Fill(Quads& quads, const Matrix&) const override { quads.resize(quads.size() + 4); }
};

}  // namespace game
