/*
 * Takes each of seven modes through a fight that is refused, lost, or answered late, with the same
 * test code for all. A row of kModes tells which widgets lead to the fight and how to count it.
 * The fixture opens the entrance list, scrolls it to the end and opens the mode on top of it.
 * Serve() changes the server's manner just before the last tap, and the tests then compare the
 * count, the open panel and the position of the list.
 */
#include "data/arena/arena_data_center.h"
#include "data/arena/arena_new_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/ladder/ladder_data_center.h"
#include "data/mines/mineral_data_center.h"
#include "data/mirror.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/ui/dump.h"
#include "enums/game_flow.h"
#include "panels/AirshipBattleJiesuanPanel.h"
#include "panels/AirshipMainPanel.h"
#include "panels/ArenaPanel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CrossArenaPanel.h"
#include "panels/MineralPanel.h"
#include "panels/UILadderMatchPanel.h"
#include "panels/UILadderMatchPanel_NewSeason.h"
#include "support/duel_test.h"
#include "widgets/grid/super_grid.h"

namespace game::entrances {
namespace {

using namespace testing;

std::string MineToRob() {
  // Gives the path of the first mine that has gold to loot, for example "ground/4" for the fifth
  // in the list. It needs the map's data, so it may be called only once the mines have been
  // opened.
  const auto& mines = ItemsOf(MineralDataCenter::State().mapData->MineralList);
  return Join("ground/", std::ranges::find_if(mines, [](const auto& mine) { return mine->lootGold > 0; }) -
                             mines.begin());
}

// How to get into a fight of a mode, and what is counted there.
struct Mode {
  std::string_view name, panel;
  // These are functions because the table is built before a game runs: the mines to tap and the
  // counts are known only later, and the counts change during a test.
  std::vector<std::string> (*taps)();  // the last one asks for the fight
  int64_t (*fights)();                 // so far, or what they have cost
  std::string_view leave = {};         // a button of a result of its own
};

// A counted fight has to raise its number by exactly one. What goes down is therefore negated: 5
// tries becoming 4 goes from -5 to -4. The old arena gives 0 or 1, for whether the wait after a
// defeat is running, which suits a lost fight. The tower has no count.
const Mode kModes[] = {
    {"SeasonArena", panels::ArenaPanel_new,
     [] {
       return std::vector<std::string>{"standing/fight", "rivals/0/fight", "fightFomationBtn"};
     },
     []() -> int64_t { return ArenaNewDataCenter::State().ArenaNewData->fightTimes; }},
    {"OldArena", panels::ArenaPanel, [] { return std::vector{std::string("players/15/challenge")}; },
     []() -> int64_t { return !ArenaDataCenter::State().loseCdTime.Passed(); }},
    {"Ladder", panels::UILadderMatchPanel, [] { return std::vector<std::string>{"rivals/0/challenge"}; },
     []() -> int64_t { return -LadderDataCenter::GetLadderMatchInfo()->surplusChallengeTime; }},
    {"CrossArena", panels::CrossArenaPanel, [] { return std::vector<std::string>{"match"}; },
     []() -> int64_t { return std::ssize(CrossArenaDataCenter::State().fightReportData->reportList); },
     "settlement/back"},
    {"Mines", panels::MineralPanel,
     [] {
       return std::vector<std::string>{MineToRob(), "rob", "fightFomationBtn"};
     },
     []() -> int64_t { return MineralDataCenter::State().lootTimes; }},
    {"ClimbingTower", panels::ClimbEntercePanel,
     [] {
       return std::vector<std::string>{"challenge", "ClimbTowerLevelInfoPanel/fight", "fightFomationBtn"};
     },
     nullptr},
    {"PlaneWar", panels::AirshipMainPanel, [] { return std::vector<std::string>{"orders/fight"}; },
     []() -> int64_t { return -PlaneWarDataCenter::State().mainNetData->physical; }, "sureGo"}};

class FightsTest : public DuelTest, public WithParamInterface<Mode> {
 protected:
  FightsTest() : DuelTest("veteran") {
    // Teams come first, because looking for a match needs them.
    if (GetParam().panel == panels::CrossArenaPanel) SetTeams();
    Enter();
  }

