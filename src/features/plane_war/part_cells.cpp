/*
 * Draws one cell of a grid, either an airship part or a slot for one, from the Part it is given.
 * An equipmentId above 0 is a real part, while kEmptySlot and kLockedSlot mark slots without one.
 * Together with equipmentStatus it decides the icon, the marks and the text.
 */
#include "features/plane_war/part_cells.h"

#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/plane_war.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"

// How a part of an airship looks in lists and slots.
namespace game::plane_war {
namespace {

const ComponentClass<PartItem> kPartClass;

// A part is called by its name, and one that is lacking by where it is sold.
std::string NameOf(const Part& slot) {
  if (slot.equipmentId > 0) {
    // Not being owned wins over the name. A slot without a part, or a part without a table row,
    // falls through to the slot's name below, with its number for side guns and armour.
    if (slot.equipmentStatus == Part::kNotOwned) return TextOf("Airship_InShop");
    if (slot.equipmentTempDatas) return TextOf(slot.equipmentTempDatas->name);
  }
  const auto type = PlaneEquipmentType{slot.equipmentType};
  if (type == PlaneEquipmentType::MAIN_GUN) return TextOf("Airship_SlotMain");
  return TextOf(type == PlaneEquipmentType::SECOND_GUN ? "Airship_SlotSide" : "Airship_SlotArmour",
                Airships::GetEquipmentGroupIndex(slot.equipmentType, slot.equipmentGroup));
}

}  // namespace

void PartItem::SetInfo() {
  const auto part = Data<Part>();
  const bool has_part = part->equipmentId > 0, is_empty = part->equipmentId == Part::kEmptySlot;
  icon_->node().SetActive(has_part);
  if (has_part) {
    icon_->SetInfo(part->equipmentId, static_cast<int32_t>(EItemType::PlaneWarEquipment), 0);
    icon_->SetGray(part->equipmentStatus == Part::kNotOwned);
  }
  part::Show(empty_, is_empty);
  part::Show(locked_, part->equipmentId == Part::kLockedSlot);
  // The hint that a spare part would fit appears on empty slots only.
  part::Show(spare_, is_empty && Airships::HasSparePart(part->equipmentType, part->equipmentGroup));
  part::Show(fitted_, has_part && part->equipmentStatus > Part::kSpare);
  part::ShowText(group_, {NameOf(*part)});
  // The selection mark is set along with the data, so a refilled cell doesn't keep an old one.
  SetSelectedState(info->bSelectedState);
}

void PartItem::SetSelectedState(bool selected) { part::Show(chosen_, selected); }

}  // namespace game::plane_war
