/*
 * Stages a small fight for each test and checks what a buff does to its carrier, to a blow, to
 * other buffs and to actors nearby. A test opens the fight with `Begin`, adds monsters with
 * `Dummy` and puts on buffs with `Afflict`, which also runs the first tick, or with `Give`, which
 * leaves the ticks to the test. `Run` moves time on, and the outcome is read from the actor's
 * current record, from `Lost` or from the buff manager's list. Table tests call `Begin` again for
 * each row, so buffs and lost hit points of one row do not reach the next.
 */
#include "battle/sim/mechanics/fixture.h"

namespace game::battle {
namespace {

using BuffsTest = MechanicsTest;

// The buff adds 50% and 7 to the 100 that each attribute has. Where it is a rate, 50% are 5000
// ten-thousandths.
TEST_F(BuffsTest, AttributeKindsActOnTheBackupAndEndWithTheBuff) {
  using enum BuffType;
  // Crit takes only the flat 7 and ends at 107, unlike the other rates, which reach 100 + 5000 +
  // 7. The last row ends at 57, which is 50 + 7, and is the one kind in this table that keeps its
  // value once the buff is gone; hence its own `after`.
  const struct {
    BuffType type;
    int32_t ActorInfo::*field;
    int32_t during, after = 100;
  } cases[] = {
      {Attack, &ActorInfo::attack, 157},
      {AttackRange, &ActorInfo::range, 157},
      {AttackRange, &ActorInfo::warning, 157},
      {Armor, &ActorInfo::armor, 157},
      {MagicDef, &ActorInfo::magicResistance, 157},
      {Hit, &ActorInfo::hit, 5107},
      {Dodge, &ActorInfo::dodge, 5107},
      {Crit, &ActorInfo::crit, 107},
      {CritDamage, &ActorInfo::critDamage, 5107},
      {Toughness, &ActorInfo::tenacity, 5107},
      {Parry, &ActorInfo::block, 5107},
      {Rudov, &ActorInfo::rudov, 5107},
      {Attack_WarningRage, &ActorInfo::range, 57, 57},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.type));
    Begin();
    // Both records start from the same 100. The buffed value is worked out from the backup, 100 *
    // 1.5 + 7 = 157, and the return to 100 needs that backup untouched.
    hero->actorInfo.*c.field = hero->actorInfoBackUp.*c.field = 100;
    Afflict(*hero, c.type, {.percentValue = 5000, .numberValue = 7, .interval = 100, .amount = 3});
    // `Afflict` has already run one tick, so this reads the value after the eighth tick, while the
    // buff must still act. After the ninth its three counts of 100 are used up and it must have
    // left the list.
    Run(7);
    EXPECT_EQ(hero->actorInfo.*c.field, c.during);
    Run(1);
    EXPECT_EQ(hero->actorInfo.*c.field, c.after);
    EXPECT_TRUE(hero->buffManager.Buffs().empty());
  }
}

