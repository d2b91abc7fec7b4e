/*
 * Plays or fakes the end of a fight and checks the result panels: the rewards and best hero of a
 * victory, the advice after a defeat, the music, and the scene to which the buttons lead. Some
 * tests run a real battle from the formation screen to its end, after changing values in the
 * simulated world to force an outcome. Others open a panel with a made-up message through Show.
 * The order matters in both: the world or the prepared fight must be in place before the panel
 * opens, because the panel reads from them.
 */
#include "app/back_key.h"
#include "battle/sim/actors/hero.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/formation/common_formation.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "engine/scene/template.h"
#include "enums/battle.h"
#include "features/formation/public/formation.h"
#include "features/results/public/star_gain.h"
#include "features/results/result_rules.h"
#include "framework/ui_context.h"
#include "panels/DoubleTowerBattleResultPanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/OperationHitPlannnerResultPanel.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/PvpAirfightResultPanel.h"
#include "panels/ReconnectPanel.h"
#include "panels/UICrossAllianceBattleJiesuanPanel.h"
#include "panels/UIEquipListPanel.h"
#include "panels/UILogPanel.h"
#include "panels/WorldBossResultPanel.h"
#include "shell/audio_manager.h"
#include "shell/game_content.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/fight_test.h"
#include "tables/rows/role.h"
#include "tables/rows/waves.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/players/level_progress.h"
#include "widgets/stage/model.h"

namespace game::results {
namespace {

using testing::AnyOf;
using testing::Contains;

// A wave's number is that of its level and its place there: 10103 is the third of level 101.
class ResultTest : public FightTest {
 protected:
  // The usual fight of these tests; back names the scene to which its result returns.
  inline static const Fight kCampaign{.type = BattleType::NORMAL_BATTLE,
                                      .back = {.scene = SceneStart::LevelMap}};

  // Records where the game is sent, and stays.
  struct Scenes : ScenePort {
    // As Start does nothing but note the request, the panel stays open and a test can go on
    // tapping after it.
    void Start(const SceneRequest& request) override { started.push_back(request); }
    std::vector<SceneRequest> started;
  };

  // Opens the panel of a campaign fight without playing one. No stars mean a defeat, one or more a
  // victory. The wave goes into the message and into GameStateManager alike, so that the two
  // agree.
  void Show(int32_t wave, int32_t stars, const Fight& fight = kCampaign) {
    const auto end = MakeShared<GC_War_End_Msg>();
    end->win = stars > 0;
    end->star = stars;
    end->waveId = GameStateManager::Instance().WaveID = wave;
    PrepareFight(fight);
    Open(panels::FbJieSuanUIpanel, {end});
  }
  void EnterFight(int32_t wave) {
    // Takes the player's way through the formation screen. The start message is sent from onSaved,
    // that is, once ConfirmTeam has saved the team, and the wave is captured by value for that
    // later call.
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved = [wave] { WarCGMessage::CG_War_Start(0, wave, 1); },
                     .wave = wave});
    ConfirmTeam();
  }

  // Brings a single hero onto the field of wave 10103 and starts the fight. The returned world is
  // the live one of the simulation, so what a test writes into it takes effect from the next tick
  // on.
  battle::BattleWorld& BeginFightWithOneHero() {
    EnterFight(10103);
    battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
    // The scene needs some frames until heroes can be placed; commands sent before that would come
    // too early. The limit of 100 rounds keeps a broken start from hanging the test.
    for (int i = 0; i < 100 && !scene.Sim().World().IsFormation(); ++i) Frames(10);
    scene.Do({.kind = battle::CommandKind::SendHero, .post = 8, .hero = 0});
    scene.Do({battle::CommandKind::StartFight});
    Main::SetGameSpeed(4);
    // Sim hands out its world as const; the cast lets tests bend its values.
    return const_cast<battle::BattleWorld&>(scene.Sim().World());
  }

