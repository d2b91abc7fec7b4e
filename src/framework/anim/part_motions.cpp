/*
 * Moves single parts of a window along curves given as points. MoveToTargetAnimation flies an
 * object between two places, counting time in OnUpdate; PartsAnimationCtrl slides or scales a part
 * to its rest in a routine that a click restarts. FightPowerChangeAnimation rolls a number and
 * then hands it to a MoveToTargetAnimation for the flight.
 */
#include "framework/anim/part_motions.h"

#include "engine/animation/clip_player.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

namespace game {
namespace {

const ComponentClass<MoveToTargetAnimation> kMoveToTargetClass;
const ComponentClass<PartsAnimationCtrl, &PartsAnimationCtrl::ResetAnimation,
                     &PartsAnimationCtrl::OnResetClick>
    kPartsClass;
const ComponentClass<PartsAnimationMountCtrl> kPartsMountClass;
const ComponentClass<FightPowerChangeAnimation> kPowerChangeClass;

}  // namespace

// The points must ascend in x. Before the first and after the last the value stands still, and
// without points the time itself is the value. With (0.5, 1) and (1, 0), time 0.75 gives 0.5. The
// divisor is not zero, since `after` lies beyond the time and `before` does not.
float Evaluate(const CurvePoints& curve, float time) {
  if (curve.empty()) return time;
  const auto after = std::ranges::find_if(curve, [&](Vec2 point) { return point.x > time; });
  if (after == curve.begin()) return after->y;
  if (after == curve.end()) return curve.back().y;
  const Vec2 before = *(after - 1);
  return std::lerp(before.y, after->y, (time - before.x) / (after->x - before.x));
}

void MoveToTargetAnimation::Play(Callback<> callback) {
  if (!orgPos_) orgPos_ = moveObject->Position();  // among its neighbours: all may move with the window
  // Put back before its world position is read, or a second flight would start where the first
  // ended.
  moveObject->SetPosition(*orgPos_);
  Play(moveObject->WorldPosition(), target->WorldPosition(), std::move(callback));
}

// A flight that is still under way is replaced, and its callback is not called.
void MoveToTargetAnimation::Play(Vec3 start, Vec3 end, Callback<> playEndCB) {
  node().SetActive(true);
  isPlay_ = true;
  myTime_ = 0;
  start_ = start;
  moveVector_ = end - start;
  moveObject->SetWorldPosition(start);
  playEndCallBack_ = std::move(playEndCB);
}

void MoveToTargetAnimation::OnUpdate() {
  if (!isPlay_) return;
  myTime_ += CappedRealDelta();
  // A duration of 0 counts as done at once and is not divided by.
  const float done = myTime_ < duration ? myTime_ / duration : 1;
  moveObject->SetWorldPosition(start_ + moveVector_ * Evaluate(posCurve, done));
  // Empty curves are handled here, because Evaluate would return the progress: the object would
  // grow from 0 and be hidden for the first half.
  moveObject->SetScale(scaleCurve.empty() ? 1 : Evaluate(scaleCurve, done));
  moveObject->SetUiHidden(!activeCurve.empty() && Evaluate(activeCurve, done) <= 0.5f);
  if (done < 1) return;
  // All is settled before the callback, which may therefore start the next flight on this same
  // object.
  isPlay_ = false;
  node().SetActive(false);
  if (const Callback<> ended = std::exchange(playEndCallBack_, {})) ended();
}

void PartsAnimationCtrl::OnWake() {
  // Taken before anything moves, as ShowAt measures from it.
  rest_ = node().Position();
  if (clickObject)
    PartsAnimationMountCtrl::Get(*clickObject)
        .onClick.emplace_back(this, &PartsAnimationCtrl::ResetAnimation);
}

void PartsAnimationCtrl::ResetAnimation() {
  // Otherwise the earlier run would go on setting the same position or scale.
  StopRoutines();
  if (Running())
    StartRoutine(
        Over(partsAnimationTime, [this](float done) { ShowAt(Evaluate(partsAnimationCurve, done)); }));
}

void PartsAnimationCtrl::ShowAt(float done) {
  if (partsAnimationMode == PartsAnimationMode::ScaleAnimation)
    return node().SetScale(std::lerp(float{partsAnimationDValue}, 1.f, done));
  const Vec3 axis = partsAnimationMode == PartsAnimationMode::XAxisAnimation ? Vec3{1, 0, 0} : Vec3{0, 1, 0};
  // The offset shrinks to nothing: with a value of 100, done = 0.25 leaves the part 75 from its
  // rest.
  node().SetPosition(rest_ + axis * (partsAnimationDValue * (1 - done)));
}

PartsAnimationMountCtrl& PartsAnimationMountCtrl::Get(Node& node) {
  const auto mount = node.GetComponent<PartsAnimationMountCtrl>();
  return mount ? *mount : node.AddComponent<PartsAnimationMountCtrl>();
}

void PartsAnimationMountCtrl::OnClick() {
  for (const Callback<>& restart : onClick) {
    if (restart) restart();
  }
}

void FightPowerChangeAnimation::Play(int64_t num) {
  Stop();
  node().SetActive(true);
  numberAddLabel->node().SetActive(num > 0);
  numberReduceLabel->node().SetActive(num < 0);
  NumberEffect& label = num > 0 ? *numberAddLabel : *numberReduceLabel;
  // SetNumValue rolls from the last target, so 0 is made the target first: for 250 the number then
  // runs from 0 to 250. For 0 the second call changes nothing, and SetNumEnd drops the old number.
  label.SetNumValue(0);
  label.SetNumValue(static_cast<double>(num));
  if (num == 0) label.SetNumEnd();
  constexpr float kBeside = 140;
  node().SetWorldPosition(moveToTarget->target->WorldPosition());
  Node& flyer = *moveToTarget->moveObject;
  flyer.SetPosition({ReadingWay() * kBeside, 0});
  // The curves of an earlier flight may have left it scaled or hidden.
  flyer.SetScale(1);
  flyer.SetUiHidden(false);
  StartRoutine(RollAndFly(&label));
}

void FightPowerChangeAnimation::Stop() {
  moveToTarget->node().SetActive(false);
  node().SetActive(false);
}

// Waits for the roll only while the label runs, since its rolling ends in its own update and would
// otherwise never be over.
Routine FightPowerChangeAnimation::RollAndFly(Ref<NumberEffect> label) {
  while (label->Running() && label->isPlaying()) co_await NextFrame();
  // Given both places, as the shorter Play would first move the object back to the position it
  // remembers.
  moveToTarget->Play(moveToTarget->moveObject->WorldPosition(), moveToTarget->target->WorldPosition(), {});
  while (moveToTarget->IsPlaying()) co_await NextFrame();
  node().SetActive(false);
}

}  // namespace game
