/*
 * Plays both arenas through their panels, with taps and texts, and compares what is shown with the
 * shared state of the data centers. Answer puts in a server message by hand to bring about a
 * season, a rank or an empty bag, and Sent tells what went out. The order of steps matters: a
 * panel is opened before anything is tapped, a count is read before the tap that changes it, and
 * older messages are taken out before new ones are looked for. SignInAgain shows whether a result
 * outlasts the session.
 */
#include <algorithm>

#include "data/arena/arena_data_center.h"
#include "data/arena/arena_new_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/publish.h"
#include "data_types/ARENA_DATA.h"
#include "engine/format.h"
#include "enums/items.h"
#include "panels/ArenaChallenge5TimesResultpanel.h"
#include "panels/ArenaGoInHigherArenaPanel.h"
#include "panels/ArenaPanel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ArenaPanel_new_BuyPanel.h"
#include "panels/ArenaPanel_new_ChooseRival.h"
#include "panels/ArenaPanel_new_CombatRecord.h"
#include "panels/ArenaPanel_new_IntegralAward.h"
#include "panels/ArenaRankUpPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "support/duel_test.h"
#include "widgets/grid/super_grid.h"

namespace game::arena {
namespace {

using namespace testing;

class ArenaTest : public DuelTest {
 protected:
  ArenaTest() : DuelTest("veteran") {}

  static constexpr int kTries = 4;  // also the weakest rival wins now and then

