#pragma once

#include <span>

#include "data/equipment/props.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"

// What the screens share that show equipment made for one camp (`EquipmentInfo`). Lists show it beside items
// and heroes, all as a `PropInfo`. Gear that any hero can wear is another kind: `EquipDataInfo`, with
// `workshop.h`.
namespace game::equipment {

// A piece or a hero with camp and stars, or an item. A count of 0 is left out.
void ShowProp(UIIconCtrl& icon, const PropInfo& prop, int64_t count = 0);
std::string NameOf(const PropInfo& prop);  // in the colour of its quality
// A line for each attribute below the node; the lines that are left are hidden.
void ShowProperties(const Node& lines, std::span<const PropertyValue> now,
                    std::span<const PropertyValue> next = {});
// The ways to the chest that holds pieces of this grade, or of the best one there is.
void ShowChestSources(int32_t grade);
// So many of the sprites below the node, the first of them lit.
void ShowStars(const Node& row, int32_t lit, int32_t all);

// A prop in a list. A tap describes it. The piece is `PieceBox`.
class UIItemBox : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnClick() override;

 private:
  Field<UIIconCtrl> boxItem{"boxItem"};
};

// For panel samples: the best piece that the player can strengthen, or recast.
Shared<EquipmentInfo> SamplePiece(bool (EquipmentInfo::*test)() const);

}  // namespace game::equipment
