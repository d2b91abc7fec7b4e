#pragma once

#include <cstdint>
#include <span>

#include "engine/base/shared.h"

namespace game {

struct BuffTemplateVO;

// A box with a single effect is shown as that effect. Null for a box with several, which has looks of its
// own.
Ptr<const BuffTemplateVO> OnlyEffectOf(std::span<const int32_t> group);

}  // namespace game
