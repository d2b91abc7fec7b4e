/*
 * Checks which daily instance is open, how many challenges a day allows, and what is sent when a
 * saved team is submitted. Table rows supply the opening days and the allowance, and server
 * messages supply purchases and hero posts. The last test decodes the request body to see the team
 * as the server would.
 */
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/formation/common_formation.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct DailyTrialsTest : ModeTest {
  using Daily = DailyInstanceDataCenter;

  DailyTrialsTest() {
    Tables({{"DailyInstanceTemplateVO", "ID,instanceType,openWeek\n1,10,\"1, 2\"\n2,20,\"7,1\"\n"},
            {"VipPrivilegeTemplateVO", "ID,dailyInstance,buyDailyInstance\n1,2,3\n"}});
  }
};

TEST_F(DailyTrialsTest, TodaysInstanceChangesAtFiveOnTheServersClockFace) {
  SetServerZoneMinutes(8 * 60);
  // Times count from Monday 00:00 on a clock eight hours ahead. One millisecond before five is
  // still Sunday, day 7, hence 20; at five, day 1 stands in both rows and the first wins.
  const std::pair<int64_t, int32_t> cases[] = {{5 * kHour - 1, 20}, {5 * kHour, 10}, {29 * kHour, 0}};
  for (const auto& [since_monday, type] : cases) {
    SetServerNow(kMonday - 8 * kHour + since_monday);
    EXPECT_EQ(Daily::GetCurrentInstanceType(), type);
  }
}

TEST_F(DailyTrialsTest, TheDaysChallengesIncludeThoseBought) {
  EXPECT_EQ(Daily::DailyInstanceAllTimes(10), 2);
  // Three purchases are allowed and one is left, so two were made: 2 + 2 = 4.
  for (const int32_t left : {3, 1}) {
    Receive<GC_WarDaily_ChallengeTimes_Msg>([&](auto& msg) {
      msg.SubCustoms->customsId = 10;
      msg.SubCustoms->surplusBuyCount = left;
    });
  }
  EXPECT_EQ(Daily::DailyInstanceAllTimes(10), 4);
}

TEST_F(DailyTrialsTest, TheDailyTeamIsSentWithThePostsThatTheServerKnows) {
  Daily::SendSavedTeam(10);
  EXPECT_THAT(requests.Take(), IsEmpty());
  ReceiveHeroes({Hero(7, 10), Hero(9, 20)});
  CommonFormation::SaveFormation(CommonFormation::DailyInstanceTag, std::vector<int64_t>{7, 9});
  Receive<GC_WarDaily_Show_Hero_Msg>([](auto& msg) {
    HeroXYInfo& post = Add(msg.HeroXYInfoList);
    post.key = 9;
    post.coordId = 4;
  });
  // Hero 7 has no post from the server and is sent with 0.
  Daily::SendSavedTeam(10);
  WireReader request(requests.last_body);
  EXPECT_EQ(request.Read<int32_t>(), 10);
  std::vector<std::pair<int64_t, int32_t>> posts(static_cast<size_t>(request.Read<int32_t>()));
  for (auto& sent : posts) {
    HeroXYInfo post;
    ReadRecord(request, HeroXYInfo::kType, post);
    sent = {post.key, post.coordId};
  }
  EXPECT_THAT(posts, ElementsAre(std::pair(7, 0), std::pair(9, 4)));
}

}  // namespace
}  // namespace game
