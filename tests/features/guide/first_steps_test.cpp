/*
 * Plays the tutorial as a new player against a server process, and disturbs it with the back key,
 * restarts, refusals, lost connections and missed drags. Most tests bring the player to a step or
 * scene, do one thing that the guide did not ask for, and then let the guide lead on. What has
 * been learned is read from the role, the heroes and the formation at the end. The server outlives
 * the simulated player, so a restart continues from what it has saved.
 */
#include <gmock/gmock.h>

#include <set>

#include "app/back_key.h"
#include "battle/sim/battle.h"
#include "battle/sim/world.h"
#include "battle/view/input/background_drag.h"
#include "battle/view/running_battle.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "engine/draw/camera.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "features/battle_hud/public/chatter.h"
#include "features/guide/guide_pointer.h"
#include "features/guide/newcomer.h"
#include "features/guide/public/background_drag_tip.h"
#include "panels/StorytellingPanel.h"
#include "panels/TorvekVSMalrunPanel.h"
#include "panels/UIBattlePausePanel.h"
#include "panels/UIGameSetting.h"
#include "panels/WakeUpInPalacePanel.h"
#include "shell/screen_slot.h"
#include "support/scale.h"

namespace game::guide {
namespace {

using testing::IsEmpty;

// A step's id is its group's with its place there: 20006 is the sixth of group 200. The taps that these ask
// for send a request.
constexpr int32_t kStepOfFight = 20006, kStepOfRecruiting = 22005, kStepOfTraining = 24004;

class FirstStepsTest : public testing::Test {
 protected:
  // The server has to set up its newcomer before the player is made and starts to play against it.
  FirstStepsTest() {
    server.Get("/test/begin?player=newcomer");
    player.emplace(server);
  }
  ~FirstStepsTest() override { EXPECT_THAT(player->TakeErrors(), IsEmpty()); }

  void Restart() {
    // Errors are lost together with the player, so they are checked before it goes. The destructor
    // does the same for the last one.
    EXPECT_THAT(player->TakeErrors(), IsEmpty());
    player.reset();
    player.emplace(server);
  }

  // An open scene is not enough: it must also ask for something, so that the next action of a test
  // has something to act on.
  bool PlayToScene(std::string_view scene) {
    return player->PlayUntil([&] { return player->IsOpen(scene) && player->IsAsked(); });
  }
  std::string Whereabouts() const {
    return Join("at step ", Newcomer::StepID(), " before ", testing::PrintToString(player->Texts()));
  }

  // The step's own request and the guide's save are both refused. The guide lets go of the screen when it has
  // looked in vain for what it would point at next.
  void BeRefusedAt(int32_t step) {
    // A failed assertion leaves only this function. Callers therefore wrap it in
    // ASSERT_NO_FATAL_FAILURE, or they would go on at the wrong step.
    ASSERT_TRUE(player->PlayToStep(step)) << Whereabouts();
    BeRefused();
  }
  void BeRefused(int taps = 1) {
    constexpr int kFramesUntilFree = 60;
    server.Get("/test/manner?is=refuse");
    for (int tap = 0; tap < taps; ++tap) player->Obey();
    // The wait lies within the refusal, so that requests sent again meanwhile are refused as well.
    // The server answers as usual only once the guide has let go.
    player->Frames(kFramesUntilFree, Newcomer::kFrame);
    server.Get("/test/manner?is=usual");
  }

  // The end state of the tutorial: the first stage is won and the second is next, one hero was
  // trained to level 3, and three heroes stand in the formation. Keys that are not above zero are
  // empty places.
  static void ExpectAllLearned() {
    EXPECT_EQ(RoleDataCenter::War().maxTongguanWave, 10101);
    EXPECT_EQ(GameStateManager::Instance().WaveID, 10102);
    std::vector<int32_t> levels;
    for (const auto& hero : HeroQueries::GetHeroData(0, true)) levels.push_back(hero->heroServerData->lv);
    EXPECT_THAT(levels, testing::UnorderedElementsAre(3, 1, 1));
    const auto& team = CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
    EXPECT_EQ(std::ranges::count_if(team, [](int64_t key) { return key > 0; }), 3);
  }

