/*
 * Places slots evenly around an ellipse and turns them a whole number of steps at a time.
 * ReSetPosition must come first, since it numbers the slots and links them to the ring; OnStart
 * calls it if nobody else has. A swipe on a slot reaches Roate, which, like TurnTo, hands a signed
 * step count to Turn. Turn only records the step, and OnUpdate then moves curRotate_ frame by
 * frame and lays the slots out again. A nonzero rotateAngle_ marks a running step and blocks new
 * ones.
 */
#include "widgets/stage/enhance_show.h"

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<EnhanceShow> kEnhanceShowClass;
const ComponentClass<EnhanceShowModel> kEnhanceShowModelClass;

// Caps a long frame at 0.05 seconds, so that a stall doesn't make the ring jump through its step.
float RingDelta() { return std::min(World::Current().Clock().delta, 0.05f); }

float OnRing(float degrees) {
  const float angle = std::fmod(degrees, 360.0f);
  // The second fmod matters for a tiny negative angle: adding 360 can round to exactly 360, which
  // must become 0.
  return angle < 0 ? std::fmod(angle + 360, 360.0f) : angle;
}

}  // namespace

void EnhanceShowModel::SetSelectedState(bool selected) {
  if (stageTrans) stageTrans->SetActive(selected);
  if (selectedEffect) selected ? selectedEffect->Play() : selectedEffect->Stop();
}

void EnhanceShowModel::OnUpdate() {
  if (!stageTrans || stageRotateSpeed == 0) return;
  stageTrans->SetRotation(stageTrans->Rotation() * Quat::Euler({0, 0, RingDelta() * stageRotateSpeed}));
}

void EnhanceShowModel::OnClick() {
  LogInfo("OnMouseClickEvent: ", index);
  enhanceShow->ClickOneLevel(index);
}

void EnhanceShowModel::OnDragStart() {
  dragged_ = {};
  dragStartTime_ = world().Clock().real_time;
}

void EnhanceShowModel::OnDragEnd() {
  constexpr float kShortestSwipe = 50;
  const bool quick = world().Clock().real_time - dragStartTime_ <= static_cast<double>(SLIDE_TIME_THRESHOLD);
  const float sideways = std::abs(dragged_.x);
  // The swipe must be nearly level: (60, 20) passes, as 60 > 0.9 * 63.2, but (60, 30) fails
  // against 0.9 * 67.1.
  if (quick && sideways >= kShortestSwipe && sideways > SLIDE_ANGLE_THRESHOLD * dragged_.Length()) {
    enhanceShow->Roate(dragged_.x < 0, index);
  }
}

Ref<EnhanceShow> EnhanceShow::instance() { return World::Current().FindComponent<EnhanceShow>(); }

void EnhanceShow::FindSlots() {
  if (modelList.empty()) {
    for (auto* slot : node().GetComponentsInChildren<EnhanceShowModel>()) modelList.push_back(slot);
  }
  for (int i = 0; i < std::ssize(modelList); ++i) {
    modelList[i]->index = i;
    modelList[i]->enhanceShow = this;
  }
  // A copy, because SetPosition sorts it by depth while the order of modelList fixes each slot's
  // angle.
  stacked_ = modelList;
}

void EnhanceShow::OnStart() {
  if (stacked_.empty()) ReSetPosition();  // unless the screen has chosen already
}

void EnhanceShow::ReSetPosition(int front) {
  FindSlots();
  // With no slots, StepAngle would divide by zero and the clamp below would have its upper bound
  // under its lower.
  if (modelList.empty()) return;
  centerModelIndex_ = std::clamp(front, 0, static_cast<int>(modelList.size()) - 1);
  curRotate_ = OnRing(static_cast<float>(-centerModelIndex_) * StepAngle());
  rotateAngle_ = 0;
  SetPosition();
  OnFrontModelChanged();
}

