#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "framework/panels/panel.h"
#include "framework/panels/panel_class.h"

namespace game {

// An object whose changes others want to hear of.
class IPropertyObject {
 public:
  virtual ~IPropertyObject() = default;
  int mPropertyID = 0;

  void NotifyChanged(int eventType, const Value& param);
  void ReleaseNotifys();
};

class PropertyNotifyManager : public Singular<PropertyNotifyManager> {
 public:
  using OnPropertyChanged = Callback<IPropertyObject*, int, const Value&>;
  void RegisterReceiver(int objectID, const OnPropertyChanged& callback) {
    receivers_[objectID].AddOnce(callback);
  }
  void RemoveReceiver(int objectID, const OnPropertyChanged& callback);
  void RemoveAllReceiver(int objectID) { receivers_.erase(objectID); }
  void NotifyChange(IPropertyObject& eventSender, int eventType, const Value& param);

 private:
  std::unordered_map<int, Signal<IPropertyObject*, int, const Value&>> receivers_;
};

// Base of panels whose code comes with the scripts. They live as other panels do, and have an update of their
// own while they are in sight.
class ILRPanelBase : public UIPanelCtrlBase {
 public:
  bool IsOpenUpdate = false;
  virtual void OnPanelUpdate() {}

  bool IsScript() const override { return true; }
  void UpdateFromManager() override {
    if (IsOpenUpdate) OnPanelUpdate();
  }

  // By name anywhere below, or by path. What is missing is logged and reads as null.
  Ref<Node> FindChild(std::string_view objName, Ref<Node> fromParent = {}) const;
  Ref<Node> FindChildPath(std::string_view path) const;
  template <class T>
  Ref<T> FindComponent(std::string_view objName, Ref<Node> fromParent = {}) const {
    const Ref<Node> found = FindChild(objName, fromParent);
    return found ? found->GetComponent<T>() : Ref<T>();
  }
  template <class T>
  Ref<T> FindComponentPath(std::string_view path) const {
    const Ref<Node> found = FindChildPath(path);
    return found ? found->GetComponent<T>() : Ref<T>();
  }

  // What the pointer does on a node.
  void AddClickAction(Ref<Node> target, Callback<> action);
  void AddClickAction(Ref<Node> target, Callback<Node&> action);
  void AddDragEvent(Ref<Node> target, Callback<Node&, Vec2> action);
  void AddPressAndUpEvent(Ref<Node> target, Callback<Node&, bool> action);
  void AddPressEvent(Ref<Node> target, Callback<Node&> action);
  void AddHoverMouseOverAction(Ref<Node> target, Callback<> action);
  void AddHoverMouseOutAction(Ref<Node> target, Callback<> action);

  // Calls later, unless the panel closes before.
  void Invoke(Callback<const Value&> callback, float delayTime, Value param = {});
  // Until the panel closes.
  void AddPropChangedNotify(int propId, const PropertyNotifyManager::OnPropertyChanged& callback);

 protected:
  void EndSubscriptions() override;

 private:
  std::vector<std::pair<int, PropertyNotifyManager::OnPropertyChanged>> notified_;
};

}  // namespace game
