/*
 * Checks which heroes the retrieve pages list, why a listed hero may not be chosen, and what the
 * automatic choice picks. The tests change the veteran's heroes and teams in place, through Hero,
 * through CommonFormation or through answers made up for the server, and then ask PageOf, WhyNot
 * or ChooseForPlayer again. These are asked afresh after each change, so no earlier list is relied
 * on.
 */
#include "features/retrieve/modes.h"
#include "data/heroes/hero_queries.h"

#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_uses.h"
#include "protocol/crystal.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rules/heroes.h"

namespace game::retrieve {
namespace {

using F = CommonFormation;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

// Teams, whose heroes have to stay.
constexpr int32_t kMineDefence = 101, kArenaDefence = 102, kAllStars = 103, kAirship = 121;

class ModesTest : public GameTest {
 protected:
  ModesTest() : GameTest("veteran") {}

  // Returns the stored hero itself and no copy, so what a test writes here is seen by the pages.
  static HeroAttributeBean& Hero(int64_t key) { return *HeroQueries::GetHeroDataByKey(key)->heroServerData; }
  // Gives null for a hero whom the page does not list. That differs from a hero who is listed but
  // has an obstacle.
  static Entry Find(RetrieveType page, int64_t key) {
    for (const Entry& entry : PageOf(page).candidates()) {
      if (entry->key == key) return entry;
    }
    return nullptr;
  }
};

TEST_F(ModesTest, HeroesWhoAreNeededElsewhereStay) {
  constexpr int64_t kKey = 5026;
  using enum RetrieveType;
  struct Case {
    // Plain function pointers, so the lambdas below can't capture; kKey is constexpr and needs no
    // capture.
    void (*busy)();
    RetrieveType page;
    std::string_view why;
  };
  // The expected reason is the key of a text, and an empty one means that the hero is free. The
  // same state may count on one page alone: elegyAutoId blocks RT_Retrieve but not RT_Reset.
  const Case cases[] = {
      {[] {}, RT_Retrieve, ""},
      {[] { Hero(kKey).tavernQuestId = 1; }, RT_Reset, "HeroCompoundPanel_taverning"},
      {[] { Hero(kKey).tavernQuestId = 1; }, RenewHero, "HeroCompoundPanel_taverning"},
      {[] { Hero(kKey).isTrial = 2; }, RT_Retrieve, "heroTryOut34"},
      {[] { Hero(kKey).elegyAutoId = 1; }, RT_Retrieve, "elegy_auto_error"},
      {[] { Hero(kKey).elegyAutoId = 1; }, RT_Reset, ""},
      {[] { F::Receive(kMineDefence, std::array{kKey}); }, RT_Retrieve, "HeroCompoundPanel_mineralDefending"},
      {[] { Hero(kKey).lockHero = 1; }, RT_Retrieve, "HeroSystem_HeroLocked"},
      {[] { F::Receive(kArenaDefence, std::array{kKey}); }, RT_Reset, "HeroCompoundPanel_arenaDefending"},
      {[] { F::Receive(kAllStars, std::array{kKey}); }, RT_Retrieve, "RetrieveHeroPanel_allStarFormation"},
      {[] { F::Receive(kAirship, std::array{kKey}); }, RT_Retrieve, "airShip49"},
      {[] { Hero(kKey).stationedWaveId = 1; }, RenewHero, "Retreve_pvestation_prompt_reborn"},
      {[] { Hero(kKey).stationedWaveId = 1; }, RT_Reset, "Retreve_pvestation_prompt_reborn"},
      {[] { Hero(kKey).stationedWaveId = 1; }, RT_Retrieve, "Retreve_pvestation_prompt_reborn"}};
  // A copy by value, from which the hero is restored for each case.
  const HeroAttributeBean usual = Hero(kKey);
  for (const Case& each : cases) {
    Hero(kKey) = usual;
    // The teams are emptied as well. Left in one, the hero would still be held by the reason of an
    // earlier case.
    for (const int32_t team : {kMineDefence, kArenaDefence, kAllStars, kAirship}) F::Receive(team, {});
    each.busy();
    const Entry entry = Find(each.page, kKey);
    // A hero who is busy must stay in the list, or the player would not learn the reason.
    ASSERT_TRUE(entry);
    EXPECT_EQ(PageOf(each.page).obstacle(*entry), each.why);
  }
}

TEST_F(ModesTest, OnlyTrainedHeroesAreListedForAReset) {
  EXPECT_FALSE(Find(RetrieveType::RT_Reset, 5029));  // level 1
  EXPECT_TRUE(Find(RetrieveType::RT_Reset, 5028));
  // A value of 1 hides the hero from both pages, while the 2 in the cases above leaves him listed
  // with an obstacle.
  Hero(5028).isTrial = 1;
  EXPECT_FALSE(Find(RetrieveType::RT_Reset, 5028));
  EXPECT_FALSE(Find(RetrieveType::RT_Retrieve, 5028));
}

TEST_F(ModesTest, AListKeepsAHeroAndATeamKeepsOneToo) {
  const Entries all = PageOf(RetrieveType::RT_Retrieve).candidates();
  const Entries two(all.begin(), all.begin() + 2), one(all.begin(), all.begin() + 1);
  // Asks whether the second hero may be added to those already chosen, given the heroes that the
  // list shows.
  const auto why = [&](const Entries& chosen, const Entries& listed) {
    return WhyNot(RetrieveType::RT_Retrieve, *all[1], chosen, listed);
  };
  EXPECT_EQ(why(one, all), "");
  // The first is chosen and the list holds two, so adding the second would leave nobody.
  EXPECT_EQ(why(one, two), TextOf("hero_cannot_all_smelter"));
  // Six are chosen already, which is the most that one go allows.
  EXPECT_EQ(why(Entries(all.begin() + 2, all.begin() + 8), all), TextOf("Retrieve_max_num", 6));
  // The airship's team now consists of these two. With the first chosen, the second has to stay;
  // with none chosen, he may go.
  F::Receive(kAirship, std::array{all[0]->key, all[1]->key});
  EXPECT_EQ(why(one, all), TextOf("airShip49"));
  EXPECT_EQ(why({}, all), "");
}

TEST_F(ModesTest, TheAutomaticChoiceTakesThoseWhoAreMissedLeast) {
  SignIn("keeper");  // four heroes of one star are untrained
  // Adds a hero of another kind under a new key. As the sole one of his kind he must not be
  // chosen.
  Answer("GC_HeroDetailedList_Show",
         R"({"isInit": 0, "showHeroDetailedList": [{"key": 1, "heroId": 10283, "lv": 1}]})");
  const auto choose = [] {
    return ChosenHeroKeys(
        ChooseForPlayer(RetrieveType::RT_Retrieve, PageOf(RetrieveType::RT_Retrieve).candidates()));
  };
  EXPECT_THAT(choose(), UnorderedElementsAre(5009, 5011, 5012));  // the last Pip keeps up a bond
  // A second hero with the same heroId makes one of the two spare, and the choice grows from three
  // to four.
  Answer("GC_HeroDetailedList_Show",
         R"({"isInit": 0, "showHeroDetailedList": [{"key": 2, "heroId": 10283, "lv": 1}]})");
  EXPECT_THAT(choose(), SizeIs(4));  // a double of three stars; the other one stays
}

TEST_F(ModesTest, TheAutomaticChoiceSparesGoodHeroesTheCampaignsTeamAndTheCrystal) {
  const auto choose = [] {
    return ChooseForPlayer(RetrieveType::RT_Retrieve, PageOf(RetrieveType::RT_Retrieve).candidates());
  };
  const Entries chosen = choose();
  EXPECT_THAT(chosen, SizeIs(5));  // not those of whom the workshop would make a hero with another star
  for (const Entry& entry : chosen) EXPECT_LT(entry->grade, 4 * kStar);
  // Puts a hero who was chosen a moment ago into the campaign's team; the next choice has to leave
  // him out.
  F::SaveFormation(F::BattleFormationTag, std::vector{chosen[0]->key});
  for (const Entry& entry : choose()) EXPECT_NE(entry->key, chosen[0]->key);
  constexpr int32_t kPutIn = 1, kFirstSlot = 1;
  CrystalCGMessage::CG_Crystal_Hero_Operate(kPutIn, 0, kFirstSlot, chosen[1]->key, true);
  Settle();
  // Makes sure that the crystal took him in. Without it, the check below would say nothing about
  // the crystal.
  ASSERT_TRUE(HasLentLevel(chosen[1]->key));
  for (const Entry& entry : choose()) EXPECT_NE(entry->key, chosen[1]->key);
  // With all heroes locked, the choice has to come back empty and not fall back on somebody.
  for (const auto& hero : HeroQueries::GetAllHero()) hero->heroServerData->lockHero = 1;
  EXPECT_THAT(choose(), IsEmpty());
}

}  // namespace
}  // namespace game::retrieve
