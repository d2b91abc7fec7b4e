#pragma once

#include "engine/scene/component.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/rank_mark.h"

namespace game::arena {

// The player and the rival of the last fight, who has made way. The piece is `RankSwap`.
class RankSwap : public Component {
 public:
  void Show(int32_t rank, int32_t gained);

 private:
  Field<PlayerTag> own_{"ownTag"}, rival_{"rivalTag"};
  Field<RankMark> own_rank_{"ownRank"}, rival_rank_{"rivalRank"};
};

}  // namespace game::arena
