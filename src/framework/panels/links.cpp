/*
 * Sends a link's target to the global or the scene's panel manager. "Global/" counts anywhere in
 * the target, not just at its start.
 */
#include "framework/panels/links.h"

#include "framework/ui_context.h"
#include "panels/TASKPANEL.h"
#include "panels/UITaskNewPanel.h"

namespace game {

void OpenGotoLink(std::string_view target) {
  constexpr int kTaskFunction = 4;
  if (target.find("Global/") != target.npos) {
    UIPanelManagerGlobal::Instance().OpenPanel(target);
  } else if (target == UIPanelDefine::TASKPANEL) {
    // The old task panel's id opens UITaskNewPanel instead, with 4 as its value.
    UIPanelManagerLocal::Instance().OpenPanel(UIPanelDefine::UITaskNewPanel, {kTaskFunction});
  } else {
    UIPanelManagerLocal::Instance().OpenPanel(target);
  }
}

}  // namespace game
