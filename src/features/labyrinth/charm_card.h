#pragma once

#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::labyrinth {

// A charm, which works in all fights of the run, from a list of BuffData. The piece is `CharmCard`.
class UIEquipmentHouseItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override;
  void ShowCharm(int32_t box);

 private:
  Field<UISprite> bg{"bg"};
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> title{"charmName"}, content{"charmAbout"};
  Field<Node> selectObj{"selectObj"};
};

}  // namespace game::labyrinth
