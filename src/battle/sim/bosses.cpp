/*
 * Keeps track of the current boss and of the effects that slow or freeze the battle. When that
 * boss dies, BossDie lets ShowBossInfo pick the next living one; only if there is none, and the
 * wave is won by its boss, are the spawning and the remaining monsters ended.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/snapshot.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"

namespace game::battle {

bool BattleWorld::ShowBossInfo(bool isBorn) {
  if (curBossAI && curBossAI->IsAlive()) return false;
  const auto boss = std::find_if(monsterList.begin(), monsterList.end(),
                                 [](const ActorAIBase* actor) { return actor->isBoss && actor->IsAlive(); });
  const bool found = boss != monsterList.end();
  if (found) curBossAI = *boss;  // else it still names the fallen one, who counts for the result
  Emit({.kind = EventKind::BossChanged, .actor = found ? curBossAI.Id() : 0, .value = isBorn});
  return found;
}

void BattleWorld::BossDie(MonsterAI& bossAI) {
  if (!curBossAI) curBossAI = bossAI;
  if (curBossAI.Get() != &bossAI || ShowBossInfo(false)) return;
  if (!IsFighting() || waveData.isBossToWin != 1) return;
  waveSpawn->StopWave();
  // Walks a copy, so the loop does not rest on monsterList staying the same while monsters die.
  for (const ActorRef monster : Snapshot(*this, monsterList)) {
    if (!monster || !monster->IsAlive()) continue;
    monster->actorInfo.curHp = 0;
    monster->ChangeState(ActorStatus::Die);
  }
}

void BattleWorld::BossDieEffect(bool active) {
  if (!IsFighting()) return;
  const bool was_slow = dyingBosses > 0;
  // Counts overlapping deaths: SlowMotion is emitted at the change from 0 to 1 and back to 0, not
  // for a second boss in between.
  dyingBosses = std::max(0, dyingBosses + (active ? 1 : -1));
  if (was_slow != (dyingBosses > 0)) Emit({.kind = EventKind::SlowMotion, .value = !was_slow});
}

bool BattleWorld::IsFrozen(const ActorAIBase& actor) const {
  return inCastSkillScreenEffect && actor.Id() != caster_ && actor.kind != ActorKind::Box;
}

void BattleWorld::CastSkillScreenEffects(ActorAIBase& caster, bool show) {
  // Once a second caster has taken over, the first one's end is ignored.
  const bool ends_own = inCastSkillScreenEffect && caster.Id() == caster_;
  if (show ? !IsFighting() : !ends_own) return;
  inCastSkillScreenEffect = show;
  caster_ = caster.Id();
  Emit({.kind = EventKind::ScreenEffect, .actor = caster_, .value = show});
}

}  // namespace game::battle
