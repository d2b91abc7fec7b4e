/*
 * Drives three small effects: a fill that sweeps back and forth, tweens that run until a named
 * panel closes, and a flipbook of textures. The first and last advance in OnUpdate, each from a
 * time it keeps itself, while the tweens are switched by the panel's closing. The flipbook uses
 * its own enabled state as its playing state, so pausing, ending and resuming all go through
 * SetEnabled.
 */
#include "widgets/waiting/small_motions.h"

#include <algorithm>

#include "engine/ui/tween.h"
#include "framework/ui_context.h"

namespace game {

static const ComponentClass<SpriteAmountAutoCtrl> kFillSweepClass;
static const ComponentClass<NewDayCtrl> kNewDayClass;
static const ComponentClass<UITextureAnimation> kTextureAnimationClass;

void SpriteAmountAutoCtrl::OnWake() { spriteMask_ = node().GetComponent<UIBasicSprite>(); }

void SpriteAmountAutoCtrl::OnUpdate() {
  if (!spriteMask_ || speedToFull <= 0) return;
  time_ = std::clamp<float>(time_ + (filling_ ? 1 : -1) * world().Clock().delta, 0, speedToFull);
  spriteMask_->SetFillAmount(time_ / speedToFull);
  // The exact comparison works because clamp returns the limit itself. The side changes in this
  // same update, while the sprite is wholly full or wholly empty. With speedToFull at 2, a full
  // round takes 4 seconds.
  if (time_ == (filling_ ? +speedToFull : 0.0f)) filling_ = !filling_;
  spriteMask_->SetInvert(!filling_);
}

void NewDayCtrl::OnStart() {
  UiContext::Current().redPoints.panelCloseDelegate.AddOnce(this, &NewDayCtrl::OnPanelClose);
  SetData();
}

void NewDayCtrl::OnPanelClose(const std::string& id) {
  // Without a panel name no closing stops the tweens.
  if (!panelName.empty() && panelName == id) Highlight(false);
}

void NewDayCtrl::Highlight(bool on) {
  for (const Ref<Node>& highlighted : newDayOnceObjs) {
    for (Component* component : highlighted->Components()) {
      if (dynamic_cast<UITweener*>(component)) component->SetEnabled(on);
    }
  }
  // The reset is for this component's own node, not the listed ones, and happens when switching on
  // as well as off.
  node().SetPosition({});
  node().SetRotation({});
  node().SetScale(1);
}

double UITextureAnimation::Now() const {
  return ignoreTimeScale ? world().Clock().real_time : world().Clock().time;
}

void UITextureAnimation::Play() {
  node().SetActive(true);
  if (frames.empty()) return;
  // Read before SetEnabled(true), which would hide that it had stopped. A run that stopped on its
  // last frame starts over; one paused earlier goes on from its frame.
  const bool has_ended = !Enabled() && !loop && !HasFrame(NextIndex());
  SetEnabled(true);
  has_ended ? ResetToBeginning() : UpdateSprite();
}

void UITextureAnimation::ResetToBeginning() {
  mIndex_ = framerate < 0 ? static_cast<int>(frames.size()) - 1 : 0;
  UpdateSprite();
}

void UITextureAnimation::OnUpdate() {
  if (frames.empty()) return SetEnabled(false);
  if (framerate == 0 || Now() <= mUpdate_) return;
  // Tested only once the frame's time is up, so the last frame is shown in full before the node
  // goes off.
  if (!loop && !HasFrame(NextIndex())) {
    node().SetActive(false);
    return SetEnabled(false);
  }
  const int count = static_cast<int>(frames.size());
  // The second remainder is for playing backwards: from 0 with 5 frames, -1 % 5 is -1, and -1 + 5
  // gives 4.
  mIndex_ = (NextIndex() % count + count) % count;
  UpdateSprite();
}

void UITextureAnimation::UpdateSprite() {
  const auto widget = node().GetComponent<UITexture>();
  if (!widget) return SetEnabled(false);
  // A rate of 10 or of -10 gives 0.1 seconds a frame.
  if (framerate != 0) mUpdate_ = Now() + std::abs(1.0 / framerate);
  if (HasFrame(mIndex_)) widget->SetTexture(frames[static_cast<size_t>(mIndex_)]);
}

}  // namespace game
