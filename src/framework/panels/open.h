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

template <class... Parameters, size_t... I, class... Given>
void Open(std::string_view panel, std::tuple<Parameters...>*, std::index_sequence<I...>,
          const Given&... values) {
  Open(panel, {Value(std::tuple_element_t<I, std::tuple<Parameters...>>{values})...});
}

}  // namespace detail

// Opens a panel: Open(panels::FbStarAwardUIpanel, level, box). The player is told when its function is
// closed, or when this version lacks the screen.
template <size_t needed, class... Parameters, class... Given>
void Open(const PanelId<needed, Parameters...>& panel, const Given&... values) {
  static_assert(needed <= sizeof...(Given) && sizeof...(Given) <= sizeof...(Parameters),
                "schema/panels.list tells what this panel opens with");
  detail::Open(panel, static_cast<std::tuple<Parameters...>*>(nullptr), std::index_sequence_for<Given...>(),
               values...);
}

// Whether this version or its scripts have the screen.
bool HasScreen(std::string_view panel);

// Panels of the folder "Global" outlive the scene, all others belong to it.
UIPanelManager& ManagerOf(std::string_view panel);

}  // namespace game