float EnhanceShow::AngleOf(int index) const {
  // With four slots and slot 1 in front, curRotate_ is 270, so slot 1 gets 270 + 270 + 90 = 630,
  // which wraps to 270.
  return OnRing(curRotate_ + 270 + static_cast<float>(index) * StepAngle());
}

void EnhanceShow::SetPosition() {
  const auto depth = [this](const Ref<EnhanceShowModel>& slot) {
    return std::sin(AngleOf(slot->index) * kDegrees);
  };
  for (const Ref<EnhanceShowModel>& slot : modelList) {
    slot->node().SetPosition({r * std::cos(AngleOf(slot->index) * kDegrees), r * tilt * depth(slot)});
    // Depth runs from -1 in front to 1 at the back, so the scale falls from 1 to 1 -
    // perspectiveFactor.
    slot->node().SetScale(1 - (depth(slot) + 1) / 2 * perspectiveFactor);
  }
  if (std::ranges::is_sorted(stacked_, std::greater(), depth)) return;
  std::ranges::sort(stacked_, std::greater(), depth);
  // Moving each slot to the last place in turn, hindmost first, leaves the front one last among
  // its siblings.
  for (const Ref<EnhanceShowModel>& slot : stacked_) {
    slot->node().SetSiblingIndex(static_cast<int>(slot->node().Parent()->Children().size()) - 1);
  }
}

void EnhanceShow::Roate(bool isLeft, int index) {
  const int count = static_cast<int>(modelList.size());
  if (rotateAngle_ != 0 || index < 0 || index >= count) return;
  // A slot follows the finger, and the back half of the ring runs against the front half.
  const bool is_in_front_half = AngleOf(index) >= 180, to_previous = is_in_front_half != isLeft;
  Turn(to_previous ? -1 : 1);
}

void EnhanceShow::TurnTo(int index) {
  const int count = static_cast<int>(modelList.size());
  if (rotateAngle_ != 0 || index < 0 || index >= count || index == centerModelIndex_) return;
  // Of five slots with 4 in front, slot 1 is 2 ahead and stays 2; slot 2 is 3 ahead and becomes
  // -2.
  const int ahead = (index - centerModelIndex_ + count) % count;
  Turn(ahead <= count / 2 ? ahead : ahead - count);
}

void EnhanceShow::Turn(int steps) {
  const int count = static_cast<int>(modelList.size());
  rotateAngle_ = static_cast<float>(-steps) * StepAngle();
  // The new front slot counts, and is announced, as the step begins, not when it ends.
  centerModelIndex_ = (centerModelIndex_ + steps + count) % count;
  roateStartAngle_ = curRotate_;
  timer_ = 0;
  OnFrontModelChanged();
}

void EnhanceShow::OnUpdate() {
  if (rotateAngle_ == 0) return;
  const bool over = (timer_ += RingDelta()) >= rotateTime;
  // The last frame uses exactly 1, so the ring stops on a slot without drift. A rotateTime of 0
  // ends at once and never reaches the division.
  curRotate_ = OnRing(roateStartAngle_ + rotateAngle_ * (over ? 1 : Ease(rotateCurve, timer_ / rotateTime)));
  if (over) rotateAngle_ = 0;
  SetPosition();
}

void EnhanceShow::OnFrontModelChanged() {
  SelectedOnLevel(centerModelIndex_);
  for (const Ref<EnhanceShowModel>& slot : modelList)
    slot->SetSelectedState(slot->index == centerModelIndex_);
}

EnhanceShow::RotatePoint EnhanceShow::GetNearestRotate(float rotate) const {
  // Without slots the index stays -1; of equally near slots the first wins.
  RotatePoint nearest;
  for (int i = 0; i < std::ssize(modelList); ++i) {
    const float way = AngleOf(i) - rotate;
    if (i == 0 || std::abs(way) < nearest.length) nearest = {i, way > 0 ? 1 : -1, std::abs(way)};
  }
  return nearest;
}

}  // namespace game
