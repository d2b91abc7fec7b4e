/*
 * Plays the lessons about newly opened functions, and the cards that announce them, in a running
 * game that stands in the city. OpenByCard gives the player a record that lacks one lesson,
 * announces the function and closes its card, which starts the lesson; Follow then taps where the
 * hand points until it ends. The tests around them check what has to wait for a lesson, what the
 * back key or a tap beside the hand does, and what returns after a login. Replies of the server
 * are put in by hand.
 */
#include "app/back_key.h"
#include "data/activities/unlocked_gifts.h"
#include "data/heroes/hero_queries.h"
#include "data/publish.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/ui/dump.h"
#include "enums/activities.h"
#include "enums/guide.h"
#include "features/guide/announcements.h"
#include "features/guide/beginners_guide.h"
#include "framework/ui_context.h"
#include "panels/BagPanel.h"
#include "panels/CDKpanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "protocol/equip.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "support/game_test.h"
#include "tables/rows/activities.h"
#include "tables/rows/functions.h"

namespace game::guide {
namespace {

class GuidedTest : public GameTest {
 protected:
  explicit GuidedTest(std::string_view player) : GameTest(player) {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }

  // The record of somebody who has learned everything else.
  static std::string LacksOnly(int32_t function) {
    // Lists the groups of the lessons for other functions. If groups 31, 32 and 33 were the
    // lessons and 32 taught this function, the record would be {"eventIdList": [31,33]}.
    std::string learned;
    for (const GuideGroup* lesson : Machine()->Table().EventGuides(EmGuideEvent::NewFunctionOpenTips)) {
      if (lesson->openArgument != function) learned += Join(learned.empty() ? "" : ",", lesson->groupID);
    }
    return Join(R"({"eventIdList": [)", learned, "]}");
  }
  void ConfirmCard(int32_t function) {
    // The record goes in before the event, so that the lesson of this function counts as not yet
    // learned when its card is confirmed.
    Answer("GC_Load_Newguide", LacksOnly(function));
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, function);
    Settle();
    Tap("OpenFunctionShinePanel/close (1)");
  }
  void OpenByCard(int32_t function) {
    ConfirmCard(function);
    ASSERT_TRUE(IsPlaying());
  }

  // Taps what the hand points at, until the guide is done.
  void Follow() {
    // The limit makes a lesson that does not end fail at the check below instead of looping on.
    constexpr int kMaxSteps = 4, kFramesToPoint = 60;
    for (int step = 0; IsPlaying() && step < kMaxSteps; ++step) {
      Frames(kFramesToPoint);
      Tap("BeginnersGuidePanel/clickArea");
      Settle();
    }
    EXPECT_FALSE(IsPlaying());
    EXPECT_FALSE(UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI()) << "nothing has opened";
    // Clears what the lesson opened, so that the next function of a loop starts from the bare
    // city.
    UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity();
    Settle();
  }
};

class ToursTest : public GuidedTest {
 protected:
  ToursTest() : GuidedTest("veteran") {}
};

TEST_F(ToursTest, TheHandLeadsToEachFunctionFromTheMapAndFromItsCard) {
  for (const NewFunctionTemplateVO& function : NewFunctionTemplateVODataCenter::All()) {
    if (function.beginnersGuide != "1") continue;
    SCOPED_TRACE(function.functionNameLang);
    Open(panels::UIFbLevelPanel);
    // The first way in, from the map, needs no card and no prepared record.
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenPanelClicked, function.ID);
    ASSERT_TRUE(IsPlaying());
    Follow();

    constexpr int32_t kRecruiting = 3;  // the first steps lead there
    // Skips just the way by the card; the way from the map has been tried above.
    if (function.ID == kRecruiting) continue;
    OpenByCard(function.ID);
    Follow();
  }
}

TEST_F(ToursTest, TheCityTurnsToTheBuildingOfWhatHasNoLesson) {
  constexpr std::pair<int32_t, std::string_view> kBuildings[] = {{192, "SceneUIPanelCity/gate"},
                                                                 {22, "SceneUIPanelCity/mine"},
                                                                 {264, "SceneUIPanelCity/gate"},
                                                                 {181, "SceneUIPanelCity/arena"},
                                                                 {237, "SceneUIPanelCity/mill"}};
  for (const auto& [function, building] : kBuildings) {
    SCOPED_TRACE(building);
    // Not OpenByCard, which insists that a lesson is playing afterwards.
    ConfirmCard(function);
    Pass(2);
    // Holds if a finger can reach the building, so it is not enough that the building exists
    // somewhere in the city.
    EXPECT_TRUE(PointToTap(building));
  }
}

