#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/blocker.h"
#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/pointer.h"
#include "engine/ui/panel.h"

namespace game {

class Camera;
class World;

// Keeps all panels in order, brings them up to date before each frame, and knows what lies under a finger.
// There is one beside each world.
class UISystem : public Object, public Singular<UISystem>, public HitTester {
 public:
  explicit UISystem(World& world);
  ~UISystem() override;

  // Brings layouts, places and draw calls up to date at once, as happens before each frame.
  void Refresh();
  // Visible ones, lowest first, as they were last drawn.
  const std::vector<UIPanel*>& Panels() const { return sorted_; }

  // Where the touch that is being handled meets the plane of a node, as a point of the world.
  static std::optional<Vec3> TouchedPoint(const Node& plane);
  // The upright rectangle around a widget on the logical screen; null if no camera sees it.
  static std::optional<Rect> RectOnScreen(const UIWidget& widget);

  // Called when the size of the logical screen has changed.
  Signal<> screenResized;
  Blocker drags;  // while it is held, fingers and the wheel move no scroll view

  PointerHit HitAt(Vec2 point) override { return Search(point, nullptr); }
  void AllAt(Vec2 point, std::vector<Node*>& hits) override { Search(point, &hits); }

 private:
  friend class UIPanel;

  void FitScreen();
  void Follow();
  PointerHit Search(Vec2 point, std::vector<Node*>* all);

  World& world_;
  std::vector<UIPanel*> panels_;  // all that run
  std::vector<UIPanel*> sorted_;
  std::vector<Ref<UIWidget>> resized_;
  uint64_t last_opened_ = 0;
  Vec2 screen_;
};

}  // namespace game
