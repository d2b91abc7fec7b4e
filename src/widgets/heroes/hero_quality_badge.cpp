#include "widgets/heroes/hero_quality_badge.h"

#include "data/items/item_tips.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {
namespace {

const ComponentClass<HeroQualityBadge, &HeroQualityBadge::OnClick> kQualityBadgeClass;

// The image behind the name of a hero's quality; 0 for an unknown rarity.
constexpr int32_t PlateImageOf(int32_t rarity) {
  constexpr int32_t kImageOfLowest = 9001191, kHighest = 4;  // the images follow one another
  return rarity >= 0 && rarity <= kHighest ? kImageOfLowest + rarity : 0;
}

}  // namespace

void HeroQualityBadge::Show(const HeroTemplateVO& row) {
  caption->SetText(TextOf(Join("heroQuality_", row.heroQuality)));
  part::ShowImage(node().GetComponent<UIImageCtrl>(), PlateImageOf(row.heroRarity));
}

void HeroQualityBadge::OnClick() {
  MUtils::ShowTextTip(TextOf("Text_Pair", TextOf("Hero_Quality"), caption->Text()),
                      TextOf("Heroes_QualityAbout"), &node());
}

}  // namespace game
