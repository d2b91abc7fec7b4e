/*
 * Packs purchases and news of the role into the argument lists that the SDKs' Java methods take. A
 * pay function gathers goods, price and, where its SDK wants them, fresh RoleTexts, and returns
 * whether the payment was handed on; how it ends is reported elsewhere. Arguments travel without
 * names, so their order and their types are the contract with the Java side.
 */
#include "platform/editions/sdk_calls.h"

#include "data/login/game_servers.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "panels/RechrgeResultPanel.h"
#include "platform/editions/sdk_logins.h"
#include "shell/download_manager.h"
#include "tables/rows/charge.h"

namespace game::sdk {
namespace {

// The bare numbers and texts among the arguments below are what each SDK expects there of this game.

// What SDKs want to know of the player, all as text.
struct RoleTexts {
  // Has to stay the first member: the texts below are initialised from it in the order of
  // declaration.
  const RoleInfoBean& info = RoleDataCenter::Info();
  std::string key = Join(info.roleKey), level = Join(info.lv), vip = Join(info.vipLv),
              club = Join(info.clubId), created = Join(info.creatTime);
  std::string server_id = GameServers::Current().GetEffectServerId(), server_name;

  RoleTexts() {
    // Without a current server the name stays empty, and the calls still go out.
    if (const auto server = GameServers::Current().GetEffectServerInfo()) server_name = server->serverName;
  }
};

std::string AtLoginServer(std::string_view script) {
  return Join(DownloadManager::Instance().loginServerInfo, script);
}

struct Goods {
  std::string name;
  int32_t count;
};
// Card kinds 1 to 3 pick their name by kind minus one, so 2 gives the second name, and count as
// one piece. Any other row sells awardNum pieces of the currency.
Goods GoodsOf(const ChargeTemplateVO& row) {
  constexpr std::string_view kCards[] = {"月卡", "永久卡", "周卡"};
  if (row.isMonthCard >= 1 && row.isMonthCard <= 3) return {std::string(kCards[row.isMonthCard - 1]), 1};
  return {"元宝", row.awardNum};
}

}  // namespace

bool PayQuick(const Purchase& purchase) {
  constexpr std::string_view kChannelThatAsks = "330";
  const RoleTexts role;
  const Goods goods = GoodsOf(purchase.row);
  kQuick.CallMethodReturnVoid(
      "SetPayUserInfo", {role.server_id, role.server_name, role.info.name, role.key, role.level, role.vip,
                         Join(RoleDataCenter::Resources().diamond), role.club, role.created});
  // The price is divided by 100 here, so 600 goes out as 6; PayYiJie and PayNurvo hand over the
  // undivided number.
  kQuick.CallMethodReturnVoid("pay", {purchase.order, goods.name, goods.count,
                                      static_cast<int32_t>(purchase.price / 100), purchase.row.appstoreType});
  // Opened right after the payment is asked for, not when its result is known.
  if (kQuick.CallMethodReturnString("getServiceId") == kChannelThatAsks) Open(panels::RechrgeResultPanel);
  return true;
}

// False comes before any call to the SDK, so nothing has been started then.
bool PayVantor(const Purchase& purchase) {
  if (purchase.row.zhifuType != 0) return false;  // by a scanned code, which nobody takes
  const RoleTexts role;
  kVantor.CallMethodReturnVoid("pay", {"1222", Join(purchase.price / 100), 1000, purchase.order,
                                       purchase.Title(), purchase.row.appstoreType, role.key, role.info.name,
                                       "appName", AtLoginServer("chargeAndroidVanTor.py")});
  return true;
}

bool PayGoogle(const Purchase& purchase) {
  kGoogle.CallMethodReturnVoid("GooglePay",
                               {purchase.order, purchase.row.appstoreType, purchase.row.chargeRmb});
  return true;
}

bool PayYiJie(const Purchase& purchase) {
  kYiJie.CallMethodReturnVoid(
      "pay", {GoodsOf(purchase.row).name, 1, static_cast<int32_t>(purchase.price), purchase.order, ""});
  return true;
}

bool PayNurvo(const Purchase& purchase) {
  const RoleTexts role;
  // An award of 60 at a price of 600 gives 100 * 60 / 600 = 10. The product is taken in 64 bits so
  // that a large award can't overflow, and a price of 0 gives 0 instead of a division by zero.
  const auto diamonds_a_unit =
      static_cast<int32_t>(purchase.price > 0 ? int64_t{100} * purchase.row.awardNum / purchase.price : 0);
  kNurvo.CallMethodReturnVoid(
      "Pay", {purchase.row.appstoreType, purchase.Title(), "", diamonds_a_unit, "DMNURVO_" + purchase.order,
              role.key, role.info.name, role.level, role.server_id, role.server_name, 1, "",
              static_cast<int32_t>(purchase.price)});
  return true;
}

// Any type other than Entered and Created goes out as 2. TellTalvik casts the enum instead, so
// there its numbers are part of the contract.
void TellNurvo(RoleInfoType type) {
  const int32_t kind = type == RoleInfoType::Entered ? 0 : type == RoleInfoType::Created ? 1 : 2;
  const RoleTexts role;
  kNurvo.CallMethodReturnVoid("SubmitRoleData", {kind, role.key, role.info.name, role.level, role.server_id,
                                                 role.server_name, role.vip, role.club, role.created, "0"});
}

bool PayTalvik(const Purchase& purchase) {
  const RoleTexts role;
  kTalvik.CallMethodReturnVoid(
      "Brenlow_Pay",
      {purchase.row.appstoreType, purchase.Price(), "2", purchase.Title(), "1", purchase.Content(),
       AtLoginServer("chargeEaTV.py"), Join(purchase.order, "|", kTalvikApp), role.level, role.vip});
  return true;
}

// A created role is reported twice: at once as Created, and by a timer as Entered, with the texts
// read anew. The second call starts no further timer, as its type is no longer Created.
void TellTalvik(RoleInfoType type) {
  constexpr int64_t kSecondReport = 1500;
  if (type == RoleInfoType::LevelUp) return;
  const RoleTexts role;
  kTalvik.CallMethodReturnVoid("Brenlow_SetGameInfo",
                               {static_cast<int32_t>(type), role.server_name, role.server_id, role.info.name,
                                role.key, role.level, role.vip});
  if (type == RoleInfoType::Created)
    StartLoginTimer("CallSetGameInfo", kSecondReport, [] { TellTalvik(RoleInfoType::Entered); });
}

}  // namespace game::sdk
