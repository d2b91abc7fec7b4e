#pragma once

#include "data/role/hall_membership.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

// A player's membership of the game hall, as its edition marks it beside his name: the level, and whether it
// is for a whole year. Others have none, and see nothing. The piece is `DiamondMarks`.
class UIBlueDiamondCtrl : public Component {
 public:
  // Images; 0 for none. A state holds one kind of membership and a bit for the year.
  static int32_t GetBlueVipImgID(int32_t level, int32_t state);
  static int32_t GetBlueYearVipImgID(int32_t state);
  static int32_t GetYellowVIPImageID(int32_t level, int32_t status);
  static int32_t GetYellowYearImageID(int32_t status);

  // The blue membership, or the yellow one of a player without it.
  void SetBlueVipInfo(const HallMembership& player);

 private:
  Field<UIImageCtrl> bgBlueVipImage{"bgBlueVipImage"};
  Field<UIImageCtrl> bgyearImage{"bgyearImage"};
};

}  // namespace game
