/*
 * Walks through the labyrinth as a player would and checks its rewards, fights, strangers, hired
 * heroes and menu. The fixture opens the map and offers helpers that build on each other:
 * CellsAfter gives the ways on, MissedFrom rates them, and CrossLayer picks the best and lets
 * Visit do what waits there until the exit is reached. Tests of single rules skip the walk; they
 * open a panel directly, change the run's data, or set what the server holds with WillHold and
 * open the map again to load it.
 */
#include "tables/rows/labyrinth.h"
#include "app/back_key.h"
#include "data/formation/common_formation.h"
#include "data/go_to.h"
#include "features/formation/public/formation.h"
#include "features/labyrinth/rules.h"
#include "panels/BattleFormationPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/UIEliteTranscripLasttAward.h"
#include "panels/UIEliteTranscriptNPCTalk.h"
#include "panels/UIEliteTranscriptPVE.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "panels/UIEliteTranscriptPopup.h"
#include "panels/UIEliteTranscriptReward.h"
#include "panels/UIEmployHeroPanel.h"
#include "support/fight_test.h"
#include "widgets/effects/particle_effect.h"

namespace game::labyrinth {
namespace {

using testing::Contains;
using testing::ElementsAre;

class LabyrinthTest : public FightTest {
 protected:
  LabyrinthTest() : FightTest("veteran") { OpenMap(); }

