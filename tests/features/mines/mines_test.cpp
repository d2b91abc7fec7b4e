/*
 * Plays through the life of a mine: it is seized, worked, robbed, helped at, attacked and left
 * when the shift ends. Taps on the panels change the shared state of the mines, and the tests read
 * that state, the texts and the messages sent. The fixture opens the map first, because the helper
 * that opens a mine searches the page loaded there. Some tests write into the state themselves to
 * reach a limit or a moment quickly. The last parts check output and calendar by plain numbers.
 */
#include "core/durations.h"
#include "data/formation/common_formation.h"
#include "data/formation/duellists.h"
#include "data/items/owned.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/MineralData.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/mines/mine_rules.h"
#include "panels/MineralBattleReportPanel.h"
#include "panels/MineralClearCDPanel.h"
#include "panels/MineralFormationPanel.h"
#include "panels/MineralInfoPanel.h"
#include "panels/MineralPanel.h"
#include "support/duel_test.h"

namespace game::mines {
namespace {

using namespace testing;
using Mines = MineralDataCenter;

class MinesTest : public DuelTest {
 protected:
  MinesTest() : DuelTest("veteran") { Open(panels::MineralPanel); }

  // Opens the first mine of the page that nobody holds, or whose holder can be attacked and robbed.
  void OpenMine(bool held) {
    // The place in this list is also the number of the mine's button under "ground/". The function
    // has to return void, because ASSERT_NE leaves it by a bare return.
    const auto& mines = *Mines::State().mapData->MineralList;
    const auto mine = std::ranges::find_if(mines, [held](const auto& one) {
      if (!held) return !IsHeld(*one);
      return IsHeld(*one) && one->lootGold > 0 && !FindBuff(*one, MineralBuffType::MBT_Protect);
    });
    ASSERT_NE(mine, mines.end());
    Tap(Join("ground/", mine - mines.begin()));
  }
  // Asks for the main master of the mine, so a player who merely helps at somebody's mine does not
  // count as holding one.
  static bool HoldsMine() { return IsOwn(Mines::State().myMineral->mainMineralMaster); }
};

TEST_F(MinesTest, AFreeMineIsTakenAndTheNextOneHasToWait) {
  OpenMine(false);
  Tap("seize");
  EXPECT_TRUE(HoldsMine());
  Open(panels::MineralInfoPanel, Args{Mines::State().myMineral});
  EXPECT_THAT(Texts("MineralInfoPanel/ore"), ElementsAre(StartsWith("Next load in 00:09")));
  Close(panels::MineralInfoPanel);
  OpenMine(true);
  Tap("seize");
  Tap("OKBtn");  // gives up the first one
  // The second mine comes too soon after the first, so the wait has to be bought off before the
  // fight begins.
  ASSERT_TRUE(IsOpen(panels::MineralClearCDPanel));
  const int32_t gems = RoleDataCenter::Resources().diamond;
  Tap("sure");
  // Ending the wait costs 20 gems, taken at once and before the fight.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 20);
  EXPECT_FALSE(IsOpen(panels::MineralClearCDPanel));
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::MineralPanel));
  // Opened a second time just to read the count: one of the five has been used above.
  Open(panels::MineralClearCDPanel, Args());
  EXPECT_THAT(Texts("MineralClearCDPanel/left"), ElementsAre("Possible today: 4")) << "of five";
  // A new sign-in drops what the client remembers, so the mine won in the fight must be known to
  // the server.
  SignInAgain();
  Open(panels::MineralPanel);
  EXPECT_TRUE(HoldsMine());
  const int64_t ore = OwnedCount(EItemType::Mineral);
  // Thirteen hours are more than a shift, so the mine is lost and its ore paid out while the
  // player is away.
  ComeBackAfter(13);
  Open(panels::MineralPanel);
  EXPECT_FALSE(HoldsMine()) << "the shift is over";
  EXPECT_GT(OwnedCount(EItemType::Mineral), ore) << "and its ore is the player's";
}

