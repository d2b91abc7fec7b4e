#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"

namespace game {

// A vessel with a level and the numbers for it. The piece is `LiquidMeter`.
class SliderCtrl : public Component {
 public:
  Field<UILabel> slederText{"slederText"};
  Field<UIBasicSprite> waterRenderer{"waterRenderer"};  // a filled sprite
  Field<Node> glint{"glint"};                           // shown while it is full

  void SetSlider(float max, float cur);
  void SetSliderText(std::string_view text) { slederText->SetText(text); }
};

}  // namespace game
