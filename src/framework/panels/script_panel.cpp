/*
 * Gives script panels their lookups, pointer actions, delayed calls and property listening. A
 * change travels from NotifyChanged through the manager to the receivers registered under the
 * sender's mPropertyID. The panel notes its own registrations in notified_, so that
 * EndSubscriptions can take back exactly those.
 */
#include "framework/panels/script_panel.h"

#include "framework/pointer_callbacks.h"

namespace game {

void IPropertyObject::NotifyChanged(int eventType, const Value& param) {
  PropertyNotifyManager::Current().NotifyChange(*this, eventType, param);
}
// Drops the receivers by id, so another object with the same mPropertyID loses them too.
void IPropertyObject::ReleaseNotifys() { PropertyNotifyManager::Current().RemoveAllReceiver(mPropertyID); }

void PropertyNotifyManager::RemoveReceiver(int objectID, const OnPropertyChanged& callback) {
  const auto found = receivers_.find(objectID);
  if (found != receivers_.end()) found->second.Remove(callback);
}

void PropertyNotifyManager::NotifyChange(IPropertyObject& eventSender, int eventType, const Value& param) {
  // Looked up with find, as indexing would create an empty signal for every id that nobody listens
  // to.
  const auto found = receivers_.find(eventSender.mPropertyID);
  if (found != receivers_.end()) found->second(&eventSender, eventType, param);
}

Ref<Node> ILRPanelBase::FindChild(std::string_view objName, Ref<Node> fromParent) const {
  Node& from = fromParent ? *fromParent : node();
  // The starting node counts as a match itself; without fromParent that is the panel's own node.
  const Ref<Node> found = from.Name() == objName ? Ref<Node>(&from) : from.FindInTree(objName);
  if (!found) LogError("找不到", objName, ", parent:", from.Name());
  return found;
}

Ref<Node> ILRPanelBase::FindChildPath(std::string_view path) const {
  const Ref<Node> found = node().Find(path);
  if (!found) LogError("ILRPanelBase Can Not Find Path: ", path);
  return found;
}

void ILRPanelBase::AddClickAction(Ref<Node> target, Callback<> action) {
  // A null target is skipped, so the result of a failed FindChild can be passed straight in. The
  // two click overloads fill separate slots, MouseActon here and MouseEvent below.
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MouseActon = std::move(action);
}
void ILRPanelBase::AddClickAction(Ref<Node> target, Callback<Node&> action) {
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MouseEvent = std::move(action);
}
void ILRPanelBase::AddDragEvent(Ref<Node> target, Callback<Node&, Vec2> action) {
  if (!target) return;
  // Drags have a handler of their own, while presses and hovering share UIMouseClick with the
  // clicks.
  auto& drag = UIMouseEvent::On<UIMouseDrag>(*target);
  drag.m_isDrag = true;
  drag.MouseEventDrag = std::move(action);
}
void ILRPanelBase::AddPressAndUpEvent(Ref<Node> target, Callback<Node&, bool> action) {
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MouseEventUpDown = std::move(action);
}
void ILRPanelBase::AddPressEvent(Ref<Node> target, Callback<Node&> action) {
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MousePress = std::move(action);
}
void ILRPanelBase::AddHoverMouseOverAction(Ref<Node> target, Callback<> action) {
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MouseOver = std::move(action);
}
void ILRPanelBase::AddHoverMouseOutAction(Ref<Node> target, Callback<> action) {
  if (target) UIMouseEvent::On<UIMouseClick>(*target).MouseOut = std::move(action);
}

namespace {

// Takes its arguments by value: the routine outlives the call that starts it, and references would
// dangle after the wait.
Routine CallAfter(Callback<const Value&> callback, float delay, Value param) {
  co_await Seconds(delay);
  callback(param);
}

}  // namespace

void ILRPanelBase::Invoke(Callback<const Value&> callback, float delayTime, Value param) {
  StartRoutine(CallAfter(std::move(callback), delayTime, std::move(param)), "Invoke");
}

void ILRPanelBase::AddPropChangedNotify(int propId,
                                        const PropertyNotifyManager::OnPropertyChanged& callback) {
  // Without this record the manager would keep the callback after the panel has closed.
  notified_.emplace_back(propId, callback);
  PropertyNotifyManager::Current().RegisterReceiver(propId, callback);
}

void ILRPanelBase::EndSubscriptions() {
  UIPanelCtrlBase::EndSubscriptions();
  // The exchange empties notified_ before the loop, so a second call finds nothing to remove, and
  // a panel that opens again has to register anew.
  for (const auto& [id, callback] : std::exchange(notified_, {})) {
    PropertyNotifyManager::Current().RemoveReceiver(id, callback);
  }
}

}  // namespace game
