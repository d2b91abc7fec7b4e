/*
 * Reuses the node's one effect component for each start: name and layer are set first, then Clear
 * comes before Play, so that a running effect begins anew with the new time and callback.
 */
#include "widgets/effects/effect_status.h"

namespace game {

Ref<UIParticleEffect> SetEffectStatus(bool isPlay, std::string_view effectName, const Ref<UIWidget>& layer,
                                      Node& target, float time, Callback<> endFunc) {
  Ref<UIParticleEffect> effect = target.GetComponent<UIParticleEffect>();
  if (!isPlay) {
    if (effect) effect->Stop();
    return effect;
  }
  if (!effect) effect = &target.AddComponent<UIParticleEffect>();
  effect->uiEffectName = std::string(effectName);
  effect->layerWidget = layer;
  effect->Clear();
  effect->Play(time, std::move(endFunc));
  return effect;
}

}  // namespace game
