/*
 * Plays fights through the battle panel as a player would: fingers go down, move and lift where
 * widgets and posts are drawn, frames run, and the tests then read the shown texts, the state of
 * the simulation and the caught toasts. A typical test calls OpenFight, drags heroes from their
 * cards to posts, and calls StartFight before it touches what needs a running fight. Situations
 * that would take long to play up to are set directly, through Rules() for values and events or
 * through scene->Do for commands. The last tests count allocations in a fight and check the damage
 * ranking, which needs no fight.
 */
#include <deque>
#include <set>

#include "battle/sim/report.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/wave_spawn.h"
#include "battle/view/drawn_fight.h"
#include "data/club/club_battle_data_center.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "engine/app_events.h"
#include "engine/draw/screen.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/battle_hud/hud_part.h"
#include "features/results/public/damage_rank.h"
#include "framework/panels/panel.h"
#include "panels/BattlePanel.h"
#include "panels/StatueBattleStartSkillPanel.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "support/allocations.h"
#include "support/toasts.h"
#include "tables/arena.h"
#include "tables/compiler/compile.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"

namespace game::battle_hud {
namespace {

using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

// Notes which scene was asked for and starts none, so that a test can leave a fight and still read
// its state afterwards.
struct RecordedScenes : ScenePort {
  void Start(const SceneRequest& request) override { started.push_back(request.scene); }
  std::vector<SceneStart> started;
};

// The sample team of the first chapter, in the order of its cards.
constexpr std::string_view kKnight = "heroList/0", kWitch = "heroList/1", kMonk = "heroList/2",
                           kFox = "heroList/3";

class BattlePanelTest : public battle::DrawnFightTest {
 protected:
  // On the third stage of the first level, where nothing special happens.
  void OpenFight(int32_t wave = 10103) {
    // A failed ASSERT returns from this helper only. The test that called it runs on, without a
    // panel.
    ASSERT_TRUE(Begin(wave));
    EnterFight(BattleType::NORMAL_BATTLE);
    OpenPanel();
  }
  // Needs the scene that Begin sets up. Tests that alter the setup or the wave call Begin
  // themselves, make their changes and come here last, so that the panel opens on the altered
  // data.
  void OpenPanel() {
    scene->resultWanted.Add([this] { ++results; });
    Open(panels::BattlePanel, {});
  }
  // Fight() gives a const view, and tests that set coins, mana or an outcome have to write. Values
  // written this way add nothing to the recorded commands, which one test counts.
  battle::BattleWorld& Rules() { return const_cast<battle::BattleWorld&>(Fight()); }

  // The point is taken at the moment of the call, so it has to be asked for again once a widget
  // has moved or gone.
  Vec2 PointOf(std::string_view name) { return ScreenBoxOf(*Find(name).GetComponent<UIWidget>()).Centre(); }
  // The path is built from the entry of the hero, not from the number of the post, and a hero must
  // be standing there.
  std::string SkillOf(int32_t post) { return Join("skillTable/", Post(post).myHero->entry); }
  Vec2 PostPoint(int32_t id) { return scene->ToScreen(Post(id).position); }
  // One frame, so that whatever is checked next has answered at once.
  void Touch(std::string_view name) {
    // Down and up both come before the frame is run, so nothing can take this for a drag.
    Input::Current().Down(0, PointOf(name));
    Input::Current().Up(0, PointOf(name));
    Frames(1);
  }
  // Leaves the finger down, with a frame after the press and another after the move. LetGo with
  // the same finger number ends the drag.
  void Pull(std::string_view name, Vec2 to, int32_t finger = 0) {
    Input::Current().Down(finger, PointOf(name));
    Frames(1);
    Input::Current().Move(finger, to);
    Frames(1);
  }
  // Moves once more before lifting, so a drag can end elsewhere than where Pull took it.
  void LetGo(Vec2 at, int32_t finger = 0) {
    Input::Current().Move(finger, at);
    Frames(1);
    Input::Current().Up(finger, at);
    Frames(1);
  }
  void Drag(std::string_view name, Vec2 to) {
    Pull(name, to);
    LetGo(to);
  }
  // One frame is one tick at normal speed, so this waits for the whole preparation and three
  // frames more. At least one hero has to stand on a post, or the button only answers with a
  // toast.
  void StartFight() {
    Touch("fight");
    Frames(battle::kPrepareTicks + 3);
    ASSERT_TRUE(Fight().IsFighting());
  }
  // Brings back the deployment with the heroes that were placed before the start, which is why
  // callers can go on to StartFight without dragging them again.
  void RestartFight() {
    scene->Do({CommandKind::Restart});
    Frames(14);  // the cards slide in
  }
  // Counts ticks of the simulation, which tells the speed: ten frames give 10 at normal speed, 20
  // at double speed and 0 in a pause.
  int32_t TicksIn(int frames) {
    const int32_t before = scene->Sim().Ticks();
    Frames(frames);
    return scene->Sim().Ticks() - before;
  }
  // Exactly one toast must have come since the last check, so an unexpected extra one fails here,
  // too. The limit of heroes goes along with each key, for texts that quote it.
  void ExpectToast(std::string_view key) {
    EXPECT_THAT(toasts.Take(), ElementsAre(TextOf(key, Fight().values.deployHeroMax)));
  }
  // Puts the question that is asked when the result is due. True means that the panel holds the
  // result back, as after a win; false lets it come at once, as after a loss.
  static bool ResultArrives() {
    return ScreenSlot<battle::BattleHud>::Call(&battle::BattleHud::HoldBackResult);
  }

