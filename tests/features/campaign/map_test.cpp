/*
 * Drives the campaign map through its own buttons, links and messages, and reads the outcome from
 * shown texts, open panels, recorded requests and the data centers. A test usually opens the map,
 * taps a stage, plays or sweeps it, returns through BackToTheMap and checks what was earned and
 * which stage the map leads to. Progress lives in shared state such as BattleFieldDataCenter,
 * MapPosition and LastFight, which several tests set directly before opening the map, because it
 * is read on opening. Server messages are injected as JSON, either at once with Answer or prepared
 * with WillAnswer for a request still to come. Waiting matters throughout: star counting, travel
 * to the next level and pop-ups take several seconds, and checks are placed deliberately before or
 * after them.
 */
#include "app/back_key.h"
#include "battle/sim/battle.h"
#include "battle/sim/world.h"
#include "battle/view/player_setup.h"
#include "battle/view/running_battle.h"
#include "core/durations.h"
#include "data/activities/limited_offers.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/campaign_ports.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/map_position.h"
#include "data/campaign/nightmare_copy.h"
#include "data/formation/common_formation.h"
#include "data/go_to.h"
#include "data/guide/dialogue_logic.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/pvp/fight.h"
#include "data/pvp/journey.h"
#include "data/pvp/replay_scene.h"
#include "data/role/role_data_center.h"
#include "engine/format.h"
#include "engine/input.h"
#include "engine/tapped_spot.h"
#include "engine/ui/dump.h"
#include "enums/battle.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/formation/public/formation.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/BagPanel.h"
#include "panels/BattleFormationPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/FbAllStarAwardPanel.h"
#include "panels/FbSpecialWaveDetailUIpanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/FirstChargePanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/PvpPanel_BeforTip.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UITaskNewPanel.h"
#include "protocol/charge.h"
#include "protocol/war.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "support/constants.h"
#include "support/fight_test.h"
#include "support/stand_in_panels.h"
#include "widgets/stage/model.h"

namespace game::campaign {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;
using Progress = BattleFieldDataCenter;

// A wave's number is that of its level and its place there: 10103 is the third of level 101. Elite stages
// begin with place 51, nightmare stages with 61, and fights for a gift with 71.
class MapTest : public FightTest {
 protected:
  using FightTest::FightTest;

  // This is a hero id; formations store hero keys, so tests look up Key() through HeroQueries
  // before saving a team with it.
  static constexpr int32_t kWeakest = 10111;  // of the keeper's heroes
  // Reads the current balance on each call, so a test must keep the earlier value itself to
  // compare before and after.
  static int64_t Gold() { return RoleDataCenter::Resources().gold; }
  // Without arguments the map picks its stage itself; with one wave id it opens at that stage. The
  // short wait gives the map 6 frames before anything is tapped.
  void OpenMap(Args args = {}) {
    Open(panels::UIFbLevelPanel, std::move(args));
    Wait(0.2);
  }
  // Turns seconds into frames at 30 a second, so 0.2 runs 6 frames and 1.5 runs 45, and then
  // settles what is still pending. The cast drops any fraction of a frame.
  void Wait(double seconds) {
    Frames(static_cast<int>(seconds * 30));
    Settle();
  }
  // Needs a finished fight whose result is on screen, since it begins with the button there. News
  // that a win brings is cleared last, because an open panel would cover the map for the next tap.
  void BackToTheMap() {
    Tap("refightBtn");
    FinishLoading();
    TakeNews();
  }
  // Both panels are optional, so this does nothing when there is no news. The level-up is
  // dismissed first and time is given again before the second check, since the panel for a newly
  // opened function can follow it.
  void TakeNews() {
    Wait(0.5);
    if (IsOpen("City/LevelUpNotepanel")) Tap("LevelUpNotepanel/ok");
    Wait(0.5);
    if (IsOpen("City/OpenFunctionShinePanel")) Close("City/OpenFunctionShinePanel");
  }
};

// Same helpers, but signed in with the "veteran" save, which has come as far as level 103 and has
// elite stages, nightmare stages and trials to work with.
class VeteranMapTest : public MapTest {
 protected:
  VeteranMapTest() : MapTest("veteran") {}
};

TEST_F(VeteranMapTest, ANightmareStageThatThePlayersLevelOpensIsAnnouncedOnce) {
  RoleDataCenter::War().maxHardWave = 10361;
  BattleFieldDataCenter::State().nightmareBattleFieldList.clear();  // none is won
  // The rows build on each other: 32 announces a stage, 33 finds nothing new because that one has
  // been told already, and 35 announces the next. Reordering them would change what counts as
  // news.
  for (const auto& [level, is_news] : {std::pair(31, false), {32, true}, {33, false}, {35, true}}) {
    RoleDataCenter::Info().lv = level;
    GoTo("City/UIFbLevelPanel");
    Wait(0.2);
    const auto is_news_text = [](const std::string& text) {
      return text.starts_with("A new nightmare stage");
    };
    EXPECT_EQ(std::ranges::any_of(Texts(), is_news_text), is_news) << level;
    // The announcement is looked for when the map opens, so the map has to be closed in each round
    // for the next GoTo to open it afresh.
    Close(panels::UIFbLevelPanel);
    Pass(5);
  }
}

TEST_F(VeteranMapTest, TheSignOfWhatComesNextStaysADoorToWhatIsOpen) {
  OpenMap();
  Tap("FbNewFunctionPanel");
  // The sign names what is still to come, but for a function that is already open it must offer
  // the tour and not a level requirement.
  EXPECT_THAT(Texts("itemGrid"),
              AllOf(Contains("Tap for a tour"), Not(Contains(HasSubstr("Opens at level")))));
}

TEST_F(MapTest, TheFirstPurchaseOffersItselfOnceAfterADefeat) {
  const int64_t weakest = HeroQueries::GetHeroDataByHeroId(kWeakest)->Key();
  // A team of the weakest hero alone is meant to lose at the furthest stage, because the offer
  // follows a defeat.
  CommonFormation::SaveFormation(CommonFormation::BattleFormationTag, std::array{weakest});
  Settle();
  FightToTheResult(RoleDataCenter::War().maxWave);
  BackToTheMap();
  Wait(0.5);
  ASSERT_TRUE(IsOpen(panels::FirstChargePanel));
  Close(panels::FirstChargePanel);
  // Opening and closing the hero panel brings the map to the front once more, which is the
  // occasion on which the offer could wrongly appear a second time.
  Tap("heroBtn");
  Tap("HeroPanel/closeButton");
  Wait(0.5);
  EXPECT_FALSE(IsOpen(panels::FirstChargePanel));
}

TEST_F(MapTest, AKeeperWinsLosesSweepsCollectsAndFindsAllOfItAgain) {
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  Tap("campaign");
  Wait(0.5);
  constexpr int64_t kOfStage3 = 1900, kOfStage1 = 1300;  // the gold of a win
  // From here on earned is a ledger of the gold that should be there: each expected gain is added
  // as it happens, and the sum is compared again after signing in anew. It starts before the
  // fight, so the win's gold is included in advance.
  int64_t earned = Gold() + kOfStage3;
  Tap("stage 3");
  EXPECT_THAT(Texts("sheet"), Contains("Tusks in the Grass")) << "a won stage is looked at first";
  Tap("stage 3");
  EXPECT_THAT(Texts("match"), Contains("Tusks in the Grass"));
  ConfirmTeam();
  PlayFight();
  const int32_t stars = Progress::StarsOf(10103);
  // The level shows 14 stars before this fight, and the check below counts 13 plus this stage's,
  // so the stage had one star. More than one proves that the better result replaced the old one.
  ASSERT_GT(stars, 1);
  BackToTheMap();
  EXPECT_EQ(RoleDataCenter::GetLevel(), 13);
  EXPECT_EQ(Gold(), earned);
  // The stars are counted up on the map after a win, so the total is read only after some seconds.
  // Three stars here would show 16/30.
  Wait(4);
  EXPECT_THAT(Texts("starAwardCtrl"), Contains(Join(13 + stars, "/30")));

  // The same stage is fought again with a hopeless team, to show that a defeat leaves the gold as
  // it was.
  const int64_t weakest = HeroQueries::GetHeroDataByHeroId(kWeakest)->Key();
  CommonFormation::SaveFormation(CommonFormation::BattleFormationTag, std::array{weakest});
  Tap("stage 3");  // selected already
  ConfirmTeam();
  PlayFight();
  EXPECT_THAT(Texts("losePanel"), Contains("Train heroes"));
  BackToTheMap();
  EXPECT_EQ(Gold(), earned);

  Tap("stage 1");
  Tap("btnSaoDangTimes");
  EXPECT_THAT(Texts("saodangGrid"), IsSupersetOf({"Fight 1", "1,300"}));
  Tap("btnSureGo");
  earned += kOfStage1;

  Tap("idleCamp/collect");
  EXPECT_THAT(Texts("FbIdleRewardPanel"), Contains("4,677"));
  Tap("FbIdleRewardPanel/getBtn");
  // The camp yields 33 gold a minute for 135 minutes, which is 4,455; with 5 % on top that is
  // 4,677.75, and integer division drops the fraction to give the 4,677 shown above. Multiplying
  // before dividing keeps the bonus from being lost.
  earned += 135 * 33 * 105 / 100;  // minutes, with the VIP's bonus
  TakeNews();

  // Read before the chest is opened, because 30 gems are what it should add.
  const int64_t gems = RoleDataCenter::Resources().diamond + 30;
  Tap("box 1");
  Tap("FbStarAwardUIpanel/button");
  EXPECT_TRUE(IsShown("box 1/effectOpen"));
  // The chest's opening effect must be seen first, so the reward panel may appear only after a
  // moment.
  EXPECT_FALSE(IsOpen(panels::CommonRewardPanel)) << "which would cover it";
  Pass(1);
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  // Noted after the last reward, so that it already holds any level gained on the way.
  const int32_t level = RoleDataCenter::GetLevel();

  // Everything above is now read back after a new sign-in, so a value that was only changed on
  // screen and not kept would show here.
  SignInAgain();
  OpenMap({10101});
  EXPECT_EQ(Gold(), earned);
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems);
  EXPECT_EQ(RoleDataCenter::GetLevel(), level);
  EXPECT_EQ(Progress::StarsOf(10103), stars);
  // The single sweep of stage 1 has used one of its ten fights for today.
  EXPECT_THAT(Texts("sheet"), Contains("Fights left today: 9/10"));
  EXPECT_TRUE(IsShown("box 1/objAlreadyOpen"));
  EXPECT_FALSE(HangUpDataCenter::State().HasRes());
}

