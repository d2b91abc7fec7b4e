/*
 * Checks how the reward stores turn server answers into day counts, claim states and red dots.
 * Most tests have the same shape: the fixture loads small tables and a role, an answer is
 * received, and static getters or dots are read. Requests are collected instead of sent, and
 * taking them empties the collection, so a test takes them once beforehand to ignore earlier
 * traffic. Logging out is expected to clear what the stores hold.
 */
#include <gmock/gmock.h>

#include "data/activities/new_reach.h"
#include "data/activities/online_reward.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/city_dots.h"
#include "data/dots/dots.h"
#include "data/growth_tasks/growth_task_data_center.h"
#include "data/hall/blue_diamond.h"
#include "data/letters/letter_data_center.h"
#include "data/privileges/funds.h"
#include "data/sign_in/sign_in_logic.h"
#include "protocol/newguide.h"
#include "protocol/system.h"
#include "shell/texts.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct RewardStores : testing::Test, Stores {
  RewardStores() {
    // The rows are the least that the tests need. Round 2 of the sign-in starts at day 8, the
    // online reward's first entry lacks a count, and the fund has a first and a third milestone
    // but no second.
    LoadTables(
        {{"Days7CheckinsTemplateVO", "ID,roundGroup\n8,2\n10,2\n"},
         {"timeRewardTemplateVO", "ID,TimeReward\n1,\"8,201|2,2,5\"\n"},
         {"GrowthFundTemplateVO", "ID,receiveLv1,goldIngot1,receiveLv3,goldIngot3\n1,10,100,30,300\n"},
         {"GrowupTaskTemplateVO", "id,missionDays\n1,1\n2,3\n"},
         {"qqPrivilegeTemplateVO", "id,rewardType,lvl,sort\n1,2,4,2\n2,2,3,1\n3,5,0,0\n4,9,0,0\n5,1,0,0\n"}});
    LoadRole();
  }

  static Shared<SignInInfo> Track(int32_t type, int32_t progress, int32_t status) {
    auto track = MakeShared<SignInInfo>();
    std::tie(track->type, track->progress, track->status) = std::tuple(type, progress, status);
    return track;
  }
  // The answer carries the whole list, so tracks that are not named here are gone afterwards.
  void ShowTracks(std::initializer_list<Shared<SignInInfo>> tracks) {
    Receive<GC_Show_SignIn_Msg>([&](auto& answer) { answer.signInList = ListOf(tracks); });
  }
  // The remaining time is a deadline 90 s ahead, so it shrinks as the clock goes on.
  void OfferOnlineReward(int32_t id) {
    Receive<GC_Online_TimeReward_Msg>([=](auto& answer) {
      answer.timeRewardId = id;
      answer.remainingTime = Deadline::In(90'000);
    });
  }
};

TEST_F(RewardStores, WithTheServersNextDayTheSignInIsAskedForAnew) {
  Receive<GC_System_Time_Msg>([](auto& answer) {
    answer.countDownTime = 60'000;
    answer.timeZone = "+08:00";
  });
  ShowTracks({Track(1, 3, 1)});
  // Drops what loading and showing have asked for, so that only requests caused by the new day are
  // left.
  requests.Take();
  // The server's day ends in 60 s. After 59 nothing may be sent, and two more seconds cross the
  // boundary.
  Frame(59);
  EXPECT_THAT(requests.Take(), IsEmpty());
  Frame(2);
  // Other stores may ask at the same moment, so it is enough that this request is among them.
  EXPECT_THAT(requests.Take(), Contains("CG_Show_SignIn"));
}

