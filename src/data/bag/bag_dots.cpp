/*
 * Derives red points from what the bag holds at the moment of the check and stores nothing itself.
 * Gifts light two points, fragments that can be composed only one of them, and stacks of equipment
 * a third.
 */
#include "data/bag/bag_dots.h"

#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/bag/fragments.h"
#include "data/dots/dots.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "tables/by_column.h"
#include "tables/rows/equipment.h"

namespace game {
namespace {

constexpr int32_t kPiecesToCompose = 3;

}  // namespace

bool WaitsToBeOpened(const ItemTemplateVO& item) {
  return EItemType{item.type} == EItemType::GoodieBag || FirstBy<&CrestChestTemplateVO::itemID>(item.itmeID);
}

bool HasFragmentsToCompose() { return Registered<FragmentKind>::Any(&FragmentKind::can_compose); }

void CheckBagDots() {
  // Entries without a table row are passed over, because WaitsToBeOpened reads type and id from
  // it.
  const bool has_gift = std::ranges::any_of(BagDataCenter::GetItemsInBag(), [](const auto& item) {
    return item->itemTemplateVO && WaitsToBeOpened(*item->itemTemplateVO);
  });
  SetDot(EmRedPointType::UIBagPanelTab0, has_gift);
  SetDot(EmRedPointType::MainCityBag, has_gift || HasFragmentsToCompose());
}

void CheckEquipmentToCompose() {
  // A stack of 2 leaves the point dark and one of 3 lights it, provided that the row's evolveID is
  // at least 1.
  const bool lit = std::ranges::any_of(BagDataCenter::GetEquipsNotInHero(), [](const auto& piece) {
    return piece->equipTemplateVO->evolveID >= 1 && piece->equipBagInfo->count >= kPiecesToCompose;
  });
  lit ? SetDot(EmRedPointType::EquipmentCanComposite, 1) : ClearDot(EmRedPointType::EquipmentCanComposite);
}

}  // namespace game
