#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "protocol/common.h"
#include "shell/server_clock.h"
#include "tables/groups.h"

// What the crystals of heroes and of artifacts have in common.
namespace game {

enum class ResonanceCrystalOperateType { PutIn = 1, PutForward, ClearCooling };

// How a locked slot is paid for.
struct CrystalUnlockWay {
  int32_t number = 1;  // sent as consumeType
  Reward price;
  std::string description;  // empty if there is no way
};
// Prices are "kind|id|count". An item price holds while the player has enough; otherwise the second does.
CrystalUnlockWay ChooseUnlockWay(std::string_view first, std::string_view second,
                                 std::span<const std::string_view> keys);
Reward ReadCrystalPrice(std::string_view text);  // all 0 for fewer than three numbers

// The server's record of a slot. Its cooldown runs from when the record came.
class CrystalSlot {
 public:
  Shared<CrystalPos> serverData;

  void UpdateServerData(Shared<CrystalPos> pos);
  bool SlotHaveHero() const { return GetHeroKey() > 0 && serverData->heroCode > 0; }
  int64_t GetHeroKey() const { return serverData ? serverData->heroKey : 0; }
  bool SlotInTheCooling() const { return GetCountdown() > 0; }
  int64_t GetCountdown() const { return cooled_.Left(); }  // milliseconds
  void ClearCountdown();

 private:
  Deadline cooled_;
};

}  // namespace game
