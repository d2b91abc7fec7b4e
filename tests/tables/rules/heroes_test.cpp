/*
 * Checks the rules for heroes: growth, their lines and limits, costs and returns, halos, skills
 * and harem bonuses. Most tests load a few rows that refer to each other by id, call a rule and
 * compare, so the tables of one test have to be read and changed together.
 */
#include "tables/rules/heroes.h"

#include <gmock/gmock.h>

#include "enums/heroes.h"
#include "support/tables.h"
#include "tables/rows/companions.h"
#include "tables/rows/formation.h"
#include "tables/rows/heroes.h"
#include "tables/rows/retrieve.h"
#include "tables/rules/halo.h"
#include "tables/rules/harem.h"
#include "tables/rules/skills.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(HeroRulesTest, GrowByLevelAndStar) {
  LoadTables({{"HeroTemplateVO", "heroID,hp,attack,critDamage\n1,1000,3,500\n"},
              {"GrowupLvTemplateVO", "LvID,hpUp,attackUp\n20,5000,5000\n"},
              {"GrowupNewStarTemplateVO", "ID,hpUp,openType,openValue\n50000,2500,\"1,2\",7\n"}});
  const HeroAttributes grown = AttributesOf(1, 50000, 20);
  // The shares of level and star are added before they multiply: 1000 * (1 + 0.5 + 0.25). One
  // after the other they would give 1875.
  EXPECT_EQ(grown.hp, 1750);
  EXPECT_EQ(grown.attack, 5);  // 4.5 goes up
  EXPECT_EQ(grown.critDamage, 10500);
  EXPECT_EQ(AttributesOf(1, 10000, 1).hp, 1000);
  EXPECT_EQ(AttributesOf(2, 10000, 1).hp, 0);
  EXPECT_TRUE(StarOpens(50000, EmGrowUpNewStarOpenType::OpenAtrfaceGrad));
  EXPECT_EQ(ValueOfStar(50000, EmGrowUpNewStarOpenType::OpenSkill), 7);
  EXPECT_EQ(ValueOfStar(50000, EmGrowUpNewStarOpenType::OpenAtrfaceGrad), 0);
}

TEST(HeroRulesTest, FollowTheLinesOfAHero) {
  LoadTables({{"HeroTemplateVO",
               "heroID,baseheroID,star,reincarnationhero\n11,10,20000,0\n10,10,10000,20\n20,20,50000,30\n30,"
               "30,0,10\n5,0,0,10\n"},
              {"HeroFragmentTemplateVO", "heroID\n2000\n"},
              {"heroLimitTemplateVO",
               "id,grades,levelLimit\n10000,0,30\n20000,0,50\n20000000,0,0\n20000100,1,0\n20000200,4,0\n"}});
  // 11 leads to its base 10, and from there reincarnationhero leads to 20 and 30; 30 points back
  // to 10, which ends the list.
  EXPECT_THAT(AwakeningList(11), ElementsAre(10, 20, 30));  // and no further round
  EXPECT_THAT(AwakeningList(5), ElementsAre(5));
  EXPECT_EQ(FragmentOfLine(11), 2000);
  EXPECT_EQ(FragmentOfLine(5), 0);
  EXPECT_EQ(FormAtStar(10, 20000)->heroID, 11);
  EXPECT_EQ(MostLevels(20000), 50);
  // Rows of advances have the star times 1000 as their first id and go on in hundreds, here
  // 20000000 to 20000200. The highest grade among them is 4.
  EXPECT_EQ(MostAdvances(20000), 4);
  EXPECT_EQ(MostAdvances(10000), 0);
  EXPECT_EQ(NextLimit(31, 20000)->id, 20000);
  EXPECT_FALSE(NextLimit(31, 10000));
}

