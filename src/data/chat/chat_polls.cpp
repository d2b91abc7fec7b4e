/*
 * Repeats three requests to the server for as long as the login lasts. Each has its own named
 * timer, which sends the request and then starts itself again with the regular pause.
 */
#include <algorithm>
#include <chrono>

#include "data/chat/chat_data_center.h"
#include "data/login_timers.h"
#include "data/missing_rows.h"
#include "data/system/server_day.h"
#include "data/system/system_data_center.h"
#include "protocol/broadcast.h"
#include "tables/rows/base.h"

namespace game {
namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds kRedPacketPause = 20s;

// The first wait differs from the later pauses. A negative wait counts as 0, so a moment that has
// already passed sends without delay.
void Poll(const std::string& key, std::chrono::milliseconds wait, std::chrono::milliseconds pause,
          void (*send)()) {
  StartLoginTimer(key, std::max(wait, 0ms).count(), [=] {
    send();
    Poll(key, pause, pause, send);
  });
}

}  // namespace

// The server pushes red packets and the talk about them along with an answer, such as that to the time.
void ChatDataCenter::RequestTimeEvent() {
  const auto wait = SystemDataCenter::worldRedPacketRequestTime() - SystemDataCenter::GetServerDateTime();
  const std::chrono::milliseconds interval(ConstantsOrZero<constantTemplateVO>().chargefeeintervaltime);
  const auto ask_time = [] { SystemCGMessage::CG_Sys_GetTime(true); };
  Poll("RequestWorldRedPacketMessage", wait, kRedPacketPause, ask_time);
  // An interval below one second, 0 included, gives way to 20 seconds, as it would otherwise poll
  // almost without a pause.
  Poll("RequestWorldRedPacketData", wait + 1min, interval >= 1s ? interval : kRedPacketPause, ask_time);
  Poll("RequestWorldOutFreeTimes", TimeToNextDay(), 24h, [] { BroadcastCGMessage::CG_Get_FreeTime(true); });
}

}  // namespace game
