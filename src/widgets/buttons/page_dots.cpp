/*
 * Lights the dot of the shown page among one dot per page, reusing dots from earlier calls.
 */
#include "widgets/buttons/page_dots.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<PageDots> kPageDotsClass;

void PageDots::Show(int32_t pages, int32_t shown) {
  if (pages == 1) pages = 0;  // nowhere to turn to
  for (int32_t page = 0; page < pages; ++page) {
    UISprite& dot = dots_.At(static_cast<size_t>(page), sample_);
    dot.node().SetActive(true);
    dot.SetSprite(page == shown ? "ui/page_on" : "ui/page_off");
  }
  // Dots left from a longer row are hidden; with no pages, that is all of them.
  dots_.HideFrom(static_cast<size_t>(pages));
}

}  // namespace game
