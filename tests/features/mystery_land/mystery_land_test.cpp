/*
 * Walks a hero through the land as a player would and checks what survives refusals, logins and
 * the loss of the hero. One helper presses whatever the screen offers next, and the tests repeat
 * it until the shared state reports the castle or a new point. Events and hands are also set up
 * directly by answers. Pauses between taps let the animations end, as buttons appear only after
 * them.
 */
#include "data/mystery_land/mystery_land_data_center.h"

#include <map>
#include <set>

#include "engine/ui/sprite.h"
#include "features/mystery_land/land_rules.h"
#include "panels/CommonRewardPanel.h"
#include "panels/MysteryLandChooseHeroPanel.h"
#include "panels/MysteryLandEventPanel.h"
#include "panels/MysteryLandMainPanel.h"
#include "panels/MysteryLandMorraPanel.h"
#include "panels/MysteryLandQuickBuyPanel.h"
#include "protocol/smelter.h"
#include "support/game_test.h"
#include "tables/rows/mystery_land.h"

namespace game::mystery_land {
namespace {

using Land = MysteryLandDataCenter;

constexpr int32_t kHandGame = 11;  // an event

class MysteryLandTest : public GameTest {
 protected:
  MysteryLandTest() : GameTest("reveller") { OpenLand(); }

