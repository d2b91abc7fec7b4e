#pragma once

#include <cstdint>
#include <string>

#include "data/soul_gear/soul_gear.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::soul_gear {

using game::kEverySet;
std::string NameOfSet(int32_t set);  // "All sets" for whatever is none
int32_t IconOfSet(int32_t set);      // 0 for whatever is none

// A set in the list to choose from.
class SetChoiceItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> caption{"caption"};
};

// Lets the player choose a set of soul stones, or all of them. The piece is `SoulSetPicker`, which its screen
// places.
//
//   sets->onPick = {this, &YuHunSellPanel::PickSet};
class SoulSetPicker : public Component {
 public:
  // Leaves out the sets that were added last, 11 to 14.
  Field<bool> FilterNewAddSecretStone{"FilterNewAddSecretStone", false};

  void Toggle();
  void Close() { node().SetActive(false); }

  Callback<int32_t> onPick;

 private:
  void OnSelect(UISuperGridItemCtrl& cell);

  Field<UISuperGrid> typesGrid{"typesGrid"};
  Field<SetChoiceItem> typesItem{"typesItem"};
};

}  // namespace game::soul_gear
