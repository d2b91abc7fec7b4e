#pragma once

#include "engine/ui/sprite.h"

namespace game {

// A bar of the interface with up to five fills, each as wide at 1 as its layout makes the main one. The
// shadow trails behind lost health.
class HpSliderBase : public Component {
 public:
  static constexpr float SHADOW_CHANGE_SPEED = 0.6f, SHADOW_CHANGE_DELA = 0.5f;

  virtual void Init();
  virtual void SetPercent(float percent, float banPercent = 0, float morePercent = 0,
                          float shieldPercent = 0);
  void SetShadowPercent(float percent);
  void ShowShadow();
  void HideShadow();

  void OnWake() override;
  void OnUpdate() override;

  float curValue = -1, shadowValue = -1, shieldValue = 0;

 private:
  static void SetWidth(const Ref<UISprite>& sprite, float percent, float fullWidth);

  // Found by the names of their nodes; all but the first are optional.
  Ref<UISprite> progress_, shadow_, ban_, more_, shield_;
  float full_width_ = 0, shield_full_width_ = 0, shadow_delay_ = 0;
  bool shadow_moves_ = false;
};

}  // namespace game
