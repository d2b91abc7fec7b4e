/*
 * Checks the store of gear pieces: merging server answers, consuming pieces, adding up what a hero
 * wears, and sorting. Detail turns short Piece values into one server answer, and Keys reduces a
 * list to its keys so that content and order are compared together. The pieces refer by code to
 * the rows loaded in the constructor, which give position, set and stars.
 */
#include <gmock/gmock.h>

#include "data/soul_gear/yuhun_data_center.h"
#include "protocol/yuhun.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::ElementsAre;

struct SoulGearTest : testing::Test, Stores {
  using Center = YuHunDataCenter;
  static constexpr int32_t kAllInfos = 1, kStrengthen = 7;  // an answer's status
  static constexpr int32_t kExpStone = 9, kUnknown = 404;   // codes of pieces
  static constexpr int32_t kPercent = 1, kFlat = 2;         // types of an attribute
  static constexpr int32_t kAttack = 1, kArmor = 2;
  static constexpr int64_t kHero = 77;
  struct Attribute {
    int32_t id = 0, type = 0, value = 0;
  };
  struct Piece {
    int64_t key;
    int32_t code = 1;
    int64_t hero = 0;
    Attribute attribute = {};
  };
  SoulGearTest() {
    // Codes 1, 2 and 3 belong to set 1, which grants attack by percentage, and code 4 to set 2,
    // which grants a flat 70. Code 404 is left out on purpose.
    LoadTables({{"SecStoneConfigureTemplateVO",
                 "id,position,typeID,starLv\n1,1,1,1\n2,2,1,3\n3,3,1,2\n4,4,2,1\n9,0,99,1\n"},
                {"SecStoneTypeTemplateVO", "ID,pro,type,value\n1,1,1,1500\n2,3,2,70\n"}});
  }
  void Detail(int32_t status, std::vector<Piece> pieces) {
    Receive<GC_Show_YuhunDetail_Msg>([&](auto& answer) {
      answer.status = status;
      answer.yuhunInfoBean = MakeShared<List<Shared<YuhunInfoBean>>>();
      for (const Piece& piece : pieces) {
        auto& bean = *answer.yuhunInfoBean->emplace_back(MakeShared<YuhunInfoBean>());
        bean.yuhunKey = piece.key;
        bean.yuhunCode = piece.code;
        bean.heroKey = piece.hero;
        // Halving makes keys 2 and 3 share the time 1, while key 1 gets 0, so sorting by time has
        // a tie to settle.
        bean.getTime = piece.key / 2;
        const auto attribute = MakeShared<AddAtt>();
        attribute->attid = piece.attribute.id;
        attribute->atttype = piece.attribute.type;
        attribute->attvalue = piece.attribute.value;
        bean.mainAddAtt = ListOf({attribute});
      }
    });
  }
  static std::vector<int64_t> Keys(const YuHunList& list) {
    std::vector<int64_t> keys;
    for (const auto& gear : list) keys.push_back(gear->Key());
    return keys;
  }
};

TEST_F(SoulGearTest, AnswersMergeConsumeAndKeepTheSellableListTrue) {
  Detail(kAllInfos, {{1}, {2}, {3, kExpStone}, {4, 1, kHero}, {5, kUnknown}});
  // The same status again adds piece 6 and keeps the earlier ones. The empty strengthening answer
  // that follows must change nothing.
  Detail(kAllInfos, {{6}});
  Detail(kStrengthen, {});
  // Piece 3 is an experience stone, 4 is worn and 5 has an unknown code, so none of them can be
  // sold.
  EXPECT_THAT(Keys(Center::GetAllCanSellYuHunList()), ElementsAre(1, 2, 6));
  Detail(kStrengthen, {{1}, {2}, {3, kExpStone}});  // the first has consumed the others
  EXPECT_EQ(Center::GetExpYuHunCount(), 0);
  // The arguments are a count and a value: one element, 6.
  Receive<GC_Yuhun_Exchange_Msg>([](auto& answer) { answer.yuHunIdList = MakeShared<List<int64_t>>(1, 6); });
  EXPECT_THAT(Keys(Center::GetAllCanSellYuHunList()), ElementsAre(1));
  EXPECT_THAT(Keys(Center::GetNormalYuhunDatas()), ElementsAre(1, 4));
}

TEST_F(SoulGearTest, ASetCountsOnceFromTwoPiecesAndPercentagesRaiseFlatValues) {
  Detail(kAllInfos, {{1, 1, kHero, {kAttack, kFlat, 1000}},
                     {2, 2, kHero, {kArmor, kPercent, 500}},
                     {3, 3, kHero},
                     {4, 4, kHero}});
  // Three pieces of set 1 grant its 1500 once, which is 15 percent, and 1000 becomes 1150. Armor
  // has 5 percent of nothing, and set 2 has a single piece, too few for its bonus.
  const HeroYuHunData totals = TotalsOfWornYuHun(Center::GetHeroYuHunDic(kHero));
  EXPECT_EQ(std::tuple(totals.attack, totals.armor, totals.hp), std::tuple(1150, 0, 0));
}

TEST_F(SoulGearTest, EachOrderHasItsKeys) {
  Detail(kAllInfos,
         {{1, 1, 0, {kAttack, kPercent, 9}}, {2, 2, 0, {kAttack, kFlat, 1}}, {3, 3, 0, {kAttack, kFlat, 5}}});
  // Pieces 1, 2 and 3 have 1, 3 and 2 stars. Sorting by attack looks at flat values, so the
  // percentage of piece 1 comes last there and first under AttackAddition.
  const std::pair<YuhunSortType, std::vector<int64_t>> orders[] = {
      {YuhunSortType::YuhunSortType_StarDown, {2, 3, 1}},
      {YuhunSortType{44}, {1, 3, 2}},  // an unknown one: by stars, the fewest first
      {YuhunSortType::YuhunSortType_GainTime, {2, 3, 1}},
      {YuhunSortType::YuhunSortType_Attack, {3, 2, 1}},
      {YuhunSortType::YuhunSortType_AttackAddition, {1, 2, 3}}};
  for (const auto& [order, keys] : orders)
    EXPECT_EQ(Keys(Center::FilterAndSort({}, order)), keys) << static_cast<int>(order);
}

}  // namespace
}  // namespace game
