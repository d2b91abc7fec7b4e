#include "framework/panels/panel_pages.h"

#include <map>
#include <string>

namespace game {
namespace {

auto& ListsOfPages() {
  static auto* lists = new std::map<std::string, PanelPages::List (*)(), std::less<>>();
  return *lists;
}

}  // namespace

PanelPages::PanelPages(std::string_view id, List (*pages)()) { ListsOfPages().emplace(id, pages); }

PanelPages::List PanelPages::PagesOf(std::string_view id) {
  const auto list = ListsOfPages().find(id);
  return list == ListsOfPages().end() ? List() : list->second();
}

}  // namespace game
