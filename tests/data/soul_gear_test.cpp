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
  struct Piece {
    int64_t key;
    int32_t code = 1;
    int64_t hero = 0;
    std::array<int32_t, 3> attribute = {};
  };
  SoulGearTest() {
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
        std::tie(bean.yuhunKey, bean.yuhunCode, bean.heroKey, bean.getTime) =
            std::tuple(piece.key, piece.code, piece.hero, piece.key / 2);
        const auto attribute = MakeShared<AddAtt>();
        std::tie(attribute->attid, attribute->atttype, attribute->attvalue) = std::tuple_cat(piece.attribute);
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
  Detail(1, {{1}, {2}, {3, 9}, {4, 1, 77}, {5, 404}});
  Detail(1, {{6}});
  Detail(7, {});
  EXPECT_THAT(Keys(Center::GetAllCanSellYuHunList()), ElementsAre(1, 2, 6));
  Detail(7, {{1}, {2}, {3, 9}});
  EXPECT_EQ(Center::GetExpYuHunCount(), 0);
  Receive<GC_Yuhun_Exchange_Msg>([](auto& answer) { answer.yuHunIdList = MakeShared<List<int64_t>>(1, 6); });
  EXPECT_THAT(Keys(Center::GetAllCanSellYuHunList()), ElementsAre(1));
  EXPECT_THAT(Keys(Center::GetNormalYuhunDatas()), ElementsAre(1, 4));
}

TEST_F(SoulGearTest, ASetCountsOnceFromTwoPiecesAndPercentagesRaiseFlatValues) {
  Detail(1, {{1, 1, 77, {1, 2, 1000}}, {2, 2, 77, {2, 1, 500}}, {3, 3, 77}, {4, 4, 77}});
  const HeroYuHunData totals = GetGetHeroYuHunDataByHeroKey(Center::GetHeroYuHunDic(77));
  EXPECT_EQ(std::tuple(totals.attack, totals.fangYu, totals.hp), std::tuple(1150, 0, 0));
}

TEST_F(SoulGearTest, EachOrderHasItsKeys) {
  Detail(1, {{1, 1, 0, {1, 1, 9}}, {2, 2, 0, {1, 2, 1}}, {3, 3, 0, {1, 2, 5}}});
  const std::pair<YuhunSortType, std::vector<int64_t>> orders[] = {
      {YuhunSortType::YuhunSortType_StarDown, {2, 3, 1}},
      {YuhunSortType{44}, {1, 3, 2}},
      {YuhunSortType::YuhunSortType_GainTime, {2, 3, 1}},
      {YuhunSortType::YuhunSortType_Attack, {3, 2, 1}},
      {YuhunSortType::YuhunSortType_AttackAddition, {1, 2, 3}}};
  for (const auto& [order, keys] : orders)
    EXPECT_EQ(Keys(Center::FilterAndSort({}, order)), keys) << static_cast<int>(order);
}

}  // namespace
}  // namespace game
