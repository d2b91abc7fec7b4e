/*
 * Drives the hero store with server answers and checks what follows: merged records, calls to
 * screens, reveals of new heroes, sort orders, red dots, skins and material units. Two noting
 * classes stand in for real screens, one filling the hero info slot and one opened through the
 * panel system, and log what reaches them. Changes to dots are looked at after FlushDots, and the
 * next reveal after a few frames, since neither is expected at once.
 */
#include <gmock/gmock.h>

#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_gear.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_updates.h"
#include "data/items/after_rewards.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/heroes.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "panels/HeroComposeUIPanel.h"
#include "protocol/newguide.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "support/heroes.h"
#include "support/stand_in_panels.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Logs what the store tells the hero info screen. The token is declared last and so is destroyed
// before the list that the slot's calls write to.
struct NotedHeroInfo : HeroInfoScreen {
  void OnHeroLevelUp(const Bean& before, const Bean& after) override {
    told.push_back(Join("level ", before->lv, " ", after->lv));
  }
  void HeroStarRaised(const Bean&, const Bean&) override { told.push_back("star"); }
  void OnHeroAdvanced(const Bean&, const Bean&) override { told.push_back("advanced"); }
  std::vector<std::string> told;
  Shared<Record> token = ScreenSlot<HeroInfoScreen>::Fill(*this);
};

// The panel system creates the instance and a test holds none, so the log and the switch are
// static. They outlive a test and have to be reset for each.
class NotedReveal : public UIPanelCtrlBase, public HeroRevealScreen {
 public:
  void ShowHero(const Shared<HeroData>& hero, Callback<> closed) override {
    // Thrown before the hero is noted and the callback kept, so a failed screen leaves nothing in
    // shown.
    if (broken) throw GameError("no model");
    shown.push_back(hero->heroServerData->heroId);
    closed_ = std::move(closed);
  }
  // The member is emptied before the callback runs, because the callback may show the next hero in
  // this panel and store a new one. Clearing it afterwards would lose that one.
  void OnClose() override { std::exchange(closed_, {})(); }
  static inline std::vector<int32_t> shown;
  static inline bool broken = false;

 private:
  Callback<> closed_;
};
const PanelClass<NotedReveal> kNotedReveal(panels::HeroComposeUIPanel);

struct HeroRevealTest : HeroStoreTest {
  HeroRevealTest() {
    NotedReveal::shown.clear();
    NotedReveal::broken = false;
  }
  void CloseReveal() {
    scene.ClosePanel(panels::HeroComposeUIPanel);
    Frames(2);
  }
};

// The values 0, 1 and 2 go into statusType as they are, so the order of the names matters.
enum FragmentStatus { Removed, Added, Counted };
GC_Update_HeroFragment_Info_Msg FragmentChange(int64_t key, int32_t id, int32_t count,
                                               FragmentStatus status) {
  GC_Update_HeroFragment_Info_Msg answer;
  auto& change = *answer.updateHeroFragmentList->emplace_back(MakeShared<HeroFragmentMsgBean>());
  change.key = key;
  change.heroFragmentId = id;
  change.count = count;
  change.statusType = status;
  return answer;
}

