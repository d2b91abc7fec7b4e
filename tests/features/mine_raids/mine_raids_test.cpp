/*
 * Checks raids on mines twice over: the rules by plain calls with numbers, and the panels by taps
 * whose effect is read from the shared raid state, the texts on the screen and the messages sent.
 * The fixture opens the map first, so a test starts on page 1 of area 1 and picks a held or a free
 * mine by its place there. Answers that replace the server's usual ones are set before the tap or
 * panel that asks for them.
 */
#include "data/items/owned.h"
#include "engine/format.h"
#include "enums/items.h"
#include "features/mine_raids/raid_rules.h"
#include "panels/GrabMineDetailPanel.h"
#include "panels/GrabMineMessagePanel.h"
#include "panels/GrabMinePanle.h"
#include "shell/texts.h"
#include "support/duel_test.h"
#include "tables/static_data_center.h"

namespace game::mine_raids {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(RaidRulesTest, TheOwnerMayChooseFewerHoursTheLongerHeStays) {
  // Below two hours the least is 1; from then on it is the full hours plus one, so 7200 seconds
  // give 3. It stops at 24: 90000 seconds are 25 hours, yet 24 is the answer.
  const std::pair<int32_t, int32_t> cases[] = {{0, 1},     {7199, 1},  {7200, 3},
                                               {10799, 3}, {10800, 4}, {90000, 24}};
  for (const auto& [seconds, hours] : cases) EXPECT_EQ(LeastHours(seconds), hours) << seconds;
}

TEST(RaidRulesTest, AllBonusesCountInTheOutput) {
  // Shares are ten-thousandths and fractions are cut off: 10 * 1.5 * 1.5 = 22.5 becomes 22.
  EXPECT_EQ(OutputPerMinute(10, 15000, {.club = 5000}), 22);
  EXPECT_EQ(OutputPerMinute(10, 15000, {.time = 3}), 15);
  EXPECT_EQ(OutputPerMinute(100, 10000, {.helpers = 2, .activity = 1000}), 132);
  // Bonuses multiply rather than add up: 100 * 1.2 for two helpers * 1.1 * 1.5 = 198, where a sum
  // of the shares would give 180.
  EXPECT_EQ(OutputPerMinute(100, 10000, {.helpers = 2, .activity = 1000, .club = 5000}), 198);
}

class MineRaidsTest : public DuelTest {
 protected:
  MineRaidsTest() : DuelTest("reveller") { Open(panels::GrabMinePanle); }