  // In place of the table's own rows.
  void UseRows(std::string_view name, std::string_view csv) {
    // The table points into these until the next test loads it.
    static Arena arena;
    // A deque does not move its elements when it grows at the end, so tables that point into
    // earlier strings stay valid when a test replaces several of them.
    static std::deque<std::string> bytes;
    Table& table = *FindTable(name);
    table.Init(table.Read(bytes.emplace_back(CompileTable(table, csv)), arena));
  }

  CaughtToasts toasts;
  // Counted by the listener from OpenPanel: how often the fight has asked for its result.
  int results = 0;
};

// The whole way of a fight with fingers alone: deployment, double speed, a fourth hero,
// promotions, skills and the result.
TEST_F(BattlePanelTest, AFightIsWonByTouchesAlone) {
  OpenFight();
  // With a post chosen first, a mere touch on a card sends the hero there. The other heroes are
  // dragged.
  TapScene(Post(1).position);
  Touch(kWitch);
  EXPECT_FALSE(IsShown(kWitch));
  EXPECT_THAT(Texts("goldTransObj"), ElementsAre("140"));
  Drag(kKnight, PostPoint(2));
  Drag(kFox, PostPoint(5));
  EXPECT_THAT(Texts("heroCount"), ElementsAre("Heroes 3/4"));
  StartFight();
  Touch("gameSpeedGo");
  EXPECT_EQ(TicksIn(10), 20);

  // Each round does at most one thing and then runs 15 frames, which at double speed are 30 ticks
  // or one second of the fight. The bound of 300 ends the loop should the fight never finish.
  for (int second = 0; second < 300 && !Fight().IsEnd(); ++second) {
    // The order sets what the coins go to: the monk comes first, and no promotion is bought while
    // his card is still shown. Skills get the rounds in which neither is possible.
    if (Fight().posts->CanSendInHero()) {
      Drag(kMonk, PostPoint(7));
    } else if (IsShown("heroLevelUpTipObj") && !IsShown(kMonk)) {
      Touch("heroLevelUpTipObj");
      Frames(9);
      // The badge opens the menu of the hero, and nine frames let it appear. The button may be
      // missing by then, so it is looked for before the touch.
      if (IsShown("heroLevelUp")) Touch("heroLevelUp");
    } else if (IsShown(SkillOf(1) + "/canCastEffect") && !Fight().monsterList.empty()) {
      Drag(SkillOf(1), scene->ToScreen(Fight().monsterList.front()->position));
    }
    Frames(15);
  }
  ASSERT_TRUE(Fight().outcome.isWin);
  EXPECT_EQ(Fight().posts->HeroNumOnTower(), 4);
  EXPECT_GT(Fight().record->upLvNum, 0);
  EXPECT_GT(Fight().record->SkillNum(), 0);
  // The fight ran at double speed, and its end must put the clock back to normal.
  EXPECT_EQ(World::Current().Clock().scale, 1);

  // The result is held back at first. No tap follows, so it has to come by itself within the 90
  // frames, and only once.
  EXPECT_TRUE(ResultArrives());
  Frames(90);
  EXPECT_EQ(results, 1);
}

TEST_F(BattlePanelTest, TheBadgeOfAPromotionMakesRoomForASkillsTotal) {
  OpenFight();
  Drag(kKnight, PostPoint(1));
  StartFight();
  // Enough coins for a promotion, without which there would be no badge to hide.
  Rules().values.heroRes = 500;
  Frames(3);
  ASSERT_TRUE(IsShown("heroLevelUpTipObj"));
  const Vec2 badge = scene->ToScreen(Post(1).myHero->Head()) + Vec2{-50, -10};
  // The event takes a place on the ground, so the wanted point on the screen is turned back into
  // one. The offset of 40 and 34 puts the number close enough to the badge to collide with it;
  // value() throws if the point misses the ground.
  Rules().Emit({.kind = battle::EventKind::SkillTotalDamage,
                .value = 300,
                .position = scene->ToGround(badge + Vec2{40, 34}).value()});
  Frames(3);
  EXPECT_FALSE(IsShown("heroLevelUpTipObj"));
  Frames(60);
  EXPECT_TRUE(IsShown("heroLevelUpTipObj"));
}

// Goes through the refusals one by one. Before each step everything else is in order, so that the
// toast can have one reason only.
TEST_F(BattlePanelTest, ThePlayerHearsWhyAHeroStaysOut) {
  OpenFight();
  Touch(kKnight);
  ExpectToast("BattleHud_ChoosePost");
  Tap("fight");
  ExpectToast("NoneHeroONTower");

  Drag(kKnight, PostPoint(1));
  Drag(kFox, PostPoint(1));
  ExpectToast("hero_already_in");
  // The fox costs 70. One coin less is refused, and exactly 70 is enough, so the last coin may be
  // spent.
  Rules().values.heroRes = 69;
  Drag(kFox, PostPoint(2));
  ExpectToast("hero_no_enough_resource");
  Rules().values.heroRes = 70;
  Drag(kFox, PostPoint(2));
  EXPECT_TRUE(Post(2).myHero);
  // Plenty of coins and two heroes already standing leave the limit of two as the reason. No post
  // is chosen either, so this also shows that the limit is named before the missing post.
  Rules().values.heroRes = 500;
  Rules().values.deployHeroMax = 2;
  Touch(kMonk);
  ExpectToast("hero_battle_limit01");

  StartFight();
  // A hero sold during the fight has to rest: the card counts down from 5 seconds, and 150 frames
  // at 30 a second are just that time.
  TapScene(Post(2).position);
  Frames(9);
  Touch("heroSell/word");
  EXPECT_THAT(Texts(kFox), Contains("5"));
  Touch(kFox);
  ExpectToast("heroCDtips");
  Frames(150);
  Drag(kFox, PostPoint(3));
  EXPECT_TRUE(Post(3).myHero);
}

// A drag can end without a cast in several ways, and each must give the fight its full speed back
// and leave the mana alone.
TEST_F(BattlePanelTest, AimingSlowsTheFightUntilTheDragEndsInAnyWay) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  // Both points are fixed here, while the hero still stands and the button can be found.
  const Vec2 field = PostPoint(2), button = PointOf(SkillOf(1));
  const std::pair<const char*, std::function<void()>> endings[] = {
      {"back on the bar", [&] { LetGo(button); }},
      {"over the mana", [&] { LetGo(PointOf("manaRoom")); }},
      {"focus lost",
       [&] {
         // Losing the focus pauses the fight as well, so the finger is lifted during the pause and
         // the fight is then continued by hand.
         AppEvents::Current().focused(false);
         LetGo(field);
         Tap("continue");
       }},
      {"hero gone",
       [&] {
         // This ending has to stay the last one, since the next round would look for the skill of
         // a hero who has left.
         scene->Do({.kind = CommandKind::SellHero, .post = 1});
         Frames(2);
       }},
  };
  for (const auto& [name, end] : endings) {
    SCOPED_TRACE(name);
    Pull(SkillOf(1), field);
    // Aiming lets the fight run at a fifth of its speed: 20 frames give about 4 ticks, with one
    // more or less depending on how the fractions fall.
    EXPECT_NEAR(TicksIn(20), 4, 1);
    end();
    Pass(0.5);
    EXPECT_EQ(TicksIn(20), 20);
    EXPECT_GE(Fight().CurrentMana(), 300000);
  }
  EXPECT_FALSE(IsShown("cancleSkillObj"));
}

// Tries both directions, since the hero who leaves may stand at a lower or a higher post than the
// one who aims. The slow speed must last through the sale, and the release must still cast.
TEST_F(BattlePanelTest, AnAimGoesOnWhenAnotherHeroLeaves) {
  OpenFight();
  for (const auto& [aiming, leaving] : {std::pair(1, 3), {3, 1}}) {
    SCOPED_TRACE(aiming);
    // Hero 0 goes to post 1 and hero 2 to post 3, so both posts of each pair are taken.
    for (const int32_t hero : {0, 2})
      scene->Do({.kind = CommandKind::SendHero, .post = 1 + hero, .hero = hero});
    StartFight();
    Pull(SkillOf(aiming), PostPoint(2));
    scene->Do({.kind = CommandKind::SellHero, .post = leaving});
    Frames(2);
    EXPECT_NEAR(TicksIn(20), 4, 1);
    LetGo(PostPoint(2));
    Pass(0.5);
    EXPECT_EQ(TicksIn(20), 20);
    // A running cooldown proves that the skill was cast, not merely that the aim ended.
    EXPECT_GT(Post(aiming).myHero->skillAI->skill1->CDTime, 0);
    RestartFight();
  }
}

TEST_F(BattlePanelTest, EachPartOfATipTellsItsOwnSkill) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  const battle::HeroAI& witch = *Post(1).myHero;
  // The second of the three icons is 0, so that part is left out of the tip. The third must still
  // tell of passiveSkill2 and not move up to passiveSkill1. The descriptions are empty, which
  // leaves the texts to the skills themselves.
  UseRows("SkillPveTipsTemplateVO", Join("heroID,icon1,skillDesc1,icon2,skillDesc2,icon3,skillDesc3\n",
                                         witch.heroTemp->baseheroID, ",3031,,0,,3053,\n"));
  // Both are dereferenced below, so a hero without them must stop the test here.
  ASSERT_TRUE(witch.skillAI->passiveSkill1 && witch.skillAI->passiveSkill2);
  Touch(SkillOf(1));
  const auto text_of = [](const battle::SkillManager& skill) { return TextOf(skill.skillTemp->descId); };
  EXPECT_THAT(Texts("skillTip"), Contains(text_of(*witch.skillAI->passiveSkill2)));
  EXPECT_THAT(Texts("skillTip"), Not(Contains(text_of(*witch.skillAI->passiveSkill1))));
}

