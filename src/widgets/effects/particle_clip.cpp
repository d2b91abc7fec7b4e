/*
 * Hands the clip region of the panel on its node to the renderers below. OnWake enters Clip into
 * the layout phase, while OnStart gathers the renderers and repeats the search a limited number of
 * times for effects that arrive late. Clip reads the region anew on each call, but the list only
 * changes with a search.
 */
#include "widgets/effects/particle_clip.h"

#include "engine/draw/drawable.h"
#include "engine/scene/world.h"
#include "framework/effects/particle_layer_control.h"

namespace game {

static const ComponentClass<ParticleClip> kParticleClipClass;

ParticleClip& ParticleClip::On(Node& panel) {
  const auto found = panel.GetComponent<ParticleClip>();
  return found ? *found : panel.AddComponent<ParticleClip>();
}

void ParticleClip::OnWake() { world().At(Phase::Layout).Add(this, &ParticleClip::Clip); }

void ParticleClip::OnStart() {
  FindRenderers();
  CallLater(&ParticleClip::SearchAgain, ClipInterval, ClipInterval);
}

void ParticleClip::SearchAgain() {
  FindRenderers();
  // With the default interval of 0.5 and 10 rounds, the search ends about 5 seconds after the
  // start.
  if (++crtTryTime_ >= Searches()) CancelCall(&ParticleClip::SearchAgain);
}

void ParticleClip::FindRenderers() {
  panel_ = node().GetComponent<UIPanel>();
  if (!panel_) throw GameError("Cann't find the right UIPanel");
  // Emptied before the clipping is checked, so a panel without soft clipping keeps no renderers
  // from an earlier search.
  renderers_.clear();
  if (panel_->clipping != Clipping::Soft) return;
  for (Drawable* renderer : node().GetComponentsInChildren<Drawable>(Inactive::Include)) {
    const auto layer = renderer->node().GetComponentInParent<ParticleLayerControl>();
    if (!layer || !layer->dependRenderObj) renderers_.push_back(renderer);
  }
}

Rect ParticleClip::CalcClipArea() const {
  const auto corners = node().GetComponent<UIPanel>()->WorldCorners();
  return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

void ParticleClip::Clip() {
  if (!Running() || !panel_ || !panel_->Clips()) return;
  for (const Ref<Drawable>& renderer : renderers_) {
    // A renderer may have gone since the last search.
    if (renderer) renderer->clip = {&node(), panel_->FinalClipRegion(), panel_->clipSoftness};
  }
}

}  // namespace game
