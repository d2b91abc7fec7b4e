#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/shared.h"
#include "engine/scene/palette.h"

namespace game {
struct BattleStarRewardTemplateVO;
}

// How qualities, grades and orders are shown. A value outside a rule's range gets its plainest entry.
namespace game::MUtils {

Color GetQualityColor(int32_t quality);

// Colour codes for labels, such as "[4DFF30]". "[-]" ends one.
std::string_view GetHeroQualityColor(int32_t quality);
std::string_view GetHeroRarityColor(int32_t rarity);
std::string_view GetItemQualityColor(int32_t quality);
constexpr std::string_view GetSkinFragColor() { return "[FF47FF]"; }
constexpr std::string_view ItemEnoughtLabColor(bool isEnough) { return isEnough ? "[fefefe]" : "[d92f57]"; }
std::string Colored(std::string_view code, std::string_view text);
std::string Colored(Color color, std::string_view text);  // labels adapt it to their ground

// Localised texts.
std::string GetGradeChineseStr(int32_t quality);
std::string GetHeroTypeName(int32_t nType);
std::string GetHeroTypeContent(int32_t nType);
std::string_view GetSecStonePostion(int32_t positionMark);  // "I" to "VI"

// Sprite names.
std::string GetQualityBgName(int32_t quality, bool isGold);
std::string_view GetHeroCardQualityFrame(int32_t quality);
constexpr std::string_view GetFragmentQualityBgName(int32_t, bool) { return "BG_kuang_piece"; }
constexpr std::string_view GetSkinFragmentMark() { return "BG_kuang_piece_skin"; }
std::string_view GetQualityBarName(int32_t quality);
std::string_view GetQualityBorderName(int32_t quality);
inline std::string_view GetArtifactQualityBorderName(int32_t grade) { return GetQualityBorderName(grade); }
std::string_view GetBeastMarkName(int32_t grade);
std::string GetBeastOrderSpriteName(int32_t order);
std::string GetPetAdvanceSpriteName(int32_t order);
std::string GetRecruitCountryImage(int32_t country, int32_t quality);
std::pair<std::string, std::string_view> GetRecruitBgImage(int32_t quality);  // frame and base

// Image ids.
int32_t GetQualityBgID(int32_t quality);
int32_t GetPantheonStatueQualityHalo(int32_t grade);
constexpr int32_t GetHeroBigQualityBorderID(bool isGoldPurple) { return isGoldPurple ? 9800205 : 9800202; }

Ptr<const BattleStarRewardTemplateVO> GetLastestFBStarIcon(int32_t levelId);

// The badge and the year mark of a member of the game hall; both empty for anybody else.
template <class Info>
std::pair<std::string, std::string_view> GetBlueDiamondSpriteName(const Info& bdinfo) {
  if (!bdinfo || bdinfo->GetLevel() == 0) return {};
  const std::string kind = bdinfo->IsSuperLuxuryBlueVip() ? "superBlue"
                           : bdinfo->IsLuxuryBlueVip()    ? "luxuryBlue"
                           : bdinfo->IsBlueVip()          ? "plainBlue"
                                                          : "";
  if (kind.empty()) return {};
  return {Join(kind, "_", bdinfo->GetLevel()), bdinfo->IsYearBlueVip() ? "yearvip" : "yearvipgray"};
}

}  // namespace game::MUtils
