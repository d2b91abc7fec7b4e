/*
 * Follows items, fragments and equipment from server messages into the bag and on to the counts,
 * orders, comparisons and red dots drawn from it. The fixture loads its tables and a role; Stack
 * and Piece then each send one change, and the tests read the bag's static functions. Items are
 * matched by key alone, equipment by key and wearer together, which explains most of the
 * differences between the two. The last test leaves the bag aside and checks the row lookups
 * against a replaced table.
 */
#include <gmock/gmock.h>

#include "data/bag/bag_data_center.h"
#include "data/dots/dots.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_util.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "support/stores.h"
#include "support/tables.h"
#include "tables/by_column.h"

namespace game {
namespace {

// Kinds of goods, as EItemType.
constexpr int32_t kItem = 8, kEquipment = 9, kFriendship = 43, kAllStarScore = 47;

struct BagTest : testing::Test, Stores {
  using Bag = BagDataCenter;
  BagTest() {
    // Item 2 sorts before item 1, and ids such as 99 and 404 are left out on purpose. Equipment 11
    // has more attack than 12 and 13 but a lower grade. The fragments 1100 and 1200 need 5 and 9
    // pieces to compose.
    LoadTables({{"ItemTemplateVO", "itmeID,type,sort\n1,8,2\n2,8,1\n3,12,3\n"},
                {"EquipTemplateVO",
                 "equipID,equipType,grade,attack,stack,evolveID\n11,1,1,5,0,12\n12,1,2,1,0,0\n13,1,2,2,0,0\n"
                 "1100,0,1,0,5,0\n1200,0,2,0,9,0\n"}});
    LoadRole();
  }
  // The status belongs to the stack here, while Piece sets one for the whole message. A got of 0
  // stands for a change that tells no time.
  void Stack(int32_t status, int64_t key, int32_t id, int32_t count, int32_t bag = Bag::Item,
             int64_t got = 0) {
    Receive<GC_UpDate_ItemBagInfo_List_Msg>([=](auto& answer) {
      answer.bagType = bag;
      auto& stack = *answer.updateItemBagList->emplace_back(MakeShared<ItemBagInfo>());
      stack.statusType = status;
      stack.key = key;
      stack.itemId = id;
      stack.count = count;
      stack.getTime = got;
    });
  }
  void Piece(int32_t status, int64_t key, int32_t id, int64_t hero, int32_t count) {
    Receive<GC_UpDate_EquipBagInfo_List_Msg>([=](auto& answer) {
      answer.statusType = status;
      auto& piece = *answer.updateEquipBagList->emplace_back(MakeShared<EquipBagInfo>());
      piece.key = key;
      piece.equipId = id;
      piece.heroKey = hero;
      piece.count = count;
    });
  }
  // Writes id and count in list order, so one comparison covers the content and the sorting.
  static std::string Items() {
    std::string text;
    for (const auto& item : Bag::GetItemsInBag())
      text += Join(item->itemBagInfo->itemId, "x", item->itemBagInfo->count, " ");
    return text;
  }
};

TEST_F(BagTest, ItemChangesFollowTheirStatusAndKeepTheOrder) {
  constexpr int kNoStatus = 7;
  // The change's status, the stack's key, item and count, and then the bag.
  const std::tuple<int, int, int, int, std::string> steps[] = {
      {Bag::UpdateModify, 1, 1, 5, ""},
      {Bag::UpdateAdd, 9, 99, 1, "99x1 "},
      {Bag::UpdateAdd, 1, 1, 5, "1x5 99x1 "},
      {Bag::UpdateAdd, 2, 2, 7, "2x7 1x5 99x1 "},
      {Bag::UpdateAdd, 1, 1, 6, "2x7 1x5 1x6 99x1 "},
      {Bag::UpdateModify, 1, 1, 4, "2x7 1x4 1x4 99x1 "},
      {Bag::UpdateModify, 2, 2, 0, "2x0 1x4 1x4 99x1 "},
      {kNoStatus, 2, 2, 3, "2x0 1x4 1x4 99x1 "},
      {Bag::UpdateDelete, 1, 0, 0, "2x0 99x1 "},
  };
  for (const auto& [status, key, id, count, expected] : steps) {
    Stack(status, key, id, count);
    EXPECT_EQ(Items(), expected);
  }
}

TEST_F(BagTest, WhatIsAddedKeepsTheRestFresh) {
  const auto got = [] { return Bag::GetItemByID(1)->itemBagInfo->getTime; };
  Stack(Bag::UpdateAdd, 1, 1, 5, Bag::Item, 100);
  Stack(Bag::UpdateModify, 1, 1, 6, Bag::Item, 200);
  EXPECT_EQ(got(), 200);
  Stack(Bag::UpdateModify, 1, 1, 4);  // which tells no time
  EXPECT_EQ(got(), 200);
}

TEST_F(BagTest, CountsFollowEveryChangeAndPassThirtyTwoBits) {
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, 1), 0);
  Stack(Bag::UpdateAdd, 1, 1, 2'000'000'000);
  Stack(Bag::UpdateAdd, 2, 1, 2'000'000'000);
  // The sum of two stacks exceeds 2,147,483,647, the most a signed 32-bit number holds, so the
  // count has to be added up in 64 bits.
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, 1), 4'000'000'000);
  Stack(Bag::UpdateModify, 2, 1, 1);
  EXPECT_EQ(GetCommonItemInfo(kItem, 1, "", true).ownCount, 2'000'000'001);
  LogOut();
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, 1), 0);
}

