/*
 * Plays recorded PvP fights tick by tick and compares the events and the end state with what the
 * records state. Fight asks the sample server for a fight, the route kTaker keeps the answer in
 * the shared variable received, and Read turns it into the FightRecord that a Replay takes along
 * with a level. PlayOut steps a replay and gathers its events. Where exact numbers matter,
 * Duellists builds a record of one duel by hand, without the server.
 */
#include "battle/replay/replay.h"

#include "data/pvp/pvp_data_center.h"
#include "enums/modes.h"
#include "protocol/pvp.h"
#include "support/game_test.h"
#include "support/scale.h"

namespace game::replay {
namespace {

using testing::ElementsAre;

// Takes the server's record instead of starting its scene.
Shared<GC_PVP_Battle_Msg> received;
// It is set up for Grab, the type that Fight asks for. With another type received would stay null,
// and Fight dereferences it.
const FightRoute kTaker(EmPVPType::Grab, [](const Shared<GC_PVP_Battle_Msg>& msg) {
  received = msg;
  return true;
});

class ReplayTest : public GameTest {
 protected:
  ReplayTest() : GameTest("veteran") {}
  // The variable outlives the fixture, so it is cleared lest a later test read this one's record.
  ~ReplayTest() override { received = nullptr; }

  // The order counts: BeginFight runs as an argument, before the request goes out, and Settle has
  // to let the answer come in before received is read. The reference points into the message that
  // received holds, so it is good until the next call replaces that message.
  const GC_PVP_Battle_Msg& Fight(int64_t seed) {
    PvpCGMessage::CG_PVP_Battle_Report(0, seed, false, BeginFight({.pvpType = EmPVPType::Grab}));
    Settle();
    return *received;
  }
  // Both hero lists, the list of duels and both god beasts must be there, since their pointers are
  // followed unchecked.
  static FightRecord Read(const GC_PVP_Battle_Msg& fight) {
    return ReadRecord({*fight.myHeroList, *fight.enemyHeroList}, *fight.battleInfoList,
                      {fight.myGodBeast->petId, fight.enemyGodBeast->petId});
  }
  static Sides<std::vector<int64_t>> HitPoints(const Replay& replay) {
    Sides<std::vector<int64_t>> hp;
    for (const Side side : kBothSides) {
      for (const Fighter& hero : replay.Team(side)) hp[side].push_back(hero.hp);
    }
    return hp;
  }
  // One flat list in the order of kBothSides, good for comparing two replays of the same record.
  static std::vector<bool> Shown(const Replay& replay) {
    std::vector<bool> shown;
    for (const Side side : kBothSides) {
      for (const Fighter& hero : replay.Team(side)) shown.push_back(hero.IsShown());
    }
    return shown;
  }
  static Sides<std::vector<int64_t>> StatedHitPoints(const GC_PVP_Battle_Msg& fight) {
    Sides<std::vector<int64_t>> hp;
    for (const auto& hero : *fight.myHeroList) hp.left.push_back(hero->hp);
    for (const auto& hero : *fight.enemyHeroList) hp.right.push_back(hero->hp);
    return hp;
  }
  // Returns the events; a replay that stands still fails the test.
  static std::vector<Event> PlayOut(Replay& replay, int32_t ticks = 60 * 60 * 30) {
    std::vector<Event> events;
    // By default the bound is 108000 ticks. A replay that reaches it is left unfinished without a
    // failure here, so callers that expect an end check IsOver themselves. A smaller bound stops a
    // replay midway on purpose.
    for (int32_t tick = 0; tick < ticks && !replay.IsOver(); ++tick) {
      replay.Step();
      events.insert(events.end(), replay.Events().begin(), replay.Events().end());
      // The copy above has to come first, as clearing drops the events of this tick.
      replay.ClearEvents();
    }
    return events;
  }

  // The ids of the right side are those of the left negated, and the places mirror each other in a
  // screen 9 wide: 4 and 5, 1 and 8. Other marks that real stages have, such as those of the six
  // heroes, are left out, so replays here must do without them.
  const battle::Level level = battle::ReadLevel(R"({"screen": [0, 0, 9, 9], "posts": [
      {"id": 999, "at": [4, 4], "guard": [4, 4]}, {"id": -999, "at": [5, 4], "guard": [5, 4]},
      {"id": 20, "at": [1, 0], "guard": [1, 0]}, {"id": -20, "at": [8, 0], "guard": [8, 0]}]})");
};

