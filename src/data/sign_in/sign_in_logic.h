#pragma once

#include <cstdint>
#include <vector>

#include "protocol/sign_in.h"

namespace game {

enum class EmSignInType { sevenDays = 1, thirtyDays, luxury };
// Of a day's reward, or of a whole track, for which today's counts. Charge: only for money first.
enum class EmSignInStatus { Can, Done, Expried, Charge, CanNot = 9 };

// One day of a track, as a cell shows it.
struct SignIn30DaysData : Record {
  int32_t progress = 0;  // the track's, as the server counts it
  int32_t day = 0;       // from 1
  EmSignInType type = EmSignInType::thirtyDays;
  EmSignInStatus status = EmSignInStatus::CanNot;
};

namespace Sign7DaysProgressAdj {
// Of the weekly track the day within the current round of seven; otherwise, and where the table has no row
// for it, the progress itself.
int32_t AdjustedProgress(const SignInInfo& signInInfo);
}  // namespace Sign7DaysProgressAdj

// The tracks of daily rewards, in the server's order.
class SignInLogic {
 public:
  static const std::vector<Shared<SignInInfo>>& signInDataList();
  static void OnSignInDataReceived(const Shared<GC_Show_SignIn_Msg>& msg);
  static void OnSingInDataUpdated(const Shared<GC_SignIn_Msg>& msg);
  static void ClaimToday(EmSignInType type);  // today's reward of the track

  static bool IsSevenDaySignIn() { return signInDataList().size() < 2; }
  static bool CanSign();                            // for any track
  static bool IsReady(EmSignInType type);           // to be signed now
  static bool IsSignInShow();                       // the seven days are the only track, and not over
  static int32_t GetSignInDays(EmSignInType type);  // today counts once it is signed
  static std::vector<EmSignInStatus> PraseSignInfo(const SignInInfo& info);  // one for each day of the track
  // Milliseconds until the next game day, after the first day of a round; otherwise 0.
  static int64_t LeftTimeToSecondDaySignIn();
};

void CheckSignIn();  // the dot

}  // namespace game