  void AwaitDefeat() {
    // Settle runs in each round because the panel waits for the server's answer to the report. If
    // no defeat comes within 1000 rounds, the loop just ends and the caller's expectation on
    // losePanel fails.
    for (int i = 0; i < 1000 && !IsShown("losePanel"); ++i) {
      Frames(10);
      Settle();
    }
  }
};

TEST_F(ResultTest, AWonFightShowsItsRewardsAndBestHeroAndIsRemembered) {
  EnterFight(10103);
  PlayFight();
  EXPECT_THAT(Texts("winPanel"),
              testing::IsSupersetOf({"Stage cleared", "1,900", "Hero of the fight", "Lv.13"}));
  EXPECT_EQ(RoleDataCenter::GetLevel(), 13);
  // The fight was on 10103, but the placement is asked for 10104: the posts have to be remembered
  // for the wave that follows.
  EXPECT_FALSE(BattleFieldDataCenter::GetPlacement(101, 10104)->HeroXYInfoList->empty());
  Tap("dmgRankBtn/caption");
  EXPECT_TRUE(IsOpen("Battle/PVEDamageRankPanel"));
}

TEST_F(ResultTest, AFriendsHeroIsCelebratedInHisCostume) {
  constexpr int32_t kInCostume = 1047;  // his model
  // The start is answered by hand, since this is how a friend's hero gets into the team. His
  // skinId must lead to the model 1047 at the end.
  Answer("GC_War_Start", R"({"waveId": 10103, "heroHelpInfoList": [
      {"rolekey": 7, "heroDetailed": {"key": 70, "heroId": 10217, "lv": 80, "skinId": 66005}}]})");
  FinishLoading();
  battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
  scene.Do({.kind = battle::CommandKind::SendHero, .post = 8, .hero = 0});
  auto& world = const_cast<battle::BattleWorld&>(scene.Sim().World());
  // One point of damage is enough to make him the best hero, as nobody else has dealt any.
  world.ReportDamage(*world.heroList.front()->As<battle::HeroAI>(), 1);
  Show(10103, 3);
  EXPECT_EQ(Find("mvp").GetComponentInChildren<SkeletonAnimationCtrl>()->skeletonName,
            ModelAssetOf(kInCostume, true));
}

TEST_F(ResultTest, ALostFightTellsHowFarItGotAndWhatWasLeftUnspent) {
  // With one heart left, the first monster that gets through ends the fight.
  BeginFightWithOneHero().values.heart = 1;
  AwaitDefeat();
  // The number of the wave and the coins depend on how the fight went, so the fixed part of the
  // text is compared.
  EXPECT_THAT(Texts("losePanel"), Contains(testing::HasSubstr("lost in wave ")));
  EXPECT_THAT(Texts("losePanel"), Contains(testing::ContainsRegex("Coins left over: [0-9]+")));
}

TEST_F(ResultTest, ADefeatLeadsToStrengtheningOfWhatTheHeroesWear) {
  BeginFightWithOneHero().values.heart = 1;
  AwaitDefeat();
  EXPECT_THAT(Texts("suggestions/second"), Contains("Strengthen gear"));
  Tap("suggestions/second");
  // The tap leaves the fight for another scene, where the list opens by itself. That takes
  // messages, then frames to load, then messages again.
  Settle();
  Frames(10);
  Settle();
  // An ASSERT, because the texts below can't be looked up in a panel that is not open.
  ASSERT_TRUE(IsOpen(panels::UIEquipListPanel));
  EXPECT_THAT(Texts("equipGrid"), Contains("Strengthen"));
}

TEST_F(ResultTest, ADefeatByFliersAsksForRangedHeroes) {
  battle::BattleWorld& world = BeginFightWithOneHero();
  world.values.heart = 1;
  // Written straight into the world, so the test needs no wave in which fliers really get through.
  world.heartsLostToFliers = 1;  // but he fights alone
  AwaitDefeat();
  EXPECT_THAT(Texts("losePanel"), Contains("Only ranged heroes can hit fliers and ghosts!"));
}

