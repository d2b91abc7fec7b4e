/*
 * Looks at two stacks: that of the part's own manager, then the global one.
 */
#include "framework/panels/in_reach.h"

#include "framework/panels/panel.h"
#include "framework/ui_context.h"

namespace game {

bool IsInReach(const Component& part) {
  const auto panel = part.node().GetComponentInParent<UIPanelCtrlBase>();
  if (!panel || !panel->isUIActive() || !panel->uimgr().IsTopPanel(panel->PanelID())) return false;
  const PanelStack::Entry* overlay = UiContext::Current().global.Stack().Top();
  // A global top entry covers from layer 1 up, unless it is this panel.
  return !overlay || overlay->layer < 1 || overlay->id == panel->PanelID();
}

}  // namespace game
