/*
 * Shows the gifts that are sold for money from certain VIP levels on. The page collects the shop's
 * offers, drops those without a product the player may see, sorts the rest and gives them to a
 * grid whose items draw them. SaleOf decides the state of a gift for the sorting, the caption and
 * the press alike, so the three agree. The list is rebuilt whenever the shop list, a purchase or
 * the player's data change.
 */
#include <algorithm>

#include "data/items/item_info.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SHOP_BUY.h"
#include "data_types/SHOP_SHOW_LIST.h"
#include "engine/scene/component_class.h"
#include "features/charge/public/sales.h"
#include "features/shop/public/shop.h"
#include "framework/panels/open.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/rows/items.h"
#include "tables/rows/shop.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/pack_list.h"

namespace game::charge {
namespace {

// The order of the values is the order in the list, because Order compares them first.
enum class Sale { Open, SoldOut, Locked };

Sale SaleOf(const ShopData& gift) {
  // Checked before the count, so a gift above the player's level is Locked even if its limit is
  // used up.
  if (RoleDataCenter::Info().vipLv < gift.tmpl->vip) return Sale::Locked;
  // Without mallInfo nothing counts as bought. With a limit of 2, one purchase leaves the gift
  // Open and the second makes it SoldOut; a limit of 0 is SoldOut from the start.
  const int32_t bought = gift.mallInfo ? gift.mallInfo->buyCount : 0;
  return bought < gift.GetVipLimitNum() ? Sale::Open : Sale::SoldOut;
}

ChargeDataCenter::Product ProductOf(const ShopData& gift) {
  return ChargeDataCenter::GetChargeTemplateVOByStatus(gift.tmpl->chargeID);
}

// A gift that is sold from a VIP level on. Below it the button leads to where gems are bought.
class UIShopItemDetail_VipGift : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto gift = Data<ShopData>();
    const PvPshopTemplateVO& row = *gift->tmpl;
    // Dereferenced below without a check: RefreshGoldShop has already removed the gifts whose
    // product is null.
    const auto product = ProductOf(*gift);
    const Sale sale = SaleOf(*gift);
    iconCtrl->SetInfo(row.itemID, EItemType{row.itemType}, row.theNumber);
    // The name comes from the gift pack's item where there is one, and from the product otherwise.
    const auto pack = ItemTemplateVODataCenter::GetTemplateVO(product->chargeGiftID, false);
    goodsName->SetText(TextOf(pack ? pack->nameID : product->nameLangId));
    limit->SetText(sale == Sale::Locked ? TextOf("Vip_vipLevellimit", row.vip)
                                        : TextOf("Vip_LimityBuyNum", gift->GetVipLimitNum()));
    vip->SetText(TextOf("VIP_VipAddExp", product->getVIPExp));
    buy->label->SetText(Caption(sale, product));
    // A locked gift keeps its button enabled, since there it leads to the recharge panel.
    buy->SetIsEnabled(sale != Sale::SoldOut);
  }
  void OnButtonClick() {
    const auto gift = Data<ShopData>();
    // The state is worked out anew at the press instead of being kept from SetInfo, so a change in
    // between counts.
    if (SaleOf(*gift) != Sale::Open) return Open(panels::UIRechargePanel);
    Buy(ProductOf(*gift));
  }

 private:
  static std::string Caption(Sale sale, const ChargeDataCenter::Product& product) {
    if (sale == Sale::Locked) return TextOf("Vip_GiftCharge");
    return sale == Sale::SoldOut ? TextOf("Vip_GiftLimitNum") : PriceOf(product);
  }

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> goodsName{"goodsName"};
  Field<UILabel> limit{"limit"};
  Field<UILabel> vip{"vip"};
  Field<UIButton3> buy{"buyGift"};
};
const ComponentClass<UIShopItemDetail_VipGift, &UIShopItemDetail_VipGift::OnButtonClick> kVipGiftClass;

// Gifts for money, from VIP levels on.
class VIPGiftShopPanel : public shop::ShopPage {
 public:
  void OnEnable() override {
    Watch({EmDataType::SHOP_SHOW_LIST, EmDataType::SHOP_BUY, EmDataType::PLAYERINFO},
          &VIPGiftShopPanel::RefreshGoldShop);
  }

 private:
  // What can be bought comes first, then what has been bought.
  static auto Order(const Shared<ShopData>& gift) {
    // For a player of level 3, an open gift of level 2 comes before a sold-out one of level 1, and
    // a locked one of level 5 comes last. Gifts with equal state and level go by chargeID.
    return std::tuple(SaleOf(*gift), gift->tmpl->vip, gift->tmpl->chargeID);
  }
  void RefreshGoldShop() {
    auto offers = ShopDataCenter::ShopList(ShopDataCenter::VIP_GIFT_SHOP);
    // The product's own vipLimit hides a gift altogether, whereas the gift's vip merely locks it.
    // This has to come before the grid is filled, because the items need a product.
    std::erase_if(offers, [](const Shared<ShopData>& gift) {
      const auto product = ProductOf(*gift);
      return !product || product->vipLimit > RoleDataCenter::Info().vipLv;
    });
    std::ranges::sort(offers, {}, Order);
    gifts->SetInfoList(offers, gift);
  }

  Field<UISuperGrid> gifts{"gifts"};
  Field<UIShopItemDetail_VipGift> gift{"vipGift"};
};
const ComponentClass<VIPGiftShopPanel> kGiftShopClass;

}  // namespace
}  // namespace game::charge
