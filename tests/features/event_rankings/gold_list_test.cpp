/*
 * Tests the lists of the players who charge or spend most gems: the rows and where they begin, the
 * list of the day, the move into a higher row, the end of the event and the prize by mail. The
 * fixture opens the panel of selection first, and from there the tests tap their way into a list.
 * Sums and open lists are set through the server's stored values or a given answer.
 */
#include "data/mail/mail_data_center.h"
#include "panels/CombineShopPanel.h"
#include "panels/GoldListRankingAwardPanel.h"
#include "panels/GoldListRankingPanel.h"
#include "panels/GoldListRankingSelectPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::event_rankings {
namespace {

using testing::Contains;
using testing::HasSubstr;

class GoldListTest : public GameTest {
 protected:
  GoldListTest() : GameTest("reveller") { Open(panels::GoldListRankingSelectPanel); }
};

TEST_F(GoldListTest, ItOpensWithThePlayersOwnRow) {
  Tap("chargeBtn");
  EXPECT_THAT(Sent(), Contains("CG_Show_Caton_Data type=5")) << "the list of charges";
  EXPECT_THAT(Texts("ownRow"), Contains("1,200"));
  Tap("tier2");
  EXPECT_THAT(Texts("ranks/0"), Contains("Secret"));  // a higher row keeps its amounts to itself
  Tap("day");
  Tap("awards");
  EXPECT_TRUE(IsOpen(panels::GoldListRankingAwardPanel));
  EXPECT_THAT(Texts("rewards/3"), Contains(HasSubstr("11")));
}

TEST_F(GoldListTest, EachRowTellsWhatItTakes) {
  Tap("chargeBtn");
  // The list opens in the player's own row. His 1,200 gems lie between the 800 of the bronze row
  // and the 5,000 of the silver one.
  EXPECT_THAT(Texts("said"), Contains(HasSubstr("begins at 800 gems.")));
  Tap("tier1");
  EXPECT_THAT(Texts("said"), Contains(HasSubstr("begins at 20,000 gems.")));
  Tap("day");
  // The list of the day has no rows to rise into, so it names no amount.
  EXPECT_THAT(Texts("said"), testing::Not(Contains(HasSubstr("begins at"))));
  Tap("help");
  EXPECT_THAT(Texts(),
              Contains(HasSubstr("from 5,000 on in the silver one, and from 800 on in the bronze one.")));
}

TEST_F(GoldListTest, WhoHasRisenFindsHimselfInHisNewRow) {
  Tap("chargeBtn");
  // With 27,000 gems he is past the 20,000 of the highest row.
  WillHold("bought", R"({"gems": 27000})");
  for (const std::string_view begins : {"20,000", "5,000"}) {
    Pass(5);  // nobody asks the server more often
    // Opening and closing the shop makes the list ask for its data again. The first time it moves
    // him to his new row; the second time it must leave him in the one he has chosen.
    Open(panels::CombineShopPanel, {1});
    Close(panels::CombineShopPanel);
    Settle();
    EXPECT_THAT(Texts("said"), Contains(HasSubstr(Join("begins at ", begins, " gems."))));
    Tap("tier2");  // he wants to see that one now
  }
}

TEST_F(GoldListTest, ItClosesWithTheEvent) {
  // One hour before six days are over the list is still open; the two hours below carry it past
  // the end.
  ComeBackAfter(24 * 6 - 1);
  Open(panels::GoldListRankingPanel, {1});
  LetHoursPass(2);
  EXPECT_FALSE(IsOpen(panels::GoldListRankingPanel));
}

TEST_F(GoldListTest, ItsPrizeComesByMail) {
  ComeBackAfter(24 * 7);
  EmailCGMessage::CG_Get_EmailList();
  Settle();
  EXPECT_THAT(*MailDataCenter::Mails(),
              Contains(testing::ResultOf([](const auto& mail) { return TextOf(mail->email->title); },
                                         HasSubstr("Gems spent"))));
}

TEST_F(GoldListTest, OnlyRunningListsHaveAButton) {
  Answer("GC_Show_Caton_Open_Data", R"({"recharge": 0, "cost": 1})");
  EXPECT_FALSE(IsShown("chargeBtn"));
  Tap("consumeBtn");
  EXPECT_THAT(Sent(), Contains("CG_Show_Caton_Data type=8")) << "the list of spending";
}

}  // namespace
}  // namespace game::event_rankings
