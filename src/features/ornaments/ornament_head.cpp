/*
 * Draws the parts that ornament screens share: the head with icon, name, level, refinement and
 * wearer, and the blocks of attribute lines. A head is filled from the table row first, and an
 * owned ornament then adds its own labels on top. Attribute blocks reuse the lines already in the
 * layout and hide those without a text.
 */
#include "features/ornaments/ornament_head.h"

#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "engine/scene/component_class.h"
#include "engine/text.h"
#include "framework/anim/number_effect.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ornaments.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/attribute_line.h"

// What screens show of an ornament: what it is, and what it does for its hero.
namespace game::ornaments {

static const ComponentClass<OrnamentHead> kHeadClass;

// Where a layout wants it, a value counts on from what it was.
static void CountTo(const Ref<UILabel>& label, std::string_view text) {
  // Labels without this component keep the plain text they were given.
  NumberEffect* const number = label->node().GetComponent<NumberEffect>().Get();
  if (!number) return;
  // The number is parsed without its sign: "12.5%" counts to 12.5 with "%" put back as the ending.
  // The ending is cleared for plain numbers, since the label may have shown a percentage before.
  // Text that is no number counts to 0.
  const bool is_percent = text.ends_with('%');
  if (is_percent) text.remove_suffix(1);
  number->lastStr = is_percent ? "%" : "";
  number->SetNumValue(ParseNumber<float>(text).value_or(0));
}

std::string NameOf(const OrnamentsTemplateVO& row) {
  return MUtils::Colored(MUtils::GetItemQualityColor(row.grade), TextOf(row.nameID));
}

std::string OwnedText(int64_t count) {
  // A count of zero or less reads as a coloured 0.
  return count > 0 ? Join(count) : MUtils::Colored(palette::kLack, "0");
}

void OrnamentHead::Show(const OrnamentDataInfo& ornament) {
  // Must come first, because it empties the three labels that are filled below.
  Show(*ornament.ornamentsTempVO);
  const OrnamentsInfo& record = *ornament.OrnamentBagInfo;
  part::ShowText(lblLevel, {ornament.IsExperience() ? "" : TextOf("Level_Short", record.lv)});
  part::ShowText(lblStar, {record.refinelv > 0 ? TextOf("Ornament_Refined", record.refinelv) : ""});
  // No hero is found for an ornament that nobody wears, and the label stays empty.
  const auto wearer = HeroQueries::GetHeroDataByHeroKey(record.heroKey);
  part::ShowText(lblEquipHeroDes,
                 {wearer ? TextOf("Ornament_WornBy", TextOf(wearer->heroTmpl->nameType)) : ""});
}

void OrnamentHead::Show(const OrnamentsTemplateVO& row) {
  equipIcon->SetOrnamentWithOutName(row);
  lblName->SetText(NameOf(row));
  for (const Ref<UILabel>& label : {Ref(lblLevel), Ref(lblStar), Ref(lblEquipHeroDes)})
    part::ShowText(label, {""});
}

void OrnamentHead::ShowPiece(const OrnamentsTemplateVO& row) {
  // Sets the name and clears the labels; the icon is then replaced by that of the piece.
  Show(row);
  equipIcon->SetOrnamentChipTempVO(row);
}

void ShowAttributes(Node& block, const AttributeTexts& texts, NextIs next) {
  size_t i = 0;
  // Hidden lines are included, or those switched off by a shorter list could not come back for a
  // longer one.
  for (AttributeLine* line : block.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    line->node().SetActive(i < texts.size());
    // With four lines and two texts, the first two are filled and the others hidden. Texts beyond
    // the last line are not shown.
    if (i >= texts.size()) continue;
    const AttributeText& text = texts[i++];
    line->Show(TextOf(text.key), text.now, text.next);
    // Runs after Show, so that the counting takes over from the plain value.
    CountTo(line->value, text.now);
    MUtils::AddAttrIcon(&line->node(), text.key);
    part::Show(line->icon, true);
    if (next == NextIs::Gain) part::Show(line->arrow, false);
  }
  block.SetActive(!texts.empty());
}

}  // namespace game::ornaments