TEST_F(MinesTest, HoldersAreComparedWithTheMainTeamBeforeTheFirstFight) {
  // A power of 1 is weaker than whatever the main team has, which stands in as long as no team was
  // chosen for the mines.
  EXPECT_EQ(Mines::CompareWithMineTeam(1), Mines::kWeaker);
  EXPECT_EQ(DuellistsPower(CommonFormation::PVPFormaionTag_Mineral), DuellistsPower())
      << "without those for whom only the campaign has places";
}

TEST_F(MinesTest, ARobbedMineGivesItsOre) {
  OpenMine(true);
  EXPECT_THAT(Texts("MineralInfoPanel/ore"), ElementsAre(StartsWith("To be robbed: ")));
  const int64_t ore = OwnedCount(EItemType::Mineral);
  Tap("rob");
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::MineralPanel));
  EXPECT_GT(OwnedCount(EItemType::Mineral), ore);
  EXPECT_EQ(Mines::State().lootTimes, 1);

  OpenMine(true);
  // Written straight into the state, which spares four more robberies after the one counted above.
  Mines::State().lootTimes = 5;  // a day's
  Tap("rob");
  EXPECT_THAT(Texts(), Contains("That was the last time today."));
}

TEST_F(MinesTest, WhoeverHasComeMeanwhileIsNotAttacked) {
  OpenMine(true);
  Tap("rob");
  // The test does not know which mine was opened, so the whole page gets a new holder. The beans
  // are copied, not changed in place: an open panel may still hold the old one, and has to notice
  // that the map now says something else.
  for (Shared<MineralBean>& mine : *Mines::State().mapData->MineralList) {  // as a later answer tells it
    mine = MakeShared<MineralBean>(*mine);
    mine->mainMineralMaster = MakeShared<MineralMaster>();
    mine->mainMineralMaster->roleId = 7;
  }
  // Forgets what was sent on the way here, so that just the tap on the fight button is judged.
  Sent();
  Tap("fightFomationBtn");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Mineral_Operate"))));
}

TEST_F(MinesTest, TheOwnerChoosesHisTeamAtHisMine) {
  OpenMine(false);
  Tap("seize");
  EXPECT_FALSE(IsOpen(panels::MineralInfoPanel)) << "the player watches his name unfold on the map";
  Open(panels::MineralInfoPanel, {Mines::State().myMineral});
  // For the owner himself, a tap on the owner leads to the choice of his team.
  Tap("MineralInfoPanel/owner");
  EXPECT_TRUE(IsOpen(panels::MineralFormationPanel));
}

TEST_F(MinesTest, TheOwnMineIsUpToDateWhicheverPageIsShown) {
  OpenMine(false);
  Tap("seize");
  Close(panels::MineralInfoPanel);
  Tap("pages/1");
  // The case is worth nothing unless the page shown is another than the one with the player's
  // mine, so the test stops here otherwise.
  ASSERT_NE(Mines::State().curPage, Mines::State().myPage);
  Open(panels::MineralInfoPanel, {Mines::State().myMineral});
  Tap("applicantsTab");
  Tap("applicants/0/accept");
  Tap("placesTab");
  // The accepted applicant must turn up as a helper although the own mine is not on the page
  // shown; the same holds for his removal below.
  ASSERT_TRUE(IsShown("helpers/0/kick"));
  Tap("helpers/0/kick");
  Tap("OKBtn");
  EXPECT_FALSE(IsShown("helpers/0/kick"));
}

TEST_F(MinesTest, AnAnsweredApplicantFadesBeforeTheNextOneTakesHisPlace) {
  OpenMine(false);
  Tap("seize");
  Open(panels::MineralInfoPanel, {Mines::State().myMineral});
  Tap("applicantsTab");
  // Remembered before the refusal, to recognise him when he moves up from place 1 to place 0.
  const auto second = Texts("applicants/1/player");
  ASSERT_FALSE(second.empty());
  Tap("applicants/0/refuse");
  // The answer has to arrive first, as the fading starts with it; twenty frames then see it
  // through.
  Settle();
  Frames(20);  // he fades once the server has answered
  EXPECT_EQ(Texts("applicants/0/player"), second);
  EXPECT_FALSE(IsShown("applicants/1"));
}

