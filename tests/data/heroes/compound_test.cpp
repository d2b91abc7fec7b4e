/*
 * Builds compounds from stored heroes and material units and checks which keys would be spent on
 * which place. The fixture loads the formulas, each test fills the store through server answers,
 * and Found turns the resulting compounds into short strings. The other tests ask whether a
 * compound exists at all, or at which star.
 */
#include <gmock/gmock.h>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_compound.h"
#include "data/heroes/hero_queries.h"
#include "support/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Manager = UIRedPointHeroCompoundManager;

// Hero 10 gains a star from two heroes of its camp and one more 10, hero 11 from one hero of its camp.
struct HeroCompoundTest : HeroStoreTest {
  HeroCompoundTest() {
    Tables({{"formulaTemplateVO",
             "ID,formulaType,indexType,heroID1,heroNum1,heroType2,heroStar2,heroNum2,heroID3,heroNum3\n"
             "1,1,1,10,1,1,30000,2,10,1\n"
             "2,1,1,11,1,1,40000,1,0,0\n"},
            {"materialHeroTemplateVO", "id,campType,star\n5,1,30000\n10,1,30000\n"}});
  }
  void OwnUnits(int32_t id, int32_t count) {
    GC_Update_Hero_Material_Msg units;
    units.heroMaterialInfo->heroMaterialId = id;
    units.heroMaterialInfo->count = count;
    Receive(units);
  }
  // "main: keys of slot 2 | keys of slot 3", units by their id in brackets.
  static std::vector<std::string> Found(int32_t star = 30000) {
    std::vector<std::string> found;
    for (const auto& compound : Manager::GetOneKeyCompounds(star)) {
      std::string text = Join(compound->Main().material.key, ":");
      // The index counts from 0, so 1 and 2 are the formula's places 2 and 3.
      for (const size_t slot : {1, 2}) {
        for (const auto& entry : compound->materials[slot]) {
          text +=
              entry.IsHero() ? Join(" ", entry.material.key) : Join(" (", entry.material.material_id, ")");
        }
        if (slot == 1) text += " |";
      }
      found.push_back(text);
    }
    return found;
  }
};

TEST_F(HeroCompoundTest, TheMostAdvancedHeroOfAKindGainsTheStarAndTheLeastAreSpent) {
  // Of the three 10s, key 2 at level 50 is the main hero, and key 1 at level 1 is spent before key
  // 5 at level 8. For the camp's places key 4 at level 7 goes before key 3 at level 9.
  ReceiveHeroes({Hero(1, 10, 1), Hero(2, 10, 50), Hero(3, 30, 9), Hero(4, 30, 7), Hero(5, 10, 8)});
  EXPECT_THAT(Found(), ElementsAre("2: 4 3 | 1"));
  OwnUnits(5, 2);  // spent before heroes
  EXPECT_THAT(Found(), ElementsAre("2: (5) (5) | 1"));
}

TEST_F(HeroCompoundTest, ANamedPlaceTakesOnlyThatHeroAndNoUnitOfTheSameId) {
  ReceiveHeroes({Hero(1, 10)});
  // Place 3 wants a second hero 10. Units of id 10 could fill the camp's place 2, but not this
  // one.
  OwnUnits(10, 3);
  EXPECT_THAT(Found(), IsEmpty());
}

TEST_F(HeroCompoundTest, HeroesWhoAreNeededElsewhereAreNeitherSpentNorRaised) {
  ReceiveHeroes({Hero(1, 11), Hero(2, 11)});
  EXPECT_TRUE(Manager::CheckCanOneKeyCompound(40000));
  // One 11 is raised and the other spent, so either of them being busy leaves no compound.
  for (const int64_t busy : {1, 2}) {
    CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::HangUpFormationTag),
                             std::array{busy});
    EXPECT_FALSE(Manager::CheckCanOneKeyCompound(40000));
  }
  CommonFormation::ClearFormation(CommonFormation::HangUpFormationTag);
  HeroQueries::GetHeroDataByKey(2)->heroServerData->elegyAutoId = 1;
  EXPECT_FALSE(Manager::CheckCanOneKeyCompound(40000));
}

TEST_F(HeroCompoundTest, TheFirstStarOfTheSettingsWithACompoundCounts) {
  // No formula raises a hero at 50000 and the second entry is empty, so both are passed over for
  // 40000.
  Constants().oneKeyCompoundHeroStar = "50000,,40000";
  EXPECT_EQ(Manager::GetOneKeyStar(), 0);
  ReceiveHeroes({Hero(1, 11), Hero(2, 11)});
  EXPECT_EQ(Manager::GetOneKeyStar(), 40000);
}

}  // namespace
}  // namespace game
