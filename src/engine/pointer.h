#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/blocker.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/input.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/tapped_spot.h"

namespace game {

// What a component implements to hear of the pointer. Every component of the touched node is notified,
// disabled ones too; nothing goes up to the parents. One touch brings, in this order:
//   press(true), drag start, drag, drag over and out, drag end, press(false), click
// Drag end and release reach the pressed node wherever the finger is. A drag is never followed by a click.
class PointerTarget {
 public:
  virtual void OnPress(bool /*pressed*/) {}
  virtual void OnClick() {}
  virtual void OnLongPress() {}  // held still for a second
  virtual void OnDragStart() {}
  virtual void OnDrag(Vec2 /*delta*/) {}
  virtual void OnDragEnd() {}
  // Something dragged came over this node or left it.
  virtual void OnDragOver(Node& /*dragged*/) {}
  virtual void OnDragOut(Node& /*dragged*/) {}
  virtual void OnHover(bool /*over*/) {}  // the mouse, with no button down
  virtual void OnScroll(float /*wheel*/) {}
  // The last pressed node is the selected one; text fields take the keys while they are.
  virtual void OnSelect(bool /*selected*/) {}

 protected:
  ~PointerTarget() = default;
};

// How far a touch may wander before it drags, in points of the logical screen. A finger is less steady than
// the mouse, whose touches have negative ids.
constexpr float DragSlack(int32_t touch) { return touch < 0 ? 4 : 18; }

// What one touch does. Handlers may set the objects: so a running drag is handed to a copy.
struct PointerTouch : Record {
  int32_t id = 0;
  Vec2 position;
  Vec2 delta;
  Vec2 total;             // the way since it came down
  Ref<Component> camera;  // that sees the pressed node
  Ref<Node> last;         // the node that a drag was over a frame ago
  Ref<Node> current;      // under the finger now
  Ref<Node> pressed;
  Ref<Node> dragged;
  double since = 0;  // real time of the press
  bool dragging = false;
  bool clicks = true;  // off: lifting it is no click, for example because it only stopped a rolling list
  bool held_long = false;
  bool is_too_new = false;  // what lies there can't be tapped yet, and only hears a drag
};

struct PointerHit {
  Node* node = nullptr;
  Component* camera = nullptr;
};

// Knows what lies under a point of the logical screen.
class HitTester {
 public:
  virtual ~HitTester() = default;
  // The topmost node that takes touches there, or null.
  virtual PointerHit HitAt(Vec2 point) = 0;
  // All of them, topmost first.
  virtual void AllAt(Vec2 point, std::vector<Node*>& hits) = 0;
};

// Turns the touches of each frame into messages to the nodes under them.
class PointerEvents : public Object, public Singular<PointerEvents> {
 public:
  PointerEvents(World& world, Input& input);

  // Asked in the order in which they came, until one finds something.
  void AddHitTester(HitTester& tester) { testers_.push_back(&tester); }
  void RemoveHitTester(HitTester& tester) { std::erase(testers_, &tester); }
  PointerHit HitAt(Vec2 point) const;
  PointerHit Topmost(Vec2 point) const;  // though it may be too new to be tapped
  std::vector<Node*> AllAt(Vec2 point) const;
  TappedSpot& Spot() { return spot_; }

  // The touch whose messages are being sent; null outside of handlers.
  const Shared<PointerTouch>& CurrentTouch() const { return current_; }
  void SetCurrentTouch(Shared<PointerTouch> touch) { current_ = std::move(touch); }
  Ref<Node> Selected() const { return selected_; }  // the last pressed node
  void Select(Ref<Node> node);

  // Either switch stops all messages. Running touches end without a click, and count again once lifted.
  void SetEnabled(bool enabled) { enabled_ = enabled; }
  bool Enabled() const { return enabled_; }
  Blocker ignoreAll;
  Blocker urgent;  // overrules ignoreAll, for a dialog without whose answer the holders would wait for ever

  // Notifies all components of an active node: Notify(node, &PointerTarget::OnPress, false).
  template <class... Parameters, class... Arguments>
  static void Notify(Ref<Node> node, void (PointerTarget::*message)(Parameters...),
                     Arguments&&... arguments) {
    // Handlers may change the list, or end the node.
    for (size_t i = 0; Listens(node) && i < node->Components().size(); ++i) {
      auto* target = dynamic_cast<PointerTarget*>(node->Components()[i]);
      if (target) Guarded("pointer message", [&] { (target->*message)(arguments...); });
    }
  }

  // Called after each touch that was no drag. It was a click if it ended where it began, in `pressed`.
  Signal<const PointerTouch&> tapped;
  // Called before the dragged node is.
  Signal<Node&> dragStarted;
  Signal<Node&, Vec2> dragMoved;
  Signal<Node&> dragEnded;

 private:
  static bool Listens(const Ref<Node>& node);
  bool Deaf() const { return !enabled_ || (ignoreAll.Held() && !urgent.Held()); }
  void Dispatch();
  void Hear(const Touch& sample);
  void Press(const Touch& sample);
  void TakeHold(PointerTouch& touch, const PointerHit& hit);
  void Follow(PointerTouch& touch, const Touch& sample);
  void Drag(PointerTouch& touch);
  void Release(PointerTouch& touch, bool canceled);
  void ReleaseAll();
  void Hover();

  World& world_;
  Input& input_;
  std::vector<HitTester*> testers_;
  std::vector<Shared<PointerTouch>> touches_;
  Shared<PointerTouch> current_;
  Ref<Node> hovered_;
  Ref<Node> selected_;
  bool enabled_ = true;
  TappedSpot spot_;
};

}  // namespace game