  // A function of its own also because ASSERT_TRUE returns from where it stands, which a
  // constructor does not allow. A failure here ends OpenMap but not the test that called it.
  void OpenMap() {
    ASSERT_TRUE(GoTo("City/UIEliteTranscriptPanel"));
    Settle();
    Pass(1);
  }
  // Stays within the layer of the cell. An empty result means that no way leads on, which the
  // helpers below take as the mark of the exit.
  static std::vector<Shared<GridData>> CellsAfter(const GridData& cell) {
    std::vector<Shared<GridData>> cells;
    const auto next = Run::CalculateNextMeetGrid(cell.layer, cell.pos.x, cell.pos.y);
    for (const GridIndexVector2 pos : next.value_or(std::vector<GridIndexVector2>()))
      cells.push_back(Run::EliteTranscriptDatas()->CellAt(cell.layer, pos));
    return cells;
  }
  // How many of the wanted events even the best way from here to the exit misses.
  static size_t MissedFrom(const GridData& cell, std::set<Event> wanted) {
    // The set is passed by value, so what one way has met is not struck off for its neighbours.
    wanted.erase(EventOf(cell));
    // At the exit the events still wanted are the answer. Elsewhere 100 is added, so a cell with
    // nothing but walls ahead looks worse than any way that gets through: with two events wanted,
    // an exit gives 2 and a dead end 102. The loop lowers this as soon as one way on is better.
    size_t least = wanted.size() + (CellsAfter(cell).empty() ? 0 : 100);
    for (const auto& next : CellsAfter(cell)) {
      if (EventOf(*next) != Event::Wall) least = std::min(least, MissedFrom(*next, wanted));
    }
    return least;
  }
  // The nodes are numbered column by column, so the heights of all columns to the left are added
  // up first. With columns of 1 and 3 cells before it, the cell at x 2 and y 1 is cells/5.
  static std::string NodeOf(const GridData& cell) {
    int32_t index = 0;
    for (int32_t column = 0; column < cell.pos.x; ++column)
      index += Run::EliteTranscriptDatas()->HeightOf(cell.layer, column);
    return Join("cells/", index + cell.pos.y);
  }
  void TapCell(const GridData& cell) { Tap(NodeOf(cell)); }
  void WatchWalk() {
    Frames(80);  // with the arrival
    Settle();
  }
  // Loops because closing one panel may reveal the next reward.
  void CloseRewards() {
    while (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
  }
  // Leaves a fight that would be worth more all the same.
  void StepBy(std::string_view button) {
    Tap(button);
    if (IsShown("OKBtn")) Tap("OKBtn");
  }
  // Covers the whole round from the fight's panel to the battlefield and back to the map. The
  // panel is open again on return and must be closed, or it would lie over the next cell to be
  // tapped.
  void Fight() {
    if (IsShown("OKBtn")) Tap("OKBtn");  // the last one is announced
    StepBy("fightBtn");
    ConfirmTeam();
    ASSERT_FALSE(IsOpen(panels::BattleFormationPanel)) << "it would cover the battlefield";
    PlayFight();
    Tap("refightBtn");
    FinishLoading();
    Pass(1);
    ASSERT_TRUE(IsOpen(panels::UIEliteTranscriptPanel));
    Close(panels::UIEliteTranscriptPVE);
  }
  // Goes to the cell and does what waits there.
  void Visit(const GridData& cell) {
    // The kind of the cell decides which buttons follow. A fight returns early since Fight tidies
    // up after itself; the other kinds share the closing of rewards and popups below. A shop and a
    // plain cell are walked to first, so their steps wait for the walk to end.
    const Event event = EventOf(cell);
    TapCell(cell);
    if (event == Event::Fight) return Fight();
    if (event == Event::Charm || event == Event::Camp) {
      Tap(event == Event::Charm ? "charm2" : "hero2");
      StepBy("sureBtn");
    } else if (event == Event::Stranger) {
      StepBy("sureBtn");
      Tap("door2");
      Tap("sureBtn");
      ReturnUtil::AndroidEscapeForReturn();  // takes what he gives all the same
    } else if (event == Event::Shop) {
      StepBy("sureBtn");
      WatchWalk();
      Tap("goods1/buy");
      Tap("OKBtn");
      CloseRewards();
      Close(panels::UIEliteTranscriptReward);
    } else {
      StepBy("action");
      WatchWalk();
    }
    Settle();
    CloseRewards();
    for (const auto panel : {"City/UIEliteTranscriptPopup", "City/UIEliteTranscriptNPCTalk",
                             "City/UIEliteTranscriptBuffRewardPanel"})
      if (IsOpen(panel)) Close(panel);
    Pass(2);
    if (IsOpen(panels::UIEliteTranscriptNPCTalk))
      Close(panels::UIEliteTranscriptNPCTalk);  // is back with thanks
  }
  void CrossLayer(std::set<Event> wanted) {
    // Asks for the current cell anew in each round, since Visit moves the player. The check at the
    // end of the round also guards the loop: if a step failed, the position would stay the same
    // and the walk would never end.
    for (auto here = Run::GetCurGridData(); !CellsAfter(*here).empty(); here = Run::GetCurGridData()) {
      wanted.erase(EventOf(*here));
      auto ways = CellsAfter(*here);
      // Sorts by the number of wanted events a way would miss, the best first. Walls get 1000,
      // which puts them even behind dead ends with their 100.
      std::ranges::sort(ways, {}, [&](const auto& cell) {
        return EventOf(*cell) == Event::Wall ? 1000 : MissedFrom(*cell, wanted);
      });
      Visit(*ways.front());
      ASSERT_EQ(Run::GetCurGridData()->pos, ways.front()->pos)
          << "could not leave a cell of kind " << here->gridType << testing::PrintToString(Sent());
    }
  }
};

TEST_F(LabyrinthTest, ALayerWithAFightAShopAndARewardLeadsToTheNextOneAndAllToTheFinalReward) {
  ASSERT_EQ(MissedFrom(*Run::GetCurGridData(), {Event::Fight, Event::Shop}), 0u);
  // Takes effect only when the map is opened again, hence the OpenMap that follows.
  WillHold("labyrinth", R"({"scores": [60, 0, 0]})");  // enough for the first layer's reward
  OpenMap();
  int32_t total = 0;
  for (int32_t layer = 0; layer < 3; ++layer) {
    EXPECT_THAT(Texts("layerLabel"), Contains(Join("Layer ", layer + 1)));
    CrossLayer({Event::Fight, Event::Shop, Event::Chest, Event::Charm, Event::Stranger});
    EXPECT_GE(ScoreOf(layer).score, 20);
    total += ScoreOf(layer).score;
    // Only the first layer is sure to have a reward waiting, thanks to the 60 points given above;
    // for the others either outcome is accepted.
    EXPECT_TRUE(ScoreOf(layer).Waits() || layer > 0);
    EXPECT_THAT(Texts("integralLab"), ElementsAre(Join(total))) << "of all layers so far";
    if (ScoreOf(layer).Waits()) {
      // With a reward still waiting, the exit must not lead on, so the layer is compared before
      // the reward is fetched.
      Tap("exit");
      EXPECT_EQ(Run::GetCurGridData()->layer, layer);
      Tap("rewardBtn");
      CloseRewards();
    }
    StepBy("exit");
    Frames(90);
    // A new login after each layer shows that progress and points are kept beyond the session.
    SignInAgain();
    OpenMap();
  }
  Tap("exit");
  Frames(90);
  EXPECT_THAT(Texts("curScoreLab"), ElementsAre(Join("Your points: ", total)));
  Tap("rewardList/0/scoreFlagLab");
  EXPECT_TRUE(IsShown("rewardList/0/selectObj"));
  Tap("sureBtn");
  CloseRewards();
  SignInAgain();
  OpenMap();
  Tap("exit");
  EXPECT_THAT(Texts("message"), Contains(testing::HasSubstr("You have taken your reward")));
  // A week in hours, after which the labyrinth starts over at its first layer.
  ComeBackAfter(7 * 24);
  OpenMap();
  EXPECT_THAT(Texts("layerLabel"), Contains("Layer 1"));
}

TEST_F(LabyrinthTest, AGiftWaitsForTheMapAndIsTakenByWhoOnlyClosesIt) {
  Open(panels::UIEliteTranscripLasttAward, Args{int32_t{kPreview}});
  // The same gift is announced twice, yet one conversation must be all that comes of it: once it
  // is closed, no second one may open. Until the award panel is gone, none may open at all.
  for (int times = 0; times < 2; ++times) {
    Answer("GC_Lamp_NPC_Award", R"({"npcInfo": {"rewardList": [{"rewardKind": 2, "rewardCount": 10}]}})");
  }
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::UIEliteTranscriptNPCTalk));
  Close(panels::UIEliteTranscripLasttAward);
  Pass(3);
  ASSERT_TRUE(IsOpen(panels::UIEliteTranscriptNPCTalk));
  EXPECT_THAT(Texts("message"), Contains(testing::HasSubstr("I found something for you")));
  // Empties the record of requests, so that the one found below was sent by the back key.
  Sent();
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_THAT(Sent(), Contains(testing::HasSubstr("CG_Get_Lamp_NPC_Award")));
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::UIEliteTranscriptNPCTalk));
}