TEST_F(BuffsTest, OtherKindsShowOnTheCarrierWhileTheyLast) {
  using enum BuffType;
  // `shows` is asked once while the buff acts and once after it has ended; `stays` marks kinds
  // whose change to the hit points is not undone. CurHP takes its share from the caster's attack,
  // 50% of 100 = 50, but CurHPPrecent from the hit points, 50% of 10000 = 5000. The rows with
  // -10000 and -20000 check that a speed or cooldown brought to zero or below still gives a large
  // finite number.
  const struct {
    BuffType type;
    int32_t percent;
    bool (*shows)(ActorAIBase&);
    bool stays = false;
  } cases[] = {
      {MaxHP, 5000, [](ActorAIBase& a) { return a.actorInfo.maxHp == 15000 && a.actorInfo.curHp == kHp; }},
      {MoveSpeed, -5000, [](ActorAIBase& a) { return a.actorInfo.moveSpeed == 5; }},
      {AttackSpeed, 10000, [](ActorAIBase& a) { return std::abs(a.actorInfo.attackCd - 0.5f) < 0.001f; }},
      {AttackSpeed, -10000,
       [](ActorAIBase& a) { return a.actorInfo.attackCd > 50 && a.actorInfo.attackCd < 200; }},
      {ChangeSkillCd, -5000, [](ActorAIBase& a) { return a.skillAI->skillCDSpeed == 2; }},
      {ChangeSkillCd, -20000, [](ActorAIBase& a) { return a.skillAI->skillCDSpeed > 50; }},
      {Dizziness, 0, [](ActorAIBase& a) { return a.curState == ActorStatus::Dizziness; }},
      {Silence, 0, [](ActorAIBase& a) { return a.CannotCastSkill(); }},
      {Confusion, 0, [](ActorAIBase& a) { return a.curState == ActorStatus::Confusion; }},
      {Temptation, 0, [](ActorAIBase& a) { return a.isCampHero; }},
      {Banish, 0, [](ActorAIBase& a) { return !a.IsAvailable() && a.isHidden; }},
      {ChangeSkill2Rate, 77, [](ActorAIBase& a) { return a.skillAI->passiveSkill1->skillCastRate == 77; }},
      {ChangeSkill3Rate, 77, [](ActorAIBase& a) { return a.skillAI->passiveSkill2->skillCastRate == 77; }},
      {BanSkill, 0, [](ActorAIBase& a) { return !a.Offer(SkillTriggerConditions::HasBuff); }},
      {CurHP, -5000, [](ActorAIBase& a) { return Lost(a) == 50; }, true},
      {CurHPPrecent, -5000, [](ActorAIBase& a) { return Lost(a) == 5000; }, true},
      {AddHpAndRecoverMaxHp, 5000, [](ActorAIBase& a) { return a.actorInfo.curHp == 15000; }, true},
  };
  // The fixture gives walkers speed 0, on which a percentage would not show. With 10, the loss of
  // 50% leaves the 5 that the MoveSpeed row expects.
  walker.moveSpeed = 10;
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.type));
    Begin();
    MonsterAI& monster = Dummy(600);
    // The BanSkill row needs a passive that answers HasBuff: once the ban is over, `Offer` must
    // succeed again for `shows` to turn false.
    const SkillRows passive{.effect = {.type = +Effect::Buff},
                            .trigger = {.condition = +When::HasBuff, .parameter = 10000}};
    // `Teach` only lists a passive. The rows on cast rates read it through these two slots, so
    // they are filled by hand.
    monster.skillAI->passiveSkill1 = Teach(monster, passive);
    monster.skillAI->passiveSkill2 = Teach(monster, passive);
    Afflict(monster, c.type, {.percentValue = c.percent, .interval = 500, .amount = 1});
    EXPECT_TRUE(c.shows(monster));
    Run(17);
    EXPECT_EQ(c.shows(monster), c.stays);
  }
}

// The hero's physical blow does 100 damage, of which the monster takes what the buff leaves. The hero has
// lost 100 hit points before it, and loses or regains what the buff sends back. His heroType is 33.
TEST_F(BuffsTest, DamageKindsChangeAHit) {
  using enum BuffType;
  // Additions sit on the one who is hit, so PhyAddition on the monster makes 100 * 1.5 = 150,
  // while MagAddition leaves a physical blow alone. CounterAttack sends half back, and the hero's
  // loss grows from 100 to 150, but only if the attribute fits the blow. The monster stands 100
  // away, which a radius of 100 still covers and 99 does not. The list "3,333" must not match
  // heroType 33, as entries count whole.
  const struct {
    BuffType type;
    SkillBuffTemplateVO row;
    int64_t taken, attacker_lost = 100;
    bool on_attacker = false;
  } cases[] = {
      {PhyAddition, {.percentValue = 5000}, 150},
      {MagAddition, {.percentValue = 5000}, 100},
      {DamAddition, {.percentValue = -5000}, 50},
      {IncreaseDamageTaken, {.percentValue = 5000}, 150},
      {ReduceDamageTaken, {.percentValue = 5000}, 50},
      {ReduceDamageByRange, {.percentValue = 5000}, 50},
      {ReduceDamageByHeroType, {.percentValue = 5000, .extendParam = "11,33"}, 50},
      {ReduceDamageByHeroType, {.percentValue = 5000, .extendParam = "3,333"}, 100},
      {AttackRangeChangeDamage, {.percentValue = 5000}, 150},
      {Invincible, {}, 0},
      {CounterAttack, {.percentValue = 5000}, 100, 150},
      {CounterAttack, {.percentValue = 5000, .attribute = +AttackProperty::Magic}, 100},
      // `auraTarget` says who is healed: 2 the carrier's enemies, 3 the carrier, 4 the attacker.
      {BeDamageTransform, {.percentValue = 5000, .auraTarget = 2, .auraRadius = 100}, 100, 50},
      {BeDamageTransform, {.percentValue = 5000, .auraTarget = 2, .auraRadius = 99}, 100},
      {BeDamageTransform, {.percentValue = -20000, .auraTarget = 3}, 100},
      {DamageTransform, {.percentValue = 5000, .auraTarget = 4}, 100, 50, true},
      {ChangeModel, {.percentValue = 5000}, 100},
      {ChangeMonsterType, {.percentValue = 5000}, 100},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.type));
    Begin();
    MonsterAI& monster = Dummy(600);
    // Leaves the hero something to regain, so that healing shows as well as harm: 50 healed brings
    // his loss to 50, 50 struck back brings it to 150.
    hero->Hurt(nullptr, 100);
    // The cast gives both branches one type; a hero and a monster share only their base.
    Afflict(c.on_attacker ? static_cast<ActorAIBase&>(*hero) : monster, c.type, c.row);
    monster.CalculateAttackDamage(*hero, 0);
    EXPECT_EQ(Lost(monster), c.taken);
    EXPECT_EQ(Lost(*hero), c.attacker_lost);
  }
}

