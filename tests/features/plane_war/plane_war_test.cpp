/*
 * Drives the airship screens from the hangar, and tests the arithmetic of talent points on its
 * own. The fixture opens the hangar in its constructor, so a test begins there, taps its way
 * through and reads the outcome from PlaneWarDataCenter. Some tests write to that state or feed in
 * an answer to reach a case quickly, such as an empty tank. Others sign in again to see that a
 * change was kept beyond the client's memory.
 */
#include "tables/rows/plane_war.h"
#include "core/durations.h"
#include "data/login/game_servers.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/PlaneWarMainBaseRefresh.h"
#include "engine/format.h"
#include "engine/ui/progress_bar.h"
#include "enums/game_flow.h"
#include "enums/modes.h"
#include "features/plane_war/talent_plan.h"
#include "panels/AirshipAttributePanel.h"
#include "panels/AirshipBattleJiesuanPanel.h"
#include "panels/AirshipEquipmentPanel.h"
#include "panels/AirshipHeroChoosePanel.h"
#include "panels/AirshipMainPanel.h"
#include "panels/AirshipShopPanel.h"
#include "panels/AirshipStarUpResultPanel.h"
#include "panels/AirshipWarReportPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/PvpAirfightResultPanel.h"
#include "support/scene_test.h"

namespace game::plane_war {
namespace {

using namespace testing;
using Airships = PlaneWarDataCenter;

class PlaneWarScreenTest : public SceneTest {
 protected:
  PlaneWarScreenTest() : SceneTest("veteran") { GoToHangar(); }

  void GoToHangar() { Open(panels::AirshipMainPanel); }
  void SignInToHangar() {
    SignInAgain();
    GoToHangar();
  }
  // Needs mainNetData to be there, which opening the hangar sees to. The tests call this anew for
  // each reading and copy the numbers they want to compare later.
  static const GC_Show_CrossPlane_Info_Msg& Main() { return *Airships::State().mainNetData; }
  static const PlaneData& Ship() { return Airships::State().planeData; }
};

TEST_F(PlaneWarScreenTest, AFightTakesFuelMovesTheScoreAndFillsABox) {
  const int32_t score = Main().score, fuel = Main().physical;
  Tap("fight");
  Until(GameState::GS_BATTLE_PVP);
  Pass(5);
  Tap("skipBtn");
  Pass(5);
  ASSERT_TRUE(IsOpen(panels::PvpAirfightResultPanel));
  // The texts are kept now because the result panel is left before the new score can be compared.
  const auto result = Texts("AirshipShowResultPanel");
  Tap("sureGo");
  Until(GameState::GS_CITY);
  Settle();
  EXPECT_NE(Main().score, score);
  // The fight may go either way, so the expected word follows from the direction in which the
  // score moved.
  EXPECT_THAT(result, Contains(Main().score > score ? "Victory" : "Defeat"));
  EXPECT_EQ(Main().physical, fuel - 1);
  Tap("chests/0/box");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);

  const int32_t reached = Main().score;
  SignInToHangar();
  EXPECT_EQ(Main().score, reached);
  // The first chest was opened above, and its state of 2 has to survive the new sign-in.
  EXPECT_EQ(Main().crossPlaneTaskList->front()->state, 2);
  Tap("reports");
  EXPECT_THAT(Texts("reports/0"), Contains(StartsWith("Your attack")));
  Tap("reports/0/replay");
  Until(GameState::GS_BATTLE_PVP);
  EXPECT_TRUE(CurrentFight().IsReport());
}

TEST_F(PlaneWarScreenTest, FuelIsSoldFiveTimesADay) {
  // The case that sells comes first, with 4 of the 5 purchases used. Buying goes straight on to a
  // search, which is cancelled so that the next round can tap fight again. With 5 used there is no
  // button to confirm, and the loop ends.
  for (const auto& [bought, is_sold] : {std::pair(4, true), {5, false}}) {
    Airships::State().mainNetData->physical = 0;
    Airships::State().mainNetData->physicalBuyTime = bought;
    const int32_t gems = RoleDataCenter::Resources().diamond;
    Tap("fight");
    ASSERT_EQ(IsShown("OKBtn"), is_sold);
    if (!is_sold) break;
    Tap("OKBtn");
    EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 30);
    Tap("search/cancel");
  }
}

TEST_F(PlaneWarScreenTest, TheBarReachesEachChestWithTheFightThatOpensIt) {
  constexpr float kPart = 1 / 3.f;  // of three chests
  // The chests open at 1, 4 and 8 fights, yet each takes an equal third of the bar. So 4 fights
  // fill two thirds rather than half, and 30 fill no more than 8 do.
  for (const auto& [fights, filled] : {std::pair(0, 0.f), {1, kPart}, {4, 2 * kPart}, {8, 1.f}, {30, 1.f}}) {
    Airships::State().mainNetData->dareNum = fights;
    // Writing the field alone tells the panel nothing; the event makes it read the number, and the
    // frame lets it draw.
    Publish(EmDataType::PlaneWarMainBaseRefresh, {int32_t{Airships::UPDATEDATA}});
    Frames(1);
    EXPECT_NEAR(Find("rewardBar").GetComponentInChildren<UIProgressBar>()->Value(), filled, 0.001) << fights;
  }
}

