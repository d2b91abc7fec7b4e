/*
 * Lets a touch pick up an item, carry it and drop it into a container or back where it was. A
 * press binds the touch to the item; then either the start of a drag or the hold timer lifts it,
 * moves follow the finger, and the end of the drag or of the press drops it. With cloning, the
 * lift makes a copy and hands the touch over to it. The bound touch and the dragging flag guard
 * every step, so the overridable hooks run only for an item that was really lifted.
 */
#include "engine/ui/drag_drop.h"

#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/root.h"
#include "engine/ui/scroll_view.h"

namespace game {
namespace {

const ComponentClass<UIDragDropRoot> kRoot;
const ComponentClass<UIDragDropContainer> kContainer;
const ComponentClass<UIDragDropItem> kItem;

// The root enabled last. It isn't cleared on disabling; `Root` checks whether it still runs.
Ref<UIDragDropRoot> root;

void LayOut(const Ref<Node>& parent) {
  const Ref<UILayout> layout = parent ? parent->GetComponent<UILayout>() : nullptr;
  if (layout) layout->RepositionLater();
}

}  // namespace

void UIDragDropRoot::OnEnable() { root = this; }

Ref<Node> UIDragDropRoot::Root() { return root && root->Running() ? &root->node() : nullptr; }

void UIDragDropItem::OnWake() { MakeTouchable(node()); }

void UIDragDropItem::OnDisable() {
  // Comes before the touch is forgotten: an item disabled in mid-drag is released as if over
  // nothing.
  Drop(nullptr);
  touch_ = nullptr;
}

bool UIDragDropItem::IsMyTouch() const {
  return touch_ && PointerEvents::Current().CurrentTouch() == touch_ && interactable && Enabled();
}

void UIDragDropItem::OnPress(bool pressed) {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  // A second touch is ignored while the first one holds the item.
  if (pressed && interactable && touch && touch->id >= kLeftButton && !touch_) {
    touch_ = touch;
  } else if (!pressed && touch == touch_) {
    Drop(nullptr);
    touch_ = nullptr;
  }
}

void UIDragDropItem::OnUpdate() {
  const bool holds = restriction == DragStart::PressAndHold || restriction == DragStart::DragOrHold;
  // Once the finger has begun to drag, holding no longer counts, and `OnDragStart` has decided.
  if (!holds || !touch_ || dragging_ || touch_->dragging) return;
  if (world().Clock().real_time - touch_->since >= static_cast<double>(pressAndHoldDelay)) Lift();
}

void UIDragDropItem::OnDragStart() {
  if (!IsMyTouch()) return;
  const Vec2 way = touch_->total;
  // A way of {8, -3} is across; equal parts count as vertical.
  const bool across = std::abs(way.x) > std::abs(way.y);
  if (restriction == DragStart::Always || restriction == DragStart::DragOrHold ||
      (restriction == DragStart::Horizontal && across) || (restriction == DragStart::Vertical && !across)) {
    Lift();
  }
}

void UIDragDropItem::OnDrag(Vec2 delta) {
  if (dragging_ && IsMyTouch()) OnDragDropMove(delta);
}

void UIDragDropItem::OnDragEnd() {
  if (dragging_ && IsMyTouch()) Drop(touch_->current);
}

void UIDragDropItem::Lift() {
  if (dragging_ || !interactable) return;
  touch_->clicks = false;
  // The copy is lifted through this same method, and without the check for `is_copy_` a copy that
  // clones too would be copied again.
  if (!cloneOnDrag || is_copy_) {
    dragging_ = true;
    OnDragDropStart();
    return;
  }
  Node& copy = node().Clone(node().Parent());
  const Ref<UIDragDropItem> item = copy.GetComponent<UIDragDropItem>();
  item->is_copy_ = true;
  // The source is left without a touch, so `IsMyTouch` fails there and later drags move the copy
  // alone.
  item->touch_ = std::exchange(touch_, nullptr);
  // From here on the finger holds the copy; the source loses its pressed look.
  for (Ref<Node>* held :
       {&item->touch_->last, &item->touch_->current, &item->touch_->pressed, &item->touch_->dragged}) {
    *held = &copy;
  }
  PointerEvents::Notify(&node(), &PointerTarget::OnPress, false);
  PointerEvents::Notify(&node(), &PointerTarget::OnHover, false);
  item->Lift();
}

void UIDragDropItem::Drop(Ref<Node> surface) {
  // The flag falls before the hook runs. A drag end followed by the release of the press therefore
  // drops once, and so does a hook that leads back here.
  if (std::exchange(dragging_, false)) OnDragDropRelease(surface);
}

Ref<UIDragScrollView> UIDragDropItem::DragScrollView() const {
  return node().GetComponent<UIDragScrollView>();
}

void UIDragDropItem::OnDragDropStart() {
  // Must be noted before the item changes its parent, as `OnDragDropRelease` puts it back from
  // these three.
  parent_ = node().Parent();
  place_ = node().Position();
  index_ = node().SiblingIndex();
  if (const auto scroll = DragScrollView()) {
    scroll->OnPress(false);  // lets go of the list
    scroll->SetEnabled(false);
  }
  // What lies below it shall be found.
  if (const auto collider = node().GetComponent<BoxCollider>()) collider->SetEnabled(false);
  if (const Ref<Node> above = UIDragDropRoot::Root()) node().SetParent(above.Get(), Keep::WorldPose);
  LayOut(parent_);
}

void UIDragDropItem::OnDragDropMove(Vec2 delta) {
  const Ref<UIRoot> units = node().GetComponentInParent<UIRoot>();
  if (!units) return;
  // Scales the delta to the units of the UI root and turns it into a world direction, so the scale
  // of the item's own parent doesn't alter its pace.
  const Vec3 way = units->node().ToWorld().Vector(Vec3(delta * units->PixelSizeAdjustment()));
  node().SetWorldPosition(node().WorldPosition() + way);
}

void UIDragDropItem::OnDragDropRelease(Ref<Node> surface) {
  if (is_copy_) {
    node().Destroy();
    return;
  }
  if (const auto scroll = DragScrollView()) scroll->SetEnabled(true);
  if (const auto collider = node().GetComponent<BoxCollider>()) collider->SetEnabled(true);
  const Ref<UIDragDropContainer> container =
      surface ? surface->GetComponentInParent<UIDragDropContainer>() : nullptr;
  if (container) {
    Node& target = container->reparentTarget ? *container->reparentTarget : container->node();
    node().SetParent(&target, Keep::WorldPose);
    LayOut(&target);
  } else if (parent_) {
    node().SetParent(parent_.Get(), Keep::WorldPose);  // or it stays as small as its row
    node().SetSiblingIndex(index_);
    // `place_` is relative to `parent_`, so it can be set only after the item hangs there again;
    // it replaces the position that the world pose had kept.
    node().SetPosition(place_);
    LayOut(parent_);
  }
}

}  // namespace game