TEST_F(BuffsTest, MagicAdditionMeetsMagicAndNothingMeetsRealDamage) {
  using enum BuffType;
  Begin();
  Afflict(*hero, MagAddition, {.percentValue = 5000});
  Afflict(*hero, DamAddition, {.percentValue = 10000});
  // The two kinds multiply: 100 * 1.5 * 2 = 300, where a sum of the percentages would make 250.
  // Real damage passes both unchanged.
  EXPECT_FLOAT_EQ(hero->buffManager.ModifyHurt(AttackProperty::Magic, 100), 300);
  EXPECT_FLOAT_EQ(hero->buffManager.ModifyHurt(AttackProperty::Real, 100), 100);
}

TEST_F(BuffsTest, TheStrongerOfAKindStays) {
  using enum BuffType;
  // Strength is the distance from zero, so a loss of 3000 replaces one of 2000, but a loss of 1000
  // does not, although -1000 is the larger number.
  const struct {
    int32_t listed, newcomer;
    bool replaces;
  } cases[] = {{2000, 1500, false}, {2000, 2000, true}, {-2000, -3000, true}, {-2000, -1000, false}};
  for (const auto& c : cases) {
    Begin();
    // Each call makes a row with a new id, so these are two different buffs of one type, of which
    // the list may hold one.
    Afflict(*hero, Armor, {.percentValue = c.listed});
    Afflict(*hero, Armor, {.percentValue = c.newcomer});
    ASSERT_EQ(hero->buffManager.Buffs().size(), 1u);
    EXPECT_EQ(hero->buffManager.Find(Armor)->buffTempVO->percentValue, c.replaces ? c.newcomer : c.listed);
  }
  // The hero of the last case becomes a boss. A buff whose row has `bossImmune` set is then
  // refused outright and never listed, so the count is 0 even after a tick.
  hero->isBoss = true;
  Afflict(*hero, Dizziness, {.interval = 500, .bossImmune = 1});
  EXPECT_EQ(hero->buffManager.StackCount(Dizziness), 0);
}

TEST_F(BuffsTest, AGainAndALossOfAKindActSideBySide) {
  using enum BuffType;
  // The two changes multiply for speed, armor and hit points: 100 * 0.5 = 50, then 50 * 1.5 = 75,
  // not back to 100. The attack cooldown is divided instead, 100 / 0.5 = 200 and then 200 / 1.5.
  // Dodge is a rate and adds up: 100 - 5000 = -4900, and + 5000 makes 100 again.
  const struct {
    BuffType type;
    float (*value)(const ActorInfo&);
    float with_loss, with_both;
  } cases[] = {
      {MoveSpeed, [](const ActorInfo& a) { return a.moveSpeed; }, 50, 75},
      {AttackSpeed, [](const ActorInfo& a) { return a.attackCd; }, 200, 200 / 1.5f},
      {Armor, [](const ActorInfo& a) { return static_cast<float>(a.armor); }, 50, 75},
      {Dodge, [](const ActorInfo& a) { return static_cast<float>(a.dodge); }, -4900, 100},
      {MaxHP, [](const ActorInfo& a) { return static_cast<float>(a.maxHp); }, 50, 75},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.type));
    Begin();
    // The 100s go into the backup alone. The current record reaches 100 at the end because each
    // change works it out anew from there.
    ActorInfo& info = hero->actorInfoBackUp;
    info.moveSpeed = info.attackCd = 100;
    info.armor = info.dodge = 100;
    info.maxHp = 100;
    const int32_t gain = AddBuff(c.type, {.percentValue = 5000}),
                  loss = AddBuff(c.type, {.percentValue = -5000});
    Give(*hero, loss);
    Run(1);
    EXPECT_FLOAT_EQ(c.value(hero->actorInfo), c.with_loss);
    Give(*hero, gain);
    Run(1);
    EXPECT_FLOAT_EQ(c.value(hero->actorInfo), c.with_both);
    // A removal must show at once; no tick runs before the value is read.
    hero->buffManager.RemoveBuff(Join(gain));
    EXPECT_FLOAT_EQ(c.value(hero->actorInfo), c.with_loss);
    hero->buffManager.RemoveBuff(Join(loss));
    EXPECT_FLOAT_EQ(c.value(hero->actorInfo), 100);
  }
}

