#pragma once

#include "engine/format.h"

namespace game {

// "12.5%" for 1250 hundredths of a percent.
inline std::string PercentText(int64_t hundredths) {
  return Format("{0:0.##}%", static_cast<double>(hundredths) / 100);
}

}  // namespace game
