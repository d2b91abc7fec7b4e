/*
 * Scrolls by moving the view's node and shifting the panel's clip offset the opposite way, so that
 * the window stays while the content passes under it. UIDragScrollView hands presses, drags and
 * wheel turns to the views. Press() and Drag() gather the finger's way; Advance() makes a speed of
 * it and carries out timed moves, springs and free rolling. Limits rest on Correction(), the way
 * that is missing to a permitted place. UICenterOnChild waits for the end of a drag and springs
 * the nearest child to the middle.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/drag_step.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "engine/ui/spring.h"
#include "engine/ui/system.h"

namespace game {
namespace {

const ComponentClass<UIScrollView, &UIScrollView::ResetPosition> kScrollView;
const ComponentClass<UIDragScrollView> kDragScrollView;
const ComponentClass<UICenterOnChild> kCenterOnChild;

// A finger's speed is taken over about this long, so that a rest before it lifts counts.
constexpr float kSpeedTime = 0.05f;
constexpr float kFriction = 3;      // of rolling content: what a second leaves of its speed is e^-3
constexpr float kEndFriction = 25;  // beyond an end
constexpr float kPullBack = 12;     // strength of the spring at the ends
constexpr float kSlowest = 15;      // units a second that still count as moving
constexpr float kCatch = 200;       // units a second from which a touch only stops the content
// Smaller corrections count as none, so that rounding can't keep the content from coming to rest.
constexpr float kExact = 0.01f;
constexpr float kRestDistance = 0.1f;  // closer to its end a spring is there

}  // namespace

void UIScrollView::OnWake() {
  panel_ = node().GetComponent<UIPanel>();
  if (!panel_) panel_ = &node().AddComponent<UIPanel>();
  for (const Ref<UIProgressBar>& bar : {Ref(horizontalScrollBar), Ref(verticalScrollBar)}) {
    if (bar) bar->onChange.Add(this, &UIScrollView::OnBar);
  }
}

void UIScrollView::OnEnable() { world().At(Phase::Scroll).AddOnce(this, &UIScrollView::Advance); }

void UIScrollView::OnDisable() {
  world().At(Phase::Scroll).Remove(this, &UIScrollView::Advance);
  // Drops the finger without LetGo(), so onDragFinished isn't called for a view that is switched
  // off in the middle of a drag.
  pressed_ = dragging_ = rolling_ = false;
  speed_ = {};
  timed_.reset();
  spring_.reset();
}

// Factors for the finger's way on each axis. An axis with 0 is locked, and is also left out when
// limits and fitting are checked.
Vec2 UIScrollView::Weight() const {
  switch (movement) {
    case ScrollMovement::Horizontal: return {1, 0};
    case ScrollMovement::Vertical: return {0, 1};
    case ScrollMovement::Unrestricted: return {1, 1};
    case ScrollMovement::Custom: break;
  }
  return customMovement;
}

bool UIScrollView::BeginsAtRight() const {
  const Node* around = node().Parent();
  const auto box = around ? around->GetComponent<UIBox>() : nullptr;
  return movement == ScrollMovement::Horizontal && box && box->Turned();
}

Vec2 UIScrollView::Rest() const {
  const Vec2 part = PartOf(contentPivot);
  // Mirrored for a turned box, whose content begins at the right: a rest of 0 becomes 1.
  return BeginsAtRight() ? Vec2{1 - part.x, part.y} : part;
}

Rect UIScrollView::Bounds() const {
  // Starts without a box rather than with an empty one, which would draw the origin into the
  // bounds.
  std::optional<Rect> bounds;
  for (const Node* child : node().Children()) {
    if (const auto box = BoundsOf(*child, node())) bounds = bounds ? bounds->Including(*box) : *box;
  }
  return bounds.value_or(Rect());
}

UIScrollView::Edges UIScrollView::Beyond() const {
  const Rect content = Bounds(), view = panel_->FinalClipRegion();
  const Vec2 weight = Weight();
  return {weight.x != 0 && content.x < view.x, weight.x != 0 && content.Right() > view.Right(),
          weight.y != 0 && content.y < view.y, weight.y != 0 && content.Top() > view.Top()};
}

UIScrollView::Extent UIScrollView::Measure() const {
  const Vec2 soft = panel_->clipSoftness;
  const Rect region = panel_->FinalClipRegion();
  // The soft border is taken off on both sides, so content at its end stands clear of the fade.
  const Rect view = {region.x + soft.x, region.y + soft.y, region.width - 2 * soft.x,
                     region.height - 2 * soft.y};
  const Rect content = Bounds();
  // Negative where there is room to spare: in a view of 300, content of 500 hides 200 and content
  // of 200 hides -100.
  return {content, view, content.Size() - view.Size()};
}

bool UIScrollView::Fits() const {
  const Vec2 hidden = Measure().hidden;
  return (Weight().x == 0 || hidden.x <= 0) && (Weight().y == 0 || hidden.y <= 0);
}

bool UIScrollView::AtRest() const {
  return !pressed_ && !timed_ && !spring_ && speed_ == Vec2() &&
         (!restrictWithinPanel || Correction().Length() < kExact);
}

// How far the content would still have to go if it had first been moved by `moved`. The wheel uses
// this to check a target before going there.
Vec2 UIScrollView::Correction(Vec2 moved) const {
  const auto [content, view, hidden] = Measure();
  const Vec2 corner = Vec2{content.x, content.y} + moved;
  Vec2 way = panel_->ConstrainOffset({corner.x, corner.y, content.width, content.height});
  // What fits doesn't lie just anywhere.
  const Vec2 rest = Rest();
  // The spare room is divided by the rest: with view.x 0, hidden -100 and a rest of 0.5, the
  // content's left edge goes to 50.
  if (hidden.x < 0) way.x = view.x - hidden.x * rest.x - corner.x;
  if (hidden.y < 0) way.y = view.y - hidden.y * rest.y - corner.y;
  return {Weight().x == 0 ? 0 : way.x, Weight().y == 0 ? 0 : way.y};
}

bool UIScrollView::Restrict(bool instant, bool horizontal, bool vertical) {
  Vec2 way = Correction();
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  if (way.Length() < kExact) return false;
  // Here the content hasn't moved yet on return; later calls of Advance() carry out the spring.
  // Other effects, and an instant call, jump at once.
  if (!instant && dragEffect == DragEffect::MomentumAndSpring) {
    SpringTo(node().Position() + Vec3(way), kPullBack);
    return true;
  }
  MoveRelative(Vec3(way));
  speed_ = {};
  if (horizontal && !vertical && way.x != 0) onDragMovingToTheEnd((way.x > 0) != BeginsAtRight());
  if (vertical && !horizontal && way.y != 0) onDragMovingToTheEnd(way.y < 0);
  return true;
}

void UIScrollView::Shift(Vec3 way) {
  node().SetPosition(node().Position() + way);
  // Must go with the line above, by the opposite amount: when the node goes 30 to the right, the
  // region goes 30 to the left within it and so stays in place on the screen.
  panel_->clipOffset -= way.Xy();
  UpdateScrollbars();
  onMoving(way);
}

void UIScrollView::MoveRelative(Vec3 relative, float time) {
  timed_.reset();
  if (time > 0) {
    spring_.reset();
    speed_ = {};
    timed_ = {node().Position(), node().Position() + relative, time};
  } else {
    // Speed and spring are left alone, because Drag() comes this way at every step and the speed
    // gathered so far must outlast it.
    Shift(relative);
  }
}

void UIScrollView::MoveAbsolute(Vec3 world_way) {
  const Node* around = node().Parent();
  // The node's position is counted in its parent's space, so the way is turned into that first.
  MoveRelative(around ? around->ToWorld().Inverse().Vector(world_way) : world_way);
}

void UIScrollView::SpringTo(Vec3 position, float strength, Callback<> finished) {
  speed_ = {};
  timed_.reset();
  // Replaces a spring that is still running; the callback of that one is dropped uncalled.
  spring_ = {position, strength, std::move(finished)};
}

void UIScrollView::SetDragAmount(float x, float y) {
  const auto [content, view, hidden] = Measure();
  // Amounts count from the left and from the top. With view.x 0 and 200 hidden, x = 0.25 puts the
  // content's left edge at -50. For y, 0 aligns the upper edges, hence 1 - y. Negative hidden
  // sizes work too and place content that fits.
  const Vec2 way = {view.x - hidden.x * x - content.x, view.y - hidden.y * (1 - y) - content.y};
  speed_ = {};
  spring_.reset();
  MoveRelative({Weight().x == 0 ? 0 : way.x, Weight().y == 0 ? 0 : way.y});
}

Vec2 UIScrollView::DragAmount() const {
  const auto [content, view, hidden] = Measure();
  const auto part = [](float before, float hidden) {
    // Content that fits gives 0, which also avoids dividing by zero.
    return hidden > 0 ? std::clamp(before / hidden, 0.0f, 1.0f) : 0;
  };
  return {part(view.x - content.x, hidden.x), part(content.Top() - view.Top(), hidden.y)};
}

void UIScrollView::ResetPosition() {
  rolling_ = false;
  const Vec2 part = Rest();
  // Rest() counts from the bottom and a drag amount from the top, so y is turned round.
  SetDragAmount(part.x, 1 - part.y);
}

void UIScrollView::UpdateScrollbars() {
  if (!horizontalScrollBar && !verticalScrollBar) return;
  const Rect content = Bounds(), view = panel_->FinalClipRegion();
  UpdateScrollbars(horizontalScrollBar, view.x - content.x, content.Right() - view.Right(), content.width,
                   view.width, false);
  UpdateScrollbars(verticalScrollBar, content.Top() - view.Top(), view.y - content.y, content.height,
                   view.height, false);
}

void UIScrollView::UpdateScrollbars(const Ref<UIProgressBar>& bar, float before, float after, float content,
                                    float view, bool inverted) {
  if (!bar) return;
  // Pulled beyond an end, the bar gets shorter.
  const float over = std::max(0.0f, -before) + std::max(0.0f, -after);
  before = std::max(0.0f, before);
  after = std::max(0.0f, after);
  const float hidden = before + after;
  // Setting the value can run the bar's onChange and with it OnBar(), which would move the content
  // again. The flag makes OnBar() ignore changes that come from here.
  showing_bars_ = true;
  if (const Ref<UIScrollBar> scroll_bar = bar.As<UIScrollBar>()) {
    // A view of 300 on content of 500 gives 0.6; pulled 60 beyond an end, it gives 240 / 500 =
    // 0.48.
    scroll_bar->SetBarSize(content > 0 ? std::max(0.0f, view - over) / std::max(content, view) : 1);
  }
  const float value = hidden > 0 ? before / hidden : 0;
  bar->SetValue(inverted ? 1 - value : value);
  showing_bars_ = false;
}

void UIScrollView::OnBar() {
  if (showing_bars_) return;
  const Vec2 now = DragAmount();
  // An axis without a bar is given its present amount, so that moving one bar doesn't reset the
  // other axis.
  SetDragAmount(horizontalScrollBar ? horizontalScrollBar->Value() : now.x,
                verticalScrollBar ? verticalScrollBar->Value() : now.y);
}

void UIScrollView::Press(bool pressed) {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  const Node* around = node().Parent();
  if (disableDrag || !Running() || !touch || !around) return;
  if (!pressed) {
    // Another finger that lifts doesn't end the drag.
    if (pressed_ && touch->id == touch_) LetGo();
    return;
  }
  if (pressed_) return;  // the first finger has it
  if (UISystem::Current().drags.Held()) return;
  // Content that fits can still be gripped while it is out of its place.
  if (disableDragIfFits && Fits() && Correction().Length() < kRestDistance) return;
  // Must be asked before the speed is cleared below: a touch that catches rolling content is not
  // meant for the button under it.
  if (speed_.Length() > kCatch) touch->clicks = false;
  touch_ = touch->id;
  pressed_ = true;
  dragging_ = false;
  speed_ = dragged_ = {};
  timed_.reset();
  spring_.reset();
  // Measured in the parent's space, because the node itself moves along with the drag.
  if (const auto point = UISystem::TouchedPoint(*around)) last_ = around->FromWorld(*point).Xy();
}

void UIScrollView::LetGo() {
  pressed_ = false;
  if (std::exchange(dragging_, false)) onDragFinished();
}

void UIScrollView::Drag() {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  if (!pressed_ || !touch || touch->id != touch_) return;
  const Node& around = *node().Parent();
  const auto point = UISystem::TouchedPoint(around);
  if (!point) return;
  const Vec2 place = around.FromWorld(*point).Xy();
  Vec2 way = place - last_;
  last_ = place;
  if (!dragging_) {
    // Rolling is set from the first step, so that Advance() reports onStoppedMoving once all is at
    // rest.
    dragging_ = rolling_ = true;
    way = BeyondSlack(way, touch->id);
    onDragStarted();
  }
  way = way * Weight();
  if (restrictWithinPanel && dragEffect == DragEffect::MomentumAndSpring) {
    // Beyond an end it follows ever more slowly, by half a view at most.
    const Vec2 beyond = Correction(), half = panel_->FinalClipRegion().Size() / 2;
    const auto resist = [](float over, float most) {
      // With half a view of 150, content 75 beyond its end follows at (1 - 0.5) / 2, a quarter of
      // the finger's way; from 150 on it stands still.
      return over == 0 ? 1 : std::max(0.0f, 1 - std::abs(over) / most) / 2;
    };
    way = way * Vec2{resist(beyond.x, half.x), resist(beyond.y, half.y)};
  }
  // Taken after weight and resistance, so the speed on release is that of the content and not of
  // the finger.
  dragged_ += way;
  MoveRelative(Vec3(way));
  if (restrictWithinPanel && dragEffect != DragEffect::MomentumAndSpring) RestrictWithinBounds(true);
}

void UIScrollView::Scroll(float wheel) {
  if (disableDrag || !Running() || Fits() || UISystem::Current().drags.Held()) return;
  const float back = BeginsAtRight() ? -wheel : wheel;
  const Vec2 step = Weight().y != 0 ? Vec2{0, -wheel * wheelStep} : Vec2{back * wheelStep, 0};
  // Quick turns add up.
  const Vec3 from = spring_ ? spring_->to : node().Position();
  // What the running spring still has to go is added: 20 left and a step of 40 make 60.
  const Vec2 way = (from - node().Position()).Xy() + step;
  // The target is corrected beforehand, so the wheel doesn't spring past an end and back.
  SpringTo(node().Position() + Vec3(way + Correction(way)), 15);
  rolling_ = true;
}

// The sum of a speed that fades by e^-3t: 300 units a second still roll about 100 units.
Vec2 UIScrollView::RollingWay() const { return speed_ / kFriction; }

void UIScrollView::Advance() {
  const float seconds = world().Clock().real_delta;
  // A node that was switched off under the finger doesn't report that the finger is up.
  const auto is_down = [this](const Touch& touch) { return touch.id == touch_ && !touch.ended; };
  if (pressed_ && std::ranges::none_of(Input::Current().Touches(), is_down)) LetGo();
  // New content has its places once a frame has passed.
  if (std::exchange(shown_version_, seen_version_) != seen_version_) UpdateScrollbars();
  // Stored after the comparison above, so a change found now reaches the bars with the next call.
  seen_version_ = node().TreeVersion();
  if (timed_) AdvanceTimed(seconds);
  if (pressed_) {
    const float weight = std::min(1.0f, seconds / kSpeedTime);
    // A moving average: a frame of 0.02 s has weight 0.4, so 10 units dragged from a standstill
    // give 0.4 * 500 = 200 units a second. Frames without movement pull the speed down, and one of
    // 0.05 s or more replaces it.
    if (seconds > 0) speed_ = speed_ * (1 - weight) + dragged_ / seconds * weight;
    dragged_ = {};
  } else if (spring_) {
    AdvanceSpring(seconds);
  } else if (rolling_ && !timed_) {
    Roll(seconds);
  }
  if (rolling_ && AtRest()) {
    // Cleared before the callback, which may itself set the content rolling again.
    rolling_ = false;
    onStoppedMoving();
  }
}

void UIScrollView::AdvanceTimed(float seconds) {
  timed_->passed += seconds;
  const Vec3 next = Lerp(timed_->from, timed_->to, timed_->passed / timed_->time);
  // Before Shift(), whose onMoving may start another timed move that a later reset would throw
  // away.
  if (timed_->passed >= timed_->time) timed_.reset();
  Shift(next - node().Position());
}

void UIScrollView::AdvanceSpring(float seconds) {
  const Vec3 rest = spring_->to - node().Position();
  const Vec3 way = rest * SpringPart(spring_->strength, seconds);
  if ((rest - way).Length() > kRestDistance) {
    Shift(way);
    return;
  }
  // Taken out before the spring is reset, and called last, when the content is exactly at its
  // target; so the callback can start a new spring.
  const Callback<> finished = std::move(spring_->finished);
  spring_.reset();
  Shift(rest);
  finished();
}

// The content goes on by itself, slower and slower; beyond an end it is drawn back.
void UIScrollView::Roll(float seconds) {
  if (dragEffect == DragEffect::None) speed_ = {};
  const Vec2 beyond = restrictWithinPanel ? Correction() : Vec2();
  const float friction = beyond == Vec2() ? kFriction : kEndFriction;
  // The exact way under fading speed, whatever the frame rate: 300 units a second at friction 3 go
  // about 26 units in 0.1 s and leave about 222 units a second.
  Vec2 way = speed_ * ((1 - std::exp(-friction * seconds)) / friction);
  speed_ *= std::exp(-friction * seconds);
  // Fading alone would take very long to reach zero, and AtRest() asks for exactly zero.
  if (speed_.Length() < kSlowest) speed_ = {};
  if (dragEffect == DragEffect::MomentumAndSpring) {
    way += beyond.Length() < kRestDistance ? beyond : beyond * SpringPart(kPullBack, seconds);
  }
  if (way != Vec2()) Shift(Vec3(way));
  if (restrictWithinPanel && dragEffect != DragEffect::MomentumAndSpring) RestrictWithinBounds(true);
}

Ref<UIScrollView> UIDragScrollView::View() const {
  return scrollView ? Ref<UIScrollView>(scrollView) : node().GetComponentInParent<UIScrollView>();
}

// The next view further out, if the two have no axis in common, such as a vertical list around a
// horizontal row. With a shared axis, one finger would move both along it, so there is none.
Ref<UIScrollView> UIDragScrollView::OuterView() const {
  const Ref<UIScrollView> view = View();
  const Node* around = view ? view->node().Parent() : nullptr;
  const Ref<UIScrollView> outer = around ? around->GetComponentInParent<UIScrollView>() : nullptr;
  if (!outer || (outer->CanMoveVertically() && view->CanMoveVertically())) return {};
  return outer->CanMoveHorizontally() && view->CanMoveHorizontally() ? nullptr : outer;
}

void UIDragScrollView::OnPress(bool pressed) {
  if (!Enabled()) return;
  // Both views take the same finger; the weights of each let through its own axis.
  for (const Ref<UIScrollView>& view : {View(), OuterView()}) {
    if (view) view->Press(pressed);
  }
}

void UIDragScrollView::OnDrag(Vec2 /*delta*/) {
  if (!Enabled()) return;
  for (const Ref<UIScrollView>& view : {View(), OuterView()}) {
    if (view) view->Drag();
  }
}

