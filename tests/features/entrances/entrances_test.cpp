/*
 * Tests the entrance lists that lead to the game's modes, and what an entry tells about its mode
 * before it is opened. The lists come from Challenges and Duels, and WayOf gives the panel, the
 * dots and the live state of a function. Panel tests compare this outside view with what the
 * opened screen shows. The season test at the end needs no running game, as it hands plain values
 * to CrossArenaLive.
 */
#include "features/entrances/ways.h"

#include "core/split.h"
#include "data/formation/duellists.h"
#include "data/role/role_data_center.h"
#include "engine/format.h"
#include "engine/ui/dump.h"
#include "panels/ArenaPanel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "panels/UILadderMatchPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "support/game_test.h"
#include "support/lit_dots.h"
#include "widgets/money/money_ctrl.h"

namespace game::entrances {
namespace {

using namespace testing;

constexpr int32_t kLabyrinth = 222, kPantheon = 247;  // functions
constexpr int32_t kShownList = 1, kNoList = 7;        // which the rows name

class EntrancesTest : public GameTest {
 protected:
  EntrancesTest() : GameTest("veteran") {}
};

TEST_F(EntrancesTest, ListsOnlyWaysThatHaveAScreen) {
  // Both lists must end with a preview entry and hold no second one.
  for (const auto& entries : {Challenges(kShownList), Duels(kShownList)}) {
    ASSERT_FALSE(entries.empty());
    EXPECT_TRUE(entries.back().IsPreview());
    EXPECT_EQ(std::ranges::count(entries, true, &Entry::IsPreview), 1);
  }
  // A list that no row names still has its preview, hence one entry and not none.
  EXPECT_THAT(Challenges(kNoList), SizeIs(1));
}

TEST_F(EntrancesTest, AnEntryLeadsToItsMode) {
  Open(panels::CompetitiveEntrancePVPUIpanel);
  const auto entries = Duels(kShownList);
  // The place in the list is also the place in the grid. If the mode were missing, this would be
  // the size of the list, which is no entry's place.
  const auto pantheon = std::ranges::find(entries, kPantheon, &Entry::function) - entries.begin();
  Tap("grid/" + std::to_string(pantheon) + "/enter");
  EXPECT_TRUE(IsOpen(panels::UIPantheonMainUIPanel));
}

TEST_F(EntrancesTest, TheMinesAreMarkedWhileTheyBringMore) {
  SignIn("reveller");
  Open(panels::CompetitiveEntrancePVPUIpanel);
  EXPECT_THAT(Texts("bonus"), ElementsAre("+50% ore"));
  // Both activities arrive with operType 0, and after that the mark must be gone.
  Answer("GC_Show_Activity", R"({"activityList": [{"operType": 0, "activityId": 450, "type": 450},
                                                  {"operType": 0, "activityId": 4500, "type": 4500}]})");
  EXPECT_FALSE(IsShown("bonus"));
}

TEST_F(EntrancesTest, ALandscapeTakesThePlaceOfTheCitysHills) {
  Open(panels::CompetitiveEntrancePVPUIpanel);  // the mode's
  EXPECT_TRUE(IsShown("grid/0/sheets"));
  // The hills have to be hidden, since the landscape replaces them and is not merely laid over
  // them.
  EXPECT_FALSE(IsShown("grid/0/hill 1"));
  Open(panels::ArenaPanel);  // the topic's
  EXPECT_TRUE(IsShown("yard/sheets"));
  EXPECT_FALSE(IsShown("yard/hill 1"));
}

// Without the purse, whose dots are the same everywhere.
bool HasDot(const VisibleWidget& widget) {
  return widget.text == "ui/dot" && !widget.node->GetComponentInParent<UIMoneyCtrl>();
}