TEST_F(ResultTest, ADefeatWithATeamOfWardsAsksForOthers) {
  battle::BattleWorld& world = BeginFightWithOneHero();
  world.values.heart = 1;
  constexpr int32_t kGerwin = 10095;
  // The heroes become wards after the fight has begun, which works because the advice is drawn
  // from the setup at the end. The entries are const, but heroBean is a pointer, so its target can
  // be written.
  for (const battle::HeroEntry& hero : world.setup.heroes) hero.heroBean->heroId = kGerwin;
  AwaitDefeat();
  EXPECT_THAT(Texts("losePanel"), Contains(testing::HasSubstr("Wards fell few monsters")));
}

TEST_F(ResultTest, ADefeatOfATeamThatIsTooWeakTellsWhatPowerWouldDo) {
  battle::BattleWorld& world = BeginFightWithOneHero();
  world.values.heart = 1;
  // This row belongs to the wave tables, which outlive the test. The usual value is kept and put
  // back at the end; the check before that is an EXPECT, so that a mismatch does not skip it.
  int32_t& suggested = const_cast<BattleNormalSetVO&>(world.waveData).powerLimit;
  const int32_t usual = std::exchange(suggested, 99000);
  // Does the work of AwaitDefeat, but also empties heroRes before each step. Otherwise the defeat
  // would come with unspent coins, and advice about those could take the place of the one about
  // power.
  for (int i = 0; i < 1000 && !IsShown("losePanel"); ++i) {
    world.values.heroRes = 0;
    Frames(5);
    Settle();
  }
  EXPECT_THAT(Texts("losePanel"), Contains(testing::HasSubstr("suggested 99,000")));
  suggested = usual;
}

TEST_F(ResultTest, ADefeatOfAStrongTeamNamesThoseWhoHaveFallenBehind) {
  battle::BattleWorld& world = BeginFightWithOneHero();
  world.values.heart = 1;
  // No team is weaker than a limit of 0, which rules out the advice about power and leaves room
  // for the one about levels.
  const int32_t usual = std::exchange(const_cast<BattleNormalSetVO&>(world.waveData).powerLimit, 0);
  // The exchange hands out the old level and leaves 4 behind: the first hero gets 50, those after
  // him 4.
  for (int32_t level = 50; const battle::HeroEntry& hero : world.setup.heroes)
    hero.heroBean->lv = std::exchange(level, 4);
  for (int i = 0; i < 1000 && !IsShown("losePanel"); ++i) {
    world.values.heroRes = 0;
    Frames(5);
    Settle();
  }
  EXPECT_THAT(Texts("losePanel"), Contains("Some of your team are far behind the others."));
  const_cast<BattleNormalSetVO&>(world.waveData).powerLimit = usual;
}

TEST_F(ResultTest, AFightWaitsWhileADialogLiesOverIt) {
  // Enough hearts that the fight can't end during the checks, when its ticks would stop for
  // another reason.
  BeginFightWithOneHero().values.heart = 1000;
  Frames(60);
  const battle::Battle& fight = World::Current().FindComponent<battle::BattleScene>()->Sim();
  // Compares the count of ticks across 10 frames; a fight that is halted counts none.
  const auto goes_on = [&] {
    const int32_t before = fight.Ticks();
    Frames(10);
    return fight.Ticks() > before;
  };
  const std::string_view dialogs[] = {panels::ReconnectPanel, panels::UILogPanel};
  for (const std::string_view dialog : dialogs) {
    Open(dialog, {});
    EXPECT_FALSE(goes_on()) << dialog;
    Close(dialog);
    // Closing must let the fight go on, and it also gives the next dialog a running fight to halt.
    EXPECT_TRUE(goes_on()) << dialog;
  }
}

