#include <algorithm>
#include <chrono>

#include "data/chat/chat_data_center.h"
#include "data/login_timers.h"
#include "data/missing_rows.h"
#include "data/system/system_data_center.h"
#include "protocol/broadcast.h"
#include "tables/rows/constants.h"

namespace game {
namespace {

using namespace std::chrono_literals;

constexpr auto kRedPacketPause = 20s;
constexpr auto kFreeHornsHour = 5h;

void Poll(const std::string& key, LocalTime first, std::chrono::seconds pause, void (*send)()) {
  const auto wait = std::max<int64_t>(0, (first - SystemDataCenter::GetServerDateTime()).count());
  StartLoginTimer(key, wait, [=] {
    send();
    Poll(key, SystemDataCenter::GetServerDateTime() + pause, pause, send);
  });
}

LocalTime NextFreeHorns() {
  const LocalTime now = SystemDataCenter::GetServerDateTime();
  return std::chrono::floor<std::chrono::days>(now - kFreeHornsHour) + 24h + kFreeHornsHour;
}

}  // namespace

// The server pushes red packets and the talk about them along with an answer, such as that to the time.
void ChatDataCenter::RequestTimeEvent() {
  const LocalTime asked = SystemDataCenter::worldRedPacketRequestTime();
  const std::chrono::seconds interval(ConstantsOrZero<constantTemplateVO>().chargefeeintervaltime / 1000);
  const auto ask_time = [] { SystemCGMessage::CG_Sys_GetTime(true); };
  Poll("RequestWorldRedPacketMessage", asked, kRedPacketPause, ask_time);
  Poll("RequestWorldRedPacketData", asked + 1min, interval > 0s ? interval : kRedPacketPause, ask_time);
  Poll("RequestWorldOutFreeTimes", NextFreeHorns(), 24h, [] { BroadcastCGMessage::CG_Get_FreeTime(true); });
}

}  // namespace game
