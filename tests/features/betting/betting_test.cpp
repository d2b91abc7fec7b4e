/*
 * Checks the betting reels and the booking of wins. The Reel test drives one reel by hand; the
 * others play on the panel and compare gems before and after. A win is known when the play is
 * answered but shown when the reels stop, so the tests close the panel early, buy elsewhere or
 * sign in again in between. The new login brings the server's count of gems, which the client's
 * must match.
 */
#include "data/betting/betting_logic.h"
#include "data/items/owned.h"
#include "engine/format.h"
#include "enums/items.h"
#include "features/betting/reel.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::betting {
namespace {

constexpr float kFrame = 1.0f / 30;

TEST(Reel, StopsOnItsTargetOnceTheOneBeforeSlowsDown) {
  for (int target = 0; target < 10; ++target) {
    Reel reel;
    // Starting from 7 makes the ten targets cover digits ahead, digits past the turn from 9 to 0,
    // and 7 itself.
    reel.Rest(7);
    reel.Start();
    const auto run = [&](float seconds, bool may_stop) {
      for (float time = 0; time < seconds; time += kFrame) reel.Move(kFrame, may_stop);
    };
    run(5, true);
    EXPECT_TRUE(reel.Moves()) << "without a target it runs on";
    reel.SetTarget(target);
    // The target alone is not enough: as long as may_stop is false the reel keeps its speed, which
    // lets the reels stop one after another.
    run(5, false);
    EXPECT_FALSE(reel.HasSlowedDown());
    run(4, true);
    EXPECT_FALSE(reel.Moves());
    EXPECT_EQ(reel.Digit(), target);
    // Height 0 means that the digit stands exactly in its place and not a little beside it.
    EXPECT_EQ(reel.Height(), 0);
  }
}

class BettingTest : public GameTest {
 protected:
  BettingTest() : GameTest("reveller") {}
  static int64_t Gems() { return OwnedCount(EItemType::Diamond); }
};

TEST_F(BettingTest, AWinIsBookedOnce) {
  struct Case {
    std::string_view what, start;
    int watched;  // frames
  };
  for (const auto& [what, start, watched] :
       {Case{"seen to its end", "playBtn", 300}, Case{"closed while the reels run", "leverPlace", 30}}) {
    SCOPED_TRACE(what);
    Open("City/BettingPanel");
    // The total of wins is a running one, so this play's win is the difference from here.
    const int64_t before = Gems(), won_before = BettingLogic::State().bettingData->totaldiamond;
    Tap(start);
    // Read at once after the tap, when the stake is paid but the win is not yet in the gems.
    const int64_t after_cost = Gems();
    EXPECT_LT(after_cost, before);
    Frames(watched);
    EXPECT_EQ(IsShown("rewardDialog"), watched == 300);
    const std::string told = watched == 300 ? Texts("rewardDialog/labelReward").at(0) : "";
    Close("City/BettingPanel");
    Settle();
    const int64_t won = BettingLogic::State().bettingData->totaldiamond - won_before;
    EXPECT_EQ(Gems(), after_cost + won);
    // The message about an unseen win must appear in the case closed early and must be absent in
    // the other, so one comparison checks both.
    EXPECT_EQ(testing::Value(Texts(), testing::Contains(TextOf("Betting_WonUnseen", won))), watched != 300);
    if (watched == 300) {
      EXPECT_EQ(told, Format("{0:N0}", won));
    }
    const int64_t gems = Gems();
    SignInAgain();
    EXPECT_EQ(Gems(), gems);
  }
}

TEST_F(BettingTest, AWinThatTheServerHasCountedIsNotBookedAgain) {
  Open("City/BettingPanel");
  Tap("playBtn");
  Settle();
  Open("City/UIGoldMetallurgyPanel");
  Tap("much/take");  // paid with gems while the reels run
  Tap("OKBtn");
  Settle();
  Close("City/BettingPanel");
  // If the win were added on top of a count that already has it, this number would be higher than
  // the one after the new login.
  const int64_t gems = Gems();
  SignInAgain();
  EXPECT_EQ(Gems(), gems);
}

TEST_F(BettingTest, TheGemMirrorHasItsOwnNameAndPlays) {
  const auto mirror = MakeShared<GC_Get_DiamondClonInfo_Msg>();
  const GC_Get_MammonInfo_Msg& usual = *BettingLogic::State().bettingData;
  // The mirror borrows the status and the plays left from the usual game, so that it is open and
  // can be played.
  mirror->status = usual.status;
  mirror->surplustime = BettingLogic::State().end;
  mirror->surpluscount = usual.surpluscount;
  BettingLogic::OnBettingDataRecieved(mirror);
  Open("City/BettingPanel");
  EXPECT_THAT(Texts("BettingPanel"), testing::Contains(TextOf("function_gem_mirror")));
  const int64_t before = Gems();
  Tap("playBtn");
  Settle();
  EXPECT_LT(Gems(), before);
  EXPECT_GT(BettingLogic::State().win, 0);
}

TEST_F(BettingTest, WhoHasHadAllPlaysOfTheDayIsToldSo) {
  WillAnswer("GC_Loading_Role", R"({"roleInfoBean": {"vipLv": 15}})");
  SignInAgain();
  Open("City/BettingPanel");
  // No plays are left in either case; the end time decides the text. With a day to go the player
  // has had all plays, and with the end at now the event itself is over.
  for (const auto& [end, text] :
       {std::pair("now+1d", "Betting_AllPlayed"), {"now", "Betting_lable_time_1"}}) {
    Answer("GC_Get_MammonInfo", Join(R"({"status": 1, "surpluscount": 0, "surplustime": ")", end, R"("})"));
    EXPECT_THAT(Texts("activityDisablePage"), testing::Contains(TextOf(text)));
  }
}

TEST_F(BettingTest, ARefusedPlayCostsNothing) {
  Open("City/BettingPanel");
  const int64_t before = Gems();
  Serve(Serving::Refusing);
  Tap("playBtn");
  Settle();
  // The refused stake is not kept, and the second play shows that the button has not stayed
  // locked.
  EXPECT_EQ(Gems(), before);
  Serve(Serving::Usual);
  Tap("playBtn");
  EXPECT_LT(Gems(), before);
}

}  // namespace
}  // namespace game::betting
