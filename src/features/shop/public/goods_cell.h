#pragma once

#include "data/shop/shop_data_center.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::shop {

// An offer of any shop (ShopData): what it is, what it costs now, and how many are left or why it is locked.
// Its button buys it, and asks how many if there are several to be had, or would be with a higher VIP level.
// The piece is `GoodsCell`.
class UIShopItemDetail : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnButtonClick() { StartRoutine(Buy()); }

 protected:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"goodsName"};
  Field<UILabel> promptLabel{"limit"};
  Field<PriceCtrl> buyBtn{"buy"};
  Field<UILabel> formerPrice{"formerPrice"};
  Field<Node> discountGo{"discount"};
  Field<UILabel> discountLabel{"discountLabel"};
  Field<Node> hotGo{"hot"};
  Field<Node> soldOut{"soldOut"};
  Field<Node> locked{"locked"};

  // True if the player can buy one now; otherwise tells him what stands in the way.
  bool CheckOne();

 private:
  Routine Buy();
};

}  // namespace game::shop
