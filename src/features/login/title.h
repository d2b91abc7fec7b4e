#pragma once

#include "framework/panels/panel.h"
#include "platform/login/level_manager_login.h"

namespace game {
class UISprite;
}

namespace game::login {

inline LevelManagerLogin& Login() { return LevelManagerLogin::GetInstance(); }

// A screen of the title. There is nothing behind it to go back to, so the back key offers to quit.
class TitleScreen : public UIPanelCtrlBase {
 public:
  void CloseClick() override;
};

// Opens the chooser, and fetches the servers' states anew.
void OpenServerChooser();
void ShowServerStatus(UISprite& mark, const GameServerVO& server);
std::string ServerCaption(const GameServerVO& server);
// For the samples of the panels that stand on the stage.
void OpenStage();

}  // namespace game::login
