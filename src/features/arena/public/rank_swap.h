#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/rank_mark.h"

namespace game::arena {

// One of two plates that change places: it bumps into the other one, springs back, and goes where that stood.
class ArenaRankUpItemCollideAnimation : public Component {
 public:
  Field<float> falldownTime{"falldownTime", 0.18f}, springTime{"springTime", 0.22f},
      exchangeTime{"exchangeTime", 0.25f};
  Field<float> reach{"reach", 0.25f};  // how far it comes before they meet, as a share of its way

  KXTask<> Play(Vec3 from, Vec3 to);  // until it stands there

 private:
  Routine Move(Vec3 falldownStartPos, Vec3 collidePos, Vec3 exchangePos);
};

// The player and the rival of the last fight, who has made way. The piece is `RankSwap`.
class RankSwap : public Component {
 public:
  void Show(int32_t rank, int32_t gained);

  Callback<> onArrived;  // once the player's plate stands above

 private:
  Routine Swap();

  Field<PlayerTag> own_{"ownTag"}, rival_{"rivalTag"};
  Field<RankMark> own_rank_{"ownRank"}, rival_rank_{"rivalRank"};
  Field<UIParticleEffect> burst_{"burst"};
  Field<ArenaRankUpItemCollideAnimation> own_plate_{"ownWell"}, rival_plate_{"rivalWell"};
};

}  // namespace game::arena
