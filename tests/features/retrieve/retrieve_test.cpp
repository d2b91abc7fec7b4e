/*
 * Walks through the retrieve screen as a player does: visit a page, tap portraits, ask for a
 * preview and confirm. The tests then compare the messages sent, the texts shown and what is left
 * in the bag and among the heroes. A split goes in two steps, a request for the preview and one
 * for the deed, and much of what is tested lies between them: a refusal, a hero who changes, a
 * warning about a team. Signing in again checks that the server has kept the outcome.
 */
#include <set>

#include "data/bag/bag_data_center.h"
#include "data/bag/refine.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_rebirth.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data/retrieve/retrieve_data_center.h"
#include "data/retrieve/returns.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "features/retrieve/modes.h"
#include "protocol/crystal.h"
#include "support/game_test.h"

namespace game::retrieve {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

constexpr std::string_view kRetrieve = "City/RetrievePanel";
constexpr int32_t kWhetstone = 104, kNotes = 1001, kCandle = 1003, kAltarOil = 1021;  // items

class RetrieveTest : public GameTest {
 protected:
  static constexpr int32_t kHeroes = 42;  // that the veteran has

  RetrieveTest() : GameTest("veteran") {}

  static Shared<HeroData> Hero(int64_t key) { return HeroQueries::GetHeroDataByKey(key); }
  void Visit(RetrieveType page) {
    Open(kRetrieve, {static_cast<int32_t>(page)});
    // Sent hands over the messages so far and forgets them. Dropping those of the opening lets a
    // test compare exactly what its own taps send.
    Sent();
  }
  // Taps the first one of the list.
  int64_t Choose(RetrieveType page) {
    Visit(page);
    Tap("heroGrid/listGrid/0/portrait");
    // The list shows the candidates in the page's order, so the entry tapped at 0 is the candidate
    // at 0.
    return PageOf(page).candidates()[0]->key;
  }
};

TEST_F(RetrieveTest, ASplitHeroIsGoneForGood) {
  const int64_t candles = BagDataCenter::GetItemNumLongByID(kCandle);
  const int64_t souls = OwnedCount(EItemType::herosoul, 0);
  Visit(RetrieveType::RT_Retrieve);
  Tap("heroGrid/listGrid/0/portrait");
  Tap("heroGrid/listGrid/1/portrait");
  // The second tap takes the hero out of the choice again, so one hero is split and the count
  // falls by one.
  Tap("heroGrid/listGrid/1/portrait");  // no, not that one
  Tap("doButton");
  // Up to here the server is asked for a preview alone; the hero is still there until btnConfirm.
  EXPECT_THAT(Sent(), ElementsAre(StartsWith("CG_Smelter_Show_Decompose smelter=1")));
  EXPECT_THAT(Texts("UIRetrieveResultPanel"), Contains("You lose for good"));
  Tap("btnConfirm");
  EXPECT_FALSE(IsOpen("City/UIRetrieveResultPanel"));
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), kHeroes - 1);
  // The count and the goods are compared after a new sign-in, so the loss and the gain must both
  // have been saved.
  SignInAgain();
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), kHeroes - 1);
  EXPECT_GT(BagDataCenter::GetItemNumLongByID(kCandle), candles);
  EXPECT_GT(OwnedCount(EItemType::herosoul, 0), souls);  // which the black market takes
}

TEST_F(RetrieveTest, AHeroOnGuardIsNeitherResetNorRenewed) {
  SignIn("keeper");
  // Places hero 5008 on guard at wave 10161 in what the server holds; the client learns of it by
  // signing in again.
  WillHold("campaign", R"({"garrisons": {"10161": {"hero": 5008, "end": 0, "bonus": 0, "timeId": 0}}})");
  SignInAgain();
  for (const RetrieveType page : {RetrieveType::RT_Reset, RetrieveType::RenewHero}) {
    Visit(page);
    // The loop raises the last character of the path, from 0 to 1 and so on, until the entry says
    // that its hero is on guard. He therefore has to be among the first ten. The helper is written
    // as game::Contains because the matcher of the same name hides it here.
    std::string guard = "heroGrid/listGrid/0";
    while (!game::Contains(Texts(guard), "On guard")) ++guard.back();
    Tap(guard + "/portrait");
    EXPECT_THAT(Texts(), Contains("This hero is on guard in the campaign."));
  }
}

TEST_F(RetrieveTest, ARefusalTakesAndBlocksNothing) {
  Visit(RetrieveType::RT_Retrieve);
  Tap("heroGrid/listGrid/0/portrait");
  Tap("doButton");
  // Refuses the deed and not the preview, which has been answered already.
  Serve(Serving::Refusing);
  Tap("btnConfirm");
  EXPECT_TRUE(IsOpen("City/UIRetrieveResultPanel"));
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), kHeroes);
  Serve(Serving::Usual);
  // The same button in the same panel has to work now, so the refusal must not have left it locked
  // as if still waiting.
  Tap("btnConfirm");
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), kHeroes - 1);
}

