/*
 * Checks the ladders of rewards for wishes in three stores: the wishing well, the Christmas wish
 * and the spring festival. The well orders its steps, finds the one in progress and works out its
 * target from a table. The other two apply a claim to a single step of the ladder that the message
 * names. Tests send the lists first, as a claim can only change a step that is already there.
 */
#include "data/wishes/wish_events.h"
#include "data_types/ChristmasWishCrossServerUpdate.h"
#include "support/events_test.h"

namespace game {
namespace {

using IdsAndStates = std::vector<std::pair<int32_t, int32_t>>;  // 0: not yet, 1: reached, 2: claimed

using WishesTest = EventsTest;

TEST_F(WishesTest, AWishLadderIsOrderedAndItsRangesAreHalfOpen) {
  using Well = WishingWellDataCenter;
  // The targets are running totals. Step 2 is the only one with a second item to show.
  LoadTables({{"treviJackpotTemplateVO", "id,TargetNum,showType2,showNum2\n1,10,0,0\n2,30,1,5\n3,60,0,0\n"}});
  // Type 1 is the player's own ladder; any other is that of all players.
  const auto send = [&](int32_t type, int64_t wishes, const IdsAndStates& steps) {
    // Both counts get the same number, so that only the type decides which ladder is changed.
    Receive<GC_Show_TreviInfo_List_Msg>([&](auto& answer) {
      answer.type = type;
      answer.personalTreviNum = wishes;
      answer.globalTreviNum = wishes;
      for (const auto& step : steps) {
        TreviRewardBean& sent = Append(answer.treviRewardBean);
        std::tie(sent.treviRewardId, sent.status) = step;
      }
    });
  };
  EXPECT_FALSE(Well::GetPersonCurrentProgressData());
  EXPECT_EQ(Well::GetShowItemIndex(), -1);
  // The steps come out of order and have to be sorted. Ten wishes complete step 1 exactly, so step
  // 2 is in progress, and its own target is 30 - 10 = 20.
  send(1, 10, {{3, 0}, {1, 1}, {2, 0}});
  const auto step = Well::GetPersonCurrentProgressData();
  EXPECT_EQ(std::tuple(step->RewardId(), step->GetTargetProgressNum(), step->rewardList->size()),
            std::tuple(2, 20, 1u));
  EXPECT_EQ(Well::GetShowItemIndex(), 1);

  // Here the target is the full total: 59 is still in the range from 30 up to 60.
  send(2, 59, {{1, 2}, {2, 2}, {3, 0}});
  EXPECT_EQ(Well::GetAllServerWishCurrentTargetNum(), 60);
  // Sixty lies outside that range, so no target is left, but the last step remains the current
  // one. The steps sent before are kept although this message has none.
  send(3, 60, {});
  EXPECT_EQ(Well::GetAllServerWishCurrentTargetNum(), 0);
  EXPECT_TRUE(Well::GetAllServerCurrentProgressData()->IsLastProgress);

  send(1, 99, {{1, 1}, {2, 1}, {3, 2}});
  EXPECT_TRUE(Well::IsPersonWishReached() && Well::IsPersonLastAwardClaimed());
  EXPECT_EQ(Well::GetShowItemIndex(), 1);
  // Step 8 is not in the table.
  send(1, 99, {{1, 2}, {8, 2}});
  EXPECT_EQ(Well::GetShowItemIndex(), 1);
  EXPECT_EQ(Well::GetPersonCurrentProgressData()->GetTargetProgressNum(), 0) << "a step without a row";
}

TEST_F(WishesTest, AFestivalClaimChangesOneStepOfItsOwnLadder) {
  using Christmas = ChristmasWishDataCenter;
  constexpr int32_t kOwn = 1, kAllTowns = 2;  // whose ladder it is
  const auto one_step = [](auto& answer) { Append(answer.christmaRewardList).rewardId = 1; };
  // The values are copied into the returned function, because the parameters are gone when it is
  // called.
  const auto claim = [](int32_t type, int32_t id) {
    return [=](auto& answer) {
      answer.type = type;
      answer.rewardId = id;
      answer.rewardState = 1;
    };
  };
  Receive<GC_Show_Role_Christma_Info_Msg>(one_step);
  Receive<GC_Show_Server_Christma_Info_Msg>([&](auto& answer) {
    one_step(answer);
    // The ranks are sent in reverse, and the first of the stored list must still be rank 1.
    for (const int32_t rank : {2, 1}) Append(answer.christmaRankList).rank = rank;
  });
  Receive<GC_Show_Role_ChristmaParty_Info_Msg>(one_step);
  EXPECT_EQ(Christmas::State().CrossServerWishRankList.front()->rank, 1);

  // Drops what the lists above have published, so that the loop sees its own claims only.
  TakePublished(EmDataType::ChristmasWishCrossServerUpdate);
  // Step 5 is not on the ladder, so claiming it publishes nothing.
  for (const int32_t id : {5, 1}) {
    Receive<GC_Fecth_Christma_Reward_Msg>(claim(kAllTowns, id));
    EXPECT_EQ(TakePublished(EmDataType::ChristmasWishCrossServerUpdate), id == 1);
  }
  EXPECT_TRUE(Christmas::IsLastAwardReached(Christmas::State().CrossServerWishDataList));
  // Both ladders hold a step 1, but only that of all towns was claimed.
  EXPECT_FALSE(Christmas::IsLastAwardReached(Christmas::State().PersonWishDataList));
  // The party has its own store, where state 1 means reached and not yet claimed.
  Receive<GC_Fecth_ChristmaParty_Reward_Msg>(claim(kOwn, 1));
  EXPECT_TRUE(SpringFestivalDataCenter::IsPersonWishReached());
  EXPECT_FALSE(SpringFestivalDataCenter::IsPersonLastAwardClaimed()) << "here it has to be claimed";
}

}  // namespace
}  // namespace game
