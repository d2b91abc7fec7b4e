#pragma once

#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "framework/panels/panel.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid_item.h"

namespace game::club {

// A club that the player may join, in a list. The piece is `ClubRow`.
class ClubAddItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnApplyOrJoinBtnClicked();

 private:
  Field<UISprite> field{"field"}, emblem{"emblem"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblLevel{"lblLevel"};
  Field<UILabel> lblMemberCount{"lblMemberCount"};
  Field<UILabel> crossServerPeople{"crossServerPeople"};
  Field<UIButton3> join{"join"};
  Field<UILabel> btnJoinLbl{"btnJoinLbl"};
};

// From a screen for players without a club to the hall, once a club has taken the player in.
void LeadToOwnClub(UIPanelCtrlBase& panel);

}  // namespace game::club
