/*
 * Drives the panel that shows received rewards, through direct calls, collected lists and server
 * messages, and checks what is on screen, in which order, and when the caller's closed action
 * runs. A list that comes while the panel is busy waits its turn, and taps on "collect" lead to
 * the next page or list. Most tests use heaps of gold whose counts serve as their names, so a list
 * of counts tells which rewards are up. The last two fixtures show the panel during a fight and
 * during a change of scene.
 */
#include "app/back_key.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "framework/panels/top_window.h"
#include "panels/CommonRewardPanel.h"
#include "panels/GameExitPanel.h"
#include "panels/ITEMPOPTIPS.h"
#include "support/fight_test.h"
#include "support/scene_test.h"
#include "widgets/items/award_ctrl.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Texts of rewards read "kind,id,count;...": kind 1 is gold, 2 gems, 8 an item and 11 a hero.
class RewardPanelTest : public GameTest {
 protected:
  // Heaps of gold, told apart by their counts.
  static Shared<List<Shared<RewardData>>> Heaps(int first, int last) {
    // Both ends are included: Heaps(1, 9) makes nine rewards.
    Rewards heaps;
    for (int count = first; count <= last; ++count) heaps.emplace_back(EItemType::Silver, 0, count);
    return heaps.ToRewardData();
  }
  // Settles after the call, so the panel has had time to come up. Tests in which several answers
  // must arrive together call CommonRewardPanel::Show themselves.
  void Show(int first, int last, RewardPopupOptions options = {}) {
    CommonRewardPanel::Show(Heaps(first, last), std::move(options));
    Settle();
  }
  std::vector<int> Shown() {
    std::vector<int> counts;
    // A closed panel gives an empty list, and Find is not asked for something that is not there.
    if (!IsUp()) return counts;
    for (const AwardCtrl* cell : Find("CommonRewardPanel").GetComponentsInChildren<AwardCtrl>()) {
      counts.push_back(cell->GetRewardData()->rewardCount);
    }
    return counts;
  }
  bool IsUp() const { return IsOpen(panels::CommonRewardPanel); }
};

