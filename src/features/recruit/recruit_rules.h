#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/help.h"
#include "data/items/cost.h"
#include "features/recruit/public/recruit_controls.h"
#include "shell/toast.h"

namespace game {
struct HeroTemplateVO;
struct PubFreeTemplateVO;
}  // namespace game

namespace game::recruit {

constexpr int32_t kSubstitutionItem = 1006;
constexpr int32_t kHeroesInBatch = 10;

constexpr int32_t IdOf(EmRecruitType type) { return static_cast<int32_t>(type); }
Ptr<const PubFreeTemplateVO> PoolRow(int32_t recruitId);  // logs a missing one

Cost ItemPriceOf(const PubFreeTemplateVO& row);
Cost DiamondPriceOf(const PubFreeTemplateVO& row);  // 0: it has none
// The item, or diamonds if the player lacks it and the row has such a price.
Cost PriceOf(const PubFreeTemplateVO& row);
bool IsFreeNow(const PubFreeTemplateVO& row);
// How often the player can pay it; 0 for what costs nothing.
int64_t TimesAffordable(int64_t owned, int64_t price);

constexpr int32_t kFactions = 3;
constexpr int32_t FactionRecruitId(int32_t faction, bool ten) {
  return IdOf(ten ? EmRecruitType::DirectionRecruitA10 : EmRecruitType::DirectionRecruitA) + faction - 1;
}
// The row that prices giving up a hero; 0 if none applies.
int32_t SubstitutionRowId(int32_t star, int32_t camp, bool same_faction);

// The order of the preview: by class, then higher ids first. Unknown classes come last.
bool ComesFirstInPreview(const HeroTemplateVO& a, const HeroTemplateVO& b);

// What a beginner's number of draws is working towards.
struct NewbieTier {
  std::string_view title, total;  // text keys
  int32_t goal;
  bool gold;  // the title's colour; otherwise it is purple
};
NewbieTier NewbieTierOf(int32_t recruits);

// Asks for the heroes of the recruit-up activity. False if it is not running.
bool RequestRecruitUpActivityData();

}  // namespace game::recruit
