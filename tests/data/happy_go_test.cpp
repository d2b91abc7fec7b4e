/*
 * Checks the two parts of the happy go event: the hand that the hero must show for a given result,
 * and the favour values and screen calls that follow from the server's messages.
 */
#include "data/happy_go/happy_go.h"
#include "shell/screen_slot.h"
#include "support/events_test.h"

namespace game {
namespace {

using testing::ElementsAre;

using HappyGoTest = EventsTest;

TEST_F(HappyGoTest, TheHerosHandFollowsFromTheResult) {
  using Morra = OperationHappyGoMorraDataCenter;
  using enum Morra::MorraType;
  // Results are seen from the player's side: with ROCK, 1 gives the hero SCISSORS, 2 gives ROCK,
  // and every other number PAPER.
  constexpr int32_t kPlayerWon = 1, kDrawn = 2, kPlayerLost = 7;  // any other number
  for (const auto& [own, beaten, beating] :
       {std::tuple(ROCK, SCISSORS, PAPER), {PAPER, ROCK, SCISSORS}, {SCISSORS, PAPER, ROCK}}) {
    Morra::State().leftMorra = own;
    EXPECT_EQ(std::tuple(Morra::GetMorraTypeByResult(kPlayerWon), Morra::GetMorraTypeByResult(kDrawn),
                         Morra::GetMorraTypeByResult(kPlayerLost)),
              std::tuple(beaten, own, beating));
  }
}

TEST_F(HappyGoTest, HappyGoKeepsTheFavourAndTellsItsOpenScreens) {
  struct Screens : HappyGoScreen, MorraScreen {
    void OnPlayResultReceivedFromSvr(const Shared<GC_HappyGo_Dice_Msg>&) override { told.push_back("dice"); }
    void StartShowMarraResult() override { told.push_back("morra"); }
    Texts told;
  } screens;
  const auto board = ScreenSlot<HappyGoScreen>::Fill(screens), morra = ScreenSlot<MorraScreen>::Fill(screens);
  EXPECT_EQ(HappyGoDataCenter::GetMaxFavorValue(), 0);
  Receive<GC_Show_HappyGo_ActivityDetail_Msg>([](auto& answer) {
    // The values are compared as numbers: as text, "90.5" would beat "100". The "x" does not
    // disturb the maximum.
    AppendItems(answer.activityItemfavorList, {{"90.5"}, {"x"}, {"100"}, {"20"}});
  });
  EXPECT_EQ(HappyGoDataCenter::GetMaxFavorValue(), 100);

  // Comes before the panel is open, so the screen is not told. Only the second dice message leaves
  // a "dice" in `told`.
  Receive<GC_HappyGo_Dice_Msg>([](auto&) {});
  Open("City/OperationHappyGoPanel");
  Receive<GC_HappyGo_Dice_Msg>([](auto&) {});
  StandInFor({"City/OperationHappyGoPanel_mora"});
  // This one answer opens the mora panel, tells its screen and stores the new favour.
  Receive<GC_HappyGo_Finger_Guessing_Msg>([](auto& answer) { answer.favor = 25; });
  EXPECT_THAT(TakeOpened(), ElementsAre("City/OperationHappyGoPanel_mora"));
  EXPECT_THAT(screens.told, ElementsAre("dice", "morra"));
  EXPECT_EQ(HappyGoDataCenter::GetMyFavorValue(), 25);
}

}  // namespace
}  // namespace game
