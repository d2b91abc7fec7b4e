#pragma once

#include <cstdint>
#include <span>

#include "engine/base/shared.h"

namespace game {

struct AuroraTemplateVO;

// What a team earns by fielding heroes of the same camps.
struct Halo {
  Ptr<const AuroraTemplateVO> row;  // null: no halo
  int32_t dark_heroes = 0;

  // How many dark heroes the step needs that the halo has reached; 0 before the first step.
  int32_t DarkLevel() const;
};

Halo FindHalo(std::span<const int32_t> heroes);

}  // namespace game
