/*
 * Runs whole fights and checks when the heroes of the script take their posts without being sent
 * by the player. The tests start a stage, let frames pass and read the battle world through
 * RunningBattle. Where a hero is awaited, dialogues are ended on the way, since nobody is there to
 * tap them. The first test changes the archer's row in the shared table before the fight starts
 * and puts it back afterwards.
 */
#include "battle/view/scripted_heroes.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "data/guide/dialogue_logic.h"
#include "enums/battle.h"
#include "support/fight_test.h"
#include "tables/rows/guide.h"
#include "tables/rules/waves.h"

namespace game::guide {
namespace {

using battle::EmAutoSendHeroToBattleType;

constexpr int32_t kArcher = 10034, kArchersPost = 2;
// Farther than any monster: the result of NearestToEnd when there is none, and as a limit one that
// such a result still meets.
constexpr float kNobody = 1e9f;

// The archer of the tutorial's script, who comes at another moment while this lives.
class MomentOfArcher {
 public:
  MomentOfArcher(EmAutoSendHeroToBattleType moment, int32_t argument) {
    row_.heroAutoEnterBattleType = static_cast<int32_t>(moment);
    row_.heroAutoEnterBattleArg = argument;
  }
  // Also runs when an ASSERT leaves the test early, so the changed row does not leak into later
  // tests.
  ~MomentOfArcher() { row_ = usual_; }

 private:
  static GMTemplateVO& Row() {
    for (GMTemplateVO& row : GMTemplateVO::table.Current().As<GMTemplateVO>()) {
      if (row.itemID == kArcher) return row;
    }
    // Without the row there is nothing for row_ to refer to, so the test fails here.
    throw GameError("the script has no archer");
  }

  // Refers to the row in the table itself. usual_ has to come after it: the copy is taken while
  // members are initialised, before the constructor's body changes the row.
  GMTemplateVO& row_ = Row();
  const GMTemplateVO usual_ = row_;
};

class ScriptedHeroesTest : public FightTest {
 protected:
  const battle::BattleWorld& Fight() const { return battle::RunningBattle::Get()->Sim().World(); }

