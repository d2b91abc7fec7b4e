/*
 * Checks that letter rewards arriving before the letter itself do not count, and that the same
 * answer does once the letter is there.
 */
#include <gmock/gmock.h>

#include "data/letters/letter_data_center.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

struct LettersTest : testing::Test, Stores {
  LettersTest() {
    LoadTables({});
    LoadRole();
  }
};

TEST_F(LettersTest, ALettersRewardsWaitForTheLetter) {
  const auto claim = [&] {
    Receive<GC_Letter_GetReward_Msg>([](auto& answer) {
      for (const int32_t status : {2, 1, 0})  // collected, ready, not yet
        answer.LetterRewardBean->emplace_back(MakeShared<LetterRewardBean>())->status = status;
    });
    return std::pair(LetterDataCenter::DaysReached(), LetterDataCenter::RewardDotState());
  };
  EXPECT_EQ(claim(), std::pair(0, -1));
  Receive<GC_Show_LetterInfo_Msg>([](auto&) {});
  // The collected and the ready reward make two days reached; the one not yet due is left out.
  EXPECT_EQ(claim(), std::pair(2, 1));
}

}  // namespace
}  // namespace game
