#pragma once

#include <string_view>
#include <vector>

#include "engine/base/value.h"

namespace game {

// Openings beside that of a panel's sample, for one whose list leads to pages of their own. The check of all
// panels pays on each of them. One static object, beside the sample.
class PanelPages {
 public:
  using List = std::vector<Args>;

  // `pages` is asked once the sample player is there, and what comes before the panel.
  PanelPages(std::string_view id, List (*pages)());
  static List PagesOf(std::string_view id);
};

}  // namespace game
