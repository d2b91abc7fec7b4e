#pragma once

#include "framework/anim/arrival.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

// The names that layouts know are partly Chinese: mianzhan, or MZ, is a truce.
namespace game::ornaments {

// Uses one of the shields that keep raiders away, or buys more of them.
class UIOrnamentBuyMianZhanPanel : public ScreenPart {
 public:
  void Open(int32_t item);
  void ClosePanel() { sheet->Leave(); }
  void OnBtnUseClicked();
  void OnBtnBuyClicked();

 private:
  void Redraw();

  Field<UIArrival> sheet{"sheet"};
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> lblOwnNumber{"lblOwnNumber"};
  Field<UILabel> lblDes{"lblDes"};
  Field<PriceCtrl> lblPrice{"lblPrice"};
  Field<UIButton3> use{"use"};
  int32_t item_ = 0;
};

// Offers the two shields, one for eight hours and one for a single hour.
class UIOrnamentMianZhanPanel : public ScreenPart {
 public:
  Callback<int32_t> onChosen;  // with the item

  void Open();
  void ClosePanel() { sheet->Leave(); }
  void OnBtnMZ8Clicked();
  void OnBtnMZ1Clicked();

 private:
  void Redraw();

  Field<UIArrival> sheet{"sheet"};
  Field<UIIconCtrl> iconMZ8{"iconMZ8"};
  Field<UIIconCtrl> iconMZ1{"iconMZ1"};
};

}  // namespace game::ornaments