TEST_F(BattlePanelTest, ADraggedCardWhoseHeroIsSentMeanwhileLetsGo) {
  // This is the entry in the team and not the place among the cards: the knight's card is number
  // 0.
  constexpr int32_t kKnightsEntry = 1;
  OpenFight();
  Pull(kKnight, PostPoint(2));
  ASSERT_TRUE(IsShown("DragModel"));
  // The hero goes to another post while the finger still holds the card, so the release over post
  // 2 has nobody left to send.
  scene->Do({.kind = CommandKind::SendHero, .post = 5, .hero = kKnightsEntry});
  Frames(2);
  LetGo(PostPoint(2));
  // Selling him brings the card back, and it must come without the model from the interrupted
  // drag.
  scene->Do({.kind = CommandKind::SellHero, .post = 5});
  Frames(2);
  EXPECT_TRUE(IsShown(kKnight));
  EXPECT_FALSE(IsShown("DragModel"));
}

TEST_F(BattlePanelTest, OneFingerAimsAndARefusedSkillSaysWhy) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  Drag(kFox, PostPoint(3));
  StartFight();
  // An empty store of mana is refused in two places: a drag answers with a toast, a touch writes
  // the reason into the tip.
  Rules().values.curMana = 0;
  Drag(SkillOf(1), PostPoint(2));
  ExpectToast("Battle_NotEnoughMana");
  Touch(SkillOf(1));
  EXPECT_THAT(Texts("skillTip"), Contains(TextOf("Battle_NotEnoughMana")));
  TapScene(Post(2).position + Vec3(0, 0, 150));  // the bare field
  Frames(1);
  EXPECT_FALSE(IsShown("skillTip"));

  Rules().values.curMana = Rules().values.maxMana;
  // Half a second is 15 frames, the wait below, after which both heroes can cast again. The mana
  // is full, so being dizzy is the only reason left.
  Post(1).myHero->dizzyFor = Post(3).myHero->dizzyFor = 0.5f;
  Drag(SkillOf(1), PostPoint(2));
  ExpectToast("PVE_Dizzy_HeroSkill");
  Frames(15);

  // The second finger pulls another skill while the first one is aiming, and both are let go over
  // the field. Only one cast may come of it.
  Pull(SkillOf(1), PostPoint(2));
  Pull(SkillOf(3), PostPoint(4), 1);
  LetGo(PostPoint(4), 1);
  LetGo(PostPoint(2));
  const battle::Command cast = scene->Sim().Commands().back().command;
  // The drags refused above are not in the list, so a refusal must never reach the simulation as a
  // command.
  EXPECT_EQ(scene->Sim().Commands().size(), 4u);  // two heroes, the start, one cast
  EXPECT_GT(Post(cast.post).myHero->skillAI->skill1->CDTime, 0);
  Frames(45);
  // The refusal shows that the skill of post 1 is the one that was cast, and so that the first
  // finger kept the aim.
  Drag(SkillOf(1), PostPoint(2));
  ExpectToast("Battle_SkillCoolingDown");
}

