/*
 * Lets the player choose a game server and, on a second panel, the region whose centre server is
 * used. The server panel draws the login's servers in a grid, with two more cells for the chosen
 * and the last one; all of them are ServerCells, and a tap on one goes to Login().ChooseServer.
 * MakeServList builds the whole view from the login's current data, so it can be called again to
 * refresh an open panel. The region panel stores the address that belongs to the choice and hands
 * it to StartUpPort.
 */
#include "data/role/role_data_center.h"
#include "engine/preferences.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseServerPanel.h"
#include "panels/SelectAreaPanelPanel.h"
#include "platform/analytics.h"
#include "platform/login/start_up_port.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::login {
namespace {

// A server with its state, and the account's role there.
class ServerCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    constexpr std::string_view kStates[] = {"Login_ServerClosed", "Login_ServerNew", "Login_ServerBusy"};
    const auto server = Data<GameServerVO>();
    // Null if the list has no role of the account on this server; the role line is then empty and
    // the icon hidden.
    const auto role = RoleOn(*server);
    lblServerName->SetText(ServerCaption(*server));
    ShowServerStatus(*serverStatus, *server);
    // Guards the index into kStates: a state for which StatusOf gives nothing gets an empty text.
    // Each state that StatusOf knows needs an entry in kStates, at the place of its number.
    const bool known = !GameServers::StatusOf(server->serverState).empty();
    state->SetText(known ? TextOf(kStates[server->serverState]) : "");
    chosen->SetActive(server == Login().GetEffectServerInfo());
    lblRoleName->SetText(role ? TextOf("Login_RoleLine", EscapeMarkup(role->name), role->level) : "");
    headIcon->node().SetActive(role && role->headIcon > 0);
    if (role && role->headIcon > 0) headIcon->SetImage(role->headIcon);
  }

 private:
  // The list tells of the account's roles as they were when it came; the one that plays may have changed.
  static Shared<const GameServerEverLogedVO> RoleOn(const GameServerVO& server) {
    const auto listed = Login().GetEverLogined(server.serverID);
    const RoleInfoBean& playing = RoleDataCenter::Info();
    // The listed entry is used as it is unless a role is loaded, which a roleKey of 0 denies, and
    // this is the server in effect.
    if (!listed || playing.roleKey == 0 || Login().GetEffectServerId() != Join(server.serverID))
      return listed;
    // A copy, so that the login's own list stays as it came. If it says level 12 and the role has
    // reached 15, the cell shows 15, while the fields not set here keep their listed values.
    const auto now = MakeShared<GameServerEverLogedVO>(*listed);
    now->name = playing.name;
    now->level = playing.lv;
    now->headIcon = playing.image;
    return now;
  }

  Field<UILabel> lblServerName{"lblServerName"};
  Field<UISprite> serverStatus{"serverStatus"};
  Field<UILabel> state{"state"};
  Field<UILabel> lblRoleName{"lblRoleName"};
  Field<UIImageCtrl> headIcon{"headIcon"};
  Field<Node> chosen{"chosen"};
};

// All servers, with the chosen one and the last one above them.
class UIChooseServerPanel : public PanelOf<panels::ChooseServerPanel>, public ServerListScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<ServerListScreen>::Fill(*this));
    MakeServList();
  }

  void MakeServList() override {
    // The grid goes back to its top with each rebuild, also when the panel was already open.
    servGrid->SetInfoList(Login().SortedForChoice(), servItem, {.bResetPos = true});
    servGrid->SetItemCallbackAction({this, &UIChooseServerPanel::OnServSelected});
    ShowEntry(*currentSelectServerItem, Login().GetEffectServerInfo());
    ShowEntry(*lastLoginServerItem, Login().lastLoginGameServer);
    noLastLoginServerGo->SetActive(!Login().lastLoginGameServer);
  }

 private:
  void ShowEntry(ServerCell& cell, const Shared<GameServerVO>& server) {
    // Without a server the cell is hidden and Show is skipped, since SetInfo reads the server
    // without a check.
    cell.node().SetActive(static_cast<bool>(server));
    cell.SetCallbackAction({this, &UIChooseServerPanel::OnServSelected});
    if (server) cell.Show(server);
  }
  void OnServSelected(UISuperGridItemCtrl& cell) {
    // The grid and both single cells end here, so tapping the server already chosen also chooses
    // it again and closes the panel.
    Login().ChooseServer(cell.Data<GameServerVO>());
    ClosePanel();
  }

  Field<UISuperGrid> servGrid{"servGrid"};
  Field<ServerCell> servItem{"servItem"};
  Field<ServerCell> currentSelectServerItem{"currentSelectServerItem"};
  Field<ServerCell> lastLoginServerItem{"lastLoginServerItem"};
  Field<Node> noLastLoginServerGo{"noLastLoginServerGo"};
};

// Each region has a centre server of its own, whose address is a setting.
class UISelectAreaPanel : public PanelOf<panels::SelectAreaPanelPanel> {
 public:
  void OnOpen() override {
    Analytics::Get().SendGameLog(PublisherLog::BeginArea, "进入选大区");
    const std::string current = StartUpPort::Get().Info().centerServerAddress;
    // The test for an empty address keeps a region whose setting is empty from being marked when
    // no centre server is known either.
    americaMark->SetActive(!current.empty() && current == StartUpPort::Get().Setting(kAmerica));
    europeMark->SetActive(!current.empty() && current == StartUpPort::Get().Setting(kEurope));
  }
  void OnNorthAmerica() { GoTo(kAmerica, PublisherLog::EndAmerica, "选择美洲大区"); }
  void OnEurope() { GoTo(kEurope, PublisherLog::EndEurope, "选择欧洲大区"); }

 private:
  static constexpr std::string_view kAmerica = "centerServNorthAmerica", kEurope = "centerServEurope";

  void GoTo(std::string_view region, PublisherLog log, std::string_view activity) {
    // The panel closes in any case. If the region has no address, that is all that happens, and
    // the stored centre server stays.
    ClosePanel();
    const std::string address = StartUpPort::Get().Setting(region);
    if (address.empty()) return;
    // Stored before the change is started, so that the preference already holds the new address
    // when ChangeCenterServ runs.
    Preferences::Current().SetString("CenterServ", address);
    Analytics::Get().SendGameLog(log, activity);
    StartUpPort::Get().ChangeCenterServ(address);
  }

  Field<Node> americaMark{"americaMark"};
  Field<Node> europeMark{"europeMark"};
};

const ComponentClass<ServerCell> kServerCell;
const PanelClass<UIChooseServerPanel> kChooseServerPanel(panels::ChooseServerPanel);
const PanelClass<UISelectAreaPanel, &UISelectAreaPanel::OnNorthAmerica, &UISelectAreaPanel::OnEurope>
    kSelectAreaPanel(panels::SelectAreaPanelPanel);
const PanelSample kChooseServerSample(panels::ChooseServerPanel, {.before = OpenStage});

}  // namespace
}  // namespace game::login
