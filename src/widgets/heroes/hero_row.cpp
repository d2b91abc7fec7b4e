/*
 * Fills a row of hero cards from records of differing types, which is why a value may be read
 * under either of two field names.
 */
#include "widgets/heroes/hero_row.h"

#include "data/missing_rows.h"
#include "engine/scene/component_class.h"
#include "protocol/common.h"
#include "protocol/read_fields.h"
#include "tables/rows/heroes.h"

namespace game {

static const ComponentClass<HeroRow> kHeroRowClass;

void HeroRow::Add(const MessageRecord& hero) {
  const auto number = [&hero](FieldNames names) { return static_cast<int32_t>(ReadNumber(hero, names)); };
  const auto form = RowLoggedOnce<HeroTemplateVO>(number({"heroId", "heroModelId"}));
  if (!form) return;
  // The count grows only after the table row is found, so a skipped hero leaves no gap among the
  // cards.
  HeroPortraitCtrl& portrait = copies_.At(shown_++, sample_);
  portrait.node().SetActive(true);
  const int32_t stars = number({"traitLv"});
  portrait.SetPortrait(number({"skinId", "skinCode"}), *form, stars > 0 ? stars : form->star,
                       ReadNumber(hero, {"fightPower"}), 0, number({"lv", "level"}));
}

}  // namespace game
