#pragma once

#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace game {

class Node;
struct PointerTouch;
struct Touch;

// Keeps a finger that taps on from pressing what it hasn't seen yet. A tap that opens or closes a panel, or
// the show that it has begun, brings other things under the finger. So the spot of the last tap is watched,
// and whatever comes there is new:
//
// 1. Nothing new can be tapped in its first 0.4 s, only dragged.
// 2. Buttons and the rows of lists take no quick taps, less than 0.4 s apart, while it is new, for 2 s.
// 3. What spends something takes none however long they go on, and in those 2 s none less than 0.8 s apart:
//    so people tap to hurry a show. Wherever the finger is, it also has to be there for half a second first.
//    What orders something for money wants a pause of 0.8 s, however long they go on.
// 4. What the last tap has pressed itself is no longer new when its request is over. It only takes no quick
//    tap in the first 0.4 s, and none at all if it spends: one may have been free, and the next cost gems.
//
// What takes no tap stays as new as it was. The back key ends all this. And a first tap means what it has
// pressed, even if something comes up there before the finger lifts.
class TappedSpot {
 public:
  // Whether the tap that is being handled comes too soon: for a button or a row, for what spends something
  // and has appeared at this real time, and for an order for money. Who asks does nothing then.
  static bool IsTooSoon();
  static bool IsTooSoonToSpend(double appeared_at = kLongAgo);
  static bool IsTooSoonToOrder();
  static inline bool minds_haste = true;  // off: it is never too soon, for tests

  bool GoesOn(Vec2 point) const;  // a tap there, from the last one

  // For the pointer.
  bool IsTooNew(Vec2 point) const;               // what lies there, for any tap
  bool Means(const PointerTouch& touch) const;   // what it has pressed
  void Watch();                                  // before each frame's touches
  void Note(const Touch& touch, bool is_heard);  // that has ended

 private:
  static constexpr double kLongAgo = -1e9;
  struct Tap {
    Vec2 place;
    double at = kLongAgo;  // real time
  };
  bool Ignores(bool is_too_soon);  // if the finger is there
  bool IsStrange() const;          // the player hasn't seen yet what lies there
  double SinceTapThere() const;

  Tap last_;                   // of all, also of those that did nothing
  Tap spot_;                   // the last one that did something
  Ref<Node> pressed_;          // by that one
  Ref<Node> topmost_;          // what lies there now
  double came_at_ = kLongAgo;  // real time
  bool is_back_ = false;       // from the request of that tap
  bool is_ignored_ = false;    // the tap that is being handled
};

}  // namespace game
