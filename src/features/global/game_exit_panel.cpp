/*
 * Asks whether to quit and keeps the quit button locked for the first seconds. UnlockExit counts
 * down in the caption and then enables the button, whose state is what ExitGame goes by.
 */
#include "features/global/game_exit_panel.h"

#include "engine/app.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/GameExitPanel.h"
#include "platform/platform_manager.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"

namespace game::global {
namespace {

constexpr int kExitLockSeconds = 3;

// Asks whether to quit the game.
class UIGameExit : public PanelOf<panels::GameExitPanel> {
 public:
  void OnOpen() override {
    Keep(PauseFight());
    // A countdown left from an earlier opening would enable the button too soon for this one.
    StopRoutines();
    StartRoutine(UnlockExit(*exitBtn, *ExitLabel));
  }
  void OnButtonExit() { ExitGame(*exitBtn); }
  void OnCancel() { ClosePanel(); }

 private:
  Field<UIButton3> exitBtn{"exitBtn"};
  Field<UILabel> ExitLabel{"ExitLabel"};
};

const PanelClass<UIGameExit, &UIGameExit::OnButtonExit, &UIGameExit::OnCancel> kGameExitPanel(
    panels::GameExitPanel);

}  // namespace

Routine UnlockExit(UIButton3& button, UILabel& caption) {
  button.SetIsEnabled(false);
  // Shows 3, 2 and 1 for a real second each, so a stopped game clock does not hold up the
  // unlocking.
  for (int exitTime = kExitLockSeconds; exitTime > 0; --exitTime) {
    caption.SetText(TextOf("Exit_lable_UnExit", exitTime));
    co_await RealSeconds(1);
  }
  caption.SetText(TextOf("Exit_lable_Exit"));
  button.SetIsEnabled(true);
}

void ExitGame(const UIButton3& button) {
  if (!button.isEnabled()) return;
  PlatformManager::Exit();
  if (App::Exists()) App::Current().Quit();
}

}  // namespace game::global
