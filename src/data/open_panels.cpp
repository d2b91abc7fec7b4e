/*
 * Asks the two panel managers about panels and closes them, and runs callbacks when a panel
 * closes. The waits live in one object per login, which listens to the close delegate.
 */
#include "data/open_panels.h"

#include "core/lifetime.h"
#include "data/lists.h"
#include "framework/ui_context.h"

namespace game {
namespace {

struct CloseWaits : Object {
  using Wait = std::pair<std::string, void (*)()>;

  CloseWaits() { UiContext::Current().redPoints.panelCloseDelegate.Add(this, &CloseWaits::OnPanelClose); }

  void OnPanelClose(const std::string& id) {
    const auto is_due = [&](const Wait& wait) { return wait.first == id; };
    // The due waits are copied and erased before any is called, so a callback may wait for the
    // same panel again without disturbing this loop or being called twice in it.
    const std::vector<Wait> due = Where(waits, is_due);
    std::erase_if(waits, is_due);
    for (const Wait& wait : due) wait.second();
  }

  std::vector<Wait> waits;
};
PerLogin<CloseWaits> close_waits;

}  // namespace

void CloseGlobalPanel(std::string_view id) {
  if (UIPanelManagerGlobal::Instance().IsPanelOpen(id)) UIPanelManagerGlobal::Instance().ClosePanel(id);
}

void CloseLocalPanel(std::string_view id) {
  if (UIPanelManagerLocal::Instance().IsPanelOpen(id)) UIPanelManagerLocal::Instance().ClosePanel(id);
}

bool IsPanelActive(std::string_view id) {
  if (!IsLocalPanelOpen(id)) return false;
  const auto panel = UIPanelManagerLocal::Instance().TryGetPanel(std::string(id));
  return panel && panel->isUIActive();
}

bool IsLocalPanelOpen(std::string_view id) {
  // The context is tested first, so the manager is not reached while there is none.
  return UiContext::Exists() && UIPanelManagerLocal::Instance().IsPanelOpen(id);
}

void WhenPanelCloses(std::string_view id, void (*closed)()) {
  CloseWaits::Wait wait(id, closed);
  // The same function waits only once per panel; different functions may wait for the same one.
  if (!Contains(close_waits->waits, wait)) close_waits->waits.push_back(std::move(wait));
}

}  // namespace game