TEST_F(LabyrinthTest, AFinalRewardIsChosenByATapAnywhereOnItsRow) {
  // Sets the points directly, which spares the test the walk through three layers.
  Run::EliteTranscriptDatas()->allScores->scoreAll = 300;
  Open(panels::UIEliteTranscripLasttAward, Args{int32_t{kChoice}});
  Tap("rewardList/1/rewardGrid");
  EXPECT_TRUE(IsShown("rewardList/1/selectObj"));
  EXPECT_THAT(Texts("message"), Contains("Choose one of these rewards."));
  Tap("allBtn");
  EXPECT_THAT(Texts("message"), testing::Not(Contains(testing::HasSubstr("Choose"))));
}

TEST_F(LabyrinthTest, AFightKeepsAllItsHandicaps) {
  constexpr std::string_view kRows[] = {"debuffGrid/0", "debuffGrid/1", "debuffGrid/2", "debuffGrid/3"};
  Open(panels::UIEliteTranscriptPVE, Args{FirstCell(Event::Fight)});
  for (const auto row : kRows) {
    EXPECT_THAT(Texts(row), testing::SizeIs(3)) << "the name and words of its only effect, and the points";
    Tap(row);
  }
  // The ticks must survive the closing of the panel, so they are checked on one opened afresh.
  Close(panels::UIEliteTranscriptPVE);
  Open(panels::UIEliteTranscriptPVE, Args{FirstCell(Event::Fight)});
  for (const auto row : kRows) EXPECT_TRUE(IsShown(Join(row, "/tick"))) << row;
}

