/*
 * Reports drags to listeners through three shared signals and defines what two kinds of items do.
 * A UIDragDropCtrl announces start, movement and drop target and leaves the rest to the listeners,
 * which may ask for a copy to move. A UIDragItem uses no signals: it settles its own place on
 * release and then sends a message to its handler.
 */
#include "widgets/drag/drag_items.h"

#include "engine/ui/scroll_view.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game {
namespace {

const ComponentClass<UIDragDropCtrl> kDragDropCtrlClass;
const ComponentClass<UIDragItem> kDragItemClass;

struct DragEvents {
  Signal<Node&> start;
  Signal<Vec2> move;
  Signal<const Ref<Node>&> end;
};
DragEvents& Drags() {
  // Made on first use and never deleted, so listeners can still be removed while the program shuts
  // down.
  static DragEvents& events = *new DragEvents;
  return events;
}

// The topmost enabled one under the finger, unless the window has lost it; a copy that follows the finger
// hides nothing.
Ref<Node> DropTarget() {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  if (!touch || !touch->current) return nullptr;
  for (Node* hit : PointerEvents::Current().AllAt(touch->position)) {
    const auto target = hit->GetComponent<UIDragDropCtrl>();
    if (target && target->Enabled()) return hit;
  }
  return nullptr;
}

}  // namespace

void UIDragDropManager::RegisterDragStartEvent(const StartListener& listener) { Drags().start.Add(listener); }
void UIDragDropManager::RegisterDragingEvent(const MoveListener& listener) { Drags().move.Add(listener); }
void UIDragDropManager::RegisterDragEndEvent(const EndListener& listener) { Drags().end.Add(listener); }
void UIDragDropManager::UnRegisterDragStartEvent(const StartListener& listener) {
  Drags().start.Remove(listener);
}
void UIDragDropManager::UnRegisterDragingEvent(const MoveListener& listener) {
  Drags().move.Remove(listener);
}
void UIDragDropManager::UnRegisterDragEndEvent(const EndListener& listener) { Drags().end.Remove(listener); }
void UIDragDropManager::DispatchDragStarEvent(Node& dragged) { Drags().start(dragged); }
void UIDragDropManager::DispatchDragingEvent(Vec2 delta) { Drags().move(delta); }
void UIDragDropManager::DispatchDragEndEvent(const Ref<Node>& target) { Drags().end(target); }

Ref<Node> UIDragDropManager::GetDragCopy(const Ref<Node>& source, const Ref<Node>& parent) {
  const auto item = source && parent ? source->GetComponent<UIDragDropCtrl>() : nullptr;
  if (!item) return nullptr;
  Node& copy = source->Clone(parent.Get());
  // An icon copy loses its check box, hero cell and drag component, so it does not act as a
  // draggable cell of its own; a full copy keeps them.
  if (item->copyType == CopyType::OnlyIconCopy) {
    if (const Ref<Node> box = copy.Find("checkBox")) box->SetActive(false);
    if (const auto cell = copy.GetComponent<UIChooseHeroItem>()) cell->Destroy();
    copy.GetComponent<UIDragDropCtrl>()->Destroy();
  }
  // Whatever place, turn and scale the source had, the copy starts at its parent's origin, upright
  // and at scale 1.
  copy.SetScale(1);
  copy.SetPosition({});
  copy.SetRotation({});
  return &copy;
}

void UIDragDropCtrl::OnDragDropStart() {
  UIDragDropManager::DispatchDragStarEvent(node());
  // The list must not scroll along with the drag, so it stays disabled until OnDragDropRelease
  // enables it again.
  if (const auto scroll = DragScrollView()) {
    scroll->OnPress(false);  // lets go of the list
    scroll->SetEnabled(false);
  }
}

void UIDragDropCtrl::OnDragDropRelease(Ref<Node> /*surface*/) {
  // The surface passed in is ignored in favour of a search under the finger. Listeners must expect
  // null, and also the dragged node itself, since it has not moved.
  UIDragDropManager::DispatchDragEndEvent(DropTarget());
  if (const auto scroll = DragScrollView()) scroll->SetEnabled(true);
}

UIDragItem::UIDragItem() {
  interactable = false;
  restriction = DragStart::DragOrHold;
}

void UIDragItem::SetCallback(const Ref<Node>& handle, std::string_view func) {
  handleObj = handle;
  handleFunc = std::string(func);
}

void UIDragItem::OnDragDropRelease(Ref<Node> /*surface*/) {
  // Read before the base class handles the release, which may move the item. The place is restored
  // below unless the item should go back or a copy was dragged.
  const Vec3 dropped_at = node().WorldPosition();
  UIDragDropItem::OnDragDropRelease(nullptr);
  if (!resetPosition && !cloneOnDrag) node().SetWorldPosition(dropped_at);
  LogInfo("on draged item released !");
  // Called last, so the handler finds the item at its final place.
  if (handleObj && !handleFunc.empty()) handleObj->Send(handleFunc, {this}, Receiver::Required);
}

}  // namespace game
