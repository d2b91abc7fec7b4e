/*
 * Takes fights through the game's own way in and out, from StartFight to the result or back to the
 * city, and checks what is sent to the server and told to the battle mode. Enter starts a wave and
 * finds its scene in the world, then StartFight places a hero and waits until the fight is on.
 * RecordingMode notes the calls made to it for the tests to compare.
 */
#include "battle/view/level_manager_battle.h"

#include "battle/sim/report.h"
#include "battle/view/drawn_fight.h"
#include "battle/view/player_setup.h"
#include "data/formation/common_formation.h"
#include "enums/battle.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/main_root.h"

namespace game::battle {
namespace {

using testing::Contains;
using testing::Not;
using testing::StartsWith;

// Hands the placement saved last to the next setup, which is how heroes stay on their posts from
// one fight to another.
struct RecordingMode : BattleModePort {
  void FillSetup(BattleSetup& setup) override { setup.placement = placement; }
  void SavePlacement(const BattleSetup&, std::span<const Placement> posts) override {
    placement.assign(posts.begin(), posts.end());
  }
  void Reached(BattleStep step, int32_t) override { steps.push_back(step); }
  void CG_War_Report(WaveRecord& record) override {
    real_times.push_back(record.warReportInfo->realBattleTime);
  }
  void OpenResult() override { ++results; }

  std::vector<Placement> placement;
  std::vector<BattleStep> steps;
  std::vector<int> real_times;
  int results = 0;
};

class LevelManagerBattleTest : public DrawnFightTest {
 protected:
  // The scene was found in the world and not made by Begin. Clearing the reference keeps the base
  // destructor from destroying it.
  ~LevelManagerBattleTest() override { scene = nullptr; }

  void FinishLoading() {
    for (int i = 0; i < 100 && GameStateManager::Instance().IsLoading(); ++i) Settle();
    scene = World::Current().FindComponent<BattleScene>();
  }
  void Enter(int32_t wave) {
    GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, wave);
    FinishLoading();
  }
  void StartFight() {
    ASSERT_EQ(scene->Do({.kind = CommandKind::SendHero, .post = 3, .hero = 0}), Refusal::None);
    scene->Do({CommandKind::StartFight});
    // At speed 1 a frame is a tick, so this just passes the time of preparation.
    Frames(kPrepareTicks + 2);
    ASSERT_TRUE(Fight().IsFighting());
  }

  RecordingMode mode;
};

TEST_F(LevelManagerBattleTest, AFightIsAnnouncedReportedAndItsResultShownOnce) {
  Enter(10103);
  ASSERT_TRUE(RunningBattle::Get());
  const auto& formation = CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
  EXPECT_EQ(std::ssize(Fight().setup.heroes), CommonFormation::FormationHaveHeroNum(formation));
  StartFight();
  EXPECT_THAT(Sent(), testing::IsSupersetOf({StartsWith("CG_GetInto_Fight_Scene waveId=10103"),
                                             StartsWith("CG_Start_Fight waveId=10103 heroStationedNum=1")}));

  Main::SetGameSpeed(2);
  while (!scene->Sim().IsOver()) Frames(30);
  ASSERT_EQ(mode.real_times.size(), 1u);
  // Nearly the whole fight ran at speed 2, so it took about half its battle time: 600 would give
  // 300, give or take 20.
  EXPECT_NEAR(mode.real_times[0], Fight().record->warReportInfo->battleTime / 2, 20);
  EXPECT_EQ(Main::gameTimeScale(), 1);
  EXPECT_THAT(mode.steps, testing::ElementsAre(BattleStep::Entered, BattleStep::Begun,
                                               Fight().outcome.isWin ? BattleStep::Won : BattleStep::Lost));

  LevelManagerBattle::OnReceivePveBattleRecord(true);
  scene->ShowResult();
  scene->ShowResult();
  EXPECT_EQ(mode.results, 1);
}

TEST_F(LevelManagerBattleTest, ARestartIsNeitherALeaveNorAnEntryAndIgnoresALateResult) {
  Enter(10103);
  StartFight();
  // Empties the list of sent messages, or the entry made by Enter would fail the check below.
  Sent();
  scene->Do({CommandKind::Restart});
  // This answer belongs to the fight before the restart, so it must not open a result.
  LevelManagerBattle::OnReceivePveBattleRecord(false);
  scene->ShowResult();
  Settle();
  EXPECT_THAT(Sent(),
              testing::AllOf(Contains(StartsWith("CG_Restart_Fight")), Not(Contains(StartsWith("CG_Leave"))),
                             Not(Contains(StartsWith("CG_GetInto")))));
  EXPECT_EQ(mode.results, 0);
}

TEST_F(LevelManagerBattleTest, LeavingAndReturningKeepsOnlyThePlacement) {
  Enter(10103);
  StartFight();
  Main::SetGameSpeed(2);
  Frames(200);
  scene->Do({CommandKind::Leave});
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Leave_Fight_Scene")));
  EXPECT_FALSE(RunningBattle::Get());
  EXPECT_FALSE(scene);
  EXPECT_EQ(Main::gameTimeScale(), 1);

  // The second time the battlefield is already loaded.
  for (const int32_t wave : {10103, 10104}) {
    // The first round returns to the wave that was left, the second goes on to another without
    // leaving. No hero is sent in either, so the one on post 3 comes from the saved placement.
    Enter(wave);
    EXPECT_EQ(Fight().setup.waveId, wave);
    EXPECT_TRUE(Fight().IsFormation());
    EXPECT_TRUE(Post(3).myHero);
  }
}

TEST_F(LevelManagerBattleTest, AGuardKeepsItsChosenPlaceInTheFightsOnThatMap) {
  const auto guard_in = [](int32_t wave) {
    Level level;
    // One post is enough, as the x of its guard tells a saved place, 300, from the default 0.
    level.posts.emplace_back().id = 1;
    return PlayerSetup(wave, BattleType::NORMAL_BATTLE, level).guards[0].position.x;
  };
  SaveGuardPos(10106, 1, {300, 0, 200});
  EXPECT_EQ(guard_in(10107), 300) << "on the same map";
  EXPECT_EQ(guard_in(10108), 0) << "on another map";
  SaveGuardPos(10103, 1, {300, 0, 200});
  EXPECT_EQ(guard_in(10103), 0) << "in a lesson";
}

}  // namespace
}  // namespace game::battle
