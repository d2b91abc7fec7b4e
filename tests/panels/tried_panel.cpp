#include "panels/tried_panel.h"

#include "framework/panels/open.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"

namespace game {
namespace {

constexpr double kEntranceSeconds = 2;

std::set<std::string> OpenPanels() {
  std::set<std::string> ids;
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) ids.insert(entry.id);
  }
  return ids;
}

}  // namespace

Ref<UIPanelCtrlBase> TriedPanel::Panel() const {
  return ManagerOf(id_).IsPanelOpen(id_) ? ManagerOf(id_).TryGetPanel(id_) : nullptr;
}

void TriedPanel::Prepare() {
  if (const auto before = PanelSample::Of(id_).before) before();
  game_.Settle();
  before_ = OpenPanels();
}

void TriedPanel::Open() {
  const auto args = PanelSample::Of(id_).args;
  game_.Open(id_, args ? args() : Args());
  game_.Pass(kEntranceSeconds);
}

std::set<std::string> TriedPanel::Others() const {
  std::set<std::string> others = OpenPanels();
  std::erase_if(others, [this](const std::string& id) { return id == id_ || before_.contains(id); });
  return others;
}

void TriedPanel::CloseOthers(bool itself_too) {
  for (const std::string& id : Others()) game_.Close(id);
  if (itself_too && Panel()) game_.Close(id_);
}

}  // namespace game
