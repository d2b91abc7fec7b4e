/*
 * Checks which gift bags a hall member can claim, which icon belongs to a membership state, and
 * that logging out clears the rewards. The table is loaded before the member's message arrives,
 * since the bags are built from both.
 */
#include <gmock/gmock.h>

#include "data/hall/blue_diamond.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

// The gifts for members of the game hall: two daily ones, one for growth, one of an unknown type and the
// welcome gift.
struct HallTest : testing::Test, Stores {
  HallTest() {
    LoadTables(
        {{"qqPrivilegeTemplateVO", "id,rewardType,lvl,sort\n1,2,4,2\n2,2,3,1\n3,5,0,0\n4,9,0,0\n5,1,0,0\n"}});
    LoadRole();
  }
};

TEST_F(HallTest, OnlyTheDailyBagOfTheMembersLevelCanBeClaimed) {
  using Blue = BlueDiamondPrivileDataCenter;
  Receive<GC_Show_Blue_Diamond_Info_Msg>([](auto& answer) {
    answer.dailyGift = answer.guideGift = 1;
    answer.showBuleVipLevel = 4;
  });
  ASSERT_EQ(Blue::DailyGiftbagData().size(), 2);
  // The bags follow `sort`, not id: row 2 of level 3 comes first. The member has level 4, and a
  // bag of a lower level is missed rather than claimable.
  EXPECT_EQ(Blue::DailyGiftbagData()[0]->bag_State, BD_GIFTBAG_STATUS::MISS);
  EXPECT_EQ(Blue::DailyGiftbagData()[1]->bag_State, BD_GIFTBAG_STATUS::RECEIVE);
  EXPECT_EQ(Blue::GrowthGiftbagData().at(0)->bag_State, BD_GIFTBAG_STATUS::MISS);
  EXPECT_EQ(Blue::State().giftbagCount, 2);
  constexpr auto kLuxuryYear = static_cast<int32_t>(BLUE_DIAMOND_TYPE::LUXURY_YEAR),
                 kRunOut = static_cast<int32_t>(BLUE_DIAMOND_TYPE::NORMAL_OVERDUE), kUnknown = 133;
  constexpr int32_t kLevel = 3;
  // A state that has run out still has an icon, but an unknown one gives 0, and neither counts as
  // yearly.
  for (const auto& [state, icon, yearly] :
       {std::tuple(kLuxuryYear, 9095221, true), {kRunOut, 9095212, false}, {kUnknown, 0, false}}) {
    const BlueDiamondShowData icons = Blue::GetBlueDiamondShowIconIds(state, kLevel);
    EXPECT_EQ(std::pair(icons.blueDiamondIconId, icons.IsHaveBlueDiamondYear()), std::pair(icon, yearly));
  }
  LogOut();
  // Two bags were still unclaimed before the logout.
  EXPECT_FALSE(Blue::IsHaveGiftbagReward());
}

}  // namespace
}  // namespace game
