#pragma once

#include <cstdint>

#include "engine/base/shared.h"

// What the activities' stores tell open screens, each through its ScreenSlot.
namespace game {

struct GC_FeeLv_Info_Msg;

class CashRedPacketScreen {
 public:
  virtual ~CashRedPacketScreen() = default;
  virtual void ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>& msg) = 0;
};

// Filled while the effect of a newly opened function plays; offers do not pop up over it.
class FunctionShineScreen {
 public:
  virtual ~FunctionShineScreen() = default;
};

}  // namespace game
