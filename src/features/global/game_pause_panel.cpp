/*
 * Holds a pause of the game for as long as the panel is open, and lets the player go on or return
 * to the login.
 */
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/UIGamePausePanel.h"
#include "shell/game_state.h"
#include "shell/tokens.h"

namespace game::global {
namespace {

// For the one edition whose platform asks the game to pause.
class UIGamePausePanel : public PanelOf<panels::UIGamePausePanel> {
 public:
  void OnOpen() override { pause_ = PauseGame(); }
  void OnClose() override { pause_ = nullptr; }

  void OnContinueGame() { ClosePanel(); }
  void OnRestartGame() {
    // Lets go of the pause before leaving, so that the return to the login does not begin under
    // it.
    pause_ = nullptr;
    GameStateManager::Instance().ReturnTOLogin(Leaving::CutOff);
  }

 private:
  PauseToken pause_;
};

const PanelClass<UIGamePausePanel, &UIGamePausePanel::OnContinueGame, &UIGamePausePanel::OnRestartGame>
    kGamePausePanel(panels::UIGamePausePanel);

}  // namespace
}  // namespace game::global
