#pragma once

#include <optional>

#include "engine/base/signal.h"
#include "engine/pointer.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"

namespace game {

enum class ScrollMovement { Horizontal, Vertical, Unrestricted, Custom };
template <>
struct EnumNames<ScrollMovement> {
  static constexpr std::pair<std::string_view, ScrollMovement> kAll[] = {
      {"horizontal", ScrollMovement::Horizontal},
      {"vertical", ScrollMovement::Vertical},
      {"unrestricted", ScrollMovement::Unrestricted},
      {"custom", ScrollMovement::Custom}};
};

enum class DragEffect {
  None,               // stops with the finger, and at the ends
  Momentum,           // rolls on, but not beyond the ends
  MomentumAndSpring,  // may be pulled beyond the ends and comes back
};
template <>
struct EnumNames<DragEffect> {
  static constexpr std::pair<std::string_view, DragEffect> kAll[] = {
      {"none", DragEffect::None},
      {"momentum", DragEffect::Momentum},
      {"momentumAndSpring", DragEffect::MomentumAndSpring}};
};

// Moves the content of the panel beside it: by a finger, the wheel, bars or code. What moves is the node; the
// panel's region moves the other way within it, and so stays where it is.
class UIScrollView : public Component {
 public:
  Field<ScrollMovement> movement{"movement", ScrollMovement::Vertical};
  Field<Vec2> customMovement{"customMovement", Vec2{1, 1}};  // parts of the finger's way
  Field<DragEffect> dragEffect{"dragEffect", DragEffect::MomentumAndSpring};
  Field<bool> restrictWithinPanel{"restrictWithinPanel", true};
  Field<bool> disableDragIfFits{"disableDragIfFits", true};
  Field<bool> disableDrag{"disableDrag", false};  // fingers are ignored; code still moves it
  Field<float> wheelStep{"wheelStep", 120};
  // Where the content rests; what begins at the right rests there instead of at the left.
  Field<Pivot> contentPivot{"contentPivot", Pivot::TopLeft};
  Field<UIProgressBar> horizontalScrollBar{"horizontalScrollBar"};
  Field<UIProgressBar> verticalScrollBar{"verticalScrollBar"};

  // The way of the content, after every relative move, also by drags.
  Signal<Vec3> onMoving;
  // The content was put back at an end at once: true at the last one, false where it begins.
  Signal<bool> onDragMovingToTheEnd;
  Signal<> onDragStarted;
  Signal<> onDragFinished;   // the finger is up
  Signal<> onStoppedMoving;  // what a finger or the wheel began has come to rest

  UIPanel& Panel() const { return *panel_; }
  bool CanMoveHorizontally() const { return Weight().x != 0; }
  bool CanMoveVertically() const { return Weight().y != 0; }
  bool Fits() const;
  // Content that moves sideways begins where the rows of the box around the view do.
  bool BeginsAtRight() const;
  // Of the content, in the panel's space.
  Rect Bounds() const;

  // Moves the content by a way in the units of its parent, over `time` seconds of real time.
  virtual void MoveRelative(Vec3 relative, float time = 0);
  void MoveAbsolute(Vec3 world_way);
  // Draws the node to a position, fast at first.
  void SpringTo(Vec3 position, float strength = 13, Callback<> finished = {});
  void DisableSpring() { spring_.reset(); }
  // How far the content would roll on by itself.
  Vec2 RollingWay() const;
  bool IsMoving() const { return pressed_ || rolling_ || timed_ || spring_; }

  // Pulls back content that left an end free, at once or like a spring. False if there was none.
  bool RestrictWithinBounds(bool instant) { return Restrict(instant, Weight().x != 0, Weight().y != 0); }
  // The same, like a spring, once nothing else moves the content.
  void Settle() { rolling_ = true; }
  // The content returns to where it rests.
  void ResetPosition();
  // 0 shows the left or upper end, 1 the other one.
  void SetDragAmount(float x, float y);
  Vec2 DragAmount() const;

  virtual void UpdateScrollbars();
  // A bar for content of which `before` and `after` lie outside of the view.
  void UpdateScrollbars(const Ref<UIProgressBar>& bar, float before, float after, float content, float view,
                        bool inverted);

  // Whether content is hidden beyond that edge of the view.
  bool HasMoreAbove() const { return Beyond().top; }
  bool HasMoreBelow() const { return Beyond().bottom; }
  bool HasMoreRight() const { return Beyond().right; }
  bool HasMoreLeft() const { return Beyond().left; }

  // What drag-forwarding components call, within pointer messages. Others may do so, too.
  void Press(bool pressed);
  void Drag();
  void Scroll(float wheel);

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Timed {
    Vec3 from, to;
    float time;
    float passed = 0;
  };
  struct Spring {
    Vec3 to;
    float strength;
    Callback<> finished;
  };
  struct Edges {
    bool left = false, right = false, bottom = false, top = false;
  };
  struct Extent {
    Rect content;
    Rect view;    // without its soft edges
    Vec2 hidden;  // by how much the content is larger
  };

  Vec2 Weight() const;
  Vec2 Rest() const;
  Edges Beyond() const;
  Extent Measure() const;
  bool AtRest() const;
  Vec2 Correction(Vec2 moved = {}) const;  // once the content has moved so far
  bool Restrict(bool instant, bool horizontal, bool vertical);
  void LetGo();
  void Shift(Vec3 way);
  void Advance();
  void AdvanceTimed(float seconds);
  void AdvanceSpring(float seconds);
  void Roll(float seconds);
  void OnBar();

  Ref<UIPanel> panel_;
  std::optional<Timed> timed_;
  std::optional<Spring> spring_;
  Vec2 speed_;                  // units a second
  Vec2 last_;                   // of the finger, in the space around the node
  Vec2 dragged_;                // since the last frame
  uint32_t seen_version_ = 0;   // of the tree, a frame ago
  uint32_t shown_version_ = 0;  // that the bars stand for
  int32_t touch_ = 0;
  bool pressed_ = false;
  bool dragging_ = false;
  bool rolling_ = false;  // until it rests, `onStoppedMoving` is due
  bool showing_bars_ = false;
};

// Hands presses, drags and the wheel of its node to a scroll view: the nearest one above, by default. A view
// around that one, which moves the other way, has its part of the drags: a row of rewards in a list of mails.
class UIDragScrollView : public Component, public PointerTarget {
 public:
  Field<UIScrollView> scrollView{"scrollView"};
  Ref<UIScrollView> View() const;

  void OnWake() override { MakeTouchable(node()); }
  void OnPress(bool pressed) override;
  void OnDrag(Vec2 delta) override;
  void OnScroll(float wheel) override;

 private:
  Ref<UIScrollView> OuterView() const;
};

// Beside the list inside a scroll view: brings the child that is nearest to the middle there after each drag.
class UICenterOnChild : public Component {
 public:
  Field<float> springStrength{"springStrength", 8};
  Signal<Node&> onCenter;

  void CenterOn(Node& child);
  void Recenter();
  Ref<Node> CenteredObject() const { return centered_; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<UIScrollView> view_;
  Ref<Node> centered_;
};

}  // namespace game
