/*
 * Draws one hero of a list from the HeroCard behind the cell. SetInfo ends in SetSelectedState, as
 * the news mark depends on both the card and the selection.
 */
#include "features/hero/hero_cell.h"

#include "features/hero/public/hero_card.h"

namespace game {

static const ComponentClass<UIHeroCell> kHeroCellClass("UIHeroCell");

// Each star gets a square as high as the row: at height 20, three stars are 60 wide.
void ShowStars(UISprite& row, int32_t count) { row.SetWidth(row.Height() * static_cast<float>(count)); }

void UIHeroCell::SetInfo() {
  const auto hero = Data<HeroCard>();
  const std::string_view quality = NameOf(hero->quality);
  frame->SetSprite(Join("ui/quality_", quality));
  foot->SetSprite(Join("ui/foot_", quality));
  portrait->SetSprite(Join("portraits/", hero->figure));
  kind->SetSprite(Join("marks/class_", NameOf(hero->kind)));
  ShowStars(*stars, hero->stars);
  level->SetText(std::to_string(hero->level));
  SetSelectedState(info->bSelectedState);
}

void UIHeroCell::SetSelectedState(bool selected) {
  chosen->SetShown(selected);
  // The screen itself shows what there is to do for the chosen one.
  news->SetShown(!selected && Data<HeroCard>()->news);
}

}  // namespace game