TEST_F(BattlePanelTest, ARestartFromThePauseLeavesNothingBehind) {
  OpenFight(10110);  // with a boss
  Drag(kWitch, PostPoint(1));
  // Every text shown after the hero was placed. The same list has to come back after the restart,
  // so a leftover tip, figure or menu would show up in the comparison.
  const std::vector<std::string> deployment = Texts();
  StartFight();
  Touch("gameSpeedGo");
  Frames(200);
  Touch(SkillOf(1));
  Tap("pauseGameGo");
  EXPECT_EQ(TicksIn(10), 0);
  Tap("continue");
  EXPECT_EQ(TicksIn(10), 20);
  Tap("pauseGameGo");
  Tap("restart");
  Pass(0.5);
  // Ticks are counted during the deployment, too, and there they run at normal speed although
  // double speed was chosen before.
  EXPECT_EQ(TicksIn(10), 10);
  EXPECT_EQ(Texts(), deployment);
}

TEST_F(BattlePanelTest, ANewFoeIsIntroducedUntilThePlayerHasReadOfIt) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  const auto is_announced = [&] {
    StartFight();
    // The arrival is reported by hand, so the test need not wait for the wave that brings this
    // foe.
    Rules().Emit({.kind = EventKind::MonsterCreated, .id = Fight().waveData.newMonsterID.front()});
    Frames(2);
    return IsShown("tutorialMonsterBtn");
  };
  EXPECT_TRUE(is_announced());
  RestartFight();
  // The first announcement was not tapped, so it comes again. Only opening and closing the
  // description ends it for later fights.
  EXPECT_TRUE(is_announced());
  Tap("tutorialMonsterBtn");
  Tap("MonsterTutorial/closeButton");
  RestartFight();
  EXPECT_FALSE(is_announced());
}

TEST_F(BattlePanelTest, AClubFightPausesInsideItsPanel) {
  RecordedScenes scenes;
  OpenFight();
  GameStateManager& states = GameStateManager::Instance();
  const GameState before = states.GetCurState();
  // This state outlives the test, so the old one is kept above and put back below.
  states.SetCurState(GameState::GS_CLUB_PVE);
  Drag(kWitch, PostPoint(1));
  // The order matters: leaving ends the fight, so it comes last. After the restart the fight is in
  // its deployment again and is started anew at the top of the loop.
  for (const std::string_view way_on : {"clubContinue", "clubRestart", "clubLeave"}) {
    SCOPED_TRACE(way_on);
    if (!Fight().IsFighting()) StartFight();
    Tap("pauseGameGo");
    EXPECT_EQ(TicksIn(10), 0);
    Tap(way_on);
    EXPECT_FALSE(IsShown("clubFbPausePanel"));
    EXPECT_FALSE(World::Current().pauses.Held());
  }
  states.SetCurState(before);
  EXPECT_TRUE(Fight().IsEnd());
  EXPECT_THAT(scenes.started, ElementsAre(SceneStart::LevelMap)) << "where this one was begun";
}

