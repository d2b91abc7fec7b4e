/*
 * Writes times into labels: the server's clock, a count-down that ends with a callback, and two
 * wordings for a UICountDownTimer. The first two work from their own updates, while the others
 * only supply the text.
 */
#include "widgets/waiting/clock_labels.h"

#include <cmath>

#include "data/system/system_data_center.h"
#include "shell/format_time.h"
#include "shell/main_root.h"
#include "shell/texts.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<ServerTimeCtrl> kServerTimeClass;
static const ComponentClass<ShowCountDownCtrl> kShowCountDownClass;
static const ComponentClass<UITextAndCountDownCtrl> kTextCountDownClass;
static const ComponentClass<UIWorldBossCountDownCtrl> kDayCountDownClass;

void ServerTimeCtrl::SetUITime() {
  const int64_t second = SystemDataCenter::GetServerTime() / 1000;
  // The exchange stores the new second and yields the old one, so the label is rewritten only when
  // the second changes.
  if (std::exchange(shown_, second) == second) return;
  const int64_t local = SystemDataCenter::GetServerLocalTime() / 1000;
  part::Write(lblServerTime ? Ref(lblServerTime) : node().GetComponent<UILabel>(),
              {MUtils::ClockText(local / 3600 % 24, local / 60 % 60, local % 60)});
}

void ShowCountDownCtrl::StartCountDown(int32_t tempNum, Callback<> callBack) {
  endCallBack_ = std::move(callBack);
  plusTimer_ = tempNum;
  isStartPlay_ = true;
  node().SetActive(true);
}

void ShowCountDownCtrl::OnUpdate() {
  constexpr double kRounding = 1e-4;  // of the summed frame times
  if (!isStartPlay_) return;
  plusTimer_ -= Main::standardDeltaTime;
  // Rounds up, so 2.3 shows 3. The small allowance keeps 1.00003, left by summing, at 1 instead of
  // 2.
  const auto seconds = static_cast<int64_t>(std::ceil(plusTimer_ - kRounding));
  part::Write(node().GetComponent<UILabel>(), {std::max<int64_t>(seconds, 0)});
  if (seconds > 0) return;
  isStartPlay_ = false;
  node().SetActive(false);
  // Comes last and empties the field first, so the callback may itself start a new count-down.
  std::exchange(endCallBack_, {})();
}

std::string UITextAndCountDownCtrl::FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) {
  return Format(useFormatString ? TextOf(formatStringKey) : std::string(formatStringKey), hours, minutes,
                seconds);
}

std::string UIWorldBossCountDownCtrl::FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) {
  constexpr int64_t kDayHours = 24;
  if (hours < kDayHours) return MUtils::ClockText(hours, minutes, seconds);
  // 50 hours give 50 / 24 + 1 = 3 days.
  return TextOf("Text_Pair", hours / kDayHours + 1, TextOf("worldBossTips57"));
}

}  // namespace game
