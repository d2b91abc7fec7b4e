#pragma once

#include <string>
#include <vector>

#include "data/dots/dots.h"
#include "enums/red_points.h"
#include "framework/dots/red_points.h"

namespace game {

// The keys of the lit dots, without those that are numbered.
inline std::vector<std::string> LitDots() {
  std::vector<std::string> lit;
  for (EmRedPointType dot{}; dot < EmRedPointType::MaxCountRedPointType;
       dot = EmRedPointType{static_cast<int32_t>(dot) + 1}) {
    if (IsDotLit(dot)) lit.push_back(DotKey(dot));
  }
  return lit;
}

}  // namespace game