TEST_F(BuffsTest, FireEndsNoPoisonWhoseLayersHurtMore) {
  Begin();
  // One layer hurts for 1800 and each further one adds 900. Fire with 2000 beats the single layer,
  // but not two layers with 1800 + 900 = 2700.
  const int32_t poison =
      AddBuff(BuffType::CurHP, {.percentValue = -1800, .stack = 3, .moreLvBuffEffect = -900});
  const int32_t fire = AddBuff(BuffType::CurHP, {.percentValue = -2000});
  Give(*hero, poison);
  Give(*hero, fire);
  EXPECT_EQ(hero->buffManager.StackCount(fire), 1);
  // Takes the fire away so that the poison can build up its layers without a rival.
  hero->buffManager.RemoveBuff(Join(fire));
  for (int layer = 0; layer < 2; ++layer) Give(*hero, poison);
  Give(*hero, fire);
  EXPECT_EQ(hero->buffManager.StackCount(poison), 2);
}

TEST_F(BuffsTest, AShareOfTheDamageDealtCountsWhatACriticalHitAdds) {
  Begin();
  MonsterAI& monster = Dummy(600);
  hero->Hurt(nullptr, 100);
  hero->actorInfo.critDamage = 10000;
  // The critical hit doubles the blow to 200, and a quarter of that, 50, comes back, so the loss
  // falls from 100 to 50. Counted from the plain 100, the share would be 25 and leave 75.
  Afflict(*hero, BuffType::DamageTransform, {.percentValue = 2500, .auraTarget = 4});
  hero->MakeNextHitCritical(true);
  monster.CalculateAttackDamage(*hero, 0);
  EXPECT_EQ(Lost(monster), 200);
  EXPECT_EQ(Lost(*hero), 50);
}

TEST_F(BuffsTest, LayersChargesAndShortening) {
  using enum BuffType;
  Begin();
  const int32_t id = AddBuff(Armor, {.percentValue = 1000,
                                     .numberValue = 7,
                                     .interval = 1000,
                                     .amount = 10,
                                     .stack = 3,
                                     .moreLvBuffEffect = 500});
  // Gives the buff once more than its stack of 3 allows; the value read below is that of the
  // capped layers.
  for (int i = 0; i < 4; ++i) Give(*hero, id);
  // This reference is used across later ticks and the shortening, so the armor buff must stay
  // listed until the last check on it.
  BuffInfo& buff = *hero->buffManager.Find(Armor);
  EXPECT_EQ(TruncTo<int32_t>(buff.GetPercentValue(1000)), 220);
  // The list starts with entries that are no ids. They must be passed over without hiding the real
  // id behind them.
  const std::string ids = Join("|x|", id);
  Run(1);
  Afflict(*hero, BuffReduce, {.percentValue = 5000, .offsetGain = ids});
  EXPECT_EQ(buff.buffCount, 6);

  Afflict(*hero, Invincible, {.amount = 3});  // its own tick takes one count
  // Two of the three counts are left after the first tick, so two calls block and the third finds
  // nothing to use.
  for (const bool blocks : {true, true, false})
    EXPECT_EQ(hero->buffManager.ConsumeOneBuff(Invincible), blocks);
}

