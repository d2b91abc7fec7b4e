/*
 * Plays recorded fights in the running game and checks what the overlay shows and what its buttons
 * do. A test asks for a report through Watch, plays on to the act it needs, then taps and reads
 * widgets by their paths, while Show gives the replay's own state to compare with. Another report
 * is shown only once the game is back in the city. The last three tests need no fight: they call
 * the skip, speed and health bar rules directly.
 */
#include <SDL.h>

#include "app/back_key.h"
#include "battle/view/level_manager_pvp.h"
#include "battle/view/replay_scene.h"
#include "battle/view/running_replay.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "features/replay_hud/pvp_bars.h"
#include "features/replay_hud/skip_rules.h"
#include "panels/AirshipPvpPanel.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/PvpPanel.h"
#include "panels/StatueBattleStartSkillPanel.h"
#include "protocol/ornament.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/main_root.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"

namespace game::replay_hud {
namespace {

class ReplayHudTest : public GameTest {
 protected:
  ReplayHudTest() : GameTest("veteran") {}

  // Waits until the report is the current one, then until the overlay of its mode is open. Both
  // loops give up after 100 tries without a failure, so a fight that never came shows up in the
  // caller's own checks.
  void Watch(int64_t report, const Fight& fight = {}) {
    PvpCGMessage::CG_PVP_Battle_Report(0, report, false, BeginFight(fight));
    for (int i = 0; i < 100 && PvpDataCenter::State().battleID != report; ++i) Frames(1);
    PvpDataCenter::State().rightInfo.showFight = false;
    const std::string_view overlay =
        fight.pvpType == EmPVPType::Airfight ? panels::AirshipPvpPanel : panels::PvpPanel;
    for (int i = 0; i < 100 && !IsOpen(overlay); ++i) Settle();
  }
  // Valid only while a replay runs, because RunningReplay::Get() gives null once the game is back
  // in the city.
  static const Replay& Show() { return replay::RunningReplay::Get()->Show(); }
  void PlayTo(Replay::Act act) {
    for (int i = 0; i < 600 && Show().CurrentAct() != act; ++i) Frames(1);
    // A fatal assertion leaves only this helper, so the test itself goes on after it.
    ASSERT_EQ(Show().CurrentAct(), act);
  }
};

TEST_F(ReplayHudTest, AFightIsWatchedSpedUpSkippedAndLeftTwice) {
  // Report 1 is left by the skip button and report 2 by the back key; both must lead to the same
  // result panel.
  for (const int64_t report : {1, 2}) {
    Watch(report);
    PlayTo(Replay::Act::Round);
    Tap("speedBtn");
    EXPECT_EQ(Main::gameTimeScale(), report == 1 ? 2 : 3);  // the next replay begins as fast as the last
    while (IsOpen(panels::StatueBattleStartSkillPanel)) Frames(1);  // the back key would close it
    report == 1 ? Tap("skipBtn") : ReturnUtil::AndroidEscapeForReturn();
    Frames(5);
    Settle();
    ASSERT_TRUE(IsOpen(panels::PVPJiesuanUIPanel));
    EXPECT_EQ(Main::gameTimeScale(), 1);
    Pass(2);
    Tap("okBtn");
    for (int i = 0; i < 100 && !GameStateManager::Instance().IsIn(GameState::GS_CITY); ++i) Settle();
    EXPECT_FALSE(replay::RunningReplay::Get());
  }
}

TEST_F(ReplayHudTest, ASkipThatComesTooEarlyIsMadeUpFor) {
  Watch(3, {.pvpType = EmPVPType::WorldBoss});
  ASSERT_FALSE(Find("skipBtn").GetComponent<UIButton3>()->isEnabled());
  // The button is still disabled, but the tap is remembered: the fight goes on for now and is over
  // by the end of Pass(5).
  Tap("skipBtn");
  EXPECT_FALSE(Show().IsOver());
  Pass(5);
  EXPECT_TRUE(Show().IsOver());
}

TEST_F(ReplayHudTest, OnLowFloorsOfTheTowerTheSkipIsLockedAndTellsWhy) {
  const_cast<constantTemplateVO&>(*StaticDataCenter::GetConstVO()).endlessToweJumpUse = 10;
  ClimbTowerDataCenter::State().CurrentTowerLayerID = 9;
  Watch(1, {.type = BattleType::CLIMBTOWER_BATTLE});
  PlayTo(Replay::Act::Round);
  EXPECT_FALSE(Find("skipBtn").GetComponent<UIButton3>()->isEnabled());
  Tap("skipBtn");
  EXPECT_THAT(Texts(), testing::Contains(TextOf("demand185Tips06", 10)));
  EXPECT_FALSE(Show().IsOver());
}

TEST_F(ReplayHudTest, WhoeverComesAfterTwoHaveFallenTogetherHasNotWonYet) {
  Watch(83);  // its third duel has no winner
  // Guards against a report in which the case never comes up, where the loop would pass and prove
  // nothing.
  bool has_seen_two_newcomers = false;
  while (!Show().IsOver()) {
    Frames(1);
    if (Show().CurrentAct() != Replay::Act::Round) continue;
    has_seen_two_newcomers |= Show().DuelIndex() > 0 && Show().Duellist(Side::Left)->kills == 0 &&
                              Show().Duellist(Side::Right)->kills == 0;
    for (const Side side : replay::kBothSides) {
      const std::string_view badge = side == Side::Left ? "leftPvpInfo/wins" : "rightPvpInfo/wins";
      ASSERT_EQ(IsShown(badge), Show().Duellist(side)->kills > 0) << Show().DuelIndex() << badge;
    }
  }
  EXPECT_TRUE(has_seen_two_newcomers) << "no two have fallen together: another report is needed";
}

TEST_F(ReplayHudTest, AGreatSkillShakesInItsOwnWayWithEachHit) {
  Watch(1);
  std::vector<int64_t> shakes;  // of one frame, of which only the last one is seen
  World::Current().FindComponent<replay::ReplayScene>()->happened.Add([&](const replay::Event& event) {
    if (event.kind == replay::EventKind::CameraShake) shakes.push_back(event.id);
  });
  bool has_seen_both = false;
  while (!Show().IsOver()) {
    shakes.clear();
    Frames(1);
    if (std::ranges::count(shakes, 0) == std::ssize(shakes)) continue;  // a lesser skill's, or none
    // This frame has at least one shake other than 0, so a 0 in front means that both kinds met.
    // The other kind must then come last, or the plain shake would hide it.
    has_seen_both |= shakes.front() == 0;
    ASSERT_NE(shakes.back(), 0);
  }
  EXPECT_TRUE(has_seen_both) << "all its hits were critical or blocked: another report is needed";
}

TEST_F(ReplayHudTest, AFightThatArrivesWhileAnotherLoadsWaitsForItsTurn) {
  // Watch would wait for the overlay, so the report is asked for directly and the second can come
  // in during the loading.
  PvpCGMessage::CG_PVP_Battle_Report(0, 1, false, BeginFight({}));
  while (!GameStateManager::Instance().IsLoading()) Frames(1);
  PvpCGMessage::CG_PVP_Battle_Report(0, 2, false, BeginFight({}));
  for (int i = 0; i < 100 && !IsOpen(panels::PvpPanel); ++i) Settle();
  EXPECT_EQ(PvpDataCenter::State().battleID, 1);
  GameStateManager::Instance().Start(SceneStart::City);
  for (int i = 0; i < 200 && PvpDataCenter::State().battleID != 2; ++i) Pass(0.5);
  EXPECT_EQ(PvpDataCenter::State().battleID, 2);
}

TEST_F(ReplayHudTest, AFightIsWatchedOnceMoreFromItsResult) {
  Watch(3);
  PlayTo(Replay::Act::Round);
  Tap("skipBtn");
  // The health left after the skip is the result of the fight, so a second showing from full
  // health must end with the same sum.
  const int64_t left = Show().TeamHp(Side::Left);
  Frames(5);
  Settle();
  LevelManagerPVP::instance()->Replay();
  Close(panels::PVPJiesuanUIPanel);
  EXPECT_EQ(Show().TeamHp(Side::Left), Show().TeamMaxHp(Side::Left));
  PlayTo(Replay::Act::Round);
  Tap("skipBtn");
  EXPECT_EQ(Show().TeamHp(Side::Left), left);
}

TEST_F(ReplayHudTest, AnOpponentsStrengthStaysHiddenWhenTheFightIsWatchedAgain) {
  const struct {
    int64_t report;
    EmPVPType mode;
    bool hides_power, hides_level;
  } kCases[] = {{1, EmPVPType::Arena, false, false},
                {2, EmPVPType::CrossAlliance, true, false},
                {3, EmPVPType::WorldBoss, true, true}};
  for (const auto& each : kCases) {
    Watch(each.report, {.pvpType = each.mode});
    // The second pass looks at the fight after Replay, which must not bring the hidden values
    // back.
    for (int showing = 0; showing < 2; ++showing) {
      EXPECT_EQ(Texts("rightPvpInfo/labelPower").front() == "??????", each.hides_power);
      EXPECT_EQ(IsShown("rightPvpInfo/labelLevel"), !each.hides_level);
      LevelManagerPVP::instance()->Replay();
    }
    GameStateManager::Instance().Start(SceneStart::City);
    for (int i = 0; i < 100 && !GameStateManager::Instance().IsIn(GameState::GS_CITY); ++i) Settle();
  }
}

TEST_F(ReplayHudTest, ATapOnAHeroNamesHisBuffs) {
  Watch(5);  // in which one of the left is given a buff
  PlayTo(Replay::Act::Round);
  // Looks the hero up at each call, because the left duellist changes when one falls.
  const auto hero = [] { return Show().Duellist(Side::Left); };
  while (!Show().IsOver() && hero()->buffs.empty()) Frames(1);
  ASSERT_FALSE(hero()->buffs.empty());
  const auto buff = SkillBuffTemplateVODataCenter::GetTemplateVO(hero()->buffs.front().id, true);
  Tap("leftPvpInfo/duelCard");
  EXPECT_THAT(Texts("buffDetailsObj"), testing::Contains(testing::StartsWith(TextOf(buff->nameId))));
  Tap("buffDetailsObj");
  EXPECT_FALSE(IsShown("buffDetailsObj"));

  Tap("leftPvpInfo/duelCard");
  // The place is kept, because after his fall hero() may already give his successor.
  const replay::Place tapped = hero()->place;
  while (!Show().IsOver() && !Show().At(tapped).isFallen) Frames(1);
  Frames(1);
  EXPECT_FALSE(IsShown("buffDetailsObj")) << "his fight is over";
}

TEST_F(ReplayHudTest, BuffsOfHeroesWhoWaitAreNotWrittenAcrossTheirNeighbours) {
  Watch(1, {.pvpType = EmPVPType::Airfight});
  while (!Show().IsOver() && Show().CurrentAct() != Replay::Act::Round) {
    EXPECT_FALSE(IsShown("DamageDes"));
    Frames(1);
  }
}

TEST_F(ReplayHudTest, AnAirFightShowsManaInCells) {
  Watch(1, {.pvpType = EmPVPType::Airfight});
  PlayTo(Replay::Act::Round);
  auto& mana = *Find("leftPvpInfo/mpSlider").GetComponent<PvpMpSlider>();
  const auto lit = [&] {
    int count = 0;
    for (int i = 1; i <= 10; ++i) {
      count += Find("leftPvpInfo/" + Join("cell ", i)).GetComponent<UISprite>()->GetColor() == Color();
    }
    return count;
  };
  // Cells are rounded up: 0.25 of ten is 2.5 and lights 3. Values outside 0 to 1 are clamped, so
  // 1.5 lights 10 and -1 none. As 0.1f is slightly more than a tenth, a ceiling taken in double
  // would light 2 instead of 1.
  const struct {
    float mana;
    int cells;
  } kCases[] = {{0.25f, 3}, {1.5f, 10}, {-1, 0}, {0.1f, 1}};
  for (const auto& each : kCases) {
    mana.Init(each.mana);
    EXPECT_EQ(lit(), each.cells) << each.mana;
  }
}

TEST_F(ReplayHudTest, TheFirstFightOfTheTowerWaitsForItsGuide) {
  struct : GuidePort {
    bool TryOpenGuide(EmGuideEvent event, int32_t) override {
      return event == EmGuideEvent::FirstEnterClimbTowerPVP;
    }
    GuidePosition Position() override { return {.groupID = group}; }
    int32_t group = 1;
  } guide;
  Watch(1, {.type = BattleType::CLIMBTOWER_BATTLE});
  PvpDataCenter::State().pvpBattleResult->result = 0;  // a fight that is no report
  Frames(600);
  // No duel has begun after 600 frames, as many as PlayTo grants a fight that is not held up.
  EXPECT_EQ(Show().DuelIndex(), -1);
  guide.group = 0;
  PlayTo(Replay::Act::Round);
}

// The same limit as for a fight against a wave.
TEST_F(ReplayHudTest, FullTeamsAndTheOverlayTakeNoMoreThanSixtyDrawCalls) {
  SDL_InitSubSystem(SDL_INIT_VIDEO);
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 128, 72, Renderer::PrepareWindow());
  std::optional<Renderer> renderer(window);
  Watch(4);  // with a second team
  int calls = 0;
  while (!Show().IsOver()) {
    Frames(15);
    renderer->ShowAnew();
    renderer->Draw();
    calls = std::max(calls, renderer->DrawCallsOfLastFrame());
  }
  // The renderer goes before the window it was made for; as a plain local it would outlive
  // SDL_DestroyWindow.
  renderer.reset();
  SDL_DestroyWindow(window);
  MainScreen() = {};
  // The lower bound proves that something was really drawn, for an empty picture would keep the
  // limit of 60 too.
  EXPECT_THAT(calls, testing::AllOf(testing::Gt(20), testing::Le(60)));
}

TEST(SkipRulesTest, NewcomersWatchFor) {
  // The setting holds a level and a wait: levels 30 and 40 wait 5 under "40,5", level 45 not at
  // all. A setting without a wait gives 0.
  const struct {
    std::string_view setting;
    int32_t level;
    float wait;
  } kCases[] = {{"40,5", 30, 5}, {"40,5", 40, 5}, {"40,5", 45, 0}, {"40", 30, 0}, {"", 1, 0}, {"40,0", 1, 0}};
  for (const auto& each : kCases)
    EXPECT_EQ(NewcomersWait(each.setting, each.level), each.wait) << each.setting;
}

TEST(SkipRulesTest, TheSpeedButtonCycles) {
  // With true in second place the speed goes 1, 2, 3; with false it falls from 2 back to 1. A
  // speed outside the cycle, such as 8, also leads to 1.
  EXPECT_EQ(NextSpeed(1, {1, true}), 2);
  EXPECT_EQ(NextSpeed(2, {1, true}), 3);
  EXPECT_EQ(NextSpeed(2, {1, false}), 1);
  EXPECT_EQ(NextSpeed(8, {1, true}), 1);
}

TEST_F(ReplayHudTest, AChangedMaximumMarksItsPartOfTheBar) {
  replay::Fighter hero({}, {.baseHp = 800, .heroId = 10023});
  // A maximum below the original marks the loss as a share of the original: (1000 - 800) / 1000 =
  // 0.2. One above it marks the gain as a share of the new maximum: (1250 - 1000) / 1250 = 0.2.
  hero.originHp = 1000;
  HpParts parts = HpPartsOf(hero);
  EXPECT_FLOAT_EQ(parts.ban, 0.2f);
  EXPECT_FLOAT_EQ(parts.fill, 0.8f);
  EXPECT_EQ(parts.shield + parts.more, 0);
  hero.maxHp = hero.hp = 1250;
  parts = HpPartsOf(hero);
  EXPECT_FLOAT_EQ(parts.more, 0.2f);
  EXPECT_EQ(parts.ban, 0);
  // With no health at all the parts must be 0; a division of 0 by 0 would give NaN, which fails
  // the comparison.
  hero.maxHp = hero.hp = hero.originHp = 0;
  parts = HpPartsOf(hero);
  EXPECT_EQ(parts.fill + parts.ban + parts.more, 0);
}

}  // namespace
}  // namespace game::replay_hud
