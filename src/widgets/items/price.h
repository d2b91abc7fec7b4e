#pragma once

#include "data/items/cost.h"
#include "engine/ui/label.h"
#include "framework/panels/screen_part.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

// A cost behind the icon of its currency. It is red while the player lacks it. The pieces are `Price` and
// `PriceButton`.
//
//   price->Show(cost);
class PriceCtrl : public ScreenPart {
 public:
  Field<UISprite> icon{"icon"};
  Field<UILabel> amount{"amount"};
  Field<bool> showOwned{"showOwned", false};  // "owned/needed"

  void Show(const Cost& cost);
  void ShowGain(const Amount& gain);  // never red
  const Cost& cost() const { return cost_; }

  void OnEnable() override;

 private:
  void Redraw();

  Cost cost_;
  bool is_gain_ = false;
};

}  // namespace game