TEST_F(BattlePanelTest, InTheClubsDungeonAHeroHasItsMembersName) {
  ASSERT_TRUE(Begin(10103));
  EnterFight(BattleType::CLUB_BATTLE);
  ClubBattleDataCenter::State().fightLevel = 1;
  // The name is filed under the key of the role before the panel opens, so it is there when the
  // hero gets his title.
  ClubBattleDataCenter::CreateHeroHelpInfo(Fight().setup.roleKey)->roleName = "Mira";
  OpenPanel();
  Drag(kWitch, PostPoint(1));
  Rules().values.heroRes = 0;  // or a badge takes its place
  Frames(1);
  EXPECT_THAT(Texts("heroTitleParent"), Contains("Mira"));
}

TEST_F(BattlePanelTest, AHeroSpeaksWhenThePlayerSendsIt) {
  OpenFight();
  Drag(kKnight, PostPoint(1));
  Frames(40);  // the bubble waits for a second
  EXPECT_THAT(Texts("bubbles"),
              ElementsAre(AnyOf(TextOf("hero_knight_says_1"), TextOf("hero_knight_says_2"))));
  // The pause lasts as long as this token lives, here until the end of the test.
  const PauseToken pause = PauseGame();
  Frames(1);
  EXPECT_FALSE(IsShown("bubbles")) << "covers what the guide points at";
}

TEST_F(BattlePanelTest, APromotedHeroShowsItsNewRangeForAMoment) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  Rules().values.heroRes = 500;
  // A tap on the post opens the menu of the hero, and nine frames let it come up before its button
  // is touched.
  TapScene(Post(1).position);
  Frames(9);
  Touch("heroLevelUp/word");
  EXPECT_FALSE(IsShown("heroLevelUp"));
  Frames(50);
  // The post stays chosen after the menu has closed, as this keeps the range in sight. Fifteen
  // frames later the choice must be gone.
  EXPECT_EQ(scene->SelectedPost(), 1);
  Frames(15);
  EXPECT_EQ(scene->SelectedPost(), std::nullopt);
}

TEST_F(BattlePanelTest, AGuardMovesOnlyWhileItsMenuOrTheHintIsShown) {
  OpenFight();
  Drag(kKnight, PostPoint(2));
  Rules().values.heroRes = 500;
  // Taps beside the post and tells whether the guard got a new place. The offsets differ from one
  // call to the next, so a move cannot go unnoticed because the guard was there already.
  const auto tap_moves = [&](Vec3 beside) {
    const Vec3 before = Post(2).myHero->guardPosition;
    TapScene(Post(2).position + beside);
    return !(Post(2).myHero->guardPosition == before);
  };
  const auto open_menu = [&] {
    scene->SelectPost(2);
    Frames(9);
  };
  open_menu();
  EXPECT_TRUE(tap_moves({-160, 0, 110}));
  open_menu();
  Touch("heroSetGuardPos/word");
  EXPECT_TRUE(tap_moves({-150, 0, 90}));
  open_menu();
  // A promotion closes the menu but keeps the post chosen for a moment, so a chosen post alone
  // must not let the tap move the guard.
  Touch("heroLevelUp");
  EXPECT_FALSE(tap_moves({-160, 0, 110}));
}

// Heroes beside all of them can be promoted, and one waits for a new place to guard.
TEST_F(BattlePanelTest, EveryChestIsOpenedByATapOnItsPicture) {
  OpenFight(10273);
  const int32_t heroes = Fight().values.deployHeroMax;
  constexpr int32_t kMelee = 1;  // in the sample team
  Rules().values.heroRes = 5000;
  // The places of the opened chests, gathered over both rounds. A place opened twice counts once,
  // so the size at the end can be compared with the number of marks in the level.
  std::set<std::pair<float, float>> marks;
  // Two deployments, so that chests out of reach in one round can be opened in the other. Each
  // list must have at least as many posts as the limit of heroes, since it is indexed by hero.
  for (const auto& posts : {std::vector{2, 9, 4, 1, 8, 3}, {5, 7, 6, 4, 1, 9}}) {
    if (!marks.empty()) RestartFight();
    // The restart puts the heroes of the first round back on their posts, so these are cleared
    // before the second deployment.
    for (const battle::TowerCtrl& post : Fight().posts->Towers())
      if (post.myHero) scene->Do({.kind = CommandKind::SellHero, .post = post.towerID});
    Rules().values.heroRes = 5000;
    for (int32_t hero = 0; hero < heroes; ++hero)
      ASSERT_EQ(scene->Do({.kind = CommandKind::SendHero, .post = posts[hero], .hero = hero}), Refusal::None);
    StartFight();
    for (int second = 0; second < 60 && Fight().IsFighting(); ++second) {
      Frames(30);
      Rules().values.heroRes = 5000;
      for (const battle::ActorAIBase* box : battle::ActorList(Fight().objectList)) {
        if (!box->AcceptsClick()) continue;
        // Choosing the post of the melee hero makes a guard wait for a place, so the tap on the
        // chest has a rival and must still open it.
        scene->SelectPost(Fight().posts->Heroes()[kMelee].actor->towerID);
        Frames(1);
        const int32_t score = Fight().boxScore;
        TapScene(box->position + Vec3(0, 30, 0));
        EXPECT_GT(Fight().boxScore, score) << box->position.x << ", " << box->position.z;
        marks.insert({box->position.x, box->position.z});
        // One chest a second. The loop does not go on over a list that the tap may have changed.
        break;
      }
    }
  }
  EXPECT_EQ(marks.size(), Fight().setup.level.boxMarks.size());
}

