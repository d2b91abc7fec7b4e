/*
 * Keeps effects just above a widget's draw call and gives them its clipping and alpha. AfterLayout
 * checks for changes and calls SetRenderQueue when the set of effects or the draw call is no
 * longer the one applied.
 */
#include "framework/effects/particle_layer_control.h"

#include "engine/draw/drawable.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace game {

static const ComponentClass<ParticleLayerControl> kParticleLayerControlClass;
static const ComponentClass<UIEffectLayer> kEffectLayerClass;

void ParticleLayerControl::Follow(const Ref<UIWidget>& widget) {
  dependRenderObj = widget;
  stale_ = true;
}

// The draw calls are final only after the layout; a frame later the clipping would trail a scrolling list.
void ParticleLayerControl::OnWake() {
  world().At(Phase::Layout).Add(this, &ParticleLayerControl::AfterLayout);
}

void ParticleLayerControl::AfterLayout() {
  if (!Running()) return;
  const auto call = dependRenderObj ? dependRenderObj->GetDrawCall() : nullptr;
  const bool moved = call && followed_ != std::pair(call->sorting_order, call->render_queue);
  if (stale_ || moved || !runOnlyOnce) SetRenderQueue();
  if (!dependRenderObj) return;
  for (const Ref<Drawable>& effect : effects_) {
    if (!effect) continue;
    // Without a draw call the effects turn invisible and keep their last clipping.
    effect->opacity = call ? dependRenderObj->FinalAlpha() : 0;
    if (!call) continue;
    effect->clip = call->clip;
    effect->outer_clip = call->outer_clip;
  }
}

void ParticleLayerControl::SetRenderQueue() {
  // The exchange stands first, so that stale_ is cleared whatever runOnlyOnce says.
  if (std::exchange(stale_, false) || !runOnlyOnce) {
    effects_.clear();
    for (Drawable* effect : node().GetComponentsInChildren<Drawable>(Inactive::Include)) {
      if (isSupportChild || &effect->node() == &node()) effects_.push_back(effect);
    }
  }
  const auto call = dependRenderObj ? dependRenderObj->GetDrawCall() : nullptr;
  // Without a draw call a pair with queue -1 is kept, so that a call appearing later counts as
  // moved.
  followed_ = call ? std::pair(call->sorting_order, call->render_queue) : std::pair(0, -1);
  if (dependRenderObj && !call) return;
  for (const Ref<Drawable>& effect : effects_) {
    if (!effect) continue;
    // A draw call at queue 3005 with renderQueue 1 puts the effect at 3006.
    effect->OwnMaterial().SetRenderQueue((call ? call->render_queue : defaultQueue) + renderQueue);
    if (call) effect->sortingOrder = call->sorting_order;
  }
}

}  // namespace game
