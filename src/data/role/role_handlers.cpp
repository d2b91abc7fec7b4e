/*
 * Receives the server's answers about the role, the account, its heroes and its functions, and
 * hands them to the store or to the screen concerned. The constants at the end register the
 * handlers, each matched to its message by its parameter's type, so a new handler has no effect
 * until it is listed there. Handlers that patch the role's record require that it has come. Where
 * something is published, the new value is stored first, so that subscribers can read it.
 */
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/role/store_review.h"
#include "data_types/HERO_BAG_DILATATION.h"
#include "data_types/HERO_GETNEWHERO_DATA.h"
#include "data_types/MountPhone.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/RenamePanel.h"
#include "protocol/answers.h"
#include "protocol/cdk.h"
#include "protocol/heronew.h"
#include "protocol/newguide.h"
#include "protocol/special_price_shop.h"
#include "protocol/verify_phone.h"
#include "protocol/vip.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"

namespace game {
namespace {

using Role = RoleDataCenter;

void GC_Update_Role(const Shared<GC_Update_Role_Msg>& msg) { Role::UpdataRoleBaseMsg(*msg); }
void GC_Update_RoleRes(const Shared<GC_Update_RoleRes_Msg>& msg) { Role::UpdataRoleResourceMsg(*msg); }
void GC_Update_RoleWar(const Shared<GC_Update_RoleWar_Msg>& msg) { Role::UpdataRoleBattleMsg(*msg); }
// Only leaves a mark, which GC_Enter_Game takes, so this answer has to come before that one to
// count.
void GC_FirstLogin(const Shared<GC_FirstLogin_Msg>&) { Role::State().isNewUser = true; }

void GC_Enter_Game(const Shared<GC_Enter_Game_Msg>& msg) {
  // The level read below comes from the role's record, which is empty until the role has come.
  if (!Role::CanPatch(*msg)) return;
  // Whoever has changed to a server that a store reviews gets no more content while he is there.
  if (!Role::switchServer || !IsIOSAuditServer()) {
    // Reached on an ordinary entry, or after a change to a server that is not under review.
    // Otherwise the flag stays up, and the next entry skips the download too.
    Role::switchServer = false;
    RolePort::Get().DownloadContentFor(Role::GetLevel());
  }
  GameStateManager::Instance().EnterGame();
  constexpr int32_t kOffersForAll = 1;
  // Depends on the list of open functions: if that has not come yet, the store counts as closed
  // and no offers are requested.
  if (Role::IsFunctionOpened(EmFunctionID::Store))
    SpecialPriceShopCGMessage::CG_Show_SpecialPriceShop(kOffersForAll, false);
  // Takes the mark as it reads it, so a second entry in the same login no longer reports a new
  // user.
  RolePort::Get().EnteredGame(std::exchange(Role::State().isNewUser, false));
}

// The name goes into the dialog that is there, or into a newly opened one. The role itself keeps
// its old name until GC_Rename.
void GC_ReFreshname(const Shared<GC_ReFreshname_Msg>& msg) {
  if (const Ptr<RenameScreen> screen = ScreenSlot<RenameScreen>::Get()) return screen->SetName(msg->name);
  Open(panels::RenamePanel, msg->name);
}

// The server has renamed the role, whether or not the dialog is still open.
void GC_Rename(const Shared<GC_Rename_Msg>& msg) {
  if (!Role::CanPatch(*msg)) return;
  Role::UpdateRoleName(msg->name);
  UIPanelManager& panels = UIPanelManagerGlobal::Instance();
  if (panels.IsPanelOpen(panels::RenamePanel)) panels.ClosePanel(panels::RenamePanel, true);
  // The event matters only to a guide still under way, where naming the role is one of the steps.
  if (!BeginnersGuideLogic::IsBeginnersGuideFinished())
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NameFinished);
  RolePort::Get().Renamed(msg->name);
}

void GC_Role_Bind(const Shared<GC_Role_Bind_Msg>&) {
  RolePort::Get().AccountBound();
  UIPopTipsManager::PopText(Localization::GetStartupText("Login_bindAccountSuccess"));
  const auto panel = UIPanelManagerLocal::Instance().TryGetPanel(std::string(panels::BindAccountRegistpanel));
  // The panel may never have been opened, or may be hidden; only a visible one is closed.
  if (panel && panel->isUIActive()) panel->CloseClick();
}

void GC_Verify_Phone(const Shared<GC_Verify_Phone_Msg>& msg) {
  UIPopTipsManager::PopText(Localization::Get("绑定成功"));
  // A count of zero puts out the dot that asks for a phone number.
  SetDot(EmRedPointType::MountPoint, 0);
  Role::State().isMountPhone = true;
  Publish(EmDataType::MountPhone, {msg});
}

// Replaces the list without publishing anything, so readers see the change when they next look.
void GC_Role_PveHero(const Shared<GC_Role_PveHero_Msg>& msg) {
  Role::State().pveRoleHeroList = ItemsOf(msg->roleHeroList);
}
void GC_Role_PvpHero(const Shared<GC_Role_PvpHero_Msg>& msg) {
  Role::State().pvpRoleHeroList = ItemsOf(msg->roleHeroList);
  // The list has to be replaced before this dot is worked out again.
  TouchDots(HeroDots::PvpHaveStrongHero);
  Publish(EmDataType::PLAYERINFO);
}

// Passes the time straight to the screen; nothing is stored here for one that opens later.
void GC_Get_LoginTime(const Shared<GC_Get_LoginTime_Msg>& msg) {
  ScreenSlot<WallowScreen>::Call(&WallowScreen::OnWallowRefreshTime, msg->loginTime);
}

void GC_Update_FightPower(const Shared<GC_Update_FightPower_Msg>& msg) {
  if (!Role::CanPatch(*msg)) return;
  // Patches the bean in place, so no follower is called as it would be after a full update. The
  // next GC_Update_Role replaces this value with the rest of the bean.
  Role::Info().fightpower = msg->fightPower;
  Publish(EmDataType::PLAYERINFO);
}

void GC_VipSwitch(const Shared<GC_VipSwitch_Msg>& msg) {
  if (Role::CanPatch(*msg)) Role::Info().vipSwitch = msg->vipSwitch;
}

// Kept in the login's state and not in a bean, so it needs no loaded role and outlasts the updates
// that replace beans.
void GC_ViP_AnnouncementSwitch(const Shared<GC_VIP_Announcement_Switch_Msg>& msg) {
  Role::State().AnnounceMentOpened = msg->state;
}

void GC_Draw_Cdk(const Shared<GC_Draw_Cdk_Msg>& msg) {
  ScreenSlot<GiftCodeScreen>::Call(&GiftCodeScreen::CDKError, msg->cdkCode);
}

void GC_Show_Obtain_HeroIds(const Shared<GC_Show_Obtain_HeroIds_Msg>& msg) {
  Role::OnReceiveOwendHeroMsg(*msg);
  // The message goes along, so that subscribers can read the ids from it as well as from the
  // store.
  Publish(EmDataType::HERO_GETNEWHERO_DATA, {msg});
}
void GC_Hero_Bag_Dilatation(const Shared<GC_Hero_Bag_Dilatation_Msg>& msg) {
  Role::OnReceiveHeroBagCountMsg(*msg);
  Publish(EmDataType::HERO_BAG_DILATATION, {msg});
}

void GC_Load_OpenFunction(const Shared<GC_Load_OpenFunction_Msg>& msg) {
  Role::OnOpenedFunctionDataReceived(*msg);
}
void GC_Update_OpenFunction(const Shared<GC_Update_OpenFunction_Msg>& msg) {
  Role::OnNewFunctionOpened(*msg);
}
// The switches live in FunctionOpenMgr, apart from the set of unlocked functions. IsFunctionOpened
// joins the two, so a change of either publishes the same type.
void GC_Offon(const Shared<GC_Offon_Msg>& msg) {
  FunctionOpenMgr::Current().ReceiveFunctionList(*msg);
  Publish(EmDataType::NEW_FUNCTION_OPEN);
}
void GC_Update_Offon(const Shared<GC_Update_Offon_Msg>& msg) {
  FunctionOpenMgr::Current().UpdateFunctionOffon(msg->offOnDataList);
  Publish(EmDataType::NEW_FUNCTION_OPEN);
}

// SetRoleInfo is listed directly because it takes the shared message itself and keeps it; the
// other updates need a wrapper that passes a plain reference.
const AnswerHandlers kRoleHandlers{Role::SetRoleInfo, GC_Update_Role, GC_Update_RoleRes,   GC_Update_RoleWar,
                                   GC_FirstLogin,     GC_Enter_Game,  GC_Update_FightPower};
const AnswerHandlers kAccountHandlers{GC_ReFreshname,
                                      GC_Rename,
                                      GC_Role_Bind,
                                      GC_Verify_Phone,
                                      GC_Get_LoginTime,
                                      GC_VipSwitch,
                                      GC_ViP_AnnouncementSwitch,
                                      GC_Draw_Cdk};
const AnswerHandlers kRoleHeroHandlers{GC_Role_PveHero, GC_Role_PvpHero, GC_Show_Obtain_HeroIds,
                                       GC_Hero_Bag_Dilatation};
// The first two bring what the player has unlocked, the last two what the server has switched on
// or off; in each pair a full list comes before its updates.
const AnswerHandlers kFunctionHandlers{GC_Load_OpenFunction, GC_Update_OpenFunction, GC_Offon,
                                       GC_Update_Offon};

}  // namespace
}  // namespace game
