/*
 * Turns the touch samples of a frame into messages to nodes. Dispatch runs in the world's Pointer
 * phase and gives each sample to Hear, which presses, follows and releases a PointerTouch that
 * stays in touches_ while the finger is down. Then it ends what is left if the messages were
 * switched off, clears current_ and settles the mouse hover. Handlers run in the middle of these
 * steps and may flip the switches or end nodes, so Deaf() and the references are checked again
 * along the way.
 */
#include "engine/pointer.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace game {
namespace {

constexpr double kLongPress = 1;  // seconds

}  // namespace

PointerEvents::PointerEvents(World& world, Input& input) : world_(world), input_(input) {
  world.At(Phase::Pointer).Add(this, &PointerEvents::Dispatch);
}

PointerHit PointerEvents::HitAt(Vec2 point) const {
  return spot_.IsTooNew(point) ? PointerHit() : Topmost(point);
}

PointerHit PointerEvents::Topmost(Vec2 point) const {
  for (HitTester* tester : testers_) {
    if (const PointerHit hit = tester->HitAt(point); hit.node) return hit;
  }
  return {};
}

std::vector<Node*> PointerEvents::AllAt(Vec2 point) const {
  std::vector<Node*> hits;
  for (HitTester* tester : testers_) tester->AllAt(point, hits);
  return hits;
}

// Notify asks this again before each component, so a handler that ends or switches off the node
// cuts off the remaining ones.
bool PointerEvents::Listens(const Ref<Node>& node) {
  return node && node->IsActiveInScene() && !node->DyingInTree();
}

void PointerEvents::Select(Ref<Node> node) {
  if (selected_ == node) return;
  // The new node is stored before either message, so a handler that asks Selected() already gets
  // it, and selecting it again does nothing.
  const Ref<Node> before = std::exchange(selected_, node);
  Notify(before, &PointerTarget::OnSelect, false);
  Notify(node, &PointerTarget::OnSelect, true);
}

void PointerEvents::Dispatch() {
  spot_.Watch();
  for (const Touch& sample : input_.Touches()) {
    // Asked for each sample, as a handler of the one before may have flipped a switch.
    const bool is_heard = !Deaf();
    if (is_heard) Hear(sample);
    if (sample.ended) spot_.Note(sample, is_heard);
  }
  if (Deaf()) ReleaseAll();
  current_ = nullptr;
  Hover();
}

// A tap within one frame has began and ended in the same sample and passes through press, follow
// and release here.
void PointerEvents::Hear(const Touch& sample) {
  if (sample.began) Press(sample);
  const auto found = std::find_if(touches_.begin(), touches_.end(),
                                  [&](const auto& touch) { return touch->id == sample.id; });
  if (found == touches_.end()) return;  // it came down while nobody listened
  // This reference keeps the touch alive after it leaves the list, even if a handler replaces
  // current_.
  const Shared<PointerTouch> touch = current_ = *found;
  if (!Deaf()) Follow(*touch, sample);
  if (!sample.ended) return;
  std::erase(touches_, touch);
  Release(*touch, sample.canceled);
}

void PointerEvents::Press(const Touch& sample) {
  auto touch = MakeShared<PointerTouch>();
  touch->id = sample.id;
  touch->position = sample.start;
  touch->since = world_.Clock().real_time;
  // On a spot that is too new HitAt finds nothing, so the touch starts with no node; Follow may
  // still give it one.
  touch->is_too_new = spot_.IsTooNew(sample.start);
  touches_.push_back(touch);
  current_ = touch;
  TakeHold(*touch, HitAt(sample.start));
}

void PointerEvents::TakeHold(PointerTouch& touch, const PointerHit& hit) {
  touch.camera = hit.camera;
  touch.last = touch.current = touch.pressed = touch.dragged = hit.node;
  Select(hit.node);
  Notify(touch.pressed, &PointerTarget::OnPress, true);
}