TEST_F(MapTest, TheCampsWindowShowsWhatTheTeamFindsMeanwhile) {
  OpenMap();
  Tap("idleCamp/collect");
  // Collecting first empties the camp; otherwise the window would have old takings to show at
  // once.
  Tap("FbIdleRewardPanel/getBtn");
  TakeNews();
  Open("City/FbIdleAwardPanel");
  EXPECT_TRUE(IsShown("nothingYet"));
  Pass(70);
  EXPECT_FALSE(IsShown("nothingYet"));
}

TEST_F(MapTest, TheCampSaysThatItWasFullOnlyWhenItWas) {
  const int64_t full = HangUpDataCenter::State().HangUpTimePool();
  OpenMap();
  for (const bool was_full : {true, false}) {
    // Integer division rounds the pool's time down to whole hours, so one more hour is past the
    // limit even if the pool does not hold a round number: 10.5 hours would give 10 + 1 = 11.
    ComeBackAfter(was_full ? full / kHour + 1 : 2);
    OpenMap();
    Tap("idleCamp/collect");
    EXPECT_EQ(IsShown("FbIdleRewardPanel/full"), was_full);
    // Collecting ends each round with an empty camp. Without it the second round would begin with
    // the full camp of the first and could not show that two hours are too few.
    Tap("FbIdleRewardPanel/getBtn");
    TakeNews();
  }
}

TEST_F(MapTest, WhatIsCollectedIsShownBeforeWhatItOpens) {
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  Tap("campaign");
  Wait(0.5);
  Tap("idleCamp/collect");
  Wait(0.5);
  EXPECT_TRUE(IsOpen("City/FbIdleRewardPanel"));
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
  // TakeNews is not used here, because it would close the very panels whose order is being
  // checked.
  Tap("FbIdleRewardPanel/getBtn");
  Wait(0.5);
  EXPECT_EQ(RoleDataCenter::GetLevel(), 13);
  Tap("LevelUpNotepanel/ok");
  Wait(0.5);
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel")) << "whoever goes on stays on the map";
  // Leaving the map is what finally lets the waiting panel for the new function appear.
  ReturnUtil::AndroidEscapeForReturn();
  Wait(0.5);
  EXPECT_TRUE(IsOpen("City/OpenFunctionShinePanel"));
}

TEST_F(MapTest, AWinOpensTheNextStageAndLeadsToIt) {
  OpenMap();
  // Stage 8 is tried while stage 7 is still unwon, so the tap must explain the condition and must
  // not open the line-up.
  Tap("stage 8");
  EXPECT_THAT(Texts("ItemDetailTipsPanel_FB"), Contains(HasSubstr("Clear the stage before it")));
  EXPECT_FALSE(IsOpen(panels::BattleFormationPanel));
  Close("City/ItemDetailTipsPanel_FB");

  Tap("stage 7");
  ConfirmTeam();
  PlayFight();
  ASSERT_GT(Progress::StarsOf(10107), 0);
  BackToTheMap();
  // Time for the stars to be counted and the next stage to open; the sheet must then have moved on
  // to stage 8 without a tap.
  Wait(5);
  EXPECT_THAT(Texts("stage 8"), Contains("8"));
  EXPECT_THAT(Texts("sheet"), Contains("Needle and Thread"));

  Tap("enterBattleBtn");
  ConfirmTeam();
  PlayFight();
  BackToTheMap();
  Tap("enterBattleBtn");  // before the stars are counted
  // The position has to advance to stage 9 as soon as the map is back. If it waited for the star
  // count, this quick tap would enter stage 8 again.
  EXPECT_EQ(MapPosition::Current().curWaveID, 10109);
  EXPECT_TRUE(IsOpen(panels::BattleFormationPanel));
}

