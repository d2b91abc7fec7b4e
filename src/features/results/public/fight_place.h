#pragma once

#include <cstdint>
#include <string>

namespace game::results {

// What the place of a fight is called. Modes that borrow the campaign's waves have names of their own.
struct FightPlace {
  std::string level, stage;

  std::string Text() const;  // "Lantern Meadow · First Light"
};
FightPlace PlaceOfFight(int32_t waveID);  // of the current one; empty for a wave without a row

}  // namespace game::results
