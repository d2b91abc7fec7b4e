#include "platform/login/main_static_data.h"

#include "core/deadline.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/system/system_data_center.h"
#include "engine/platform_bridge.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"
#include "shell/notices.h"
#include "shell/server_timer.h"
#include "shell/texts.h"
#include "shell/tokens.h"

namespace game {
namespace {

constexpr std::chrono::hours kDayTurns(5);
constexpr std::chrono::seconds kLogOutMargin(3);

PerLogin<bool> day_is_over;

// A fight or a paid round is played to its result, which counts for the day on which it began.
bool IsFree(const GameStateManager& game) {
  return !game.IsLoading() && !game.IsInBattle() && game.GetCurState() != GameState::GS_ADGAME &&
         !MustStaySignedIn();
}

// Called every frame with the milliseconds to the next turn of the day, and with 0 at the turn. That starts
// the wait for the one after it, whose calls look for a moment in which the player may be sent out.
void CheckLoginOutCallBack(double time, const std::string& /*key*/) {
  if (time == 0) {
    *day_is_over = true;
    MainStaticData::LogOutAtNewDay();
  }
  GameStateManager& game = GameStateManager::Instance();
  if (!*day_is_over || !IsFree(game)) return;
  *day_is_over = false;
  game.ReturnTOLogin(Leaving::CutOff);
  // It stays until it has been read, above the news of the day.
  if (game.IsIn(GameState::GS_LOGIN)) MUtils::ShowNoticeWithoutCancel(TextOf("Login_NewDay"));
}

bool IsServerTimeKnown() { return SystemDataCenter::dailyRefresh != Deadline(); }

// The role comes before the server's time, which may be hours from the device's.
void WaitForServerTime(double time, const std::string& /*key*/) {
  if (time == 0 || IsServerTimeKnown()) MainStaticData::LogOutAtNewDay();
}

}  // namespace

std::chrono::milliseconds TimeUntil(LocalTime now, std::chrono::seconds time_of_day) {
  const auto left = std::chrono::floor<std::chrono::days>(now) + time_of_day - now;
  return left.count() > 0 ? left : left + std::chrono::days(1);
}

void MainStaticData::LogOutAtNewDay() {
  const auto left = TimeUntil(SystemDataCenter::GetRemoteServerDateTime(), kDayTurns + kLogOutMargin);
  ServerTimer::AddExecuteTimeList("checkTimeOnLoginOut",
                                  IsServerTimeKnown() ? &CheckLoginOutCallBack : &WaitForServerTime,
                                  ServerNow() + left.count(), /*delaySeconds=*/0, /*isRemove=*/true);
}

int64_t MainStaticData::GetLoginOutCountdown() {
  constexpr int64_t kStepsPerMillisecond = 10000;
  return TimeUntil(SystemDataCenter::GetRemoteServerDateTime(), kDayTurns).count() * kStepsPerMillisecond;
}

std::optional<std::string> MainStaticData::TakeNewException() {
  constexpr int64_t kRecent = 500;  // milliseconds; see LastErrorEntry
  static std::optional<std::string> logstring;
  const auto last = KXDebug::LastErrorEntry(KXDebug::ReadLines(KXDebug::kExceptionFile), kRecent);
  if (!logstring) return logstring = last;
  return last == logstring ? std::nullopt : last;
}

void MainStaticData::LockScreenOrientation(bool islock) {
  PlatformBridge::Current().Call("Screen", "autorotateToLandscape", {!islock});
}

}  // namespace game