TEST_F(MapTest, ALockedStageTellsWhatIsDoneAndWhatIsMissing) {
  Answer("GC_Update_Role", R"({"roleInfoBean": {"lv": 7}})");
  // Clearing 10110 meets the condition about the stage before 10201, so of the three conditions
  // only the level and the team's power remain unmet.
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10201, "maxTongguanWave": 10110}})");
  OpenMap();
  Tap("enterBattleBtn");
  EXPECT_THAT(Texts("ItemDetailTipsPanel_FB"),
              IsSupersetOf({"Reach level 9", "Clear the stage before it (done)"}));
  EXPECT_THAT(Texts("ItemDetailTipsPanel_FB"),
              Contains(testing::MatchesRegex("Team power .*, suggested 10,000")));
  Close("City/ItemDetailTipsPanel_FB");
  // Key 5001 belongs to a hero already in the line-up, so raising him to 10,000 lifts the team to
  // the suggested power. With the level alone missing, the tip changes to advice on gaining
  // experience.
  Answer(
      "GC_HeroDetailedList_Show",
      R"({"isInit": 0, "showHeroDetailedList": [{"key": 5001, "heroId": 10093, "lv": 12, "fightPower": 10000}]})");
  Tap("enterBattleBtn");
  EXPECT_THAT(Texts("ItemDetailTipsPanel_FB"), Contains(TextOf("FB_GainExperience")))
      << "only the level is missing";
}

TEST_F(MapTest, TheEndOfTheFirstLevelLeadsOverThePostcardsToTheNext) {
  OpenMap();
  // The map is already open when these messages arrive, so it has to react to news and not only to
  // what it finds on opening. The stars come first, then the progress that opens level 102.
  Answer("GC_War_Info", R"({"LevelId": 101, "WaveInfoList": [
      {"waveId": 10101, "star": 3}, {"waveId": 10102, "star": 3}, {"waveId": 10103, "star": 3},
      {"waveId": 10110, "star": 3}]})");
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10201, "maxTongguanWave": 10110}})");
  Wait(1);
  EXPECT_THAT(Texts("BeginnersGuidePanel"), Contains("The road goes on!"));
  Tap("BeginnersGuidePanel/clickArea");
  Wait(2);
  EXPECT_THAT(Texts("BeginnersGuidePanel"), Contains("Off to the mill."));
  Tap("BeginnersGuidePanel/clickArea");
  Wait(0.2);
  EXPECT_THAT(Texts("sheet"), Contains("Two Roads"));
  EXPECT_FALSE(IsShown("title/newLevel"));
  EXPECT_TRUE(IsShown("starsBefore")) << "the meadow's chests wait";
  // The tap works only once the travelling between levels is over, so it also shows that the
  // transition has released the input.
  Tap("btnPreUnit");  // touches count again
  EXPECT_FALSE(IsShown("title/newLevel"));
  EXPECT_FALSE(IsShown("starsAfter"));
}

TEST_F(MapTest, TheMapTakesItsDetailsAlongAlsoFromBehindAnotherScreen) {
  OpenMap();
  Open(panels::BagPanel);
  // The details now lie above the bag while the map lies beneath it. Closing the map must close
  // them all the same, although they are not directly on top of it.
  Open(panels::FbWaveDetailPanel, {101, 10101});  // finished loading later than the bag
  UIPanelManagerLocal::Instance().ClosePanel(panels::UIFbLevelPanel);
  Wait(0.2);
  EXPECT_FALSE(IsOpen(panels::FbWaveDetailPanel));
}

TEST_F(MapTest, ASweepSaysWhyItCannotBe) {
  OpenMap({10105});
  // The bare call discards the requests sent while opening the map, so the later check sees only
  // what the tap on the sweep button causes.
  Sent();
  Tap("btnSaoDangTimes");
  EXPECT_THAT(Texts(), Contains(HasSubstr("all three stars")));
  // The refusal must happen on the device: stage 5 lacks its three stars, so no request may go
  // out.
  EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(MapTest, RefusedRequestsBlockNothing) {
  Serve(Serving::Refusing);
  OpenMap({10101});
  Tap("idleCamp/collect");
  // The map was opened and the camp tapped while requests were refused. Answers are normal again
  // from here, and reopening must work as if nothing had been left waiting for a reply.
  Serve(Serving::Usual);
  Close(panels::UIFbLevelPanel);
  EXPECT_FALSE(IsOpen(panels::FbWaveDetailPanel));
  OpenMap({10101});
  EXPECT_THAT(Texts("starAwardCtrl"), Contains("14/30"));
  Tap("idleCamp/collect");
  EXPECT_TRUE(IsShown("FbIdleRewardPanel"));
}

TEST_F(MapTest, ACampThatANewStageOutgrowsAsksToMove) {
  OpenMap({10106});
  EXPECT_FALSE(IsShown("idleCamp/mayCamp"));
  Answer("GC_War_Info", R"({"LevelId": 101, "WaveInfoList": [{"waveId": 10110, "star": 3}]})");
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10201, "maxTongguanWave": 10110}})");
  // The suggestion belongs to the map with the better place, not to the one the camp has outgrown:
  // the same progress shows nothing at 10106 in level 101 but asks at 10201 in level 102.
  for (const auto& [map, is_there] : {std::pair(10106, false), {10201, true}}) {
    Close(panels::UIFbLevelPanel);
    OpenMap({map});
    EXPECT_EQ(IsShown("idleCamp/mayCamp"), is_there);
  }
  // Here 10310 is next but its level requirement is not met, so the suggestion has to appear on
  // the map of 10309, the furthest stage won.
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10310, "maxTongguanWave": 10309}})");
  RoleDataCenter::Info().lv = 27;
  Close(panels::UIFbLevelPanel);
  OpenMap({10309});
  EXPECT_TRUE(IsShown("idleCamp/mayCamp")) << "the next stage needs a higher level";
}

TEST_F(MapTest, ACampIsSuggestedOnceAStageIsWon) {
  for (const bool won : {false, true}) {
    Answer("GC_Update_RoleWar", won ? R"({"roleWarBean": {"maxWave": 10102, "maxTongguanWave": 10101}})"
                                    : R"({"roleWarBean": {"maxWave": 10101}})");
    OpenMap();
    // With waveId 0 the camp stands on no stage. The message arrives after the map has opened, so
    // the suggestion must follow it without a reopening.
    Answer("GC_On_Hook_Info", R"({"waveId": 0})");
    EXPECT_EQ(IsShown("idleCamp/mayCamp"), won);
    Close(panels::UIFbLevelPanel);
  }
}

TEST_F(MapTest, TheCampMovesAndItsRaisedYieldsFloatUp) {
  OpenMap();
  EXPECT_THAT(Texts("idleCamp"), Contains("4,677")) << "as much as a collection gives";
  Tap("idleCamp/move");
  // The list counts from 0, so entry 6 is stage 7, as the check on its camp below confirms.
  Tap("waveListGrid/6");
  Tap("hangUpBtn");
  Wait(0.3);
  // Both figures are hourly yields with the 5 % bonus: 33 × 60 × 1.05 = 2,079 before the move and
  // 36 × 60 × 1.05 = 2,268 after it. They float up only briefly, hence the short wait before and
  // the longer one after.
  EXPECT_THAT(Texts("risingYields"), IsSupersetOf({"2,079 an hour", "2,268 an hour"}));
  Wait(3);
  EXPECT_TRUE(IsShown("stage 7/camp"));
  EXPECT_FALSE(IsShown("stage 6/camp"));
  EXPECT_FALSE(IsShown("risingYields"));
}

