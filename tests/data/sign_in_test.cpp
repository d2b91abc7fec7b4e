/*
 * Checks how sign-in tracks sent by the server become day counts, a status for each day of a
 * round, and a red dot. Tracks are built with a type, a progress and a status, delivered by
 * ShowTracks, and read back through the static SignInLogic. A later answer can replace a single
 * track, and logging out empties the list.
 */
#include <gmock/gmock.h>

#include "data/dots/dots.h"
#include "data/sign_in/sign_in_logic.h"
#include "enums/red_points.h"
#include "protocol/system.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct SignInTest : testing::Test, Stores {
  // The second round of seven days begins with day 8.
  SignInTest() {
    LoadTables({{"Days7CheckinsTemplateVO", "ID,roundGroup\n8,2\n10,2\n"}});
    LoadRole();
  }

  static Shared<SignInInfo> Track(EmSignInType type, int32_t progress, EmSignInStatus status) {
    auto track = MakeShared<SignInInfo>();
    track->type = static_cast<int32_t>(type);
    track->progress = progress;
    track->status = static_cast<int32_t>(status);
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
  ShowTracks({Track(EmSignInType::sevenDays, 3, EmSignInStatus::Done)});
  // Discards whatever the two answers have caused so far, so that the check after 59 seconds sees
  // only what the timer sends. The countdown of 60 seconds runs out within the next frame of 2.
  requests.Take();
  Frame(59);
  EXPECT_THAT(requests.Take(), IsEmpty());
  Frame(2);
  EXPECT_THAT(requests.Take(), Contains("CG_Show_SignIn"));
}

TEST_F(SignInTest, SignedDaysCountWithinTheRound) {
  using enum EmSignInStatus;
  // Progress 10 is the third day of the round that begins with 8. While it can still be signed,
  // only 8 and 9 count, which gives 2; once done it gives 3. Progress 5 lies in the first round
  // and counts from 1, so 4 days are behind it.
  const std::tuple<int, EmSignInStatus, int, bool, bool> cases[] = {{10, Can, 2, true, true},
                                                                    {10, Done, 3, false, true},
                                                                    {5, Can, 4, true, true},
                                                                    {0, Done, 0, false, false}};
  for (const auto& [progress, status, days, lit, shown] : cases) {
    ShowTracks({Track(EmSignInType::sevenDays, progress, status)});
    EXPECT_EQ(std::tuple(SignInLogic::GetSignInDays(EmSignInType::sevenDays),
                         IsDotLit(EmRedPointType::SignInCanSign), SignInLogic::IsSignInShow()),
              std::tuple(days, lit, shown))
        << progress;
  }
  // No track of this type was received, which reads as 0 days.
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 0);
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(EmSignInType::sevenDays, 10, EmSignInStatus::Can)),
              ElementsAre(Done, Done, Can, CanNot, CanNot, CanNot, CanNot));
  // Day 99 has no row and lies beyond the seven places; the list must still have seven entries.
  EXPECT_THAT(SignInLogic::PraseSignInfo(*Track(EmSignInType::sevenDays, 99, EmSignInStatus::Can)),
              testing::AllOf(testing::SizeIs(7), testing::Each(Done)));
}

TEST_F(SignInTest, TheDotWaitsForEachCardOfToday) {
  using enum EmSignInStatus;
  // Either track lights the dot while it can be signed. One that waits for a payment does not,
  // since there is nothing to collect yet.
  const std::tuple<EmSignInStatus, EmSignInStatus, bool> cases[] = {
      {Can, Done, true}, {Done, Can, true}, {Done, Charge, false}, {Done, Done, false}};
  for (const auto& [month, patrons, lit] : cases) {
    ShowTracks({Track(EmSignInType::thirtyDays, 3, month), Track(EmSignInType::luxury, 3, patrons)});
    EXPECT_EQ(IsDotLit(EmRedPointType::SignInCanSign), lit);
  }
}

TEST_F(SignInTest, SigningReplacesItsTrackAndAnUnpaidMonthStartsAnew) {
  ShowTracks({Track(EmSignInType::thirtyDays, 12, EmSignInStatus::Charge),
              Track(EmSignInType::luxury, 4, EmSignInStatus::Can)});
  // The server said 12, but a monthly track in the Charge state is stored with its progress set
  // back to 0.
  EXPECT_EQ(SignInLogic::signInDataList()[0]->progress, 0);
  Receive<GC_SignIn_Msg>(
      [](auto& answer) { answer.signInInfo = Track(EmSignInType::luxury, 4, EmSignInStatus::Done); });
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 4);
  LogOut();
  EXPECT_THAT(SignInLogic::signInDataList(), IsEmpty());
}

}  // namespace
}  // namespace game
