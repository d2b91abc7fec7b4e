#include "widgets/texts/refresh_count_down.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/open_panels.h"
#include "data/system/system_data_center.h"
#include "engine/scene/component_class.h"
#include "panels/SignInPanel.h"
#include "protocol/sign_in.h"

namespace game {
namespace {

const ComponentClass<UIRefreshTimeCountDownCtrl> kDailyCountDownClass;
const ComponentClass<UIRefreshTimeCountDownCtrl_Weekly> kWeeklyCountDownClass;

constexpr int64_t kTimeRequestGap = 5000;  // milliseconds
constexpr double kAnswerPollTime = 0.5;    // seconds

// Shared by all count-downs on the screen.
struct NextResetRequests {
  Deadline time, sign_in;
};
PerLogin<NextResetRequests> next_reset_requests;

bool TakeTurn(Deadline& next) {
  if (!next.Passed()) return false;
  next = Deadline::In(kTimeRequestGap);
  return true;
}

}  // namespace

void UIRefreshTimeCountDownCtrl::RefreshCountDown() {
  if (!endsKey.empty()) timeCtrl->ShowAs(endsKey);
  const Deadline reset = IsWeekly() ? SystemDataCenter::weeklyRefresh : SystemDataCenter::dailyRefresh;
  if (!reset.Passed())
    return timeCtrl->StartCountDown(reset, {this, &UIRefreshTimeCountDownCtrl::RefreshCountDown});
  timeCtrl->StartCountDown({});
  if (TakeTurn(next_reset_requests->time)) SystemCGMessage::CG_Sys_GetTime(true);
  if (!IsWeekly() && IsPanelActive(panels::SignInPanel) && TakeTurn(next_reset_requests->sign_in))
    SignInCGMessage::CG_Show_SignIn(true);
  CallLater(&UIRefreshTimeCountDownCtrl::RefreshCountDown, kAnswerPollTime);
}

}  // namespace game
