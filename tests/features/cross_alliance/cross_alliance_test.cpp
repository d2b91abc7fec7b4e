
/*
 * Plays the war of the clubs from its entrance to the honours: taking, robbing and giving up
 * forts, buying orders, raising the shield and calling the club together. The fixture signs in a
 * leader and goes to the map, and its helpers do the steps that each attack shares. After a login
 * or a jump in time the client is back outside, so the tests call GoToWar again before they look
 * at the map. The rules at the end are plain functions and are checked with tables of cases,
 * without a client.
 */
#include <set>

#include "data/lists.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "engine/input.h"
#include "engine/ui/sprite.h"
#include "enums/game_flow.h"
#include "features/cross_alliance/war_actions.h"
#include "panels/CommonRewardPanel.h"
#include "panels/UICrossAllianceBattleJiesuanPanel.h"
#include "panels/UICrossAllianceClubRankingPanel.h"
#include "panels/UICrossAllianceFortInfoPopupPanel.h"
#include "panels/UICrossAllianceInletPanel.h"
#include "panels/UICrossAllianceIntroducePanel.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "panels/UICrossAlliancePalacePanel.h"
#include "panels/UICrossAlliancePointPanel.h"
#include "panels/UICrossAllianceWarReportPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/duel_test.h"
#include "widgets/stage/model.h"

namespace game::cross_alliance {
namespace {

using namespace testing;

class AllianceWarTest : public DuelTest {
 protected:
  AllianceWarTest() : DuelTest("leader") { GoToWar(); }

  // The introduction does not come each time, so its button is tapped only if it is open. Thus the
  // same steps serve the first visit and later ones.
  void GoToWar() {
    Open(panels::UICrossAllianceInletPanel);
    Tap("activities/0");
    if (IsOpen(panels::UICrossAllianceIntroducePanel)) Tap("toWar");
  }
  // Looks into the current data at each call. The tests ask again after each step instead of
  // keeping the list, so they see what the last answer brought.
  static const War::Forts& OwnForts() { return *War::State().crossAllianceBaseData->crossMineFortList; }

