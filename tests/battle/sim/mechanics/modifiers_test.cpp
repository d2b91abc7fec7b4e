/*
 * Checks how the boxes set for a battle change its values, its actors and their skills. `Box`
 * writes a modifier row and wraps it in a box, the tests put the ids into `setup.debuffBoxes`, and
 * the battle applies them when it opens, so a box has to be set before `Open` or `Begin`. Two
 * tests do without this and ask `PVEEffectManager` directly, one for the choice of targets and one
 * for single values.
 */
#include "battle/sim/skills/modifiers.h"

#include <deque>

#include "battle/sim/mechanics/fixture.h"
#include "enums/battle.h"
#include "tables/rows/battle.h"

namespace game::battle {
namespace {

using enum PVEEffectType;
using enum PVEEffectTargetType;

class ModifiersTest : public MechanicsTest {
 protected:
  // How an amount counts: as a plain number, or as ten-thousandths of the value it changes.
  static constexpr int32_t kFlat = 1, kShare = 2;

  ModifiersTest() { setup.battleType = BattleType::NEWNIGHTMARE_BATTLE; }
  // The same id names the modifier row and a box in both tables, so the result can be used as a
  // debuff box or a buff box.
  int32_t Box(PVEEffectType type, int32_t how, std::vector<int32_t> values, PVEEffectTargetType target = {},
              int32_t targetValue = 0) {
    const int32_t id = ++last_id;
    BuffTemplateVODataCenter::AddTemplateVO(id, {.effectType1 = +type,
                                                 .type1 = how,
                                                 .value1 = lists_.emplace_back(values),
                                                 .target = +target,
                                                 .targetValue = targetValue});
    // Makes a list of one element, the id; the 1 is the length.
    const std::vector<int32_t>& group = lists_.emplace_back(1, id);
    DebuffBoxTemplateVODataCenter::AddTemplateVO(id, {.BuffGroup = group});
    BuffBoxTemplateVODataCenter::AddTemplateVO(id, {.BuffGroup = group});
    return id;
  }