TEST_F(BagTest, EachViewCountsItsOwnKinds) {
  RoleDataCenter::Resources().allstarScore = 7;
  RoleDataCenter::Resources().friendship = 3;
  Stack(Bag::UpdateAdd, 1, 1100, 4, Bag::Fragment);
  EXPECT_EQ(ShopUtil::GetCostOwnNum(kAllStarScore, 0), 7);
  // The score is a resource of the role: the view of costs reads it there, while the view of items
  // finds none.
  EXPECT_EQ(ShopUtil::GetItemNum(kAllStarScore, 0), 0);
  EXPECT_EQ(ShopUtil::GetCostOwnNum(kFriendship, 0), 3);
  // Fragments are asked for as equipment, although they lie in a bag of their own.
  EXPECT_EQ(ShopUtil::GetItemNum(kEquipment, 1100), 4);
}

TEST_F(BagTest, FragmentsThatComposeComeFirst) {
  Stack(Bag::UpdateAdd, 1, 1200, 8, Bag::Fragment);
  Stack(Bag::UpdateAdd, 2, 1100, 4, Bag::Fragment);
  // Neither can be composed yet, with 8 of 9 and 4 of 5, and the one of grade 2 leads. The fifth
  // piece then puts 1100 in front despite its lower grade.
  EXPECT_EQ(Bag::GetFragmentInBag().front()->Key(), 1);
  Stack(Bag::UpdateModify, 2, 1100, 5, Bag::Fragment);
  EXPECT_EQ(Bag::GetFragmentInBag().front()->Key(), 2);
}

TEST_F(BagTest, EquipmentIsKnownByKeyAndWearer) {
  Piece(Bag::UpdateAdd, 1, 11, 0, 3);
  // No entry has key 1 and wearer 50, so this change creates one beside the three unworn pieces.
  // Equipment 404 has no row and is not kept, which leaves two entries.
  Piece(Bag::UpdateModify, 1, 11, 50, 1);
  Piece(Bag::UpdateAdd, 2, 404, 0, 1);
  ASSERT_EQ(Bag::GetEquipsInBag().size(), 2u);
  Piece(Bag::UpdateAdd, 1, 11, 0, 4);
  // The unworn entry goes from 3 to 4, not to 7, and the worn piece makes 5.
  EXPECT_EQ(Bag::GetEquipNumById(11), 5) << "an add only writes the count";
  // Unlike an item, equipment with count 0 leaves the bag, so key 1 now finds the worn piece.
  Piece(Bag::UpdateModify, 1, 11, 0, 0);
  EXPECT_EQ(Bag::GetEquipByKey(1), Bag::GetEquipsOnHero(50)[0]);
  // Nobody with key 51 wears it, so nothing is deleted.
  Piece(Bag::UpdateDelete, 1, 11, 51, 1);
  EXPECT_EQ(Bag::GetEquipNumById(11), 1);
  Piece(Bag::UpdateDelete, 1, 11, 50, 1);
  EXPECT_FALSE(Bag::GetEquipByKey(1));
}

TEST_F(BagTest, OnlyAnUnwornPieceOfHigherGradeOrPowerIsStronger) {
  Piece(Bag::UpdateAdd, 1, 12, 50, 1);
  Piece(Bag::UpdateAdd, 2, 11, 0, 1);
  Piece(Bag::UpdateAdd, 3, 12, 0, 1);
  Piece(Bag::UpdateAdd, 4, 13, 51, 1);
  // Piece 2 has attack 5 against 1 but a lower grade, piece 3 is equal, and 4 is worn by another
  // hero. For hero 52, who wears nothing, both unworn pieces are an improvement.
  EXPECT_FALSE(Bag::LeadOfStrongEquip(1, 50));
  EXPECT_EQ(Bag::GetStrongEquipsInHeroPosition(1, 52).size(), 2u);
  Piece(Bag::UpdateAdd, 5, 13, 0, 1);
  EXPECT_TRUE(Bag::LeadOfStrongEquip(1, 50));
  EXPECT_THAT(Bag::GetStrongEquipsInHeroPosition(1, 50), testing::ElementsAre(Bag::GetEquipByKey(5)));
}

TEST_F(BagTest, ANewGiftAndThreePiecesLightTheirDots) {
  Stack(Bag::UpdateAdd, 1, 1, 1);
  Piece(Bag::UpdateAdd, 1, 11, 0, 2);
  // The dots are read after a frame has passed, both here and after the second pair of changes.
  Frame();
  const EmRedPointType dots[] = {EmRedPointType::MainCityBag, EmRedPointType::UIBagPanelTab0,
                                 EmRedPointType::EquipmentCanComposite};
  EXPECT_EQ(std::ranges::count_if(dots, IsDotLit), 0);
  // Item 3 is of type 12, unlike the plain item before it, and the third copy of equipment 11
  // completes what a composition takes.
  Stack(Bag::UpdateAdd, 2, 3, 1);
  Piece(Bag::UpdateModify, 1, 11, 0, 3);
  Frame();
  EXPECT_EQ(std::ranges::count_if(dots, IsDotLit), 3);
}

TEST_F(BagTest, RowsAreFoundByAnyColumnsOfTheLatestTable) {
  using Row = EquipTemplateVO;
  // The extra parentheses keep the macro from splitting its arguments at the comma between the
  // columns. Rows 12 and 13 both match, and the first in the table is returned.
  EXPECT_EQ((FirstBy<&Row::equipType, &Row::grade>(1, 2)->equipID), 12);
  EXPECT_EQ(AllBy<&Row::grade>(2).size(), 3u);
  LoadTables({{"EquipTemplateVO", "equipID,equipType,grade\n7,1,2\n"}});
  // The same lookup has already run on the old table, so an index kept from then would still give
  // 12.
  EXPECT_EQ((FirstBy<&Row::equipType, &Row::grade>(1, 2)->equipID), 7);
  EXPECT_FALSE(FirstBy<&Row::grade>(3));
}

}  // namespace
}  // namespace game