  // Opens the fort with the highest morale among those of the given owner. The forts of a
  // territory come from the server, hence the wait before the list is filtered.
  void OpenFort(FortOwner owner) {
    OpenTerritory(2);
    Settle();
    const auto forts =
        Where(War::State().strongholdListData, [owner](const auto& one) { return OwnerOf(*one) == owner; });
    ASSERT_FALSE(forts.empty());
    // One that does not fall at once.
    Open(panels::UICrossAllianceFortInfoPopupPanel,
         {*std::ranges::max_element(forts, {}, [](const auto& fort) { return fort->morale; })});
  }
  // Occupying and attacking both go through a hint before the team is chosen, and the button tells
  // which of the two is meant.
  void SendFirstTeam(std::string_view button) {
    Tap(button);
    Tap("OKBtn");  // of the hint
    SendTeam();    // the campaign's
  }
  void SendTeam() {
    Tap("fightFomationBtn");
    Frames(5);
    Settle();
  }
};

TEST_F(AllianceWarTest, TheBestPlayersHeroWearsHisCostume) {
  Open(panels::UICrossAlliancePalacePanel);
  // Returns the name of the model that stands in the theatre for hero 10015 in the given costume.
  // The frames in between let the figure change before its name is read.
  const auto figure = [this](int32_t costume) {
    Answer("GC_CrossMine_Honor", Join(R"({"heroCode": 10015, "skinId": )", costume, "}"));
    Frames(3);
    return std::string(Find("theatre").GetComponentInChildren<UIModel>()->AssetName());
  };
  constexpr int32_t kHarvestDress = 66001;
  EXPECT_NE(figure(kHarvestDress), figure(0));
}

TEST_F(AllianceWarTest, AFreeFortIsTakenAndYieldsUntilItIsGivenUp) {
  OpenFort(FortOwner::Nobody);
  SendFirstTeam("occupy");
  ASSERT_THAT(OwnForts(), SizeIs(1));
  EXPECT_EQ(War::CurrentPhysical(), 19);
  EXPECT_TRUE(IsShown("recall"));  // the fort shows at once whose it is

  ComeBackAfter(2);
  GoToWar();
  ASSERT_THAT(OwnForts(), SizeIs(1));
  // The yield has grown while the player was away. Collecting sets it to 0, and the login below
  // shows that the server has done the same, not just the client.
  EXPECT_GT(OwnForts().front()->pebbleNum, 0);
  Tap("ownForts/collect");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  EXPECT_EQ(OwnForts().front()->pebbleNum, 0);

  SignInAgain();
  GoToWar();
  EXPECT_EQ(OwnForts().front()->pebbleNum, 0);
  // The place on the map leads to the player's own fort, where giving it up has to be confirmed
  // before it leaves the list.
  Tap("fortPlaces/0");
  Tap("recall");
  Tap("sure");
  EXPECT_THAT(OwnForts(), IsEmpty());
}

TEST_F(AllianceWarTest, ATeamWithAFreePlaceIsSentOnlyOnceTheQuestionIsAnswered) {
  OpenFort(FortOwner::Nobody);
  Tap("occupy");
  Tap("OKBtn");
  // This takes one hero out of the team. The free place outlasts the closing of the panel, so the
  // second attempt runs into the question without touching the team again.
  Tap("item 0/portrait");
  Tap("MineralFomationPanel/closeButton");
  Settle();
  EXPECT_THAT(OwnForts(), IsEmpty()) << "whoever turns back attacks nobody";
  Tap("occupy");
  Tap("OKBtn");
  SendTeam();
  EXPECT_THAT(Texts(), testing::Contains(TextOf("Formation_PlaceFree")));
  // While the question is open nothing may have been sent. Only the answer below takes the fort.
  EXPECT_THAT(OwnForts(), IsEmpty());
  Tap("OKBtn");
  Settle();
  EXPECT_THAT(OwnForts(), SizeIs(1));
}

TEST_F(AllianceWarTest, ASwipeTurnsToTheOtherFortsOfATerritory) {
  OpenTerritory(2);
  Settle();
  EXPECT_THAT(Texts("place"), ElementsAre("1/2"));
  // A drag of 300 to the left at a constant height. The moves are spread over several frames, so
  // that it arrives as a swipe and not as one jump.
  Input::Current().Down(0, {800, 360});
  for (const float x : {750, 650, 500}) {
    Frames(1);
    Input::Current().Move(0, {x, 360});
  }
  Frames(1);
  Input::Current().Up(0, {500, 360});
  Settle();
  EXPECT_THAT(Texts("place"), ElementsAre("2/2"));
}

TEST_F(AllianceWarTest, AnEnemysFortIsSearchedFoughtForAndRobbed) {
  OpenFort(FortOwner::Enemy);
  // The defenders are hidden until the fort has been searched.
  EXPECT_TRUE(IsShown("defenders/0/mask"));
  Tap("search");
  EXPECT_FALSE(IsShown("defenders/0/mask"));
  SendFirstTeam("attack");
  Until(GameState::GS_BATTLE_PVP);
  // Time for the fight to get under way before it is skipped, and then for its result to appear.
  Pass(5);
  Tap("skipBtn");
  Pass(5);
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceBattleJiesuanPanel));
  Tap("back");
  Until(GameState::GS_CITY);
  Settle();
  // The way back from the fight must end at the fort it was fought for, not just in the city.
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceFortInfoPopupPanel));

  // Attacking often shows no fight. It leads straight to the reports, from which each fight can be
  // watched.
  Tap("attackOften");
  Tap("OKBtn");
  SendTeam();
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceWarReportPanel));
  EXPECT_THAT(Texts("reports"), Contains(ContainsRegex("Fort taken, morale -[1-9]")));
  EXPECT_THAT(Texts("reports/0/labelName"), ElementsAre(EndsWith(")"))) << "with his server";
  EXPECT_THAT(OwnForts(), SizeIs(1));
  // Kept to compare after the replay, which leaves the city and has to bring back the same list.
  const auto fights = Texts("reports");
  Tap("reports/0/replay");
  Until(GameState::GS_BATTLE_PVP);
  Pass(5);
  Tap("skipBtn");
  Pass(5);
  Tap("back");
  Until(GameState::GS_CITY);
  Settle();
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceWarReportPanel));
  EXPECT_EQ(Texts("reports"), fights);
  SignInAgain();
  GoToWar();
  EXPECT_THAT(OwnForts(), SizeIs(1));
  // After a login the reports are reached from the map, so they must come from the server and
  // still be fit for a replay.
  Tap("reports");
  Tap("reports/0/replay");
  Until(GameState::GS_BATTLE_PVP);
  EXPECT_TRUE(CurrentFight().IsReport());
}

