/*
 * Restarts the tweens and particle effects below the node, and can cut the tweens short. Play and
 * Finish both take them from Parts, so tweens that do not run just once are left alone.
 */
#include "framework/anim/entrance.h"

#include "engine/draw/particle_system.h"
#include "engine/scene/component_class.h"
#include "engine/ui/tween.h"

namespace game {
namespace {

const ComponentClass<UIEntrance, &UIEntrance::Play, &UIEntrance::Finish> kEntranceClass;

std::vector<UITweener*> Parts(const Node& node) {
  auto tweens = node.GetComponentsInChildren<UITweener>();
  std::erase_if(tweens, [](const UITweener* tween) { return tween->style != UITweener::Style::Once; });
  return tweens;
}

}  // namespace

void UIEntrance::Play() {
  for (UITweener* tween : Parts(node())) {
    tween->PlayForward();
    tween->ResetToBeginning();
  }
  for (ParticleSystem* effect : node().GetComponentsInChildren<ParticleSystem>()) {
    effect->Clear(false);
    effect->Stop(false);
    effect->Play(false);
  }
}

bool UIEntrance::Finish() {
  bool any = false;
  for (UITweener* tween : Parts(node())) {
    // A disabled tween counts as having come in already.
    if (!tween->Enabled()) continue;
    any = true;
    // A TweenValue is only switched off, not finished, which keeps its sound from being played.
    dynamic_cast<TweenValue*>(tween) ? tween->SetEnabled(false) : tween->Finish();
  }
  return any;
}

}  // namespace game