TEST_F(ReplayTest, ARecordEndsWithTheHitPointsThatItStates) {
  for (int64_t seed = 1; seed <= Runs(1000); ++seed) {
    const GC_PVP_Battle_Msg& fight = Fight(seed);
    // The same record is followed in three ways: to its end, skipped at once, and skipped after a
    // part of it was played. All three must arrive at the same hit points.
    Replay played(Read(fight), level), skipped(Read(fight), level), broken_off(Read(fight), level);
    // A correction would mean that the hits played so far don't add up to the server's count, even
    // if the end came out right.
    for (const Event& event : PlayOut(played)) ASSERT_NE(event.kind, EventKind::HpCorrected) << seed;
    ASSERT_TRUE(played.IsOver()) << seed;
    skipped.Skip();
    // The remainder lies from 0 to one tick before the end, and varies with the seed: with 1000
    // ticks, seed 1 breaks off after 919. It needs the full length, so played must be over by now.
    PlayOut(broken_off, static_cast<int32_t>(seed * 7919 % played.Ticks()));
    broken_off.Skip();
    const auto stated = StatedHitPoints(fight);
    ASSERT_EQ(HitPoints(played), stated) << seed;
    ASSERT_EQ(HitPoints(skipped), stated) << seed;
    ASSERT_EQ(HitPoints(broken_off), stated) << seed;
    ASSERT_EQ(Shown(skipped), Shown(played)) << seed;
  }
}

TEST_F(ReplayTest, TheServersFightsHaveEveryKindOfRound) {
  int32_t bits = 0, changes = 0;
  bool has_helper = false;
  for (int64_t seed = 1; seed <= 80; ++seed) {
    // The record is a temporary. Binding its member duels to the loop keeps the whole record alive
    // until the loop ends.
    for (const Duel& duel : Read(Fight(seed)).duels) {
      for (const Round& round : duel.rounds) {
        bits |= round.attackType;
        has_helper |= round.helper.has_value();
        // One bit for each kind, so kind 3 sets 0b1000.
        for (const BuffChange& change : round.buffs) changes |= 1 << change.kind;
      }
    }
  }
  // The mask has bits 0 to 13 and bit 16. The rare bit is set by hand, so it may come or not,
  // while a bit outside the mask fails the test as much as one that is lacking.
  EXPECT_EQ(bits | IS_MITAMABUFF, 0x13FFF) << "every bit of AttackType, but for a rare set of soul stones";
  // Kinds 0, 1, 3, 4 and 5 must turn up, and kinds 2 and 6 must not.
  EXPECT_EQ(changes, 0b0111011) << "buffs come, count down, are set off or dispelled, and end";
  EXPECT_TRUE(has_helper);
}

// Two heroes with 10000 hit points each, and the rounds of their duel.
struct Duellists {
  explicit Duellists(std::vector<Round> rounds) {
    record.teams = {{{.baseHp = 10000, .heroId = 10023}}, {{.baseHp = 10000, .heroId = 10182}}};
    // Left is stated as the winner whatever the rounds do, so tests look at hit points and events
    // instead.
    record.duels = {{.winner = Side::Left, .rounds = std::move(rounds)}};
  }
  FightRecord record;
};

// What a shield took counts as lost too: a hit with a value of 150 and a shield part of 50 gives
// 200. That makes the sums comparable with the damage of a round.
std::vector<int64_t> LossesOf(Side side, std::span<const Event> events) {
  std::vector<int64_t> losses;
  for (const Event& event : events) {
    if (event.kind == EventKind::Damage && event.who.side == side)
      losses.push_back(event.value + event.shield);
  }
  return losses;
}

TEST_F(ReplayTest, TheHeroesAreCountedAsTheyComeAndHaveTheirOpeningHitPoints) {
  Replay replay(Duellists({{.attackType = IS_INIT_ROUND,
                            .outcomes = {{.cure = 900, .maxHp = 1000}, {.cure = 1000, .maxHp = 1000}}}})
                    .record,
                level);
  EXPECT_EQ(replay.AliveCount(Side::Left), 0);
  // The opening round counts before the first step: the team has the 900 of its cure and not the
  // base 10000, though nobody has come in yet.
  EXPECT_EQ(replay.TeamHp(Side::Left), 900);
  while (replay.CurrentAct() == Replay::Act::Entrance) replay.Step();
  EXPECT_EQ(replay.AliveCount(Side::Left), 1);
}

