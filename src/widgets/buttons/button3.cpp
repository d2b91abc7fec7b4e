/*
 * Dresses buttons for their two states and decides which taps get through. SetIsEnabled leads to
 * Dress, where the base goes first and captions, colours and effects follow. A tap must pass the
 * checks in OnClick before the base class hears of it: UIButton3 drops those that come too soon,
 * FBButton those that arrive while another is being handled.
 */
#include "widgets/buttons/button3.h"

#include "engine/scene/world.h"
#include "engine/ui/localize.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/port.h"
#include "framework/anim/anim_center.h"
#include "framework/pointer_callbacks.h"

namespace game {
namespace {

const ComponentClass<UIButton3, &UIButton3::OnLocalize> kButton3;
const ComponentClass<FBButton> kFBButton;

constexpr float kPressTime = 0.1f;
constexpr float kReleaseTime = 0.4f;

}  // namespace

void UIButton3::SetIsEnabled(bool enabled) {
  if (enabled == Enabled()) return;
  SetEnabled(enabled);
  Dress();  // also while nobody sees it
}

void UIButton3::Dress() {
  UIButton::Dress();
  if (showInNormal) showInNormal->SetActive(Enabled());
  DressLabel();
  DressEffects();
}

void UIButton3::DressEffects() {
  // The search happens once, at the first dressing, before any effect has been hidden here. Later,
  // hidden effects would look inactive and be missed. The flag is set even if the layout lists its
  // effects.
  if (!std::exchange(effects_found_, true) && btn_effect.empty()) {
    for (auto* effect : node().GetComponentsInChildren<UIParticleEffect>(Inactive::Include)) {
      if (effect->node().IsActive() && &effect->node() != &node()) btn_effect.push_back(effect);
    }
  }
  // With NotControlEffects the effects are hidden when the button goes off, but not shown again
  // when it comes back on.
  if (Enabled() && NotControlEffects) return;
  for (const Ref<UIParticleEffect>& effect : btn_effect) {
    if (effect) effect->node().SetActive(Enabled());
  }
}

void UIButton3::DressLabel() {
  if (!label) label = node().GetComponentInChildren<UILabel>(Inactive::Include);
  if (!label) return;
  const std::string& text = Enabled() ? normalText : disabledText;
  if (!text.empty()) {
    // Or it would write its own key whenever the button's page is shown again.
    if (const auto caption = label->node().GetComponent<UILocalize>()) caption->key = text;
    label->SetText(UIPort::Get().Localized(text));
  }
  const Color text_color = Enabled() ? normalTextColor : disabledTextColor;
  const Color outline = Enabled() ? normalOutColor : disabledOutColor;
  label->SetGray(false);
  // The caption gets its own colours back before anything is read or set. Otherwise the colours of
  // the state just left would be saved below as the caption's own.
  if (const auto own = std::exchange(own_colors_, std::nullopt)) {
    label->SetColor(own->first);
    label->Set("effectColor", own->second);
  }
  // Saved only when at least one colour is about to be replaced, for the next dressing to restore.
  if (text_color.a > 0 || outline.a > 0) own_colors_ = {label->GetColor(), label->Get("effectColor")};
  if (text_color.a > 0) label->SetColor(text_color);
  if (outline.a > 0) label->SetEffectColor(outline);
  // If either state has a gradient, both must set it, so that the one without switches it off.
  if (normalTopColor.a > 0 || disabledTopColor.a > 0) {
    const Color top = Enabled() ? normalTopColor : disabledTopColor;
    label->SetGradient(top.a > 0, top, Enabled() ? normalBottomColor : disabledBottomColor);
  }
  // Grey stands in for a missing disabled colour; a caption that has one shows it undimmed.
  label->SetGray(!Enabled() && text_color.a == 0);
}

void UIActionButton::AddClickAction(Callback<> action) {
  // Takes away only the action given here before; other listeners of onClick stay.
  onClick.Remove(click_action_);
  click_action_ = action;
  onClick.Add(std::move(action));
}

void UIActionButton::AddHoverMouseOverAction(Callback<> action) {
  UIMouseEvent::On<UIMouseClick>(node()).MouseOver = std::move(action);
}

void UIActionButton::AddHoverMouseOutAction(Callback<> action) {
  UIMouseEvent::On<UIMouseClick>(node()).MouseOut = std::move(action);
}

void UIActionButton::AddLongPressCallBack(Callback<> action) {
  UIMouseEvent::On<UIMouseClick>(node()).OnLongPressDownCallBack = std::move(action);
}

void UIButton3::OnEnable() {
  UIActionButton::OnEnable();
  appeared_at_ = world().Clock().real_time;
}

void UIButton3::OnPress(bool pressed) {
  UIButton::OnPress(pressed);
  // A disabled button does not grow, but a release is let through, so one that went off under the
  // finger still shrinks back.
  if (BTN_PRESSED_SCALE == 1 || (pressed && !Enabled())) return;
  const float scale = pressed ? BTN_PRESSED_SCALE : 1.0f;
  UIAnimCenter::StartAnim(Id(), &node(), Vec3(scale, scale, scale),
                          pressed ? CurveMethod::Scale_EastOut : CurveMethod::Scale_Appear,
                          pressed ? kPressTime : kReleaseTime);
}

void UIButton3::OnClick() {
  if (settles ? TappedSpot::IsTooSoonToSpend(appeared_at_) : TappedSpot::IsTooSoon()) return;
  // Taps on a button that is off or waiting neither meet the gap nor start it, so each can be
  // answered. With a gap of 2, a click at 10 s drops further ones until 12 s.
  if (Enabled() && !Waiting()) {
    const double now = world().Clock().time;
    if (now < next_click_) {
      LogInfo("click fast, pls wait for seconds");
      return;
    }
    next_click_ = now + clickGap;
  }
  UIButton::OnClick();
}

void FBButton::SetIsEnabled(bool enabled) {
  SetEnabled(enabled);
  // Dresses even if the state is unchanged, unlike UIButton3, which returns early.
  Dress();
}

void FBButton::Dress() {
  UIButton::Dress();
  if (normalLabel) normalLabel->SetShown(Enabled());
  if (disabledLabel) disabledLabel->SetShown(!Enabled());
}

void FBButton::SetText(std::string_view text) {
  if (normalLabel) normalLabel->SetText(text);
  if (disabledLabel) disabledLabel->SetText(text);
}

void FBButton::OnClick() {
  // `current_` is shared by all buttons of this class. The guard is made only after this check, or
  // a refused click would clear the mark of the one still being handled; it also clears the mark
  // if a listener throws.
  if (current_) return;
  struct Handling {
    ~Handling() { current_ = nullptr; }
  } const handling;
  current_ = this;
  UIButton::OnClick();
}

}  // namespace game
