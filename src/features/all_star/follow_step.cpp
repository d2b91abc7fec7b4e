/*
 * Moves the player from the screen of a finished championship step to the screen of the step that
 * has come. FollowStep compares the given panel with the screen the data center names, asks
 * IsElsewhere whether other business lies on top of it, then closes the panels of the list, the
 * given panel itself, and goes to the new screen.
 */
#include "features/all_star/follow_step.h"

#include <algorithm>

#include "data/go_to.h"
#include "framework/panels/panel_manager.h"
#include "framework/ui_context.h"
#include "panels/AllStar32TopPanel.h"
#include "panels/AllStarAwardPanel.h"
#include "panels/AllStarBuyChallege.h"
#include "panels/AllStarEnterPanel.h"
#include "panels/AllStarGuessHistoryPanel.h"
#include "panels/AllStarPanel.h"
#include "panels/AllStarPreheatingHelpPanel.h"
#include "panels/AllStarPreheatingRankPanel.h"
#include "panels/FormationPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "panels/UIAllStarAwardPreviewPanel.h"
#include "panels/UIAllStarRankingPanel.h"

namespace game::all_star {
namespace {

// What the screens of its steps open, and what ends with them.
constexpr std::string_view kOpenedBySteps[] = {
    panels::AllStarPreheatingRankPanel, panels::AllStarPreheatingHelpPanel,
    panels::OtherPlayerInfoPanel,       panels::UIAllStarAwardPreviewPanel,
    panels::AllStarGuessHistoryPanel,   panels::AllStarBuyChallege,
    panels::AllStarAwardPanel,          panels::UIAllStarRankingPanel,
    panels::RoleGodBeastDetailPanel,    panels::FormationPanel,
    panels::AllStar32TopPanel,          panels::AllStarPanel,
    panels::AllStarEnterPanel,
};

// Whether the player has gone on from a screen to something else, such as the shop or the arena.
bool IsElsewhere(const UIPanelCtrlBase& panel) {
  // The search starts at the panel's own entry, so whatever lies below it has no say. A panel that
  // isn't on the stack gives an empty range, and the answer is no.
  const auto& entries = UIPanelManagerLocal::Instance().Stack().Entries();
  const auto own = std::ranges::find(entries, panel.PanelID(), &PanelStack::Entry::id);
  return std::any_of(own, entries.end(), [&](const PanelStack::Entry& above) {
    // Popups don't count, nor do the panels FollowStep closes by itself.
    return above.fullscreen && above.id != panel.PanelID() &&
           std::ranges::count(kOpenedBySteps, above.id) == 0;
  });
}

}  // namespace

bool FollowStep(UIPanelCtrlBase& panel) {
  const std::string_view screen = LocalStars::ScreenOfStep();
  if (screen == panel.PanelID() || IsElsewhere(panel)) return false;
  UIPanelManager& screens = UIPanelManagerLocal::Instance();
  // Nothing is closed before both checks have passed, so an answer of false leaves the screens as
  // they were.
  for (const std::string_view opened : kOpenedBySteps) {
    if (screens.IsPanelOpen(opened)) screens.ClosePanel(opened);
  }
  panel.ClosePanel();
  GoTo(screen);
  return true;
}

}  // namespace game::all_star
