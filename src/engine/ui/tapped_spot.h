#pragma once

#include "engine/pointer.h"

namespace game {

// Impatient fingers tap twice and mean what was there the first time. So what appears where the last tap was
// rests for a moment: the second tap neither closes what the first one has opened nor presses what has come,
// but lands on this component's node. A drag is no second tap, and moves what is there now.
class TappedSpot : public Component, public HitTester, public PointerTarget {
 public:
  static void AddTo(World& world);

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2, std::vector<Node*>&) override {}
  void OnDragStart() override;

  void OnWake() override;
  void OnDestroy() override;

 private:
  void NoteTaps();  // after each frame's touches
  void Look();
  PointerHit Beneath(Vec2 point);

  Vec2 spot_;
  Ref<Node> there_;       // the topmost node on the spot
  double tapped_ = -1e9;  // real time
  double rest_ = 0;       // seconds left
  int64_t looked_ = -1;   // frame
  bool looking_ = false;
};

}  // namespace game
