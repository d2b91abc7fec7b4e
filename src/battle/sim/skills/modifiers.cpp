/*
 * Collects the table rows of a battle's boxes and applies them to the world and its actors. The
 * constructor gathers the rows, debuffs first, and the two processing methods send each row
 * through a table that maps its type to a function. Rows of one type stack in list order there, so
 * a later share is taken of a value that earlier rows have already changed. Changed attributes are
 * also copied to the actor's backup. The getters serve callers who ask for a value themselves, and
 * they stop at the first row that fits.
 */
#include "battle/sim/skills/modifiers.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "tables/rows/battle.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kHelper = -1;  // in place of a hero's id

// What a row adds: a flat amount or a share of the current value.
struct ModifierAmount {
  // An empty value1 gives 0 instead of reading a first element that isn't there. Any type1 other
  // than 1 makes the value a share.
  explicit ModifierAmount(const BuffTemplateVO& row)
      : value(row.value1.empty() ? 0 : row.value1.front()), is_flat(row.type1 == 1) {}

  float Exact(float current) const {
    return is_flat ? static_cast<float>(value) : StaticDataCenter::GetPercent(value) * current;
  }
  // A flat value doesn't pass through float, which holds whole numbers exactly only up to 2^24.
  int32_t Delta(float current) const { return is_flat ? value : TruncTo<int32_t>(Exact(current)); }
  // The share is taken of the value as it stands now, and CountUp stops the sum at the limits of
  // int32_t.
  void AddTo(int32_t& current) const { CountUp(current, Delta(static_cast<float>(current))); }

  int32_t value;
  bool is_flat;
};

template <class Subject>
struct ModifierRule {
  PVEEffectType type;
  // A plain function pointer, so a lambda in the tables can't capture anything.
  void (*apply)(Subject&, ModifierAmount);
};

template <int32_t BattleValues::*field>
void RaiseValue(BattleWorld& world, ModifierAmount amount) {
  amount.AddTo(world.values.*field);
}

template <auto field>
void BackUp(ActorAIBase& actor) {
  actor.actorInfoBackUp.*field = actor.actorInfo.*field;
}

// Each field gets its own share: for range and warning a percentage is worked out twice, once from
// each value, while a flat amount adds the same to both.
template <int32_t ActorInfo::*... fields>
void RaiseAttributes(ActorAIBase& actor, ModifierAmount amount) {
  (amount.AddTo(actor.actorInfo.*fields), ...);
  (BackUp<fields>(actor), ...);
}

template <int32_t MonsterAI::*reward>
void RaiseReward(ActorAIBase& actor, ModifierAmount amount) {
  // A row's target may let in actors who aren't monsters; they stay as they are. The rewards
  // belong to MonsterAI and not to ActorInfo, so there is no backup to update.
  if (MonsterAI* monster = actor.As<MonsterAI>()) amount.AddTo(monster->*reward);
}

void RaiseAttackInterval(ActorAIBase& actor, ModifierAmount amount) {
  float& interval = actor.actorInfo.attackCd;
  // A negative amount shortens the interval. The lower bound is the constant itself, unlike in
  // RaiseMoveSpeed, and keeps the interval from reaching zero or less.
  interval = std::max(interval + amount.Exact(interval), kSmallestFactor);
  BackUp<&ActorInfo::attackCd>(actor);
}

void RaiseMoveSpeed(ActorAIBase& actor, ModifierAmount amount) {
  float& speed = actor.actorInfo.moveSpeed;
  // The change is cut to a whole number first, so a share of 0.5 adds nothing. The lower bound is
  // a fraction of the speed before this row, which slows an actor but never turns him round.
  speed = std::max(speed + static_cast<float>(amount.Delta(speed)), speed * kSmallestFactor);
  BackUp<&ActorInfo::moveSpeed>(actor);
}

// A monster without hit points could never die.
void RaiseMaxHp(ActorAIBase& actor, ModifierAmount amount) {
  ActorInfo& info = actor.actorInfo;
  // Current hit points are set to the new maximum, so a wounded actor would be healed by this.
  // With a maximum of 100, a flat -150 ends at 1.
  info.curHp = info.maxHp = std::max<int64_t>(info.maxHp + amount.Delta(static_cast<float>(info.maxHp)), 1);
  actor.actorInfoBackUp.curHp = actor.actorInfoBackUp.maxHp = info.maxHp;
}

void RaiseCoinIncome(BattleWorld& world, ModifierAmount amount) {
  int32_t& income = world.values.recoverResPerSecond;
  // Rounds to the nearest whole number where RaiseValue would cut: a share of 0.6 adds 1 to the
  // income here and 0 there.
  CountUp(income, TruncTo<int32_t>(std::nearbyint(amount.Exact(static_cast<float>(income)))));
}

