/*
 * Fills one attribute row. The overload for numbers turns them into texts and an icon and decides
 * whether there is a next value; the one for texts writes them all.
 */
#include "widgets/texts/attribute_line.h"

#include "engine/scene/palette.h"
#include "shell/texts.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<AttributeLine> kAttributeLineClass;

void AttributeLine::Show(EmHeroAttributes attribute, int64_t now, std::optional<int64_t> next) {
  const bool changes = next && *next != now;
  Show(TextOf(Join("propertyName", static_cast<int32_t>(attribute))), Format("{0:N0}", now),
       changes ? Format("{0:N0}", *next) : "", MUtils::GetAttrIconID(attribute));
  // This comes after the other Show, which sets the colour of a gain: 120 falling to 100 takes the
  // colour of a lack.
  if (nextValue && changes && *next < now) nextValue->SetColor(palette::kLack);
}

void AttributeLine::Show(std::string_view name, std::string_view now, std::string_view next,
                         int32_t imageID) {
  keepsIconRoom ? icon->SetImage(imageID) : part::ShowImage(icon, imageID);
  part::Write(caption, {name});
  part::Write(value, {now});
  part::Show(arrow, !next.empty());
  part::ShowText(nextValue, {next});
  // Undoes the colour of an earlier fall.
  if (nextValue) nextValue->SetColor(palette::kGain);
}

}  // namespace game
