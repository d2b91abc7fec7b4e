/*
 * Sends the target of a link to the manager that keeps such panels: one with "Global/" anywhere in
 * it goes to the global manager, the rest to the scene's.
 */
#include "ui/framework/panels/links.h"

#include "panels/TASKPANEL.h"
#include "panels/UITaskNewPanel.h"
#include "ui/framework/ui_context.h"

namespace game {

void OpenGotoLink(std::string_view target) {
  constexpr int kTaskFunction = 4;
  if (target.find("Global/") != target.npos) {
    UIPanelManagerGlobal::Instance().OpenPanel(target);
  } else if (target == UIPanelDefine::TASKPANEL) {
    // The number reaches OnOpen as the only argument.
    UIPanelManagerLocal::Instance().OpenPanel(UIPanelDefine::UITaskNewPanel, {kTaskFunction});
  } else {
    UIPanelManagerLocal::Instance().OpenPanel(target);
  }
}

}  // namespace game
