#include "framework/panels/panel_class.h"
#include "panels/UIGamePausePanel.h"
#include "shell/game_state.h"
#include "shell/tokens.h"

namespace game::global {
namespace {

// For the one edition whose platform asks the game to pause.
class UIGamePausePanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args&) override { pause_ = PauseGame(); }
  void OnClose() override { pause_ = nullptr; }

  void OnContinueGame() { ClosePanel(); }
  void OnRestartGame() {
    pause_ = nullptr;
    GameStateManager::Instance().ReturnTOLogin(false, false);
  }

 private:
  PauseToken pause_;
};

const PanelClass<UIGamePausePanel, &UIGamePausePanel::OnContinueGame, &UIGamePausePanel::OnRestartGame>
    kGamePausePanel(UIPanelDefine::UIGamePausePanel);

}  // namespace
}  // namespace game::global