  // Declared before the player, so that it is destroyed after it. A player without its server
  // would report errors on the way out.
  ServerProcess server;
  std::optional<Newcomer> player;
};

TEST_F(FirstStepsTest, ThePointerLeadsFromTheFirstStartToTheEnd) {
  ASSERT_TRUE(player->PlayToStep(36004)) << Whereabouts();
  EXPECT_TRUE(player->IsShown("DialoguePanel/rightTip"));
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  EXPECT_FALSE(DialogueLogic::IsPlaying()) << "a side tip ends with its step";
  ExpectAllLearned();
  EXPECT_GE(RoleDataCenter::Resources().diamond, 100) << "the tutorial's reward";
  const auto has_won = [] { return RoleDataCenter::War().maxTongguanWave == 10102; };
  EXPECT_TRUE(player->PlayUntil(has_won)) << "the guided team must win its stage";

  // A new start must learn from the server that the guide is finished.
  Restart();
  ASSERT_TRUE(player->PlayUntil([] { return GameStateManager::Instance().IsIn(GameState::GS_CITY); }));
  EXPECT_TRUE(BeginnersGuideLogic::IsBeginnersGuideFinished());
}

class OpeningScenesTest : public FirstStepsTest {
 protected:
  static constexpr std::string_view kWakeUp = panels::WakeUpInPalacePanel,
                                    kDuel = panels::TorvekVSMalrunPanel,
                                    kPrologue = panels::StorytellingPanel;

