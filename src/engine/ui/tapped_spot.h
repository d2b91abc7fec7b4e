#pragma once

#include "engine/pointer.h"

namespace game {

// Whether two taps are one impatient finger's.
inline bool IsSameSpot(Vec2 first, Vec2 second) {
  constexpr float kRadius = 40;
  return (second - first).Length() <= kRadius;
}

// Keeps a double tap from pressing something that the player hasn't seen yet. When the first tap opens or
// closes a panel, other buttons appear under the finger, and the second tap would press one of them. So for a
// moment after something new has appeared where the last tap was, this component's node takes the taps there,
// and nothing happens. Only a drag goes through to what lies there now.
//
// Whoever taps on and on to hurry a show means nothing that comes after it. What spends something therefore
// asks whether a tap only goes on from those before, until the finger has paused or the player has seen it.
// All other buttons, and the rows of lists, ask for a shorter pause, which only an impatient finger leaves
// out. Without even that pause nothing is ever spent.
//
// A first tap means what it has pressed, even if something comes up there before the finger lifts.
class TappedSpot : public Component, public HitTester, public PointerTarget {
 public:
  static void AddTo(World& world);
  // Whether the tap that is being handled goes on from those that were meant for what lay there before. To be
  // asked by what then does nothing.
  static bool GoesOn();
  static bool GoesOnQuickly();  // the same without even a short pause
  // Whether the tap before this one, somewhere else, has brought up what is here since then. Whoever buys one
  // thing after the other knows what he is asked, and the finger has moved there on purpose.
  static bool Awaits(double appeared_at);

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2, std::vector<Node*>&) override {}
  void OnDragStart() override;

  void OnWake() override;
  void OnDestroy() override;

 private:
  void ClickCovered(const PointerTouch& touch);
  static bool GoesOnWithin(double pause, double seen, double rest);
  bool IsBack() const;
  void NoteTaps();                 // after each frame's touches
  void GuardWhatIsNew();           // starts the guard if something else lies on the spot than before
  PointerHit Beneath(Vec2 point);  // as if this component weren't there

  Vec2 spot_;                // where the last tap was
  double tapped_at_ = -1e9;  // real time
  double last_tap_ = -1e9;   // the same, also of those there that did nothing
  Vec2 last_place_;          // of any tap, wherever it was
  double last_anywhere_ = -1e9;
  Ref<Node> pressed_;             // by the last tap; null if something covered it before the finger lifted
  Ref<Node> topmost_;             // the node that the spot showed when it was last checked
  int64_t checked_frame_ = -1;    // a frame checks once
  double new_for_ = 1e9;          // seconds since something new has come there
  bool was_covered_ = false;      // what the last finger had come down on
  bool changed_nothing_ = false;  // the tap that is being handled
  bool looks_beneath_ = false;
};

}  // namespace game