  // Item 204 also stands in the bag message of the test where the tickets run out, so the two have
  // to change together.
  static int64_t Tickets() {
    constexpr int32_t kTicket = 204;
    return OwnedCount(EItemType::NormalItem, kTicket);
  }
  // Reads the shared state afresh at each call, so a test has to keep the earlier value itself.
  static int32_t Points() { return ArenaNewDataCenter::State().ArenaNewData->point; }
};

TEST_F(ArenaTest, AWonFightBringsPointsThatStay) {
  Open(panels::ArenaPanel_new);
  bool won = false;
  // A fight may be lost by chance, so up to four are fought and the first gain ends the loop. The
  // points are noted anew for each try, or an earlier loss could hide a later win.
  for (int tries = 0; tries < kTries && !won; ++tries) {
    const int32_t before = Points();
    Tap("standing/fight");
    Tap("rivals/2/fight");
    FightWithTeam();
    ASSERT_TRUE(IsOpen(panels::ArenaPanel_new));
    won = Points() > before;
  }
  ASSERT_TRUE(won);

  const int32_t after = Points();
  // The newest report stands at index 0, so this is the fight just won. Its plus sign is checked
  // along with the word, since the record has to tell the gain as well.
  Tap("records");
  EXPECT_THAT(Texts("reports/0"), IsSupersetOf({StartsWith("Won"), StartsWith("Your attack\n+")}));
  Tap("reports/0/replay");
  WatchAndLeave();
  EXPECT_TRUE(IsShown("reports/0")) << "there may be others to watch";
  EXPECT_EQ(Points(), after) << "it was only watched";
  SignInAgain();
  Open(panels::ArenaPanel_new);
  EXPECT_EQ(Points(), after);
}

TEST_F(ArenaTest, ApplauseForAllReachesEachOfTheBestTen) {
  Open(panels::ArenaPanel);
  const auto applause = [] {
    std::vector<int32_t> counts(10);
    // Ranks start at 1 and slots at 0. The list goes on below the ten best, and those players are
    // skipped, or the write would go past the end of the counts.
    for (const auto& player : ArenaDataCenter::State().arenaInfoList) {
      if (player->rank <= std::ssize(counts)) counts[player->rank - 1] = player->worshipNum;
    }
    return counts;
  };
  std::vector<int32_t> expected = applause();
  // A player who already has the applause gets no more, so 1 is added for the others alone; the
  // negated bool counts as 0 or 1. This has to happen before the tap, which changes what
  // HasWorshipped answers.
  for (int32_t rank = 1; rank <= std::ssize(expected); ++rank)
    expected[rank - 1] += !ArenaDataCenter::HasWorshipped(rank);
  Tap("applaudAll");
  EXPECT_EQ(applause(), expected);
  EXPECT_TRUE(ArenaDataCenter::IsAllWorshipped());
}

TEST_F(ArenaTest, TheOwnCardFollowsTheDefenceTeamHoweverItIsLeft) {
  Open(panels::ArenaPanel_new);
  const auto before = Texts("defence");
  // Saving and closing both have to keep the change. The first text is read once ahead of the
  // loop, so the second team is compared with the one at the start as well, not with the one just
  // saved.
  for (const std::string_view leave : {"saveFomationBtn", "MineralFomationPanel/closeButton"}) {
    Tap("defenceTeam");
    Tap("item 1/portrait");
    if (leave != "saveFomationBtn") Tap("item 2/portrait");
    Tap(leave);
    Pass(6);  // no question comes more often
    // The power stands in three places of the panel, and all of them have to be drawn anew after
    // the team panel is left.
    const auto now = Texts("defence");
    EXPECT_NE(now, before) << leave;
    EXPECT_EQ(Texts("role/labelPower"), now) << leave;
    EXPECT_EQ(Texts("ownRow/labelPower"), now) << leave;
  }
}

TEST_F(ArenaTest, ALostFightCostsPointsAndIsAvenged) {
  Open(panels::ArenaPanel_new);
  bool avenged = false;
  for (int tries = 0; tries < kTries && !avenged; ++tries) {
    const int32_t before = Points();
    Tap("standing/fight");
    Tap("rivals/2/fight");
    // Items 1 to 5 are taken out of the team, so that a single hero is left to lose the fight.
    for (int hero = 1; hero < 6; ++hero) Tap(Join("upFormationGrid/item ", hero, "/portrait"));
    FightWithTeam();
    const int32_t after = Points();
    EXPECT_LT(after, before);
    Tap("records");
    EXPECT_THAT(Texts("reports/0"), Contains("Lost"));
    // The first tap comes too early and must not open the team. The same button works after an
    // hour, which shows that the wait alone held it back.
    Tap("reports/0/revenge");
    EXPECT_FALSE(IsShown("upFormationGrid")) << "the rival is still bowing";
    LetHoursPass(1);
    Tap("reports/0/revenge");
    // The lone hero goes out first, and then six are picked from the lower grid, so the revenge is
    // fought with a full team.
    Tap("upFormationGrid/item 0/portrait");
    for (int hero = 0; hero < 6; ++hero) Tap(Join("downFormationGrid/", hero, "/portrait"));
    FightWithTeam();
    // The comparison is with the points after the loss, not with those before it: a revenge that
    // wins back a part is enough.
    avenged = Points() > after;
  }
  EXPECT_TRUE(avenged);
  Tap("records");
  // The revenge has a report of its own at index 0, which moves the avenged fight to index 1.
  EXPECT_FALSE(IsShown("reports/1/revenge")) << "once is enough";
}

TEST_F(ArenaTest, ARewardForPointsIsCollectedOnce) {
  Open(panels::ArenaPanel_new);
  // The times 1 and 9999999999999 put the present inside the season. The reward is ready although
  // 1040 points fall short of 1050, and its row has to show the full 1,050 instead of the present
  // points.
  Answer(
      "GC_Show_Arenanew",
      R"({"point": 1040, "startTime": 1, "endTime": 9999999999999, "arenanewTaskBeanList": [{"taskId": 2, "receieveState": 1}]})");
  Tap("pointRewards");
  Sent();
  EXPECT_THAT(Texts("rewards/0"), Contains("1,050/1,050")) << "some points were lost since";
  Tap("rewards/0/collect");
  // The request names the reward by its taskId, 2, and not by its row, 0.
  EXPECT_THAT(Sent(), Contains("CG_PointReward_Arenanew index=2"));
}

TEST_F(ArenaTest, BetweenTheSeasonsNobodyFights) {
  Open(panels::ArenaPanel_new);
  // Times are in milliseconds, so the season begins in 8 seconds. The last digit of the countdown
  // is left open below, because some time may have passed until it is read.
  const int64_t start = ServerNow() + 8000;
  Answer("GC_Show_Arenanew", Join(R"({"startTime": )", start, R"(, "endTime": )", start + 90000, "}"));
  EXPECT_THAT(Texts("season"), ElementsAre(StartsWith("The next season begins in 00:00:0")));
  Sent();
  Tap("standing/fight");
  EXPECT_FALSE(IsOpen(panels::ArenaPanel_new_ChooseRival));
  // Nine seconds lead past the start, where the panel has to ask for the new state by itself. The
  // messages from before the tap were taken out above, so the request found here is a later one.
  Pass(9);
  EXPECT_THAT(Sent(), Contains("CG_Show_Arenanew"));
}

TEST_F(ArenaTest, ATeamThatIsReadyTooLateIsNotSent) {
  Open(panels::ArenaPanel_new);
  Tap("standing/fight");
  Tap("rivals/2/fight");
  // The season moves away after the rival was chosen in time, while the team is being set. The
  // time therefore has to be checked again when the team is sent, not just when the rivals are
  // opened.
  Answer("GC_Show_Arenanew", R"({"startTime": 9999999999999, "endTime": 9999999999999})");
  Sent();
  Tap("fightFomationBtn");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Challenge_Arenanew"))));
}

TEST_F(ArenaTest, WithoutFreeFightsOrTicketsTheSourcesOpen) {
  Open(panels::ArenaPanel_new);
  // Both answers are needed: the 99 fights use up the free ones, and the bag message takes away
  // the tickets that would pay for another.
  Answer("GC_Show_Arenanew", R"({"startTime": 1, "endTime": 9999999999999, "fightTimes": 99})");
  // All tickets are used up.
  Answer("GC_UpDate_ItemBagInfo_List",
         R"({"bagType": 2, "updateItemBagList": [{"key": 30019, "itemId": 204, "statusType": 0}]})");
  Tap("standing/fight");
  Tap("rivals/2/fight");
  EXPECT_TRUE(IsOpen(panels::MaterialOriginPanel));
}

TEST_F(ArenaTest, TicketsCostDiamondsAndStayInTheBag) {
  Open(panels::ArenaPanel_new);
  const int64_t tickets = Tickets(), diamonds = OwnedCount(EItemType::Diamond);
  Tap("buyTickets");
  // Three tickets cost 90 diamonds, which is 30 each. They are counted after the new sign-in, so
  // they have to be in the bag again and not just on the screen.
  Type("stepper/inputs", "3");
  Tap("confirm");
  EXPECT_FALSE(IsOpen(panels::ArenaPanel_new_BuyPanel));
  EXPECT_EQ(OwnedCount(EItemType::Diamond), diamonds - 90);
  SignInAgain();
  EXPECT_EQ(Tickets(), tickets + 3);
}

TEST_F(ArenaTest, TheLineUpIsLitUntilItHasTheStrongest) {
  Open(panels::ArenaPanel);
  Tap("lineUp");
  // Hero 5 alone is not the strongest team, so the dot is lit after saving. The automatic choice
  // puts it out, again once it is saved.
  Tap("removeAll");
  Tap("heroes/5/portrait");
  Tap("save");
  EXPECT_TRUE(IsShown("lineUp/dot"));
  Tap("lineUp");
  Tap("automatic");
  Tap("save");
  EXPECT_FALSE(IsShown("lineUp/dot"));
}

TEST_F(ArenaTest, TheOldArenaTellsOfAHigherOneUntilItInvites) {
  Open(panels::ArenaPanel);
  EXPECT_TRUE(IsShown("higherTip"));
  EXPECT_FALSE(IsShown("standing/higher"));
  constexpr int32_t kStays = 3;  // invited, and free to go there later
  // The status is written straight into the shared state, which tells the panel nothing. Publish
  // does that, and the two frames leave time to draw.
  ArenaDataCenter::State().applyStatus = kStays;
  Publish(EmDataType::ARENA_DATA);
  Frames(2);
  EXPECT_FALSE(IsShown("higherTip"));
  EXPECT_TRUE(IsShown("standing/higher"));
}

TEST_F(ArenaTest, WhoHasRisenSeesHisPlaceAndWhatIsWonThere) {
  Open(panels::ArenaPanel);
  Answer("GC_Show_Arena", R"({"rank": 4, "arenaLv": 12})");
  EXPECT_FALSE(IsShown("refresh")) << "all who stand above are listed";
  // Both amounts come in one message and are not sent again. The label chooses by arenaLv, exploit
  // with 70 at 12 and honour_M with 5 at 13, so a new level alone has to change it.
  Answer("GC_Update_RoleRes", R"({"roleResBean": {"exploit": 70, "honour_M": 5}})");
  EXPECT_THAT(Texts("honour"), ElementsAre(EndsWith("70")));
  Answer("GC_Show_Arena", R"({"rank": 4, "arenaLv": 13})");
  EXPECT_THAT(Texts("honour"), ElementsAre("5"));
}

TEST_F(ArenaTest, AnInvitationAndTheGreetingAreToldWhenTheyCome) {
  Open(panels::ArenaPanel);
  EXPECT_FALSE(IsOpen(panels::ArenaGoInHigherArenaPanel));
  // The first pass is the invitation, with arenaLv 12 and applyStatus 2; closing it sends no
  // CG_Arena_Enter_New. The second is the greeting, with arenaLv 13 and isNewEnter 1, where
  // closing sends it once.
  for (const bool comes_in : {false, true}) {
    Answer("GC_Show_Arena", Join(R"({"rank": 4, "arenaLv": )", comes_in ? 13 : 12, R"(, "applyStatus": )",
                                 comes_in ? 1 : 2, R"(, "isNewEnter": )", int{comes_in}, "}"));
    if (IsOpen(panels::ArenaRankUpPanel))
      Tap("ArenaRankUpPanel/closeButton");  // one piece of news after the other
    ASSERT_TRUE(IsOpen(panels::ArenaGoInHigherArenaPanel)) << comes_in;
    EXPECT_EQ(IsShown("fine"), comes_in);
    // Older messages are taken out so that the count covers the closing alone. The bool below
    // serves as the expected number, 0 or 1.
    Sent();
    Close(panels::ArenaGoInHigherArenaPanel);
    EXPECT_FALSE(IsOpen(panels::ArenaGoInHigherArenaPanel)) << comes_in;
    const auto sent = Sent();
    EXPECT_EQ(std::ranges::count(sent, "CG_Arena_Enter_New"), comes_in);
  }
}

TEST_F(ArenaTest, ANewBestPlaceTellsOfTheOfferThatItUnlocks) {
  Open(panels::ArenaPanel);
  const auto offer = HasSubstr("unlocked an offer");
  // The offer begins somewhere between the two places: 2001 falls short of it and 1998 is past it.
  // The gain of 3 is the same in both, so the place alone decides.
  for (const auto& [rank, unlocks] : {std::pair(2001, false), {1998, true}}) {
    Answer("GC_Arena_History", Join(R"({"rank": )", rank, R"(, "upRank": 3})"));
    Open(panels::ArenaRankUpPanel, {3});
    // Contains and Not(Contains) have different types, and the two branches need a common one.
    // Naming the Matcher type in the first lets the second convert to it.
    EXPECT_THAT(Texts(), unlocks ? Matcher<std::vector<std::string>>(Contains(offer)) : Not(Contains(offer)))
        << rank;
    Close(panels::ArenaRankUpPanel);
  }
}

TEST_F(ArenaTest, WhoBeatsABetterPlayerTakesHisPlace) {
  Open(panels::ArenaPanel);
  const int32_t before = ArenaDataCenter::GetMyRank();
  constexpr int own = 16;  // below the ten best and six others
  // The row above the own one belongs to the player one place better, so beating him gains exactly
  // 1.
  const int32_t theirs = before - 1;
  Tap(Join("players/", own - 1, "/challenge"));
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::ArenaPanel));
  EXPECT_EQ(ArenaDataCenter::GetMyRank(), theirs);
  EXPECT_THAT(Texts("ArenaRankUpPanel"), Contains("Places gained: 1"));
  Pass(4);  // the stamp comes first, and then its gems are written
  EXPECT_THAT(Texts("ArenaRankUpPanel"), Contains(HasSubstr("best so far")));
  // The news waits in line: the new rank, then its reward, then the tip about the record. The tip
  // stays hidden until the reward is collected, so these taps have to keep their order.
  Tap("ArenaRankUpPanel/closeButton");
  EXPECT_FALSE(IsShown("recordTip")) << "one piece of news after the other";
  Tap("CommonRewardPanel/collect");
  // N0 puts separators between the thousands, as the tip does; from 1,000 on a bare number would
  // not be found.
  EXPECT_THAT(Texts("recordTip"), Contains(HasSubstr(Format("{0:N0}", theirs))));
  Tap("recordCard");
  Frames(40);
  EXPECT_FALSE(IsShown("recordTip"));
  // The row below the own one is brought into view before it is tapped.
  Find("players").GetComponentInChildren<UISuperGrid>()->SelectItem(own + 1);
  Tap(Join("players/", own + 1, "/five"));  // he stands lower now
  EXPECT_TRUE(IsOpen(panels::ArenaChallenge5TimesResultpanel));
}