TEST(HeroRulesTest, CountCostsAndReturns) {
  LoadTables({{"heroExpTemplateVO",
               "lv,materialType,materialID,material,spendMoney,materialType2,materialID2,material2\n"
               "1,8,1001,5,100,0,0,0\n2,8,1001,7,0,8,1002,1\n3,8,1001,99,99,0,0,0\n"},
              {"HeroRetrieveTemplateVO",
               "id,factionType,heroLevel,heroNum,returnType1,returnNum1,returnId2,returnNum2,returnType3,"
               "returnId3,returnNum3\n"
               "1,2,50000,3,0,9,5,1,8,1001,4\n"},
              {"HeroBagNumTemplateVO", "ID,addBagNum\n1,5\n2,5\n3,10\n"}});
  // A row holds the price of leaving its level, so reaching level 3 costs rows 1 and 2: 5 + 7 of
  // item 1001. Row 3 does not count.
  EXPECT_THAT(LevelCosts(3), ElementsAre(Reward{8, 1001, 12}, Reward{1, 1, 100}, Reward{8, 1002, 1}));
  const HeroTemplateVO hero{.star = 50000, .baseheroID = 10, .campType = 2};
  // The base hero comes first, heroNum times. The first return has a number but no type and is
  // dropped; the second, whose type is not in the table, comes as type 72.
  EXPECT_THAT(RebirthReturns(hero, *RebirthOf(hero)),
              ElementsAre(Reward{11, 10, 3}, Reward{72, 5, 1}, Reward{8, 1001, 4}));
  EXPECT_FALSE(RebirthOf({.star = 50000, .campType = 3}));
  // 5, 5 and 10 places add up to 5, 10 and 20, so the sixth place needs a second purchase. Past
  // the end the last purchase stays.
  for (const auto& [places, purchases] : {std::pair{0, 1}, {5, 1}, {6, 2}, {20, 3}, {21, 3}}) {
    EXPECT_EQ(BagPurchases(places), purchases) << places;
  }
}

TEST(HaloTest, TakesTheBestThatTheCampsAllow) {
  LoadTables({{"HeroTemplateVO",
               "heroID,baseheroID,campType\n1,1,1\n2,1,1\n3,3,1\n4,4,1\n5,5,2\n6,6,2\n7,7,4\n8,8,5\n9,9,5\n"},
              {"AuroraTemplateVO",
               "ID,campNum,darkNum\n1,3,\n2,\"1,2\",\n4,\"4,2\",\"1,3,5\"\n3,\"2,3\",\n9,\"3,3\",\n10,\"1,1,"
               "1,1\",\n"}});
  const auto halo = [](std::vector<int32_t> heroes) {
    const Halo found = FindHalo(heroes);
    return std::pair(found.row ? found.row->ID : 0, found.DarkLevel());
  };
  EXPECT_EQ(halo({1, 3, 4, 5, 6}), std::pair(3, 0));
  EXPECT_EQ(halo({1, 2, 3, 5, 6}), std::pair(2, 0));           // two forms of one hero
  // Two dark heroes reach the first step of 1,3,5 but not the second, hence dark level 1.
  EXPECT_EQ(halo({1, 3, 4, 5, 6, 7, 8, 9}), std::pair(4, 1));  // a light hero joins the largest camp
  EXPECT_EQ(halo({1, 7}), std::pair(2, 0));                    // or is a camp of its own
  EXPECT_EQ(halo({8, 9}), std::pair(0, 0));
}

TEST(SkillRulesTest, GrowWithTheHero) {
  LoadTables({{"SkillUpTemplateVO", "SkillId1,SkillUpLevel\n100,\"10,20,30,40\"\n200,\"0,5\"\n300,\n"},
              {"SkillTemplateVO", "skillId,nextLevelSkillId\n100,101\n101,102\n102,0\n200,201\n"}});
  // A level has to be passed, not just reached: 20 still gives 100, and 21 gives 101. Skill 102
  // has no next one, so it stays up to any level tried here.
  for (const auto& [level, skill] :
       {std::pair{1, 100}, {11, 100}, {20, 100}, {21, 101}, {31, 102}, {99, 102}}) {
    EXPECT_EQ(SkillAtHeroLevel(100, level), skill) << level;
  }
  EXPECT_EQ(SkillAtHeroLevel(200, 5), 200);
  EXPECT_EQ(SkillAtHeroLevel(200, 6), 201);
  EXPECT_EQ(SkillAtHeroLevel(300, 50), 300);
  EXPECT_EQ(SkillAtHeroLevel(400, 50), 400);
  // The first entry of the list, 10, opens the skill once it is passed, at level 11.
  EXPECT_EQ(SkillOpenLevel(100), 11);
  EXPECT_EQ(SkillOpenLevel(400), 0);
  EXPECT_THAT(ReadIds("101||x|102"), ElementsAre(101, 102));
}

TEST(HaremRulesTest, GrowInTenths) {
  const HaremTemplateVO harem{.skillType1 = 3,
                              .skillParameter1 = 200,
                              .unlockLevel1 = 10,
                              .skillType2 = 3,
                              .skillParameter2 = 50,
                              .unlockLevel2 = 99,
                              .upperLimit = 1000,
                              .skillLiking = 100};
  // 550 holds five whole steps of 100, which is half of the upperLimit and so brings half of 200.
  // The second skill unlocks at 99 and adds nothing at 10.
  EXPECT_EQ(HaremBonus(harem, 3, 550, 10), 100);
  EXPECT_EQ(HaremBonus(harem, 3, 99, 10), 0);
  EXPECT_EQ(HaremBonus(harem, 4, 550, 10), 0);
}

}  // namespace
}  // namespace game
