#include "features/arena/public/rank_swap.h"

#include "data/formation/duellists.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"

namespace game::arena {

static const ComponentClass<RankSwap> kRankSwapClass;

void RankSwap::Show(int32_t rank, int32_t gained) {
  const Fight::Opponent& rival = LastFight().opponent;
  const PvpPlayerInfo& known = PvpDataCenter::State().rightInfo;
  PlayerLook own = PlayerLook::Of(RoleDataCenter::Info());
  own.power = DuellistsPower();
  own_->Show(own);
  rival_->Show({.name = known.name, .image = rival.image, .level = known.level, .power = rival.power});
  own_rank_->SetRank(rank);
  rival_rank_->SetRank(rank + gained);
}

}  // namespace game::arena