TEST_F(BuffsTest, ATherapyBanStopsHealingAndDamageOverTime) {
  using enum BuffType;
  Begin();
  hero->Hurt(nullptr, 100);
  // The ban has to come first, because `Afflict` runs a tick at once and a later ban would miss
  // the first damage or healing.
  Afflict(*hero, ForbiddenTherapy);
  Afflict(*hero, CurHP, {.numberValue = -10});
  Afflict(*hero, CurHPPrecent, {.numberValue = 30});
  Cast(*hero,
       {.target = {.targetType = +Target::Mine}, .effect = {.type = +Effect::Cure, .numberValue = 50}});
  EXPECT_EQ(Lost(*hero), 100);
}

TEST_F(BuffsTest, ASettledBuffStaysListedUntilItIsGivenAgain) {
  using enum BuffType;
  Begin();
  const int32_t ban = AddBuff(ForbiddenTherapy);
  Give(*hero, ban);
  // Settles the buff by hand and reports one buff. It turns inactive but keeps its place in the
  // list, and the next `Give` wakes it. No tick runs in between, so nothing else can have changed
  // it.
  EXPECT_EQ(hero->buffManager.CalcBuff(Join(ban)), 1);
  EXPECT_FALSE(hero->buffManager.Find(ForbiddenTherapy)->isActive);
  EXPECT_EQ(hero->buffManager.StackCount(ForbiddenTherapy), 1);
  Give(*hero, ban);
  EXPECT_TRUE(hero->buffManager.Find(ForbiddenTherapy)->isActive);
}

TEST_F(BuffsTest, AnAttackBuffServesItsPropertyOnly) {
  using enum BuffType;
  Begin();
  // The hero strikes physically, so a buff for magic attack must leave him at 100 instead of 150.
  Afflict(*hero, Attack, {.percentValue = 5000, .attribute = +AttackProperty::Magic});
  EXPECT_EQ(hero->actorInfo.attack, 100);
}

TEST_F(BuffsTest, ABuffPlaysAListedSkill) {
  using enum BuffType;
  Begin();
  MonsterAI& monster = Dummy(600);
  // For this kind `percentValue` holds the id of a skill, not a share. The skill has the default
  // effect, 100 damage to every enemy, and the monster loses just that.
  Afflict(*hero, SkillEffect,
          {.percentValue = Teach(*hero, {.trigger = {.condition = +When::NonOfUse}})->SkillId()});
  EXPECT_EQ(Lost(monster), 100);
}

TEST_F(BuffsTest, AHaloReachesThoseInRangeAndTakesItsBuffsAlong) {
  using enum BuffType;
  Begin();
  // With the carrier at 600 and a radius of 100, the monster at 700 is just inside and the one at
  // 701 just outside. The carrier counts among those reached, so the armor of the two adds up to
  // 10.
  MonsterAI &carrier = Dummy(600), &near = Dummy(700), &far = Dummy(701);
  const std::string aura = Join(AddBuff(Armor, {.numberValue = 5}));
  Afflict(carrier, Halo, {.interval = 100, .amount = 1, .auraRadius = 100, .auraBuff = aura});
  Run(10);
  EXPECT_EQ(carrier.actorInfo.armor + near.actorInfo.armor, 10);
  EXPECT_EQ(far.actorInfo.armor, 0);
  // From 801 the distances swap: 101 to the monster at 700, which must lose the armor, and 100 to
  // the one at 701, which must gain it.
  carrier.pathFinding.myPosition.x = 801;
  Run(5);
  EXPECT_EQ(near.actorInfo.armor, 0);
  EXPECT_EQ(far.actorInfo.armor, 5);
  Kill(carrier);
  Run(5);
  EXPECT_EQ(far.actorInfo.armor, 0);
}

TEST_F(BuffsTest, WhereHalosOverlapTheBuffLastsUntilTheLastOneEnds) {
  using enum BuffType;
  Begin();
  // The middle monster is 50 from each carrier and inside both radii of 60, while the carriers are
  // 100 apart and do not reach each other.
  MonsterAI &first = Dummy(600), &both = Dummy(650), &second = Dummy(700);
  const std::string aura = Join(AddBuff(Armor, {.numberValue = 5}));
  const int32_t halo = AddBuff(Halo, {.auraRadius = 60, .auraBuff = aura});
  for (MonsterAI* carrier : {&first, &second}) Give(*carrier, halo);
  Run(5);
  Kill(first);
  // Looks after each single tick, so that even a short gap between the end of one halo and the
  // renewal by the other would fail. The value must be 5 throughout: two halos with the same buff
  // do not add up.
  for (int i = 0; i < 10; ++i) {
    Run(1);
    ASSERT_EQ(both.actorInfo.armor, 5);
  }
  second.buffManager.RemoveBuff(Join(halo));
  Run(6);
  EXPECT_EQ(both.actorInfo.armor + second.actorInfo.armor, 0);
}