// Some modes know what waits only once they have been opened.
TEST_F(EntrancesTest, AModeHasADotWhereSomethingWaitsInside) {
  int seen = 0;
  for (const auto& entries : {Challenges(kShownList), Duels(kShownList)}) {
    for (const Entry& entry : entries) {
      const Way* way = WayOf(entry.function);
      // Skips the entries that cannot be opened, such as those without a way.
      if (!way || way->panel.empty()) continue;
      Open(way->panel);
      // The panel has to be open before either side is read, for the reason given above. The lit
      // dots are therefore collected after opening it and before closing it.
      const bool is_inside = std::ranges::any_of(VisibleWidgets(), HasDot);
      const auto lit = LitDots();
      const auto is_lit = [&](std::string_view key) { return std::ranges::count(lit, key) > 0; };
      // A way names its dots as a list of keys with commas between them, and one lit key is
      // enough. An empty list lights nothing, so such a mode must have no dot inside either.
      const bool is_outside = std::ranges::any_of(Split(way->dots, ',', EmptyPieces::Dropped), is_lit);
      // Checks both directions: a dot outside with nothing waiting inside fails, as does something
      // waiting inside without a dot outside.
      EXPECT_EQ(is_outside, is_inside) << way->panel;
      Close(way->panel);
      seen += is_inside;
    }
  }
  // Keeps the test from passing on empty screens, where no dot inside and none outside would agree
  // everywhere.
  EXPECT_GT(seen, 8);
}

TEST_F(EntrancesTest, DuelsTellTheStrengthWithWhichOneFights) {
  // Computed once and then looked for on four screens, in whole numbers with separators, so that a
  // screen which computes its own strength is noticed.
  const int64_t power = DuellistsPower();
  EXPECT_EQ(power, RoleDataCenter::Info().fightpower) << "which the city shows";
  const std::pair<std::string_view, std::string_view> labels[] = {
      {panels::ArenaPanel, "me/labelPower"},
      {panels::ArenaPanel_new, "ownRow/labelPower"},
      {panels::UILadderMatchPanel, "power"},
      {panels::UIOrnamentPickPanel, "lblZhanDouLi"}};
  for (const auto& [panel, label] : labels) {
    Open(panel);
    EXPECT_THAT(Texts(label), ElementsAre(Format("{0:N0}", power))) << panel;
    Close(panel);
  }
}

TEST_F(EntrancesTest, TheLabyrinthIsClosedWhileItIsRebuilt) {
  // Asks for the live state at each call, so the second check sees the change that the answer
  // brings.
  const auto is_closed = [] { return WayOf(kLabyrinth)->live().closed; };
  EXPECT_FALSE(is_closed());
  Answer("GC_Lamp_Open_Info", R"({"openFunction": 0})");
  EXPECT_TRUE(is_closed());
}

TEST(CrossArenaLiveTest, FollowsTheSeason) {
  using enum ActivityStatus;
  struct Case {
    ActivityStatus status;
    bool has_honours;
    std::string_view text, button;
    int64_t until;
    bool closed, running;
  };
  // The start is 10 and the end 20: before the season the time counts to 10, during it to 20, and
  // afterwards there is none, given as 0. The entry is closed just in the case of preparation
  // without honours to show. Once a season without honours has ended, the message moves from the
  // text to the button.
  const Case cases[] = {{PREPARE, false, "crossArena3", "crossArena7", 10, true, false},
                        {PREPARE, true, "crossArena3", "crossArena19", 10, false, false},
                        {FIGHTING, false, "crossArena4", "crossArena5", 20, false, true},
                        {END, true, "crossArena6", "crossArena19", 0, false, false},
                        {END, false, "", "crossArena6", 0, false, false}};
  for (const Case& c : cases) {
    const Live live = CrossArenaLive(c.status, 10, 20, c.has_honours);
    EXPECT_EQ(live.text, c.text);
    EXPECT_EQ(live.button, c.button);
    EXPECT_EQ(live.until, c.until);
    EXPECT_EQ(live.closed, c.closed);
    EXPECT_EQ(live.running, c.running);
  }
}

}  // namespace
}  // namespace game::entrances
