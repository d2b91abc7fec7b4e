/*
 * Checks how a letter is cut into pieces and laid out in rows, then plays the letter panel against
 * the data in LetterDataCenter. The panel test goes from the sealed letter to its daily gifts,
 * signs in again to see what was kept, and lets a week pass to get a new letter.
 */
#include "data/items/owned.h"
#include "data/letters/letter_data_center.h"
#include "enums/items.h"
#include "features/letters/letter.h"
#include "support/game_test.h"

namespace game::letters {
namespace {

using testing::Contains;
using testing::ElementsAre;

// The pieces one after the other, with a < before each fact and a | before the others.
std::string Joined(std::string_view sentence, const std::vector<std::string>& facts) {
  std::string joined;
  for (const Piece& piece : PiecesOf(sentence, facts)) joined += (piece.is_fact ? "<" : "|") + piece.text;
  return joined;
}

TEST(Letter, FactsStandWhereTheSentenceMarksThem) {
  // Each # takes the next fact. Plain text breaks after a space, which stays with the word before
  // it, so the space behind a fact is a piece of its own. A mark without a fact adds nothing, and
  // Chinese breaks between characters but keeps the full stop with the one before.
  EXPECT_EQ(Joined("on # at #.", {"Monday", "noon"}), "|on <Monday| |at <noon|.");
  EXPECT_EQ(Joined("# days", {"45"}), "<45| |days");
  EXPECT_EQ(Joined("no # more", {}), "|no | |more");
  EXPECT_EQ(Joined("感谢。", {}), "|感|谢。");
}

TEST(Letter, APieceThatDoesNotFitBeginsARow) {
  const float widths[] = {60, 40, 10, 200};
  // The width is 100 and a row is 30 high. 60 and 40 fill the first row exactly, so 10 starts the
  // second at -30. 200 is wider than any row and still gets one, at -60. No pieces at all count as
  // one row.
  const Flow flow = FlowOf(widths, 100, 30);
  EXPECT_EQ(flow.rows, 3);
  EXPECT_EQ(flow.places[1], (Vec2{60, 0}));
  EXPECT_EQ(flow.places[2], (Vec2{0, -30}));
  EXPECT_EQ(flow.places[3], (Vec2{0, -60}));
  EXPECT_EQ(FlowOf({}, 100, 30).rows, 1);
}

class LettersTest : public GameTest {
 protected:
  LettersTest() : GameTest("reveller") {}
};

TEST_F(LettersTest, TheLetterIsReadOnceAndEachDayBringsAGift) {
  Open("City/AnniversaryAwardPanel", {});
  EXPECT_FALSE(IsShown("gifts"));
  Tap("sealed");
  Pass(3);
  Tap("skip");
  ASSERT_TRUE(IsShown("gifts"));
  const int64_t gold = OwnedCount(EItemType::Silver);
  Tap("days/0/collect");
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold + 30'000);
  SignInAgain();
  Open("City/AnniversaryAwardPanel", {});
  EXPECT_TRUE(IsShown("gifts"));
  const auto& days = *LetterDataCenter::State().data->LetterRewardBean;
  constexpr int32_t kNotYet = 0, kReady = 1, kTaken = 2;
  EXPECT_THAT((std::vector{days[0]->status, days[1]->status, days[6]->status}),
              ElementsAre(kTaken, kReady, kNotYet));

  // Without a renewal the opened letter would show its gifts again, as it did after the new
  // sign-in above.
  WillHold("activities", R"({"464": {"renews": true}})");
  ComeBackAfter(7 * 24);
  Open("City/AnniversaryAwardPanel", {});
  EXPECT_TRUE(IsShown("sealed")) << "another letter";
}

}  // namespace
}  // namespace game::letters