TEST_F(MapTest, APurchaseThatRaisesTheVipLevelAddsToTheTakings) {
  const auto takings = [] {
    return HangUpDataCenter::State().GetRewardCount(static_cast<int32_t>(EItemType::Silver));
  };
  OpenMap();
  const int32_t before = takings();  // with a bonus of 5 %
  constexpr int32_t kMostGems = 7;   // they lead to a VIP level with 25 %
  ChargeCGMessage::CG_Charge_Direct(kMostGems);
  Settle();
  // Dividing by 105 takes out the old bonus and multiplying by 125 puts in the new one. Takings of
  // 4,677 become 5,567 this way, while 4,455 raised directly by 25 % gives 5,568, so the tolerance
  // absorbs the rounding.
  EXPECT_NEAR(takings(), before * 125 / 105, 5);
  // The label on the map must follow the purchase too, not just the value behind it.
  EXPECT_THAT(Texts("idleCamp"), Contains(Format("{0:N0}", takings())));
}

TEST_F(MapTest, AChosenStageStaysChosen) {
  OpenMap();
  Tap("stage 5");
  constexpr std::string_view stage = "A Sticky Business";
  ASSERT_THAT(Texts("sheet"), Contains(stage));

  Tap("idleCamp/move");
  Tap("waveListGrid/6");
  Tap("hangUpBtn");
  Wait(3);
  EXPECT_THAT(Texts("sheet"), Contains(stage)) << "the team rests elsewhere";

  Tap("idleCamp/move");
  // The first press of the back key must be used up by the open list; the map closes only by its
  // own step further down.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_FALSE(IsShown("waveListGrid"));
  EXPECT_TRUE(IsOpen(panels::UIFbLevelPanel)) << "the back key folds the list alone";

  Close(panels::UIFbLevelPanel);
  // The map is reopened at stage 3 so that choosing stage 5 is a change again, and a remembered
  // choice cannot be mistaken for the default.
  Open(panels::UIFbLevelPanel, {10103, 10103});
  Settle();
  Tap("stage 5");
  // Going to the tower replaces the whole scene, so the choice has to outlive the map's panel to
  // be there on the way back.
  GameStateManager::Instance().Start(SceneStart::Tower);
  FinishLoading();
  GoBack();
  FinishLoading();
  Wait(1);
  EXPECT_THAT(Texts("sheet"), Contains(stage)) << "on the way back";
  EXPECT_EQ(MapPosition::Current().curShowArrowWaveID, 10107) << "the arrow leads on";
}

TEST_F(MapTest, TheIdleTeamKeepsItsWavesMonstersComingAndFalling) {
  OpenMap();
  Tap("statue");
  const Node& scene = Find("battle/scene");
  float nearest = 1000;
  bool fell = false, flashed = false;
  // 900 frames are 30 seconds, taken one at a time because the flash of a hit may last only a few
  // frames; the flags collect whatever any frame shows.
  for (int frame = 0; frame < 900; ++frame) {
    Frames(1);
    flashed |= IsShown("scene/effectSample");
    for (UIModel* figure : scene.GetComponentsInChildren<UIModel>()) {
      if (figure->node().Name() != "monsterSample") continue;
      fell |= figure->Alpha() < 1;
      // Positions count only in the last 5 seconds, so the result proves that monsters still
      // arrive after a long while. nearest starts at 1000, so if none came the check for less than
      // 300 would fail.
      if (frame > 750) nearest = std::min(nearest, figure->node().Position().x);
    }
  }
  EXPECT_TRUE(fell);
  EXPECT_TRUE(flashed);
  EXPECT_LT(nearest, 300);
}

TEST_F(MapTest, StaminaIsBoughtAndUsedFromTheMap) {
  OpenMap();
  const int64_t stamina = OwnedCount(EItemType::Strength);
  Tap("stamina/moneyAddButton");
  Tap("buyBtn");
  Tap("CommonRewardPanel/collect");
  EXPECT_THAT(Texts("vipInfo"), Contains("Purchases left today: 2/3"));
  Tap("useBtn");
  // Checked after both buying and using: together the two steps must add exactly 60.
  EXPECT_EQ(OwnedCount(EItemType::Strength), stamina + 60);
}

TEST_F(MapTest, ATiredTeamIsLedToMoreStamina) {
  // Prepared before the map opens, so that the stamina the map learns of is 8, too little for five
  // sweeps.
  WillAnswer("GC_Show_Physical", R"({"physicalInfo": {"physical": 8}})");
  OpenMap({10101});
  Sent();
  Tap("btnSaoDang5Times");
  Wait(0.2);
  EXPECT_TRUE(IsOpen("City/StrengthEnergyBuyPanel"));
  // Showing the shop is not enough; the sweep itself must not be requested while stamina is short.
  EXPECT_THAT(Sent(), testing::Not(Contains(HasSubstr("CG_War_Sweeps"))));
  Close("City/StrengthEnergyBuyPanel");
  WillAnswer("GC_Show_Physical", R"({"physicalInfo": {"physical": 40}})");  // it has come back meanwhile
  Tap("btnSaoDang5Times");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_War_Sweeps")));
}

TEST_F(MapTest, WhoTapsTheResultOfASweepAwaySweepsNoMore) {
  OpenMap({10101});
  // The point is fixed before the first tap, because the later taps are meant to land on the same
  // spot whatever has appeared there by then.
  const Vec2 place = PointToTap("btnSaoDangTimes").value();
  Sent();
  // This switch is shared by all tapped spots. It is turned on just for these quick taps and put
  // back afterwards, so that later tests tap under the usual conditions.
  TappedSpot::minds_haste = true;
  for (int tap = 0; tap < 6; ++tap) {
    Input::Current().Down(0, place);
    Frames(2);
    Input::Current().Up(0, place);
    // A tap every 14 frames is about two a second, the pace of someone tapping a result away.
    Frames(12);
  }
  TappedSpot::minds_haste = false;
  // A single sweep goes out as CG_War_Start, whereas the button for five sends CG_War_Sweeps. Just
  // the first of the six taps may cause one.
  const auto is_sweep = [](const std::string& request) { return request.starts_with("CG_War_Start"); };
  EXPECT_EQ(std::ranges::count_if(Sent(), is_sweep), 1);
}

TEST_F(MapTest, WhoeverHasJustBegunALevelIsLedToTheLastStageHeCanSweep) {
  SignIn("reveller");
  // The 0 after the comma asks for a stage to sweep. The level just begun has none yet, so the map
  // must fall back to the last stage of level 102.
  GoTo("City/UIFbLevelPanel,0");
  Wait(0.2);
  EXPECT_EQ(MapPosition::Current().curWaveID, 10210);
}

TEST_F(MapTest, TasksLeadToTheFurthestStageThatIsOpenAndHasFightsLeft) {
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10206, "maxTongguanWave": 10205}})");
  // Follows a link and reports the stage it led to. The map is closed each time so the next link
  // opens it anew; MapPosition keeps the stage after that.
  const auto leads_to = [this](std::string_view place) {
    GoTo(place);
    Wait(0.2);
    Close(panels::UIFbLevelPanel);
    return MapPosition::Current().curWaveID;
  };
  constexpr std::string_view kFight = "City/UIFbLevelPanel", kSweep = "City/UIFbLevelPanel,0";
  EXPECT_EQ(leads_to(kFight), 10205) << "the next one opens at a higher level";
  // All ten fights at 10205 are used, so a fight leads to 10204. That stage has two stars and
  // cannot be swept, so a sweep leads one further back, to 10203 with three.
  Answer("GC_War_Info", R"({"LevelId": 102, "WaveInfoList": [
    {"waveId": 10205, "star": 3, "num": 10}, {"waveId": 10204, "star": 2}, {"waveId": 10203, "star": 3}]})");
  EXPECT_EQ(leads_to(kFight), 10204) << "nobody can fight there more often today";
  EXPECT_EQ(leads_to(kSweep), 10203);

  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10103, "maxTongguanWave": 10102}})");
  // No stage has fights left now, so the link cannot look for one and takes the furthest stage won
  // instead of the first.
  for (const int32_t stage : {10101, 10102, 10103}) BattleFieldDataCenter::FindWave(stage)->num = 10;
  EXPECT_EQ(leads_to(kFight), 10102) << "where more fights can be bought";
}

