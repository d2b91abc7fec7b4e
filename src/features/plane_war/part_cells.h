#pragma once

#include "data/plane_war/plane_war_data_center.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::plane_war {

using Airships = PlaneWarDataCenter;
using Part = PlaneEquipmentData;

// A part of an airship, or a slot for one. The layout leaves out what it doesn't show. The piece is
// `ShipPart`.
class PartItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override;

 private:
  Field<UIIconCtrl> icon_{"icon"};
  Field<Node> empty_{"empty"}, locked_{"locked"}, spare_{"spare"}, chosen_{"chosen"}, fitted_{"fitted"};
  Field<UILabel> group_{"group"};
};

}  // namespace game::plane_war
