#include "battle/sim/skills/modifiers.h"

#include <deque>

#include "battle/sim/mechanics/fixture.h"
#include "tables/rows/modifiers.h"

namespace game::battle {
namespace {

class ModifiersTest : public MechanicsTest {
 protected:
  static constexpr int32_t kFlat = 1, kShare = 2;

  ModifiersTest() { setup.battleType = BattleType::NEWNIGHTMARE_BATTLE; }
  int32_t Box(int32_t type, int32_t how, std::vector<int32_t> values, int32_t target = 0,
              int32_t targetValue = 0) {
    const int32_t id = ++last_id;
    BuffTemplateVODataCenter::AddTemplateVO(id, {.effectType1 = type,
                                                 .type1 = how,
                                                 .value1 = lists_.emplace_back(values),
                                                 .target = target,
                                                 .targetValue = targetValue});
    const std::vector<int32_t>& group = lists_.emplace_back(1, id);
    DebuffBoxTemplateVODataCenter::AddTemplateVO(id, {.BuffGroup = group});
    BuffBoxTemplateVODataCenter::AddTemplateVO(id, {.BuffGroup = group});
    return id;
  }

 private:
  std::deque<std::vector<int32_t>> lists_;
};

TEST_F(ModifiersTest, BattleValuesChangeOnceAlsoAfterARestart) {
  const struct {
    int32_t type, how, amount;
    int32_t BattleValues::*value;
    int32_t gain;
  } cases[] = {
      {107, kFlat, 7, &BattleValues::passiveSkillRate, 7},
      {110, kFlat, 7, &BattleValues::activeSkillCost, 7},
      {110, kShare, 7, &BattleValues::activeSkillCostRate, 7},
      {118, kShare, 1000, &BattleValues::heroRes, 19},
      {119, kFlat, 7, &BattleValues::recoverResPerSecond, 7},
      {121, kFlat, 700, &BattleValues::heroResMax, 700},
      {123, kFlat, 7, &BattleValues::curMana, 7},
      {124, kFlat, 7, &BattleValues::recoverManaPersecond, 7},
      {126, kShare, 5000, &BattleValues::maxMana, 50000},
      {128, kFlat, -1, &BattleValues::deployHeroMax, -1},
      {130, kFlat, -3, &BattleValues::heart, -3},
  };
  wave.startRes = 200;
  const BattleValues base = Open().values;
  for (const auto& c : cases) {
    setup.debuffBoxes = {Box(c.type, c.how, {c.amount}, 7)};
    EXPECT_EQ(Open().values.*c.value - base.*c.value, c.gain) << c.type;
    ASSERT_EQ(Do({.kind = CommandKind::Restart}), Refusal::None);
    EXPECT_EQ(World().values.*c.value - base.*c.value, c.gain) << c.type;
  }
}

TEST_F(ModifiersTest, PostsAndLevelUpsCanBeTakenAway) {
  setup.debuffBoxes = {Box(129, kFlat, {2}), Box(131, kFlat, {})};
  EXPECT_TRUE(Open().values.banLevelUp);
  int32_t usable = 0;
  for (const TowerCtrl& post : World().posts->Towers()) usable += !post.isLockOrHide();
  EXPECT_EQ(usable, 1);
}

TEST_F(ModifiersTest, AttributesChangeInBothRecords) {
  const struct {
    int32_t type, how, amount;
    double (*read)(const ActorInfo&);
    double expected;
  } cases[] = {
      {101, kFlat, 7, [](const ActorInfo& a) -> double { return a.attack; }, 7},
      {102, kShare, 5000, [](const ActorInfo& a) -> double { return a.attackCd; }, 1.5},
      {102, kShare, -20000, [](const ActorInfo& a) -> double { return a.attackCd; }, 0.01},
      {103, kFlat, 7, [](const ActorInfo& a) -> double { return a.range + a.warning; }, 134},
      {104, kFlat, 7, [](const ActorInfo& a) -> double { return a.crit; }, 7},
      {105, kFlat, 7, [](const ActorInfo& a) -> double { return a.critDamage; }, 7},
      {106, kFlat, 7, [](const ActorInfo& a) -> double { return a.hit; }, 7},
      {111, kShare, 1000, [](const ActorInfo& a) -> double { return a.curHp + a.maxHp; }, 2 * 10999},
      {111, kFlat, -20000, [](const ActorInfo& a) -> double { return a.curHp; }, 1},
      {112, kFlat, 7, [](const ActorInfo& a) -> double { return a.dodge; }, 7},
      {113, kFlat, 7, [](const ActorInfo& a) -> double { return a.moveSpeed; }, 7},
  };
  for (const auto& c : cases) {
    setup.debuffBoxes = {Box(c.type, c.how, {c.amount}, 1)};
    Begin();
    const MonsterAI& monster = Dummy(600);
    EXPECT_NEAR(c.read(monster.actorInfo), c.expected, 0.001) << c.type;
    EXPECT_NEAR(c.read(monster.actorInfoBackUp), c.expected, 0.001) << c.type;
  }
  setup.debuffBoxes = {Box(120, kFlat, {7}, 1), Box(125, kFlat, {8}, 1), Box(125, kFlat, {1}, 1)};
  Begin();
  EXPECT_EQ(Dummy(600).killRes, 7);
  EXPECT_EQ(Dummy(600).killMana, 9);
}

TEST_F(ModifiersTest, TargetsPickTheirActors) {
  Begin();
  const MonsterAI& monster = Dummy(600);
  const struct {
    int32_t target, value;
    bool hero, monster;
  } cases[] = {{1, 0, false, true},  {2, 0, true, false},  {3, kWalker, false, true}, {3, 1, false, false},
               {4, 0, true, false},  {4, 1, false, false}, {5, 33, true, false},      {5, 3, false, false},
               {6, 0, false, false}, {7, 0, false, false}, {8, 0, true, false},       {9, 0, false, false}};
  for (const auto& c : cases) {
    const BuffTemplateVO row{.target = c.target, .targetValue = c.value};
    EXPECT_EQ(PVEEffectManager::FilterTarget(*hero, row), c.hero) << c.target;
    EXPECT_EQ(PVEEffectManager::FilterTarget(monster, row), c.monster) << c.target;
  }
}

TEST_F(ModifiersTest, SkillsAreReplacedAndAppendedOnce) {
  const SkillRows passive{.trigger = {.condition = +When::NonOfUse}};
  const int32_t active = AddSkill({}), second = AddSkill(passive), listed = AddSkill(passive);
  for (const int32_t side : {1, 2}) {
    for (const int32_t box : {Box(116, kFlat, {active}, side), Box(117, kFlat, {0, 0, second}, side),
                              Box(115, kFlat, {listed}, side)})
      setup.debuffBoxes.push_back(box);
  }
  Begin();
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
  for (const int32_t code : {108, 109, 122, 127, 132, 133}) {
    const PVEEffectType type{code};
    const std::array debuffs = {Box(code, kShare, {-1500}, 4, 2)}, buffs = {Box(code, kFlat, {-20})};
    EXPECT_EQ(PVEEffectManager(ELITE_BATTLE, debuffs, buffs).GetModifyValue(100, type), 86);
    EXPECT_EQ(PVEEffectManager(ELITE_BATTLE, {}, buffs).GetModifyValue(100, type), 80);
    EXPECT_EQ(PVEEffectManager(NEWNIGHTMARE_BATTLE, {}, buffs).GetModifyValue(100, type), 100);
    EXPECT_FALSE(PVEEffectManager(NORMAL_BATTLE, debuffs, {}).GetModifyValue(type));
    EXPECT_EQ(PVEEffectManager(NEWNIGHTMARE_BATTLE, debuffs, {}).GetModifyValue(type).value().targetValue, 2);
  }
}

}  // namespace
}  // namespace game::battle