TEST_F(HeroStoreTest, MergesAnswersIntoTheSameHeroes) {
  // Hero 999 does not get into the store, while its neighbours in the same answer do.
  ReceiveHeroes({Hero(1, 10, 5), Hero(2, 999), Hero(3, 30)});
  EXPECT_THAT(KeysOf(HeroQueries::GetAllHero()), ElementsAre(1, 3));
  const auto hero = HeroQueries::GetHeroDataByKey(1);
  NotedHeroInfo screen;

  // One record raises the level from 5 to 6 and turns 10 into 11, so the screen hears of both. The
  // pointer taken before has to show the change, as records are merged into the existing object.
  ReceiveHeroes({Hero(1, 11, 6)}, false);
  EXPECT_THAT(screen.told, ElementsAre("level 5 6", "star"));
  EXPECT_EQ(hero->heroTmpl->heroID, 11);
  EXPECT_TRUE(RoleDataCenter::CheckHeroIsOwend(11));

  // A record with a lower level, 2 after 6, is not taken over unless forceUpdate is set. Even then
  // the screen hears nothing, so the log stays at two entries.
  const Bean lower = Hero(1, 11, 2);
  ReceiveHeroes({lower}, false);
  EXPECT_EQ(hero->heroServerData->lv, 6);
  lower->forceUpdate = 1;
  ReceiveHeroes({lower}, false);
  EXPECT_EQ(hero->heroServerData->lv, 2);
  EXPECT_EQ(screen.told.size(), 2u);

  // A reset takes the hero from 11 back to 10 without forceUpdate.
  GC_Hero_reset_Msg reset;
  reset.showHeroDetailedList->push_back(Hero(1, 10));
  Receive(reset);
  EXPECT_EQ(hero->heroTmpl->heroID, 10);

  GC_HeroDecomposeList_Msg split;
  split.heroDecomposeList->emplace_back(MakeShared<HeroDecompose>())->key = 1;
  Receive(split);
  EXPECT_FALSE(HeroQueries::GetHeroDataByKey(1));
  EXPECT_EQ(HeroOrder::GetMaxLevelHero()->Key(), 3);
}

TEST_F(HeroStoreTest, AMarkEndsWithItsUseOrItsRefusal) {
  ReceiveHeroes({Hero(1, 10)});
  NotedHeroInfo screen;
  constexpr int32_t kAnyFeedback = -1002;
  // ExpectAdvance marks the hero and returns the function to call when the request ends. Called
  // with a refusal, it takes the mark back, so the next record tells of no advance.
  HeroUpdates::ExpectAdvance(1)({RequestEnd::Refused, kAnyFeedback});
  ReceiveHeroes({Hero(1, 10)}, false);
  EXPECT_THAT(screen.told, IsEmpty());
  HeroUpdates::ExpectAdvance(1);
  // Two records of the same hero come at once. The first uses up the mark, so the screen is told
  // once.
  ReceiveHeroes({Hero(1, 10), Hero(1, 10)}, false);
  EXPECT_THAT(screen.told, ElementsAre("advanced"));
}

TEST_F(HeroRevealTest, ShowsNewHeroesInTurnAndHoldsRewardsUntilTheEnd) {
  ReceiveHeroes({Hero(1, 10)});
  // One hero is shown at a time: 20 first, then 30 after the first closing. Keys 3 and 4 are both
  // hero 30, who is shown once.
  ReceiveHeroes({Hero(2, 20), Hero(3, 30), Hero(4, 30)}, false);
  EXPECT_THAT(NotedReveal::shown, ElementsAre(20));
  // While reveals run, rewards are kept and the answer is true. The lists of 1 and 2 entries are
  // joined into one of 3.
  EXPECT_TRUE(HeroReveal::HoldRewards(MakeShared<RewardDataList>(1)));
  EXPECT_TRUE(HeroReveal::HoldRewards(MakeShared<RewardDataList>(2)));
  CloseReveal();
  EXPECT_THAT(NotedReveal::shown, ElementsAre(20, 30));
  EXPECT_EQ(HeroStore::State().rewardCacheList->size(), 3u);
  CloseReveal();
  EXPECT_THAT(NotedReveal::shown, ElementsAre(20, 30));
  EXPECT_FALSE(HeroStore::State().rewardCacheList);
  // With no reveal left to wait for, the list is not taken, and showing it is up to the caller.
  EXPECT_FALSE(HeroReveal::HoldRewards(MakeShared<RewardDataList>()));
}

TEST_F(HeroRevealTest, WhatWouldCoverThemWaitsUntilTheHeroesAreSeen) {
  // Static, so that the lambda needs no capture. It is handed over twice but runs once, after the
  // second of the two heroes is closed.
  static int popups;
  popups = 0;
  ReceiveHeroes({Hero(1, 10), Hero(2, 20)}, false);
  for (int again = 0; again < 2; ++again) AfterRewards([] { ++popups; });
  CloseReveal();
  EXPECT_EQ(popups, 0);
  CloseReveal();
  EXPECT_EQ(popups, 1);
}