TEST_F(ResultTest, NoLanternWentOutWhereOnlyTimeRanOut) {
  BeginFightWithOneHero().limitTime = 1;
  // The server keeps silent, so the client's own report stays unanswered and the answer written
  // below is the one that decides. No heart was lost here, hence the text about time.
  Serve(Serving::Silent);
  Frames(60);
  Answer("GC_War_End", R"({"win": 0, "waveId": 10103})");
  AwaitDefeat();
  EXPECT_THAT(Texts("losePanel"), testing::IsSupersetOf({"Not this time", "Time ran out."}));
}

TEST_F(ResultTest, TheLevelBarStartsWhereThePlayerStoodBeforeTheFight) {
  RoleDataCenter::Info().curExp = 30;
  // The experience that level 11 asks for, from which the third case counts back.
  const int64_t last_level = PlayerExpTemplateVODataCenter::GetTemplateVO(11, true)->exp;
  // The player stands at level 12 with 30 points. Having gained 30, he had 0 before; having gained
  // 31, he was one point short of the end of level 11. A gain larger than all he has stops at
  // level 1 with 0 points.
  const std::tuple<int64_t, int64_t, int32_t> cases[] = {
      {0, 30, 12}, {30, 0, 12}, {31, last_level - 1, 11}, {1'000'000, 0, 1}};
  for (const auto& [gained, experience, level] : cases) {
    const PlayerInfoSnap before = LevelProgress::Before(gained);
    EXPECT_EQ(std::pair(before.playerExp, before.playerLv), std::pair(experience, level)) << gained;
  }
}

TEST_F(ResultTest, ARefusedReportLeadsBackToTheMap) {
  EnterFight(10101);
  // Set up before the fight is played, since the report goes out as soon as the fight ends.
  WillAnswer("GC_War_Report", R"({"feedback": -1001})");
  PlayFight();
  EXPECT_THAT(Texts(), Contains("The result of this fight could not be confirmed."));
}

TEST_F(ResultTest, ADefeatLeadsToThePlacesThatAreOpenAlone) {
  Show(10103, 0);
  EXPECT_FALSE(IsShown("observatory")) << "opens later";
  Close(panels::FbJieSuanUIpanel);
  Show(10103, 0, {.type = BattleType::WARHIGHEST_BATTLE});
  EXPECT_FALSE(IsShown("smithy")) << "its heroes are lent";
  Close(panels::FbJieSuanUIpanel);
  Show(10103, 0);
  // Declared after the panels before have been closed, so that the one request it counts is that
  // of the tap.
  Scenes scenes;
  Tap("smithy/button");
  EXPECT_EQ(scenes.started.size(), 1u);
  EXPECT_TRUE(GameStateManager::Instance().HasChangeScenePanel());
}

// Panels that must behave alike at the end of a duel; the two tests below walk through them.
constexpr std::string_view kResultsOfDuels[] = {panels::PVPJiesuanUIPanel,
                                                panels::WorldBossResultPanel,
                                                panels::DoubleTowerBattleResultPanel,
                                                panels::UICrossAllianceBattleJiesuanPanel,
                                                panels::OperationHitPlannnerResultPanel,
                                                panels::PvpAirfightResultPanel};

TEST_F(ResultTest, TheMusicOfADuelEndsWithIt) {
  for (const std::string_view panel : kResultsOfDuels) {
    // Started anew for each panel. The one before has left the music of a result playing, with
    // which the next would pass without doing anything.
    AudioMgr::PlayBackGround(AudioMgr::MUSIC_PVPBATTLE);
    Open(panel);
    EXPECT_THAT(AudioMgr::CurrentMusic(), AnyOf(AudioMgr::SOUND_WIN, AudioMgr::SOUND_LOSE)) << panel;
    Close(panel);
  }
}

