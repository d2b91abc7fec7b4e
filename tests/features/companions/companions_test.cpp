/*
 * Runs the bubble game and the companion rules by themselves, and the companion panels through the
 * whole client. The fixture signs a player in and opens the list of companions, from which taps
 * lead on to visits, gifts and purchases. Favour is read from the client's data rather than from a
 * label, so that a running animation cannot disturb the sums. Where a change must last, the test
 * signs in again and compares with the value from before.
 */
#include "features/companions/bubble_game.h"
#include "features/companions/companion_rules.h"
#include "support/game_test.h"

namespace game::companions {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;

// Popping each good bubble twice in the same frame must not raise the score by more than
// kSoapPoints for each bubble on the field. The limit of 20'000 frames ends the loop even if the
// game is never won.
TEST(BubbleGameTest, TenGoodBubblesWinAndInkSetsBack) {
  BubbleGame game(7, {400, 300});
  int32_t best = 0;
  for (int frame = 0; frame < 20'000 && !game.IsWon(); ++frame) {
    game.Advance(1.0f / 30);
    for (size_t i = 0; i < game.Bubbles().size(); ++i) {
      if (game.Bubbles()[i].has_ink) continue;
      game.Pop(i);
      game.Pop(i);  // it counts once
    }
    EXPECT_LE(game.Score() - best, BubbleGame::kSoapPoints * std::ssize(game.Bubbles()));
    best = game.Score();
  }
  EXPECT_TRUE(game.IsWon());
  EXPECT_EQ(game.InARow(), 10);
}

// The ink comes after exactly one good bubble, so the score goes from 10 back to 0, where it has
// to stop.
TEST(BubbleGameTest, InkTakesPointsAndClearsTheField) {
  BubbleGame game(7, {400, 300});
  // Advances until a bubble of the wanted kind is there and still whole, pops it and leaves both
  // loops at once. Popping a second one would spoil the exact scores below.
  const auto pop_first = [&](bool ink) {
    for (int frame = 0; frame < 3'000; ++frame) {
      game.Advance(1.0f / 30);
      for (size_t i = 0; i < game.Bubbles().size(); ++i) {
        const auto& bubble = game.Bubbles()[i];
        if (bubble.is_there && !bubble.is_popped && bubble.has_ink == ink) return void(game.Pop(i));
      }
    }
  };
  pop_first(false);
  EXPECT_EQ(game.Score(), 10);
  pop_first(true);
  EXPECT_EQ(game.Score(), 0);  // never less
  EXPECT_EQ(game.InARow(), 0);
  EXPECT_EQ(std::ranges::count(game.Bubbles(), true, &BubbleGame::Bubble::is_there), 1);
}

class CompanionsTest : public GameTest {
 protected:
  CompanionsTest() : GameTest("reveller") { Open("Harem/HaremPanel"); }
  // Of the first companion, and what raises it.
  static int32_t Favour() { return CompanionOf(10015)->fitNum; }
  static constexpr int32_t kVisit = 25, kSweet = 20;
};

TEST_F(CompanionsTest, SkillsTellWhatTheyAreAndMayBecome) {
  // Type, bonus at full favour, and the level that opens it. Types beyond 100 count in
  // hundredths of a percent.
  const Skill health{3, 200, 5, 0, ""};
  // In both cases a tenth of the full bonus counts for each step of the second argument: 200 at 6
  // gives 120, and 400 at 5 gives 200 hundredths, which is shown as 2.0%.
  const Skill share{103, 400, 5, 0, ""};
  EXPECT_EQ(SkillText(health, 6), "Health +120");
  EXPECT_EQ(SkillText(share, 5), "Health +2.0%");
  EXPECT_EQ(PromiseText(health, 6, 5), "Health +120   (up to 200)");
  EXPECT_EQ(PromiseText(health, 6, 4), "Health +200");
  EXPECT_EQ(PromiseText(share, 5, 4), "Health +4.0%   (up to 4.0%)");
}

// A tap on somebody who has not moved in opens no panel of his own, but tells what he promises.
TEST_F(CompanionsTest, WhoeverIsNotHereYetShowsWhatHeWouldGive) {
  Tap("companions/5/portrait");
  EXPECT_FALSE(IsOpen("Harem/HaremSinglePanel"));
  EXPECT_THAT(Texts("promise"), Contains(HasSubstr("Health +450")));
}

TEST_F(CompanionsTest, AVisitAndSweetsRaiseTheFavourForGood) {
  const int32_t before = Favour();
  Tap("companions/0/portrait");
  ASSERT_TRUE(IsOpen("Harem/HaremSinglePanel"));
  Tap("visit");
  Pass(3);
  // A visit is either a nap or a game, and the test has to cope with both. The nap ends by itself
  // as time passes, while the game must be ended by EndVisit. Either way the favour rises by the
  // same 25.
  const bool naps = IsOpen("Harem/HaremSleepActivityPanel");
  if (naps) {
    Pass(20);
  } else {
    Close("Harem/UIHaremGameTouchPanel");  // without a win nothing has changed
    EXPECT_EQ(Favour(), before);
    EndVisit();
  }
  Settle();
  EXPECT_EQ(Favour(), before + kVisit);
  Tap("goodbye");
  Tap("gift");
  Tap("plus");
  Tap("confirm");
  // One tap on plus makes two sweets of the first one, so the gift adds 40 and the whole visit 65.
  EXPECT_EQ(Favour(), before + kVisit + 2 * kSweet);
  SignInAgain();
  Open("Harem/HaremPanel");
  EXPECT_EQ(Favour(), before + kVisit + 2 * kSweet);
  EXPECT_THAT(Texts("visits"), Contains(HasSubstr("2/3")));
}

TEST_F(CompanionsTest, WhoeverHasNoSweetsBuysSomeAndBringsThem) {
  Tap("companions/0/portrait");
  Tap("gift");
  // This uses up all sweets the player holds, so that the next tap on gift has to offer a purchase
  // instead.
  Tap("max");
  Tap("confirm");
  const int32_t before = Favour();
  // The label gets time to arrive at the new favour before it is compared.
  Frames(100);
  EXPECT_THAT(Texts("favour"), Contains(Join(before, "/1,000")));
  Tap("gift");
  ASSERT_TRUE(IsOpen("Harem/HaremQuickBuyPanel"));
  Tap("plus");
  Tap("confirm");
  ASSERT_TRUE(IsOpen("Global/CommonRewardPanel"));
  EXPECT_FALSE(IsOpen("Harem/HaremBatchUsePanel")) << "it would cover what was bought";
  Pass(1);
  Tap("CommonRewardPanel/collect");
  ASSERT_TRUE(IsOpen("Harem/HaremBatchUsePanel"));
  Tap("max");
  Tap("confirm");
  EXPECT_EQ(Favour(), before + 2 * kSweet);
}

TEST_F(CompanionsTest, NobodyGetsMoreSweetsThanHeCanWishFor) {
  // Sets the favour in the client's data directly, for all companions held, so that the cases near
  // the limit need no long row of gifts.
  const auto like = [](int32_t favour) {
    for (const auto& held : HaremDataCenter::State().HaremListdata) held->favor = favour;
  };
  // From 970 to 1,000 there are 30 points to go. One sweet of 20 leaves 10 open, so a second is
  // still of use and a third is not.
  like(970);
  Tap("companions/0/portrait");
  Tap("gift");
  Tap("max");
  EXPECT_THAT(Texts("HaremBatchUsePanel"), IsSupersetOf({"2", "Aldous needs no more than 2 now."}));
  Close("Harem/HaremBatchUsePanel");
  like(1000);
  // Takes the messages sent so far, so that the check at the end sees only what the refused gift
  // and the visit send.
  Sent();
  Tap("gift");
  EXPECT_FALSE(IsOpen("Harem/HaremBatchUsePanel"));
  EXPECT_THAT(Texts(), Contains(HasSubstr("could not like you any better")));

  Tap("visit");
  Pass(3);
  EndVisit();
  Settle();
  EXPECT_THAT(Sent(), IsEmpty()) << "a visit that brings nothing is left for the others";
}

TEST_F(CompanionsTest, OnlyWhoeverMovesInIsAnnounced) {
  constexpr int32_t kAtHome = 10093, kNew = 10194;
  HaremDataCenter::OnHeroRevealed(kAtHome);
  EXPECT_EQ(HaremDataCenter::TakeNewCompanion(), 0);
  // The forms 10194, 10195 and 10197 are all announced as 10194. Being revealed does not yet make
  // him count as at home, or the second and third form would bring 0.
  for (const int32_t form : {0, 1, 3}) {
    HaremDataCenter::OnHeroRevealed(kNew + form);
    EXPECT_EQ(HaremDataCenter::TakeNewCompanion(), kNew) << form;
  }
}

// Whichever kind of visit is broken off, nothing of it may stay on the screen, and the buttons
// must work as before.
TEST_F(CompanionsTest, AVisitThatEndsEarlyLeavesTheScreenAsItWas) {
  Tap("companions/0/portrait");
  Tap("visit");
  Pass(3);
  Close(IsOpen("Harem/HaremSleepActivityPanel") ? "Harem/HaremSleepActivityPanel"
                                                : "Harem/UIHaremGameTouchPanel");
  EXPECT_FALSE(IsShown("dicePlace"));
  Tap("gift");
  EXPECT_TRUE(IsOpen("Harem/HaremBatchUsePanel"));
}

}  // namespace
}  // namespace game::companions
