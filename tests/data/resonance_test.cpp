/*
 * Takes the resonance crystal through one slot's life: cooling down, ready for a hero, then
 * filled. Tables, heroes and the crystal's answer are received first, because the baseline, the
 * slot list and the red dot are all derived from them. Moving the server clock and receiving the
 * answer that puts a hero in then change the dot.
 */
#include <gmock/gmock.h>

#include "data/resonance/resonance_crystal.h"
#include "enums/red_points.h"
#include "support/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;

using ResonanceTest = HeroStoreTest;

TEST_F(ResonanceTest, CrystalSlotsCoolDownAndThenInviteAHero) {
  // Three heroes are the baseline, and of four slots only the first is open. Prices are "kind|id|count"; the
  // third slot has two of them, of which the player can pay the second.
  using Crystal = ResonanceCrystalDataCenter;
  Tables({{"crystalConsTemplateVO", "id,heroNum,positionNum,spend\n1,3,3,2|0|50\n"},
          {"crystalPositionTemplateVO",
           "id,parameter1,parameter2,key\n1,2|0|100,,a\n2,,,\n3,8|5001|3,2|0|200,\"a,b\"\n4,,,\n"}});
  ReceiveHeroes({Hero(7, 10, 100), Hero(3, 10, 100), Hero(5, 10, 120), Hero(9, 30)});
  GC_Show_Crystal_Info_Msg info;
  info.posNum = 1;
  *info.heroKeys = {7, 3, 5};
  auto& cooling = *info.crystalPosList->emplace_back(MakeShared<CrystalPos>());
  cooling.crystalPos = 1;
  cooling.limitEndTime = Deadline::In(5000);
  Receive(info);
  EXPECT_EQ(Crystal::GetBaselineHeroData(1)->GetKey(), 5) << "the highest level first";
  // Heroes 7 and 3 are equal in level, and the lower key goes first although 7 was received
  // earlier.
  EXPECT_EQ(Crystal::GetBaselineHeroData(2)->GetKey(), 3);
  // The three baseline heroes are left out of the choice, which leaves 9.
  EXPECT_THAT(KeysOf(Crystal::GetHeroDataList(0)), ElementsAre(9));
  EXPECT_FALSE(IsDotLit(EmRedPointType::ResonanceCrystalRedPoint));
  // Moves the clock exactly to the end of the cooldown, which already counts as over.
  SetServerNow(ServerNow() + 5000);
  EXPECT_TRUE(Crystal::JudgeCanShowRedPoint());

  const auto& slots = Crystal::State().AllSlotDataList;
  ASSERT_EQ(slots.size(), 3u);
  EXPECT_EQ(slots[0]->UnlockWay().price.count, 100);
  // The first price, of kind 8, cannot be paid, so the second is offered: number 2, at 200.
  EXPECT_EQ(slots[2]->UnlockWay().number, 2);
  EXPECT_EQ(slots[2]->UnlockWay().price.count, 200);

  GC_Crystal_Hero_Operate_Msg put_in;
  put_in.crystalPosList->crystalPos = 1;
  put_in.crystalPosList->heroKey = 9;
  put_in.crystalPosList->heroCode = 30;
  Receive(put_in);
  // A hero in a slot has its level coloured.
  EXPECT_EQ(Crystal::LevelTextChangeColor("100", 9), "[88C7E7]100[-]");
  // The open slot is taken now, so nothing invites any more.
  EXPECT_FALSE(Crystal::JudgeCanShowRedPoint());
}

}  // namespace
}  // namespace game
