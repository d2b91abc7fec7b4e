/*
 * Plays the exchange of two plates after a won place. RankSwap fills both plates, lets the layout
 * settle for a frame, then starts the same animation on each with the end points reversed. It
 * waits for the player's own plate before it calls onArrived.
 */
#include "features/arena/public/rank_swap.h"

#include <cmath>
#include <numbers>

#include "data/formation/duellists.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "framework/anim/capped_time.h"

namespace game::arena {

static const ComponentClass<ArenaRankUpItemCollideAnimation> kPlateClass;
static const ComponentClass<RankSwap> kRankSwapClass;

// The plates wait this long before moving and the burst gets the same value, so the two must stay
// in step.
constexpr float kPanelUnfolds = 0.35f;

KXTask<> ArenaRankUpItemCollideAnimation::Play(Vec3 from, Vec3 to) {
  node().SetPosition(from);
  // The meeting point lies `reach` along the way: from 0 to 100 with 0.25, the plates turn back at
  // 25.
  return StartRoutine(Move(from, from + (to - from) * reach, to))->Finished();
}

Routine ArenaRankUpItemCollideAnimation::Move(Vec3 falldownStartPos, Vec3 collidePos, Vec3 exchangePos) {
  const auto between = [this](Vec3 from, Vec3 to) {
    return [this, from, to](float share) { node().SetPosition(from + (to - from) * share); };
  };
  co_await CappedSeconds(kPanelUnfolds);
  co_await Over(falldownTime, between(falldownStartPos, collidePos));
  const auto spring = between(falldownStartPos, collidePos);
  // The sine runs from 0 to 1 and back to 0, so the plate goes from the meeting point to its start
  // and returns. Ending at the meeting point lets the exchange begin there without a jump.
  co_await Over(springTime,
                [spring](float share) { spring(1 - std::sin(share * std::numbers::pi_v<float>)); });
  co_await Over(exchangeTime, between(collidePos, exchangePos));
}

void RankSwap::Show(int32_t rank, int32_t gained) {
  const Fight::Opponent& rival = LastFight().opponent;
  const PvpPlayerInfo& known = PvpDataCenter::State().rightInfo;
  PlayerLook own = PlayerLook::Of(RoleDataCenter::Info());
  own.power = DuellistsPower();
  own_->Show(own);
  rival_->Show({.name = known.name, .image = rival.image, .level = known.level, .power = rival.power});
  own_rank_->SetRank(rank);
  // A higher number is a worse place: arriving at 7 after gaining 3 puts the rival at 10.
  rival_rank_->SetRank(rank + gained);
  burst_->Play(kPanelUnfolds);
  StartRoutine(Swap());
}

Routine RankSwap::Swap() {
  node().GetComponent<UIBox>()->Invalidate();  // they may have been left on their way
  co_await NextFrame();
  // Read only after the layout has had its frame; earlier, a plate still displaced by a previous
  // run would give wrong end points.
  const Vec3 upper = own_plate_->node().Position(), lower = rival_plate_->node().Position();
  rival_plate_->Play(upper, lower);
  const auto arrived = own_plate_->Play(lower, upper);
  co_await arrived;
  onArrived();
}

}  // namespace game::arena