TEST_F(BattlePanelTest, AReadyShrineIsUsedWhileAGuardWaitsForItsPlace) {
  OpenFight(10373);
  Drag(kKnight, PostPoint(1));
  StartFight();
  const battle::ActorAIBase& shrine = *Fight().objectList.front();
  ASSERT_TRUE(shrine.AcceptsClick());
  // With the knight chosen, the tap could also be taken as a new place for him. The shrine must
  // win, which shows in its accepting no further click.
  scene->SelectPost(1);
  Frames(1);
  TapScene(shrine.position + Vec3(0, 40, 0));
  EXPECT_FALSE(shrine.AcceptsClick());
}

TEST_F(BattlePanelTest, TheChosenSpeedShowsFromTheStart) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  Touch("gameSpeedGo");
  RestartFight();
  // Only touched, since StartFight would run past the preparation, which is what this test looks
  // at.
  Touch("fight");
  while (!IsShown("gameSpeed")) Frames(1);
  EXPECT_THAT(Texts("gameSpeed"), ElementsAre("×2"));
  // During the preparation the label already says ×2 while five frames still give five ticks.
  // Double speed sets in with the fight.
  EXPECT_EQ(TicksIn(5), 5);
  while (!Fight().IsFighting()) Frames(1);
  EXPECT_EQ(TicksIn(5), 10);
}

TEST_F(BattlePanelTest, AFightThatIsLeftBeforeItBeginsWaits) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  // The player who comes back in time finds no pause after the preparation, the one who stays away
  // does. That case is last, because its pause is held until the tap on continue.
  for (const bool comes_back : {true, false}) {
    Touch("fight");
    AppEvents::Current().focused(false);
    if (comes_back) AppEvents::Current().focused(true);
    Frames(battle::kPrepareTicks + 60);
    EXPECT_EQ(World::Current().pauses.Held(), !comes_back);
    if (comes_back) RestartFight();
  }
  Tap("continue");
}

TEST_F(BattlePanelTest, AFightThatIsLeftInALessonWaitsAfterIt) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  PauseToken lesson = PauseGame();
  AppEvents::Current().focused(false);
  Frames(2);
  // Gives back the pause of the lesson. The one for the lost focus must have been kept beside it
  // and hold the fight from here on.
  lesson = nullptr;
  Frames(60);
  EXPECT_TRUE(World::Current().pauses.Held());
  Tap("continue");
}

TEST_F(BattlePanelTest, WaysToGrowAreOfferedWhereTheyHelp) {
  const struct {
    BattleType type;
    bool has_team, shows_ways, shows_line_up;
  } cases[] = {{BattleType::NORMAL_BATTLE, false, true, true},
               {BattleType::DAILY_BATTLE, true, true, false},
               {BattleType::WARHIGHEST_BATTLE, false, false, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.type));
    ASSERT_TRUE(Begin(10103));
    PrepareFight({.type = c.type});
    // Prepared a second time, now with a team of its own, in which case the way to the line-up is
    // not offered.
    if (c.has_team) PrepareFight({.type = c.type, .team = {MakeShared<ArenaEmbattleInfo>()}});
    OpenPanel();
    Tap("helpBtn/caption");
    EXPECT_EQ(IsShown("objAppstoreHide"), c.shows_ways);
    EXPECT_EQ(IsShown("formationBtn"), c.shows_line_up);
    Close(panels::BattlePanel);
    // The next case begins a fight of its own, so the old scene must be gone at once and not at
    // the end of a frame.
    scene->node().DestroyNow();
  }
}

TEST_F(BattlePanelTest, AWayThatIsClosedLeavesThePlayerAtTheFight) {
  OpenFight();
  // A debt of diamonds closes the way to recruiting. The check has to come before the fight is
  // ended, or the player would lose it for nothing.
  RoleDataCenter::Resources().diamond = -30;
  Tap("helpBtn");
  Tap("recruitBtn");
  ExpectToast("diamondNegativeNumber1");
  EXPECT_FALSE(Fight().IsEnd());
}

TEST_F(BattlePanelTest, EveryWayOutEndsTheFightFirst) {
  RecordedScenes scenes;
  OpenFight();
  // During the deployment this button leaves at once. In the running fight below, the way out
  // leads through the pause, which must be released as well.
  Tap("closeBtn/caption");
  EXPECT_TRUE(Fight().IsEnd());

  RestartFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  Find("UIBattlePanel").GetComponent<UIPanelCtrlBase>()->CloseClick();  // the back key
  Tap("mainBackBtn");
  EXPECT_TRUE(Fight().IsEnd());
  EXPECT_FALSE(World::Current().pauses.Held());
  EXPECT_THAT(scenes.started, ElementsAre(SceneStart::LevelMap, SceneStart::LevelMap));
}