TEST_F(LabyrinthTest, AFightLeadsBackToItsHandicapsAsLongAsTheyBringMore) {
  // The most a fight can bring is 20 + 80 = 100. A won fight with a best of 90 still has 10 to
  // gain and opens its panel again, one with 100 does not; a fight not yet won leads back in any
  // case.
  const struct {
    int won, best;
    bool leads_back;
  } cases[] = {{0, 0, true}, {1, 90, true}, {1, 100, false}};  // 20 for the victory, 80 for all handicaps
  for (const auto& each : cases) {
    const std::string fight = Join(R"([[{"event": 11, "status": 0, "progress": 0, "battle": 1, "won": )",
                                   each.won, R"(, "best": )", each.best, "}]]");
    // Each of the three layers consists of this one cell, so the player cannot stand anywhere but
    // on the fight.
    WillHold("labyrinth", Join(R"({"layers": [)", fight, ", ", fight, ", ", fight, "]}"));
    Open(panels::UIEliteTranscriptPanel, Args{true});
    EXPECT_EQ(IsOpen(panels::UIEliteTranscriptPVE), each.leads_back) << each.best;
    if (each.leads_back) Close(panels::UIEliteTranscriptPVE);
  }
}

TEST_F(LabyrinthTest, AStrangerIsSeenToLeaveOnceHisGiftIsTaken) {
  const auto stranger = FirstCell(Event::Stranger);
  WillHold("labyrinth",
           Join(R"({"at": [)", stranger->layer, ", ", stranger->pos.x, ", ", stranger->pos.y, "]}"));
  OpenMap();
  TapCell(*stranger);
  Tap("door2");
  Tap("sureBtn");
  Tap("sureBtn");
  ASSERT_TRUE(IsOpen(panels::CommonRewardPanel));
  // The run counts the cell as done at once, but its tick waits until the rewards are closed, so
  // that the player sees the stranger go. The run is asked for the cell because the one held here
  // was fetched before the map was opened again.
  EXPECT_TRUE(IsDone(*Run::GetCurGridData()));
  EXPECT_FALSE(IsShown(NodeOf(*stranger) + "/tick"));
  CloseRewards();
  Frames(2);
  EXPECT_TRUE(IsShown(NodeOf(*stranger) + "/tick"));
}

TEST_F(LabyrinthTest, TheBackKeyFoldsTheMenuFirst) {
  Tap("groupBtn");
  EXPECT_TRUE(IsShown("buffListBtn"));
  ReturnUtil::AndroidEscapeForReturn();
  Frames(2);
  // The menu folds with an effect, so its button is looked for only after another 20 frames. The
  // key must be used up by this and leave the panel open.
  EXPECT_TRUE(Find("groupBtnCloseEffect").GetComponent<UIParticleEffect>()->IsPlaying());
  Frames(20);
  EXPECT_FALSE(IsShown("buffListBtn"));
  EXPECT_TRUE(IsOpen(panels::UIEliteTranscriptPanel));
}

TEST_F(LabyrinthTest, ThePreviewShowsWhatMorePointsWouldBring) {
  Open(panels::UIEliteTranscripLasttAward, Args{0});
  EXPECT_THAT(Texts("rewardList/0"), Contains("0-99 points"));
  EXPECT_THAT(Texts("rewardList/1"), Contains("100-199 points"));
  EXPECT_FALSE(IsShown("rewardList/2"));
  // With no points yet, the second tier at 100 is the full 100 away.
  EXPECT_THAT(Texts("message"), Contains("Points to a better reward: 100."));
}

