#pragma once

#include "data/heroes/hero_data.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

struct GrowupStarTemplateVO;

// A skill's icon, name and description, from a list of HeroSkillInfo with `varyH`. The piece is `SkillText`.
class HeroSkillDesCtrl : public UISuperGridItemCtrl {
 public:
  Field<UIImageCtrl> iconImage{"iconImage"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> descLabel{"descLabel"};

  void SetInfo() override;
  void SetData(const HeroSkillInfo& skillInfo);
};

}  // namespace game
