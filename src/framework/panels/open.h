#pragma once

#include <string_view>
#include <tuple>

#include "engine/base/value.h"

namespace game {

class UIPanelManager;

// A panel's id, which knows what the panel opens with: the first `needed` of these values, or more. The ids
// are written from schema/panels.list.
template <size_t needed, class... Parameters>
struct PanelId : std::string_view {
  constexpr explicit PanelId(const char* id) : std::string_view(id) {}
};

namespace detail {

void Open(std::string_view panel, std::initializer_list<Value> values);

// Passes on the values as the panel's parameters.
template <class Opener, size_t needed, class... Parameters, class... Given>
auto OpenWith(Opener open, const PanelId<needed, Parameters...>&, const Given&... values) {
  static_assert(needed <= sizeof...(Given) && sizeof...(Given) <= sizeof...(Parameters),
                "schema/panels.list tells what this panel opens with");
  return [&]<size_t... I>(std::index_sequence<I...>) {
    return open({Value(std::tuple_element_t<I, std::tuple<Parameters...>>{values})...});
  }
  (std::index_sequence_for<Given...>());
}

}  // namespace detail

// Opens a panel: Open(panels::FbStarAwardUIpanel, level, box). The player is told when its function is
// closed.
template <size_t needed, class... Parameters, class... Given>
void Open(const PanelId<needed, Parameters...>& panel, const Given&... values) {
  detail::OpenWith([&](std::initializer_list<Value> list) { detail::Open(panel, list); }, panel, values...);
}

// Panels of the folder "Global" outlive the scene, all others belong to it.
UIPanelManager& ManagerOf(std::string_view panel);

}  // namespace game
