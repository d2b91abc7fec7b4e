#include "data/open_panels.h"

#include "ui/framework/ui_context.h"

namespace game {

void OpenGlobalPanel(std::string_view id, Args args) {
  UIPanelManagerGlobal::Instance().OpenPanel(id, std::move(args));
}

void OpenLocalPanel(std::string_view id, Args args) {
  UIPanelManagerLocal::Instance().OpenPanel(id, std::move(args));
}

void CloseGlobalPanel(std::string_view id) {
  if (UIPanelManagerGlobal::Instance().IsPanelOpen(id)) UIPanelManagerGlobal::Instance().ClosePanel(id);
}

void CloseLocalPanel(std::string_view id) {
  if (UIPanelManagerLocal::Instance().IsPanelOpen(id)) UIPanelManagerLocal::Instance().ClosePanel(id);
}

bool IsPanelActive(std::string_view id) {
  if (!UiContext::Exists() || !UIPanelManagerLocal::Instance().IsPanelOpen(id)) return false;
  const auto panel = UIPanelManagerLocal::Instance().TryGetPanel(std::string(id));
  return panel && panel->isUIActive();
}

}  // namespace game
