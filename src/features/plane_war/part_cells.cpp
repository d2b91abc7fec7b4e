#include "features/plane_war/part_cells.h"

#include "engine/scene/component_class.h"
#include "widgets/parts.h"

namespace game::plane_war {
namespace {

const ComponentClass<PartItem> kPartClass;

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
  part::Show(spare_,
             is_empty && Airships::EquipmentEmptySoltStatus(part->equipmentType, part->equipmentGroup));
  part::Show(fitted_, has_part && part->equipmentStatus > Part::kSpare);
  const bool is_gun = PlaneEquipmentType{part->equipmentType} == PlaneEquipmentType::MAIN_GUN;
  part::ShowText(
      group_,
      {is_gun ? "" : Join(Airships::GetEquipmentGroupIndex(part->equipmentType, part->equipmentGroup))});
  SetSelectedState(info->bSelectedState);
}

void PartItem::SetSelectedState(bool selected) { part::Show(chosen_, selected); }

}  // namespace game::plane_war
