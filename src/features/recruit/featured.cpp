/*
 * Fills a stage slot with a favoured hero's picture, name and chance, and builds the text for the
 * period in which something runs.
 */
#include "features/recruit/public/featured.h"

#include "engine/scene/component_class.h"
#include "shell/event_date.h"
#include "shell/texts.h"

// The heroes who are drawn more often for a time.
namespace game::recruit {

static const ComponentClass<FavouredHeroSlot> kFavouredSlotClass;

void FavouredHeroSlot::Show(const Featured& featured) {
  SetShown(true);
  hero->SetTexture(featured.texture);
  // The parent of the picture is moved and scaled, not the picture itself.
  Node& holder = *hero->node().Parent();
  holder.SetPosition(featured.place);
  // A negative x flips the picture: scale 1.2 mirrored gives (-1.2, 1.2, 1.2).
  holder.SetScale({featured.mirrored ? -featured.scale : featured.scale, featured.scale, featured.scale});
  heroName->SetText(TextOf(featured.name));
  probability->SetText(featured.chance);
  odds->SetActive(!featured.chance.empty());
}

std::string PeriodText(std::string_view key, int64_t start, int64_t end) {
  return TextOf(key, Join(EventDate(start), " – ", EventDate(end)));
}

}  // namespace game::recruit