TEST_F(AllianceWarTest, AResultTellsWhoseTheFortIs) {
  constexpr int32_t kAttack = 0;
  // Winning and holding are separate: an attack may be won while the fort still stands, and a
  // defence may be lost while the fort holds out. The title of a lost defence depends on this too,
  // with Defeat if the fort is kept and Overrun if it is gone.
  const std::tuple<int32_t, bool, bool, std::string_view, std::string_view> cases[] = {
      // The type of the report, whether the player has won and holds the fort.
      {kAttack, true, true, "Victory", "The fort is yours! You found:"},
      {kAttack, true, false, "Victory", "The fort still stands"},
      {kAttack, false, false, "Defeat", "The fort still stands"},
      {kDefence, true, true, "Defended", "Your fort has held out"},
      {kDefence, false, true, "Defeat", "Your fort has held out"},
      {kDefence, false, false, "Overrun", "The fort was lost, and with it:"}};
  for (const auto& [type, won, holds, title, outcome] : cases) {
    const auto report = MakeShared<CrossMineReportData>();
    report->reportType = type, report->isWin = won, report->isHold = holds;
    // Each case opens the panel afresh and closes it again, so no text of the case before can be
    // taken for its own.
    Open(panels::UICrossAllianceBattleJiesuanPanel, {report});
    EXPECT_THAT(Texts("UICrossAllianceBattleJiesuanPanel/title"), ElementsAre(title));
    EXPECT_THAT(Texts("UICrossAllianceBattleJiesuanPanel/outcome"), ElementsAre(outcome));
    Close(panels::UICrossAllianceBattleJiesuanPanel);
  }
}

TEST_F(AllianceWarTest, OrdersAreBoughtAndFeedTheTroops) {
  const int32_t gems = RoleDataCenter::Resources().diamond;
  Tap("addOrders");
  Tap("packs/0/buy");
  // The new list must neither close the question nor make it forget which pack was chosen, since
  // the purchase below still has to go through.
  Answer("GC_Show_CrossMine_Charge");  // the list comes again while he thinks it over
  Tap("OKBtn");
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 20);
  EXPECT_EQ(War::GetMilitaryItemNumber(), 7);
  Close(panels::CommonRewardPanel);
  // Two packs are sent and the first one is left out of the list, so the sold out pack with the id
  // 10000 moves up to place 0.
  Answer("GC_Show_CrossMine_Charge",
         R"({"crossMineChargeList": [{"chargeId": 1}, {"chargeId": 10000, "state": 1, "buyCount": 10}]})");
  EXPECT_THAT(Texts("packs/0"), testing::Contains(TextOf("Pack_SoldOut"))) << "no pack for money comes there";
  Close("City/UICrossAllianceMainBuyPopupPanel");
  Tap("addStrength");
  // Turns orders into strength. The login afterwards shows that the server has counted it too.
  Tap("exchange");
  EXPECT_EQ(War::CurrentPhysical(), 25);
  SignInAgain();
  GoToWar();
  EXPECT_EQ(War::CurrentPhysical(), 25);
}

TEST_F(AllianceWarTest, TheShieldNeedsAFortAndCoolsOnceItHasFallen) {
  Tap("bottomBar/shield");
  Tap("raise");
  // Without a fort there is nothing to protect, so the tap must not even send a request.
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Open_CrossMine_Stick"))));
  Close("City/UICrossAllianceTextListPanel");
  OpenFort(FortOwner::Nobody);
  SendFirstTeam("occupy");
  SignInAgain();
  GoToWar();
  Tap("bottomBar/shield");
  Tap("raise");
  EXPECT_EQ(War::State().fortShieldData.GetShieldStatus(), FortShieldStatus::Opened);
  // The shield belongs to the player, but each fort carries its own mark of it, and both have to
  // change.
  EXPECT_EQ(OwnForts().front()->stickState, 1);
  Tap("bottomBar/shield");
  EXPECT_THAT(Texts("raise"), ElementsAre("It is up"));
  Close("City/UICrossAllianceTextListPanel");
  // After five hours the shield has fallen and the wait for the next one is running, with some 22
  // hours still to go.
  LetHoursPass(5);
  Tap("bottomBar/shield");
  EXPECT_THAT(Texts("raise"), Contains(HasSubstr("Again in 22:")));
}

