#pragma once

#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"

namespace game {

// Opens a panel in this manager, whatever its folder, and hands it over once it stands; null if nothing was
// opened.
template <size_t needed, class... Parameters, class... Given>
KXTask<Ref<UIPanelCtrlBase>> OpenIn(UIPanelManager& manager, const PanelId<needed, Parameters...>& panel,
                                    const Given&... values) {
  return detail::OpenWith(
      [&](std::initializer_list<Value> list) { return manager.OpenPanelAwait(std::string(panel), list); },
      panel, values...);
}

}  // namespace game