TEST_F(RewardStores, SignedDaysCountWithinTheRound) {
  using enum EmSignInStatus;
  // Each row holds progress, status, signed days, dot and visibility. Progress 10 is the third day
  // of the round that starts at 8. While it can still be signed two days count, once done three.
  // Progress 5 lies in the first round and gives 4 in the same way, and 0 hides the sign-in.
  const std::tuple<int, EmSignInStatus, int, bool, bool> cases[] = {{10, Can, 2, true, true},
                                                                    {10, Done, 3, false, true},
                                                                    {5, Can, 4, true, true},
                                                                    {0, Done, 0, false, false}};
  for (const auto& [progress, status, days, lit, shown] : cases) {
    ShowTracks({Track(1, progress, static_cast<int32_t>(status))});
    EXPECT_EQ(std::tuple(SignInLogic::GetSignInDays(EmSignInType::sevenDays),
                         IsDotLit(EmRedPointType::SignInCanSign), SignInLogic::IsSignInShow()),
              std::tuple(days, lit, shown))
        << progress;
  }
  // No track of this type was received, which counts as no days.
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 0);
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(1, 10, 0)),
              ElementsAre(Done, Done, Can, CanNot, CanNot, CanNot, CanNot));
  // Progress far beyond the last row still gives seven entries, all of them done.
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(1, 99, 0)),
              testing::AllOf(testing::SizeIs(7), testing::Each(Done)));
}

TEST_F(RewardStores, SigningReplacesItsTrackAndAnUnpaidMonthStartsAnew) {
  ShowTracks({Track(2, 12, 3), Track(3, 4, 0)});
  // The track came with progress 12, but status 3 makes it start again from 0.
  EXPECT_EQ(SignInLogic::signInDataList()[0]->progress, 0);
  // The answer holds a single track, which takes the place of the one of the same type in the
  // list.
  Receive<GC_SignIn_Msg>([](auto& answer) { answer.signInInfo = Track(3, 4, 1); });
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 4);
  LogOut();
  EXPECT_FALSE(SignInLogic::HasData());
}

TEST_F(RewardStores, TheOnlineRewardCountsDownAndIsClaimedOnceInAWhile) {
  using Online = OnlineRewardDataCenter;
  OfferOnlineReward(1);
  EXPECT_NEAR(Online::timeLeft(), 90'000, 5'000);
  // The reward is read from the entry "8,201", where the missing third number becomes a count of
  // 0.
  EXPECT_EQ(std::pair(Online::State().rData->rewardId, Online::State().rData->rewardCount),
            std::pair(201, 0));
  Online::OnBtnClick();
  // The second click comes too soon after the first and sends nothing.
  Online::OnBtnClick();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Online_TimeReward"));
  // Logging out also ends the wait between claims, so the next click sends a request at once.
  LogOut();
  Online::OnBtnClick();
  EXPECT_EQ(requests.Take().size(), 1);
  for (const int32_t id : {404, 0}) {
    // A valid offer goes first, so the -1 shows that an id without a row clears the old countdown
    // rather than leaving it.
    OfferOnlineReward(1);
    OfferOnlineReward(id);
    EXPECT_EQ(Online::timeLeft(), -1) << id;
  }
}

TEST_F(RewardStores, AFundMarksPaidMilestonesAndLightsTheDayDotOnce) {
  // One award object is shared by all the answers, and paying changes its level in place. The list
  // must therefore note a paid milestone for itself: after the change to 30, the one at 10 still
  // has to be marked.
  const auto award = MakeShared<FundRewardInfo>();
  const auto pay = [&](int32_t level) {
    award->lv = level;
    Receive<GC_Award_LevelUpFund_Msg>([&](auto& answer) { answer.fundRewardInfo = award; });
  };
  const auto orders = [] {
    std::vector<std::pair<bool, int32_t>> all;
    for (const auto& milestone : GrowthFundDataCenter::GetGrowthFundList()) all.push_back(milestone->Order());
    return all;
  };
  // A payment that arrives before the fund has been shown must not create milestones.
  pay(10);
  EXPECT_TRUE(orders().empty());
  ChargeDataCenter::State().newDayPrivileRedpoint = true;
  Receive<GC_Show_LevelUpFund_Msg>([&](auto& answer) {
    answer.isActive = 1;
    answer.fundRewardList = ListOf({award});
  });
  // The new day's flag is set, but the first fund's answer alone does not light the dot. It lights
  // once the second fund has answered too, and the flag is then used up.
  EXPECT_FALSE(IsDotLit(EmRedPointType::MonthCardCanAward));
  EXPECT_THAT(orders(), ElementsAre(std::pair(true, 10), std::pair(false, 30)));
  pay(30);
  EXPECT_THAT(orders(), ElementsAre(std::pair(true, 10), std::pair(true, 30)));

  Receive<GC_Show_TowerUpFund_Msg>([](auto& answer) { answer.towerId = 7; });  // without a row
  EXPECT_TRUE(IsDotLit(EmRedPointType::MonthCardCanAward));
  EXPECT_FALSE(ChargeDataCenter::State().newDayPrivileRedpoint);
  LogOut();
  EXPECT_TRUE(orders().empty());
  EXPECT_EQ(TowerUpFundDataCenter::State().towerId, 0);
}

