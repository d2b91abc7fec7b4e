#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class UIDragScrollView;

// What is dragged hangs below this node, above everything else.
class UIDragDropRoot : public Component {
 public:
  static Ref<Node> Root();
  void OnEnable() override;
  void OnDisable() override;
};

// Takes what is dropped on it.
class UIDragDropContainer : public Component {
 public:
  Field<Node> reparentTarget{"reparentTarget"};  // none: its own node
};

// Something to drag and to drop. The three hooks decide what that means; by themselves they move the item, or
// a copy of it, and put it into the container under the finger or back.
class UIDragDropItem : public Component, public PointerTarget {
 public:
  enum class Restriction { None, Horizontal, Vertical, PressAndHold };

  Field<Restriction> restriction{"restriction", Restriction::None};
  Field<bool> cloneOnDrag{"cloneOnDrag", false};
  Field<bool> interactable{"interactable", true};
  Field<float> pressAndHoldDelay{"pressAndHoldDelay", 1};

  bool IsDragging() const { return dragging_; }

  void OnPress(bool pressed) override;
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;
  void OnUpdate() override;
  void OnDisable() override;

 protected:
  virtual void OnDragDropStart();
  virtual void OnDragDropMove(Vec2 delta);
  // `surface` is the node under the finger, or none.
  virtual void OnDragDropRelease(Ref<Node> surface);
  // The link that lets a drag on the item scroll the list around it.
  Ref<UIDragScrollView> DragScrollView() const;

 private:
  void StartDragging();
  void StopDragging(Ref<Node> surface);

  Shared<PointerTouch> touch_;
  Ref<Node> parent_;
  int place_ = 0;
  double held_from_ = 0;
  bool dragging_ = false;
};
template <>
struct EnumNames<UIDragDropItem::Restriction> {
  static constexpr std::pair<std::string_view, UIDragDropItem::Restriction> kAll[] = {
      {"none", UIDragDropItem::Restriction::None},
      {"horizontal", UIDragDropItem::Restriction::Horizontal},
      {"vertical", UIDragDropItem::Restriction::Vertical},
      {"pressAndHold", UIDragDropItem::Restriction::PressAndHold}};
};

}  // namespace game
