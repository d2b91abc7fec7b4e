#pragma once

#include <deque>
#include <vector>

#include "battle/sim/effects/effect.h"

namespace game::battle {

// Plays and pools the effects of a world, projectiles included. The Play operations return null for id 0, a
// missing row and a row without an asset for the role. `must` logs a missing row.
class EffectController {
 public:
  explicit EffectController(BattleWorld& world);

  EffectRef PlayEffect(int32_t effectID, ActorAIBase& actor, EffectPlayType efPoType, bool must = true);
  EffectRef PlayEffect(int32_t effectID, Vec3 position, Vec3 forward, EffectPlayType epType);
  EffectRef PlayEffectRelease(int32_t effectID, Vec3 position) {
    return PlayEffect(effectID, position, {0, 0, 1}, EffectPlayType::RELEASE);
  }
  EffectRef PlayEffectPlace(int32_t effectID, Vec3 position, Vec3 forward = {0, 0, 1}) {
    return PlayEffect(effectID, position, forward, EffectPlayType::PLACEMENT);
  }
  EffectRef PlayEffectFly(int32_t effectID, Vec3 position) {
    return PlayEffect(effectID, position, {0, 0, 1}, EffectPlayType::FLIGHT);
  }

  // One tick, after the actors: moves the projectiles, lands their hits and ends what has run out.
  void Update();

  // In the order in which they were played.
  template <class Visit>
  void ForEachPlaying(Visit visit) const {
    for (const EffectData* effect : in_use_) {
      if (effect->Id() != 0) visit(*effect);
    }
  }

  // Candidate lists are lent to the few projectiles that need one, so that not every effect grows its own.
  std::vector<ActorRef> BorrowList();
  void ReturnList(std::vector<ActorRef>& list);

 private:
  EffectData* GetEffectData(int32_t effectID, EffectPlayType type, bool must);
  void CreateEmptyEffectData(size_t count);

  BattleWorld& world_;
  std::deque<EffectData> holders_;
  std::vector<EffectData*> in_use_, spare_;
  std::vector<std::vector<ActorRef>> spare_lists_;
  uint32_t last_id_ = 0;
};

// Stops the effect if it still plays, and forgets it.
inline void StopEffect(EffectRef& effect) {
  if (effect) effect->Stop();
  effect = nullptr;
}

}  // namespace game::battle