TEST_F(MapTest, TheChosenNumberOfSweepsIsFought) {
  Open("City/FbSaoDangUIpanel");
  // One tap leaves two sweeps chosen, so the gold must grow by 2 × 1,300 = 2,600.
  Tap("btnReduceTimes");
  const int64_t gold = Gold();
  Tap("startBtn");
  EXPECT_EQ(Gold(), gold + 2 * 1300);
}

TEST_F(MapTest, StarRewardsAreClaimedOnce) {
  OpenMap();
  const int64_t gold = Gold();
  Tap("allStarImg");
  Tap("getAllBtn");
  EXPECT_EQ(Gold(), gold + 2000);
  EXPECT_THAT(Texts("awardList"), IsSupersetOf({"Collected", "1 more to go"}));
  Close(panels::FbAllStarAwardPanel);
  // With the first gift collected, the map has to point to the next goal at once, without being
  // reopened.
  EXPECT_THAT(Texts("nextGift"), ElementsAre("15")) << "stars";
}

TEST_F(MapTest, TheLineUpIsTheTeamThatFightsAndGivesTheRoleItsPower) {
  const int64_t weakest = HeroQueries::GetHeroDataByHeroId(kWeakest)->Key();
  std::vector<int64_t> fighters;
  // Does two things: it returns the summed power of the heroes a fight at 10107 would really take,
  // and refills fighters with their keys. Checks on fighters therefore need a call to power() just
  // before them.
  const auto power = [&] {
    fighters.clear();
    int64_t sum = 0;
    for (const auto& hero : battle::PlayerSetup(10107, BattleType::NORMAL_BATTLE, {}).heroes) {
      fighters.push_back(hero.xyKey);
      sum += hero.heroBean->fightPower;
    }
    return sum;
  };
  EXPECT_EQ(RoleDataCenter::Info().fightpower, power());
  EXPECT_THAT(fighters, SizeIs(6));
  OpenMap();
  Tap("stage 7");
  EXPECT_THAT(Texts("teamCard"), Contains(Format("{0:N0}", power())));
  // Empties slots 1 to 5 and leaves slot 0, the hero with key 5001. The weakest hero then joins
  // from the list below, which makes a team of two.
  for (int slot = 1; slot < 6; ++slot) Tap(Join("item ", slot, "/portrait"));
  Tap("downFormationGrid/11/portrait");
  ConfirmTeam();
  // Calling power() here also refreshes fighters for the next check; without it the six of the old
  // team would still be in there.
  EXPECT_EQ(RoleDataCenter::Info().fightpower, power());
  EXPECT_THAT(fighters, testing::UnorderedElementsAre(5001, weakest));
}

TEST_F(MapTest, TipsBeforeADuelTurnAroundAndStartTheGuidedFight) {
  // One object plays both parts: as the guide it reports the event of the first duel, and as the
  // replay scene it counts the jumps. It is declared before slot and so is destroyed after it,
  // which keeps the slot from outliving what it refers to.
  struct : GuidePort, PvpReplayScene {
    GuidePosition Position() override { return {.openEvent = EmGuideEvent::FirstEnterClimbTowerPVP}; }
    void JumpToFight() override { ++jumps; }
    int jumps = 0;
  } guided;
  const auto slot = ScreenSlot<PvpReplayScene>::Fill(guided);
  Open(panels::PvpPanel_BeforTip);
  // Going back from the first of three tips wraps round to the last, where there is nothing
  // further to go on to.
  Tap("prevBtn");
  EXPECT_THAT(Texts(), IsSupersetOf({"Keep good company", "3/3"}));
  EXPECT_FALSE(IsShown("nextBtn"));
  Tap("prevBtn");
  EXPECT_FALSE(IsShown("paopaoBg2"));
  // Leafing through the tips must not start the fight; closing them does, exactly once.
  EXPECT_EQ(guided.jumps, 0);
  Close(panels::PvpPanel_BeforTip);
  EXPECT_EQ(guided.jumps, 1);
}

TEST_F(VeteranMapTest, TheWayToANewNightmareNamesAStageThatIsNotWonYet) {
  // std::exchange lowers the limit to two chapters and hands back the old one, which is restored
  // at the end because the constants are shared with other tests. The check between them is an
  // EXPECT, so the restoring line is reached even if it fails.
  const int32_t chapters = std::exchange(EditConstants().maxChapterNum, 2);
  OpenMap();
  Tap("nightmare");
  Wait(0.2);
  Tap("btnNextUnit");
  EXPECT_THAT(Texts(), Contains("Clear stage 10 of Snow Pass first"));
  EditConstants().maxChapterNum = chapters;
}

TEST_F(VeteranMapTest, AnOfferWaitsUntilTheMapIsInSight) {
  StandInPanels stand_ins;
  stand_ins.Add("City/LimitActivityPanel");
  PlayerPreferEntries::ShowInHangupOnce.Set(1);
  OpenMap();
  // The edition becomes the last digit of endTime, giving 4000000000001 and then 4000000000002.
  // The first offer is marked as seen at the start of the second round, so the same activity with
  // another end time has to count as new.
  for (const char* edition : {"1", "2"}) {  // the second one is news
    LimitedOffers::NoteOffersSeen();
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "activityId": 456, "activityKind": 1, "type": 456,)",
                R"( "endTime": 400000000000)", edition, "}]}"));
  }
  // The task panel now covers the map, so entering the city may not bring up the offer yet.
  Open(panels::UITaskNewPanel);
  PlayerPreferEntries::ShowInHangupOnce.Set(0);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::EnterCity);
  Wait(1);
  EXPECT_THAT(stand_ins.Take(), IsEmpty());
  // The first press of the back key uncovers the map and lets the offer appear once. The second
  // closes the offer, and the same event must not bring it back.
  for (const size_t pop_ups : {1, 0}) {  // the second way back is from the offer itself
    ReturnUtil::AndroidEscapeForReturn();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::EnterCity);
    Wait(1);
    EXPECT_THAT(stand_ins.Take(), SizeIs(pop_ups));
  }
}

TEST_F(VeteranMapTest, ArrowsPostcardsAndTabsLeadAcrossTheCampaign) {
  OpenMap();
  EXPECT_FALSE(IsShown("btnNextUnit"));
  Tap("btnPreUnit");
  EXPECT_THAT(Texts("sheet"), Contains("The Harvest Ogre"));
  Tap("topBar/title");
  // The first tap on a postcard only brings it forward and the second enters its level, hence the
  // same line twice with time between.
  Tap("gridLevel/0");  // comes to the front
  Wait(0.5);
  Tap("gridLevel/0");
  EXPECT_THAT(Texts("topBar"), Contains("Lantern Meadow"));

  Tap("elite");
  Wait(0.2);
  // Elite stages have a details panel of their own, so each change of tab must close the other
  // kind; otherwise both would lie over the map.
  EXPECT_FALSE(IsOpen(panels::FbWaveDetailPanel));
  EXPECT_THAT(Texts("sheet"), Contains("The Mill by Night"));
  Tap("normal");
  Wait(0.2);
  EXPECT_FALSE(IsOpen(panels::FbSpecialWaveDetailUIpanel));
  // Returning to the normal stages leads to the furthest level, not to Lantern Meadow, from which
  // the tab was left.
  EXPECT_THAT(Texts("topBar"), Contains("Snow Pass"));
}