  // A battle may not exist yet, and one without monsters has not really begun.
  static bool IsFighting() {
    const auto fight = battle::RunningBattle::Get();
    return fight && !fight->Sim().World().monsterList.empty();
  }
  // Touches nothing else.
  bool PressBackKeyUntil(const std::function<bool()>& done) {
    // The condition is checked before each press, so nothing is pressed once it holds. The bound
    // ends the loop if the key has no effect, and the last check then returns false.
    constexpr int kMostPresses = 200;
    for (int press = 0; press < kMostPresses && !done(); ++press) {
      ReturnUtil::AndroidEscapeForReturn();
      player->Frames(5, Newcomer::kFrame);
    }
    return done();
  }
};

TEST_F(OpeningScenesTest, AFightBeginsWithinTwoMinutes) {
  constexpr double kTwoMinutes = 120, kToReadALine = 5;
  constexpr int kLines = 6;
  ASSERT_TRUE(PlayToScene(kWakeUp)) << Whereabouts();
  EXPECT_FALSE(player->IsShown("UILoginBgPanel/sign"));
  const double began = World::Current().Clock().real_time;
  ASSERT_TRUE(PlayToScene(kDuel)) << Whereabouts();
  ASSERT_TRUE(player->PlayUntil(IsFighting)) << Whereabouts();
  // The simulated player does not stop to read. Six lines at five seconds each are taken off the
  // two minutes, which leaves 90 seconds for the scenes themselves.
  EXPECT_LT(World::Current().Clock().real_time - began, kTwoMinutes - kLines * kToReadALine);
}

TEST_F(OpeningScenesTest, ATapOpensTheEyesAtOnce) {
  ASSERT_TRUE(PlayToScene(kWakeUp)) << Whereabouts();
  ASSERT_TRUE(player->PlayUntil([&] { return player->IsShown("openEyeAnima"); })) << Whereabouts();
  // Lets the animation get under way, so that the tap meets it in the middle.
  player->Frames(15, Newcomer::kFrame);
  player->Tap("WakeUpInPalacePanel/veil");
  EXPECT_FALSE(player->IsShown("openEyeAnima"));
  EXPECT_TRUE(player->IsShown("labelSpeakContent")) << Whereabouts();
  EXPECT_TRUE(PlayToScene(kDuel)) << Whereabouts();
}

TEST_F(OpeningScenesTest, TheBackKeyLeadsOn) {
  ASSERT_TRUE(PlayToScene(kWakeUp)) << Whereabouts();
  EXPECT_TRUE(PressBackKeyUntil([&] { return player->IsOpen(kDuel); })) << Whereabouts();
  EXPECT_TRUE(PressBackKeyUntil(IsFighting)) << Whereabouts();
  // Between the beginning of the fight and the prologue the player follows the guide again; the
  // key is tried on the scenes, not on the fight.
  ASSERT_TRUE(PlayToScene(kPrologue)) << Whereabouts();
  EXPECT_TRUE(PressBackKeyUntil([] { return GameStateManager::Instance().WaveID == 10101; }))
      << Whereabouts();
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  ExpectAllLearned();
}

// Cuts the player off in three ways: by a restart, by losing the user's data, and by returning to
// the login. Each time he has to come back to the scene he was in, not to an earlier one.
TEST_F(OpeningScenesTest, WhoIsCutOffInOneComesBackToIt) {
  ASSERT_TRUE(PlayToScene(kWakeUp)) << Whereabouts();
  Restart();
  ASSERT_TRUE(PlayToScene(kWakeUp)) << Whereabouts();
  GameStateManager::Instance().ClearLastUserData();  // as when the connection is given up
  player->Frames(15, Newcomer::kFrame);
  EXPECT_TRUE(player->IsShown("UILoginServerPanel/enter")) << Whereabouts();

  ASSERT_TRUE(PlayToScene(kDuel)) << Whereabouts();
  GameStateManager::Instance().ReturnTOLogin(Leaving::OnPurpose);
  bool woke_again = false;
  ASSERT_TRUE(player->PlayUntil([&] {
    // Noted at each look, since the scene could come and go before the duel is reached.
    woke_again |= player->IsOpen(kWakeUp);
    // The duel counts only while a guide is running, not merely because its panel is open.
    return Machine() && player->IsOpen(kDuel);
  })) << Whereabouts();
  EXPECT_FALSE(woke_again);

  ASSERT_TRUE(PlayToScene(kPrologue)) << Whereabouts();
  Restart();
  EXPECT_TRUE(PlayToScene(kPrologue)) << Whereabouts();
}

TEST_F(FirstStepsTest, WordsThatAreClosedFromOutsideCountAsHeard) {
  ASSERT_TRUE(player->PlayToStep(20003)) << Whereabouts();
  player->Close("Global/DialoguePanel");
  // Closing the panel must move the step on, for no tap can finish words that are no longer there.
  EXPECT_NE(Newcomer::StepID(), 20003);
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  ExpectAllLearned();
}

// Covers a drag of a hero and a drag of a skill. Both are begun towards the ring and then
// cancelled instead of released, so the step must neither count as done nor stop the guide.
TEST_F(FirstStepsTest, ADragThatTheWindowLosesIsAskedForOnceMore) {
  constexpr int32_t kPlaceAHero = 1001, kCastASkill = 1003;
  for (const int32_t step : {kPlaceAHero, kCastASkill}) {
    const auto is_shown = [&] {
      return Newcomer::StepID() == step && player->IsShown("BeginnersGuidePanel/ring");
    };
    ASSERT_TRUE(player->PlayUntil(is_shown)) << Whereabouts();
    const auto from = PointToTap(*ScreenSlot<GuideScreen>::Get()->GetBeginnerUIClickArea());
    ASSERT_TRUE(from);
    Input::Current().Down(0, *from);
    player->Frames(1, Newcomer::kFrame);
    // The pointer reaches the ring before the touch is lost, so a guide that looked only at the
    // position would take the step as done.
    Input::Current().Move(0, player->PlaceOf("BeginnersGuidePanel/ring"));
    player->Frames(1, Newcomer::kFrame);
    Input::Current().CancelAll();
    player->Frames(5, Newcomer::kFrame);
    EXPECT_EQ(Newcomer::StepID(), step);
  }
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  ExpectAllLearned();
}

// Before the fight the key must leave the scene alone. During a stretch in which the guide asks
// for nothing it has to open the pause, and then close it again.
TEST_F(FirstStepsTest, TheBackKeyPausesAGuidedFightAndGoesOn) {
  const auto hero_steps_forward = [&] {
    return player->IsOpen("Battle/TorvekVSMalrunPanel") && !DialogueLogic::IsPlaying();
  };
  ASSERT_TRUE(player->PlayUntil(hero_steps_forward)) << Whereabouts();
  ReturnUtil::AndroidEscapeForReturn();
  EXPECT_TRUE(player->IsOpen("Battle/TorvekVSMalrunPanel")) << "its end begins the fight";

  constexpr int kQuietFrames = 20;
  int quiet = 0;
  // Counts looks in a row at which the fight runs without instructions, and anything that leads
  // the player sets the count back to 0. More than 20 are needed, so a short gap between two steps
  // does not pass for a free stretch.
  const auto fights_alone = [&] {
    const bool is_led = GameStateManager::Instance().WaveID != 10101 || player->IsAsked() ||
                        !player->IsShown("UIBattlePanel/pauseGameGo");
    return (quiet = is_led ? 0 : quiet + 1) > kQuietFrames;
  };
  ASSERT_TRUE(player->PlayUntil(fights_alone)) << Whereabouts();
  // The guide still holds the player, so the pause below does not depend on his being free.
  EXPECT_FALSE(BeginnersGuideLogic::IsPlayerFree());
  for (const bool paused : {true, false}) {
    player->Frames(15, Newcomer::kFrame);
    ReturnUtil::AndroidEscapeForReturn();
    player->Frames(15, Newcomer::kFrame);
    EXPECT_EQ(player->IsOpen("Battle/UIBattlePausePanel"), paused);
  }
}

TEST_F(FirstStepsTest, ThePauseOfTheVeryFirstFightEndsWithTheBackKey) {
  ASSERT_TRUE(player->PlayUntil([&] { return player->IsShown("UIBattlePanel/pauseGameGo"); }))
      << Whereabouts();
  // Repeated at several moments, because the guide is at a different point of the fight each time.
  for (int moment = 0; moment < 4; ++moment) {
    player->Frames(20, Newcomer::kFrame);
    player->Open(panels::UIBattlePausePanel);
    player->Frames(15, Newcomer::kFrame);
    EXPECT_FALSE(player->IsShown("UIBattlePausePanel/mainBackBtn")) << "there is nowhere to go yet";
    ReturnUtil::AndroidEscapeForReturn();
    player->Frames(15, Newcomer::kFrame);
    EXPECT_FALSE(player->IsOpen(panels::UIBattlePausePanel)) << moment << Whereabouts();
  }
}

// The fight is left without finishing the guide, so the player still does not count as free. The
// key must close the settings all the same, or he could not get out of them.
TEST_F(FirstStepsTest, WhoeverLeavesTheGuidedFightHasHisBackKey) {
  constexpr int kThreeSeconds = 90;
  const auto is_fighting = [&] { return player->IsShown("UIBattlePanel/pauseGameGo"); };
  ASSERT_TRUE(player->PlayUntil(is_fighting)) << Whereabouts();
  GameStateManager::Instance().Start(SceneStart::City);
  player->Settle();
  player->Open(panels::UIGameSetting);
  player->Frames(kThreeSeconds);
  EXPECT_FALSE(BeginnersGuideLogic::IsPlayerFree());
  ReturnUtil::AndroidEscapeForReturn();
  player->Settle();
  EXPECT_FALSE(player->IsOpen(panels::UIGameSetting));
}

TEST_F(FirstStepsTest, TheBackKeyAtEachStepKeepsNobodyFromTheEnd) {
  std::set<int32_t> seen;
  const auto goes_on = [&] {
    // insert reports true only the first time, so the key is pressed once at each step. Pressing
    // it at every look could keep a step from ever being done.
    if (player->IsAsked() && seen.insert(Newcomer::StepID()).second) {
      ReturnUtil::AndroidEscapeForReturn();
      player->Frames(10, Newcomer::kFrame);
      if (player->IsShown("UILogPanel")) ReturnUtil::AndroidEscapeForReturn();  // stays in the game
    }
    return BeginnersGuideLogic::IsBeginnersGuideFinished();
  };
  ASSERT_TRUE(player->PlayUntil(goes_on)) << Whereabouts();
  ExpectAllLearned();
}

// At these steps leaving a screen is what the guide wants, so the key has to count like a tap on
// the button it points at.
TEST_F(FirstStepsTest, TheBackKeyGoesBackWhereTheGuideAsksForIt) {
  constexpr int32_t kLeaveTheDraw = 23001, kLeaveThePlayhouse = 23002, kLeaveTheHero = 24005;
  for (const int32_t step : {kLeaveTheDraw, kLeaveThePlayhouse, kLeaveTheHero}) {
    ASSERT_TRUE(player->PlayToStep(step)) << Whereabouts();
    player->Frames(15, Newcomer::kFrame);
    ReturnUtil::AndroidEscapeForReturn();
    player->Frames(15, Newcomer::kFrame);
    EXPECT_NE(Newcomer::StepID(), step);
  }
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
}

// Each start is a new installation, so nothing but the server remembers.
TEST_F(FirstStepsTest, TheGameMayEndAtEveryStep) {
  constexpr int kMoreThanAllSteps = 60;
  // Whole divisions from left to right. With 60 runs this is 60 / 60 / 4 + 1 = 1, a restart at
  // each new step; with 5 runs it is 60 / 5 / 4 + 1 = 4, a restart at every fourth.
  const int stride = kMoreThanAllSteps / Runs(kMoreThanAllSteps) / 4 + 1;
  std::set<int32_t> seen = {0};
  const auto is_due = [&] {
    if (BeginnersGuideLogic::IsBeginnersGuideFinished()) return true;
    // The insertion comes before the division, so steps without a restart are counted too. A step
    // that returns after a restart is already known and cannot trigger another one.
    return player->IsAsked() && seen.insert(Newcomer::StepID()).second && seen.size() % stride == 0;
  };
  for (;;) {
    ASSERT_TRUE(player->PlayUntil(is_due)) << Whereabouts();
    if (BeginnersGuideLogic::IsBeginnersGuideFinished()) break;
    Restart();
  }
  ExpectAllLearned();
}

TEST_F(FirstStepsTest, AfterARefusalThePlayerCanTryAgainAndTheGuideGoesOn) {
  constexpr int kToTheEndOfThePage = 2;
  ASSERT_TRUE(PlayToScene(panels::StorytellingPanel)) << Whereabouts();
  BeRefused(kToTheEndOfThePage);
  // The guide has let go of the screen, so the player has to find these buttons without it. His
  // own taps must bring the guide back on its way.
  ASSERT_TRUE(player->TapByHimself("enterBattleBtn") && player->TapByHimself("fightFomationBtn"))
      << Whereabouts();
  ASSERT_NO_FATAL_FAILURE(BeRefusedAt(kStepOfRecruiting));
  ASSERT_TRUE(player->TapByHimself("advanceRecruit/onceBtn")) << Whereabouts();
  ASSERT_NO_FATAL_FAILURE(BeRefusedAt(kStepOfTraining));
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  EXPECT_EQ(GameStateManager::Instance().WaveID, 10102);
}

TEST_F(FirstStepsTest, TheGuideWaitsOutALostConnectionAndLeadsOn) {
  // The second number is the step that the guide stands at during the outage, with 0 for none.
  // After recruiting and training it has already moved on and waits there.
  for (const auto& [step, waiting] :
       {std::pair{kStepOfFight, 0}, {kStepOfRecruiting, 23001}, {kStepOfTraining, 24005}}) {
    ASSERT_TRUE(player->PlayToStep(step)) << Whereabouts();
    // Turns each reply into a transport error, as if the server could not be reached. The former
    // hook is kept and put back before the player reconnects, otherwise the new attempt would fail
    // as well.
    const auto usual = std::exchange(player->network.change, [](const HttpRequest&, HttpReply& reply) {
      reply = {.error = HttpError::Transport};
    });
    player->Obey();
    player->Frames(500, Newcomer::kFrame);
    player->network.change = usual;
    EXPECT_EQ(Newcomer::StepID(), waiting);
    ASSERT_TRUE(player->TapByHimself("ReconnectPanel/reconnect")) << Whereabouts();
  }
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  ExpectAllLearned();
}

TEST_F(FirstStepsTest, TheDragDemonstrationLeavesCameraAndTouchesAsTheyWere) {
  ASSERT_TRUE(player->PlayToStep(21006)) << Whereabouts();
  auto& tip = *World::Current().FindComponent<GuideBgDragTipAnimation>();
  const Node& camera = Camera::Main()->node();
  const Vec3 home = camera.Position();
  // A very large background gives the camera room, so that its limits do not stop the movement
  // under test.
  camera.GetComponent<UIScreenBackgroundDrag>()->background = {-5000, -5000, 10000, 10000};
  // The demonstration runs to its end first and is cut short second, because cutting it short
  // leaves its node switched off.
  for (const bool cut_short : {false, true}) {
    tip.StartBgDragTip();
    player->Frames(30);
    EXPECT_GT(camera.Position().x, home.x);
    EXPECT_TRUE(PointerEvents::Current().ignoreAll.Held());
    cut_short ? tip.node().SetActive(false) : player->Frames(120);
    EXPECT_FALSE(GuideBgDragTipAnimation::isPlaying());
    EXPECT_EQ(camera.Position(), home);
    // Touches are ignored during the demonstration. If this were still held after an early end,
    // the game would no longer react to the player.
    EXPECT_FALSE(PointerEvents::Current().ignoreAll.Held());
  }
}

TEST_F(FirstStepsTest, AnIdlePlayerIsShownTheCampaignUntilHeTouchesTheScreen) {
  ASSERT_TRUE(player->PlayToTheEnd()) << Whereabouts();
  Restart();
  ASSERT_TRUE(player->PlayUntil([] { return GameStateManager::Instance().IsIn(GameState::GS_CITY); }));
  // The hand must be absent after 130 frames and present after 180, which frames the quiet period
  // from both sides.
  player->Frames(130, Newcomer::kFrame);
  EXPECT_FALSE(player->IsShown("IdleGuidePanel/hand"));
  player->Frames(50, Newcomer::kFrame);
  ASSERT_TRUE(player->IsShown("IdleGuidePanel/hand")) << Whereabouts();
  player->Shoot();
  const Vec2 marker = player->PlaceOf("instanceEntranceTipObj");
  player->Touch(marker, marker);
  EXPECT_FALSE(player->IsShown("IdleGuidePanel/hand"));
  player->Frames(60, Newcomer::kFrame);
  EXPECT_TRUE(player->IsOpen("City/FbWaveDetailPanel"));
  EXPECT_TRUE(player->IsShown("IdleGuidePanel/hand")) << "the stage is pointed at without a quiet period";
  player->Shoot();

  ASSERT_TRUE(player->TapByHimself("idleCamp/move"));
  // Far longer than the quiet period, so the missing hand is due to the list and not to a wait
  // that is still running.
  player->Frames(800, Newcomer::kFrame);
  ASSERT_TRUE(player->IsShown("waveListGrid"));
  EXPECT_FALSE(player->IsShown("IdleGuidePanel/hand")) << "the list of camps lies over the stage";
}

TEST_F(FirstStepsTest, AHeroChatsWhenHeIsPlacedAndWhenHeIsAsked) {
  using battle_hud::Chatter;
  // Lets the frames pass before it looks, so consecutive calls add up: the words are there after
  // 15 frames and gone 40 later.
  const auto speaks_after = [&](int frames) {
    player->Frames(frames, Newcomer::kFrame);
    return std::ranges::count(player->Texts(), "None shall pass!") > 0;
  };
  ASSERT_TRUE(player->PlayToStep(21004)) << Whereabouts();
  EXPECT_TRUE(speaks_after(15));
  EXPECT_FALSE(speaks_after(40));
  ScreenSlot<Chatter>::Call(&Chatter::LetMonsterSpeak);
  ScreenSlot<Chatter>::Call(&Chatter::LetBossSpeak);
  // Neither the monsters nor the boss may make the hero repeat his line.
  EXPECT_FALSE(speaks_after(15));
  ScreenSlot<Chatter>::Call(&Chatter::LetHeroSpeak);
  EXPECT_TRUE(speaks_after(15));
}

TEST_F(FirstStepsTest, AHeroLetGoBesideThePostIsAskedForAgain) {
  ASSERT_TRUE(player->PlayToStep(21002)) << Whereabouts();
  // Carries the hero from the hand to a spot away from his post. The step has to stay, and a
  // second attempt must be able to finish it.
  player->Touch(player->PlaceOf("BeginnersGuidePanel/hand"), {60, 500});
  player->Frames(5);
  EXPECT_EQ(Newcomer::StepID(), 21002);
  EXPECT_TRUE(player->PlayToStep(21004)) << Whereabouts();
}

TEST_F(FirstStepsTest, ASkillLetGoElsewhereHitsWhatTheLessonPointsAt) {
  // One release lies close beside the skill and the other far away. In both cases enough enemies
  // must fall to show that the skill struck where the lesson points.
  for (const Vec2 way : {Vec2{20, 20}, Vec2{-250, 200}}) {
    ASSERT_TRUE(player->PlayToStep(1001)) << Whereabouts();
    const Vec2 skill = player->PlaceOf("BeginnersGuidePanel/clickArea");
    player->Touch(skill, skill + way);
    player->Frames(30, Newcomer::kFrame);
    EXPECT_GT(battle::RunningBattle::Get()->Sim().World().enemyKilledNum, 10);
    Restart();
  }
}

TEST_F(FirstStepsTest, TheCardOfASkillMakesRoomForTheLesson) {
  ASSERT_TRUE(player->PlayUntil([] {
    const auto fight = battle::RunningBattle::Get();
    return fight && !fight->Sim().World().monsterList.empty();
  }));
  // The card is opened by the player before the lesson on skills begins, and it would otherwise
  // cover what that lesson shows.
  ASSERT_TRUE(player->TapByHimself("skillTable/0"));
  EXPECT_TRUE(player->IsShown("skillTip"));
  ASSERT_TRUE(player->PlayToStep(1001)) << Whereabouts();
  EXPECT_FALSE(player->IsShown("skillTip"));
}

TEST_F(FirstStepsTest, ATapIsTakenBeforeTheHandHasPointed) {
  constexpr int32_t kFarStep = 23002;
  // The hand is on its way but the ring has not appeared, so this is the moment before the guide
  // has finished pointing.
  ASSERT_TRUE(player->PlayUntil([&] {
    return Newcomer::StepID() == kFarStep && player->IsShown("BeginnersGuidePanel/hand") &&
           !player->IsShown("BeginnersGuidePanel/ring");
  })) << Whereabouts();
  const auto point = PointToTap(*ScreenSlot<GuideScreen>::Get()->GetBeginnerUIClickArea());
  ASSERT_TRUE(point);
  player->Touch(*point, *point);
  EXPECT_NE(Newcomer::StepID(), kFarStep);
}

TEST_F(FirstStepsTest, TheWholeCardOfTheHeroTakesTheTap) {
  constexpr int32_t kChooseHero = 24003;
  ASSERT_TRUE(player->PlayToStep(kChooseHero)) << Whereabouts();
  player->Frames(15, Newcomer::kFrame);
  // Clearly off the middle of the ring, yet still on the hero's card. A target as small as the
  // ring would miss this tap.
  const Vec2 above_the_face = player->PlaceOf("BeginnersGuidePanel/ring") + Vec2{10, 70};
  player->Touch(above_the_face, above_the_face);
  EXPECT_NE(Newcomer::StepID(), kChooseHero);
}

TEST_F(FirstStepsTest, NoBannerPeepsOutBehindADialogue) {
  const auto sylvie_speaks = [&] {
    return player->IsShown("DialoguePanel") &&
           std::ranges::any_of(player->Texts(), [](const std::string& text) { return text == "Sylvie"; });
  };
  ASSERT_TRUE(player->PlayUntil(sylvie_speaks)) << Whereabouts();
  player->Frames(5);
  EXPECT_FALSE(player->IsShown("BattleUIEffectRoot/banner"));
}

// The step holds a pause while it waits for the player. Skipping removes the step that would have
// released it, so the skip itself has to let go, or the fight would stand still.
TEST_F(FirstStepsTest, APausingStepThatIsSkippedLetsTheGameGoOn) {
  ASSERT_TRUE(player->PlayToStep(1001)) << Whereabouts();
  EXPECT_TRUE(World::Current().pauses.Held());
  SkipGuide();
  player->Frames(2);
  EXPECT_FALSE(World::Current().pauses.Held());
  EXPECT_FALSE(player->IsShown("BeginnersGuidePanel"));
}

TEST_F(FirstStepsTest, ATargetThatDoesNotComeFreesTheScreenAndThenEndsTheLesson) {
  ASSERT_TRUE(player->PlayToStep(20005)) << Whereabouts();
  // Takes away the screen on which the step's target lies.
  player->Close("City/UIFbLevelPanel");
  // After the first period the mask goes and other buttons can be tapped, but the step remains in
  // case its target returns. After the second the lesson is given up.
  player->Pass(GuidePointerCtrl::kSecondsBeforeUnmasking + 1);
  player->Frames(5, Newcomer::kFrame);  // what comes into sight rests for a moment
  EXPECT_TRUE(PointToTap("MainCityUIPanel/campaign"));
  EXPECT_EQ(Newcomer::StepID(), 20005);
  player->Pass(GuidePointerCtrl::kSecondsBeforeGivingUp);
  EXPECT_FALSE(IsPlaying());
}

}  // namespace
}  // namespace game::guide
