#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/ref.h"

namespace game {

class UILabel;

namespace MUtils {

// Returns the name in its colour, and shows that if there is a label.
std::string SetPlayerName(int32_t nameColorID, const Ref<UILabel>& nameLbl, std::string_view nameStr);
// The name with its marks before it; the label moves right to make room for them.
void SetPlayerName(const Ref<UILabel>& nameLbl, std::string_view name, bool isChampion, int32_t nameColorID,
                   bool hasBlueDiamond = false);

}  // namespace MUtils
}  // namespace game
