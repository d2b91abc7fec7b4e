#pragma once

#include <cstdint>
#include <initializer_list>

#include "engine/base/shared.h"

namespace game {

enum class GameState : int32_t;
struct GC_War_End_Msg;
struct GC_War_Start_Msg;

namespace WarGCHandler {
void GC_War_Start(const Shared<GC_War_Start_Msg>& msg);
// Routes the result of a battle or a sweep. The tutorial battle makes its own and calls this directly.
void GC_War_End(const Shared<GC_War_End_Msg>& msg);
}  // namespace WarGCHandler

bool IsDailyTrial(int32_t waveID);

// A mode with results of its own names its scenes once, beside its store:
//
//   static const WarEndRoute kRoute({GameState::GS_WARHIGHEST_PVE}, WarhighestDataCenter::ReceiveWarEnd);
class WarEndRoute {
 public:
  using Receiver = void (*)(const Shared<GC_War_End_Msg>&);
  WarEndRoute(std::initializer_list<GameState> states, Receiver receiver);
};

}  // namespace game
