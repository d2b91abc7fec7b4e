/*
 * Plays a battle without a person and describes how it went. AutoPlayer ranks the posts once by
 * how much road they overlook, then at fixed intervals sends heroes, levels them up, casts skills,
 * clicks objects and calls waves. What it wants done goes through Try, so the battle's own rules
 * decide. PlayOut alternates this with the steps of the battle until it is over or the tick limit
 * is reached, and Summary turns the record into text.
 */
#include "battle/sim/auto_player.h"

#include <cstdio>

#include "battle/sim/actors/monster.h"
#include "battle/sim/geometry.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "protocol/war.h"

namespace game::battle {
namespace {

constexpr int32_t kThinkTicks = 10, kStandOffTicks = 180 * kTicksPerSecond;
constexpr float kOverlookRange = 280, kRoadSampleStep = 20;

int32_t RoadInSight(const BattleWorld& world, Vec3 post) {
  int32_t samples = 0;
  for (const PathMark& path : world.paths->pathMarks()) {
    for (float distance = 0; distance < path.pathLength; distance += kRoadSampleStep) {
      // Each sample within range counts 1, so a path of 100 units wholly in sight adds 5, for 0,
      // 20, 40, 60 and 80. Paths that share a stretch each count it.
      samples += Distance(path.InterpPathByDistance(distance), post) < kOverlookRange;
    }
  }
  return samples;
}

const MonsterAI* ForemostNear(const HeroAI& hero) {
  const MonsterAI* foremost = nullptr;
  for (const ActorAIBase* actor : hero.world.monsterList) {
    const auto* monster = actor->As<MonsterAI>();
    if (!monster || !monster->IsAvailable() || !hero.IsTargetInAlertRange(*monster, 0)) continue;
    // The foremost is the one with the least road left, not the one nearest to the hero.
    if (!foremost || monster->RemainPathDistance() < foremost->RemainPathDistance()) foremost = monster;
  }
  return foremost;
}

}  // namespace

AutoPlayer::AutoPlayer(Battle& battle) : battle_(battle) {
  std::vector<std::pair<int32_t, int32_t>> ranking;
  for (const TowerCtrl& post : battle.World().posts->Towers()) {
    // The count is negated so that an ascending sort puts the best view first: 30 samples come
    // before 12. Equal views go by the lower post id.
    ranking.emplace_back(-RoadInSight(battle.World(), post.position), post.towerID);
  }
  std::sort(ranking.begin(), ranking.end());
  for (const auto& [sight, post] : ranking) best_posts_.push_back(post);
}

bool AutoPlayer::Try(const Command& command) {
  // Do is reached only by a command that Check accepts. False means refused, which most callers
  // here simply ignore.
  return battle_.Check(command) == Refusal::None && battle_.Do(command) == Refusal::None;
}

void AutoPlayer::Play() {
  const BattleWorld& world = battle_.World();
  if (world.tick % kThinkTicks != 0) return;
  // Levelling up waits until SendHeroes has nothing to save for, or it would spend the coins meant
  // for the next hero.
  if (SendHeroes()) {
    for (const int32_t post : best_posts_) Try({.kind = CommandKind::LevelUpHero, .post = post});
  }
  Try({.kind = CommandKind::StartFight});
  CastSkills();
  BreakStandOff();
  // Goes by index and reads the size anew each time, since a click may change the list.
  for (size_t i = 0; i < world.objectList.size(); ++i) {
    const ActorAIBase& object = *world.objectList[i];
    if (object.AcceptsClick()) Try({.kind = CommandKind::ClickActor, .actor = object.Id()});
  }
  if (world.IsFighting() && world.monsterList.empty()) Try({.kind = CommandKind::CallNextWave});
}

// Monsters can shoot a melee hero from beyond its alert range for as long as it is healed. A player would
// recall the hero, whereupon they walk on.
void AutoPlayer::BreakStandOff() {
  const BattleWorld& world = battle_.World();
  const size_t before = std::exchange(monster_count_, world.monsterList.size());
  // An unchanged number of monsters is the sign of a stand-off. An empty field restarts the clock
  // as well, so past the next check the list has a first monster for gap to use.
  if (monster_count_ == 0 || monster_count_ != before) unchanged_since_ = world.tick;
  if (world.tick - unchanged_since_ < kStandOffTicks) return;
  // The wait starts again, so heroes are recalled at least 180 seconds apart.
  unchanged_since_ = world.tick;
  const HeroAI* nearest = nullptr;
  const auto gap = [&](const HeroAI& hero) {
    return Distance(hero.position, world.monsterList[0]->position);
  };
  for (const auto& entry : world.posts->Heroes()) {
    const HeroAI* hero = entry.actor.Get();
    if (hero && (!nearest || gap(*hero) < gap(*nearest))) nearest = hero;
  }
  if (nearest) Try({.kind = CommandKind::SellHero, .post = nearest->towerID});
}

// Returns false while it saves up for a hero.
bool AutoPlayer::SendHeroes() {
  const LevelTowerHero& posts = *battle_.World().posts;
  for (int32_t hero = 0; hero < std::ssize(posts.Heroes()); ++hero) {
    // Takes the best ranked post that is free and open.
    const auto post = std::find_if(best_posts_.begin(), best_posts_.end(), [&](int32_t id) {
      const auto tower = posts.GetTowerByTowerId(id);
      return !tower->myHero && !tower->isLockOrHide();
    });
    // With no post left there is nothing to save for, so the result is true and levelling goes on.
    if (post == best_posts_.end()) break;
    // Only a lack of coins stops the round. A hero refused for another reason is passed over by
    // Try, and the next one gets his turn.
    if (posts.CheckHero(hero) == Refusal::NotEnoughRes) return false;
    Try({.kind = CommandKind::SendHero, .post = *post, .hero = hero});
  }
  return true;
}

// The heroes take turns at being asked first, so that no cheap skill drinks all the mana.
void AutoPlayer::CastSkills() {
  const auto heroes = battle_.World().posts->Heroes();
  for (size_t i = 0; i < heroes.size(); ++i) {
    // With four heroes and next_caster_ at 3 the order is 3, 0, 1, 2.
    const size_t turn = (next_caster_ + i) % heroes.size();
    const HeroAI* hero = heroes[turn].actor.Get();
    const MonsterAI* target = hero ? ForemostNear(*hero) : nullptr;
    if (!target) continue;
    // A hero with a target but too little mana ends the round for all, so that the mana gathers
    // for him.
    if (hero->CheckActiveSkill() == Refusal::NotEnoughMana) return;
    if (!Try({.kind = CommandKind::CastSkill, .post = hero->towerID, .point = Flat(target->position)}))
      continue;
    // This may equal the number of heroes; the remainder taken above brings it back to 0. At most
    // one skill is cast per call.
    next_caster_ = turn + 1;
    return;
  }
}

bool PlayOut(Battle& battle, int32_t maxTicks) {
  AutoPlayer player(battle);
  while (!battle.IsOver() && battle.Ticks() < maxTicks) {
    // Events are dropped before each tick, since nobody reads them here and they would pile up.
    battle.ClearEvents();
    player.Play();
    battle.Step();
  }
  // False means that the tick limit came first.
  return battle.IsOver();
}

std::string Summary(const Battle& battle) {
  const BattleWorld& world = battle.World();
  const WaveRecord& record = *world.record;
  std::string text = Join("wave ", world.setup.waveId, ", seed ", world.setup.seed, ": ",
                          world.battleCounter / kTicksPerSecond, " s, hearts ", world.values.heart, "/",
                          world.values.maxHeart, ", coins ", world.values.heroRes, "\n");
  text += Join("sent ", record.stationedNum, ", levelled up ", record.upLvNum, ", recalled ",
               record.sellHeroNum, ", died ", record.HeroDiedNum(), ", skills ", record.SkillNum(), "\n");
  for (const Shared<WarReportHero>& hero : record.warReportHero) {
    const WarReportActor& counts = *hero->reportActor;
    // The damage taken is summed in 64 bits, as the two totals together may exceed 32.
    text += Join("hero ", hero->heroId, " on post ", hero->towerIndex, ": ", counts.hitCount, " attacks for ",
                 counts.hitTotal, ", took ", int64_t{counts.beHitTotal} + counts.beSkillTotal, ", healed by ",
                 counts.beCureTotal);
    for (const Shared<WarReportSkill>& skill : *counts.reportSkillList)
      text += Join(", skill ", skill->skillId, " x", skill->castCount);
    text += '\n';
  }
  for (const Shared<WarReportMonster>& monster : record.warReportMonster) {
    text += Join("monster ", monster->monsterId, ": ", monster->reportActor->dieCount, " of ",
                 monster->monsterCount, " killed\n");
  }
  // Sixteen hex digits and the closing zero. The padding keeps the hash at the same width in each
  // summary.
  char hash[17];
  std::snprintf(hash, sizeof hash, "%016llx", static_cast<unsigned long long>(battle.Hash()));
  std::string_view outcome = world.outcome.isWin ? "won" : "lost";
  // Until the battle is over isWin says nothing, so it must not be shown as a loss.
  if (!battle.IsOver()) outcome = "open";
  return text + Join(outcome, " ", battle.Ticks(), " ", std::string_view(hash), "\n");
}

}  // namespace game::battle