TEST_F(HeroRevealTest, AScreenThatFailsOrIsLostWithholdsNoRewards) {
  NotedReveal::broken = true;
  // The screen throws here. The reveal must not count as running afterwards, or rewards would be
  // held for a closing that does not come.
  ReceiveHeroes({Hero(1, 10)}, false);
  EXPECT_FALSE(HeroReveal::HoldRewards(MakeShared<RewardDataList>()));
  NotedReveal::broken = false;
  ReceiveHeroes({Hero(2, 20)}, false);
  // The open screen is lost together with the panel map, and holding has to end with it.
  scene.ReleasePanelMap();
  EXPECT_FALSE(HeroReveal::HoldRewards(MakeShared<RewardDataList>()));
}

TEST_F(HeroRevealTest, CompoundedHeroesComeSilentlyUnlessTheRequestFailed) {
  RoleDataCenter::Info().heroBagDilatationCount = 9;
  // The request announces its hero, so 10 joins the store without a reveal.
  HeroUpdates::CompoundHero(1000, 77, 1);
  ReceiveHeroes({Hero(1, 10)}, false);
  EXPECT_THAT(NotedReveal::shown, IsEmpty());
  EXPECT_TRUE(RoleDataCenter::CheckHeroIsOwend(10));
  HeroUpdates::CompoundHero(1000, 77, 1);
  // The refusal has to withdraw the announcement, or hero 20, who comes from elsewhere, would be
  // taken in silently.
  RefuseLastRequest();
  ReceiveHeroes({Hero(2, 20)}, false);
  EXPECT_THAT(NotedReveal::shown, ElementsAre(20));
}

TEST_F(HeroRevealTest, HeroesGainedInABattleWaitAndEndWithTheLogin) {
  const GameState before = GameStateManager::Instance().GetCurState();
  // In this state new heroes are queued instead of shown. The earlier state is put back because
  // the manager is shared with the other tests, and that change alone does not show the queue.
  GameStateManager::Instance().SetCurState(GameState::GS_CLUB_PVE);
  ReceiveHeroes({Hero(1, 10)}, false);
  GameStateManager::Instance().SetCurState(before);
  EXPECT_THAT(NotedReveal::shown, IsEmpty());
  EXPECT_EQ(HeroStore::State().newHeroFromBattle.size(), 1u);
  ResetPerLogin();
  EXPECT_THAT(HeroStore::State().newHeroFromBattle, IsEmpty());
  EXPECT_FALSE(HeroQueries::GetHeroDataByKey(1));
}

TEST_F(HeroStoreTest, SortsByTheChosenOrderAlsoAfterAChange) {
  const Bean trial = Hero(4, 30, 1, 1);
  trial->isTrial = 1;
  // Heroes 1 and 3 are equal in id, level and power, so their keys decide: the larger goes first
  // by power, time, star and level, the smaller with SortByNone. The trial hero 4 leads with
  // SortByNone and by time, where its key is the highest.
  ReceiveHeroes({Hero(1, 10, 9, 50), Hero(2, 20, 3, 70), Hero(3, 10, 9, 50), trial});
  using enum HeroListSortType;
  const std::pair<HeroListSortType, std::vector<int64_t>> cases[] = {{SortByNone, {4, 2, 1, 3}},
                                                                     {SortByPower, {2, 3, 1, 4}},
                                                                     {SortByTime, {4, 3, 2, 1}},
                                                                     {SortByStar, {2, 3, 1, 4}},
                                                                     {SortByLevel, {3, 1, 2, 4}}};
  for (const auto& [order, keys] : cases) {
    HeroOrder::GetSortedHeroIndexByHeroKey(1, order);
    EXPECT_EQ(KeysOf(HeroQueries::GetAllHero()), keys) << static_cast<int>(order);
  }
  ReceiveHeroes({Hero(2, 20, 10, 70)});
  // At level 10 hero 2 now leads, so 3 follows it and nothing precedes it, which gives 0. An
  // unknown key gives 0 as well.
  EXPECT_EQ(HeroOrder::GetSortedPreViewHeroKey(false, 2, SortByLevel), 3);
  EXPECT_EQ(HeroOrder::GetSortedPreViewHeroKey(true, 2, SortByLevel), 0);
  EXPECT_EQ(HeroOrder::GetPreViewHeroKey(false, 99), 0);
}

