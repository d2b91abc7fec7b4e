/*
 * Fills two kinds of cell from an ItemInfo: a slot that holds an entry or stands empty, and a grid
 * cell for a piece that can be chosen. Both take their icon from GetCommonItemInfo.
 */
#include "features/retrieve/cells.h"

#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/items/item_info.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "shell/texts.h"

// The cells of the retrieve screen, which gives back what was put into heroes and gear.
namespace game::retrieve {

static const ComponentClass<UIRetrieveItem, &UIRetrieveItem::OnDeleteBtnClick> kSlotClass;
static const ComponentClass<UIChooseEquipItem, &UISuperGridItemCtrl::OnClick> kPieceClass;

// A null entry empties the slot: only the add mark shows, and the old icon and level are hidden,
// not cleared.
void UIRetrieveItem::SetBaseData(const Entry& item) {
  item_ = item;
  add->SetActive(!item);
  deleteMark->SetActive(!!item);
  iconCtrl->node().SetActive(!!item);
  lv->node().SetActive(!!item);
  if (!item) return;
  // A heroKey of 0 means no hero, so ShownSkinOf is called with null as well.
  const auto hero = item->heroKey != 0 ? HeroQueries::GetHeroDataByKey(item->heroKey) : nullptr;
  const int32_t skin = HeroSkins::ShownSkinOf(hero);
  iconCtrl->SetInfo(GetCommonItemInfo(item->itemType, item->itemId, skin > 0 ? Join(skin) : ""));
  lv->SetText(item->itemLv > 0 ? Join(item->itemLv) : "");
}

void UIChooseEquipItem::SetInfo() {
  const auto entry = Data<ItemInfo>();
  CommonItemInfoBundle thing = GetCommonItemInfo(entry->itemType, entry->itemId);
  // Only equipment is looked up in the bag. A stack of 3 shows 3, while a single piece keeps the
  // ownCount it came with.
  const auto stack = EItemType{entry->itemType} == EItemType::EquipmentAndDebris
                         ? BagDataCenter::GetEquipByKey(entry->key)
                         : nullptr;
  // Of several alike, one is taken at a time.
  if (stack && stack->equipBagInfo->count > 1) thing.ownCount = stack->equipBagInfo->count;
  iconCtrl->SetInfo(thing);
  labelName->SetText(thing.ColoredName());
  enhanceLv->SetText(LevelText(*entry));
  // Here sortValue carries the refinement; 0 or less leaves the label blank.
  refineLv->SetText(entry->sortValue > 0 ? TextOf("Retrieve_Refined", entry->sortValue) : "");
  equipFlag->SetActive(entry->equipType != ItemInfo::EquipType::None);
  tick->SetActive(entry->isCheck);
}

}  // namespace game::retrieve
