/*
 * Handles two kinds of camera: one that copies the main camera, and one that is sent on a short
 * trip or steered by touch. ChangCameraPosition only records a request; OnUpdate then plays the
 * way out, waits for the countdown and plays the way back, both ways through Travel. Touch is
 * handled in the same update, after the trip.
 */
#include "widgets/waiting/cameras.h"

#include "engine/input.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<CameraFollowCamera> kCameraFollowClass;
const ComponentClass<CameraChange> kCameraChangeClass;

}  // namespace

// After the late updates, in which a shake moves the main camera.
void CameraFollowCamera::OnWake() { world().At(Phase::Scroll).Add(this, &CameraFollowCamera::Follow); }

void CameraFollowCamera::Follow() {
  const Ref<Camera> own = node().GetComponent<Camera>(), main = Camera::Main();
  if (!Running() || !own || !main) return;
  node().SetWorldPosition(main->node().WorldPosition());
  node().SetWorldRotation(main->node().WorldRotation());
  own->size = static_cast<float>(main->size);
  own->farPlane = static_cast<float>(main->farPlane);
}

void CameraChange::ChangCameraPosition(const Ref<Node>& trans, float backtime) {
  objTrans_ = trans;
  backTime_ = backtime;
  moveTo_ = true;
}

bool CameraChange::IsEnLarge(Vec2 old_first, Vec2 old_second, Vec2 new_first, Vec2 new_second) {
  return (new_first - new_second).Length() > (old_first - old_second).Length();
}

void CameraChange::OnUpdate() {
  if (!MyCamera) return;
  if (moveTo_) moveTo_ = Travel(1);
  // The countdown starts with the request, so it also covers the way out: a backTime_ of 3 gives
  // one second out, two of rest, then the return. At 0 or less nothing is subtracted, so the
  // return starts once.
  if (backTime_ > 0 && (backTime_ -= world().Clock().delta) <= 0) moveBack_ = true;
  if (moveBack_) moveBack_ = Travel(-1);
  FollowFingers();
}

bool CameraChange::Travel(float direction) {
  const float seconds = world().Clock().delta;
  Node& eye = MyCamera->node();
  if (objTrans_) {
    // The target's position serves as an offset in the camera's own axes, not as a destination.
    eye.SetWorldPosition(eye.WorldPosition() +
                         eye.WorldRotation() * objTrans_->WorldPosition() * (direction * seconds));
  }
  if ((time_ += seconds) < 1) return true;
  time_ = 0;
  return false;
}

void CameraChange::FollowFingers() {
  constexpr float kDragFactor = 0.1f, kNarrowest = 30, kWidest = 50;
  const auto fingers = Input::Current().Fingers();
  if (fingers.size() == 1) {
    // Subtracted, so the camera moves against the drag.
    MyCamera->node().SetWorldPosition(MyCamera->node().WorldPosition() -
                                      Vec3(fingers[0].delta * kDragFactor));
  }
  // Resting fingers would otherwise count as not moving apart and widen the view.
  if (fingers.size() < 2 || (fingers[0].delta == Vec2() && fingers[1].delta == Vec2())) return;
  const float view = MyCamera->fieldOfView;
  if (IsEnLarge(vecOnePoint_, vecTwoPoint_, fingers[0].position, fingers[1].position)) {
    if (view >= kNarrowest) MyCamera->fieldOfView = view - 1;
  } else if (view <= kWidest) {
    MyCamera->fieldOfView = view + 1;
  }
  vecOnePoint_ = fingers[0].position;
  vecTwoPoint_ = fingers[1].position;
}

}  // namespace game