 private:
  // A deque leaves its elements in place when it grows at the end, so a reference to an earlier
  // list stays valid while more boxes are added.
  std::deque<std::vector<int32_t>> lists_;
};

// Shares are rounded down from a float: a tenth of 200 is 19.99… and makes 19.
TEST_F(ModifiersTest, BattleValuesChangeOnceAlsoAfterARestart) {
  const struct {
    PVEEffectType type;
    int32_t how, amount;
    int32_t BattleValues::*value;
    int32_t gain;
  } cases[] = {
      {PVEET_PassiveSkillCastRate, kFlat, 7, &BattleValues::passiveSkillRate, 7},
      {PVEET_ActiveSkillCostEnergy, kFlat, 7, &BattleValues::activeSkillCost, 7},
      {PVEET_ActiveSkillCostEnergy, kShare, 7, &BattleValues::activeSkillCostRate, 7},
      {PVEET_OriginCoin, kShare, 1000, &BattleValues::heroRes, 19},
      {PVEET_RecoverCoin, kFlat, 7, &BattleValues::recoverResPerSecond, 7},
      {PVEET_CoinMax, kFlat, 700, &BattleValues::heroResMax, 700},
      {PVEET_OriginEnergy, kFlat, 7, &BattleValues::curMana, 7},
      {PVEET_RecoverEnergy, kFlat, 7, &BattleValues::recoverManaPersecond, 7},
      {PVEET_EnergyMax, kShare, 5000, &BattleValues::maxMana, 50000},
      {PVEET_DeployMax, kFlat, -1, &BattleValues::deployHeroMax, -1},
      {PVEET_Heart, kFlat, -3, &BattleValues::heart, -3},
  };
  wave.startRes = 200;
  // Measured before any box is set, so that the gains below are pure differences.
  const BattleValues base = Open().values;
  for (const auto& c : cases) {
    setup.debuffBoxes = {Box(c.type, c.how, {c.amount}, PVEETT_EndPoint)};
    EXPECT_EQ(Open().values.*c.value - base.*c.value, c.gain) << +c.type;
    // A restart must begin from the plain values again. Applied on top of the changed ones, a gain
    // of 7 would become 14.
    ASSERT_EQ(Do({.kind = CommandKind::Restart}), Refusal::None);
    EXPECT_EQ(World().values.*c.value - base.*c.value, c.gain) << +c.type;
  }
}

TEST_F(ModifiersTest, PostsAndLevelUpsCanBeTakenAway) {
  // The second box has no values at all; its presence alone bans levelling up.
  setup.debuffBoxes = {Box(PVEET_TowerReduce, kFlat, {2}), Box(PVEET_LevelUpInvalid, kFlat, {})};
  EXPECT_TRUE(Open().values.banLevelUp);
  int32_t usable = 0;
  for (const TowerCtrl& post : World().posts->Towers()) usable += !post.isLockOrHide();
  EXPECT_EQ(usable, 1);
}

TEST_F(ModifiersTest, AttributesChangeInBothRecords) {
  // AttackRange adds its 7 to both the range of 30 and the warning of 90. A tenth more hit points
  // makes 10999 after rounding down, counted twice as `curHp` and `maxHp` are summed. Here
  // AttackSpeed scales the cooldown itself, so 5000 lengthens it to 1.5. Losses beyond the whole
  // stop at 0.01 for the cooldown and at 1 hit point.
  const struct {
    PVEEffectType type;
    int32_t how, amount;
    double (*read)(const ActorInfo&);
    double expected;
  } cases[] = {
      {PVEET_Attack, kFlat, 7, [](const ActorInfo& a) -> double { return a.attack; }, 7},
      {PVEET_AttackSpeed, kShare, 5000, [](const ActorInfo& a) -> double { return a.attackCd; }, 1.5},
      {PVEET_AttackSpeed, kShare, -20000, [](const ActorInfo& a) -> double { return a.attackCd; }, 0.01},
      {PVEET_AttackRange, kFlat, 7, [](const ActorInfo& a) -> double { return a.range + a.warning; },
       30 + 7 + 90 + 7},
      {PVEET_CriticalRate, kFlat, 7, [](const ActorInfo& a) -> double { return a.crit; }, 7},
      {PVEET_CriticalDamage, kFlat, 7, [](const ActorInfo& a) -> double { return a.critDamage; }, 7},
      {PVEET_HitRate, kFlat, 7, [](const ActorInfo& a) -> double { return a.hit; }, 7},
      {PVEET_HpMax, kShare, 1000, [](const ActorInfo& a) -> double { return a.curHp + a.maxHp; }, 2 * 10999},
      {PVEET_HpMax, kFlat, -20000, [](const ActorInfo& a) -> double { return a.curHp; }, 1},
      {PVEET_Dodge, kFlat, 7, [](const ActorInfo& a) -> double { return a.dodge; }, 7},
      {PVEET_MoveSpeed, kFlat, 7, [](const ActorInfo& a) -> double { return a.moveSpeed; }, 7},
  };
  for (const auto& c : cases) {
    setup.debuffBoxes = {Box(c.type, c.how, {c.amount}, PVEETT_AllMonster)};
    Begin();
    // A monster is used because `Begin` copies the hero's record over his backup, which would hide
    // a backup that was never changed.
    const MonsterAI& monster = Dummy(600);
    EXPECT_NEAR(c.read(monster.actorInfo), c.expected, 0.001) << +c.type;
    EXPECT_NEAR(c.read(monster.actorInfoBackUp), c.expected, 0.001) << +c.type;
  }
  // Modifiers of one type add up: the two energy boxes give 8 + 1 = 9.
  setup.debuffBoxes = {Box(PVEET_KillCoin, kFlat, {7}, PVEETT_AllMonster),
                       Box(PVEET_KillEnergy, kFlat, {8}, PVEETT_AllMonster),
                       Box(PVEET_KillEnergy, kFlat, {1}, PVEETT_AllMonster)};
  Begin();
  EXPECT_EQ(Dummy(600).killRes, 7);
  EXPECT_EQ(Dummy(600).killMana, 9);
}

TEST_F(ModifiersTest, TargetsPickTheirActors) {
  Begin();
  const MonsterAI& monster = Dummy(600);
  // A target that names a camp, type or monster also compares `value`, so each of these has a row
  // that fits and one that does not. An unknown target such as 9 picks nobody.
  const struct {
    PVEEffectTargetType target;
    int32_t value;
    bool hero, monster;
  } cases[] = {{PVEETT_AllMonster, 0, false, true},    {PVEETT_AllHero, 0, true, false},
               {PVEETT_Monster, kWalker, false, true}, {PVEETT_Monster, 1, false, false},
               {PVEETT_HeroCamp, 0, true, false},      {PVEETT_HeroCamp, 1, false, false},
               {PVEETT_HeroType, 33, true, false},     {PVEETT_HeroType, 3, false, false},
               {PVEETT_Boss, 0, false, false},         {PVEETT_EndPoint, 0, false, false},
               {PVEETT_Hero, 0, true, false},          {PVEEffectTargetType{9}, 0, false, false}};
  for (const auto& c : cases) {
    const BuffTemplateVO row{.target = +c.target, .targetValue = c.value};
    EXPECT_EQ(PVEEffectManager::FilterTarget(*hero, row), c.hero) << +c.target;
    EXPECT_EQ(PVEEffectManager::FilterTarget(monster, row), c.monster) << +c.target;
  }
}

TEST_F(ModifiersTest, SkillsAreReplacedAndAppendedOnce) {
  const SkillRows passive{.trigger = {.condition = +When::NonOfUse}};
  const int32_t active = AddSkill({}), second = AddSkill(passive), listed = AddSkill(passive);
  // The position in the list chooses the slot: `second` stands third and must land in
  // `passiveSkill3`.
  for (const auto side : {PVEETT_AllMonster, PVEETT_AllHero}) {
    for (const int32_t box : {Box(PVEET_ReplaceActiveSkill, kFlat, {active}, side),
                              Box(PVEET_ReplacePassiveSkill, kFlat, {0, 0, second}, side),
                              Box(PVEET_AppendPassiveSkill, kFlat, {listed}, side)})
      setup.debuffBoxes.push_back(box);
  }
  Begin();
  // Levelling up must not append the listed skill again, so the list still has to hold one.
  hero->LevelUp();
  for (const SkillAIBase* skills : {hero->skillAI.get(), Dummy(600).skillAI.get()}) {
    EXPECT_EQ(skills->skill1->SkillId(), active);
    EXPECT_EQ(skills->passiveSkill3->SkillId(), second);
    ASSERT_EQ(skills->passiveSkills.size(), 1u);
    EXPECT_EQ(skills->passiveSkills[0]->SkillId(), listed);
  }
}

TEST_F(ModifiersTest, AskedValuesComeFromTheFirstRowOfTheModesBoxes) {
  using enum BattleType;
  for (const PVEEffectType type :
       {PVEET_PassiveSkillDamage, PVEET_ActiveSkillDamage, PVEET_DeployCostCoin, PVEET_DeployBeforeBattle,
        PVEET_LevelUpCost, PVEET_DeployBeforeBattleCondition}) {
    // The share of 15 is cut to 14 by the rounding, so 100 becomes 86; the flat row makes 80. With
    // both present only the debuff row counts, as adding the two would give 66.
    const std::array debuffs = {Box(type, kShare, {-1500}, PVEETT_HeroCamp, 2)},
                     buffs = {Box(type, kFlat, {-20})};
    EXPECT_EQ(PVEEffectManager(ELITE_BATTLE, debuffs, buffs).GetModifyValue(100, type), 86);
    EXPECT_EQ(PVEEffectManager(ELITE_BATTLE, {}, buffs).GetModifyValue(100, type), 80);
    // This mode ignores buff boxes and leaves the 100 as it is, while the normal mode below finds
    // no row even among debuff boxes.
    EXPECT_EQ(PVEEffectManager(NEWNIGHTMARE_BATTLE, {}, buffs).GetModifyValue(100, type), 100);
    EXPECT_FALSE(PVEEffectManager(NORMAL_BATTLE, debuffs, {}).GetModifyValue(type));
    EXPECT_EQ(PVEEffectManager(NEWNIGHTMARE_BATTLE, debuffs, {}).GetModifyValue(type).value().targetValue, 2);
  }
}

}  // namespace
}  // namespace game::battle