TEST_F(AllianceWarTest, TheCityTellsOfALostFort) {
  // Both panels are closed and the city is started, because the bubble is part of the city's own
  // screen.
  Close(panels::UICrossAllianceMainPanel);
  Close(panels::UICrossAllianceInletPanel);
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  EXPECT_FALSE(IsShown("lostFortBubble"));
  // The message reports the loss of a fort in territory 5. A tap on the bubble then opens the map
  // with the news on top.
  Answer("GC_Show_CrossMine_Info", R"({"isDialog": 1, "crossMineManorList": 5})");
  Tap("lostFortBubble");
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceMainPanel));
  EXPECT_THAT(Texts("UILogPanel"), Contains(HasSubstr("fort")));
}

TEST_F(AllianceWarTest, ALostFortIsForgottenWithItsWar) {
  Close(panels::UICrossAllianceMainPanel);
  Close(panels::UICrossAllianceInletPanel);
  // After 65 hours the war is still on, and two hours later it is over. The loss is reported
  // before the end and the bubble tapped after it, so it can only vanish and no longer lead to the
  // map.
  ComeBackAfter(65);
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  const auto lose_fort = [this] {
    Answer("GC_Show_CrossMine_Info", R"({"isDialog": 1, "crossMineManorList": 5})");
  };
  lose_fort();
  LetHoursPass(2);
  Tap("lostFortBubble");
  EXPECT_FALSE(IsOpen(panels::UICrossAllianceMainPanel));
  EXPECT_FALSE(IsShown("lostFortBubble"));

  // The second loss is not looked at during its war. Five days later the map is open again, and
  // the old news must not greet the player there.
  lose_fort();
  ComeBackAfter(5 * 24);
  GoToWar();
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceMainPanel));
  EXPECT_FALSE(IsOpen("UILogPanel"));
}

TEST_F(AllianceWarTest, TheRankingShowsEachTerritorysOwnPicture) {
  Open(panels::UICrossAllianceClubRankingPanel, {false});
  Tap("territoriesTab");
  // A set keeps equal names once, so three entries for three rows prove that no picture is used
  // twice.
  std::set<std::string> pictures;
  for (const int row : {0, 1, 2})
    pictures.insert(
        Find(Join("territoryRewards/", row, "/territoryIcon")).GetComponent<UISprite>()->SpriteName());
  EXPECT_THAT(pictures, AllOf(SizeIs(3), Each(Not(IsEmpty()))));
}

TEST_F(AllianceWarTest, TheLeaderCallsTheClubToATerritory) {
  Tap("fold");  // the list is away as long as it is empty
  Tap("setRally");
  Tap("territories/1");
  Tap("sure");
  // The id is not known beforehand. It is enough that one is set and that the same one is there
  // after the login.
  const int32_t rally = War::State().crossAllianceBaseData->rallyId;
  EXPECT_GT(rally, 0);
  SignInAgain();
  GoToWar();
  EXPECT_EQ(War::State().crossAllianceBaseData->rallyId, rally);
  Tap("goToRally");
  EXPECT_TRUE(IsOpen(panels::UICrossAlliancePointPanel));
}