// Overwrites instead of adding, so the last row of each kind counts. The flat amount and the rate
// have separate fields because SkillManager::consumeMana adds both to a skill's own cost.
void SetSkillCost(BattleWorld& world, ModifierAmount amount) {
  (amount.is_flat ? world.values.activeSkillCost : world.values.activeSkillCostRate) = amount.value;
}

// The types in neither table are asked for through GetModifyValue and GetModifyValueByActor.
constexpr ModifierRule<BattleWorld> kBattleModifiers[] = {
    {PVEEffectType::PVEET_PassiveSkillCastRate,
     [](BattleWorld& w, ModifierAmount a) { w.values.passiveSkillRate = a.value; }},
    {PVEEffectType::PVEET_ActiveSkillCostEnergy, SetSkillCost},
    {PVEEffectType::PVEET_OriginCoin, RaiseValue<&BattleValues::heroRes>},
    {PVEEffectType::PVEET_RecoverCoin, RaiseCoinIncome},
    {PVEEffectType::PVEET_CoinMax, RaiseValue<&BattleValues::heroResMax>},
    {PVEEffectType::PVEET_OriginEnergy, RaiseValue<&BattleValues::curMana>},
    {PVEEffectType::PVEET_RecoverEnergy, RaiseValue<&BattleValues::recoverManaPersecond>},
    {PVEEffectType::PVEET_EnergyMax, RaiseValue<&BattleValues::maxMana>},
    {PVEEffectType::PVEET_DeployMax, RaiseValue<&BattleValues::deployHeroMax>},
    {PVEEffectType::PVEET_TowerReduce,
     [](BattleWorld& w, ModifierAmount a) { w.ReduceRandomTower(a.value); }},
    {PVEEffectType::PVEET_LevelUpInvalid, [](BattleWorld& w, ModifierAmount) { w.values.banLevelUp = true; }},
};

// PVEET_Heart changes a value of the world and not of the actor, so such a row adds once for each
// actor who passes FilterTarget.
constexpr ModifierRule<ActorAIBase> kActorModifiers[] = {
    {PVEEffectType::PVEET_Attack, RaiseAttributes<&ActorInfo::attack>},
    {PVEEffectType::PVEET_AttackSpeed, RaiseAttackInterval},
    {PVEEffectType::PVEET_AttackRange, RaiseAttributes<&ActorInfo::range, &ActorInfo::warning>},
    {PVEEffectType::PVEET_CriticalRate, RaiseAttributes<&ActorInfo::crit>},
    {PVEEffectType::PVEET_CriticalDamage, RaiseAttributes<&ActorInfo::critDamage>},
    {PVEEffectType::PVEET_HitRate, RaiseAttributes<&ActorInfo::hit>},
    {PVEEffectType::PVEET_HpMax, RaiseMaxHp},
    {PVEEffectType::PVEET_Dodge, RaiseAttributes<&ActorInfo::dodge>},
    {PVEEffectType::PVEET_MoveSpeed, RaiseMoveSpeed},
    {PVEEffectType::PVEET_KillCoin, RaiseReward<&MonsterAI::killRes>},
    {PVEEffectType::PVEET_KillEnergy, RaiseReward<&MonsterAI::killMana>},
    {PVEEffectType::PVEET_Heart,
     [](ActorAIBase& actor, ModifierAmount a) { a.AddTo(actor.world.values.heart); }},
};

bool HasType(const BuffTemplateVO& row, PVEEffectType type) { return PVEEffectType{row.effectType1} == type; }

// Who fights for the player by the fight's script, or his own hero of that line, who has taken the place.
bool IsHelper(const HeroAI& hero) {
  return std::ranges::any_of(hero.world.setup.heroes, [&](const HeroEntry& entry) {
    const auto row =
        entry.scripted ? HeroTemplateVODataCenter::GetTemplateVO(entry.heroBean->heroId, true) : nullptr;
    // Compared by baseheroID and not by the hero's own id, so another hero with the same
    // baseheroID matches too.
    return row && row->baseheroID == hero.heroTemp->baseheroID;
  });
}

// A type stands at most once in each table, and a row whose type isn't in the given table does
// nothing. That lets both processing methods walk the same list.
template <class Subject, size_t count>
void ApplyModifier(const ModifierRule<Subject> (&rules)[count], Subject& subject, const BuffTemplateVO& row) {
  for (const ModifierRule<Subject>& rule : rules) {
    if (HasType(row, rule.type)) rule.apply(subject, ModifierAmount(row));
  }
}

