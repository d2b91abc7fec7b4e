/*
 * Fills six event stores through server answers, logs out, and expects the stores to be empty
 * again. The lambda held measures them all in one fixed order. It runs before and after the
 * log-out, because the second check would prove nothing about stores that had never been filled.
 */
#include "data/event_rankings/gold_list_ranking.h"
#include "data/festival_board/zillionaire_data_center.h"
#include "data/golden_eggs/golden_data_center.h"
#include "data/happy_go/happy_go.h"
#include "data/wishes/wish_events.h"
#include "support/events_test.h"

namespace game {
namespace {

using LogOutTest = EventsTest;

TEST_F(LogOutTest, NothingOfAnEventOutlivesTheLogin) {
  // The null check is a bool that becomes 1 or 0, so Each can compare it together with the list
  // sizes.
  const auto held = [] {
    return std::vector<size_t>{SpringFestivalDataCenter::State().PersonWishDataList.size(),
                               ChristmasWishDataCenter::State().PersonWishDataList.size(),
                               GoldenDataCenter::State().rewardCacheList.size(),
                               GoldListRankingDataCenter::State().awardList.size(),
                               ZillionaireDataCenter::State().AllGridData.size(),
                               HappyGoDataCenter::GetHappyGoDetail() != nullptr};
  };
  Receive<GC_Show_Role_ChristmaParty_Info_Msg>([](auto& answer) { Append(answer.christmaRewardList); });
  Receive<GC_Show_Role_Christma_Info_Msg>([](auto& answer) { Append(answer.christmaRewardList); });
  Receive<GC_Sys_Reward_Msg>([](auto& notice) {
    constexpr int32_t kOfGoldenEggs = 18;
    notice.type = kOfGoldenEggs;
    Append(notice.rewardList);
  });
  Receive<GC_Show_Caton_Award_Msg>([](auto& answer) { Append(answer.list); });
  Receive<GC_ChessPlay_Msg>([](auto& answer) { Append(answer.ChessGrildList); });
  // An empty answer is enough here, since held asks merely whether the detail exists.
  Receive<GC_Show_HappyGo_ActivityDetail_Msg>([](auto&) {});
  EXPECT_THAT(held(), testing::Each(1));
  LogOut();
  EXPECT_THAT(held(), testing::Each(0));
}

}  // namespace
}  // namespace game