TEST_F(MapTest, WhatAWinOpensStaysClosedUntilItsStarsAreCounted) {
  constexpr int32_t kStory = 901;
  const int32_t stars = BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(101);
  // The second value is the level's star total before the fight, so this stage's own stars are
  // taken off. In level 102 a full 30 less the 3 of its last stage gives the 27 used further down.
  LastFight().stage = {10106, stars - BattleFieldDataCenter::StarsOf(10106)};
  // The dialogue runs while the map opens and holds back the counting, so stage 7 must still be
  // without its number until the dialogue ends.
  DialogueLogic::PlayDialog(kStory, false);
  OpenMap({10106});
  EXPECT_THAT(Texts("stage 6"), Contains("6"));
  EXPECT_THAT(Texts("stage 7"), Not(Contains("7")));
  DialogueLogic::FinishDialogImmediatly(true);
  Wait(7);
  EXPECT_THAT(Texts("stage 7"), Contains("7"));
}

TEST_F(VeteranMapTest, TheLastWinOfALevelLeadsThroughTheCloudsToTheNext) {
  RoleDataCenter::War().maxWave = 10301;
  // Stages the moment after winning 10210: the level stood at 27 stars before, and maxWave already
  // lies in level 103. The map must first show the old total and then count up and travel on.
  LastFight().stage = {10210, 27};
  OpenMap({10210});
  EXPECT_THAT(Texts("starAwardCtrl"), Contains("27/30"));
  Wait(7);
  EXPECT_THAT(Texts("sheet"), Contains("First Snow"));
  // These are the stars of level 103, so the total has changed together with the map. Going back
  // shows that level 102 did reach its full 30.
  EXPECT_THAT(Texts("starAwardCtrl"), Contains("24/30"));
  Tap("btnPreUnit");  // touches count again
  EXPECT_THAT(Texts("starAwardCtrl"), Contains("30/30"));
}

TEST_F(VeteranMapTest, AnOfferWaitsForTheStarsAndForTheWayToTheNextLevel) {
  StandInPanels stand_ins;
  stand_ins.Add("City/LimitActivityPanel");
  LimitedOffers::NoteOffersSeen();
  Answer("GC_Show_Activity", R"({"activityList": [{"operType": 1, "activityId": 456, "activityKind": 1,
                                 "type": 456, "endTime": 4000000000001}]})");
  RoleDataCenter::War().maxWave = 10301;
  LastFight().stage = {10210, 27};
  OpenMap({10210});
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::EnterCity);
  Wait(1);
  // After one second the stars are still being counted, and an offer now would interrupt the way
  // to the next level.
  EXPECT_THAT(stand_ins.Take(), IsEmpty());
  Wait(7);
  EXPECT_THAT(stand_ins.Take(), SizeIs(1));
  Close("City/LimitActivityPanel");
  EXPECT_THAT(Texts("sheet"), Contains("First Snow"));
}

TEST_F(VeteranMapTest, WhoComesBackForHisChestsStaysThere) {
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  RoleDataCenter::War().maxWave = 10301;
  LastFight().stage = {10210, 27};
  Tap("campaign");
  Wait(0.5);
  Tap("btnPreUnit");
  // As long as the automatic journey takes in the tests above, so that finding the player still in
  // Autumn Mill shows the journey was called off and not just unfinished.
  Wait(7);
  EXPECT_THAT(Texts("topBar"), Contains("Autumn Mill"));
  EXPECT_THAT(Texts("starAwardCtrl"), Contains("30/30"));
}

TEST_F(VeteranMapTest, OnlyTheCitysButtonLeadsBackToTheTrials) {
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  const auto shows_trials = [this] {
    Wait(1.5);
    return IsShown("trialBar");
  };
  Tap("campaign");
  Wait(0.5);
  Tap("trials");
  EXPECT_TRUE(shows_trials());
  Close(panels::UIFbLevelPanel);
  // The city's button must return to the trials, because that is where the map was left.
  Tap("campaign");
  EXPECT_TRUE(shows_trials());
  for (const std::string_view link :
       {"City/UIFbLevelPanel", "City/UIFbLevelPanel,0", "City/UIFbLevelPanel,10110"}) {
    // Each round goes back to the trials first, so that they are again the place last left when
    // the next link is followed.
    Tap("trials");
    EXPECT_TRUE(shows_trials());
    Close(panels::UIFbLevelPanel);
    GoTo(link);
    EXPECT_FALSE(shows_trials()) << link;
  }
}

TEST_F(VeteranMapTest, TrialsThatDidNotComeWithTheLoginAreAskedForAgain) {
  // Prepared before signing in, because the trials are asked for during the login. After this
  // refusal the tap on the trials must ask once more, and that request gets the good answer.
  WillAnswer("GC_Relation_War_Info", R"({"feedback": -1002})");
  SignInAgain();
  OpenMap();
  WillAnswer("GC_Relation_War_Info", R"({"feedback": 1000})");
  Tap("trials");
  Wait(1.5);
  EXPECT_TRUE(IsShown("trialBar"));
}

TEST_F(VeteranMapTest, TheLastBoxOfALaterLevelIsFoughtFor) {
  OpenMap({10301});
  Tap("box 3");
  // Level 103 has 24 of its 30 stars in this save, so 6 are missing. Level 102 has all of them,
  // and there the same button starts the fight.
  EXPECT_THAT(Texts("FbStarAwardUIpanel"), Contains("Stars still needed to face its guards: 6"));
  Close("City/FbStarAwardUIpanel");
  OpenMap({10201});
  Tap("box 3");
  Sent();
  Tap("FbStarAwardUIpanel/button");
  // Fights for a gift begin with place 71, so the third box of level 102 is guarded at 10273.
  EXPECT_THAT(Sent(), Contains("CG_War_Start isFast=0 waveId=10273 num=1"));
  FinishLoading();
}

TEST_F(VeteranMapTest, AnEliteStageIsSweptOutAndReset) {
  OpenMap({10151});
  Tap("btnSaoDang5Times");
  Tap("btnSureGo");
  EXPECT_THAT(Texts("saodangGrid"), IsSupersetOf({"Total", "5,000"}));
  Tap("btnSureGo");
  const int64_t gems = RoleDataCenter::Resources().diamond;
  Tap("resetBtn");
  Tap("normalOkBtn");
  // The reset costs 50 gems and gives back all three fights of the day, even though they were used
  // up by sweeping.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 50);
  EXPECT_THAT(Texts("sheet"), Contains("Fights left today: 3/3"));
}

TEST_F(VeteranMapTest, EliteAndNightmareStagesCanBeWon) {
  for (const int32_t wave : {10251, 10261}) {
    OpenMap({wave});
    Tap("enterBattleBtn");
    FinishLoading();
    PlayFight();
    BackToTheMap();
    // One win must count as exactly one fight of today, which for the nightmare stage last visited
    // leaves the 2/3 checked after the loop.
    EXPECT_EQ(Progress::FindWave(wave)->num, 1) << wave;
    EXPECT_TRUE(IsOpen(panels::FbSpecialWaveDetailUIpanel));
  }
  EXPECT_THAT(Texts("totalFightTimesObj"), Contains("2/3"));
}

