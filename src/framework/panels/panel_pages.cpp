/*
 * Maps a panel id to a player and a function that lists further openings. Static PanelPages
 * objects fill the map; PagesOf calls the function anew on each request.
 */
#include "framework/panels/panel_pages.h"

#include <map>
#include <string>

#include "framework/panels/panel_sample.h"

namespace game {
namespace {

struct OwnPages {
  std::string_view player;
  PanelPages::List (*pages)();
};

auto& ListsOfPages() {
  // Built on first use, so static objects can register in any order.
  static auto* lists = new std::map<std::string, OwnPages, std::less<>>();
  return *lists;
}

}  // namespace

PanelPages::PanelPages(std::string_view id, std::string_view player, List (*pages)()) {
  // The first entry for an id stays. The player's text is not copied and must outlive the map.
  ListsOfPages().emplace(id, OwnPages{player, pages});
}

PanelPages::List PanelPages::PagesOf(std::string_view id) {
  const auto list = ListsOfPages().find(id);
  return list == ListsOfPages().end() ? List() : list->second.pages();
}

std::string_view PanelPages::PlayerOf(std::string_view id) {
  const auto list = ListsOfPages().find(id);
  return list == ListsOfPages().end() ? PanelSample::Of(id).player : list->second.player;
}

}  // namespace game
