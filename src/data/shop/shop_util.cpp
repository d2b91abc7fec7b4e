/*
 * Answers how much the player owns of a currency or an item, and how goods should look in a shop
 * cell. Both work from a kind and an id, and kinds outside the supported set give 0 or an empty
 * look.
 */
#include "data/shop/shop_util.h"

#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"

namespace game::ShopUtil {

// The amount of 0 has no bearing here, as only the holding behind the cost is asked for.
int64_t GetCostOwnNum(int32_t itemType, int32_t sellId) { return Cost(itemType, sellId, 0).Owned(); }

int64_t GetItemNum(int32_t itemType, int32_t itemId) {
  const EItemType kind{itemType};
  // These two are counted the way a price counts them, with 0 in place of the item's id.
  if (kind == EItemType::Strength || kind == EItemType::Energy) return GetCostOwnNum(itemType, 0);
  return OwnedAs(OwnedView::Goods, kind, itemId).value_or(0);
}

GoodsLook GetItemInfo(int32_t itemType, int32_t itemID) {
  const EItemType kind{itemType};
  // The range depends on the order of EItemType; HeroDebrisNotSingle is tested apart from it.
  const bool listed = (kind >= EItemType::Silver && kind <= EItemType::ActivityCondition) ||
                      kind == EItemType::HeroDebrisNotSingle;
  if (!listed) return {};
  const ItemAppearance look = AppearanceOf(itemType, itemID);
  GoodsLook goods{look.nameID, look.grade, look.iconID};
  const bool is_fragment = kind == EItemType::HeroDebris || kind == EItemType::HeroDebrisNotSingle;
  if (is_fragment || kind == EItemType::Hero) goods.grade = 0;
  // The fragment's row is checked before its hero is looked up, and a missing hero leaves the flag
  // false.
  if (is_fragment && HeroFragmentTemplateVODataCenter::CheckHasID(itemID)) {
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(HeroOfFragment(itemID), false);
    goods.isGoldPurpleHero = hero && hero->reincarnation == 1;
  }
  return goods;
}

}  // namespace game::ShopUtil
