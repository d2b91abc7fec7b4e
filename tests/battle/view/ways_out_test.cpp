/*
 * Plays through the ways by which a battle is left or fails to start, and checks that the player
 * ends up on a screen where he can go on. Enter starts a normal battle and waits for it to load.
 * The tests then make the server refuse, stay silent or forget the login, and Acknowledge confirms
 * the message that follows and checks that no battle is left running.
 */
#include <functional>

#include "data/formation/common_formation.h"
#include "data/go_to.h"
#include "data/pvp/fight.h"
#include "engine/input.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel.h"
#include "net/net_service.h"
#include "panels/BattlePanel.h"
#include "panels/UIBattlePausePanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "protocol/war.h"
#include "support/fight_test.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

using testing::Contains;

class WaysOutTest : public FightTest {
 protected:
  void Enter() {
    game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kWave);
    FinishLoading();
  }
  void Acknowledge(const std::string& text) {
    EXPECT_THAT(Texts(), Contains(text));
    Tap("OKBtn");
    FinishLoading();
    // Both the game's state and the running battle have to be gone. One without the other would
    // leave the next start with a remnant.
    EXPECT_FALSE(game.IsInPveBattle());
    EXPECT_FALSE(RunningBattle::Get());
  }

  static constexpr int32_t kWave = 10103;
  GameStateManager& game = GameStateManager::Instance();
};

TEST_F(WaysOutTest, TheBackKeyAsksWhileTheFightStandsStill) {
  Enter();
  RunningBattle::Get()->Do({.kind = CommandKind::SendHero, .post = 1, .hero = 0});
  RunningBattle::Get()->Do({CommandKind::StartFight});
  // The fight begins to count after its time of preparation, so the ticks compared below would
  // otherwise stand still for another reason.
  Frames(kPrepareTicks + 2);
  const Battle& fight = World::Current().FindComponent<BattleScene>()->Sim();
  // The same key opens the panel and closes it again, so the first round expects a halt and the
  // second a running fight.
  for (const bool asks : {true, false}) {
    Input::Current().KeyDown(Key::Escape);
    Input::Current().KeyUp(Key::Escape);
    Frames(20);
    EXPECT_EQ(IsOpen(panels::UIBattlePausePanel), asks);
    // Read after the panel has had 20 frames to open or close, so the ticks of that change don't
    // disturb the comparison.
    const int32_t ticks = fight.Ticks();
    Frames(30);
    EXPECT_EQ(fight.Ticks() == ticks, asks);
  }
}

TEST_F(WaysOutTest, NoScreenOfTheCityStaysOverTheFight) {
  SignIn("veteran");
  Open(panels::WorldBossEntencePanel);
  for (const std::string_view event : {"City/HeroGetheringPanel", "City/HeroContractMainPanel"}) {
    GoTo(event);
    Settle();
    ASSERT_TRUE(IsOpen(event));
    // The part behind the slash is the name of the panel's node: HeroGetheringPanel for the first.
    Find(event.substr(event.find('/') + 1)).GetComponent<UIPanelCtrlBase>()->CloseClick();
    Settle();
  }
  Enter();
  Settle();
  EXPECT_TRUE(IsOpen(panels::BattlePanel));
  // The one that was left open. The other two were closed above, but must not come back either.
  EXPECT_FALSE(IsOpen(panels::WorldBossEntencePanel));
}

TEST_F(WaysOutTest, ARefusedStartCanBeTriedAgain) {
  // The refusal comes first, as the point is that it leaves nothing behind that hinders the second
  // start. Ending with the usual service also restores it.
  for (const Serving serving : {Serving::Refusing, Serving::Usual}) {
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved = [] { WarCGMessage::CG_War_Start(/*isFast=*/0, kWave, /*num=*/1); },
                     .wave = kWave});
    Serve(serving);
    ConfirmTeam();
    EXPECT_EQ(game.IsInPveBattle(), serving == Serving::Usual);
  }
}

TEST_F(WaysOutTest, ABattleThatCannotBeginIsOneErrorAndLeadsBackToTheMap) {
  auto& wave = const_cast<BattleNormalSetVO&>(*StaticDataCenter::GetBattleNormalTemplate(kWave));
  // The row belongs to the shared tables, so it is put back after each fault. The checks in
  // between are EXPECTs, which go on after a failure and so let the loop reach that line.
  const BattleNormalSetVO sound = wave;
  const std::function<void()> faults[] = {[&] { wave.mapID = "nowhere"; }, [&] { wave.monster = ""; }};
  for (const auto& break_wave : faults) {
    // The index of the fault, 0 or 1, to tell which one a failure belongs to.
    SCOPED_TRACE(&break_wave - faults);
    break_wave();
    Enter();
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    Acknowledge("This battle could not be prepared.");
    EXPECT_TRUE(game.IsIn(GameState::GS_LEVELMAP));
    wave = sound;
  }
}

TEST_F(WaysOutTest, AnAcceptedReportThatGetsNoResultLeadsOutToo) {
  Enter();
  // Whose report the sample server only acknowledges.
  PrepareFight({.type = BattleType::ELITE_BATTLE, .back = {.scene = SceneStart::City}});
  PlayFight();
  // Long enough for the wait for the result to run out, upon which the message appears.
  Pass(15);
  Acknowledge("The result of this fight could not be confirmed.");
  EXPECT_TRUE(game.IsIn(GameState::GS_CITY));
}

TEST_F(WaysOutTest, AReportThatIsLostWithItsLoginLeadsOutToo) {
  Enter();
  // Comes after the battle has loaded, so the fight can still be played while its report has no
  // login to go with.
  NetService::Current().ClearAllData();
  PlayFight();
  Pass(15);
  Acknowledge("The result of this fight could not be confirmed.");
}

TEST_F(WaysOutTest, ALeaveThatTheServerRefusesOrIgnoresStillLeadsToTheMap) {
  for (const Serving serving : {Serving::Refusing, Serving::Silent}) {
    Enter();
    RunningBattle& fight = *RunningBattle::Get();
    fight.Do({.kind = CommandKind::SendHero, .post = 1, .hero = 0});
    fight.Do({CommandKind::StartFight});
    Frames(kPrepareTicks + 2);
    // Changed once the fight is going, because entering it needs the usual answers.
    Serve(serving);
    Find("UIBattlePanel").GetComponent<UIPanelCtrlBase>()->CloseClick();
    Pass(1);  // what appears under a finger can't be tapped at once
    Tap("mainBackBtn");
    FinishLoading();
    EXPECT_TRUE(game.IsIn(GameState::GS_LEVELMAP));
    // The battle is left from its pause, and the city and the map must not inherit a clock that is
    // stopped or sped up.
    EXPECT_EQ(World::Current().Clock().scale, 1);
    Serve(Serving::Usual);
    // The next round enters a battle again and needs a working server and a fresh login for it.
    SignInAgain();
  }
}

}  // namespace
}  // namespace game::battle
