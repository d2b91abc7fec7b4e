#include "battle/view/input/background_drag.h"

#include <utility>

#include "battle/view/input/input_manager.h"
#include "engine/drag_step.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"

namespace game {
namespace {

const ComponentClass<UIScreenBackgroundDrag, &UIScreenBackgroundDrag::OnDragEvent> kBackgroundDragClass;

// Of an automatic move, which slows down towards its end.
float Covered(float time) { return time * (2 - time); }

constexpr float kSlantedReach = 1.4142135f;  // a battle's ground is seen at 45 degrees

// Moves `position` against the drag, at most `reach` from the centre. Returns false at that limit.
bool DragAlong(float& position, float delta, float centre, float reach) {
  if (reach <= 0) return false;
  const float wanted = position - delta;
  position = std::clamp(wanted, centre - reach, centre + reach);
  return position == wanted;
}

}  // namespace

void UIScreenBackgroundDrag::Enable(bool enabled) {
  enabled_ = enabled;
  if (const auto relay = world().FindComponent<UIScreenBackgroundMessage>()) {
    relay->input.dragMsgReceiver = enabled ? &node() : nullptr;
  }
}

Vec2 UIScreenBackgroundDrag::ViewSize() const {
  return MainScreen().Size() * (2 * node().GetComponent<Camera>()->size / MainScreen().height);
}

bool UIScreenBackgroundDrag::DragBg(Vec2 delta) {
  if (sceneType == EmSceneType::UI) return false;
  const Vec2 reach = (background.Size() - ViewSize()) / 2, centre = background.Centre();
  Vec3 at = node().Position();
  bool is_free = DragAlong(at.x, delta.x, centre.x, reach.x);
  if (sceneType == EmSceneType::PVEBattle)
    is_free |= DragAlong(at.y, delta.y, centre.y, reach.y * kSlantedReach);
  SetCameraPos(at.x, at.y, at.z);
  return is_free;
}

void UIScreenBackgroundDrag::SetCameraPos(float x, float y, float z) {
  const Vec2 shift = node().Position().Xy() - Vec2{x, y};
  node().SetPosition({x, y, z});
  for (const SceneLayerData& data : sceneLayerList) {
    const Vec3 offset((x - background.Centre().x) * data.moveFactor, 0);
    if (data.layer) data.layer->SetWorldPosition(data.initialLayerPos + offset);
  }
  moved(shift);
}

void UIScreenBackgroundDrag::OnDragEvent(Vec2 delta) {
  if (isPlayFocusAnima || blocks_input_ || GameStateManager::Instance().IsLoading()) return;
  EndAutoMove();
  if (const Shared<PointerTouch>& touch = PointerEvents::Current().CurrentTouch()) {
    const bool held_by_another = finger_ && finger_ != touch && finger_->Owners() > 1;
    if (held_by_another) return;
    finger_ = touch;
    if (touch->delta == touch->total) delta = BeyondSlack(delta, touch->id);
  }
  DragBg(delta);
  drag_step_ = delta;
  glide_time_ = DRAG_INERTIA_TIME;
  dragged_at_ = world().Clock().real_time;
}

void UIScreenBackgroundDrag::AutoMove(float dx, float dy) {
  if (sceneType != EmSceneType::MainCity && sceneType != EmSceneType::PVEBattle) return;
  ForceInputCtrl::ShowForceInputPanel();
  blocks_input_ = true;
  auto_way_ = {dx, dy};
  auto_time_ = glide_time_ = 0;
}

void UIScreenBackgroundDrag::Pan(float dx) {
  if (blocks_input_) return;
  auto_way_ = auto_way_ * (1 - Covered(auto_time_)) + Vec2{dx, 0};
  auto_time_ = glide_time_ = 0;
}

void UIScreenBackgroundDrag::MoveTo(float x, float y) {
  AutoMove(x - node().Position().x, y - node().Position().y);
}

void UIScreenBackgroundDrag::EndAutoMove() {
  if (std::exchange(blocks_input_, false)) ForceInputCtrl::HideForceInputPanel();
  auto_time_ = AUTO_MOVE_TIME;
}

// A touch stops the scene, and a finger that rests before it lifts leaves it where it is.
void UIScreenBackgroundDrag::Glide(float seconds) {
  constexpr double kRest = 0.1;
  const bool is_touched = Input::Exists() && !Input::Current().Touches().empty();
  if (is_touched && world().Clock().real_time - dragged_at_ > kRest) glide_time_ = 0;
  if (!is_touched) glide_time_ = DragBg(drag_step_ * glide_time_) ? glide_time_ - seconds : 0;
}

// What an automatic move was to show is shown once the scene is in sight again.
void UIScreenBackgroundDrag::OnEnable() {
  if (const Vec2 way = std::exchange(way_left_, {}); way != Vec2()) AutoMove(way.x, way.y);
}

void UIScreenBackgroundDrag::OnDisable() {
  way_left_ = blocks_input_ ? auto_way_ * (1 - Covered(auto_time_)) : Vec2();
  EndAutoMove();
  glide_time_ = 0;
}

void UIScreenBackgroundDrag::OnUpdate() {
  const float seconds = world().Clock().delta;
  if (seconds == 0) return;  // a glide step does not scale with the frame's time
  if (glide_time_ > 0) Glide(seconds);
  if (!IsAutoMoving()) return;
  const float time = std::min(auto_time_ + seconds, AUTO_MOVE_TIME);
  const bool is_free = DragBg(auto_way_ * (Covered(auto_time_) - Covered(time)));
  if (!is_free || time == AUTO_MOVE_TIME) return EndAutoMove();
  auto_time_ = time;
}

float UIScreenBackgroundDrag::WayIntoView(const Rect& rect) const {
  constexpr float kOut = 0.1f, kAtBorder = 2;  // from how far on something is out of sight, or at the end
  const Rect view = Rect::Around(node().Position().Xy(), ViewSize());
  const bool out_left = view.x - rect.x > kOut, out_right = rect.Right() - view.Right() > kOut;
  const bool at_left = view.x <= background.x + kAtBorder;
  const bool at_right = view.Right() >= background.Right() - kAtBorder;
  if ((out_left && at_left) || (out_right && at_right)) return 0;
  if (out_right) return rect.Right() - view.Right();
  return out_left ? rect.x - view.x : 0;
}

}  // namespace game
