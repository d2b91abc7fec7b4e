/*
 * Runs the countdown to the daily or weekly reset, as IsWeekly chooses, and starts it with the
 * reset time that SystemDataCenter holds at that moment.
 */
#include "widgets/texts/refresh_count_down.h"

#include "data/system/system_data_center.h"
#include "data_types/SYSTEM_TIME.h"
#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<UIRefreshTimeCountDownCtrl> kDailyCountDownClass;
static const ComponentClass<UIRefreshTimeCountDownCtrl_Weekly> kWeeklyCountDownClass;

void UIRefreshTimeCountDownCtrl::OnEnable() {
  // Without a key the timer keeps its own format.
  if (!endsKey.empty()) timeCtrl->ShowAs(endsKey);
  Watch(EmDataType::SYSTEM_TIME, &UIRefreshTimeCountDownCtrl::RefreshCountDown);
}

void UIRefreshTimeCountDownCtrl::RefreshCountDown() {
  timeCtrl->StartCountDown(IsWeekly() ? SystemDataCenter::weeklyRefresh : SystemDataCenter::dailyRefresh);
}

}  // namespace game
