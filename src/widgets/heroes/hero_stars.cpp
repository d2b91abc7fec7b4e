/*
 * Turns star numbers and steps into the marks on a hero's card. A star row is a single tiled
 * sprite whose width sets the count, while steps are separate nodes switched on from the first.
 * The paper colours and the star row divide by the same unit, and reachable steps are found by
 * probing the limit table.
 */
#include "widgets/heroes/hero_stars.h"

#include <algorithm>

#include "data/heroes/hero_growth.h"
#include "data/missing_rows.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<HeroStarQualityCtrl> kHeroStarsClass;
const ComponentClass<HeroStepsQualityCtrl> kHeroStepsClass;

constexpr int32_t kFiveStars = 5 * kOneStar, kLastGoldStar = 10 * kOneStar, kLastStar = 14 * kOneStar;

// Returns how many it has shown.
int32_t ShowFirstMarks(const std::vector<Ref<Node>>& marks, int32_t count) {
  int32_t place = 0;
  for (const Ref<Node>& mark : marks) part::Show(mark, place++ < count);
  // Clamped to the marks that exist, so a caller can add to the result without counting marks that
  // the layout lacks.
  return std::clamp(count, 0, place);
}

}  // namespace

const HeroPaper& HeroPaperOf(int32_t starNum) {
  static constexpr HeroPaper kPapers[] = {
      {"white", "ui/quality_white", "ui/foot_white"},   {"green", "ui/quality_green", "ui/foot_green"},
      {"blue", "ui/quality_blue", "ui/foot_blue"},      {"purple", "ui/quality_purple", "ui/foot_purple"},
      {"red", "ui/quality_red", "ui/foot_red"},         {"gold", "ui/quality_gold", "ui/foot_gold"},
      {"orange", "ui/quality_orange", "ui/foot_orange"}};
  // 35000 / 10000 is 3, the blue paper. Anything below two stars is white, and seven or more are
  // orange.
  return kPapers[std::clamp<int32_t>(starNum / kOneStar, 1, std::size(kPapers)) - 1];
}

// Whether heroes with these stars can advance to this step: the table numbers its rows by both.
bool IsStepReachable(int32_t stars, int32_t step) {
  // Star number 50000 and step 2 look for row 50000200.
  return heroLimitTemplateVODataCenter::CheckHasID(stars * 1000 + step * 100);
}

void HeroStarQualityCtrl::SetStar(int32_t starNum) {
  // With needEmptyStar, 80000 leaves 30000, three unlit stars. Such a row ends at ten stars, so
  // the effect below never shows with it.
  const int32_t shown = needEmptyStar ? std::max(starNum, 0) - kFiveStars : starNum;
  const bool has_stars = shown >= kOneStar && shown <= (needEmptyStar ? kFiveStars : kLastStar);
  part::Show(effectCtrl, has_stars && starNum > kLastGoldStar);
  if (!has_stars) return part::ShowSprite(stars, "");
  part::ShowSprite(stars, needEmptyStar             ? "marks/star_off"
                          : starNum > kLastGoldStar ? "marks/star_violet"
                                                    : "marks/star");
  if (!stars) return;
  const float tile = stars->Height();
  // 30000 makes the sprite three tiles wide, as a tile is as wide as the sprite is high.
  stars->SetWidth(tile * static_cast<float>(shown) / kOneStar);
  const auto room = node().GetComponent<UIWidget>();
  // The smaller ratio wins: a tile of 20 with seven stars is 140 wide, so in a room of 100 by 30
  // the scale is 100 / 140, not 30 / 20.
  if (room && room != stars && tile > 0) {
    stars->node().SetScale(std::min(room->Height() / tile, room->Width() / stars->Width()));
  }
}

void HeroStepsQualityCtrl::SetStar(int32_t heroId, int32_t heroStep) {
  const auto hero = RowLoggedOnce<HeroTemplateVO>(heroId);
  int32_t further = 0;
  while (hero && IsStepReachable(hero->star, heroStep + further + 1)) ++further;
  // The slots include the steps already taken: at step 2 with rows for steps 3 and 4, two stars
  // lie over four slots. An unknown hero shows neither.
  ShowFirstMarks(emptyStars, ShowFirstMarks(stars, hero ? heroStep : 0) + further);
}

void HeroStepsQualityCtrl::SetStar(const HeroAttributeBean& heroData) {
  const bool known = RowLoggedOnce<HeroTemplateVO>(heroData.heroId) != nullptr;
  ShowFirstMarks(stars, known ? heroData.stepLv : 0);
  ShowFirstMarks(emptyStars, known ? HeroGrowth::GetHeroMaxStep(heroData.heroId) : 0);
}

}  // namespace game