  void SetTeams() {
    using Arena = CrossArenaDataCenter;
    // Asks for the arena's state first and waits for it, as its panel has not been opened yet at
    // this point.
    CrossArenaCGMessage::CG_Show_CrossArena(0, 0);
    Settle();
    for (const auto kind : {ArenaFormationType::FIGHT, ArenaFormationType::DEFENSE}) {
      const auto heroes = Arena::LoadFormations(kind, false)->selfHeros;
      // Puts one hero into each ground's team, so the player needs at least as many heroes as
      // there are grounds.
      for (int32_t team = 0; team < Arena::groundNumber; ++team)
        Arena::ToggleHero(heroes[static_cast<size_t>(team)], team);
      // Saving takes no argument and applies to the formation loaded last, so each kind is saved
      // before the next one is loaded.
      Arena::SaveFormationToServer();
      Settle();
    }
  }
  // Through a long list, which the player has scrolled to its end.
  void Enter() {
    Open(panels::CompetitiveEntrancePVPUIpanel);
    List().SelectItem(List().itemInfoCount() - 1, {.beSelect = false});
    Settle();
    scrolled_ = List().GetCurrentOffset();
    // A list that had not moved would make the later comparison of positions worthless.
    ASSERT_NE(scrolled_, 0);
    Open(GetParam().panel);
    // These may open by themselves over the mode and would take the taps meant for it.
    for (const std::string_view news :
         {panels::AirshipBattleJiesuanPanel, panels::UILadderMatchPanel_NewSeason}) {
      if (IsOpen(news)) Close(news);
    }
  }
  UISuperGrid& List() {
    // Looked up at each call and not kept, since a fight lies between two uses and the panel may
    // have been built anew.
    return *Find("CompetitiveEntrancePVPUIpanel/grid").GetComponentInChildren<UISuperGrid>();
  }
  void ExpectTheListAsItWas() {
    Close(GetParam().panel);
    Pass(1);
    ASSERT_TRUE(IsOpen(panels::CompetitiveEntrancePVPUIpanel));
    // The list must be back where the player left it, give or take 2 for rounding and settling.
    EXPECT_NEAR(List().GetCurrentOffset(), scrolled_, 2);
  }
  // The heroes are too weak for anybody, who are chosen by what the heroes seem to be.
  void Weaken() {
    std::string heroes;
    for (const auto& hero : HeroQueries::GetHeroData()) {
      // Builds the list by hand, with a comma before each hero but the first. One point of health
      // and attack makes sure of the defeat, while the stated power of 50000 still decides who is
      // chosen as a rival.
      heroes +=
          Join(heroes.empty() ? "" : ",", R"({"key": )", hero->Key(), R"(, "heroId": )",
               hero->heroServerData->heroId, R"(, "lv": 1, "hp": 1, "attack": 1, "fightPower": 50000})");
    }
    WillAnswer("GC_HeroDetailedList_Show", Join(R"({"showHeroDetailedList": [)", heroes, "]}"));
  }
  int64_t Fights() {
    if (GetParam().panel == panels::CrossArenaPanel) {
      // The reports are counted from what the client holds, so they are asked for anew before
      // counting.
      CrossArenaCGMessage::CG_Get_Report(0);
      Settle();
    }
    return GetParam().fights ? GetParam().fights() : 0;
  }
  static bool IsFighting() {
    // Loading counts as well, so a fight is noticed before its battle has begun.
    const GameStateManager& game = GameStateManager::Instance();
    return game.IsLoading() || game.IsInPvpBattle();
  }
  // The server begins in this manner, until the player has waited for a while.
  void LoseFight(Serving serving) {
    Weaken();
    const auto taps = GetParam().taps();
    // Taken after the heroes are weakened and before the first tap, as the fight is measured
    // against it.
    const int64_t before = Fights();
    for (const std::string& tap : taps) {
      // The screens on the way still need proper answers, so only the last tap meets the other
      // manner. Steps are compared by their text, so the last one must not occur earlier in the
      // list.
      if (tap == taps.back()) Serve(serving);
      Tap(tap);
    }
    if (serving != Serving::Usual) {
      // For 12 seconds without an answer no fight may begin. Once the server behaves as usual
      // again, the loop below gives it up to 20 seconds to start.
      Pass(12);
      EXPECT_FALSE(IsFighting());
      Serve(Serving::Usual);
    }
    for (int i = 0; i < 20 && !IsFighting(); ++i) Pass(1);
    // Modes that name a button have a result screen of their own; the others leave in the common
    // way.
    GetParam().leave.empty() ? WatchAndLeave() : LeaveOwnResult();
    EXPECT_EQ(PvpDataCenter::State().result, 0);
    ASSERT_TRUE(IsOpen(GetParam().panel));
    // Adds 1 for modes that count their fights and 0 for the tower. A late answer must not count
    // twice.
    EXPECT_EQ(Fights(), before + (GetParam().fights != nullptr));
    EXPECT_FALSE(IsShown("TopWindow/waiting"));
    ExpectTheListAsItWas();
  }
  void LeaveOwnResult() {
    // Up to 150 seconds in steps of half a second, skipping whenever that is possible.
    for (int i = 0; i < 300 && !IsShown(GetParam().leave); ++i) {
      if (PointToTap("skipBtn")) Tap("skipBtn");
      Pass(0.5);
    }
    Tap(GetParam().leave);
    Until(GameState::GS_CITY);
    Settle();
  }

  // Where the entrance list stood when the mode was opened.
  float scrolled_ = 0;
};

INSTANTIATE_TEST_SUITE_P(Modes, FightsTest, ValuesIn(kModes),
                         [](const auto& mode) { return std::string(mode.param.name); });

// The season has ended, or the rival has gone: the player stays where he was and may try again.
TEST_P(FightsTest, ARefusedFightCostsNothingAndMayBeAskedForAgain) {
  const auto taps = GetParam().taps();
  const int64_t before = Fights();
  for (const std::string& tap : taps) {
    if (tap == taps.back()) Serve(Serving::Refusing);
    Tap(tap);
  }
  Pass(9);
  EXPECT_FALSE(IsFighting());
  Serve(Serving::Usual);
  EXPECT_EQ(Fights(), before);
  // The last tap alone is repeated, which works only if the refusal has left the player on the
  // same screen.
  Tap(taps.back());
  for (int i = 0; i < 20 && !IsFighting(); ++i) Pass(1);
  Until(GameState::GS_BATTLE_PVP);
}

TEST_P(FightsTest, ALostFightCountsOnceAndLeadsBack) { LoseFight(Serving::Usual); }
// Silent holds the answer back for a while, so this also covers the waiting sign, which must be
// gone at the end.
TEST_P(FightsTest, ALateAnswerCountsOnceAndLeadsBack) { LoseFight(Serving::Silent); }

}  // namespace
}  // namespace game::entrances
