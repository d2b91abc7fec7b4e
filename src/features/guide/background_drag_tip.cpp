/*
 * Shows by a camera movement that the background can be dragged, between two optional dialogues.
 * StartBgDragTip fills the screen slot, which makes isPlaying true, and begins with the first
 * dialogue. Pan moves the camera to both sides and home, and leads through the second dialogue to
 * FinishBgDragTip, which cleans up and tells the guide.
 */
#include "features/guide/public/background_drag_tip.h"

#include "battle/view/input/background_drag.h"
#include "data/guide/dialogue_logic.h"
#include "engine/animation/easing.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "enums/guide.h"
#include "framework/anim/capped_time.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"

namespace game::guide {
namespace {

const ComponentClass<GuideBgDragTipAnimation> kBgDragTipClass;

// How far the camera can go to either side.
float PanDistance(const Camera& camera) {
  const auto drag = camera.node().GetComponent<UIScreenBackgroundDrag>();
  const float seen = camera.ScreenToWorld({MainScreen().Size().x, 0, 0}).x - camera.ScreenToWorld({}).x;
  // A background 30 wide of which 20 are seen leaves 5 on either side. One narrower than the view
  // gives 0, as does a camera without a drag component.
  return drag ? std::max(0.f, drag->background.width - seen) / 2 : 0;
}

}  // namespace

bool GuideBgDragTipAnimation::isPlaying() { return ScreenSlot<GuideBgDragTipAnimation>::Get() != nullptr; }

void GuideBgDragTipAnimation::StartBgDragTip() {
  if (playing_) return;
  playing_ = ScreenSlot<GuideBgDragTipAnimation>::Fill(*this);
  After(tipStartDialogID, &GuideBgDragTipAnimation::OnTipStartDialogFinished);
}

void GuideBgDragTipAnimation::After(int32_t dialogID, void (GuideBgDragTipAnimation::*next)()) {
  // An id below 1 stands for no dialogue, and the next stage then runs within this call.
  if (dialogID < 1) return (this->*next)();
  DialogueLogic::PlayDialog(dialogID, false, {this, next});
}

Routine GuideBgDragTipAnimation::Pan() {
  input_shield_ = BlockTouches();
  camera_ = &Camera::Main()->node();
  home_ = camera_->Position();
  const float distance = PanDistance(*Camera::Main());
  // The targets are offsets from home_, not from the last stop: with a distance of 5 the camera
  // goes from 0 to 5, to -5 and back to 0.
  const std::pair<float, float> pans[] = {
      {upDragTime, distance}, {downDragTime, -distance}, {backDragTime, 0}};
  float from = 0;
  for (const auto& pan : pans) {
    co_await Seconds(dragDelayTime);
    Routine panning = Over(pan.first, [this, from, to = pan.second](float t) {
      camera_->SetPosition(home_ + Vec3(from + (to - from) * Ease(Easing::EaseInOut, t), 0, 0));
    });
    co_await std::move(panning);
    from = pan.second;
  }
  co_await Seconds(dragDelayTime);
  input_shield_ = nullptr;
  After(tipEndDialogID, &GuideBgDragTipAnimation::FinishBgDragTip);
}

void GuideBgDragTipAnimation::FinishBgDragTip() {
  // Must come before the event: the guide holds its steps back while isPlaying is true.
  Stop();
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::BgDragTipAnimationFinished);
}

void GuideBgDragTipAnimation::Stop() {
  // Before Pan has begun camera_ is null and home_ unset, so the camera is left where it is.
  if (const Ref<Node> camera = std::exchange(camera_, nullptr)) camera->SetPosition(home_);
  playing_ = input_shield_ = nullptr;
}

}  // namespace game::guide