TEST_F(ToursTest, AnOfferWaitsUntilTheLessonIsOver) {
  constexpr int32_t kHeroWorkshop = 170, kFirstBossGift = 1551;
  // The offer is made before the lesson starts, so it is already waiting when the card is
  // confirmed. It must outwait both the lesson and the panel that the lesson opens.
  PopUpIfUnlocked(ActivityType::COPY_GIFT, *GiftsTemplateVODataCenter::GetTemplateVO(kFirstBossGift, true));
  OpenByCard(kHeroWorkshop);
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::OperationLimitActivityPanel));
  Tap("BeginnersGuidePanel/clickArea");
  Pass(3);
  EXPECT_FALSE(IsPlaying());
  EXPECT_FALSE(IsOpen(panels::OperationLimitActivityPanel)) << "over what the lesson is about";
  // Closes the panel that the lesson led to. With the city free again, the offer may come.
  ReturnUtil::AndroidEscapeForReturn();
  Pass(1);
  EXPECT_TRUE(IsOpen(panels::OperationLimitActivityPanel));
}

TEST_F(ToursTest, TheNextCardWaitsUntilThePlayerIsBackFromWhereTheLessonLed) {
  constexpr int32_t kHeroWorkshop = 170;
  OpenByCard(kHeroWorkshop);
  // Function 27 opens in the middle of the lesson. Its card is the one with Mystery Shop, expected
  // at the end.
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 27}]})");
  Pass(3);
  Tap("BeginnersGuidePanel/clickArea");
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::OpenFunctionShinePanel)) << "below what the lesson is about";
  ReturnUtil::AndroidEscapeForReturn();
  Pass(1);
  EXPECT_THAT(Texts("OpenFunctionShinePanel"), testing::Contains("Mystery Shop"));
}

TEST_F(ToursTest, AStepWhoseTargetIsOutOfSightLeavesTheBackKeyAlone) {
  constexpr int32_t kHeroWorkshop = 170;
  OpenByCard(kHeroWorkshop);
  // The bag covers the building that the lesson points at. The lesson goes on, but the back key
  // must still close the bag.
  Open(panels::BagPanel);
  Pass(3);
  ASSERT_TRUE(IsPlaying());
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_FALSE(IsOpen(panels::BagPanel));
  Pass(3);
  EXPECT_TRUE(IsShown("BeginnersGuidePanel/ring")) << "the city has turned on to the building";
}

TEST_F(ToursTest, AnIdlePlayerWhoIsNewInTheTowerIsLedThere) {
  Answer("GC_Tower_Info", R"({"towerId": 3})");
  Pass(16);  // long enough to count as idle
  ASSERT_TRUE(IsShown("IdleGuidePanel/hand")) << "at the way to the gate";
  // The dialog hides the hand but does not end the leading: the hand is there again at the next
  // stop.
  Open(panels::CDKpanel);
  EXPECT_FALSE(IsShown("IdleGuidePanel/hand")) << "over a dialog";
  Close(panels::CDKpanel);
  Tap("moreLeft");
  Pass(1.5);
  Tap("SceneUIPanelCity/gate");
  Pass(3);
  ASSERT_TRUE(IsOpen("City/CompetitiveEntranceUIpanel"));
  EXPECT_TRUE(IsShown("IdleGuidePanel/hand")) << "at the tower's entry";
}

// Takes the same way as the test before, except that the dialog is opened between turning the city
// and tapping the gate. That detour is what ends the leading.
TEST_F(ToursTest, WhoGoesElsewhereFirstIsNotLedOnAtOnce) {
  Answer("GC_Tower_Info", R"({"towerId": 3})");
  Pass(16);
  Tap("moreLeft");
  Open(panels::CDKpanel);
  Close(panels::CDKpanel);
  Pass(1.5);
  Tap("SceneUIPanelCity/gate");
  Pass(3);
  ASSERT_TRUE(IsOpen("City/CompetitiveEntranceUIpanel"));
  EXPECT_FALSE(IsShown("IdleGuidePanel/hand"));
}

TEST_F(ToursTest, ACardThatTheGameWasLeftWithComesAfterTheNextLogin) {
  constexpr int32_t kArena = 188;
  // Logs in again and returns the texts of the card that comes up, or an empty list if there is
  // none. The last expectation therefore also holds when no card is shown.
  const auto card = [this] {
    SignInAgain();
    Pass(2);
    Settle();
    return IsOpen("City/OpenFunctionShinePanel") ? Texts("OpenFunctionShinePanel")
                                                 : std::vector<std::string>();
  };
  BeginnersGuideLogic::CacheGuideEvt(EmGuideEvent::NewFunctionOpened, kArena);  // in a fight
  EXPECT_THAT(card(), testing::Contains("Arena"));
  EXPECT_THAT(card(), testing::Contains("Arena")) << "not confirmed yet";
  // Confirming is what makes the game forget the card; the login before it did not.
  Tap("OpenFunctionShinePanel/close (1)");
  EXPECT_THAT(card(), testing::Not(testing::Contains("Arena")));
}

