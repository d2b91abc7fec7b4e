/*
 * Fills three kinds of hero cells with pictures, names and marks. The two grid items fetch their
 * own entry through Data when SetInfo is called, while the result hero is handed its row. Without
 * an entry, each leaves its widgets as they were.
 */
#include "features/recruit/recruit_widgets.h"

#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "engine/ui/label.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/item_marks.h"
#include "widgets/pictures/image_ctrl.h"

// Cells and moving parts of the recruiting screens.
namespace game::recruit {
namespace {

const ComponentClass<HeroIconCtr> kHeroIconClass;
const ComponentClass<UIRecruitResultItem> kResultItemClass;
const ComponentClass<UIRecruitResultHero> kResultHeroClass;

}  // namespace

void HeroIconCtr::SetInfo() {
  // Assigned before the check, so an empty cell does not keep the hero it held before.
  hero = Data<HeroData>();
  if (!hero) return;
  portrait->SetPortrait(*hero);
  heroName->SetText(TextOf(hero->heroTmpl->nameType));
  suo->SetActive(HeroQueries::LockOf(hero) != ItemInfo::HeroType::None);
  // Filling a cell clears its mark, so SetSelectedState has to come after SetInfo.
  selected->SetActive(false);
}

void UIRecruitResultItem::SetInfo() {
  const auto row = Data<HeroTemplateVO>();
  if (!row) return;
  nameLabel->SetText(TextOf(row->nameType));
  heroPortrait->SetPortrait(*row);
}

void UIRecruitResultHero::SetData(Ptr<const HeroTemplateVO> row) {
  if (!row) return;
  icon->SetImage(row->piture);
  bg->SetSprite(HeroPaperOf(row->star).frame);
  MUtils::SetHeroTypeIcon(HeroClassOf(row->heroType), type);
  heroStar->SetStar(row->star);
  namelabel->SetText(TextOf(row->nameType));
}

}  // namespace game::recruit