TEST_F(BattlePanelTest, TheSkullCallsTheFightAndThenTheNextWave) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  Tap("callWave");
  EXPECT_TRUE(Fight().IsStarting());
  while (!Fight().waveSpawn->IsInInterval()) Frames(1);
  const int32_t coins = Fight().values.heroRes;
  Touch("callWave");
  // The touch runs a single frame, so a gain of more than 20 is the reward for calling early and
  // not the usual income.
  EXPECT_GT(Fight().values.heroRes, coins + 20);
  EXPECT_FALSE(IsShown("callWave"));
  EXPECT_THAT(Texts("labelWaveNumber"), ElementsAre(testing::StartsWith("Wave 2")));
}

TEST_F(BattlePanelTest, AWinWaitsForATapAndALossDoesNot) {
  OpenFight();
  Drag(kWitch, PostPoint(1));
  StartFight();
  Rules().WinLose(false);
  Frames(2);
  // Nothing but this text may be left on the screen after a loss.
  EXPECT_THAT(Texts(), ElementsAre(TextOf("BattleHud_Lost")));
  EXPECT_FALSE(ResultArrives());

  RestartFight();
  StartFight();
  Rules().WinLose(true);
  Frames(2);
  EXPECT_TRUE(ResultArrives());
  Tap("topHeroes");
  // The win of the first test goes on by itself within 90 frames. Here 120 go by, and the open
  // ranking must keep it waiting.
  Frames(120);
  Tap("PVEDamageRankFirstPanel/closeButton");
  EXPECT_EQ(results, 0);
  Tap("ending");
  EXPECT_EQ(results, 1);
  // The tap has already asked for the result, and the waiting must not ask a second time.
  Frames(120);
  EXPECT_EQ(results, 1);
}

TEST_F(BattlePanelTest, ABoxLevelCountsDownWhenTheBallLands) {
  ASSERT_TRUE(Begin(10103));
  auto& wave = const_cast<BattleNormalSetVO&>(Fight().waveData);
  // Changed before the panel opens. In a box level npcLv is the number of boxes to collect, so the
  // count starts at 50.
  wave.isXtreme = static_cast<int32_t>(BattleXtreme::BOX);
  wave.npcLv = 50;
  Rules().limitTime = 96;
  OpenPanel();
  Drag(kWitch, PostPoint(1));
  StartFight();
  EXPECT_THAT(Texts("levelPanel"), ElementsAre(TextOf("box_level_target_des")));
  Rules().ObtainBox(*Post(1).myHero, 20);
  // Ten frames before the ball lands the old number still stands; twelve more frames take it two
  // past the landing, and 50 less 20 gives 30.
  Frames(battle::kBallTicks - 10);
  EXPECT_THAT(Texts("levelPanel"), ElementsAre("50 / 50", "1:34"));
  Frames(12);
  EXPECT_THAT(Texts("daily_Score"), ElementsAre("30 / 50"));
}

TEST_F(BattlePanelTest, AnEscortTellsWhomToProtectAndHowHeIs) {
  OpenFight(10373);  // which escorts somebody
  Drag(kWitch, PostPoint(1));
  StartFight();
  EXPECT_THAT(Texts("levelPanel"), ElementsAre(TextOf("escort_level_target_des")));
  // Half of the full health, so he must not have been hurt before this line.
  Fight().npcAI->actorInfo.curHp /= 2;
  Frames(2);
  EXPECT_THAT(Texts("daily_Score"), ElementsAre("50%"));
}

TEST_F(BattlePanelTest, ADailyBattleShowsTheMonstersLeftAndTheRewardSoFar) {
  // The reward is 10 for every 2 points, and only whole steps count: 7 points make 3 steps and so
  // 30, 10 points make 5 steps and so 50.
  UseRows("DailyInstanceTemplateVO", "ID,battleID,rewardType,rewardIcon,monsterIcon\n1,10103,7,2001,6001\n");
  UseRows("RewardTemplateVO", "ID,rewardValues,itemNum\n7,2,10\n");
  ASSERT_TRUE(Begin(10103));
  const_cast<battle::BattleSetup&>(Fight().setup).battleType = BattleType::DAILY_BATTLE;
  const_cast<BattleNormalSetVO&>(Fight().waveData).gameMode =
      static_cast<int32_t>(EBattleGameMode::DAILY_SILVER);
  OpenPanel();
  Drag(kWitch, PostPoint(1));
  StartFight();
  const int32_t total = Fight().waveSpawn->GetTotalScoreMonster();
  ASSERT_GT(total, 7);
  // Here the id carries the points that have been earned, which appear once the ball has flown.
  Rules().Emit({.kind = EventKind::EnemyKilled, .id = 7});
  Frames(battle::kBallTicks + 2);
  EXPECT_THAT(Texts("levelPanel"), ElementsAre(Join(total - 7, " / ", total), "30"));

  // Those who lie there count, too, since the fight may end before they are gone.
  constexpr int32_t kGoblin = 2002, kScore = 2;
  // Five dead goblins at 2 points each make 10. They stand in place of the 7 from the event and
  // are not added to it.
  Rules().record->GetMonster(kGoblin)->reportActor->dieCount += 5;
  Frames(1);
  EXPECT_THAT(Texts("levelPanel"), ElementsAre(Join(total - 5 * kScore, " / ", total), "50"));
}

