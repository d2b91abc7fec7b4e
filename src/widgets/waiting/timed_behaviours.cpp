/*
 * Switches, destroys or plays things after a time. Most components here count a timer down by the
 * clock's delta in OnUpdate and act when it runs out, while Delay leaves the waiting to CallLater
 * because it switches its own node off. AutoDestroy and AutoDisable can be started by a call or by
 * being enabled, and run their callback before they touch the node.
 */
#include "widgets/waiting/timed_behaviours.h"

#include "engine/draw/particle_system.h"
#include "engine/scene/world.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

const ComponentClass<Delay> kDelayClass;
const ComponentClass<DelayInactive> kDelayInactiveClass;
const ComponentClass<Delay_Add> kDelayAddClass;
const ComponentClass<AutoDestroy> kAutoDestroyClass;
const ComponentClass<AutoDisable> kAutoDisableClass;
const ComponentClass<ModelParticleBanner> kParticleBannerClass;
const ComponentClass<UIDirtyHelp> kDirtyHelpClass;

void SetTreeActive(Node& root, bool active) {
  root.SetActive(active);
  // The children are copied first, as switching one may change the list. Each node below is set by
  // itself, so after a Delay even those that had been off are on.
  for (Node* child : std::vector(root.Children())) SetTreeActive(*child, active);
}

}  // namespace

void Delay::OnStart() {
  SetTreeActive(node(), false);
  CallLater(&Delay::DelayFunc, delayTime);
}

void Delay::DelayFunc() { SetTreeActive(node(), true); }

void DelayInactive::OnUpdate() {
  // The first test keeps a timer that has run out from switching the node off again.
  if (timer_ > 0 && (timer_ -= world().Clock().delta) <= 0) node().SetActive(false);
}

// At the start, since what lies below is still asleep when this wakes; no frame has moved it yet.
void Delay_Add::OnStart() {
  for (ParticleSystem* system : node().GetComponentsInChildren<ParticleSystem>()) {
    system->playOnEnable = true;
    // Added to the system's own delay: 0.5 with a TimeDelay of 2 starts after 2.5 seconds.
    system->startDelay += TimeDelay;
    system->Play(false);
  }
  for (ClipPlayer* player : node().GetComponentsInChildren<ClipPlayer>()) {
    player->Stop();
    waiting_.push_back(player);
  }
  timer_ = TimeDelay;
}

void Delay_Add::OnUpdate() {
  if (waiting_.empty() || (timer_ -= world().Clock().delta) > 0) return;
  // The list is emptied before anything plays, so this happens once. A player may have gone during
  // the wait, hence the test.
  for (const Ref<ClipPlayer>& player : std::exchange(waiting_, {})) {
    if (player) player->PlayDefault();
  }
}

void AutoDestroy::SetDestroy(float time, Callback<> callBack, bool destroys) {
  timeCount_ = time;
  destroyCallBack_ = std::move(callBack);
  isDestroy = destroys;
}

void AutoDestroy::OnEnable() {
  // Each enabling starts the full time again and replaces a time set before.
  if (_AutoDestroy) timeCount_ = DisableTime;
}

void AutoDestroy::OnUpdate() {
  // Below 0 means that no countdown runs; a time of 0 is due at the next update.
  if (timeCount_ < 0 || (timeCount_ -= world().Clock().delta) > 0) return;
  // Needed when the count lands on exactly 0, say 0.5 less 0.5, which would pass the test again.
  // Set before the callback, so that a new time given there is kept.
  timeCount_ = -1;
  Callback<>{destroyCallBack_}();  // a copy, since it may set another
  isDestroy ? node().Destroy() : node().SetActive(false);
}

void AutoDisable::SetDisable(float time, Callback<> callBack, bool hides) {
  timeCount_ = time;
  destroyCallBack_ = std::move(callBack);
  isDisable = hides;
}

void AutoDisable::OnEnable() {
  if (autoDisable) timeCount_ = DisableTime;
}

void AutoDisable::OnUpdate() {
  // Unlike in AutoDestroy, 0 also means that no countdown runs, so a finished count needs no
  // reset.
  if (timeCount_ <= 0 || (timeCount_ -= world().Clock().delta) > 0) return;
  Callback<>{destroyCallBack_}();
  if (isDisable) node().SetActive(false);
}

void ModelParticleBanner::SetShowInActive(bool shown) {
  for (const Ref<Node>& part : controlObjects) {
    if (part) part->SetActive(shown);
  }
}

void UIDirtyHelp::OnUpdate() {
  // Written at each update, so an alpha set on the widget by others does not last.
  if (const auto widget = node().GetComponent<UIWidget>()) widget->SetAlpha(alpha);
}

// The arguments are taken by value because the routine goes on over several frames, after the
// caller's own may be gone. The player is tested in each round of the wait, so its destruction
// ends the wait too.
Routine AnimationExtensions::Play(Ref<ClipPlayer> animation, std::string clipName, bool useTimeScale,
                                  Callback<> onComplete) {
  animation->ignoreTimeScale = !useTimeScale;
  animation->Play(clipName);
  if (useTimeScale) co_return;
  while (animation && animation->IsPlaying(clipName)) co_await NextFrame();
  co_await NextFrame();
  onComplete();
}

}  // namespace game
