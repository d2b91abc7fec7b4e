#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/shared.h"
#include "engine/scene/palette.h"

// The colours and words for qualities, grades and classes. A value outside a rule's range gets its plainest
// entry. Frames and badges are the widgets' business.
namespace game::MUtils {

Color GetQualityColor(int32_t quality);

// Colour codes for labels, such as "[4DFF30]". "[-]" ends one.
std::string_view GetHeroQualityColor(int32_t quality);
std::string_view GetItemQualityColor(int32_t quality);
constexpr std::string_view GetSkinFragColor() { return "[FF47FF]"; }
std::string Colored(std::string_view code, std::string_view text);
std::string Colored(Color color, std::string_view text);  // labels adapt it to their ground

// In the player's language.
std::string GetGradeChineseStr(int32_t quality);  // "Purple"
std::string GetHeroTypeName(int32_t nType);       // a class, such as "Might"
std::string GetHeroTypeContent(int32_t nType);    // what it is good at

std::string_view GetSecStonePostion(int32_t positionMark);  // "I" to "VI"

}  // namespace game::MUtils