TEST_F(ResultTest, WhoTapsTooLateToSkipAFightClosesNoResultUnseen) {
  Scenes scenes;
  for (const std::string_view panel : kResultsOfDuels) {
    PrepareFight({.type = BattleType::CROSSALLIANCE});
    Open(panel);
    // Calls the handler for a tap outside the panel directly, so no place on the screen has to be
    // found.
    const auto tap_beside = [&] {
      UIPanelManagerLocal::Instance().TryGetPanel(std::string(panel))->CloseClick();
    };
    tap_beside();
    EXPECT_TRUE(scenes.started.empty()) << panel;
    // A tap right after opening must do nothing; after 2.5 seconds the same tap has to leave.
    Pass(2.5);
    tap_beside();
    EXPECT_EQ(scenes.started.size(), 1u) << panel;
    // One recorder serves all panels, so it is emptied before the next is counted.
    scenes.started.clear();
    Close(panel);
  }
}

TEST_F(ResultTest, EveryResultLeadsSomewhere) {
  using enum BattleType;
  // The last wave has none after it, and nine stars are more than the panel can light; neither may
  // keep the player from leaving.
  constexpr int32_t kLastNightmare = 10361, kMoreThanThereAre = 9;
  const struct {
    int32_t wave, stars;
    Fight fight;
    SceneStart scene;
  } cases[] = {{10103, 3, kCampaign, SceneStart::LevelMap},
               {10103, 0, kCampaign, SceneStart::LevelMap},
               {kLastNightmare, kMoreThanThereAre, kCampaign, SceneStart::LevelMap},
               {10103, 1, {.type = ELITE_BATTLE}, SceneStart::City},
               {10103, 3, {.type = CLUB_BATTLE, .back = {.scene = SceneStart::Club}}, SceneStart::Club},
               {10103, 0, {.type = CLUB_BATTLE, .back = {.scene = SceneStart::Club}}, SceneStart::Club}};
  for (const auto& each : cases) {
    // The button and Android's back key have to lead to the same scene.
    for (const bool by_key : {false, true}) {
      Scenes scenes;
      Show(each.wave, each.stars, each.fight);
      // Gives the panel time to reach the state in which its buttons can be used.
      Frames(60);
      by_key ? ReturnUtil::AndroidEscapeForReturn() : Tap("refightBtn");
      // An ASSERT, as the next line reads the first request and there has to be one.
      ASSERT_EQ(scenes.started.size(), 1u) << each.wave << " " << by_key;
      EXPECT_EQ(scenes.started[0].scene, each.scene) << each.wave << " " << each.stars;
    }
  }
}

TEST_F(ResultTest, WithoutAResultTheButtonsStillWork) {
  Scenes scenes;
  // The panel gets a number in place of the message. It has to report that and still offer a way
  // out, which is the city, as no fight was prepared that names another.
  Open(panels::FbJieSuanUIpanel, {7});
  EXPECT_THAT(TakeErrors(), Contains(testing::HasSubstr("not GC_War_End_Msg")));
  Tap("backBtn");
  EXPECT_EQ(scenes.started.at(0).scene, SceneStart::City);
}

TEST_F(ResultTest, ATapShowsTheWholeVictory) {
  Show(10103, 2);
  // No frame passes between this call and the checks, so the skip itself has to bring the final
  // state: two stars lit, the third dark.
  Find("winPanel").Send("OnSkipClick");
  EXPECT_TRUE(IsShown("second/lit"));
  EXPECT_FALSE(IsShown("third/lit"));
  EXPECT_TRUE(Find("winPanel/card/buttons").Children()[1]->IsActive());
}

TEST_F(ResultTest, WhoTapsOnAfterAFightSeesItsRewards) {
  Scenes scenes;
  Show(10103, 3);
  const auto tap_beside = [] {
    UIPanelManagerLocal::Instance().TryGetPanel(std::string(panels::FbJieSuanUIpanel))->CloseClick();
  };
  // Four taps at 5 frames each make 20 frames, as of someone still tapping from the fight. None
  // may leave; a single tap after the pause does.
  for (int taps = 0; taps < 4; ++taps) {
    tap_beside();
    Frames(5);
  }
  EXPECT_TRUE(scenes.started.empty());
  Pass(1.2);
  tap_beside();
  EXPECT_EQ(scenes.started.size(), 1u);
}

