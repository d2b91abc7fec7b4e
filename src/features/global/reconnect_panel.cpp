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
#include "shell/lost_server.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"

namespace game::global {
namespace {

constexpr int kMaxReconnects = 4;
PerLogin<int> reconnectTimes;  // since the last answer

void GiveUp() {
  GameStateManager& game = GameStateManager::Instance();
  // At the login, which the player has not left, only the requests end.
  if (game.IsIn(GameState::GS_LOGIN)) return game.ClearLastUserData();
  game.ReturnTOLogin(Leaving::CutOff);
}

// Tells that the connection is lost, and tries again when the player wants to.
class UIReconnectPanel : public PanelOf<panels::ReconnectPanel> {
 public:
  // The session rests until the button is pressed, so nothing that waits for it may lie in the way.
  void OnOpen(std::string text) override {
    if (!text.empty()) lblDes->SetText(text);
    reconnect->label->SetText(TextOf(ServerWatch::Get().KnowsLogin() ? "Reconnect_Retry" : "Login_SignIn"));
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
    if (!ServerWatch::Get().KnowsLogin()) return World::Current().Post(GiveUp);
    ++*reconnectTimes;
    NetService::Current().ResendExceptionPackage();
  }

 private:
  Field<UILabel> lblDes{"lblDes"};
  Field<UIButton3> reconnect{"reconnect"};
};

const PanelClass<UIReconnectPanel, &UIReconnectPanel::Reconnect> kReconnectPanel(panels::ReconnectPanel);

}  // namespace

void OpenReconnectPanel(std::string_view text) {
  if (*reconnectTimes < kMaxReconnects) return Open(panels::ReconnectPanel, text);
  *reconnectTimes = 0;
  World::Current().Post(GiveUp);  // the session is in the middle of its update
}

void NoteConnection() { *reconnectTimes = 0; }

bool ReconnectPanelIsOpen() { return UIPanelManagerGlobal::Instance().IsPanelOpen(panels::ReconnectPanel); }

}  // namespace game::global