TEST_F(LabyrinthTest, AHiredHeroCanHarmMonsters) {
  Open(panels::UIEmployHeroPanel);
  Tap("heroGrid/listGrid/0/portrait");
  EXPECT_THAT(Texts("HeroAttributePanel"), Contains("Attack"));
  EXPECT_THAT(Texts("HeroAttributePanel"), testing::Not(Contains("0")));
}

TEST_F(LabyrinthTest, AHiredHeroIsChosenForTheTeamAndStaysThere) {
  constexpr auto kTeam = CommonFormation::EliteCopyFormationTarget;
  std::vector<int64_t> hired;
  // The keys are gathered beforehand, so that the saved team can be searched for whichever hired
  // hero the first place of the list held.
  for (const auto& hero : *Run::EliteTranscriptDatas()->heros) hired.push_back(hero->Key());
  formation::Open({.tag = std::string(kTeam), .onSaved = [] {}});
  Settle();
  Tap("item 1/portrait");  // makes room
  Tap("downFormationGrid/0/portrait");
  Tap("fightFomationBtn");
  EXPECT_THAT(CommonFormation::GetFormation(kTeam), Contains(testing::AnyOfArray(hired)));
  SignInAgain();
  EXPECT_THAT(CommonFormation::GetFormation(kTeam), Contains(testing::AnyOfArray(hired)));
}

TEST_F(LabyrinthTest, ARefusedStepLeavesTheMapUsable) {
  const auto next = CellsAfter(*Run::GetCurGridData()).front();
  TapCell(*next);
  // Refusal covers just the one tap. Serving is back to usual before the same cell is visited
  // again, which fails if the refused step left the map blocked.
  Serve(Serving::Refusing);
  Tap("action");
  Serve(Serving::Usual);
  EXPECT_NE(Run::GetCurGridData()->pos, next->pos);
  Visit(*next);
  EXPECT_EQ(Run::GetCurGridData()->pos, next->pos);
}

// One may leave the line-up without a fight.
TEST_F(LabyrinthTest, AFightSaysThatItLeadsThereAndBarsTheWayUntilItIsWon) {
  const auto fight = FirstCell(Event::Fight);
  Open(panels::UIEliteTranscriptPVE, Args{fight});
  EXPECT_TRUE(IsShown("noReturn"));
  Close(panels::UIEliteTranscriptPVE);

  *Run::EliteTranscriptDatas()->allLayerDatas->myselfPos = PosOf(*fight);
  // The player now stands on the fight's cell, so there is no step left to warn about.
  Open(panels::UIEliteTranscriptPVE, Args{fight});
  EXPECT_FALSE(IsShown("noReturn"));
  const auto behind = CellsAfter(*fight).front();
  // Turns the next cell into a stranger whatever it was, so that the outcome of the tap is known.
  // Before the victory the tap gives a toast, and after it the stranger's panel, with nothing
  // changed but the win.
  behind->gridType = static_cast<int32_t>(Event::Stranger);
  EXPECT_EQ(WhatTapDoes(*behind, ReachOf(*behind)).toast, "lampTips73");
  EXPECT_THAT(Texts("firstWinLabel"), ElementsAre("For the first win"));
  fight->battleBean->win = 1;
  EXPECT_EQ(WhatTapDoes(*behind, ReachOf(*behind)).panel, panels::UIEliteTranscriptNPCTalk);
}

TEST_F(LabyrinthTest, TheNextTierIsTheFirstThatAsksForMore) {
  EXPECT_EQ(ReachedTiers(210).size(), 2u);
  // A score beyond the whole table has no next tier, and the last one reached is then the table's
  // last row, so this also relies on the rows being in rising order.
  EXPECT_GT(NextTier(210)->scoreLow, 210);
  EXPECT_FALSE(NextTier(1000000));
  EXPECT_EQ(ReachedTiers(1000000).back()->id, lampRewardTemplateVODataCenter::All().back().id);
}

}  // namespace
}  // namespace game::labyrinth