  void OpenLand() {
    Open(panels::MysteryLandMainPanel, {});  // nobody has set out yet
    Pass(2);
  }
  // Needs the start button, so it works on a fresh land or after a reset, and sends the first hero
  // of the list.
  void SetOut() {
    Tap("startBtn");
    Tap("listGrid/0/portrait");
    Tap("ok");
    Pass(2);
  }
  // Whatever the player would do next.
  void GoOn() {
    // Takes one step per call. The order matters: panels lying on top are dealt with before the
    // flags and the button of the map. If nothing can be pressed, the call has merely let time
    // pass.
    Pass(1.5);
    Settle();
    if (IsOpen(panels::CommonRewardPanel)) {
      EXPECT_FALSE(IsOpen(panels::MysteryLandEventPanel)) << "the event says first what has happened";
      return Close(panels::CommonRewardPanel);
    }
    if (IsOpen(panels::MysteryLandQuickBuyPanel)) return Tap("confirm");
    // Once an event offers to leave, its choices are done with.
    if (IsOpen(panels::MysteryLandEventPanel)) return Tap(IsShown("leave") ? "leave" : LastFreeChoice());
    if (IsShown("leftFlag")) return Tap("rightFlag/disc");
    if (IsShown("goBtn")) Tap("goBtn");
  }
  static std::string LastFreeChoice() {
    const auto event = MysteryLandEventTemplateVODataCenter::GetTemplateVO(Land::State().data->moldeId, true);
    const auto choices = ChoicesOf(*event);
    // Searches from the last choice to the first; the buttons count from 1, hence i + 1. The hand
    // game is passed over although it is free, because GoOn does not know how to play it.
    for (size_t i = choices.size(); i-- > 0;) {
      const bool is_game = IsHandGame(*event) && i + 1 == kHandGameChoice;
      if (choices[i].price.count == 0 && !is_game) return Join("choice", i + 1);
    }
    // Without a free choice the first one is taken, even at a price.
    return "choice1";
  }
  void MeetEvent(int32_t event) {
    // Puts the hero on a point with the event waiting and no dice left to walk, so the next tap on
    // the button opens the event.
    Answer("GC_Show_Treasure_Data", Join(R"({"heroKey": 1, "point": 5, "dice": 0, "moldeId": )", event, "}"));
    Tap("goBtn");
  }
};

TEST_F(MysteryLandTest, AJourneyEndsAtTheCastleAndIsStillOverAfterTheNextLogin) {
  SetOut();
  // The limit of turns makes a journey that gets stuck fail instead of running on.
  for (int turn = 0; turn < 400 && !Land::IsEnd(); ++turn) GoOn();
  ASSERT_TRUE(Land::IsEnd());
  while (!IsShown("resetGroup")) GoOn();
  SignInAgain();
  OpenLand();
  EXPECT_TRUE(IsShown("resetGroup"));
  Tap("resetBtn");
  Tap("OKBtn");
  EXPECT_FALSE(IsShown("startBtn")) << "the clouds are still closing";
  Pass(2);
  SetOut();
  EXPECT_TRUE(IsShown("goBtn"));
}

TEST_F(MysteryLandTest, AJourneyIsOverWhenItsHeroRetires) {
  constexpr int32_t kHeroes = 1;
  SetOut();
  const auto walker = MakeShared<SmelterInfo>();
  // The very hero who is on the way is given to the smelter.
  walker->key = Land::State().data->heroKey;
  SmelterCGMessage::CG_Smelter_Decompose(kHeroes, {walker});
  Settle();
  while (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
  Close(panels::MysteryLandMainPanel);
  OpenLand();
  // The journey counts as ended, not as not begun: it has to be reset before another hero can
  // start.
  EXPECT_TRUE(IsShown("resetGroup"));
  EXPECT_FALSE(IsShown("startBtn"));
}

TEST_F(MysteryLandTest, AJourneyGoesOnAfterARefusal) {
  SetOut();
  Serve(Serving::Refusing);
  Tap("goBtn");
  Serve(Serving::Usual);
  // The refused step has not moved the hero, and the button must still work once the server
  // answers as usual.
  EXPECT_EQ(Land::State().data->point, 1);
  for (int turn = 0; turn < 20 && Land::State().data->point == 1; ++turn) GoOn();
  EXPECT_GT(Land::State().data->point, 1);
}

TEST_F(MysteryLandTest, AnEventShowsAsManyChoicesAsItHas) {
  constexpr std::pair<int32_t, int32_t> kEvents[] = {{32, 1}, {31, 2}, {21, 3}, {22, 4}, {kHandGame, 2}};
  for (const auto& [event, choices] : kEvents) {
    Open(panels::MysteryLandEventPanel, {event});
    // Looks at four buttons for each event, so those beyond its choices must be hidden too.
    for (int32_t choice = 1; choice <= 4; ++choice)
      EXPECT_EQ(IsShown(Join("choice", choice)), choice <= choices);
    Close(panels::MysteryLandEventPanel);
  }
}

TEST_F(MysteryLandTest, ARefusedHandCanBePlayedAgainOrLeft) {
  MeetEvent(kHandGame);
  Tap("choice2");
  Serve(Serving::Refusing);
  Tap("stone");
  Serve(Serving::Usual);
  // The refusal has to bring the hands back, or the player could neither try again nor close the
  // panel.
  EXPECT_TRUE(IsShown("hands"));
  Tap("MysteryLandMorraPanel/closeButton");
  EXPECT_TRUE(IsShown("choice2"));
}

TEST_F(MysteryLandTest, AHandSaysWhoHasWon) {
  // Keys are the pictures of the other hand. The player plays stone, so the dagger stands for
  // scissors and the cloth for paper.
  const std::map<std::string_view, std::string_view> outcomes = {
      {"items/dagger", "You win!"}, {"items/cloth", "You lose!"}, {"items/stone", "A draw!"}};
  const std::string met = Join(R"({"heroKey": 5001, "point": 5, "moldeId": )", kHandGame, "}");
  std::set<std::string_view> others;
  // The test cannot choose the other hand, so it plays on until the three have been seen.
  while (others.size() < outcomes.size()) {
    // Told to the client and set as what the server holds, so that each hand starts from the same
    // unplayed event.
    Answer("GC_Show_Treasure_Data", met);
    WillHold("mystery_land", met);
    Open(panels::MysteryLandMorraPanel);
    Tap("stone");
    Pass(1.5);
    const auto outcome = outcomes.find(Find("rightItem").GetComponent<UISprite>()->SpriteName());
    ASSERT_NE(outcome, outcomes.end());
    EXPECT_THAT(Texts("outcome"), testing::ElementsAre(outcome->second));
    // Keeps the map's own key, which outlives the name read from the sprite.
    others.insert(outcome->first);
    Close(panels::MysteryLandMorraPanel);
  }
}

TEST(MysteryLandRules, EachHandBeatsTheNextOne) {
  const std::tuple<int32_t, int32_t, HandResult> cases[] = {
      {kStone, kScissors, HandResult::Won}, {kScissors, kPaper, HandResult::Won},
      {kPaper, kStone, HandResult::Won},    {kScissors, kStone, HandResult::Lost},
      {kStone, kPaper, HandResult::Lost},   {kPaper, kPaper, HandResult::Drawn}};
  for (const auto& [own, other, result] : cases) EXPECT_EQ(ResultOf(own, other), result) << own << other;
}

}  // namespace
}  // namespace game::mystery_land
