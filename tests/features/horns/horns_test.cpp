/*
 * Checks how horn broadcasts are queued, worded and played. The first two tests drive the queue
 * and the carrier alone, while the later ones mostly hand notices from HornOf to the horn screen
 * through its slot, let frames go by and read the panels or StateOf. Waits are counted in frames,
 * about thirty to a second, so they depend on the pace of a line and the length of a showing.
 */
#include "app/back_key.h"
#include "engine/ui/markup.h"
#include "enums/game_flow.h"
#include "features/horns/horn_state.h"
#include "panels/GameExitPanel.h"
#include "panels/UICombineHornPanel.h"
#include "panels/UIPlayerHornPanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "support/game_test.h"

namespace game::horns {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

Shared<Broadcast> HornOf(std::initializer_list<const char*> params) {
  const auto notice = MakeShared<Broadcast>();
  // Every notice is of the player type, whichever horn a test sends it to. The first parameter
  // serves as the sender's name, the second as the words.
  notice->type = kPlayerType;
  notice->triggerid = "Broadcast_Horn";
  notice->paramList = MakeShared<List<Shared<BroadcastParam>>>();
  for (const char* param : params)
    notice->paramList->emplace_back(MakeShared<BroadcastParam>())->param = param;
  return notice;
}

TEST(HornQueueTest, TheHighestGoesFirstAndTheEarliestOfTheLowestIsDropped) {
  HornQueue queue;
  // The count only marks the arrival here. Seven go in and five come out: when priority 7 arrives,
  // number 4 with priority 1 gives way; when 4 arrives, the lowest are two of priority 3, and the
  // earlier, number 1, goes.
  for (int32_t number = 0; const int32_t priority : {5, 3, 3, 9, 1, 7, 4}) {
    const auto notice = HornOf({});
    notice->priority = priority;
    notice->count = number++;
    queue.Add(notice);
  }
  std::vector<int32_t> order;
  while (const auto next = queue.Take()) order.push_back(next->count);
  EXPECT_THAT(order, ElementsAre(3, 5, 0, 6, 2));
}

TEST(HornCarrierTest, ShowsByCountOrWindowAndUsesNothingUpInAFight) {
  using enum HornCarrier::Lasts;
  const struct {
    HornCarrier::Lasts lasts;
    // The amount is a number of showings for Count and milliseconds for Window. A count of 0 still
    // shows once; a window of 12'000 is over before second 15, -1 shows nothing and 0 sets no end
    // within the time tried. In the fight until second 7 the turns at 0 and 5 pass unused, so both
    // showings follow at 10 and 15.
    int32_t amount, fight_until;
    std::vector<int> shown;
  } cases[] = {{Count, 3, 0, {0, 5, 10}},       {Count, 0, 0, {0}},  {Count, 2, 7, {10, 15}},
               {Window, 12'000, 0, {0, 5, 10}}, {Window, -1, 0, {}}, {Window, 0, 0, {0, 5, 10, 15, 20}}};
  for (const auto& each : cases) {
    const auto notice = HornOf({});
    notice->invalidtime = notice->count = each.amount;
    HornCarrier carrier(notice, each.lasts, 0);
    std::vector<int> shown;
    for (int second = 0; second <= 20; ++second) {
      if (carrier.ShowBroadCast(second, second < each.fight_until)) shown.push_back(second);
    }
    EXPECT_EQ(shown, each.shown) << each.amount;
  }
}

class HornsTest : public GameTest {
 protected:
  HornsTest() { WillAnswer("GC_Get_SystemBroadcastList", R"({"feedback": 1000})"); }
  static void Sound(const Shared<Broadcast>& notice, HornScreen::Horn horn = HornScreen::Horn::Player) {
    ScreenSlot<HornScreen>::Call(&HornScreen::AddTVNoticeToPool, horn, notice);
  }
};

TEST_F(HornsTest, ParametersBecomeTextAndBadgesButNeverMarkup) {
  // A name may begin with the state and level of a diamond membership, and end with a VIP level.
  const struct {
    // A suffix <5> becomes a badge with room left for it, <0> vanishes, and <100> or <v> are no
    // levels and stay. State 130 is 128 + 2 and yields two pictures, one of them the picture of
    // state 2; each takes four spaces. A leading $ looks up a text, and the control character
    // turns into a space.
    const char* param;
    const char* shown;
    std::vector<int32_t> marks;  // the pictures of the badges; 0: a VIP level
  } cases[] = {{"Ann<5>", "Ann          : x", {0}},
               {"Ann<0>", "Ann: x", {}},
               {"Ann<100>", "Ann<100>: x", {}},
               {"Ann<v>", "Ann<v>: x", {}},
               {"{2,3}}Bob<0>", "    Bob: x", {9041003}},
               {"{130,3}}Bob<4>", "        Bob          : x", {9040301, 9041003, 0}},
               {"{64,1}}Bob<0>", "    Bob: x", {9040201}},
               {"{1,3}}Bob<0>", "Bob: x", {}},
               {"$Chat_Send", "Send: x", {}},
               {"{1}\x01", "{1} : x", {}}};
  for (const auto& each : cases) {
    const HornText line = TextOfBroadcast(*HornOf({each.param, "x"}));
    EXPECT_EQ(WithoutMarkup(line.text), each.shown);
    std::vector<int32_t> marks;
    for (const HornText::Badge& badge : line.badges) marks.push_back(badge.imageID);
    EXPECT_EQ(marks, each.marks) << each.param;
  }
  for (const char* trap : {"[url=a]tap here", "$[url=a]tap here", "[url=a]tap here<1>"})
    EXPECT_EQ(UrlAt(TextOfBroadcast(*HornOf({trap, "x"})).text, 19), "") << trap;
  // One parameter is too few for a line. Exactly one error also means that the rows and traps
  // above logged none.
  EXPECT_EQ(TextOfBroadcast(*HornOf({"one"})).text, "");
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(HornsTest, ABatchIsShownWholeRestsDuringAFightAndLeavesNothingBehind) {
  Sound(HornOf({"Ann", "first"}));
  Sound(HornOf({"Bob", "second"}));
  Frames(30);
  GameStateManager& game = GameStateManager::Instance();
  const GameState before = game.GetCurState();
  game.SetCurState(GameState::GS_CLUB_PVE);
  // Longer than a whole line takes, so finding the first one again afterwards proves that the
  // fight did not use it up.
  Frames(400);
  EXPECT_FALSE(IsShown("UIPlayerHornPanel/label"));
  game.SetCurState(before);
  Frames(2);
  EXPECT_THAT(Texts("UIPlayerHornPanel"), Contains(HasSubstr("first")));
  Frames(270);
  EXPECT_THAT(Texts("UIPlayerHornPanel"), Contains(HasSubstr("second")));
  Frames(270);
  EXPECT_FALSE(IsOpen(panels::UIPlayerHornPanel));
}

TEST_F(HornsTest, TheBackKeyIsForTheCityBelowTheNews) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Sound(HornOf({"Ann", "first"}));
  Frames(30);
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsOpen(panels::GameExitPanel));
  EXPECT_TRUE(IsOpen(panels::UIPlayerHornPanel));
}

TEST_F(HornsTest, ANewcomerTakesHisFirstStepsUndisturbed) {
  SignIn("newcomer");
  Sound(HornOf({"Ann", "first"}));
  // Elsewhere a line is on the screen within 30 frames, so its absence after 200 means that it is
  // held back, not late.
  Frames(200);
  EXPECT_FALSE(IsOpen(panels::UIPlayerHornPanel));
}

TEST_F(HornsTest, EachBarCarriesItsLineInTheReadingDirection) {
  using enum HornScreen::Horn;
  const std::pair<HornScreen::Horn, const char*> bars[] = {
      {Player, "UIPlayerHornPanel"}, {System, "UISystemHornPanel"}, {NewPlayer, "UINewPlayerHornPanel"}};
  for (const bool right_to_left : {false, true}) {
    for (const auto& [horn, panel] : bars) {
      const auto notice = HornOf({"Ann", right_to_left ? "مرحبا بكم جميعا" : "passing"});
      notice->invalidtime = 1000;
      Sound(notice, horn);
      // Lets the line set out before it is measured over the next 30 frames.
      Frames(15);
      const Node& line = Find(Join(panel, "/line"));
      const float before = line.Position().x;
      Frames(30);
      EXPECT_NEAR(line.Position().x - before, right_to_left ? 100 : -100, 1) << panel;
      Frames(270);
      EXPECT_FALSE(StateOf(horn).playingNotice) << panel;
    }
  }
}

TEST_F(HornsTest, BroadcastsEndWithTheLogin) {
  const auto notice = HornOf({"Ann", "again and again"});
  // A hundred showings would last far beyond the wait below, so the silence there comes from the
  // new login.
  notice->count = 100;
  Sound(notice);
  Frames(30);
  SignInAgain();
  Frames(200);
  EXPECT_THAT(Texts(), testing::Not(Contains(HasSubstr("again and again"))));
}

TEST_F(HornsTest, TheCombinedBarHoldsALineForFiveSeconds) {
  Open(panels::UICombineHornPanel, {});
  Sound(HornOf({"Ann", "held"}), HornScreen::Horn::Combine);
  Frames(150);
  EXPECT_THAT(Texts(), Contains(HasSubstr("held")));
  Frames(15);
  EXPECT_FALSE(StateOf(HornScreen::Horn::Combine).playingNotice);
}

}  // namespace
}  // namespace game::horns