template <class Box>
void CollectModifiers(std::span<const int32_t> boxes, std::vector<const BuffTemplateVO*>& rows) {
  for (const int32_t box_id : boxes) {
    const auto box = DataCenter<Box>::GetTemplateVO(box_id, true);
    // A box without a row counts as an empty group, and buff ids without a row are skipped.
    for (const int32_t id : box ? box->BuffGroup : std::span<const int32_t>()) {
      // Only a plain pointer is kept, so the table rows must stay in place as long as the manager
      // is in use.
      if (const auto row = BuffTemplateVODataCenter::GetTemplateVO(id, true)) rows.push_back(row.Get());
    }
  }
}

}  // namespace

PVEEffectManager::PVEEffectManager(BattleType type, std::span<const int32_t> debuffBoxes,
                                   std::span<const int32_t> buffBoxes) {
  const bool is_elite = type == BattleType::ELITE_BATTLE;
  if (is_elite || type == BattleType::NEWNIGHTMARE_BATTLE)
    CollectModifiers<DebuffBoxTemplateVO>(debuffBoxes, rows_);
  if (is_elite) CollectModifiers<BuffBoxTemplateVO>(buffBoxes, rows_);
}

// The row's target isn't looked at here, since these types change the battle as a whole.
void PVEEffectManager::ProcessPveBattleEffect(BattleWorld& world) const {
  for (const BuffTemplateVO* row : rows_) ApplyModifier(kBattleModifiers, world, *row);
}

// Adds to what the actor has now, so a second call on the same actor would apply every fitting row
// again.
void PVEEffectManager::ProcessPveEffect(ActorAIBase& actor) const {
  for (const BuffTemplateVO* row : rows_) {
    if (FilterTarget(actor, *row)) ApplyModifier(kActorModifiers, actor, *row);
  }
}

// The hero cases test the cast's result before they read heroTemp, so other actors simply don't
// match. A targetValue of kHelper (-1) asks IsHelper instead of comparing ids, and an unknown
// target code matches nobody.
bool PVEEffectManager::FilterTarget(const ActorAIBase& actor, const BuffTemplateVO& buffData) {
  using enum PVEEffectTargetType;
  const bool is_monster = actor.kind == ActorKind::Monster;
  const HeroAI* hero = actor.As<HeroAI>();
  switch (PVEEffectTargetType{buffData.target}) {
    case PVEETT_AllMonster: return is_monster;
    case PVEETT_AllHero: return hero != nullptr;
    case PVEETT_Monster: return is_monster && actor.actorInfo.myId == buffData.targetValue;
    case PVEETT_HeroCamp: return hero && hero->heroTemp->campType == buffData.targetValue;
    case PVEETT_HeroType: return hero && hero->heroTemp->heroType == buffData.targetValue;
    case PVEETT_Boss: return is_monster && actor.isBoss;
    case PVEETT_EndPoint: return actor.kind == ActorKind::EndPoint;
    case PVEETT_Hero:
      return hero && (buffData.targetValue == kHelper ? IsHelper(*hero)
                                                      : hero->heroTemp->baseheroID == buffData.targetValue);
  }
  return false;
}

// Ignores the row's target. A value of 100 with a flat 20 gives 120; without a row of the type it
// comes back unchanged.
int32_t PVEEffectManager::GetModifyValue(int32_t handleValue, PVEEffectType handleType) const {
  for (const BuffTemplateVO* row : rows_) {
    if (!HasType(*row, handleType)) continue;
    ModifierAmount(*row).AddTo(handleValue);
    break;
  }
  return handleValue;
}

// The amount is the raw number from the row and doesn't tell whether it is flat or a share.
std::optional<PVEEffectManager::Condition> PVEEffectManager::GetModifyValue(PVEEffectType handleType) const {
  for (const BuffTemplateVO* row : rows_) {
    if (HasType(*row, handleType))
      return Condition{row->target, row->targetValue, ModifierAmount(*row).value};
  }
  return std::nullopt;
}

// Rows of the type that aim at other actors are passed over, so the first one that fits this actor
// counts. The span points into the table row. An empty one means either that no row fits or that
// the row has no values.
std::span<const int32_t> PVEEffectManager::GetModifyValueByActor(const ActorAIBase& actor,
                                                                 PVEEffectType pveType) const {
  for (const BuffTemplateVO* row : rows_) {
    if (HasType(*row, pveType) && FilterTarget(actor, *row)) return row->value1;
  }
  return {};
}

}  // namespace game::battle
