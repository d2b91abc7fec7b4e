/*
 * Keeps the sign-in tracks of the current login and derives from them the dot, the notification
 * and the state of each day. A full answer replaces the list and a single sign-in replaces one
 * track; both then go through the same publishing step. Progress is read through AdjustedProgress
 * nearly everywhere, so that the weekly track counts from 1 to 7 in each round. A timer at the
 * daily refresh asks for the list again.
 */
#include "data/sign_in/sign_in_logic.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data/role/functions.h"
#include "data/system/notification_manager.h"
#include "data/system/system_data_center.h"
#include "data_types/SignInData.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "protocol/sign_in.h"
#include "tables/rows/sign_in.h"

namespace game {
namespace {

using Sign7DaysProgressAdj::AdjustedProgress;

constexpr int32_t kDaysOfRound = 7, kDaysOfLongTrack = 30;

PerLogin<std::vector<Shared<SignInInfo>>> sign_in_tracks;

bool IsSigned(const SignInInfo& track) { return EmSignInStatus{track.status} == EmSignInStatus::Done; }

// Without progress a track has not begun: there is nothing to sign for.
bool IsOpen(const SignInInfo& track) {
  return EmSignInStatus{track.status} == EmSignInStatus::Can && AdjustedProgress(track) > 0;
}

// Call this after the tracks have changed: the dot and the notification are both computed from the
// stored list.
void PublishSignIn() {
  Publish(EmDataType::SignInData);
  CheckSignIn();
  NotificationManager::SetSignInNotify(SignInLogic::LeftTimeToSecondDaySignIn());
}

const AnswerHandlers kSignInHandlers{SignInLogic::OnSignInDataReceived, SignInLogic::OnSingInDataUpdated};

const Registered<TopicFunction> kSignInFunction{{.id = EmFunctionID::SignIn,
                                                 .opened = [] { SignInCGMessage::CG_Show_SignIn(true); },
                                                 .has_city_dot = true}};

}  // namespace

int32_t Sign7DaysProgressAdj::AdjustedProgress(const SignInInfo& signInInfo) {
  if (EmSignInType{signInInfo.type} != EmSignInType::sevenDays) return signInInfo.progress;
  const auto row = Days7CheckinsTemplateVODataCenter::GetTemplateVO(signInInfo.progress, false);
  // A progress of 10 whose row has roundGroup 2 gives 10 - 7 = 3, and 14 in the same group gives
  // 7, where a plain remainder would give 0.
  return signInInfo.progress - (row ? (row->roundGroup - 1) * kDaysOfRound : 0);
}

const std::vector<Shared<SignInInfo>>& SignInLogic::signInDataList() { return *sign_in_tracks; }

void SignInLogic::OnSignInDataReceived(const Shared<GC_Show_SignIn_Msg>& msg) {
  *sign_in_tracks = ItemsOf(msg->signInList);
  const auto month = FirstWhere(signInDataList(), [](const auto& track) {
    return EmSignInType{track->type} == EmSignInType::thirtyDays;
  });
  // With the progress at 0, PraseSignInfo marks each day of an unpaid month CanNot and
  // GetSignInDays gives 0. It has to happen before the screens are told.
  if (month && EmSignInStatus{month->status} == EmSignInStatus::Charge) month->progress = 0;
  PublishSignIn();
  ResetCityButtons();
  // The answer to this request comes back through this method and sets the timer for the following
  // day.
  AskAtEnd("SignInRefresh", SystemDataCenter::dailyRefresh, [] { SignInCGMessage::CG_Show_SignIn(false); });
}

void SignInLogic::OnSingInDataUpdated(const Shared<GC_SignIn_Msg>& msg) {
  const auto track =
      std::ranges::find(*sign_in_tracks, msg->signInInfo->type, [](auto& each) { return each->type; });
  // Tracks are matched by type and keep their place in the list, on which GetSignInDays depends. A
  // type that is not in the list is not added.
  if (track != sign_in_tracks->end()) *track = msg->signInInfo;
  PublishSignIn();
}

void SignInLogic::ClaimToday(EmSignInType type) {
  SignInCGMessage::CG_SignIn(static_cast<int32_t>(type), true);
}

bool SignInLogic::CanSign() {
  return std::ranges::any_of(signInDataList(), [](const auto& track) { return IsOpen(*track); });
}

bool SignInLogic::IsReady(EmSignInType type) {
  return std::ranges::any_of(signInDataList(), [=](const auto& track) {
    return EmSignInType{track->type} == type && IsOpen(*track);
  });
}

bool SignInLogic::IsSignInShow() {
  const auto& tracks = signInDataList();
  // The size is tested first, which makes tracks[0] valid. A track that is signed and has an
  // adjusted progress of 0 counts as over.
  return tracks.size() == 1 && !(IsSigned(*tracks[0]) && AdjustedProgress(*tracks[0]) == 0);
}

int32_t SignInLogic::GetSignInDays(EmSignInType type) {
  const bool is_first = type == EmSignInType::sevenDays || type == EmSignInType::thirtyDays;
  // The track is chosen by position: the first for the seven or thirty days, the second for
  // luxury. A missing one gives 0 days.
  const auto track = EntryAt(signInDataList(), is_first ? 0 : 1);
  if (!track) return 0;
  const int32_t day = AdjustedProgress(*track);
  // On day 3 the result is 3 once signed and 2 before. A progress of 0 is returned as it is, so
  // the result does not drop to -1.
  return IsSigned(*track) || day < 1 ? day : day - 1;
}

std::vector<EmSignInStatus> SignInLogic::PraseSignInfo(const SignInInfo& info) {
  const int32_t length = EmSignInType{info.type} == EmSignInType::sevenDays ? kDaysOfRound : kDaysOfLongTrack;
  const int32_t today = AdjustedProgress(info);
  std::vector<EmSignInStatus> days;
  for (int32_t day = 1; day <= length; ++day) {
    // With today at 3 and status Can, a weekly track gives Done for days 1 and 2, Can for day 3
    // and CanNot for days 4 to 7. If today is 0, each day is CanNot.
    days.push_back(day < today    ? EmSignInStatus::Done
                   : day == today ? EmSignInStatus{info.status}
                                  : EmSignInStatus::CanNot);
  }
  return days;
}

int64_t SignInLogic::LeftTimeToSecondDaySignIn() {
  // The remainder also covers a progress without a table row, which comes back unadjusted: 8 still
  // counts as the first day of a round.
  if (GetSignInDays(EmSignInType::sevenDays) % kDaysOfRound != 1) return 0;
  return SystemDataCenter::dailyRefresh.Left();
}

void CheckSignIn() { SetDot(EmRedPointType::SignInCanSign, SignInLogic::CanSign()); }

}  // namespace game
