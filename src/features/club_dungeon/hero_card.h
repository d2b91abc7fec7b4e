#pragma once

#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "protocol/club_battle.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::club_dungeon {

// A hero that a member lends, or one of the player's own. Below a lent one, its member's name and its power
// take turns. The piece is `LentHeroCard`.
class ClubFbHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetHeroHelpInfo(const Shared<ClubHeroHelpInfo>& lent);  // null: a free place
  void OnClick() override;
  void OnUpdate() override;

  Callback<const Shared<ClubHeroHelpInfo>&> onTap;  // of a card that stands alone

 private:
  Shared<ClubHeroHelpInfo> lent_;
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> empty{"emptyMark"}, own{"ownMark"};
  Field<UILabel> member{"memberName"}, power{"heroPower"};
};

// How clearly one of two captions is seen that take turns; all cards keep the same time.
float TurnAlpha(double time, bool first);

}  // namespace game::club_dungeon