TEST_F(BattlePanelTest, ATrialEndsWithWhatItsFiguresShow) {
  constexpr int32_t kTrial = 1000101, kWorthOfAPoint = 75;
  ASSERT_TRUE(Begin(kTrial));
  const_cast<battle::BattleSetup&>(Fight().setup).battleType = BattleType::DAILY_BATTLE;
  EnterFight(BattleType::DAILY_BATTLE);
  OpenPanel();
  scene->PlayAutomatically();
  std::vector<std::string> last;
  while (!Fight().IsEnd()) {
    // The figures are gone when the fight is over, so the last ones seen are kept from frame to
    // frame.
    if (IsShown("figures")) last = Texts("levelPanel");
    Frames(1);
  }
  const int32_t total = Fight().waveSpawn->GetTotalScoreMonster(), points = Fight().outcome.dailyValue;
  // Some foes must be worth more than one point here, or the test could not tell points from
  // kills.
  EXPECT_GT(points, Fight().enemyKilledNum);
  EXPECT_THAT(last, Contains(Join(total - points, " / ", total)));
  EXPECT_THAT(last, Contains(Format("{0:N0}", points * kWorthOfAPoint)));
  EXPECT_THAT(Texts(), Contains(TextOf("BattleHud_TrialOver")));
}

TEST_F(BattlePanelTest, TheStatueBannerShowsOneSideAndClosesByItself) {
  UseRows("SkillTemplateVO", "skillId,iconId,nameId,statue\n5,3001,BattleHud_Fight,9\n");
  UseRows("statueTemplateVO", "id,texture\n9,1001\n");
  constexpr int32_t kSkill = 5;
  constexpr bool kOwnSide = false;
  constexpr float kSeconds = 2;
  // The second argument picks the side, and false fills the root of the enemy. Two seconds are the
  // 60 frames that are run below.
  Open(panels::StatueBattleStartSkillPanel, {kSkill, kOwnSide, kSeconds});
  EXPECT_THAT(Texts("enemyRoot"), ElementsAre("Fight"));
  EXPECT_FALSE(IsShown("myRoot"));
  Frames(60);
  EXPECT_FALSE(IsOpen(panels::StatueBattleStartSkillPanel));
}

TEST_F(BattlePanelTest, FramesInWhichNoLabelChangesAllocateNothing) {
  OpenFight(10110);
  Drag(kWitch, PostPoint(1));
  Drag(kKnight, PostPoint(2));
  StartFight();
  TapScene(Post(2).position);
  Touch(SkillOf(1));
  // Refreshed by hand, so that the simulation's growing pools and the sounds are not counted.
  auto& panel = *Find("UIBattlePanel").GetComponent<UIPanelCtrlBase>();
  // A disabled panel is not refreshed by Frames, so the call below is the only refresh, and the
  // count around it holds nothing else.
  panel.SetEnabled(false);
  const std::vector<UILabel*> labels = panel.node().GetComponentsInChildren<UILabel>(Inactive::Include);
  // Building this string allocates, so it is called before the first count and after the last one,
  // never between them.
  const auto written = [&] {
    std::string all;
    for (const UILabel* label : labels) all += label->Text();
    return all;
  };
  int quiet = 0, allocating = 0;
  for (int frame = 0; frame < 1500; ++frame) {
    Frames(1);
    const std::string texts = written();
    const size_t before = Allocations();
    panel.OnLateUpdate();
    const bool allocated = Allocations() != before;
    // A label that gets a new text may allocate, so such frames are left out.
    if (written() != texts) continue;
    ++quiet;
    allocating += allocated;
  }
  // Makes sure that enough frames were judged, since a panel that changes all the time would pass
  // the next check without being tested.
  EXPECT_GT(quiet, 1200);
  EXPECT_EQ(allocating, 0);
}

TEST_F(BattlePanelTest, ARunningFightAsksForNoMemoryAfterItsFirstSecond) {
  OpenFight(10110);
  scene->PlayAutomatically();
  int frames = 0;
  std::vector<int> allocating;
  while (!Fight().IsEnd() && frames < 6000) {
    const size_t before = Allocations();
    Frames(1);
    const bool allocated = Allocations() != before;
    // Loading and warming up fall into the first second, and the frame that ends the fight is not
    // part of the running fight either.
    if (Fight().BattleTime() < 1 || Fight().IsEnd()) continue;
    ++frames;
    // The list may allocate when it grows, but this falls after the count of this frame and before
    // that of the next.
    if (allocated) allocating.push_back(frames);
  }
  EXPECT_GT(frames, 1500);
  // The idle earnings grow once a minute, and a boss arrives among sparks and speaks.
  EXPECT_LE(allocating.size(), 5u) << testing::PrintToString(allocating);
}

TEST_F(BattlePanelTest, EqualDamageKeepsItsOrderAndTheLimitCutsTheRanking) {
  // The first and the last hero tie at 40 and must keep this order. The limit of three drops the
  // one without damage.
  const battle::HeroDamage heroes[] = {{1, 10093, 40}, {2, 10182, 90}, {3, 10052, 0}, {4, 10153, 40}};
  results::OpenDamageRank(heroes, 3);
  Settle();
  Frames(45);
  std::vector<std::string> texts = Texts("rankGrid");
  // Places have one digit, so texts shorter than two characters are dropped. The damages above
  // need two digits for that reason.
  std::erase_if(texts, [](const std::string& text) { return text.size() < 2; });  // the places
  EXPECT_THAT(texts, ElementsAre("Sorrel", "90", "Gerwin", "40", "Hesper", "40"));
}

}  // namespace
}  // namespace game::battle_hud
