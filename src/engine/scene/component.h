#pragma once

#include <string_view>

#include "engine/base/signal.h"
#include "engine/base/value.h"
#include "engine/scene/routine.h"

namespace game {

class ClassInfo;
struct FieldInfo;
class Node;
class World;

// Updates run group by group, within a group in order of creation.
enum class UpdateGroup { Main, Scene, Actors, Projectiles, Others, UiAnimation };
inline constexpr int kUpdateGroups = 6;

// A piece of behaviour on a node. The callbacks come in the order in which they stand here; wake and start
// run once in a life. They stay public in derived classes, which tells the engine which of them to call.
class Component : public Object {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::Others;

  // Stored fields and references are set, but other components may still be asleep.
  virtual void OnWake() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnFixedUpdate() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only if it ever woke

  // A declared field was set by name while the component lives.
  virtual void OnFieldSet() {}

  Node& node() const { return *node_; }
  World& world() const;
  const ClassInfo& Class() const { return *class_; }

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Enabled, on a node that is active in the scene.
  bool Running() const { return running_; }
  // Shows or hides the node by its flag; it goes on living.
  void SetShown(bool shown);
  bool IsShown() const;
  // Ends this component alone; references stay usable until the end of the frame.
  void Destroy();
  bool Dying() const { return dying_; }

  // Declared fields and registered methods by name. An unknown name throws GameError.
  Value Get(std::string_view field) const;
  void Set(std::string_view field, const Value& value);
  Value Call(std::string_view method, const Args& args = {});
  // For code that changes a known field every frame: where it lies, and the notice that it changed.
  void* Member(const FieldInfo& field);
  void MemberSet() {
    if (woken_) OnFieldSet();
  }

  // Runs to its first wait at once. Ends when the node is switched off or destroyed.
  Shared<RoutineRun> StartRoutine(Routine routine, std::string_view name = "");
  void StopRoutine(std::string_view name);
  void StopRoutines();

  // Calls a method after `delay` seconds of game time, then every `repeat` seconds if that is not negative
  // (0: once a frame). Also runs while the node is inactive; ends with the component.
  template <class T>
  void CallLater(void (T::*method)(), double delay, double repeat = -1) {
    AddDelayed(Callback<>(static_cast<T*>(this), method), delay, repeat);
  }
  template <class T>
  bool IsScheduled(void (T::*method)()) const {
    return HasDelayed(Callback<>(const_cast<T*>(static_cast<const T*>(this)), method));
  }
  template <class T>
  void CancelCall(void (T::*method)()) {
    CancelDelayed(Callback<>(static_cast<T*>(this), method));
  }
  void CallLater(std::string_view method, double delay, double repeat = -1);
  bool IsScheduled(std::string_view method) const;
  void CancelCall(std::string_view method);
  void CancelCalls();

 private:
  friend class Node;
  friend class World;
  friend class UpdateList;
  void AddDelayed(Callback<> call, double delay, double repeat);
  bool HasDelayed(const Callback<>& call) const;
  void CancelDelayed(const Callback<>& call);
  template <class Matches>
  bool AnyDelayed(Matches matches, bool cancel) const;

  Node* node_ = nullptr;
  const ClassInfo* class_ = nullptr;
  int32_t list_places_[3] = {-1, -1, -1};
  bool enabled_ = true;
  bool running_ = false;
  bool woken_ = false;
  bool started_ = false;
  bool dying_ = false;
};

}  // namespace game