TEST_F(MinesTest, AHelperHasAPlaceUntilHeTakesAMineOfHisOwn) {
  OpenMine(true);
  Tap("placesTab");
  Tap("helpers/0/apply");
  Tap("send");
  // He has a place at somebody's mine, yet none of his own: the two are kept apart.
  ASSERT_TRUE(HasPlace());
  EXPECT_FALSE(HoldsMine());
  Close(panels::MineralInfoPanel);
  OpenMine(false);
  Tap("seize");
  // Helper and owner exclude each other, so seizing asks first and gives up the place on OK.
  EXPECT_THAT(Texts(), Contains(HasSubstr("Stop helping")));
  Tap("OKBtn");
  EXPECT_TRUE(HoldsMine());
}

TEST_F(MinesTest, TheLastPageHasOtherMinesForWhoeverAsksForThem) {
  EXPECT_FALSE(IsShown("bottomBar/refresh"));
  // Buttons count from 0 and pages from 1, so "pages/2" is page 3.
  Tap("pages/2");
  const int32_t map = Mines::State().mapData->ID;
  Tap("bottomBar/refresh");
  const int32_t other = Mines::State().mapData->ID;
  EXPECT_NE(other, map);
  EXPECT_EQ(Mines::State().curPage, 3);
  // A refresh that nobody tapped for keeps the map; otherwise the player would lose the mines he
  // had just asked for.
  Mines::Refresh(3);  // as the screen does by itself
  Settle();
  EXPECT_EQ(Mines::State().mapData->ID, other);
}

TEST_F(MinesTest, AnEventStirsTheMap) {
  for (const bool runs : {false, true}) {
    // A default Deadline stands for no event. The state is changed by hand, so the map learns of
    // it through Publish.
    Mines::State().bigEvtTime = runs ? Deadline::In(5000) : Deadline();
    Publish(EmDataType::MineralData);
    Pass(1);
    EXPECT_EQ(IsShown("land/stir"), runs);
  }
}

TEST_F(MinesTest, AnAttackIsWatchedAndAvenged) {
  Tap("bottomBar/reports");
  EXPECT_FALSE(IsShown("reports/0")) << "who has no mine is left alone";
  Close(panels::MineralBattleReportPanel);
  OpenMine(false);
  Tap("seize");
  Close(panels::MineralInfoPanel);
  // Gives others an hour to attack the new mine, so that a report exists.
  LetHoursPass(1);
  Tap("bottomBar/reports");
  Tap("reports/0/replay");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::MineralPanel));
  Tap("bottomBar/reports");
  Tap("reports/0/revenge");
  EXPECT_TRUE(IsOpen(panels::MineralInfoPanel));
}