TEST_F(RewardStores, ThePrivilegeDotAsksForTheFundAndSparesItsBuyers) {
  Receive<GC_Load_OpenFunction_Msg>([](auto& answer) {
    for (const int32_t id : {25, 199})
      answer.openFunctionList->emplace_back(MakeShared<OpenFunctionBean>())->openFunctionId = id;
  });
  // Opening functions can send requests of its own, which are discarded here.
  requests.Take();
  Receive<GC_Active_LevelUpFund_Msg>([](auto& answer) { answer.isActive = 1; });
  CheckMainCityPrivilegeRP();
  EXPECT_FALSE(IsDotLit(EmRedPointType::MainCityPrivilegeNoBuy));
  EXPECT_THAT(requests.Take(), ElementsAre());
  // An answer left at its defaults means that the fund is not active. Now the check lights the dot
  // and also asks for the fund's details.
  Receive<GC_Active_LevelUpFund_Msg>([](auto&) {});
  CheckMainCityPrivilegeRP();
  EXPECT_TRUE(IsDotLit(EmRedPointType::MainCityPrivilegeNoBuy));
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Show_LevelUpFund"));
}

TEST_F(RewardStores, OnlyTheDailyBagOfTheMembersLevelCanBeClaimed) {
  using Blue = BlueDiamondPrivileDataCenter;
  Receive<GC_Show_Blue_Diamond_Info_Msg>([](auto& answer) {
    answer.dailyGift = answer.guideGift = 1;
    answer.showBuleVipLevel = 4;
  });
  // The two rows of reward type 2 are the daily bags, ordered by their sort column: level 3 comes
  // first and level 4 second. The member has level 4, so the lower bag is missed instead of being
  // claimable as well.
  ASSERT_EQ(Blue::DailyGiftbagData().size(), 2);
  EXPECT_EQ(Blue::DailyGiftbagData()[0]->bag_State, BD_GIFTBAG_STATUS::MISS);
  EXPECT_EQ(Blue::DailyGiftbagData()[1]->bag_State, BD_GIFTBAG_STATUS::RECEIVE);
  EXPECT_EQ(Blue::GrowthGiftbagData().at(0)->bag_State, BD_GIFTBAG_STATUS::MISS);
  // One daily and one guide gift are waiting.
  EXPECT_EQ(Blue::State().giftbagCount, 2);
  // Each tuple holds a state, the expected icon and whether it is a yearly one. A state without an
  // icon gives 0.
  for (const auto& [state, icon, yearly] :
       {std::tuple(160, 9095221, true), {2, 9095212, false}, {133, 0, false}}) {
    const BlueDiamondShowData icons = Blue::GetBlueDiamondShowIconIds(state, 3);
    EXPECT_EQ(std::pair(icons.blueDiamondIconId, icons.IsHaveBlueDiamondYear()), std::pair(icon, yearly));
  }
  LogOut();
  EXPECT_FALSE(Blue::IsHaveGiftbagReward());
}