TEST_F(VeteranMapTest, AGuardBarsTheWayUntilItIsBeaten) {
  OpenMap({10361});
  Tap("enterBattleBtn");
  EXPECT_THAT(Texts("FbChallengeUIpanel"), Contains("In your way: The Frost Players"));
  Tap("FbChallengeUIpanel/fight");
  EXPECT_TRUE(IsOpen("Battle/PvpPanel"));
  LeaveFight();
  // How long the return takes is not fixed, so this polls for the panel. The limit of 100 rounds
  // makes a missing return end in a failed check instead of an endless loop.
  for (int i = 0; i < 100 && !IsOpen(panels::FbSpecialWaveDetailUIpanel); ++i) Settle();
  EXPECT_EQ(MapPosition::Current().curWaveID, 10361);
  Tap("enterBattleBtn");
  EXPECT_FALSE(IsOpen("City/FbChallengeUIpanel"));
}

TEST_F(VeteranMapTest, AGarrisonIsSentExtendedAndRecalled) {
  OpenMap({10161});
  Tap("stationBtn");
  // Stamina is set to zero twice: at once for the value held now, and prepared for the next
  // request, whose answer would otherwise fill it up again.
  Answer("GC_Update_Physical", R"({"physicalInfo": {"physical": 0}})");
  WillAnswer("GC_Show_Physical", R"({"physicalInfo": {"physical": 0}})");
  Tap("btnFightAgain");
  EXPECT_TRUE(IsOpen(panels::StrengthEnergyBuyPanel));
  Close(panels::StrengthEnergyBuyPanel);
  Tap("btnSelectedStation");
  Tap("heroListGrid/0/chooseBtn");
  EXPECT_TRUE(IsShown("stage 1/camp"));
  Tap("btnAddTime");
  Tap("options/1");
  Tap("confirmBtn");
  // The remaining time may already have dropped below eight hours when it is read, so both 08 and
  // 07 are accepted. The two entries are wrapped as Matcher<std::string> because a braced list
  // needs a single type.
  EXPECT_THAT(Texts("FbNightmareWaveUIpanel"),
              IsSupersetOf({testing::Matcher<std::string>("2,500"),
                            testing::Matcher<std::string>(testing::MatchesRegex("0[78]:.*"))}));

  // This message concerns stage 10261 while the window shows 10161, so the garrison on show must
  // remain and still be there to recall.
  Answer("GC_Update_StationedInfo", R"({"waveId": 10261, "stationedHerokey": 0})");
  Tap("btnCancelStation");
  Tap("OKBtn");
  EXPECT_TRUE(IsShown("btnSelectedStation"));
  EXPECT_FALSE(IsShown("stage 1/camp"));
}

TEST_F(VeteranMapTest, AGarrisonsIncomeIsCollectedWhenItsTimeIsUp) {
  OpenMap({10161});
  Tap("stationBtn");
  Answer("GC_Update_StationedInfo", R"({"waveId": 10161, "stationedHerokey": 5001, "incomeCd": 2000})");
  EXPECT_FALSE(IsShown("btnStationGet"));
  // The income is due after 2000 milliseconds, so three seconds are enough for the button to
  // appear, which it must do without a further message.
  Pass(3);
  Sent();
  Tap("btnStationGet");
  EXPECT_THAT(Sent(), Contains("CG_Income_StationedInfo waveId=10161"));
}

TEST_F(VeteranMapTest, AStageWhoseGuardIsHomeHasADotUntilHisIncomeIsCollected) {
  constexpr int32_t kStage = 10161, kGuard = 5001;
  WarCGMessage::CG_StationedInfo(kStage, kGuard);
  Settle();
  // The early return has to come first: once the guard is home, the dot stays until his income is
  // collected.
  for (const bool home : {false, true}) {
    ComeBackAfter(home ? 5 : 1);
    OpenMap({kStage});
    EXPECT_EQ(IsShown("stage 1/news/dot"), home);
  }
  EXPECT_FALSE(IsShown("stage 2/news/dot"));
  Tap("stationBtn");
  Tap("btnStationGet");
  EXPECT_FALSE(IsShown("stage 1/news/dot"));
}

TEST_F(VeteranMapTest, AnotherCopyOfAGuardIsFree) {
  OpenMap({10161});
  WarCGMessage::CG_StationedInfo(10161, 5001);
  Answer(
      "GC_HeroDetailedList_Show",
      R"({"isInit": 0, "showHeroDetailedList": [{"key": 77, "heroId": 10017, "lv": 100, "fightPower": 99999}]})");
  OpenMap({10261});
  Tap("stationBtn");
  Tap("btnSelectedStation");
  // The hero stationed at 10161 stays in the list but is marked as taken. The new one has a key of
  // his own, 77, and can be sent, since a garrison is tied to the hero's key and not to the kind
  // of hero.
  EXPECT_TRUE(IsShown("heroListGrid/2/objStation"));
  Sent();
  Tap("heroListGrid/0/chooseBtn");
  EXPECT_THAT(Sent(), Contains("CG_StationedInfo waveId=10261 heroKey=77"));
}

TEST_F(VeteranMapTest, WhoeverWasTheFirstOnANightmareStageStandsBelowIt) {
  OpenMap({10161});
  EXPECT_FALSE(IsShown("stage 3/firstKill"));
  EXPECT_TRUE(IsShown("stage 1/firstKill"));
  // The name below the stage is that of whoever was first, which is not this player although he
  // has won the stage.
  EXPECT_THAT(Texts("stage 1/firstKill"), testing::Not(Contains(RoleDataCenter::Info().name)));
}

TEST_F(VeteranMapTest, ASwipeLeadsToTheNeighbouringMap) {
  OpenMap({10201});
  Input::Current().Down(0, {900, 520});
  // The finger moves 300 units to the left in separate frames, so the map sees a movement and not
  // a jump. Dragging to the left leads on from level 102 to level 103.
  for (const float x : {900, 800, 600}) {
    Input::Current().Move(0, {x, 520});
    Frames(1);
  }
  Input::Current().Up(0, {600, 520});
  Wait(0.2);
  EXPECT_THAT(Texts("topBar"), Contains("Snow Pass"));
}

TEST_F(VeteranMapTest, ATrialIsWonAndOpensItsNextStep) {
  OpenMap();
  Tap("trials");
  Wait(1.5);
  Tap("stage 2");
  Wait(0.2);
  // Stage 2 stays closed until the trial before it has been passed, and the tap must say so
  // instead of opening the list.
  EXPECT_THAT(Texts(), Contains("This trial has not opened yet"));
  Tap("stage 1");
  Tap("listCtrl/1/titleBar");
  Wait(0.5);
  EXPECT_THAT(Texts("listCtrl/1"), Contains("Pass First Light (Grim)"));
  Tap("listCtrl/0/titleBar");
  Wait(1);
  Sent();
  Tap("listCtrl/0/fightButton");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Relation_War_Start warType=1 waveId=101011")));
  FinishLoading();
  PlayFight();
  BackToTheMap();
  Wait(1);
  EXPECT_THAT(Texts("HardBattleFieldChooseDifficultyPanel"), IsSupersetOf({"Passed", "2"}));
  // With no attempts left, repeating a step already passed must not ask for gems, since such a
  // fight brings no reward.
  NightmareCopy::State().nightmareCurChallengeTimes = 0;
  Tap("listCtrl/0/fightButton");
  EXPECT_FALSE(IsShown("OKBtn"));  // no gems for what brings nothing

  // A new sign-in shows that the trial's progress was kept and not merely displayed.
  SignInAgain();
  OpenMap();
  EXPECT_THAT(Texts("trialBar"), Contains("Pitter-Patter"));
}

