/*
 * Raises a panel's alpha frame by frame from 0, then switches itself off and runs the listeners.
 */
#include "widgets/motion/fade_in.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"

namespace game {

static const ComponentClass<UIFadeInCtrl> kFadeInClass;

void UIFadeInCtrl::SetAlpha(float alpha) {
  alphaFadeIn_ = alpha;
  if (const auto panel = node().GetComponent<UIPanel>()) panel->SetAlpha(alpha);
}

void UIFadeInCtrl::OnUpdate() {
  constexpr float kLongestStep = 0.05f;  // a slow frame makes no jump
  // A frame adds at most 0.05 * 1.3 = 0.065, so a fade takes at least 16 frames.
  SetAlpha(alphaFadeIn_ + std::min(world().Clock().delta, kLongestStep) * FADE_IN_TIME);
  if (alphaFadeIn_ <= 1) return;
  SetEnabled(false);
  onFadeOver.Run();
}

}  // namespace game