TEST_F(AllianceWarTest, TheMapClosesWithTheWarWhichIsThenHonoured) {
  Close(panels::UICrossAllianceMainPanel);
  ComeBackAfter(65);
  GoToWar();
  ASSERT_TRUE(IsOpen(panels::UICrossAllianceMainPanel));
  // Opening a fort stacks three panels on top of each other. The end of the war has to close them
  // all, not only the map.
  OpenFort(FortOwner::Enemy);
  LetHoursPass(2);
  for (const std::string_view panel : std::initializer_list<std::string_view>{
           panels::UICrossAllianceMainPanel, panels::UICrossAlliancePointPanel,
           panels::UICrossAllianceFortInfoPopupPanel})
    EXPECT_FALSE(IsOpen(panel)) << panel;
  ComeBackAfter(12);
  Open(panels::UICrossAllianceInletPanel);
  // The same entry that led to the map now leads to the palace, since the war is over.
  Tap("activities/0");
  ASSERT_TRUE(IsOpen(panels::UICrossAlliancePalacePanel));
  // The palace and the full ranking show the player's club in separate rows, which must agree in
  // all their texts.
  const std::vector<std::string> own_club = Texts("ownRow");
  EXPECT_THAT(Texts("ownRow/detail"), ElementsAre(StartsWith("S")));  // its server
  Tap("clubs");
  EXPECT_EQ(Texts("UICrossAllianceClubRankingPanel/ownRow"), own_club);
}

TEST(AllianceRulesTest, MoraleLowersWhatTheShieldRaises) {
  // Both changes are ten-thousandths of the power: lowered by 1000 and raised by 2000 makes +1000,
  // and 1000 becomes 1100. In the last case the power stops at 0, while the change is still shown
  // in full as -20'000.
  const std::tuple<int64_t, int64_t, int64_t, int64_t> cases[] = {{0, 0, 1000, 0},
                                                                  {1000, 0, 900, -1000},
                                                                  {1000, 2000, 1100, 1000},
                                                                  {2000, 2000, 1000, 0},
                                                                  {20'000, 0, 0, -20'000}};
  for (const auto& [lowered, raised, power, change] : cases) {
    const DefencePower shown = PowerOf(1000, lowered, raised, 10'000);
    EXPECT_EQ(std::tuple(shown.power, shown.change), std::tuple(power, change)) << lowered << " " << raised;
  }
}

TEST(AllianceRulesTest, FortsFillOnePageAfterTheOther) {
  // The pages hold twelve forts together. Ten fill the first two and leave three for the last, a
  // thirteenth finds no place, and without forts there are no pages at all.
  const std::vector<int32_t> capacities{3, 4, 5};
  EXPECT_THAT(DealToPages(10, capacities), ElementsAre(3, 4, 3));
  EXPECT_THAT(DealToPages(13, capacities), ElementsAre(3, 4, 5));
  EXPECT_THAT(DealToPages(0, capacities), IsEmpty());
  const auto pages = DealToPages(10, capacities);
  // Forts count from 0, so the first page holds 0 to 2 and fort 3 opens the second one. Fort 12
  // lies beyond the ten that were dealt and falls back to the first page.
  const std::pair<size_t, size_t> cases[] = {{0, 0}, {2, 0}, {3, 1}, {9, 2}, {12, 0}};
  for (const auto& [fort, page] : cases) EXPECT_EQ(PageOf(fort, pages), page) << fort;
}

TEST(AllianceRulesTest, SuppliesChangeHandsWithTheFort) {
  constexpr int32_t kAttack = 0, kDefence = 1;
  // Only a change of owner moves supplies: an attacker who holds the fort takes them, and a
  // defender who no longer holds it loses them. In the other two cases there is no loot at all,
  // which is not the same as loot that was lost.
  const std::tuple<int32_t, int32_t, std::optional<bool>> cases[] = {
      {kAttack, 1, true}, {kAttack, 0, {}}, {kDefence, 1, {}}, {kDefence, 0, false}};
  for (const auto& [type, holds, taken] : cases) {
    CrossMineReportData report;
    report.reportType = type;
    report.isHold = holds;
    const auto loot = LootOf(report);
    EXPECT_EQ(loot ? std::optional(loot->taken) : std::nullopt, taken) << type << " " << holds;
  }
}

TEST(AllianceRulesTest, NoMoreOrdersThanTheMoraleNeeds) {
  // An order gives 2 morale up to 100, and a started step needs a whole order: from 95 the missing
  // 5 take 3 orders. At full morale none is needed, and with 2 held no more than 2 can be used,
  // however much is missing.
  const std::tuple<int64_t, int32_t, int64_t> cases[] = {{5, 95, 3}, {5, 100, 0}, {2, 0, 2}, {0, 10, 0}};
  for (const auto& [held, morale, most] : cases)
    EXPECT_EQ(OrdersForMorale(held, morale, 100, 2), most) << morale;
}

}  // namespace
}  // namespace game::cross_alliance