TEST_F(RewardStores, AGrowthTaskCountsForTheDotFromItsDay) {
  // Before any answer the result is -1, which is distinct from 0 for nothing to claim.
  EXPECT_EQ(AchieveActivityDataCenter::HasCanGetReward(), -1);
  // Every task is marked as claimable and the current day is 2. Row 1 belongs to day 1 and counts,
  // row 2 waits for day 3, and "x" names no row.
  for (const auto& [row, lit] : {std::pair("1", 1), {"2", 0}, {"x", 0}}) {
    const auto task = MakeShared<ActivityItemBean>();
    task->param = row;
    task->rewardState = 1;
    Receive<GC_Show_GrowthTaskActivityDetail_Msg>([&](auto& answer) {
      answer.curDay = 2;
      answer.activityTaskList = ListOf({task});
    });
    EXPECT_EQ(AchieveActivityDataCenter::HasCanGetReward(), lit) << row;
  }
}

TEST_F(RewardStores, ALettersRewardsWaitForTheLetter) {
  const auto claim = [&] {
    Receive<GC_Letter_GetReward_Msg>([](auto& answer) {
      for (const int32_t status : {2, 1, 0})
        answer.LetterRewardBean->emplace_back(MakeShared<LetterRewardBean>())->status = status;
    });
    return std::pair(LetterDataCenter::crtDay(), LetterDataCenter::HasCanGetReward());
  };
  // Rewards that come before their letter are dropped, so the day stays 0 and the dot's value -1.
  EXPECT_EQ(claim(), std::pair(0, -1));
  Receive<GC_Show_LetterInfo_Msg>([](auto&) {});
  // The second of the three rewards has status 1, and day 2 is expected.
  EXPECT_EQ(claim(), std::pair(2, 1));
}

TEST_F(RewardStores, ATargetIsCompleteOnceEverySlotHoldsAReward) {
  const auto target = MakeShared<ActivityOptionalItemNData>();
  target->progress = "draw#3#$hero";
  for (const bool is_fixed : {true, false}) {
    auto& slot = *target->optionalItemLibList->emplace_back(MakeShared<OptionalItemLibNData>());
    slot.itemReward = MakeShared<RewardData>();
    // The flag becomes both kind and count, so the fixed slot holds a reward of 1 and the open one
    // an empty reward with a list to choose from.
    slot.itemReward->rewardKind = slot.itemReward->rewardCount = is_fixed;
    if (!is_fixed) slot.itemRewardList = ListOf({MakeShared<RewardData>()});
  }
  Receive<GC_Show_UpStandardActivityDetail_Msg>(
      [&](auto& answer) { answer.activityOptionalItem = ListOf({target}); });
  const auto item = NewReachActivityControl::State().CurrentActivityData->ItemList.at(0);
  const auto open = item->GetOptionalRewardList();
  ASSERT_EQ(open.size(), 1);
  // Indices count from 1 over all the slots, so the open slot keeps 2 although it stands alone in
  // this list.
  EXPECT_EQ(open[0]->GetIndex(), 2);
  EXPECT_FALSE(item->IsSelectComplete());
  // Filling the reward in place is enough, since completeness is worked out anew at each call.
  open[0]->GetReward()->rewardKind = open[0]->GetReward()->rewardCount = 1;
  EXPECT_TRUE(item->IsSelectComplete());
  // The progress "draw#3#$hero" is split at "#": the first part finds the text "draw_Red", 3 fills
  // {0}, and the "$" makes "hero" a text key for {1}.
  ZururUzurezivoriz::Install("draw_Red = Draw {0} {1}\nhero = heroes");
  EXPECT_EQ(item->GetTitle(), "Draw 3 heroes");
  // The texts are global and would otherwise stay installed for later tests.
  ZururUzurezivoriz::Clear();
}

}  // namespace
}  // namespace game