  // Goes on until the archer stands on his post, and is told when he speaks.
  bool WaitForArcher() {
    constexpr int kMaxFrames = 6000;
    for (int i = 0; i < kMaxFrames; ++i) {
      const auto& hero = Fight().posts->GetTowerByTowerId(kArchersPost)->myHero;
      // Whoever stands on the post first ends the wait; another hero there counts as a failure.
      if (hero) return hero->actorInfo.myId == kArcher;
      DialogueLogic::FinishDialogImmediatly(true);
      Frames(1);
    }
    return false;
  }
  float NearestToEnd() const {
    float nearest = kNobody;
    for (const battle::ActorAIBase* actor : Fight().monsterList) {
      // The list also admits actors that are no MonsterAI; these are skipped.
      if (const auto* monster = actor->As<battle::MonsterAI>())
        nearest = std::min(nearest, monster->RemainPathDistance());
    }
    return nearest;
  }
};

TEST_F(ScriptedHeroesTest, AHeroComesAtTheMomentThatTheScriptNames) {
  using enum EmAutoSendHeroToBattleType;
  // Each case bounds one side: a time of 0 or a distance of kNobody asks for nothing. The
  // countdown's 4000 is in milliseconds and the fight's time in seconds, so he may not come before
  // 4.
  struct Case {
    EmAutoSendHeroToBattleType moment;
    int32_t argument;
    float time, nearest;  // the earliest time of the fight, and how near a monster must have come
  };
  for (const auto& [moment, argument, time, nearest] : {Case{TimeCountdown, 4000, 4, kNobody},
                                                        {EnemyCloseToEn, 2300, 0, 2300},
                                                        {ElitCopy, 2101, 0, kNobody}}) {
    SCOPED_TRACE(static_cast<int32_t>(moment));
    const MomentOfArcher archer(moment, argument);
    GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kTutorialWave);
    FinishLoading();
    ASSERT_TRUE(battle::RunningBattle::Get());
    ASSERT_TRUE(WaitForArcher());
    EXPECT_GE(Fight().BattleTime(), time);
    EXPECT_LE(NearestToEnd(), nearest);
    EXPECT_EQ(Fight().IsFighting(), moment != ElitCopy) << "the last comes with the scene";
    // Leaves the fight while the changed row is still in place; the row is restored at the end of
    // this turn of the loop.
    GameStateManager::Instance().Start(SceneStart::City);
    FinishLoading();
  }
}

TEST_F(ScriptedHeroesTest, SomeStagesHaveAHelper) {
  struct Case {
    int32_t stage, hero, post;
    bool is_defended;
    const char* says;
  };
  for (const auto& [stage, hero, post, is_defended, says] :
       {Case{10205, 10085, 6, true, "A fight, and nobody woke me?"},
        Case{10108, kArcher, kArchersPost, false, "They are nearly through. Allow me."}}) {
    SCOPED_TRACE(stage);
    GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, stage);
    FinishLoading();
    battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
    if (is_defended) {
      scene.PlayAutomatically();
    } else {
      // A hero is sent to start the fight and sold right after, so that nobody holds the monsters
      // up and they come near the end.
      constexpr int32_t kFarPost = 1;
      for (int i = 0; i < 100 && !Fight().IsFormation(); ++i) Frames(10);
      scene.Do({.kind = battle::CommandKind::SendHero, .post = kFarPost, .hero = 0});
      scene.Do({battle::CommandKind::StartFight});
      scene.Do({.kind = battle::CommandKind::SellHero, .post = kFarPost});
    }
    Main::SetGameSpeed(4);
    // A reference to the post's own field, not a copy, so the loop below notices when the helper
    // arrives.
    const auto& helper = Fight().posts->GetTowerByTowerId(post)->myHero;
    for (int i = 0; i < 2000 && !helper; ++i) {
      // Ends older dialogues before the frame, not after it. The loop stops right after the frame
      // in which the helper appears, so his words are still on the panel for the check below.
      DialogueLogic::FinishDialogImmediatly(true);
      Frames(1);
    }
    ASSERT_TRUE(helper);
    Settle();
    EXPECT_EQ(helper->actorInfo.myId, hero);
    EXPECT_THAT(Texts("DialoguePanel"), testing::Contains(says));
    GameStateManager::Instance().Start(SceneStart::City);
    FinishLoading();
  }
}

TEST_F(ScriptedHeroesTest, WhoFightsForThePlayerAlreadyDoesNotComeOnceMore) {
  constexpr int32_t kRajah = 1008, kOwnPost = 1, kHelpersPost = 6;
  constexpr float kHeWouldBeThere = 46;
  SignIn("veteran");
  GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, 10205);
  FinishLoading();
  for (int i = 0; i < 100 && !Fight().IsFormation(); ++i) Frames(10);
  // The player's own copy of the helper of stage 10205: 10085 / 10 is 1008, so ids that differ in
  // the last digit count as the same hero. Entries that the script added are passed over.
  const auto own = std::ranges::find_if(Fight().setup.heroes, [](const battle::HeroEntry& entry) {
    return !entry.scripted && entry.heroBean->heroId / 10 == kRajah;
  });
  ASSERT_NE(own, Fight().setup.heroes.end());
  battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
  // The command names a hero by his place in the list of the setup, not by his id.
  scene.Do({.kind = battle::CommandKind::SendHero,
            .post = kOwnPost,
            .hero = static_cast<int32_t>(own - Fight().setup.heroes.begin())});
  scene.Do({battle::CommandKind::StartFight});
  Main::SetGameSpeed(4);
  for (int i = 0; i < 1000 && Fight().BattleTime() < kHeWouldBeThere; ++i) Frames(5);
  // An empty post proves something only if the fight has lasted until the helper was due.
  EXPECT_TRUE(Fight().IsFighting());
  EXPECT_FALSE(Fight().posts->GetTowerByTowerId(kHelpersPost)->myHero);
}

}  // namespace
}  // namespace game::guide