TEST_F(MinesTest, TheMapIsAskedForAgainWhenAMineOrTheWorldChanges) {
  // In milliseconds, and chosen to fall between the two checks: after 7 seconds nothing may be
  // asked, after 9 the request must be out.
  constexpr int64_t kSoon = 8000;
  constexpr int32_t kProtection = 3;  // a row of buffs
  const struct {
    std::string_view change;
    int64_t protection, held, world, ore;  // what is left of the protection, and of the hour
  } cases[] = {{"a protection ends", kSoon, kHour, kHour, kHour},
               {"the holder tires", 0, kSoon, kHour, kHour},
               {"a month is over", 0, kHour, kSoon, kHour},
               {"it can be robbed again", 0, kHour, kHour, kSoon}};
  for (const auto& each : cases) {
    MineralState& state = Mines::State();
    const Shared<MineralBean> mine = state.mapData->MineralList->front();
    // The page is cut down to one mine so that no other deadline causes a request. The pointer was
    // copied beforehand, as assign replaces the list's contents.
    state.mapData->MineralList->assign(1, mine);
    mine->mainMineralMaster->roleId = 1;
    mine->buffList->clear();
    if (each.protection > 0) {
      const auto protection = mine->buffList->emplace_back(MakeShared<MineralBuffBean>());
      protection->ID = kProtection;
      protection->endTime = Deadline::In(each.protection);
    }
    mine->arrivedAt = state.myMineral->arrivedAt = ServerNow();
    // Times that count up are set to an hour less what is left: with kSoon left, the next full
    // hour is 8 seconds away. Cases not under test get a whole hour.
    mine->occupyTime = kHour - each.held;
    mine->beLootTime = Deadline::In(each.ore);
    state.worldTime = kHour - each.world;
    Publish(EmDataType::MineralData);
    // Drops whatever publishing itself has sent, which would spoil the check for silence.
    Sent();
    Pass(7);
    EXPECT_THAT(Sent(), Not(Contains(StartsWith("CG_Mineral_Operate")))) << each.change;
    Pass(2);
    EXPECT_THAT(Sent(), Contains(StartsWith("CG_Mineral_Operate"))) << each.change;
  }
}

TEST_F(MinesTest, HelpersBringWhatTheLastOfTheirBuffsSays) {
  constexpr int32_t kRicher = 90, kTwoBuffs = 91;  // rows of the test
  const auto usual = MineralBuffTemplateVODataCenter::GetTemplateVO(1, true);
  MineralBuffTemplateVO richer = *usual;
  richer.buffValueEffect = "5000";
  MineralBuffTemplateVODataCenter::AddTemplateVO(kRicher, richer);
  // Static, so that the array stays valid however long the row that refers to it is kept.
  static constexpr int32_t kBuffs[] = {1, kRicher};
  MineralTemplateVO kind = *MineralTemplateVODataCenter::GetTemplateVO(1, true);
  kind.buffArray = kBuffs;
  MineralTemplateVODataCenter::AddTemplateVO(kTwoBuffs, kind);

  MineralBean mine;
  mine.templateId = kTwoBuffs;
  mine.subMineralMasterList = MakeShared<List<Shared<MineralMaster>>>();
  mine.subMineralMasterList->emplace_back(MakeShared<MineralMaster>())->roleId = 7;
  // The second buff wins: 5000 ten-thousandths of 120 are the 60 that one helper brings.
  EXPECT_EQ(OutputText(mine), "120 ore an hour, and 60 from helpers");
}

TEST_F(MinesTest, RichMinesAreToldOfWhileTheyLast) {
  // The fixture has signed in another player, so this one signs in and opens the map anew.
  SignIn("reveller");
  Open(panels::MineralPanel);
  OpenMine(/*held=*/false);
  EXPECT_THAT(Texts("doubled"), ElementsAre("Today 50% more"));
  // Comes while the panel is open; the line about richer mines has to vanish without reopening it.
  Answer("GC_Show_Activity", R"({"activityList": [{"operType": 0, "activityId": 450, "type": 450},
                                                  {"operType": 0, "activityId": 4500, "type": 4500}]})");
  EXPECT_FALSE(IsShown("doubled"));
}

TEST(MineRulesTest, AMonthOfTheMinesIsAnHour) {
  // Twelve hours make a year and years count from 0. Month 12 still belongs to hour 12 or 24,
  // whose year has already gone up: 24 gives year 2, month 12, and 25 gives year 2, month 1. The 5
  // added below must not matter.
  const std::tuple<int64_t, int64_t, int64_t> cases[] = {{1, 0, 1}, {12, 1, 12}, {24, 2, 12}, {25, 2, 1}};
  for (const auto& [hours, year, month] : cases) {
    EXPECT_EQ(DateOf(hours * kHour + 5), (WorldDate{year, month})) << hours;
  }
}

}  // namespace
}  // namespace game::mines
