#pragma once

#include <optional>

#include "engine/base/signal.h"
#include "engine/pointer.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"

namespace game {

// A panel whose content is moved by a finger, the wheel, its bars or code. What moves is the node of the
// panel; its clip region moves the other way and so stays in place.
class UIScrollView : public Component {
 public:
  enum class Movement { Horizontal, Vertical, Unrestricted, Custom };
  enum class DragEffect { None, Momentum, MomentumAndSpring };

  Field<Movement> movement{"movement", Movement::Vertical};
  Field<Vec2> customMovement{"customMovement", Vec2{1, 0}};
  Field<DragEffect> dragEffect{"dragEffect", DragEffect::MomentumAndSpring};
  Field<bool> restrictWithinPanel{"restrictWithinPanel", true};
  Field<bool> disableDragIfFits{"disableDragIfFits", true};
  Field<bool> disableDrag{"disableDrag", false};  // presses are ignored; code still moves it
  Field<float> scrollWheelFactor{"scrollWheelFactor", 0.25f};
  Field<float> momentumAmount{"momentumAmount", 35};
  Field<Pivot> contentPivot{"contentPivot", Pivot::TopLeft};  // where the content rests
  Field<UIProgressBar> horizontalScrollBar{"horizontalScrollBar"};
  Field<UIProgressBar> verticalScrollBar{"verticalScrollBar"};

  // Told with the way of the content after every relative move, also by drags.
  Signal<Vec3> onMoving;
  // Told when the content is put back at an end at once: true at the right or lower end.
  Signal<bool> onDragMovingToTheEnd;
  Signal<> onDragStarted;
  Signal<> onDragFinished;   // the finger is up
  Signal<> onStoppedMoving;  // the content is at rest

  UIPanel& Panel() const;
  bool CanMoveHorizontally() const;
  bool CanMoveVertically() const;

  // By a way in the content's own units, over `time` seconds of real time.
  virtual void MoveRelative(Vec3 relative, float time = 0);
  void MoveAbsolute(Vec3 world_way);
  // To a position of the panel's node, like a spring: the first tenth of a second covers strength tenths of
  // what is left.
  void SpringTo(Vec3 position, float strength = 13, Callback<> finished = {});
  void DisableSpring();
  void StopMoving();
  bool IsMoving() const;
  Vec2 CurrentMomentum() const { return momentum_; }

  // Of the content, in the panel's space.
  Rect Bounds() const;
  void InvalidateBounds() { bounds_.reset(); }
  // Pulls content back that left an end free. Answers whether it had to.
  bool RestrictWithinBounds(bool instant, bool horizontal = true, bool vertical = true);
  // Back to where the content rests, which also holds when it fits.
  void ResetPosition();
  // 0 is the left or upper end, 1 the other.
  void SetDragAmount(float x, float y);
  Vec2 DragAmount() const;

  virtual void UpdateScrollbars(bool recalculate_bounds = true);
  // A bar for content of which `before` and `after` lie outside the view.
  void UpdateScrollbars(UIProgressBar& bar, float before, float after, float content, float view,
                        bool inverted);

  // Content lies beyond that edge of the view. Only for custom movement, whose weight is not 0.
  bool ShouldUpMove() const;
  bool ShouldDownMove() const;
  bool ShouldLeftMove() const;
  bool ShouldRightMove() const;

  // What drag-forwarding components tell; other code may press and drag, too.
  void Press(bool pressed);
  void Drag();
  void Scroll(float wheel);

  void OnWake() override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  struct Timed {
    Vec3 from, to;
    float time, passed;
  };
  struct Spring {
    Vec3 to;
    float strength;
    Callback<> finished;
  };
  void Advance();
  void MoveNow(Vec3 relative);
  bool ShouldMove() const;
  Vec2 Correction() const;
  void OnBar();

  std::optional<Timed> timed_;
  std::optional<Spring> spring_;
  mutable std::optional<Rect> bounds_;
  mutable uint32_t bounds_version_ = 0;
  Vec2 momentum_;
  Vec3 last_point_;
  float wheel_ = 0;
  int32_t touch_ = 0;
  bool pressed_ = false;
  bool dragging_ = false;
  bool moving_ = false;
  bool ignore_bars_ = false;
};
template <>
struct EnumNames<UIScrollView::Movement> {
  static constexpr std::pair<std::string_view, UIScrollView::Movement> kAll[] = {
      {"horizontal", UIScrollView::Movement::Horizontal},
      {"vertical", UIScrollView::Movement::Vertical},
      {"unrestricted", UIScrollView::Movement::Unrestricted},
      {"custom", UIScrollView::Movement::Custom}};
};
template <>
struct EnumNames<UIScrollView::DragEffect> {
  static constexpr std::pair<std::string_view, UIScrollView::DragEffect> kAll[] = {
      {"none", UIScrollView::DragEffect::None},
      {"momentum", UIScrollView::DragEffect::Momentum},
      {"momentumAndSpring", UIScrollView::DragEffect::MomentumAndSpring}};
};

// Hands presses, drags and the wheel of its node to a scroll view: without one, the nearest above.
class UIDragScrollView : public Component, public PointerTarget {
 public:
  Field<UIScrollView> scrollView{"scrollView"};

  void OnWake() override;
  void OnPress(bool pressed) override;
  void OnDrag(Vec2 delta) override;
  void OnScroll(float wheel) override;

 private:
  Ref<UIScrollView> View() const;
};

// Scrolls so that a child lies in the middle, and reports which one does after each drag.
class UICenterOnChild : public Component {
 public:
  Field<float> springStrength{"springStrength", 8};
  Signal<Node&> onCenter;

  void CenterOn(Node& child);
  void Recenter();  // on the child nearest to the middle
  Ref<Node> CenteredObject() const { return centered_; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<UIScrollView> view_;
  Ref<Node> centered_;
};

}  // namespace game