TEST_F(RewardPanelTest, PagesOfEightEndWithOneCloseActionAndLeaveTheCallersList) {
  int closed = 0;
  // Nine heaps are one more than a page holds, so the first tap turns the page and the second
  // closes the panel.
  const auto heaps = Heaps(1, 9);
  CommonRewardPanel::Show(heaps, {.closed = [&] { ++closed; }});
  Settle();
  EXPECT_THAT(Shown(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
  Tap("collect");
  EXPECT_THAT(Shown(), ElementsAre(9));
  Tap("collect");
  EXPECT_FALSE(IsUp());
  // Paging must not take rewards out of the list that the caller still holds.
  EXPECT_EQ(heaps->size(), 9u);

  // A later list without an action of its own must not run the earlier one again, so the count
  // stays at 1.
  Show(1, 1);
  Tap("collect");
  EXPECT_EQ(closed, 1);
}

TEST_F(RewardPanelTest, ACollectedListMergesOnlyWhereAskedAndIsShownOnce) {
  // Nothing has been collected yet, so no panel may open.
  CommonRewardPanel::ShowList();
  Settle();
  EXPECT_FALSE(IsUp());

  constexpr int32_t kItem = 8, kNoKind = 0, kTicket = 201;
  // AddItem joins an entry of the same kind and id, 2 + 3 = 5, while NewItem keeps its 7 apart.
  // The entry of kind 0 and the null one leave no cell.
  CommonRewardPanel::AddItem(kItem, kTicket, 2);
  CommonRewardPanel::AddItem(kItem, kTicket, 3);
  CommonRewardPanel::NewItem(kItem, kTicket, 7);
  CommonRewardPanel::AddItem(kNoKind, kTicket, 1);
  CommonRewardPanel::NewItem(nullptr);
  CommonRewardPanel::ShowList("From the inn");
  Settle();
  EXPECT_THAT(Shown(), ElementsAre(5, 7));
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("From the inn"));
  // Showing the list also empties it, so the next collection does not begin with old rewards.
  EXPECT_THAT(CommonRewardPanel::State().rewardList, IsEmpty());
}

TEST_F(RewardPanelTest, EachListWaitsForThoseBeforeIt) {
  std::string closed;
  Show(1, 2, {.closed = [&] { closed += "first"; }});
  Show(3, 3, {.closed = [&] { closed += ", second"; }});
  Show(11, 18, {.mode = EnumRewardType::OneByOne});
  EXPECT_THAT(Shown(), ElementsAre(1, 2));
  Tap("collect");
  EXPECT_THAT(Shown(), ElementsAre(3));
  // The second action has to wait until its own list is closed; coming up is not enough.
  EXPECT_EQ(closed, "first");
  Tap("collect");
  EXPECT_EQ(closed, "first, second");
  Show(21, 22);
  // The run brings its rewards up over many frames, so how many are visible now is left open. What
  // matters is that 21 and 22 are not among them.
  EXPECT_THAT(Shown(), testing::Each(testing::AllOf(testing::Ge(11), testing::Le(18))));
  // No tap is needed here: the run ends by itself and the waiting list follows.
  Frames(200);
  EXPECT_THAT(Shown(), ElementsAre(21, 22));
  Tap("collect");
  EXPECT_FALSE(IsUp());

  Show(31, 31, {.mode = EnumRewardType::OneByOne});
  Frames(60);
  EXPECT_FALSE(IsUp()) << "a run closes by itself, and the waiting list does not come again";
}

TEST_F(RewardPanelTest, TheAnswersToOneTapFillOneCard) {
  // Both answers come before a frame has passed, so the tickets merge to 1 + 2 = 3. The gold sent
  // right after the card has come up joins it as a second cell, and a single tap closes
  // everything.
  for (const int count : {1, 2})
    CommonRewardPanel::Show(Rewards::Parse(Join("8,201,", count)).ToRewardData());
  Settle();
  CommonRewardPanel::Show(Heaps(4, 4));
  Frames(2);
  EXPECT_THAT(Shown(), ElementsAre(3, 4));
  Tap("collect");
  EXPECT_FALSE(IsUp());
}

TEST_F(RewardPanelTest, ACardWaitsForTheLastAnswer) {
  // While the flower is up the card is held back, here for 90 frames after each answer. Once it is
  // hidden, two frames are enough to show 1 + 2 = 3 tickets on one card.
  TopPanelWindow::ShowFlower();
  for (const int count : {1, 2}) {
    CommonRewardPanel::Show(Rewards::Parse(Join("8,201,", count)).ToRewardData());
    Frames(90);
    EXPECT_FALSE(IsUp());
  }
  EXPECT_TRUE(AreRewardsShown()) << "what comes after them waits too";
  TopPanelWindow::HideFlower();
  Frames(2);
  EXPECT_THAT(Shown(), ElementsAre(3));
}

TEST_F(RewardPanelTest, WhatArrivedMeanwhileIsShownTogether) {
  CommonRewardPanel::Show(Rewards::Parse("8,201,1").ToRewardData());
  Settle();
  // The time that passes here sets the later answers apart from the first card. Without it they
  // could join that card, as the gold does in TheAnswersToOneTapFillOneCard.
  Pass(2);
  for (const int count : {2, 3})
    CommonRewardPanel::Show(Rewards::Parse(Join("8,201,", count)).ToRewardData());
  Show(4, 4);
  Tap("collect");
  // The waiting tickets merge to 2 + 3 = 5 and share a card with the 4 gold; the first ticket went
  // with the card before.
  EXPECT_THAT(Shown(), ElementsAre(5, 4));
  Tap("collect");
  EXPECT_FALSE(IsUp());
}

TEST_F(RewardPanelTest, AHeroWhoHasFilledTheBagIsToldWithWhatCameWithHim) {
  auto& heroes = HeroStore::State().heroDataList;
  // Copies of the first entry bring the list to the bag's size, so there is no room for the hero
  // who comes next.
  heroes.resize(RoleDataCenter::GetHeroBagCount(), heroes.front());
  CommonRewardPanel::Show(Rewards::Parse("11,10045,1;2,0,1000").ToRewardData());
  Settle();
  // The 1 is the hero and the 1000 are the gems, both on the same card.
  EXPECT_THAT(Shown(), ElementsAre(1, 1000));
}

TEST_F(RewardPanelTest, WhoWaitsIsToldEvenIfNothingIsShown) {
  int closed = 0;
  Show(1, 1, {.mode = EnumRewardType::None, .closed = [&] { ++closed; }});
  EXPECT_FALSE(IsUp());
  EXPECT_EQ(closed, 1);
  Show(2, 2);
  // The action runs at once even though another list is up, and that list stays on screen.
  Show(3, 3, {.mode = EnumRewardType::None, .closed = [&] { ++closed; }});
  EXPECT_THAT(Shown(), ElementsAre(2));
  EXPECT_EQ(closed, 2);
}

TEST_F(RewardPanelTest, TheServersNoticesAreShownUnlessAScreenWaitsForThem) {
  // Sends a notice with one heap of gold. In the loop below the count equals the type, so a heap
  // on screen tells which notice it came from; the last check knows the egg's notice by this.
  const auto notify = [this](int type, int count) {
    Answer("GC_Sys_Reward",
           Join(R"({"type": )", type, R"(, "rewardList": [{"rewardKind": 1, "rewardCount": )", count, "}]}"));
  };
  using enum EmSytemAwardType;
  for (const EmSytemAwardType awaited :
       {LOTTERY, EGG, IDLE_AWARD, HEROUPSTAR_REBACK, CROSSARENAREWARD, CROSSALLIANCEREWARD, TRIALHERO}) {
    const auto type = static_cast<int>(awaited);
    notify(type, type);
    EXPECT_FALSE(IsUp()) << type;
  }
  notify(static_cast<int>(MAIL), 100);
  EXPECT_THAT(Shown(), ElementsAre(100));
  Tap("collect");
  EXPECT_THAT(Shown(), ElementsAre(static_cast<int>(EGG))) << "the golden egg's notice follows";
}

TEST_F(RewardPanelTest, ATappedRewardTellsWhatItIs) {
  CommonRewardPanel::Show(Rewards::Parse("8,202,2").ToRewardData());
  Settle();
  Frames(30);
  Tap("CommonRewardPanel/prefabAwardCtrl");
  EXPECT_THAT(Texts("ItemDetailTipsPanel"), Contains("You have 1"));
  Tap("ItemDetailTipsPanel");
  EXPECT_FALSE(IsOpen(panels::ITEMPOPTIPS));
  // The tap on the tips closes only them, and the reward panel beneath stays.
  EXPECT_TRUE(IsUp());
}

class RewardInAFightTest : public FightTest {
 protected:
  RewardInAFightTest() : FightTest("veteran") {}
};

TEST_F(RewardInAFightTest, TheMonstersWaitUntilItIsRead) {
  WarCGMessage::CG_War_Start(/*isFast=*/0, /*wave=*/10301, /*num=*/1);
  Frames(5);
  Settle();
  FinishLoading();
  const battle::Battle& fight = World::Current().FindComponent<battle::BattleScene>()->Sim();
  // Runs ten frames itself and tells whether the fight's tick count rose in them.
  const auto goes_on = [&] {
    const int32_t before = fight.Ticks();
    Frames(10);
    return fight.Ticks() > before;
  };
  EXPECT_TRUE(goes_on());
  // This notice has no type and is shown all the same. The ticks must stand still from then until
  // it is collected.
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 2, "rewardId": 0, "rewardCount": 680}]})");
  Settle();
  EXPECT_FALSE(goes_on());
  Tap("CommonRewardPanel/collect");
  EXPECT_TRUE(goes_on());
}

class RewardOnTheWayTest : public SceneTest {};

TEST_F(RewardOnTheWayTest, ANoticeThatComesWhileTheCityLoadsLiesAboveItsButtons) {
  GameStateManager& game = GameStateManager::Instance();
  game.StartLevelMapScene(10101);
  Until(GameState::GS_LEVELMAP);
  game.Start(SceneStart::City);
  // Asked for while the city is still loading, so the panel has to last through the change of
  // scene.
  CommonRewardPanel::Show(Rewards::Parse("1,0,5").ToRewardData());
  Until(GameState::GS_CITY);
  ASSERT_TRUE(IsOpen(panels::CommonRewardPanel));
  Pass(3);  // a press before would only end its entrance
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_FALSE(IsOpen(panels::CommonRewardPanel));
  // An open exit panel would mean that the back key had gone past the rewards to the city.
  EXPECT_FALSE(IsOpen(panels::GameExitPanel));
}

}  // namespace
}  // namespace game