TEST_F(ArenaTest, TheOldArenaShowsTheBeastThatARivalBrings) {
  Open(panels::ArenaPanel);
  const auto has_beast = [](const auto& player) { return player->godBeast->petId > 0; };
  EXPECT_TRUE(std::ranges::any_of(ArenaDataCenter::State().arenaInfoList, has_beast));
  // The row's own record is changed in place in the loop, and Publish makes the panel read it
  // again.
  const auto rival = Find("players").GetComponentInChildren<UISuperGrid>()->GetBaseData<ArenaInfo>(15);
  // Beast 0 has to come first. The loop does not close the detail panel, so after beast 1 it would
  // still be open and the check for 0 would fail.
  for (const int32_t beast : {0, 1}) {
    rival->godBeast->petId = beast;
    Publish(EmDataType::ARENA_DATA);
    Settle();
    Tap("players/15/beast");
    EXPECT_EQ(IsOpen(panels::RoleGodBeastDetailPanel), beast > 0);
  }
}

TEST_F(ArenaTest, OthersAreThereForTheAsking) {
  Open(panels::ArenaPanel);
  // The name is read anew at each call, while the copy below keeps the one from before the
  // refresh.
  const auto above = [this] { return Texts("players/15/labelName"); };
  const auto before = above();
  Tap("refresh");
  Settle();
  EXPECT_NE(above(), before);
}

}  // namespace
}  // namespace game::arena
