#pragma once

#include <string_view>
#include <vector>

#include "engine/base/value.h"

namespace game {

// Openings beside that of a panel's sample, for one whose list leads to pages of their own. The check of all
// panels pays on each of them, calmly and in haste. One static object, beside the sample.
class PanelPages {
 public:
  using List = std::vector<Args>;

  // `pages` is asked once the player is there who has them all, and what comes before the panel.
  PanelPages(std::string_view id, std::string_view player, List (*pages)());
  static List PagesOf(std::string_view id);
  static std::string_view PlayerOf(std::string_view id);  // the sample's, if the panel has no pages
};

}  // namespace game
