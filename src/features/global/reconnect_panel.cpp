#include "core/lifetime.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/game_flow.h"
#include "features/global/public/dialogs.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "panels/ReconnectPanel.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/toast.h"
#include "shell/tokens.h"

namespace game::global {
namespace {

constexpr int kMaxReconnects = 4;
PerLogin<int> reconnectTimes;  // since the last answer

// Tells that the connection is lost, and tries again when the player wants to.
class UIReconnectPanel : public PanelOf<panels::ReconnectPanel> {
 public:
  // The session rests until the button is pressed, so nothing that waits for it may lie in the way.
  void OnOpen(std::string text) override {
    if (!text.empty()) lblDes->SetText(text);
    if (PointerEvents::Exists()) Keep(PointerEvents::Current().urgent.Hold());
    Keep(PauseFight());
    ForceInputCtrl::Hide();
    TopPanelWindow::HideFlower();
  }
  void CloseClick() override {}

  void Reconnect() {
    if (!NetService::Exists()) return;
    if (Device::Current().Reachability() == Network::None) return Toast("NO_network");
    ClosePanel();
    ++*reconnectTimes;
    NetService::Current().ResendExceptionPackage();
  }

 private:
  Field<UILabel> lblDes{"lblDes"};
};

const PanelClass<UIReconnectPanel, &UIReconnectPanel::Reconnect> kReconnectPanel(panels::ReconnectPanel);

void GiveUp() {
  GameStateManager& game = GameStateManager::Instance();
  // At the login, which the player has not left, only the requests end.
  if (game.IsIn(GameState::GS_LOGIN)) return game.ClearLastUserData();
  game.ReturnTOLogin(Leaving::CutOff);
}

}  // namespace

void OpenReconnectPanel(std::string_view text) {
  if (*reconnectTimes < kMaxReconnects) return Open(panels::ReconnectPanel, text);
  *reconnectTimes = 0;
  World::Current().Post(GiveUp);  // the session is in the middle of its update
}

void NoteConnection() { *reconnectTimes = 0; }

bool ReconnectPanelIsOpen() { return UIPanelManagerGlobal::Instance().IsPanelOpen(panels::ReconnectPanel); }

}  // namespace game::global