TEST_F(HeroStoreTest, TheTopEightGateLevelsAndEarnABonus) {
  Constants().levelConfine_FunctionOpenLevel = 11;
  Tables({{"LevelConfineTemplateVO", "ID,minLevel\n12,3\n13,4\n"},
          {"LevelPropertyTemplateVO", "ID,value1\n11,40\n"}});
  // Keys equal levels here and arrive mixed, so the order has to come from sorting. The eight
  // highest are 10 to 3; the very highest is not listed as a member, which leaves seven.
  for (const int32_t level : {4, 10, 1, 7, 2, 9, 3, 8, 5, 6}) ReceiveHeroes({Hero(level, 10, level)});
  EXPECT_THAT(KeysOf(HeroOrder::GetMemberHeroList()), ElementsAre(9, 8, 7, 6, 5, 4, 3));
  EXPECT_FALSE(HeroOrder::IsInTopEight(int64_t{10}));
  // The lowest of the eight has level 3. That meets the minLevel of 3 in row 12 but not the 4 in
  // row 13, so level 11 can be passed and 12 cannot.
  EXPECT_TRUE(HeroOrder::HeroIsUpgrade(11));
  EXPECT_FALSE(HeroOrder::HeroIsUpgrade(12));
  ReceiveHeroes({Hero(10, 10, 11)});
  // Row 11 gives 40 to key 10. A record of key 2 with the same level gets 0, since that key is not
  // among the highest.
  EXPECT_EQ(HeroOrder::CalculateHeroAttackAddition(*Hero(10, 10, 11)), 40);
  EXPECT_EQ(HeroOrder::CalculateHeroAttackAddition(*Hero(2, 10, 11)), 0);
}

TEST_F(HeroStoreTest, FragmentsLightTheBagWhileTheyAreEnough) {
  Receive(FragmentChange(1, 1000, 29, Added));
  Receive(FragmentChange(2, 4444, 99, Added));
  // A new count for key 9, which was not added before, is ignored, so the 29 fragments of key 1
  // stay one short of the 30 needed.
  Receive(FragmentChange(9, 1000, 99, Counted));
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::MainCityBag));
  EXPECT_EQ(HeroFragments::GetFisrtCompoundableFramentIndex(), -1);

  Receive(FragmentChange(1, 1000, 30, Counted));
  FlushDots();
  EXPECT_TRUE(IsDotLit(EmRedPointType::MainCityBag));
  // Enough for a hero, then their number, then the id.
  EXPECT_EQ(HeroFragments::GetHeroDebrisDataByID(1000)->sortValue, 1'00030'00001000);
  EXPECT_EQ(HeroFragments::GetCanComposeDebrisData().size(), 1u);
  Receive(FragmentChange(1, 1000, 1, Counted));
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::MainCityBag));

  // The removal carries key 0, so the entry has to be found by its fragment id. One entry remains,
  // that of 4444, which also shows that key 9 was not stored.
  Receive(FragmentChange(0, 1000, 0, Removed));
  EXPECT_EQ(HeroFragments::GetHeroDebrisCountByID(1000), 0);
  EXPECT_EQ(HeroFragments::GetHeroDebrisDataCount(), 1);
}

TEST_F(HeroStoreTest, AStrongerHeroThanTheArenasLightsItsDotAtOnce) {
  Tables({{"PlayerExpTemplateVO", "lv,pvpPlayer\n0,1\n"}});
  Stores::Receive<GC_Load_OpenFunction_Msg>([](auto& answer) {
    answer.openFunctionList->emplace_back(MakeShared<OpenFunctionBean>())->openFunctionId =
        static_cast<int32_t>(EmFunctionID::Arena);
  });
  ReceiveHeroes({Hero(1, 10, 1, 100)});
  Stores::Receive<GC_Role_PvpHero_Msg>(
      [](auto& answer) { answer.roleHeroList->emplace_back(MakeShared<RoleHeroBean>())->heroKey = 1; });
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::PvpHaveStrongHero));
  // Hero 2 with 200 is stronger than hero 1 with 100, who stands in the arena. Once hero 1 rises
  // to 300 the dot goes out again.
  ReceiveHeroes({Hero(2, 30, 1, 200)}, false);
  FlushDots();
  EXPECT_TRUE(IsDotLit(EmRedPointType::PvpHaveStrongHero));
  ReceiveHeroes({Hero(1, 10, 1, 300)}, false);
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::PvpHaveStrongHero));
}

