#include "data/items/quality.h"

#include "engine/scene/field.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/battle_rewards.h"

namespace game::MUtils {
namespace {

constexpr int32_t kSpecialQuality = 95, kPurpleQuality = 3;
constexpr std::string_view kQualityCodes[] = {"[EAE3C2]", "[4DFF30]", "[1CAEFA]", "[FF47FF]",
                                              "[FF3030]", "[FEF82A]", "[FF7410]"};

template <class T, size_t size>
T EntryOrFirst(const T (&entries)[size], int32_t index) {
  return entries[static_cast<size_t>(index) < size ? index : 0];
}

std::string WithTwoDigits(std::string_view prefix, int32_t order) {
  return Join(prefix, order < 10 ? "0" : "", order);
}

}  // namespace

Color GetQualityColor(int32_t quality) {
  return Color::Hex(
      EntryOrFirst({0x0EED00, 0x0EED00, 0x00DEF2, 0xFC62EB, 0xFF4C46, 0xFFFF00, 0xFF7D00}, quality));
}

std::string_view GetItemQualityColor(int32_t quality) {
  return EntryOrFirst(kQualityCodes, quality == kSpecialQuality ? kPurpleQuality : quality);
}

std::string_view GetHeroQualityColor(int32_t quality) {
  constexpr int32_t kStep = 10000, kGoldPurple = 45000;
  if (quality == kSpecialQuality) return kQualityCodes[kPurpleQuality];
  if (quality == kGoldPurple) return "[FF3768]";
  return EntryOrFirst(kQualityCodes, quality % kStep == 0 ? quality / kStep - 1 : 0);
}

std::string_view GetHeroRarityColor(int32_t rarity) {
  return EntryOrFirst({"[808080]", "[20c1ef]", "[d43ee5]", "[ffdf2e]", "[ff1c61]"}, rarity);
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
  return EntryOrFirst({"", "I", "II", "III", "IV", "V", "VI"}, positionMark);
}

std::string GetQualityBgName(int32_t quality, bool isGold) {
  if (quality == kSpecialQuality) return "BG_kuang_95";
  if (isGold) return "BG_kuang_5_001";
  const int32_t family = quality / 10 - 10, grade = quality % 10;  // of soul gear
  if (family >= 1 && family <= 3 && grade >= 1 && grade <= 6)
    return Join("icon_yunhun0", family, "_bg0", grade);
  return Join("BG_kuang_", EntryOrFirst({0, 1, 2, 3, 4, 5, 6, 2, 8}, quality));
}

std::string_view GetHeroCardQualityFrame(int32_t quality) {
  return EntryOrFirst({"BG_SCard_1", "BG_SCard_1", "BG_SCard_2", "BG_SCard_3", "BG_SCard_4", "BG_SCard_5",
                       "BG_SCard_6", "BG_SCard_7"},
                      quality);
}

std::string_view GetQualityBarName(int32_t quality) {
  return EntryOrFirst({"Card_up_1", "Card_up_1", "Card_up_2", "Card_up_3", "Card_up_4", "Card_up_5"},
                      quality);
}

std::string_view GetQualityBorderName(int32_t quality) {
  return EntryOrFirst({"Bg_kong_1", "Bg_kong_1", "Bg_kong_2", "Bg_kong_3", "Bg_kong_4", "Bg_kong_5"},
                      quality);
}

std::string_view GetBeastMarkName(int32_t grade) {
  return EntryOrFirst({"bg_GodBeast_2", "bg_GodBeast_2", "bg_GodBeast_2", "bg_GodBeast_3", "bg_GodBeast_4",
                       "bg_GodBeast_5", "bg_GodBeast_6"},
                      grade);
}

std::string GetBeastOrderSpriteName(int32_t order) { return WithTwoDigits("headgrade_", order); }
std::string GetPetAdvanceSpriteName(int32_t order) { return WithTwoDigits("grade_", order); }

std::string GetRecruitCountryImage(int32_t country, int32_t quality) {
  constexpr std::string_view kColors[] = {"_hui", "_lan", "_zi", "_jin", "_hong"};
  return static_cast<size_t>(quality) < std::size(kColors)
             ? Join("heroKind_ChouKa_0", country, kColors[quality])
             : "";
}

std::pair<std::string, std::string_view> GetRecruitBgImage(int32_t quality) {
  return {Join("kuang_chouka_0", quality + 1),
          EntryOrFirst({"", "", "kuang_choukaDi_zi", "kuang_choukaDi_jin", "kuang_choukaDi_hong"}, quality)};
}

int32_t GetQualityBgID(int32_t quality) {
  return EntryOrFirst({0, 0, 9092900, 9092901, 9092902, 9092903, 9092904}, quality);
}

int32_t GetPantheonStatueQualityHalo(int32_t grade) {
  return EntryOrFirst({9922041, 9922041, 9922041, 9922042, 9922043, 9922044, 9922045}, grade);
}

Ptr<const BattleStarRewardTemplateVO> GetLastestFBStarIcon(int32_t levelId) {
  return FirstBy<&BattleStarRewardTemplateVO::levelID>(levelId);
}

}  // namespace game::MUtils