TEST_F(ReplayTest, TheHitsOfARoundMakeUpItsDamage) {
  const int32_t skill = 200111;  // whose show has three hits
  Replay replay(Duellists({{.attackCount = 3, .outcomes = {{}, {.damage = -1000}}},
                           {.attackType = IS_SKILL, .skillId = skill, .outcomes = {{}, {.damage = -1001}}},
                           {.attackType = IS_SKILL, .skillId = -5, .outcomes = {{}, {.damage = -7}}},
                           {.attackType = IS_SKILL | IS_SKILL_FAIL, .skillId = skill}})
                    .record,
                level);
  const auto events = PlayOut(replay);
  TakeErrors();  // the unknown skill
  // The second of three attacks has two hits.
  EXPECT_THAT(LossesOf(Side::Right, events), ElementsAre(250, 250, 250, 250, 333, 334, 334, 3, 4));
  // 1000 + 1001 + 7 make 2008.
  EXPECT_EQ(replay.At({Side::Right, 0}).hp, 10000 - 2008);
}

TEST_F(ReplayTest, AShieldAndAProtectionHold) {
  constexpr int32_t kShield = 5203, kProtection = 5202;
  // Gives the change list of a round that alters one buff of the right hero, the one who is struck
  // in this test.
  const auto on_right = [](BuffChange::Kind kind, int32_t buff, int32_t stacks, int64_t value = 0) {
    return std::vector<BuffChange>{{kind, {Side::Right, 0}, buff, stacks, value}};
  };
  Replay replay(Duellists({{.buffs = on_right(BuffChange::Add, kShield, 1, 500)},
                           {.outcomes = {{}, {.damage = -200}}},
                           {.buffs = on_right(BuffChange::Add, kProtection, 1)},
                           {.outcomes = {{}, {.damage = -20000, .shieldDamage = -300}}}})
                    .record,
                level);
  std::vector<std::pair<int64_t, int64_t>> seen;
  while (!replay.IsOver()) {
    // States are noted before each step and only when they differ from the last one, so the list
    // holds the changes in order. A change made by the very last step would not be seen.
    const Fighter& hero = replay.At({Side::Right, 0});
    if (seen.empty() || seen.back() != std::pair(hero.hp, hero.shield))
      seen.emplace_back(hero.hp, hero.shield);
    replay.Step();
  }
  // Every second attack has two hits.
  using Seen = std::pair<int64_t, int64_t>;
  // The 200 comes as two hits of 100, both on the shield. The last blow is 20000 plus 300 for the
  // shield, so 10150 a hit: the first takes the remaining 300 and 9850 hit points, which leaves
  // 150, and the second would kill but for the protection, which holds him at 1.
  EXPECT_THAT(seen, ElementsAre(Seen(10000, 0), Seen(10000, 500), Seen(10000, 400), Seen(10000, 300),
                                Seen(150, 0), Seen(1, 0)));
}

TEST_F(ReplayTest, ADyingHeroComesBackToActOrByHisSecondLife) {
  // Outcomes stand in the order left, right, whoever acts. The right hero falls at 0, returns with
  // the cure of 50 when it is his turn to act, and the last blow of 50 fells him again.
  Replay replay(Duellists({{.outcomes = {{}, {.damage = -10000}}},
                           {.attackType = IS_DEFEND_ROUND,
                            .acting = Side::Right,
                            .outcomes = {{.damage = -10}, {.cure = 50}}},
                           {.outcomes = {{}, {.damage = -50}}}})
                    .record,
                level);
  std::vector<EventKind> fate;
  for (const Event& event : PlayOut(replay)) {
    if (event.kind == EventKind::Fallen || event.kind == EventKind::Reborn) fate.push_back(event.kind);
  }
  EXPECT_THAT(fate, ElementsAre(EventKind::Fallen, EventKind::Reborn, EventKind::Fallen));
  EXPECT_EQ(replay.AliveCount(Side::Right), 0);
}