TEST_F(PlaneWarScreenTest, AnAttackIsToldOnceWhateverElseAsksForTheShip) {
  WillHold("plane_war", R"({"fought": 1})");  // whom others attack in the night
  ComeBackAfter(24);
  // This answer also carries the ship's data. It must not use up the news of the attack before the
  // hangar is opened, which is why the first opening still tells it and the second does not.
  CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);  // as for fuel
  Settle();
  for (const bool told : {true, false}) {
    Open(panels::AirshipMainPanel, {false});
    EXPECT_EQ(IsOpen(panels::AirshipBattleJiesuanPanel), told);
    if (told) Close(panels::AirshipBattleJiesuanPanel);
    Close(panels::AirshipMainPanel);
  }
}

TEST_F(PlaneWarScreenTest, ASearchEndsWithItsPanelOrItsButton) {
  enum class End { Cancelled, Closed, ClosedAtOnce };
  // ClosedAtOnce shuts the panel while the search is not yet on the screen, so the pending start
  // has to be dropped as well. The other two ends wait a second until it shows.
  for (const End end : {End::Cancelled, End::ClosedAtOnce, End::Closed}) {
    Open(panels::AirshipMainPanel, {false});
    Tap("fight");
    EXPECT_FALSE(IsShown("search")) << "the ship is still leaving";
    if (end != End::ClosedAtOnce) {
      Pass(1);
      ASSERT_TRUE(IsShown("search"));
    }
    if (end == End::Cancelled) {
      Tap("search/cancel");
    } else {
      Close(panels::AirshipMainPanel);
    }
    Sent();
    // Ten seconds give a search that was left running the time to ask for a fight.
    Pass(10);
    EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_CrossPlane_Fight"))));
  }
}

TEST_F(PlaneWarScreenTest, ACancelledMatchIsNotFought) {
  Airships::BeginMatch();
  // The fight is already there when the match is cancelled. CancelMatch still has to succeed, and
  // the three seconds show that no loading of the battle begins afterwards.
  CrossplaneCGMessage::CG_CrossPlane_Fight(true, BeginFight({.pvpType = EmPVPType::Airfight}));
  EXPECT_TRUE(Airships::CancelMatch());
  Pass(3);
  EXPECT_FALSE(GameStateManager::Instance().IsLoading());
  EXPECT_NE(GameStateManager::Instance().GetCurState(), GameState::GS_BATTLE_PVP);
}

TEST_F(PlaneWarScreenTest, PartsTalentsAndStarsStayWithTheShip) {
  Tap("parts/0");
  Tap("sure");
  EXPECT_THAT(Ship().equipmentDatas, SizeIs(1));
  Close("City/AirshipEquipmentPanel");

  Tap("talentsButton");
  // All fills the row and less takes one point back, so the saved talent of 1 shows that both
  // buttons worked on the plan before it was confirmed.
  Tap("fireRow/all");
  Tap("fireRow/less");
  Tap("sure");
  EXPECT_EQ(Ship().GetTalentNumByType(1), 1);
  Close("City/AirshipTalentPanel");

  Tap("starUp");
  Tap("buttons/starUp");
  EXPECT_TRUE(IsOpen(panels::AirshipStarUpResultPanel));
  EXPECT_EQ(Ship().planeTempDatas->star, 2);

  SignInToHangar();
  EXPECT_EQ(Ship().planeTempDatas->star, 2);
  EXPECT_EQ(Ship().GetTalentNumByType(1), 1);
  EXPECT_THAT(Ship().equipmentDatas, SizeIs(1));
  // Read just before the reset, so that the difference is the price of the reset alone.
  const int32_t gems = RoleDataCenter::Resources().diamond;
  Tap("talentsButton");
  Tap("reset");
  Tap("OKBtn");
  EXPECT_EQ(Ship().GetTalentNumByType(1), 0);
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 50);
}

TEST_F(PlaneWarScreenTest, ATapOnAGunChoosesIt) {
  Tap("parts/0");
  Tap("parts/1/icon");
  EXPECT_TRUE(IsShown("parts/1/chosen"));
  EXPECT_FALSE(IsShown("parts/0/chosen"));
  Tap("sure");  // it isn't his yet
  Tap("goToBtn");
  EXPECT_TRUE(IsOpen(panels::AirshipShopPanel));
}