TEST_F(ToursTest, WhatOpenedBeforeItHadACardIsNoNewsLater) {
  constexpr int32_t kArena = 188;
  auto& arena =
      const_cast<NewFunctionTemplateVO&>(*NewFunctionTemplateVODataCenter::GetTemplateVO(kArena, true));
  // The prompt is off while the event is cached and on again before the login. So what counts is
  // whether there was a card when the function opened, not whether there is one now.
  arena.isPrompt = 0;
  BeginnersGuideLogic::CacheGuideEvt(EmGuideEvent::NewFunctionOpened, kArena);
  arena.isPrompt = 1;
  SignInAgain();
  Pass(2);
  Settle();
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
}

TEST_F(ToursTest, WhoHasLongStrengthenedGearIsNotTaughtIt) {
  constexpr int32_t kStrengthening = 11;
  for (const Shared<HeroData>& hero : HeroQueries::GetAllHero())
    EquipCGMessage::CG_QuickDress_Equip(hero->Key());
  Settle();
  // Set before the login, which is when the record is asked for.
  WillAnswer("GC_Load_Newguide", LacksOnly(kStrengthening));  // kept by an older version
  SignInAgain();
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Pass(3);
  // The record still lacks the lesson, so the missing tip must come from the gear that the heroes
  // wear.
  ASSERT_TRUE(Machine()->LessonAhead(kStrengthening));
  EXPECT_FALSE(GetCurNewFunctionTip());
}

class GearLessonTest : public GuidedTest {
 protected:
  GearLessonTest() : GuidedTest("keeper") {}
};

TEST_F(GearLessonTest, TheFirstGearIsPutOn) {
  constexpr int32_t kGearBag = 10;
  OpenByCard(kGearBag);
  Follow();
  // Compares the start of the message alone, so it does not matter which hero is dressed.
  EXPECT_THAT(Sent(), testing::Contains(testing::StartsWith("CG_QuickDress_Equip")));
}

TEST_F(GearLessonTest, TheHandStaysWhenTheListOfHeroesIsDrawnAnew) {
  constexpr int32_t kGearBag = 10;
  constexpr int kFramesToPoint = 60;
  OpenByCard(kGearBag);
  Frames(kFramesToPoint);
  Tap("BeginnersGuidePanel/clickArea");
  Frames(kFramesToPoint);
  Settle();
  Frames(kFramesToPoint);
  ASSERT_TRUE(IsShown("BeginnersGuidePanel/ring")) << testing::PrintToString(Texts());
  Publish(EmDataType::HERO_DATA_LIST);
  // Looks at every one of the five frames, so a hand that vanishes for a single frame is noticed
  // too.
  for (int frame = 0; frame < 5; ++frame) {
    Frames(1);
    EXPECT_TRUE(IsShown("BeginnersGuidePanel/ring"));
  }
}

TEST_F(GearLessonTest, ComesAgainAfterALoginUntilItWasEnded) {
  constexpr int32_t kGearBag = 10;
  constexpr int kFramesToPoint = 60;
  // Asks the machine after a fresh login whether the lesson is still to come; null means that it
  // is done with.
  const auto comes_again = [this] {
    SignInAgain();
    return Machine()->LessonAhead(kGearBag) != nullptr;
  };
  WillAnswer("GC_Load_Newguide", LacksOnly(kGearBag));
  OpenByCard(kGearBag);
  ASSERT_TRUE(comes_again());
  Pass(2);
  Settle();
  // The login brought the card back, and confirming it starts the lesson a second time.
  Tap("OpenFunctionShinePanel/close (1)");
  Frames(kFramesToPoint);
  // A tap beside the hand ends the lesson for good: it is not ahead after the next login.
  Tap("BeginnersGuidePanel/maskBg");
  EXPECT_FALSE(IsPlaying());
  EXPECT_FALSE(comes_again());
}

TEST_F(GearLessonTest, ATapBesideTheHandEndsTheLessonForTheNextCard) {
  constexpr int32_t kGearBag = 10, kTasks = 4;
  constexpr int kFramesToPoint = 60;
  OpenByCard(kGearBag);
  QueueNewFunction(kTasks);
  // Stops at the first frame that shows the ring, so the tap below comes too early to count as an
  // answer to it.
  for (int frame = 0; frame < kFramesToPoint && !IsShown("BeginnersGuidePanel/ring"); ++frame) Frames(1);
  Tap("BeginnersGuidePanel/maskBg");
  EXPECT_TRUE(IsPlaying()) << "nobody has seen the hand yet";
  Frames(kFramesToPoint);
  // The queued card waits as long as the lesson plays. The tap that follows ends the lesson and
  // lets the card up.
  EXPECT_FALSE(IsShown("OpenFunctionShinePanel"));
  Tap("BeginnersGuidePanel/maskBg");
  Pass(1);
  EXPECT_THAT(Texts("OpenFunctionShinePanel"), testing::Contains("Tasks"));
}

}  // namespace
}  // namespace game::guide
