#pragma once

#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace game {

// Fades in the panel beside it each time it is enabled.
class UIFadeInCtrl : public Component {
 public:
  static constexpr float FADE_IN_TIME = 1.3f;  // alpha a second
  Field<EventList> onFadeOver{"onFadeOver"};

  void OnEnable() override { SetAlpha(0); }
  void OnUpdate() override;
  void OnDisable() override { SetAlpha(1); }

 private:
  void SetAlpha(float alpha);

  float alphaFadeIn_ = 0;
};

}  // namespace game
