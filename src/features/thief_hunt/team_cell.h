#pragma once

#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::thief_hunt {

// One of the teams of the hunt, in a row to choose from.
class TeamCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;  // a WipeOutThierTeamData
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UIImageCtrl> emblem{"emblem"};
  Field<UILabel> teamName{"teamName"};
  Field<UILabel> teamRank{"teamRank"};
  Field<Node> own{"ownTeam"};
  Field<Node> chosen{"chosen"};
};

}  // namespace game::thief_hunt