TEST_F(VeteranMapTest, ATrialLimitsOnlyItsOwnLineUp) {
  // The object is never handed to anything, so its construction alone puts the rule in place, and
  // it has to live as long as the line-ups are open.
  struct : TeamRulesPort {
    int32_t TrialTeamSize(int32_t, int32_t) override { return 2; }
  } rules;
  OpenMap();
  Tap("trials");
  Wait(1.5);
  Tap("stage 1");
  Tap("listCtrl/0/titleBar");
  Wait(1);
  Tap("listCtrl/0/changeFormationBtn");
  Wait(0.5);
  EXPECT_THAT(Texts("CommonFormationPanel"), Contains("2/2"));
  Close(panels::BattleFormationPanel);
  // The campaign's own line-up is opened while the rule of two is still in force, and must
  // nevertheless offer all eight places.
  formation::Open({.tag = std::string(CommonFormation::BattleFormationTag)});
  Wait(0.5);
  EXPECT_THAT(Texts("CommonFormationPanel"),
              IsSupersetOf({"8/8", "Only the first 6 fight duels and races."}));
}

TEST_F(VeteranMapTest, WhomATrialHasNoRoomForOnlySitsOutThatFight) {
  constexpr auto kTeam = CommonFormation::BattleFormationTag;
  // Opens the second step of stage 2 and presses the given button in it. The steps before it must
  // have been passed, which the save prepared below provides.
  const auto enter_trial = [this](const char* button) {
    Tap("trials");
    Wait(1.5);
    Tap("stage 2");
    Tap("listCtrl/1/titleBar");
    Wait(1);
    Tap(Join("listCtrl/1/", button));
    Wait(0.5);
  };
  // Prepared before the sign-in that loads it. Passing 101011 and 101021 opens step 101022, which
  // has room for two heroes fewer than usual.
  WillHold("trials", R"({"passed": [101011, 101021]})");
  SignInAgain();
  OpenMap();
  const auto line_up = CommonFormation::GetFormation(kTeam);
  ASSERT_EQ(CommonFormation::GetFormationNum(kTeam), 8);

  enter_trial("fightButton");
  EXPECT_THAT(Texts("CommonFormationPanel"),
              IsSupersetOf({"6/6", "Whoever fights here, your line-up stays as it is."}));
  // Removing one of the six leaves five to fight. The campaign's line-up of eight must come out
  // unchanged, because the trial keeps its team separately.
  Tap("item 5/portrait");
  ConfirmTeam();
  EXPECT_THAT(battle::RunningBattle::Get()->Sim().World().setup.heroes, SizeIs(5));
  PlayFight();
  BackToTheMap();
  EXPECT_EQ(CommonFormation::GetFormation(kTeam), line_up);

  Close("City/HardBattleFieldChooseDifficultyPanel");
  enter_trial("changeFormationBtn");
  EXPECT_THAT(Texts("CommonFormationPanel"), Contains("5/6")) << "the trial's team is there again";
  // Leaves four in the trial's team and closes the panel without a fight, so the change has to be
  // kept by closing alone.
  Tap("item 0/portrait");
  Tap("CommonFormationPanel/closeButton");
  SignInAgain();
  // A normal stage must still be fought by all eight, even after the trial's team has been changed
  // twice.
  OpenMap({10210});
  Tap("enterBattleBtn");
  ConfirmTeam();
  EXPECT_THAT(battle::RunningBattle::Get()->Sim().World().setup.heroes, SizeIs(8));

  SignInAgain();
  OpenMap();
  enter_trial("changeFormationBtn");
  EXPECT_THAT(Texts("CommonFormationPanel"), Contains("4/6")) << "on another day, too";

  Close(panels::BattleFormationPanel);
  Close("City/HardBattleFieldChooseDifficultyPanel");
  // One member of the trial's team is dismissed, so the fight button must show the line-up again
  // instead of starting with a gap.
  Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5001}]})");
  enter_trial("fightButton");
  EXPECT_TRUE(IsOpen(panels::BattleFormationPanel)) << "since one of them is gone";
}

TEST_F(VeteranMapTest, AFriendsHeroBearsTheFriendsName) {
  Answer("GC_War_Start", R"({"waveId": 10309, "heroHelpInfoList": [
      {"rolekey": 7, "roleName": "Mira", "heroDetailed": {"key": 70, "heroId": 10017, "lv": 80}}]})");
  FinishLoading();
  Frames(60);
  constexpr int32_t kPost = 1, kFriends = 0;
  battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
  // An ASSERT, because without the hero on his post there would be no name to look for.
  ASSERT_EQ(scene.Do({.kind = battle::CommandKind::SendHero, .post = kPost, .hero = kFriends}),
            battle::Refusal::None);
  const_cast<battle::BattleWorld&>(scene.Sim().World()).values.heroRes = 0;  // or a badge takes its place
  Frames(2);
  EXPECT_THAT(Texts("heroTitleParent"), Contains("Mira"));
}

TEST_F(VeteranMapTest, AHeroWhoJoinsAfterAFightIsShownBeforeTheWayBack) {
  // Sets the stage back to no stars, so that the win below is its first and brings the hero along.
  WillHold("campaign", R"({"stars": {"10210": 0}})");
  WarCGMessage::CG_War_Start(/*isFast=*/0, 10210, /*num=*/1);
  Settle();
  FinishLoading();
  PlayFight();
  Wait(6);
  // BackToTheMap is not called, so the new hero has to be presented while the result is still on
  // screen.
  EXPECT_TRUE(IsOpen(panels::HeroComposeUIPanel));
  EXPECT_THAT(Texts(), Contains("Fenn"));
}

TEST_F(VeteranMapTest, SomeCursesLimitTheTeam) {
  constexpr int32_t kNarrowStage = 101022, kDrought = 101062, kMost = 8;
  // A curse on this step takes away two of the eight places, which is the 6/6 that the line-up
  // shows in the test above.
  EXPECT_EQ(TeamRulesPort::Get().TrialTeamSize(kNarrowStage, kMost), kMost - 2);
  formation::Open({.tag = std::string(CommonFormation::BattleFormationTag), .trial = kDrought});
  Wait(0.5);
  Tap("grove");
  // Two Grove heroes are the most this trial allows; tapping the lock on a further one must give
  // the reason.
  Tap("downFormationGrid/1/lockButton");
  EXPECT_THAT(Texts(), Contains("At most 2 Grove heroes may join this fight."));
}

TEST_F(VeteranMapTest, ATrialWhoseAnswerComesLateStillKnowsItsStep) {
  // The answer arrives without a preceding request and without a warType, so the step has to be
  // taken from its waveId alone.
  Answer("GC_Relation_War_Start", R"({"waveId": 101011})");
  FinishLoading();
  EXPECT_EQ(CurrentFight().trial, 101011);
}

}  // namespace
}  // namespace game::campaign
