/*
 * Lets something happen once a day by storing the server time at which it was closed.
 */
#include "data/system/daily_gate.h"

#include "core/deadline.h"
#include "data/system/game_days.h"
#include "engine/text.h"
#include "framework/prefs/player_prefer_entries.h"

namespace game {

bool DailyGate::IsOpen() const {
  const auto closed_at = ParseNumber<int64_t>(PlayerPreferEntries::GetString(preference, ""));
  // A preference that is missing or holds no number leaves the gate open.
  return !closed_at || MUtils::IsNewDay(*closed_at);
}

void DailyGate::Close() const { Close(ServerNow()); }
void DailyGate::Close(int64_t server_time) const {
  PlayerPreferEntries::SetString(preference, std::to_string(server_time));
}

}  // namespace game
