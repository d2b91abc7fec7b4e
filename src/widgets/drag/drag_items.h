#pragma once

#include <string>

#include "engine/ui/drag_drop.h"

namespace game {

// Announces the drags of every UIDragDropCtrl. A listener ends with its owner.
class UIDragDropManager {
 public:
  using StartListener = Callback<Node&>;
  using MoveListener = Callback<Vec2>;
  using EndListener = Callback<const Ref<Node>&>;  // the drop target, or null

  static void RegisterDragStartEvent(const StartListener& listener);
  static void RegisterDragingEvent(const MoveListener& listener);
  static void RegisterDragEndEvent(const EndListener& listener);
  static void UnRegisterDragStartEvent(const StartListener& listener);
  static void UnRegisterDragingEvent(const MoveListener& listener);
  static void UnRegisterDragEndEvent(const EndListener& listener);
  static void DispatchDragStarEvent(Node& dragged);
  static void DispatchDragingEvent(Vec2 delta);
  static void DispatchDragEndEvent(const Ref<Node>& target);

  // A copy for the screen to move; null if `source` has no UIDragDropCtrl.
  static Ref<Node> GetDragCopy(const Ref<Node>& source, const Ref<Node>& parent);
};

enum class CopyType { FullCopy, OnlyIconCopy };

// Can be dragged and dropped on, but moves nothing: the screen listens to UIDragDropManager.
class UIDragDropCtrl : public UIDragDropItem {
 public:
  Field<CopyType> copyType{"copyType", CopyType::OnlyIconCopy};

 protected:
  void OnDragDropStart() override;
  void OnDragDropMove(Vec2 delta) override { UIDragDropManager::DispatchDragingEvent(delta); }
  void OnDragDropRelease(Ref<Node> surface) override;
};

// Follows a finger that drags or holds it, and drops into no container: the handler decides what a release
// means. It does nothing until it is made `interactable`.
class UIDragItem : public UIDragDropItem {
 public:
  Field<bool> resetPosition{"resetPosition", false};  // otherwise it stays where it is let go
  Field<Node> handleObj{"handleObj"};
  Field<std::string> handleFunc{"handleFunc"};  // receives the item, or its copy

  UIDragItem();
  void SetCallback(const Ref<Node>& handle, std::string_view func);

 protected:
  void OnDragDropRelease(Ref<Node> surface) override;
};

}  // namespace game
