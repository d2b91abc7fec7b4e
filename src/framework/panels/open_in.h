#pragma once

#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"

namespace game {

// Opens a panel in this manager, whatever its folder, and hands it over once it stands; null if nothing was
// opened.
template <size_t needed, class... Parameters, class... Given>
KXTask<Ref<UIPanelCtrlBase>> OpenIn(UIPanelManager& manager, const PanelId<needed, Parameters...>& panel,
                                    const Given&... values) {
  static_assert(needed <= sizeof...(Given) && sizeof...(Given) <= sizeof...(Parameters),
                "schema/panels.list tells what this panel opens with");
  return [&]<size_t... I>(std::index_sequence<I...>) {
    return manager.OpenPanelAwait(std::string(panel),
                                  {Value(std::tuple_element_t<I, std::tuple<Parameters...>>{values})...});
  }
  (std::index_sequence_for<Given...>());
}

}  // namespace game
