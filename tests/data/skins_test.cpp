/*
 * Checks that copies of one skin expire separately and that a hero's list shows each skin a single
 * time, whether owned or not.
 */
#include <gmock/gmock.h>

#include "data/skins/skin_data_center.h"
#include "support/heroes.h"

namespace game {
namespace {

using SkinsTest = HeroStoreTest;

TEST_F(SkinsTest, EachSkinKeepsItsOwnTimeAndIsListedOnce) {
  Tables({{"skinTemplateVO", "skinID,heroID\n1,10\n2,10\n3,20\n"}});
  ReceiveHeroes({Hero(1, 11)});
  constexpr int32_t kOwned = 0, kRemoved = 1;
  const auto change = [&](int64_t key, int32_t id, int64_t hero, int32_t status) {
    GC_Update_Skin_Info_Msg answer;
    auto& skin = *answer.skinDataList->emplace_back(MakeShared<SkinData>());
    skin.skinKey = key;
    skin.skinId = id;
    skin.heroKey = hero;
    skin.statusType = status;
    skin.limitTime = Deadline::In(60000);
    Receive(answer);
  };
  change(51, 1, 0, kOwned);
  // Copy 51 had 60 seconds, so moving the clock by 61 ends it. Copy 52 is made afterwards and gets
  // 60 seconds of its own.
  SetServerNow(ServerNow() + 61000);
  change(52, 1, 1, kOwned);
  change(53, 2, 8, kOwned);  // another hero wears it
  change(54, 2, 0, kRemoved);
  EXPECT_FALSE(SkinDataCenter::IsAvailable(51));
  EXPECT_TRUE(SkinDataCenter::IsAvailable(52));
  EXPECT_FALSE(SkinDataCenter::GetDataByKey(54));
  const auto listed = SkinDataCenter::GetSkinOnHero(1, true);
  // Skin 1 is represented by its live copy 52. Skin 2 counts as not owned, because copy 53 is on
  // hero 8 and 54 was removed.
  ASSERT_EQ(listed.size(), 2u);
  EXPECT_EQ(listed[0]->skinKey, 52);
  EXPECT_EQ(listed[1]->statusType, SkinDataCenter::kNotOwned);
}

}  // namespace
}  // namespace game