TEST_F(HeroStoreTest, WearingASkinMarksItsLineAndTheHero) {
  // Skins 1, 3 and 4 belong to hero 10, and hero 11 shares them, so they get the indices 0, 1 and
  // 2. Skin 2 is another hero's.
  Tables({{"skinTemplateVO", "skinID,heroID,model\n1,10,71\n2,20,81\n3,10,73\n4,10,74\n"}});
  const Bean record = Hero(1, 11);
  auto& worn = *record->skinList->emplace_back(MakeShared<HeroSkin>());
  worn.skinId = record->skinId = worn.status = 1;
  ReceiveHeroes({record});
  const auto hero = HeroQueries::GetHeroDataByKey(1);
  HeroSkins::RefreshHeroSkinInfoList(hero, {});
  EXPECT_EQ(HeroSkins::GetHeroModel(hero), 71);

  GC_Wear_Skin_Msg wear;
  wear.key = 1;
  wear.skinId = 3;
  Receive(wear);
  EXPECT_EQ(HeroSkins::GetWearHeroSkinIndex(), 1);
  // Skin 4 at index 2 has no server record, because the hero does not own it.
  EXPECT_FALSE(HeroStore::State().heroSkinInfolist.at(2)->skinServer);
  // The worn mark moves: skin 1 drops to status 0, and skin 3, which the hero's list lacked, gets
  // a new entry.
  EXPECT_EQ(hero->heroServerData->skinList->At(0)->status, 0);
  EXPECT_EQ(hero->heroServerData->skinList->At(1)->skinId, 3);
  EXPECT_NE(HeroSkins::ShownSkinOf(hero), 0);
  // With isHide set no skin is shown, and the model is 7 instead of a skin's 71 or 73.
  hero->heroServerData->isHide = 1;
  EXPECT_EQ(HeroSkins::ShownSkinOf(hero), 0);
  EXPECT_EQ(HeroSkins::GetHeroModel(hero), 7);
}

TEST_F(HeroStoreTest, TheArtifactSlotEffectPlaysOnce) {
  // Key 1 comes twice in one answer, and playing the effect once has to settle both. A later
  // record of the hero does not ask for it again.
  ReceiveHeroes({Hero(1, 20), Hero(1, 20), Hero(2, 10)});
  EXPECT_FALSE(HeroGear::AwaitsArtifactSlotEffect(2));
  ASSERT_TRUE(HeroGear::AwaitsArtifactSlotEffect(1));
  HeroGear::AritfactSlotEffectPlayed(1);
  ReceiveHeroes({Hero(1, 20)});
  EXPECT_FALSE(HeroGear::AwaitsArtifactSlotEffect(1));
}

TEST_F(HeroStoreTest, MaterialUnitsAreNumberedAnewAfterEachChange) {
  const auto change = [&](int32_t id, int32_t count) {
    GC_Update_Hero_Material_Msg answer;
    answer.heroMaterialInfo->heroMaterialId = id;
    answer.heroMaterialInfo->count = count;
    Receive(answer);
  };
  const auto id_of_unit = [](int64_t key) {
    return HeroMaterialControl::GetHeroMaterialPackByKey(key)->materialData->GetID();
  };
  // Keys are given in order of id, not of arrival: three units of 100 get 1 to 3, two of 200 get 4
  // and 5, and 300 with a count of 0 gets none.
  change(200, 2);
  change(100, 3);
  change(300, 0);
  EXPECT_EQ(id_of_unit(3), 100);
  EXPECT_EQ(id_of_unit(4), 200);
  // Without the 100s the two of 200 move up to 1 and 2. A key kept from before a change may
  // therefore name another unit or none.
  change(100, 0);
  EXPECT_EQ(id_of_unit(1), 200);
  EXPECT_FALSE(HeroMaterialControl::GetHeroMaterialPackByKey(3));
}

}  // namespace
}  // namespace game
