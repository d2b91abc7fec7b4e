/*
 * Fills the cells of a server chooser from the data object that each cell is given. SetInfo reads
 * that object at each fill and writes the labels and marks. The cell for a server with a role
 * builds on the plain server cell through ShowServer, so name and status look alike in both.
 */
#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/login/title.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"

// Cells for a chooser that groups the servers into areas.
namespace game::login {
namespace {

// A server.
class UIItemChooseServerDetail : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { ShowServer(*Data<GameServerVO>()); }

 protected:
  void ShowServer(const GameServerVO& server) {
    lblServerName->SetText(server.serverName);
    ShowServerStatus(*serverStatus, server);
  }

 private:
  Field<UILabel> lblServerName{"lblServerName"};
  Field<UISprite> serverStatus{"serverStatus"};
};

// A server on which the account has a role.
class UIItemChooseEverLoginedServerDetail : public UIItemChooseServerDetail {
 public:
  // The data here is a role, not a server, so the base SetInfo isn't called; only its ShowServer
  // is used, with the server that the role points to.
  void SetInfo() override {
    const auto role = Data<GameServerEverLogedVO>();
    ShowServer(*role->serverVOInfo);
    lblServerNumber->SetText(Join("S", role->serverVOInfo->showServerID));
    lblRoleName->SetText(role->name);
    lblRoleLev->SetText(Join(role->level));
    headIcon->SetImage(role->headIcon);
  }

 private:
  Field<UILabel> lblServerNumber{"lblServerNumber"};
  Field<UILabel> lblRoleName{"lblRoleName"};
  Field<UILabel> lblRoleLev{"lblRoleLev"};
  Field<UIImageCtrl> headIcon{"headIcon"};
};

// An area: "S1~S20", or the servers with a role of the account.
class UIItemChooseServerArea : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    lblArea->SetText(Caption(*Data<GameServerArea>()));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectedBg->SetActive(selected); }

 private:
  static std::string Caption(const GameServerArea& area) {
    const auto& servers = area.gameServers;
    // Asked before the empty check, so the player's own group keeps its name even without servers.
    if (area.areaID == GameServerArea::kOwnServers) return TextOf("Login_My_Logind_Servers");
    if (servers.empty()) return {};
    const std::string first = Join("S", servers.front()->showServerID);
    // The range is taken from the first and the last entry, so the list must be in order of
    // number. A single server 5 gives "S5", not "S5~S5".
    return servers.size() == 1 ? first : Join(first, "~S", servers.back()->showServerID);
  }

  Field<UILabel> lblArea{"lblArea"};
  Field<Node> selectedBg{"selectedBg"};
};

const ComponentClass<UIItemChooseServerDetail> kServerDetailCell;
const ComponentClass<UIItemChooseEverLoginedServerDetail> kOwnServerCell;
const ComponentClass<UIItemChooseServerArea> kAreaCell;

}  // namespace
}  // namespace game::login
