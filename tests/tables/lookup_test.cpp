/*
 * Looks up single rows, lists and computed values through StaticDataCenter after loading small
 * tables for the purpose. Where an answer depends on the player, such as his level, his language
 * or a random draw, it comes from a Player registered as the lookup context. That object must be
 * alive during the lookup, and changing its fields changes the answer without a new load.
 */
#include <gmock/gmock.h>

#include "support/log.h"
#include "support/tables.h"
#include "tables/lookup_context.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/functions.h"
#include "tables/rows/images.h"
#include "tables/rows/mine_raids.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Player : LookupContext {
  Player() { SetLookupContext(this); }
  ~Player() override { SetLookupContext(nullptr); }
  int32_t LevelId() const override { return 101; }
  int32_t RoleLevel() const override { return level; }
  std::vector<NewFunctionTemplateVO> OtherOpenings(int32_t from) const override {
    return {{.openLv = from + 10, .banList = 1}};
  }
  // Keeps the upper end it was asked for in "most", so that a test can see it, and returns the
  // value set beforehand.
  int32_t Draw(int32_t end) override {
    most = end;
    return drawn;
  }
  std::string Language() const override { return language; }

  int32_t level = 10, drawn = 0, most = 0;
  std::string language;
};

TEST(ConstantsTest, SetTheGamesUnits) {
  // LoadTables brings constants with default values itself: chance is 10000, so 2500 gives 0.25.
  LoadTables({});
  EXPECT_EQ(StaticDataCenter::GetPercent(2500), 0.25f);
  // Multiplied by the reciprocal, which is not quite a division.
  EXPECT_EQ(StaticDataCenter::GetTime(1500), 1.5000001f);
  EXPECT_EQ(StaticDataCenter::GetFrameTime(45), 1.5000001f);
  EXPECT_THAT(StaticDataCenter::GetFrameTime(std::array<int32_t, 2>{0, 45}), ElementsAre(0, 1.5000001f));
  // -1.5 is cut towards zero; rounding down would give -2.
  EXPECT_EQ(StaticDataCenter::GetMana(-15000), -1);
  EXPECT_EQ(StaticDataCenter::GetMana10000(3), 30000);

  LoadTables({{"constantTemplateVO", "id,chance,maxFormationSize\n1,100,4\n"}});
  EXPECT_EQ(StaticDataCenter::GetPercent(2500), 25);
  EXPECT_EQ(StaticDataCenter::maxFormationSize(), 4);
  LoadTables({});
  EXPECT_EQ(StaticDataCenter::GetConstVO()->chance, 10000);
  EXPECT_EQ(StaticDataCenter::maxFormationSize(), 0);
}

TEST(LookupTest, LocksTowersByLevel) {
  Player player;
  LoadTables(
      {{"BattleTowerTemplateVO", "ID,levelID,towerID,openArgument\n1,102,5,99\n2,101,5,10\n3,101,5,50\n"}});
  // Row 2 counts, being the first for tower 5 in the player's level 101. It asks for role level
  // 10, which he has, and 0 means not locked.
  EXPECT_EQ(StaticDataCenter::TowerLockedUntil(5), 0);
  player.level = 9;
  EXPECT_EQ(StaticDataCenter::TowerLockedUntil(5), 10);
  EXPECT_EQ(StaticDataCenter::TowerLockedUntil(6), 0);
}

TEST(LookupTest, DrawsCardsByWeight) {
  Player player;
  LoadTables({{"CardTemplateVO", "ID,weight\n"}});
  EXPECT_EQ(StaticDataCenter::GetRandomCardIDByWeight(), 0);
  LoadTables({{"CardTemplateVO", "ID,weight\n4,0\n5,0\n"}});
  player.most = -1;
  // With a total weight of 0 the first card is taken and Draw is not called.
  EXPECT_EQ(StaticDataCenter::GetRandomCardIDByWeight(), 4);
  EXPECT_EQ(player.most, -1);  // there is nothing to draw from
  LoadTables({{"CardTemplateVO", "ID,weight\n1,5\n2,0\n3,3\n"}});
  std::vector<int32_t> cards;
  // The weights add up to 8, which is the end given to Draw: 0 to 4 fall to card 1, 5 to 7 to card
  // 3, and card 2 with its weight of 0 has no share.
  for (player.drawn = 0; player.drawn < 8; ++player.drawn) {
    cards.push_back(StaticDataCenter::GetRandomCardIDByWeight());
  }
  EXPECT_EQ(player.most, 8);
  EXPECT_THAT(cards, ElementsAre(1, 1, 1, 1, 1, 3, 3, 3));
}

