#include "widgets/motion/fade_in.h"

#include "engine/scene/component_class.h"
#include "engine/ui/panel.h"
#include "framework/anim/capped_time.h"

namespace game {

static const ComponentClass<UIFadeInCtrl> kFadeInClass;

void UIFadeInCtrl::SetAlpha(float alpha) {
  alphaFadeIn_ = alpha;
  if (const auto panel = node().GetComponent<UIPanel>()) panel->SetAlpha(alpha);
}

void UIFadeInCtrl::OnUpdate() {
  SetAlpha(alphaFadeIn_ + CappedDelta() * FADE_IN_TIME);
  if (alphaFadeIn_ <= 1) return;
  SetEnabled(false);
  onFadeOver.Run();
}

}  // namespace game