TEST_F(RetrieveTest, AHeroWhoHasChangedSinceThePreviewIsNotSplit) {
  const int64_t key = Choose(RetrieveType::RT_Retrieve);
  Tap("doButton");
  // Drops the request for the preview, so that the last check would see any other message.
  Sent();
  // The hero arrives at another level while his preview is open. What it promised no longer holds,
  // so it has to close without a split.
  Answer("GC_HeroDetailedList_Show", Join(R"({"isInit": 0, "showHeroDetailedList": [{"lv": 13, "key": )", key,
                                          R"(, "heroId": )", Hero(key)->heroServerData->heroId, "}]}"));
  EXPECT_FALSE(IsOpen("City/UIRetrieveResultPanel"));
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(RetrieveTest, AResetHeroStartsOverAndKeepsItsStars) {
  const int64_t notes = BagDataCenter::GetItemNumLongByID(kNotes);
  // Empties the arena's defence, as a hero who defends there can't be reset.
  CommonFormation::SaveFormation(CommonFormation::PVPFormationTag_ArenaNewDefense, {});
  const int64_t key = Choose(RetrieveType::RT_Reset);
  const int32_t form = Hero(key)->heroServerData->heroId;
  EXPECT_TRUE(IsShown("returnRoot"));
  Tap("doButton");
  Tap("OKBtn");  // it sets the level of the crystal
  // The key stands at the end of the message and is compared in full: one reset, and for the hero
  // who was tapped.
  EXPECT_THAT(Sent(), ElementsAre(Join("CG_Hero_reset resetHeroKey=", key)));
  EXPECT_EQ(Hero(key)->heroServerData->lv, 1);
  SignInAgain();
  EXPECT_EQ(Hero(key)->heroServerData->lv, 1);
  // The heroId stays the same while the level falls to 1, and the notes spent on him come back.
  EXPECT_EQ(Hero(key)->heroServerData->heroId, form);
  EXPECT_GT(BagDataCenter::GetItemNumLongByID(kNotes), notes);
}

TEST_F(RetrieveTest, NothingComesBackForLevelsThatACrystalLends) {
  constexpr int64_t kBao = 5013;
  // Copies the returns into plain tuples, because the list holds pointers, and comparing those
  // would not compare the things themselves.
  const auto promised = [] {
    std::vector<std::tuple<int32_t, int32_t, int32_t>> things;
    const auto returns = ReturnsOfReset(kBao);
    for (const auto& each : *returns)
      things.emplace_back(each->rewardKind, each->rewardId, each->rewardCount);
    return things;
  };
  const auto own = promised();
  const int32_t level = Hero(kBao)->heroServerData->lv;
  CrystalCGMessage::CG_Crystal_Hero_Operate(1, 0, 1, kBao, true);
  Settle();
  // Proves that the crystal has raised the level. Otherwise equal returns would mean nothing.
  ASSERT_GT(Hero(kBao)->heroServerData->lv, level);
  EXPECT_EQ(promised(), own);
}

TEST_F(RetrieveTest, WhoFightsInATeamIsNamedBeforeHeIsGoneOrReset) {
  SignIn("keeper");  // for whom the crystal is closed
  constexpr int64_t kFighter = 5006;
  const std::string named = TextOf("Team_FightsThere", TextOf(Hero(kFighter)->heroTmpl->nameType));
  // The split comes first and stops at its preview, so the hero is still there for the reset.
  for (const RetrieveType page : {RetrieveType::RT_Retrieve, RetrieveType::RT_Reset}) {
    Visit(page);
    const Entries heroes = PageOf(page).candidates();
    const int32_t place = IndexWhere(heroes, [](const Entry& each) { return each->key == kFighter; });
    EXPECT_TRUE(IsShown(Join("heroGrid/listGrid/", place, "/teamFlag")));
    Tap(Join("heroGrid/listGrid/", place, "/portrait"));
    Tap("doButton");
    // The two pages warn in different places. A split names the team in its preview; a reset has
    // no preview and asks in a dialog, before anything is sent.
    if (page == RetrieveType::RT_Retrieve) {
      EXPECT_THAT(Texts("UIRetrieveResultPanel"), Contains(named));
      continue;
    }
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_THAT(Texts("UILogPanel"), Contains(Join(named, "\n", TextOf("Retrieve_ResetAsk"))));
    Tap("OKBtn");
    EXPECT_THAT(Sent(), Contains(StartsWith("CG_Hero_reset")));
  }
}

// In a camp's list, which hides the hero who was chosen first.
TEST_F(RetrieveTest, OnlyTheHeroInTheSlotIsReborn) {
  const auto heroes = HeroRebirthControl::GetHeroRebirthList(0);
  const auto chosen = FirstWhere(heroes, [](const auto& hero) { return hero->heroTmpl->campType == 3; });
  // A lock or a place in a team would keep the hero from being chosen, so both are taken away
  // before the visit.
  Hero(chosen->Key())->heroServerData->lockHero = 0;
  for (const auto team :
       {CommonFormation::PVPFormationTag_ArenaNewDefense, CommonFormation::AllStarFormationTag})
    CommonFormation::SaveFormation(team, {});
  Visit(RetrieveType::RT_Rebirth);
  Tap("heroGrid/listGrid/0/portrait");
  Tap("tabCtrlCamp/camp3");
  // The same place in the list now shows another hero, as the camp's list is shorter. His choice
  // has to replace the first one, not join it.
  Tap("heroGrid/listGrid/0/portrait");
  EXPECT_THAT(HeroRebirthControl::State().SelectList, SizeIs(1));
  std::set<std::pair<int32_t, int32_t>> things;
  const auto returns = ReturnsOfRebirth(chosen->Key());
  // The set keeps one entry for each pair of kind and id. If it is as large as the list, no thing
  // is named twice.
  for (const auto& each : *returns) things.emplace(each->rewardKind, each->rewardId);
  EXPECT_EQ(things.size(), returns->size());
  Tap("doButton");
  EXPECT_THAT(Sent(), IsEmpty());  // a rebirth can't be undone
  Tap("OKBtn");
  EXPECT_THAT(Sent(), ElementsAre(StartsWith(Join("CG_Hero_Retrieve heroKey=", chosen->Key()))));
  // The hero under his old key is gone for good, unlike after a reset, where he keeps it.
  EXPECT_FALSE(Hero(chosen->Key()));

  Tap("CommonRewardPanel/collect");
  EXPECT_FALSE(IsShown("doButton"));  // the altar rests
  // Paying with altar oil ends the rest early, and the button returns. Three are left after that.
  Tap("itemPrice");
  Tap("OKBtn");
  EXPECT_TRUE(IsShown("doButton"));
  EXPECT_EQ(BagDataCenter::GetItemNumLongByID(kAltarOil), 3);
}

TEST_F(RetrieveTest, ACountRunsWhileItsButtonIsHeld) {
  constexpr int32_t kScraps = 1001500;
  // Opens the panel, holds the plus button for the given time, confirms, and reads how many scraps
  // are then noted for splitting.
  const auto counted = [this](double seconds) {
    Open("City/RetrieveBatchUse");  // 72 scraps
    Hold("RetrieveBatchUse/plus", seconds);
    Tap("RetrieveBatchUse/confirm");
    return RetrieveDataCenter::GetCountFromSplitListById(kScraps);
  };
  // The count speeds up while the button is held. At the pace of the first half second, 2 in 0.5
  // seconds, 4 seconds would give 16, but all 72 are expected, and the count has to stop there.
  EXPECT_EQ(counted(0.5), 2);
  EXPECT_THAT(counted(1.5), testing::AllOf(testing::Gt(5), testing::Lt(72)));
  EXPECT_EQ(counted(4), 72);
}

TEST_F(RetrieveTest, APieceOfGearTellsHowManyThereAre) {
  Visit(RetrieveType::SplitEquipment);
  EXPECT_THAT(Texts(), Contains("7")) << "axes";
}

TEST_F(RetrieveTest, RareGearIsTakenApartAfterATick) {
  Visit(RetrieveType::SplitEquipment);
  Tap("autoButton");
  Tap("doButton");
  // What the automatic choice took needs no tick, so the group that asks for it stays hidden and
  // the split can be confirmed at once.
  EXPECT_FALSE(IsShown("confirmGroup"));
  const int64_t stones = BagDataCenter::GetItemNumLongByID(kWhetstone);
  Tap("btnConfirm");
  EXPECT_GT(BagDataCenter::GetItemNumLongByID(kWhetstone), stones);

  const Entries pieces = PageOf(RetrieveType::SplitEquipment).candidates();
  // The first piece alone can go without a tick; all pieces together include at least one that
  // needs it.
  EXPECT_FALSE(NeedsTick(std::span(pieces).first(1)));
  EXPECT_TRUE(NeedsTick(pieces));
}

TEST_F(RetrieveTest, RenewedGearPaysItsLevelsBack) {
  constexpr int64_t kHelm = 31008;
  // A copy, so it keeps the amounts from before while the store changes.
  const RoleResBean before = RoleDataCenter::Resources();
  const int64_t stones = BagDataCenter::GetItemNumLongByID(kWhetstone);
  Visit(RetrieveType::RenewEquipment);
  Tap("autoButton");
  Tap("doButton");
  EXPECT_THAT(Texts("UIRetrieveResultPanel"),
              Contains("You keep it, but it goes back to level 0 and loses its refining"));
  Tap("btnConfirm");
  // Renewing costs 25 diamonds. The gold spent on levels comes back, and so do the nine
  // whetstones.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before.diamond - 25);
  EXPECT_GT(RoleDataCenter::Resources().gold, before.gold);
  EXPECT_EQ(BagDataCenter::GetItemNumLongByID(kWhetstone), stones + 9);  // its refining took them
  SignInAgain();
  // The piece is still found under its key, at level 0 and without refining, also after a new
  // sign-in.
  EXPECT_EQ(BagDataCenter::GetEquipByKey(kHelm)->equipBagInfo->lv, 0);
  EXPECT_FALSE(EquipRefine::IsEquipRefine(kHelm));
}

}  // namespace
}  // namespace game::retrieve