TEST_F(ReplayTest, TheServersCountHolds) {
  Replay replay(Duellists({{.outcomes = {{}, {.damage = -100}}},
                           {.attackType = IS_CHECK_HP, .outcomes = {{.hp = 10000}, {.hp = 9000}}}})
                    .record,
                level);
  std::vector<std::pair<int64_t, int64_t>> differences;
  for (const Event& event : PlayOut(replay)) {
    if (event.kind == EventKind::HpCorrected) differences.emplace_back(event.value, event.shield);
  }
  // For a correction, value holds the replay's own count, 10000 - 100, and shield holds the one
  // stated by the server. The left hero's 10000 agrees, so he causes no event.
  EXPECT_THAT(differences, ElementsAre(std::pair<int64_t, int64_t>(9900, 9000)));
  EXPECT_EQ(replay.At({Side::Right, 0}).hp, 9000);
}

TEST_F(ReplayTest, APetHandsOutTheBuffsOfTheFirstDuel) {
  constexpr int32_t kPetWithBuff = 7, kShield = 5203;
  // The same record is played without and with a pet, so only the pet can explain the different
  // order.
  for (const int32_t pet : {0, kPetWithBuff}) {
    FightRecord record =
        Duellists({{.attackType = IS_INIT_ROUND,
                    .outcomes = {{.cure = 900, .maxHp = 1000}, {.cure = 1000, .maxHp = 1000}},
                    .buffs = {{BuffChange::Add, {Side::Left, 0}, kShield, 1, 500},
                              {BuffChange::Trigger, {Side::Left, 0}, kShield, 1}}},
                   {.attackType = IS_DEFEND_ROUND, .acting = Side::Right, .outcomes = {{.damage = -1}, {}}}})
            .record;
    record.pets.left = pet;
    Replay replay(record, level);
    std::vector<EventKind> order;
    for (const Event& event : PlayOut(replay)) {
      if (event.kind == EventKind::BuffAdded || event.kind == EventKind::DuelBegan)
        order.push_back(event.kind);
    }
    const auto first = pet == 0 ? EventKind::DuelBegan : EventKind::BuffAdded;
    const auto second = pet == 0 ? EventKind::BuffAdded : EventKind::DuelBegan;
    // Exactly two events also means that the trigger does not count as a second adding of the
    // buff.
    EXPECT_THAT(order, ElementsAre(first, second));
    EXPECT_EQ(replay.At({Side::Left, 0}).shield, 499);  // it took the one blow
  }
}

// Whatever a record lacks, its replay comes to its end.
TEST_F(ReplayTest, NoRecordStandsStill) {
  const GC_PVP_Battle_Msg whole = Fight(3);
  // Each case fetches the fight anew, because spoil changes lists that hang on pointers, and
  // damage from one case must not reach the next.
  const auto ends = [&](const char* what, auto spoil) {
    GC_PVP_Battle_Msg fight = Fight(3);
    spoil(fight);
    Replay replay(Read(fight), level);
    PlayOut(replay);
    EXPECT_TRUE(replay.IsOver()) << what;
  };
  ends("no duels", [](auto& fight) { fight.battleInfoList->clear(); });
  ends("no lists", [](auto& fight) { fight.battleInfoList->front()->roundInfoList = nullptr; });
  ends("no heroes", [](auto& fight) { fight.enemyHeroList->clear(); });
  ends("a line-up that is too short", [](auto& fight) { fight.myHeroList->resize(1); });
  ends("a hero whom nobody knows", [](auto& fight) { fight.myHeroList->front()->heroId = 4; });
  ends("a duel that is cut short",
       [](auto& fight) { fight.battleInfoList->front()->roundInfoList->resize(2); });
  ends("wild numbers", [](auto& fight) {
    for (const auto& duel : *fight.battleInfoList) {
      for (const auto& round : *duel->roundInfoList) {
        // Flips eight bits, among them bit 14, which is not in the mask that the server's own
        // rounds are held to above.
        round->attackType ^= 0x5A5A;
        round->skillId *= 31;
        round->attackCount = 255;
        round->attackHeroIndex += 3;
        // This value has no positive counterpart in 64 bits, so simply negating it to get a loss
        // would overflow.
        round->enemyDamagehp = std::numeric_limits<int64_t>::min();
        for (const auto& buff : *round->buffList) buff->buffId += 7, buff->heroIndex += 9;
      }
    }
  });
  TakeErrors();  // of the missing rows
}

}  // namespace
}  // namespace game::replay
