/*
 * Maps qualities and grades to colours and words through small arrays indexed by quality, with the
 * first entry standing in for values out of range.
 */
#include "data/items/quality.h"

#include "engine/scene/field.h"
#include "shell/texts.h"

namespace game::MUtils {
namespace {

constexpr int32_t kSpecialQuality = 95, kPurpleQuality = 3;
constexpr std::string_view kQualityCodes[] = {"[EAE3C2]", "[4DFF30]", "[1CAEFA]", "[FF47FF]",
                                              "[FF3030]", "[FEF82A]", "[FF7410]"};

// The cast makes a negative index huge, so one comparison covers both ends: with seven entries, -1
// and 7 both give the first.
template <class T, size_t size>
T EntryOrFirst(const T (&entries)[size], int32_t index) {
  return entries[static_cast<size_t>(index) < size ? index : 0];
}

}  // namespace

Color GetQualityColor(int32_t quality) {
  return Color::Hex(
      EntryOrFirst({0x0EED00, 0x0EED00, 0x00DEF2, 0xFC62EB, 0xFF4C46, 0xFFFF00, 0xFF7D00}, quality));
}

std::string_view GetItemQualityColor(int32_t quality) {
  return EntryOrFirst(kQualityCodes, quality == kSpecialQuality ? kPurpleQuality : quality);
}

// Expects multiples of 10000: 30000 gives 30000 / 10000 - 1 = 2, "[1CAEFA]". Others, such as
// 35000, fall to the first entry, as does 0, whose index would be -1.
std::string_view GetHeroQualityColor(int32_t quality) {
  constexpr int32_t kStep = 10000, kGoldPurple = 45000;
  if (quality == kSpecialQuality) return kQualityCodes[kPurpleQuality];
  // This must precede the general rule, since 45000 is no multiple of 10000 and would get the
  // first entry.
  if (quality == kGoldPurple) return "[FF3768]";
  return EntryOrFirst(kQualityCodes, quality % kStep == 0 ? quality / kStep - 1 : 0);
}

std::string Colored(std::string_view code, std::string_view text) { return Join(code, text, "[-]"); }
std::string Colored(Color color, std::string_view text) {
  return Colored(Join("[", Stored<Color>::Get(color).Text(), "]"), text);
}

std::string GetGradeChineseStr(int32_t quality) {
  return TextOf(
      EntryOrFirst({"Grade_Color_White", "Grade_Color_Green", "Grade_Color_Blue", "Grade_Color_Purple",
                    "Grade_Color_Red", "Grade_Color_Gold", "Grade_Color_Orange"},
                   quality));
}

std::string GetHeroTypeName(int32_t nType) { return TextOf(Join("HeroTypePromptName", nType)); }
std::string GetHeroTypeContent(int32_t nType) { return TextOf(Join("HeroTypePromptText", nType)); }
std::string_view GetSecStonePostion(int32_t positionMark) {
  // Marks start at 1; 0 and values above 6 give the empty entry.
  return EntryOrFirst({"", "I", "II", "III", "IV", "V", "VI"}, positionMark);
}

}  // namespace game::MUtils
