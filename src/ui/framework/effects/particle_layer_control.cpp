/*
 * Keeps the drawables of a node at a fixed distance in the render queue from another object's draw
 * call. Each late update compares queues and rewrites the materials only after a change; a new
 * sorting order alone does not trigger it.
 */
#include "ui/framework/effects/particle_layer_control.h"

#include "engine/draw/drawable.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {

static const ComponentClass<ParticleLayerControl> kParticleLayerControlClass("ParticleLayerControl");

void ParticleLayerControl::OnLateUpdate() {
  const auto call = dependRenderObj ? dependRenderObj->GetDrawCall() : nullptr;
  if (call && call->render_queue != drawn_at_) SetRenderQueue();
}

void ParticleLayerControl::SetRenderQueue() {
  const auto call = dependRenderObj ? dependRenderObj->GetDrawCall() : nullptr;
  if (!call) return;
  drawn_at_ = call->render_queue;
  for (Drawable* effect : node().GetComponentsInChildren<Drawable>(Inactive::Include)) {
    // Without `isSupportChild` only drawables on this very node follow.
    if (!isSupportChild && &effect->node() != &node()) continue;
    // The offset is added to the call's queue: 3000 and 2 give 3002.
    effect->OwnMaterial().SetRenderQueue(drawn_at_ + renderQueue);
    effect->sortingOrder = call->sorting_order;
  }
}

}  // namespace game
