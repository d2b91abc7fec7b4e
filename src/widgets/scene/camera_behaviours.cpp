/*
 * Moves and zooms cameras and fades a blur over their picture. CameraFollowCamera copies the main
 * camera in the Scroll phase. CameraChange first carries out a journey asked for through
 * ChangCameraPosition() and then follows the fingers, so both can move the camera in one frame.
 * BlurOptimizedMore sets curBlurSize in OnUpdate(), and Apply() draws with that value.
 */
#include "widgets/scene/camera_behaviours.h"

#include "engine/input.h"
#include "framework/anim/capped_time.h"

namespace game {

static const ComponentClass<CameraFollowCamera> kCameraFollowClass;
static const ComponentClass<CameraChange> kCameraChangeClass;
static const ComponentClass<BlurOptimizedMore> kBlurFilterClass;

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
  // The wait runs from the call, not from the arrival; a backtime of 0 or less brings no return.
  if (backTime_ > 0 && (backTime_ -= world().Clock().delta) <= 0) moveBack_ = true;
  if (moveBack_) moveBack_ = Travel(-1);
  FollowFingers();
}

// The target's position serves as a velocity along the eye's own axes: (0, 0, 2) moves it about 2
// units along its z axis in the second.
bool CameraChange::Travel(float direction) {
  const float seconds = world().Clock().delta;
  Node& eye = MyCamera->node();
  if (objTrans_) {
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
    MyCamera->node().SetWorldPosition(MyCamera->node().WorldPosition() -
                                      Vec3(fingers[0].delta * kDragFactor));
  }
  // Fingers at rest must not get further: their distance is unchanged, so IsEnLarge() would be
  // false and the view would widen every frame.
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

void BlurOptimizedMore::PlayBlurAnimation(Callback<> callback) {
  SetEnabled(true);
  isPlayBlurAnima_ = true;
  blurAnimaTimer_ = 0;
  playEndCallback_ = std::move(callback);
}

void BlurOptimizedMore::OnUpdate() {
  constexpr float kRounding = 1e-5f;
  if (!isPlayBlurAnima_) return;
  blurAnimaTimer_ += CappedDelta();
  // The tolerance ends the fade when summed frame times fall just short of the duration. A
  // duration of 0 ends on the first update, before anything is divided by it.
  isPlayBlurAnima_ = blurAnimaTimer_ + kRounding < blurAnimaDuration;
  curBlurSize = isPlayBlurAnima_ ? blurSize * (1 - blurAnimaTimer_ / blurAnimaDuration) : 0;
  if (isPlayBlurAnima_) return;
  // Switched off and emptied before the call, so a callback that starts the next fade isn't
  // undone.
  SetEnabled(false);
  std::exchange(playEndCallback_, {})();
}

void BlurOptimizedMore::Apply(Renderer& renderer, RenderTarget& from, RenderTarget& to) {
  constexpr float kCurveWidth = 1.64f;  // of one pass whose samples are a pixel apart
  if (curBlurSize <= 0) return renderer.Blit(from, to);
  const int halvings = downsample & 31;
  const Renderer::Temporary work(std::max(1, from.Width() >> halvings),
                                 std::max(1, from.Height() >> halvings));
  renderer.Blit(from, *work);
  // curBlurSize counts pixels of the full picture: 3 with one halving is 1.5 here, and at full
  // strength the two default passes get 1.64 * 1.5 and 1.64 * 2.5.
  const float step = std::ldexp(static_cast<float>(curBlurSize), -halvings);
  // Later passes are wider; they fade with the rest, so that the end of a fade makes no jump.
  const float widening = blurSize > 0 ? std::min(1.0f, curBlurSize / blurSize) : 1;
  for (int i = 0; i < blurIterations; ++i) {
    renderer.Blur(*work, kCurveWidth * (step + static_cast<float>(i) * widening));
  }
  renderer.Blit(*work, to);
}

}  // namespace game