TEST_F(PlaneWarScreenTest, FuelThatHasComeByItselfIsNotSold) {
  // Fuel comes an hour after lastPhysicalTime, so this unit is due in 6 seconds. After 5 seconds
  // the earlier messages are thrown away, and the next 2 cross the due time, when the client has
  // to ask for its new fuel.
  const int64_t due = ServerNow() + 6000;
  Answer("GC_Show_CrossPlane_Info",
         Join(R"({"physical": 0, "crossPlaneTalentList": [], "lastPhysicalTime": )", due - kHour, "}"));
  Pass(5);
  Sent();
  Pass(2);
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Show_CrossPlane_Info")));
  EXPECT_GT(Main().physical, 0);
}

TEST_F(PlaneWarScreenTest, TheRankingsOwnLineTellsOfTheShipAndLeadsToIt) {
  Tap("ranking");
  // The power is written with separators between the thousands, as in 12,345, so the number is
  // formatted the same way here.
  EXPECT_THAT(Texts("ownRow"), Contains(Format("{0:N0}", Ship().power)));
  EXPECT_THAT(Texts("ownRow/detail"), ElementsAre(GameServers::Current().GetEffectServerInfo()->serverName));
  Tap("ownRow");
  EXPECT_TRUE(IsOpen(panels::AirshipAttributePanel));
}

TEST_F(PlaneWarScreenTest, ThePowerIsThatOfTheShipAsItIsNow) {
  const auto before = Texts("hangar/power");
  Tap("parts/0");
  Tap("sure");
  Close(panels::AirshipEquipmentPanel);
  // The hangar was open all along, so its text must have followed the new part without being
  // reopened. Opening it afresh has to give the same number.
  const auto after = Texts("hangar/power");
  EXPECT_NE(after, before);
  Close(panels::AirshipMainPanel);
  GoToHangar();
  EXPECT_EQ(Texts("hangar/power"), after);
}

TEST_F(PlaneWarScreenTest, WhatIsPlannedOutlivesADialog) {
  Tap("talentsButton");
  Tap("fireRow/more");
  const auto planned = Texts("fireRow");
  // The added point is not confirmed yet and lives only in the open talent panel, which must not
  // start over when another panel closes above it.
  Open(panels::AirshipAttributePanel, {int64_t{30'010'001}});
  Close(panels::AirshipAttributePanel);
  EXPECT_EQ(Texts("fireRow"), planned);
}

TEST_F(PlaneWarScreenTest, CoinsBuyCrystalsForTheNextStar) {
  Tap("shop");
  const int32_t coins = Airships::State().shopCoinNum,
                crystals = Airships::State().equipmentNetData->planeStarNum;
  // This article costs 120 coins and brings 10 crystals. The crystals are compared only after a
  // new sign-in, the coins at once.
  Tap("goodsGrid/1/buy");
  Tap("OKBtn");
  EXPECT_EQ(Airships::State().shopCoinNum, coins - 120);
  SignInToHangar();
  EXPECT_EQ(Airships::State().equipmentNetData->planeStarNum, crystals + 10);
}

TEST_F(PlaneWarScreenTest, TheCrewIsChosenAndKept) {
  const auto crew = [] {
    std::vector<int64_t> keys;
    for (const auto& hero : Airships::SavedCrew()) keys.push_back(hero->heroKey);
    return keys;
  };
  const auto before = crew();
  Tap("choose");
  Tap("crew/0/portrait");                          // goes home
  // An answer that arrives in the middle of choosing must not put the hero back who was just sent
  // home.
  CrossplaneCGMessage::CG_CrossPlane_Host(false);  // as the hangar below does now and then
  Settle();
  Tap("AirshipHeroChoosePanel/closeButton");
  Tap("OKBtn");  // to the question whether to save that
  EXPECT_FALSE(IsOpen(panels::AirshipHeroChoosePanel));
  // An empty place is kept as key 0, and the other three stay where they were instead of moving
  // up.
  EXPECT_THAT(crew(), ElementsAre(0, before[1], before[2], before[3]));
  SignInToHangar();
  EXPECT_THAT(crew(), ElementsAre(0, before[1], before[2], before[3]));
}

TEST(TalentPlanTest, PointsAreBoundByWhatIsFreeAndByTheTalent) {
  TalentPlan plan{.free = 5, .most = {3, 10, 10}, .spent = {1, 0, 0}};
  // The steps build on each other. Talent 0 holds 1 of 3, so all its points mean 2; talent 1 then
  // gets the remaining 3 of the 5 free ones and talent 2 none. Once talent 1 gives one back,
  // talent 2 can take it, and taking 5 away stops at 0. In the end 2 + 2 + 0 = 4 are planned.
  const std::tuple<size_t, int32_t, int32_t> steps[] = {
      {0, 1, 1}, {0, kAllPoints, 2}, {1, kAllPoints, 3}, {2, 1, 0}, {1, -1, 2}, {2, 1, 1}, {2, -5, 0}};
  for (const auto& [talent, points, planned] : steps) {
    plan.Change(talent, points);
    EXPECT_EQ(plan.planned[talent], planned) << talent << " " << points;
  }
  EXPECT_EQ(plan.Planned(), 4);
}

}  // namespace
}  // namespace game::plane_war