TEST(LookupTest, TakesThePictureOfTheLanguage) {
  Player player;
  LoadTables({{"IconImageData", "imageID,imageName\n1,plain\n2,korean\n"},
              {"multiLanguageIconTemplateVO", "ID,Korean\n1,2\n"}});
  EXPECT_EQ(StaticDataCenter::GetIconImageData(1)->imageName, "plain");
  player.language = "Korean";
  EXPECT_EQ(StaticDataCenter::GetIconImageData(1)->imageName, "korean");
  LoggedLines log;
  // Ids of 0 and below fail quietly; a positive id without a row is logged.
  EXPECT_FALSE(StaticDataCenter::GetIconImageData(-1));
  EXPECT_FALSE(StaticDataCenter::GetIconImageData(0));
  EXPECT_THAT(log.Take(), IsEmpty());
  EXPECT_FALSE(StaticDataCenter::GetIconImageData(5));
  EXPECT_THAT(log.Take(), ElementsAre("GetIconImageData: image is not existed. imageId=5"));
}

TEST(LookupTest, ListsWhatOpensNext) {
  Player player;
  LoadTables({{"NewFunctionTemplateVO", "ID,openLv,banList\n1,30,1\n2,9,1\n3,10,1\n128,11,1\n5,12,0\n"}});
  std::vector<int32_t> levels;
  const auto next = StaticDataCenter::GetNewFunctionOpenData(10, 5);
  for (const auto& row : next) levels.push_back(row.openLv);
  // 10 and 30 come from the table and 20 from the player's OtherOpenings, sorted together. Level 9
  // is below 10, row 5 has banList 0, and row 128 is left out too, although its level and banList
  // would fit.
  EXPECT_THAT(levels, ElementsAre(10, 20, 30));
  EXPECT_EQ(StaticDataCenter::GetNewFunctionOpenData(10, 1).size(), 1);
  EXPECT_THAT(StaticDataCenter::GetNewFunctionOpenData(10, 0), IsEmpty());
}

TEST(LookupTest, SearchesInFileOrder) {
  LoadTables({{"mineTemplateVO", "ID,areaid,tab\n9,1,2\n4,1,2\n5,1,3\n6,2,7\n"},
              {"VipTemplateVO", "vipLv,iconId\n1,0\n2,0\n3,8\n"},
              {"VipPrivilegeTemplateVO", "ID,vipLv,mammon\n1,0,1\n2,1,2\n3,2,2\n4,3,5\n"},
              {"SuitTemplateVO", "id,equipid1,equipid4\n1,50,51\n2,51,52\n"},
              {"ClubLevelTemplateVO", "levelID,awardWinType2,awardWinID2,awardWinNum2\n3,8,1001,5\n"}});
  const auto mines = StaticDataCenter::GetMineDataByPageAndArea(2, 1);
  ASSERT_EQ(mines.size(), 2);
  // The file has 9 before 4, yet the mine with the lower id comes first.
  EXPECT_EQ(mines[0]->ID, 4);
  EXPECT_EQ(StaticDataCenter::GetMinePageCount(1), 3);
  EXPECT_EQ(StaticDataCenter::GetMinePageCount(3), 0);
  EXPECT_EQ(StaticDataCenter::GetNextVipWithIcon(0)->iconId, 8);
  EXPECT_FALSE(StaticDataCenter::GetNextVipWithIcon(3));
  // Level 2 has the same mammon as level 1, so the answer is level 3.
  EXPECT_EQ(StaticDataCenter::GetNextVipWithMoreBets(1)->vipLv, 3);
  EXPECT_TRUE(StaticDataCenter::GetSuitTempByEquipID(51));
  // The club dungeon lists all three places, also empty ones.
  EXPECT_THAT(StaticDataCenter::GetOneLevelRewardData(3)[1],
              ElementsAre(Reward(), Reward{8, 1001, 5}, Reward()));
  // An unknown level still has an entry at index 1, but without rewards.
  EXPECT_THAT(StaticDataCenter::GetOneLevelRewardData(4)[1], IsEmpty());
  LoggedLines log;
  EXPECT_FALSE(StaticDataCenter::GetBattleResetTemplate(1, 4));
  EXPECT_THAT(log.Take(), ElementsAre("BattleResetTemplateVO battleType = 1, resetTimes = 4 is no found"));
}

TEST(LookupTest, KnowsTheSkinsOfWidgets) {
  EXPECT_FALSE(StaticDataCenter::GetUISkinInfo(3));
  StaticDataCenter::LoadUISkinInfoDone(
      R"([{"imageID": 3, "atlasName": "Main", "spriteName": "a", "assetPath": "p"}, {"imageID": 3, "spriteName": "b"}])");
  // Text that cannot be read leaves the earlier skins in place. Of the two entries for image 3 the
  // first counts.
  for (const auto* broken : {"", "[{", "[{\"imageID\": \"x\"}]", "[1]"})
    StaticDataCenter::LoadUISkinInfoDone(broken);
  EXPECT_EQ(StaticDataCenter::GetUISkinInfo(3)->spriteName, "a");
}

}  // namespace
}  // namespace game
