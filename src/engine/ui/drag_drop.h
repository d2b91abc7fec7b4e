#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class UIDragScrollView;

// While something is dragged it hangs below this node, on top of everything else.
class UIDragDropRoot : public Component {
 public:
  static Ref<Node> Root();  // null if there is none
  void OnEnable() override;
};

// Takes what is dropped on it or on anything inside.
class UIDragDropContainer : public Component {
 public:
  Field<Node> reparentTarget{"reparentTarget"};  // null: its own node
};

enum class DragStart { Always, Horizontal, Vertical, PressAndHold, DragOrHold };
template <>
struct EnumNames<DragStart> {
  static constexpr std::pair<std::string_view, DragStart> kAll[] = {{"always", DragStart::Always},
                                                                    {"horizontal", DragStart::Horizontal},
                                                                    {"vertical", DragStart::Vertical},
                                                                    {"pressAndHold", DragStart::PressAndHold},
                                                                    {"dragOrHold", DragStart::DragOrHold}};
};

// Something to drag and to drop. The three hooks say what that means; their own way is to carry the item, or
// a copy of it, into the container under the finger, or back.
class UIDragDropItem : public Component, public PointerTarget {
 public:
  // Which drags lift the item; the others scroll the list around it.
  Field<DragStart> restriction{"restriction", DragStart::Always};
  Field<bool> cloneOnDrag{"cloneOnDrag", false};
  Field<bool> interactable{"interactable", true};
  Field<float> pressAndHoldDelay{"pressAndHoldDelay", 1};

  void OnWake() override;
  void OnDisable() override;
  void OnUpdate() override;
  void OnPress(bool pressed) override;
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;

  // Its place has changed while it was dragged.
  void ReturnTo(Vec3 place) { place_ = place; }

 protected:
  virtual void OnDragDropStart();
  virtual void OnDragDropMove(Vec2 delta);
  // `surface` is the node under the finger, or null.
  virtual void OnDragDropRelease(Ref<Node> surface);
  // The link that lets a drag on the item scroll the list around it.
  Ref<UIDragScrollView> DragScrollView() const;

 private:
  void Lift();
  void Drop(Ref<Node> surface);
  bool IsMyTouch() const;

  Shared<PointerTouch> touch_;
  Ref<Node> parent_;
  Vec3 place_;
  int index_ = 0;
  bool dragging_ = false;
  bool is_copy_ = false;
};

}  // namespace game
