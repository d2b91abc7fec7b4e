/*
 * Compares, at each physics step, the boxes touched now with those of the step before, and tells
 * the nearest listening component at or above the node what has changed. The walk over the scene
 * collects candidates, and a pair counts only if the overlap holds in the space of both boxes. The
 * list of touched boxes is all that lasts between steps. Disabling clears it without telling of
 * exits, so what is still touched after enabling counts as entered again.
 */
#include "engine/ui/box_trigger.h"

#include <algorithm>

#include "engine/scene/world.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

const ComponentClass<BoxTrigger> kTriggerClass;

// A size of zero on both axes means the bounds found for the node instead, or an empty rectangle
// if there are none.
Rect AreaOf(const BoxCollider& box) {
  if (box.size.x != 0 || box.size.y != 0) return Rect::Around(box.center.Xy(), box.size.Xy());
  return BoundsOf(box.node(), box.node()).value_or(Rect());
}

// Whether one reaches into the other's upright box, in the space of that. Two turned boxes touch if each
// does.
bool Reaches(const BoxCollider& box, const BoxCollider& other) {
  const Rect area = AreaOf(box);
  const Matrix way = other.node().ToWorld().Inverse() * box.node().ToWorld();
  if (way.Vector({1, 1, 0}) == Vec3()) return false;  // shrunk to nothing
  const Vec2 first = way.Point({area.x, area.y}).Xy();
  // Begins as a point at the first corner, so that the origin isn't drawn in. A turned box becomes
  // the upright rectangle around its corners: a square of 10 turned by 45 degrees reaches about 14
  // each way. That is too generous, hence the second test the other way round.
  Rect reached = {first.x, first.y};
  for (const Vec3 corner : {Vec3{area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}}) {
    const Vec2 at = way.Point(corner).Xy();
    reached = reached.Including({at.x, at.y});
  }
  return reached.Overlaps(AreaOf(other));
}

// What belongs to `own`, or `own` to it, is no other.
void FindTouched(Node& node, const BoxCollider& box, const Node& own,
                 std::vector<Ref<BoxCollider>>& touched) {
  // Returning here leaves out the whole subtree. A node above `own` is merely not counted, and its
  // other children are still visited.
  if (!node.IsActiveInScene() || &node == &own) return;
  const auto other = node.GetComponent<BoxCollider>();
  const bool counts = other && other->Running() && node.Layer() == box.node().Layer() && !own.IsUnder(&node);
  if (counts && Reaches(box, *other) && Reaches(*other, box)) touched.push_back(other);
  for (Node* child : node.Children()) FindTouched(*child, box, own, touched);
}

// The nearest one that listens.
Ref<Component> TargetOf(const Node& node) {
  for (const Node* at = &node; at; at = at->Parent()) {
    for (Component* component : at->Components()) {
      if (dynamic_cast<TriggerTarget*>(component)) return component;
    }
  }
  return {};
}

}  // namespace

void BoxTrigger::OnEnable() { world().At(Phase::Physics).AddOnce(this, &BoxTrigger::Update); }

void BoxTrigger::OnDisable() {
  world().At(Phase::Physics).Remove(this, &BoxTrigger::Update);
  touched_.clear();
}

void BoxTrigger::Update() {
  const Ref<Component> target = TargetOf(node());
  if (!target) return;
  std::vector<Ref<BoxCollider>> now;
  const auto box = node().GetComponent<BoxCollider>();
  // Without a running box `now` stays empty, so everything touched before gets its exit.
  if (box && box->Running()) {
    for (Node* root : world().Roots()) FindTouched(*root, *box, target->node(), now);
  }
  // The loops below read local lists, so a call that disables this trigger, and thereby clears
  // `touched_`, doesn't disturb them.
  const std::vector<Ref<BoxCollider>> before = std::exchange(touched_, now);
  const auto tell = [&target](void (TriggerTarget::*contact)(BoxCollider&), const Ref<BoxCollider>& other) {
    if (!target || !other) return;  // one of the calls has destroyed it
    Guarded("trigger", [&] { (dynamic_cast<TriggerTarget&>(*target).*contact)(*other); });
  };
  // With A and B before and B and C now, A exits first, then B stays and C enters.
  for (const auto& other : before) {
    if (std::ranges::count(now, other) == 0) tell(&TriggerTarget::OnTriggerExit, other);
  }
  for (const auto& other : now) {
    const bool is_new = std::ranges::count(before, other) == 0;
    tell(is_new ? &TriggerTarget::OnTriggerEnter : &TriggerTarget::OnTriggerStay, other);
  }
}

}  // namespace game