void PointerEvents::Follow(PointerTouch& touch, const Touch& sample) {
  touch.total = sample.position - sample.start;
  const bool begins_drag = !touch.dragging && touch.total.Length() > DragSlack(touch.id);
  // A touch that began on a too new spot gets its node only now, from where it came down, not from
  // where the finger has moved to. It hears press(true) just before the drag start.
  if (begins_drag && touch.is_too_new) TakeHold(touch, Topmost(sample.start));
  touch.position = sample.position;
  touch.delta = sample.delta;
  touch.current = Topmost(touch.position).node;
  if (begins_drag) {
    touch.dragging = true;
    // With moves of 10 and 10 points a finger passes the slack of 18 at a total of 20; the first
    // drag then carries 20, not 10.
    touch.delta = touch.total;  // what is dragged stays under the finger
    if (touch.dragged) dragStarted(*touch.dragged);
    Notify(touch.dragged, &PointerTarget::OnDragStart);
  }
  if (touch.dragging) {
    Drag(touch);
  } else if (!touch.held_long && !sample.ended && touch.id >= kLeftButton && touch.current == touch.pressed &&
             world_.Clock().real_time - touch.since >= kLongPress) {
    // Set first, so that the message comes once per touch. It doesn't by itself prevent the click.
    touch.held_long = true;
    Notify(touch.pressed, &PointerTarget::OnLongPress);
  }
}

void PointerEvents::Drag(PointerTouch& touch) {
  if (touch.dragged && touch.delta != Vec2()) {
    dragMoved(*touch.dragged, touch.delta);
    Notify(touch.dragged, &PointerTarget::OnDrag, touch.delta);
  }
  // `last` begins as the pressed node, so leaving that node sends it a drag out as well.
  if (touch.dragged && touch.current != touch.last) {
    Node& dragged = *touch.dragged;
    Notify(touch.last, &PointerTarget::OnDragOut, dragged);
    Notify(touch.current, &PointerTarget::OnDragOver, dragged);
  }
  touch.last = touch.current;
}

void PointerEvents::Release(PointerTouch& touch, bool canceled) {
  // Nothing is dropped where a lost finger was.
  if (canceled) touch.current = nullptr;
  if (touch.dragging) {  // each step may end the dragged node
    // `last` still names the node under the drag, even when `current` was just cleared, so that
    // node hears that the drag is gone. The dragged node itself is spared.
    if (touch.dragged && touch.last != touch.dragged) {
      Notify(touch.last, &PointerTarget::OnDragOut, *touch.dragged);
    }
    if (touch.dragged) dragEnded(*touch.dragged);
    Notify(touch.dragged, &PointerTarget::OnDragEnd);
  }
  Notify(touch.pressed, &PointerTarget::OnPress, false);
  // Deaf() comes last because the handlers of the release above may have switched the messages
  // off.
  if (canceled || touch.dragging || !touch.clicks || touch.id < kLeftButton || Deaf()) return;
  if (spot_.Means(touch)) Notify(touch.pressed, &PointerTarget::OnClick);
  tapped(touch);
}

void PointerEvents::ReleaseAll() {
  // Taken from the front one by one instead of iterated, since handlers run in between and may
  // change the list.
  while (!touches_.empty()) {
    current_ = touches_.front();
    touches_.erase(touches_.begin());
    Release(*Shared<PointerTouch>(current_), true);
  }
}

void PointerEvents::Hover() {
  const std::span<const Touch> touches = input_.Touches();
  const bool button_down = !touches.empty() && touches.front().id < 0 && !touches.front().ended;
  const std::optional<Vec2> mouse = input_.Mouse();
  // While a mouse button is down the hover stays as it was. When deaf the code goes on with no
  // node, which ends the hover and swallows the wheel.
  if (mouse && button_down && !Deaf()) return;
  const Ref<Node> node = mouse && !Deaf() ? HitAt(*mouse).node : nullptr;
  if (node != hovered_) {
    const Ref<Node> before = std::exchange(hovered_, node);
    Notify(before, &PointerTarget::OnHover, false);
    Notify(node, &PointerTarget::OnHover, true);
  }
  if (input_.Wheel() != 0) Notify(node, &PointerTarget::OnScroll, input_.Wheel());
}

}  // namespace game
