#pragma once

#include "engine/pointer.h"

namespace game {

// Whether two taps are one impatient finger's.
inline bool IsSameSpot(Vec2 first, Vec2 second) {
  constexpr float kRadius = 40;
  return (second - first).Length() <= kRadius;
}

// Keeps a finger that taps on from pressing what it hasn't seen yet. The tap that opens or closes a panel, or
// the show that it has begun, brings other buttons under the finger.
//
// The spot is where the last tap was that did something. Whatever has come there since then is new:
//
// 1. Nothing new takes a tap in its first 0.4 s. This component's node takes it instead, and only a drag goes
//    through.
// 2. Buttons and the rows of lists ignore a tap that follows another within 0.4 s, until the player has had
//    2 s to see them.
// 3. What spends something ignores such a tap however long they go on, and in those 2 s also one that follows
//    another within 0.8 s. So people tap to hurry a show, and mean nothing that comes after it.
// 4. What the last tap has pressed isn't new if a request has covered it for less than a second. It only
//    ignores the second of two quick taps; if it spends something, any in its first 0.4 s.
//
// What ignores a tap stays as new as it was. The back key ends all this. A first tap means what it has
// pressed, even if something comes up there before the finger lifts.
class TappedSpot : public Component, public HitTester, public PointerTarget {
 public:
  static void AddTo(World& world);
  // Whether the tap that is being handled goes on from those that were meant for what lay there before. To be
  // asked by what then does nothing: by what spends something, and by other buttons and rows.
  static bool GoesOn() { return Ignores(Target::Spender); }
  static bool GoesOnQuickly() { return Ignores(Target::Button); }
  // Whether the tap before this one, somewhere else, has brought up what is here since then. Whoever buys one
  // thing after the other knows what he is asked, and the finger has moved there on purpose.
  static bool Awaits(double appeared_at);

  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2, std::vector<Node*>&) override {}
  void OnDragStart() override;

  void OnWake() override;
  void OnDestroy() override;

 private:
  enum class Target { Any, Button, Spender };
  struct Tap {
    Vec2 place;
    double at = -1e9;  // real time
  };

  static bool Ignores(Target target);
  bool IsTooSoonFor(Target target) const;
  bool IsBack() const;
  double SinceTapThere() const;

  void HandleTap(const PointerTouch& touch);
  void NoteTaps();                 // after each frame's touches
  void NoteWhatIsNew();            // on the spot
  PointerHit Beneath(Vec2 point);  // as if this component weren't there

  Tap last_;                    // of all, also of those that did nothing
  Tap spot_;                    // the last one that did something
  Ref<Node> pressed_;           // by that; null if something covered it before the finger lifted
  Ref<Node> topmost_;           // the node that the spot showed when it was last checked
  int64_t checked_frame_ = -1;  // a frame checks once
  double new_for_ = 1e9;        // seconds since something new has come there
  // Of the tap that is being handled.
  Ref<Node> clicked_;
  bool is_ignored_ = false;
  bool looks_beneath_ = false;
};

}  // namespace game
