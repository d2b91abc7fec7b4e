/*
 * Turns rows of the two markets' tables into offers of one shape, and works out what a refresh
 * costs. The two tables record discounts differently: one gives the reduced price and the
 * original, the other only the full price, from which the reduced one is reckoned here. Results
 * rest on the tables, the player's VIP level and what he owns at the time of the call.
 */
#include "features/mystery_shop/offers.h"

#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/mystery_shop.h"
#include "tables/static_data_center.h"

// What the mystery shop and the black market sell.
namespace game::mystery_shop {
namespace {

template <class Row>
Shared<Offer> CommonPart(const Row& row, bool is_bought) {
  const int32_t whole = StaticDataCenter::GetConstVO()->chance;
  const auto offer = MakeShared<Offer>();
  offer->id = row.ID;
  offer->isBought = is_bought;
  offer->isRecommended = row.isRecommend > 0;
  offer->goods = {row.itemType, row.itemID, row.itemNum};
  offer->price = {row.coinType, 0, row.price};
  // The column holds the share still to be paid. With 8000 out of a whole of 10000, the offer
  // shows 20 percent off; 0 means no discount.
  if (row.discount > 0) offer->discount = (whole - row.discount) * 100 / whole;
  return offer;
}

bool IsOfHero(EItemType kind) {
  return kind == EItemType::HeroDebris || kind == EItemType::Hero || kind == EItemType::HeroDebrisNotSingle;
}

// The item pays if the player has enough of it, else money does. The answer can thus change
// between two calls as he spends the item.
template <class Settings>
Cost CostOf(const Ptr<const Settings>& settings, EItemType money) {
  if (!settings) return {};
  const Cost item(settings->itemType, settings->itemID, settings->itemNum);
  return item.Enough() ? item : Cost(money, 0, settings->goldConsumption);
}

}  // namespace

Shared<Offer> OfferOf(Market market, int32_t id, bool is_bought) {
  if (market == Market::Mystery) {
    const auto row = MysticalShopTemplateVODataCenter::GetTemplateVO(id, true);
    if (!row) return nullptr;
    const auto offer = CommonPart(*row, is_bought);
    // The price in this table is already the reduced one, so only the former price is added.
    if (row->discount > 0) offer->formerPrice = row->originalPrice;
    return offer;
  }
  const auto row = BlackMarketTemplateVODataCenter::GetTemplateVO(id, true);
  if (!row) return nullptr;
  const auto offer = CommonPart(*row, is_bought);
  // Its column holds the price before the discount.
  if (row->discount > 0) {
    offer->formerPrice = row->price;
    // Overwrites the full price set by CommonPart. 500 at 8000 of 10000 becomes 400; the product
    // is formed in 64 bits, and fractions are cut off.
    offer->price.count = int64_t{row->price} * row->discount / StaticDataCenter::GetConstVO()->chance;
  }
  if (IsOfHero(offer->goods.kind)) offer->neededHero = row->ranking;  // the column's name is no guide
  return offer;
}

Cost RefreshCost(Market market, int32_t free) {
  // An empty cost stands for a free refresh.
  if (free > 0) return {};
  return market == Market::Mystery
             ? CostOf(MysticalShopSettingTemplateVODataCenter::GetTemplateVO(1, true), EItemType::Diamond)
             : CostOf(BlackMarketSettingTemplateVODataCenter::GetTemplateVO(1, true), EItemType::herosoul);
}

// The allowance of the VIP level, not what is left of it today; 0 if the level has no row.
int32_t FreeRefreshes(Market market) {
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
  if (!vip) return 0;
  return market == Market::Mystery ? vip->mysticalShopFree : vip->blackMarketFree;
}

}  // namespace game::mystery_shop
