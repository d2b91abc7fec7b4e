#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"

namespace game {

// A slider whose foreground is another sprite while it is full.
class UISliderEx : public UISlider {
 public:
  Field<std::string> fullForegroundName{"fullForegroundName"};

  void OnWake() override;

 private:
  void OnValueChange();

  std::string originForegroundName_;
};

// A bar that is one sprite.
class UISimpleSlider : public Component {
 public:
  Field<UISprite> mFG{"mFG"};  // null: the one beside it
  Field<bool> isHorizontal{"isHorizontal", true};
  Field<bool> isInverted{"isInverted", false};

  float Value() const { return mValue_; }
  void SetValue(float value);
  void ForceUpdate();

 private:
  Field<float> mValue_{"mValue", 1};
};

// Stars that are single nodes, kept centred.
class UIStar : public Component {
 public:
  Field<std::vector<Ref<Node>>> stars{"stars"};
  Field<int> preLv{"preLv", 5};                         // how many there are where the node stands now
  Field<float> singleStarWidth{"singleStarWidth", 17};  // from star to star

  void SetStarLv(int32_t lv);
};

// Tints several widgets at once, such as all parts of a button.
class UISetWidgetsColorCtrl : public Component {
 public:
  Field<std::vector<Ref<UIWidget>>> ctrlArray{"ctrlArray"};

  void SetColor(float r, float g, float b, float a);
  void SetBtnGray(bool isGray);
};

}  // namespace game
