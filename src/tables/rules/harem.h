#pragma once

#include <cstdint>

namespace game {

struct HaremTemplateVO;

// The favor in tenths of the most that is possible.
int32_t FavorTenths(const HaremTemplateVO& harem, int32_t favor);
// What a hero of the harem adds to an attribute; codes above 100 are percentages.
int32_t HaremBonus(const HaremTemplateVO& harem, int32_t attribute, int32_t favor, int32_t role_level);

}  // namespace game
