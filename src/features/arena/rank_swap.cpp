#include "features/arena/public/rank_swap.h"

#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"

namespace game::arena {

static const ComponentClass<RankSwap> kRankSwapClass;

void RankSwap::Show(int32_t rank, int32_t gained) {
  const Fight::Opponent& rival = LastFight().opponent;
  const PvpPlayerInfo& known = PvpDataCenter::State().rightInfo;
  own_->Show(PlayerLook::Of(RoleDataCenter::Info()));
  rival_->Show({.name = known.name, .image = rival.image, .level = known.level, .power = rival.power});
  own_rank_->SetRank(rank);
  rival_rank_->SetRank(rank + gained);
}

}  // namespace game::arena