// Unlike a drag, a turn moves just one view; the outer one also gets it when the inner content
// fits.
void UIDragScrollView::OnScroll(float wheel) {
  const Ref<UIScrollView> view = View(), outer = OuterView();
  if (!view || !Enabled()) return;
  // Who turns it in a list wants to go on in the list, whatever row comes under the pointer.
  const bool is_row = outer && outer->CanMoveVertically() && !outer->Fits();
  (outer && (is_row || view->Fits()) ? outer : view)->Scroll(wheel);
}

void UICenterOnChild::OnEnable() {
  view_ = node().GetComponentInParent<UIScrollView>();
  if (view_) view_->onDragFinished.AddOnce(this, &UICenterOnChild::Recenter);
}

void UICenterOnChild::OnDisable() {
  if (view_) view_->onDragFinished.Remove(this, &UICenterOnChild::Recenter);
}

void UICenterOnChild::Recenter() {
  if (!view_) return;
  // Aims at what will be in the middle once the content has rolled out: if it has 100 to go to the
  // right, that is the child now 100 left of the middle. The speed is still there, as LetGo()
  // calls this before any spring clears it.
  const Vec2 middle = view_->Panel().FinalClipRegion().Centre() - view_->RollingWay();
  Node* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (Node* child : node().Children()) {
    if (!child->IsActive() || child->UiHidden()) continue;
    const float distance = (view_->node().FromWorld(child->WorldPosition()).Xy() - middle).Length();
    // Of two children at equal distance the earlier one stays chosen.
    if (distance >= least) continue;
    least = distance;
    nearest = child;
  }
  if (nearest) CenterOn(*nearest);
}

void UICenterOnChild::CenterOn(Node& child) {
  if (!view_) return;
  Vec2 way = view_->Panel().FinalClipRegion().Centre() - view_->node().FromWorld(child.WorldPosition()).Xy();
  if (!view_->CanMoveHorizontally()) way.x = 0;
  if (!view_->CanMoveVertically()) way.y = 0;
  view_->SpringTo(view_->node().Position() + Vec3(way), springStrength);
  // The spring starts anew each time, but onCenter is called only when the child is another one
  // than before.
  if (centered_ == &child) return;
  centered_ = &child;
  onCenter(child);
}

}  // namespace game
