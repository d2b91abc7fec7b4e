/*
 * Puts the gear of another player's hero into a row of icons and opens a card for a piece that is
 * tapped. ShowOthersGear finds the place of each piece through the tables, fills the icon there
 * and leaves it a callback to ShowOthersPiece. That one builds a fresh record from the piece alone
 * and opens the matching panel.
 */
#include "widgets/items/others_gear.h"

#include "data/bag/bag_entries.h"
#include "data/ornaments/ornament_card.h"
#include "data/ornaments/ornament_data_center.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "protocol/common.h"
#include "tables/rows/equipment.h"
#include "tables/rows/ornaments.h"
#include "widgets/items/icon_ctrl.h"

namespace game {
namespace {

constexpr int32_t kEquipment = 1, kOrnament = 2;  // HeroEquipInfo::type

int32_t PlaceOf(const HeroEquipInfo& piece) {
  // A piece whose row is missing gets place 0, which ShowOthersGear skips.
  const auto place = [](const auto& row) { return row ? row->equipType : 0; };
  return piece.type == kEquipment
             ? place(EquipTemplateVODataCenter::GetTemplateVO(piece.templateId, true))
             : place(OrnamentsTemplateVODataCenter::GetTemplateVO(piece.templateId, true));
}

}  // namespace

void ShowOthersGear(const Node& icons, const OthersGear& worn) {
  const auto slots = icons.GetComponentsInChildren<UIIconCtrl>(Inactive::Include);
  // All icons go off first, so a place without a piece doesn't keep one from an earlier call.
  for (UIIconCtrl* slot : slots) slot->node().SetActive(false);
  // The taps come after this call has returned, when `worn` may be gone, so the callbacks share
  // one copy of the list.
  const auto all = MakeShared<OthersGear>(worn);
  for (const auto& piece : worn) {
    if (piece->type != kEquipment && piece->type != kOrnament) continue;  // an artifact has no place here
    const int32_t place = PlaceOf(*piece);
    if (place < 1 || place > std::ssize(slots)) continue;
    // Places count from 1 and icons from 0: place 1 is the first icon below the node.
    UIIconCtrl& slot = *slots[static_cast<size_t>(place - 1)];
    slot.node().SetActive(true);
    slot.SetInfo(piece->templateId,
                 piece->type == kEquipment ? EItemType::EquipmentAndDebris : EItemType::ornaments);
    slot.SetHerolv(piece->lv);
    slot.DescribeWith([piece, all] { ShowOthersPiece(*piece, all); });
  }
}

// The records have no key and no wearer, by which cards would look among the player's own things.
void ShowOthersPiece(const HeroEquipInfo& piece, const Shared<OthersGear>& worn) {
  if (piece.type == kOrnament) {
    const auto record = MakeShared<OrnamentsInfo>();
    record->itemId = piece.templateId;
    record->lv = piece.lv;
    record->refinelv = piece.traitLv;
    return Open(panels::OrnamentDetailPanel, OrnamentCard::OfOwned, OrnamentDataCenter::MakeOrnament(record));
  }
  const auto shown = MakeShared<EquipDataInfo>();
  shown->equipBagInfo = MakeShared<EquipBagInfo>();
  shown->equipBagInfo->equipId = piece.templateId;
  shown->equipBagInfo->lv = piece.lv;
  shown->equipTemplateVO = EquipTemplateVODataCenter::GetTemplateVO(piece.templateId, true);
  // Without a row in the table no card opens.
  if (shown->equipTemplateVO) Open(panels::UIEquipDetailPanel, shown, Value(), worn);
}

}  // namespace game
