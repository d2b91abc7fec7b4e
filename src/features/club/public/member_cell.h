#pragma once

#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "protocol/common.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game {

// A member of the club in a list: his post, what he has contributed, and when he was last here. The piece is
// `ClubMember`.
class ClubMemberItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  Shared<ClubMemberInfoBean> clubMemberInfo() const { return Data<ClubMemberInfoBean>(); }

 private:
  Field<PlayerTag> player{"player"};
  Field<UIImageCtrl> iconLeader{"iconLeader"};
  Field<UILabel> lblJob{"lblJob"};
  Field<UILabel> lblYesterdayAttribution{"lblYesterdayAttribution"};
  Field<UILabel> lblLastLogin{"lblLastLogin"};
};

}  // namespace game