  static const GC_Tab_Data_Msg& Page() { return *Raids::State().CurrentMineMsg; }
  // The page's list names the mines that have a holder; a mine without an entry there is free.
  static bool IsHeld(int32_t mine) {
    return std::ranges::any_of(*Page().mineList, [=](const auto& held) { return held->mineId == mine; });
  }
  // The place of the first mine of the page that somebody holds, or that nobody does.
  static int FirstMine(bool held) {
    const auto rows = StaticDataCenter::GetMineDataByPageAndArea(1, 1);
    // The place in the table's rows is also the number of the mine's button under "mines/". If no
    // row fits, the result is the number of rows, which is no mine's place.
    return static_cast<int>(std::ranges::find(rows, held, [](auto row) { return IsHeld(row->ID); }) -
                            rows.begin());
  }
};

TEST_F(MineRaidsTest, TheNewsTellWhoGotHowMuch) {
  constexpr int32_t kSilverVein = 1013;
  const auto mine = StaticDataCenter::GetMineDataByID(kSilverVein);
  enum { kHelper, kOwner };  // the player
  enum { kKept, kLost };     // his place
  // Both names and both amounts are filled in whatever the event, so the expectations below show
  // which of them a text picks: Pip is the one driven out, Wren the one who attacks or leaves.
  const auto said = [&](int32_t event, int32_t player, int32_t outcome, bool short_stay = false) {
    MineLogData entry;
    entry.status = event, entry.type = player, entry.result = outcome, entry.oneHour = short_stay;
    entry.handelName = "Wren", entry.eventName = "Pip", entry.income = 40, entry.loot = 7;
    return LogText(entry, *mine);
  };
  EXPECT_EQ(said(kTookFromOwner, kOwner, kKept),
            "You drove Pip out of the Silver vein (Common mines, page 1) and took 40 Ore.");
  EXPECT_THAT(said(kWasGivenUp, kHelper, kKept), HasSubstr("Wren left the Silver vein"));
  // An owner who loses his place reads both amounts: the loot of 7 that was taken and the income
  // of 40 that stays with him.
  EXPECT_THAT(said(kAttacked, kOwner, kLost), HasSubstr("took 7 Ore. You kept 40 Ore."));
  EXPECT_THAT(said(kAttacked, kOwner, kLost, true), HasSubstr("less than an hour"));
  EXPECT_THAT(said(kAttacked, kOwner, kKept), HasSubstr("Wren wanted your Silver vein"));
  EXPECT_THAT(said(kAttacked, kHelper, kLost), HasSubstr("where you had helped"));
  // An event without a text of its own gives an empty string.
  constexpr int32_t kUnknown = 9;
  EXPECT_EQ(said(kUnknown, kOwner, kKept), "");
}

TEST_F(MineRaidsTest, AFreeMineIsTakenKeptAndLeft) {
  // Looked up before the player takes a mine, because afterwards the first held mine could be his
  // own.
  const int somebodys = FirstMine(true);
  Tap(Join("mines/", FirstMine(false)));
  Tap("occupy");
  EXPECT_TRUE(IsShown("setTime"));
  Tap("setTime");
  Tap("plus");
  Tap("sure");
  Close(panels::GrabMineDetailPanel);
  Tap(Join("mines/", somebodys));
  // Reading the sent messages also empties their list, so the check below sees just what the tap
  // on "grab" sends.
  Sent();
  Tap("grab");  // one in each area is enough
  EXPECT_THAT(Sent(), IsEmpty());
  ComeBackAfter(3);
  Open(panels::GrabMinePanle);
  ASSERT_EQ(Page().infoList->size(), 1u);
  EXPECT_THAT(Texts("normalMine"), Contains(TextOf("GrabMine_Have_Exploited")));
  // Counted before the mine is given up, since the ore is paid out only then.
  const int64_t ore = OwnedCount(EItemType::Mineral, 0);
  Tap("normalMine");
  Tap("giveUp");
  Tap("OKBtn");
  EXPECT_TRUE(IsShown("CommonRewardPanel")) << "tells what he takes with him";
  Tap("CommonRewardPanel/collect");
  Close(panels::GrabMineDetailPanel);
  EXPECT_THAT(*Page().infoList, IsEmpty());
  SignInAgain();
  // Three hours of 60 minutes at 6 ore a minute make at least 1080. Counting after a new sign-in
  // shows that the server has kept them.
  EXPECT_GE(OwnedCount(EItemType::Mineral, 0), ore + 3 * 60 * 6);
}

TEST_F(MineRaidsTest, WhoeverChoosesATimeThatHasPassedIsAskedBeforeHeLeaves) {
  Tap(Join("mines/", FirstMine(false)));
  Tap("occupy");
  LetHoursPass(1);
  Pass(60);  // the hour is over, not just ending
  Tap("setTime");
  // Four taps go from five hours down to one. After an hour and a minute one hour may still be
  // chosen, as LeastHours stays at 1 below two hours, but it has already passed, hence the
  // question.
  for (int hours = 5; hours > 1; --hours) Tap("minus");
  Tap("sure");
  EXPECT_TRUE(IsShown("giveUp"));
  Tap("OKBtn");
  EXPECT_TRUE(IsShown("occupy"));
}

TEST_F(MineRaidsTest, AMineThatSomebodyHasTakenMeanwhileIsShownAsItIs) {
  const int place = FirstMine(false);
  Tap(Join("mines/", place));
  const int32_t mine = StaticDataCenter::GetMineDataByPageAndArea(1, 1)[static_cast<size_t>(place)]->ID;
  WillAnswer("GC_Mine_Occupy", R"({"feedback": -1002})");  // a refusal
  Tap("occupy");
  // Asked for once when the mine was opened and again after the refusal, so that the panel can
  // show the new holder.
  EXPECT_THAT(Sent(), Contains(Join("CG_Mine_Data mineId=", mine)).Times(2));
  Answer("GC_Mine_Data", Join(R"({"uid": 7, "name": "Wren", "mineId": )", mine, "}"));
  EXPECT_TRUE(IsShown("grab"));
  EXPECT_FALSE(IsShown("occupy"));
  // The check above emptied the list, so this request has gone out after the refusal was dealt
  // with.
  EXPECT_THAT(Sent(), Contains("CG_Tab_Data tab=1 areaId=1"));  // the map behind it, too
}

TEST_F(MineRaidsTest, WhoeverStaysLongGetsTired) {
  EXPECT_EQ(PowerAfter(3600, 20'000), 20'000);
  // Eight hours cost 3,000 of 20,000, which is 15 percent; the first hour costs nothing.
  EXPECT_EQ(PowerAfter(8 * 3600, 20'000), 17'000);
  const int place = FirstMine(true);
  const int32_t mine = StaticDataCenter::GetMineDataByPageAndArea(1, 1)[static_cast<size_t>(place)]->ID;
  Tap(Join("mines/", place));
  Answer("GC_Mine_Data",
         Join(R"({"uid": 7, "name": "Wren", "time": 9000, "outPut": 40, "mineId": )", mine, "}"));
  // The time of 9000 seconds is two and a half hours. The spaces around the number keep a text
  // such as 12.5% from matching.
  EXPECT_THAT(Texts("tired"), ElementsAre(HasSubstr(" 2.5% ")));
  EXPECT_THAT(Texts("loot"), ElementsAre(HasSubstr("24.5%")));
}

TEST_F(MineRaidsTest, AFightDecidesWhoseMineItIs) {
  Tap(Join("mines/", FirstMine(true)));
  Tap("grab");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::GrabMinePanle));
  // One own mine on the page means that the fight was won and the place taken over.
  ASSERT_EQ(Page().infoList->size(), 1u);
  SignInAgain();
  Open(panels::GrabMineMessagePanel);
  EXPECT_THAT(Texts("ownLog"), Contains(HasSubstr("You drove")));
}

TEST_F(MineRaidsTest, RevengeNamesItsPrice) {
  // An owner driven out by an attack: the kind of news that offers revenge.
  constexpr int32_t kSilverVein = 1013, kOwnNews = 1, kAttack = kAttacked, kOwner = 1, kLost = 1;
  const auto mine = StaticDataCenter::GetMineDataByID(kSilverVein);
  Open(panels::GrabMineMessagePanel);
  Answer("GC_Mine_MyLog", Join(R"({"type": )", kOwnNews, R"(, "logList": [{"mineId": )", kSilverVein,
                               R"(, "status": )", kAttack, R"(, "type": )", kOwner, R"(, "result": )", kLost,
                               R"(, "handelUid": 7, "handelName": "Wren"}]})"));
  // The price is taken from the mine's row and written as a whole number with separators between
  // the thousands.
  EXPECT_THAT(Texts("ownLog/0/revengePart"), Contains(Format("{0:N0}", mine->costnum)));
}

TEST_F(MineRaidsTest, WhoeverFindsHisLostMineFreeReturnsWithoutAFight) {
  const int place = FirstMine(false);
  const int32_t mine = StaticDataCenter::GetMineDataByPageAndArea(1, 1)[static_cast<size_t>(place)]->ID;
  // The news tells of a loss at a mine that is free on the map, so there is nobody to fight for
  // it.
  WillHold("mine_raids", Join(R"({"own": {}, "news": [{"status": 4, "type": 1, "mineId": )", mine,
                              R"(, "result": 1, "handelUid": 7, "handelName": "Wren", "createTime": 1}]})"));
  Open(panels::GrabMineMessagePanel);
  Tap("ownLog/0/fightBack");
  // The return makes news of its own, which goes on top and moves the old entry from place 0 to
  // place 1.
  EXPECT_THAT(Texts("ownLog/0"), Contains(HasSubstr("You began to dig")));
  EXPECT_THAT(Texts("ownLog/1"), Contains(HasSubstr("Wren drove you out")));
  // Once the mine is his again, the old entry no longer offers to fight back.
  EXPECT_FALSE(IsShown("ownLog/1/fightBack"));
  EXPECT_TRUE(IsHeld(mine)) << "the map below knows it";
}

}  // namespace
}  // namespace game::mine_raids
