#pragma once

#include <vector>

#include "data/activities/limit_activity_data.h"

namespace game::charge {

// Everything that is on sale for money for a while: the operators' gifts, those of activities, and gift
// chains. They come in their order of display.
std::vector<Shared<LimitActivityData>> LimitedGifts();

bool IsSoldOut(const LimitActivityData& gift);
int32_t StatusOf(const LimitActivityData& gift);  // the status id by which its product is found

}  // namespace game::charge