TEST_F(BuffsTest, ATriggeredHaloActsOncePerClearedBuff) {
  using enum BuffType;
  Begin();
  // The stack of 9 leaves room above the expected 2, so a halo that acted on every interval would
  // be noticed.
  const std::string aura = Join(AddBuff(Armor, {.stack = 9})), cleared = Join(AddBuff(Hit));
  Afflict(*hero, Halo, {.interval = 100, .auraTarget = 1, .auraTrigger = 1, .auraBuff = aura});
  for (const float x : {600, 700}) Give(Dummy(x), std::stoi(cleared));
  // The default target is every enemy, so one cast clears the buff from both monsters and the halo
  // acts twice.
  Cast(*hero, {.effect = {.type = +Effect::ClearBuff, .extraBuffId = cleared}});
  Run(20);
  EXPECT_EQ(hero->buffManager.StackCount(Armor), 2);
}

TEST_F(BuffsTest, LinkedActorsShareDamageAndShowALine) {
  using enum BuffType;
  Begin();
  MonsterAI &first = Dummy(600), &second = Dummy(700), &apart = Dummy(1200);
  const int32_t line = AddSkill({.show = {.hitDamage = "line"}});
  // A radius of 50 links the two monsters that are 100 apart; the third is 500 from its neighbour
  // and stays out.
  const int32_t link = AddBuff(Connection, {.showId = line, .auraRadius = 50});
  for (MonsterAI* monster : {&first, &second, &apart}) Give(*monster, link);
  Run(40);
  // The pair shows one line between them, not one per member.
  EXPECT_EQ(Playing(line), 1);
  second.CalculateAttackDamage(*hero, 0);
  // Sharing does not split the blow: the monster that was not struck loses the full 100 too.
  EXPECT_EQ(Lost(first), 100);
  EXPECT_EQ(Lost(second), 100);
  EXPECT_EQ(Lost(apart), 0);
  Kill(first);
  EXPECT_EQ(Playing(line), 0);
}

TEST_F(BuffsTest, ATickThatKillsItsCarrierFreesItsRecordOnce) {
  using enum BuffType;
  Begin();
  MonsterAI &victim = Dummy(600), &a = Dummy(700), &b = Dummy(800);
  Teach(victim, {.target = {.targetType = +Target::FriendAll, .castRange = +Shape::Circle},
                 .effect = {.type = +Effect::Buff},
                 .skill = {.buffId1 = AddBuff(Armor, {.numberValue = 5})},
                 .trigger = {.condition = +When::OnDie}});
  // The damage exceeds the 10000 hit points, so the carrier dies inside the tick of its own buff,
  // and its death casts a skill that hands out new buffs meanwhile.
  Afflict(victim, CurHP, {.numberValue = -20000, .interval = 100});
  Run(1);
  // Two new buffs take records right after the death. Had the victim's record been freed twice,
  // both could get the same one, and its `myActor` would then disagree with one of the lists
  // checked below.
  Give(*hero, AddBuff(Hit));
  Give(a, AddBuff(Dodge));
  EXPECT_FALSE(victim.IsAlive());
  EXPECT_EQ(a.actorInfo.armor + b.actorInfo.armor, 10);
  for (ActorAIBase* actor : std::initializer_list<ActorAIBase*>{&a, &b, hero.Get()}) {
    for (const BuffInfo* buff : actor->buffManager.Buffs()) EXPECT_EQ(buff->myActor.Get(), actor);
  }
}

TEST_F(BuffsTest, ABuffOutlivesItsCasterAndTheCastersSkill) {
  using enum BuffType;
  Begin();
  MonsterAI& caster = Dummy(600);
  // An attack unlike the hero's 100 tells whose attack counts: 3 * 50% of 200 = 300, whereas the
  // hero's own would make 150.
  caster.actorInfo.attack = 200;
  const int32_t poison = AddBuff(CurHP, {.percentValue = -5000, .interval = 1000, .amount = 3});
  Cast(caster, {.effect = {.type = +Effect::Buff}, .skill = {.buffId1 = poison}});
  World().DestroyActor(caster);
  EXPECT_EQ(&Dummy(700), &caster);  // a new life of the same object
  Run(100);
  EXPECT_EQ(Lost(*hero), 300);
}

}  // namespace
}  // namespace game::battle
