/*
 * Two sheets deal with shield items. One shows the two shields named in the constants and passes
 * the tapped one's id to onChosen; the other is opened with an item id and shows how many are
 * owned and what one costs, then uses or buys a single one. Both leave their filling to Redraw,
 * which Open ties to changes of the item slots.
 */
#include "features/ornaments/truce_boxes.h"

#include "data/bag/bag_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/ornaments/ornament_head.h"
#include "protocol/bag_info.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/items.h"
#include "tables/rows/shop.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show.h"

// The dialogs of the truce, during which nobody can raid the player.
namespace game::ornaments {
namespace {

using BuyBox = UIOrnamentBuyMianZhanPanel;
using ShieldBox = UIOrnamentMianZhanPanel;
const ComponentClass<BuyBox, &BuyBox::ClosePanel, &BuyBox::OnBtnUseClicked, &BuyBox::OnBtnBuyClicked>
    kBuyBoxClass;
const ComponentClass<ShieldBox, &ShieldBox::ClosePanel, &ShieldBox::OnBtnMZ8Clicked,
                     &ShieldBox::OnBtnMZ1Clicked>
    kShieldBoxClass;

// Can be null when the shop has no offer, so both callers test it first.
Shared<ShopData> OfferOf(int32_t item) {
  return ShopDataCenter::QuickShopBuyInfo(EItemType::NormalItem, item);
}

}  // namespace

void BuyBox::Open(int32_t item) {
  // Set before the watch begins, because Redraw reads it.
  item_ = item;
  sheet->Come();
  Watch(EmDataType::ITEM_IN_SLOT, &BuyBox::Redraw);
}

void BuyBox::Redraw() {
  iconCtrl->SetInfo(item_, EItemType::NormalItem);
  const int64_t owned = BagDataCenter::GetItemNumLongByID(item_);
  lblOwnNumber->SetText(TextOf("Ornament_Owned", owned));
  use->SetIsEnabled(owned > 0);
  const auto offer = OfferOf(item_);
  lblPrice->node().SetActive(bool(offer));
  // Without an offer there is no price or description to read, so only the icon and the owned
  // count are filled.
  if (!offer) return;
  lblPrice->Show(offer->CostOf(1));
  lblDes->SetText(TextOf(offer->tmpl->buyDescribe));
}

void BuyBox::OnBtnUseClicked() {
  const auto owned = BagDataCenter::GetItemByID(item_);
  // With none left, the player is shown where to get one instead. The request needs the key of the
  // bag entry, not the item id.
  if (!owned || owned->itemBagInfo->count < 1) return Cost{EItemType::NormalItem, item_, 1}.ShowOrigin();
  BagInfoCGMessage::CG_UseItem_BagInfo(owned->Key(), 1, true, [](const RequestEnd& end) {
    if (end == RequestEnd::Done) Toast("Use_Item_Success");
  });
}

void BuyBox::OnBtnBuyClicked() {
  if (const auto offer = OfferOf(item_)) offer->Buy(1);
}

void ShieldBox::Open() {
  sheet->Come();
  Watch(EmDataType::ITEM_IN_SLOT, &ShieldBox::Redraw);
}

// The numbers do not match: MZ8 goes with mianzhan2 and MZ1 with mianzhan1. Redraw pairs icons and
// items the same way, so change both together.
void ShieldBox::OnBtnMZ8Clicked() { onChosen(StaticDataCenter::GetConstVO()->mianzhan2); }
void ShieldBox::OnBtnMZ1Clicked() { onChosen(StaticDataCenter::GetConstVO()->mianzhan1); }

void ShieldBox::Redraw() {
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  const std::tuple<UIIconCtrl&, int32_t, std::string_view> shields[] = {
      {*iconMZ8, constants.mianzhan2, "protect1"}, {*iconMZ1, constants.mianzhan1, "protect2"}};
  for (const auto& [icon, item, name] : shields) {
    // An id of 0 is not looked up, and a shield without a row has its icon hidden.
    const auto row = item != 0 ? ItemTemplateVODataCenter::GetTemplateVO(item, true) : nullptr;
    icon.node().SetActive(bool(row));
    if (!row) continue;
    icon.SetInfo({.name = TextOf(name), .imageID = row->piture, .grade = row->trait});
    part::Show(icon.lblNumber, true);
    icon.lblNumber->SetText(OwnedText(BagDataCenter::GetItemNumLongByID(item)));
  }
}

}  // namespace game::ornaments
