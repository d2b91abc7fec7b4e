/*
 * Goes straight to the scene's manager, without asking CheckPanelFunction first.
 */
#include "framework/panels/open_panel.h"

#include "framework/ui_context.h"

namespace game {

void MUtils::OpenPanel(std::string_view p_panelID, Args obj) {
  UIPanelManagerLocal::Instance().OpenPanel(p_panelID, std::move(obj));
}

}  // namespace game
