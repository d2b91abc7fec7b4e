/*
 * Books what a round does to hit points, mana, shields and buffs. Foresee works from the hit
 * points that Correct leaves, so a correction has to come first. Its result goes to stated_ and
 * the losses to come to rest_, while the hero keeps his hit points. Buff changes are split between
 * StartBuffs and EndBuffs, and IS_BUFF decides which of the two handles the stack counts.
 */
#include <algorithm>
#include <tuple>

#include "battle/replay/replay.h"
#include "tables/rows/skills.h"

// What a round changes for good: hit points, mana, shields and buffs.
namespace game::replay {
namespace {

constexpr int32_t kInvincibleOnTriggerBuff = 183, kInvincibleBuff = 187, kShieldBuff = 227;
constexpr int32_t kDispelEffect = 23, kAirfightDispelEffect = 41;

}  // namespace

bool IsBuffType(int32_t buffID, int32_t typeID) {
  const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buffID, false);
  return row && row->type == typeID;
}

// The server's count holds.
void Replay::Correct(const Round& round) {
  if (!round.Is(IS_CHECK_HP)) return;
  for (const Side side : kBothSides) {
    Fighter& hero = DuellistOf(side);
    const int64_t stated = std::max<int64_t>(round.outcomes[side].hp, 0);
    // Emitted before the assignment, since it carries both counts: ours at 120 and a stated 100
    // give value 120 and shield 100.
    if (hero.hp != stated) Emit({EventKind::HpCorrected, hero.place, {}, round.number, hero.hp, stated});
    hero.hp = stated;
  }
}

// Takes the round's mana and maximum, and works out how it will end.
void Replay::Foresee(const Round& round) {
  rest_ = round.outcomes;
  for (const Side side : kBothSides) {
    Fighter& hero = DuellistOf(side);
    const Outcome& outcome = round.outcomes[side];
    hero.mp = outcome.mp;
    if (outcome.maxHp > 0) hero.maxHp = outcome.maxHp;
    // Take runs on the hero himself so that its limits count, and then both values go back. With
    // 100 of 100 hit points, a shield of 30 and damage of -50, stated_ holds 80 and 0 while the
    // hero keeps 100 and 30.
    const Vitals before = {hero.hp, hero.shield};
    hero.Take(outcome.damage, outcome.cure, outcome.shieldDamage);
    stated_[side] = {hero.hp, hero.shield};
    std::tie(hero.hp, hero.shield) = std::tie(before.hp, before.shield);
  }
}

// What is in force while the round is played.
void Replay::StartBuffs(const Round& round) {
  for (const BuffChange& change : round.buffs) {
    Fighter& hero = Hero(change.place);
    const auto buff = hero.FindBuff(change.buffId);
    if (change.kind != BuffChange::Trigger || !buff || buff->stacks <= 0) continue;
    hero.isInvincible = true;
    Emit({EventKind::BuffTriggered, change.place, {}, change.buffId});
  }
  if (!round.Is(IS_BUFF)) UpdateBuffs(round);
}

// In a plain round the additions come first, so the removals can find a buff that came in the same
// round. In a buff round the removals come first, so a buff can end and be added anew, and the
// stack counts come last to reach it too.
void Replay::EndBuffs(const Round& round) {
  const auto add = [&] {
    for (const BuffChange& change : round.buffs) {
      if (change.kind == BuffChange::Add) AddBuff(change);
    }
  };
  if (!round.Is(IS_BUFF)) add();
  for (const BuffChange& change : round.buffs) {
    if (change.kind == BuffChange::End || change.kind == BuffChange::Dispel) RemoveBuff(change);
  }
  if (!round.Is(IS_BUFF)) return;
  add();
  UpdateBuffs(round);
}

void Replay::UpdateBuffs(const Round& round) {
  for (const BuffChange& change : round.buffs) {
    if (change.kind != BuffChange::Stack && change.kind != BuffChange::StackAndValue) continue;
    if (change.stackCount == BuffChange::kEndsAll) {
      // Each change of the round counts here, whatever its kind or hero; RemoveBuff passes over a
      // buff that is not there.
      for (const BuffChange& named : round.buffs) RemoveBuff(named);
      continue;
    }
    Fighter& hero = Hero(change.place);
    const auto buff = hero.FindBuff(change.buffId);
    if (!buff) continue;
    buff->stacks = change.stackCount;
    if (change.kind == BuffChange::StackAndValue && IsBuffType(change.buffId, kShieldBuff)) {
      hero.shield = hero.maxShield = std::max<int64_t>(change.value, 0);
    }
    Emit({EventKind::BuffChanged, change.place, {}, change.buffId, change.stackCount});
  }
}

void Replay::AddBuff(const BuffChange& change) {
  const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(change.buffId, true);
  if (!row) return;
  Fighter& hero = Hero(change.place);
  hero.buffs.push_back({change.buffId, change.stackCount});
  if (row->type == kInvincibleBuff) hero.isInvincible = true;
  // A new shield replaces the old one: 300 left and a value of 500 give 500, not 800.
  if (row->type == kShieldBuff) hero.shield = hero.maxShield = std::max<int64_t>(change.value, 0);
  Emit({EventKind::BuffAdded, change.place, {}, change.buffId, change.stackCount});
}

// One of several equal buffs.
void Replay::RemoveBuff(const BuffChange& change) {
  Fighter& hero = Hero(change.place);
  const auto buff = hero.FindBuff(change.buffId);
  if (!buff) return;
  // Copied first, because erase moves the later buffs over the place that the pointer names.
  const int32_t id = buff->id;
  hero.buffs.erase(hero.buffs.begin() + (buff.Get() - hero.buffs.data()));
  if (IsBuffType(id, kInvincibleBuff) || IsBuffType(id, kInvincibleOnTriggerBuff)) hero.isInvincible = false;
  const auto shields = [](const Buff& other) { return IsBuffType(other.id, kShieldBuff); };
  // Asked after the erase, so that just the remaining buffs can keep the shield up.
  if (IsBuffType(id, kShieldBuff) && std::ranges::none_of(hero.buffs, shields)) hero.shield = 0;
  Emit({EventKind::BuffRemoved, change.place, {}, id});
  if (change.kind == BuffChange::Dispel && hero.IsShown()) {
    Emit(EffectOn(change.place, record_.isAirfight ? kAirfightDispelEffect : kDispelEffect));
  }
}

}  // namespace game::replay
