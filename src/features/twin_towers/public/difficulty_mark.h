#pragma once

#include "engine/ui/label.h"
#include "tables/rows/twin_towers.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::twin_towers {

// The emblem of a difficulty with its number. The piece is `TowerDifficultyMark`.
class DifficultyMark : public Component {
 public:
  void Show(const Ptr<const DoubleTowerDifficuTemplateVO>& difficulty);

 private:
  Field<UIImageCtrl> emblem{"emblem"};
  Field<UILabel> number{"number"};
};

}  // namespace game::twin_towers
