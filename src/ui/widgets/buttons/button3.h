#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace game {

// The button of most screens: it has a caption for each state, a sound, and patience with hasty fingers. Off,
// it keeps its touches, so that a tap can explain why.
class UIButton3 : public UIButton {
 public:
  Field<UILabel> label{"label"};                // null: the first one on the button
  Field<std::string> normalText{"normalText"};  // keys; without one the text stays
  Field<std::string> disabledText{"disabledText"};
  Field<Node> showInNormal{"showInNormal"};                // what is only there while the button is on
  Field<float> clickGap{"clickGap", 0};                    // seconds of game time until the next click counts
  Field<float> BTN_PRESSED_SCALE{"BTN_PRESSED_SCALE", 1};  // how large it grows under the finger

  bool isEnabled() const { return Enabled(); }
  void SetIsEnabled(bool enabled);
  void SetState(bool isNormal) { SetIsEnabled(isNormal); }
  void BeNormal() { SetIsEnabled(true); }
  void BeDisabled() { SetIsEnabled(false); }

  // One call of each kind; a new one takes the place of the last.
  void AddClickAction(Callback<> action);
  void AddLongPressCallBack(Callback<> action);

  void OnPress(bool pressed) override;
  void OnClick() override;
  void OnLocalize() { Dress(); }

 protected:
  void Dress() override;

 private:
  Callback<> click_action_;
  double next_click_ = 0;
};

// A button with one caption for each state. Clicks that come while a button of this kind handles its own are
// not heard.
class FBButton : public UIButton {
 public:
  Field<UILabel> normalLabel{"normalLabel"};
  Field<UILabel> disabledLabel{"disabledLabel"};

  bool isEnabled() const { return Enabled(); }
  void SetIsEnabled(bool enabled);
  void SetText(std::string_view text);

  void OnClick() override;

 protected:
  void Dress() override;

 private:
  static inline Ref<FBButton> current_;
};

}  // namespace game