TEST_F(ResultTest, TheStarHintComesOnceForSureAndThenByChance) {
  PrepareFight({.type = BattleType::ELITE_BATTLE});
  // The lowest draw would bring the hint if chance decided here, but an elite battle has none. Nor
  // may this call use up the sure one.
  EXPECT_FALSE(WantsStarHint(2, 0));
  PrepareFight({.type = BattleType::NORMAL_BATTLE});
  // The order counts. Three stars need no hint. The first call with fewer shows it even at a draw
  // of 9999; from then on it takes a draw below 2000 with two stars and below 5000 with one.
  const std::tuple<int32_t, int32_t, bool> draws[] = {{3, 0, false},    {2, 9999, true}, {2, 1999, true},
                                                      {2, 2000, false}, {1, 4999, true}, {1, 5000, false}};
  for (const auto& [stars, draw, shown] : draws)
    EXPECT_EQ(WantsStarHint(stars, draw), shown) << stars << " " << draw;
}

TEST_F(ResultTest, TheStarHintIsAboutHeartsOnlyWhereTheyCount) {
  // Opens a victory with one star, so that there is something left to hint at, and reads the
  // label's text.
  const auto hint = [&](int32_t wave, const Fight& fight) {
    Show(wave, 1, fight);
    return Find("winPanel").FindInTree("howToGet3StarTip")->GetComponent<UILabel>()->Text();
  };
  EXPECT_EQ(hint(10103, kCampaign), TextOf("Result_ThreeStars"));
  EXPECT_EQ(hint(1000101, {.type = BattleType::DAILY_BATTLE}), TextOf("Result_ThreeStarsInTrial"));
}

TEST_F(ResultTest, GainedStarsFillTheBarAndOpenTheBox) {
  // Builds by hand the few nodes that the animation touches: three stars, a bar and its fill.
  Node& root = World::Current().NewNode("gain");
  auto& gain = root.AddComponent<FbGetMoreStarAnimation>();
  gain.moveStarGroup = &World::Current().NewNode("stars", &root);
  for (int star = 0; star < 3; ++star) World::Current().NewNode("star", gain.moveStarGroup.Get());
  auto& bar = root.AddComponent<UIProgressBar>();
  bar.foreground = &World::Current().NewNode("fill", &root).AddComponent<UISprite>();
  std::string steps;
  // With nothing prepared, Play has to call back all the same, or whoever waits for the end would
  // wait forever.
  gain.Play([&] { steps += "unprepared "; });
  // The parts run one after another, whatever their length: from star 1 to 3, then the bar from
  // 0.2 to 0.5 with the box, then the end. The collected words prove that order.
  gain.PrepairePlayA(root, 1, 3, [&] { steps += "stars "; });
  gain.PrepairePlayB(bar, 0.2f, 0.5f, {.open = [&] { steps += "box "; }, .opened = {}});
  gain.Play([&] { steps += "end"; });
  Frames(150);
  EXPECT_EQ(steps, "unprepared stars box end");
  EXPECT_FLOAT_EQ(bar.Value(), 0.5f);

  // The spark is added for the second run, which is stopped halfway: after 60 frames it is lit,
  // and Stop has to put it out.
  bar.thumb = &World::Current().NewNode("spark", &root);
  gain.PrepairePlayA(root, 0, 1);
  gain.PrepairePlayB(bar, 0.5f, 0.6f);
  gain.Play({});
  Frames(60);
  EXPECT_TRUE(bar.thumb->IsActive());
  gain.Stop();
  EXPECT_FALSE(bar.thumb->IsActive()) << "it would stay on the map";
  // The nodes were made in the current world and belong to no panel, so nothing else here would
  // remove them.
  root.DestroyNow();
}

}  // namespace
}  // namespace game::results
