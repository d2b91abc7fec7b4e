#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "widgets/effects/particle_effect.h"

namespace game {

// A button to which code gives one action of each kind; a new one takes the place of the last.
class UIActionButton : public UIButton {
 public:
  void AddClickAction(Callback<> action);
  void AddLongPressCallBack(Callback<> action);
  void AddHoverMouseOverAction(Callback<> action);
  void AddHoverMouseOutAction(Callback<> action);

 private:
  Callback<> click_action_;
};

// The button of most screens: it has a caption for each state, a sound, and patience with hasty fingers. Off,
// it keeps its touches, so that a tap can explain why.
class UIButton3 : public UIActionButton {
 public:
  static constexpr Color kOwnColor = {0, 0, 0, 0};

  Field<UILabel> label{"label"};                // null: the first one on the button
  Field<std::string> normalText{"normalText"};  // keys; without one the text stays
  Field<std::string> disabledText{"disabledText"};
  Field<Node> showInNormal{"showInNormal"};  // what is only there while the button is on
  Field<float> clickGap{"clickGap", 0};      // seconds of game time until the next click counts
  // It spends, deletes or leads away, and takes no tap of a finger that goes on: see TappedSpot.
  Field<bool> settles{"settles", false};
  Field<float> BTN_PRESSED_SCALE{"BTN_PRESSED_SCALE", 1};  // how large it grows under the finger
  // Of the caption; transparent keeps its own, which is dimmed while the button is off.
  Field<Color> normalTextColor{"normalTextColor", kOwnColor};
  Field<Color> normalOutColor{"normalOutColor", kOwnColor};
  Field<Color> disabledTextColor{"disabledTextColor", kOwnColor};
  Field<Color> disabledOutColor{"disabledOutColor", kOwnColor};
  Field<Color> normalTopColor{"normalTopColor", kOwnColor};  // of a gradient
  Field<Color> normalBottomColor{"normalBottomColor"};
  Field<Color> disabledTopColor{"disabledTopColor", kOwnColor};
  Field<Color> disabledBottomColor{"disabledBottomColor"};
  // Effects that are hidden while the button is off. Empty: those that are active on it at first.
  Field<std::vector<Ref<UIParticleEffect>>> btn_effect{"btn_effect"};
  Field<bool> NotControlEffects{"NotControlEffects", false};  // they do not come back by themselves
  Callback<bool> onHover;

  bool isEnabled() const { return Enabled(); }
  void SetIsEnabled(bool enabled);
  void SetState(bool isNormal) { SetIsEnabled(isNormal); }
  void BeNormal() { SetIsEnabled(true); }
  void BeDisabled() { SetIsEnabled(false); }

  void OnEnable() override;
  void OnPress(bool pressed) override;
  void OnClick() override;
  void OnHover(bool over) override { onHover(over); }
  void OnLocalize() { Dress(); }

 protected:
  void Dress() override;
  int ClickSound() const override { return kClickSound; }

 private:
  void DressLabel();
  void DressEffects();

  bool effects_found_ = false;
  std::optional<std::pair<Color, Value>> own_colors_;  // of the caption and its outline
  double next_click_ = 0;
  double appeared_at_ = 0;  // real time
};

// A button with one caption for each state. Clicks that come while a button of this kind handles its own are
// not heard.
class FBButton : public UIActionButton {
 public:
  Field<UILabel> normalLabel{"normalLabel"};
  Field<UILabel> disabledLabel{"disabledLabel"};

  bool isEnabled() const { return Enabled(); }
  void SetIsEnabled(bool enabled);
  enum class FBState { Normal, Disabled };
  FBState state() const { return Enabled() ? FBState::Normal : FBState::Disabled; }
  void SetState(FBState state) { SetIsEnabled(state == FBState::Normal); }
  void SetText(std::string_view text);

  void OnClick() override;

 protected:
  void Dress() override;

 private:
  static inline Ref<FBButton> current_;
};

}  // namespace game
