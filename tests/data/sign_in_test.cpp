#include <gmock/gmock.h>

#include "data/dots/dots.h"
#include "data/sign_in/sign_in_logic.h"
#include "protocol/system.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct SignInTest : testing::Test, Stores {
  SignInTest() {
    LoadTables({{"Days7CheckinsTemplateVO", "ID,roundGroup\n8,2\n10,2\n"}});
    LoadRole();
  }

  static Shared<SignInInfo> Track(int32_t type, int32_t progress, int32_t status) {
    auto track = MakeShared<SignInInfo>();
    std::tie(track->type, track->progress, track->status) = std::tuple(type, progress, status);
    return track;
  }
  void ShowTracks(std::initializer_list<Shared<SignInInfo>> tracks) {
    Receive<GC_Show_SignIn_Msg>([&](auto& answer) { answer.signInList = ListOf(tracks); });
  }
};

TEST_F(SignInTest, WithTheServersNextDayTheSignInIsAskedForAnew) {
  Receive<GC_System_Time_Msg>([](auto& answer) {
    answer.countDownTime = 60'000;
    answer.timeZone = "+08:00";
  });
  ShowTracks({Track(1, 3, 1)});
  requests.Take();
  Frame(59);
  EXPECT_THAT(requests.Take(), IsEmpty());
  Frame(2);
  EXPECT_THAT(requests.Take(), Contains("CG_Show_SignIn"));
}

TEST_F(SignInTest, SignedDaysCountWithinTheRound) {
  using enum EmSignInStatus;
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
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 0);
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(1, 10, 0)),
              ElementsAre(Done, Done, Can, CanNot, CanNot, CanNot, CanNot));
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(1, 99, 0)),
              testing::AllOf(testing::SizeIs(7), testing::Each(Done)));
}

TEST_F(SignInTest, SigningReplacesItsTrackAndAnUnpaidMonthStartsAnew) {
  ShowTracks({Track(2, 12, 3), Track(3, 4, 0)});
  EXPECT_EQ(SignInLogic::signInDataList()[0]->progress, 0);
  Receive<GC_SignIn_Msg>([](auto& answer) { answer.signInInfo = Track(3, 4, 1); });
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 4);
  LogOut();
  EXPECT_FALSE(SignInLogic::HasData());
}

}  // namespace
}  // namespace game
