/*
 * Draws a health bar by changing the widths of its sprites. OnWake finds them and must run before
 * percentages are set, as the widths they have then count as full. SetPercent changes its fills at
 * once but not the shadow; ShowShadow starts that one, and OnUpdate waits out a delay and shrinks
 * it to curValue.
 */
#include "widgets/waiting/hp_slider_base.h"

#include "engine/scene/world.h"

namespace game {

static const ComponentClass<HpSliderBase> kHpSliderBaseClass;

void HpSliderBase::OnWake() {
  const auto fill = [this](std::string_view name) {
    const Ref<Node> child = node().FindInTree(name);
    return child ? child->GetComponent<UISprite>() : nullptr;
  };
  progress_ = fill("sprProgress");
  if (!progress_) progress_ = node().GetComponentInChildren<UISprite>(Inactive::Include);
  shadow_ = fill("sprProgressShadow");
  ban_ = fill("sprBanProgress");
  more_ = fill("sprMoreProgress");
  shield_ = fill("sprShieldProgress");
  full_width_ = progress_ ? progress_->Width() : 0;
  shield_full_width_ = shield_ ? shield_->Width() : 0;
  Init();
}

void HpSliderBase::Init() {
  shadow_moves_ = false;
  // Equal values keep ShowShadow from starting until a higher shadow value is set.
  curValue = shadowValue = -1;
}

void HpSliderBase::SetWidth(const Ref<UISprite>& sprite, float percent, float fullWidth) {
  if (!sprite) return;
  sprite->SetShown(percent > 0);
  if (!(percent > 0)) return;  // also the NaN of a ratio over 0
  // Cut to a whole number and capped at full: 200 at 0.333 gives 66.
  const float width = std::trunc(fullWidth * std::min(percent, 1.0f));
  // Set anew each time, so a bar that became Simple when narrow is sliced again once it widens.
  sprite->SetType(SpriteType::Sliced);
  if (width <= sprite->MinimumSize().x) sprite->SetType(SpriteType::Simple);
  sprite->SetWidth(width);
}

void HpSliderBase::SetPercent(float percent, float banPercent, float morePercent, float shieldPercent) {
  curValue = percent;
  shieldValue = shieldPercent;
  SetWidth(progress_, percent, full_width_);
  SetWidth(ban_, banPercent, full_width_);
  SetWidth(more_, morePercent, full_width_);
  SetWidth(shield_, shieldPercent, shield_full_width_);
}

void HpSliderBase::SetShadowPercent(float percent) {
  shadowValue = percent;
  SetWidth(shadow_, percent, full_width_);
}

void HpSliderBase::ShowShadow() {
  if (!shadow_ || curValue >= shadowValue) return;
  shadow_->SetShown(true);
  // A delay that is still running is not restarted, so repeated losses do not hold the shadow
  // back.
  if (shadow_delay_ <= 0) shadow_delay_ = SHADOW_CHANGE_DELA;
  shadow_moves_ = true;
}

void HpSliderBase::HideShadow() {
  SetShadowPercent(curValue);
  if (shadow_) shadow_->SetShown(false);
}

void HpSliderBase::OnUpdate() {
  if (!shadow_moves_) return;
  const FrameClock& clock = world().Clock();
  if (shadow_delay_ > 0) {
    shadow_delay_ -= clock.delta;
    return;
  }
  // The lower bound stops the shadow exactly at curValue, which ends the movement below.
  SetShadowPercent(std::max(shadowValue - SHADOW_CHANGE_SPEED * clock.real_delta, curValue));
  shadow_moves_ = shadowValue > curValue;
}

}  // namespace game
