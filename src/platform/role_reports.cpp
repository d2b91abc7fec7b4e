/*
 * Implements RolePort by handing on what happens to the role: to analytics, the platform's
 * binding, the login, the purchases and the reminders. It holds no state of its own, so the
 * answers about server and app are looked up at each call.
 */
#include "platform/role_reports.h"

#include "data/items/item_helpers.h"
#include "data/role/role_data_center.h"
#include "data/system/notification_manager.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/main_static_data.h"
#include "platform/login/start_up_port.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"

namespace game {
namespace {

// Two separate reminders, because they are set at different moments: one when the role is loaded,
// the other when the functions are.
constexpr int32_t kRoleReminder = 4, kFunctionsReminder = 5;

}  // namespace

int32_t RoleReports::ServerId() {
  const auto server = LevelManagerLogin::GetInstance().GetEffectServerInfo();
  // 0 tells the caller that no server is in effect yet.
  return server ? server->serverID : 0;
}

int32_t RoleReports::ServerNumber(int32_t serverId) {
  const auto server = MainStaticData::GetGameServerDataByID(serverId);
  // showServerID is a field apart from the id used for the lookup, so the two must not be
  // exchanged. An unknown id gives 0.
  return server ? server->showServerID : 0;
}

std::string RoleReports::AppId() { return StartUpPort::Get().Info().AppId; }

void RoleReports::RoleLoaded() {
  PlatformManager::InitChargeData();
  MainStaticData::LogOutAtNewDay();
  NotificationManager::SetEveryNotify(kRoleReminder);
}

void RoleReports::FunctionsLoaded() {
  PlatformManager::SaveRoleInfo();
  NotificationManager::SetEveryNotify(kFunctionsReminder);
}

void RoleReports::DownloadContentFor(int32_t roleLevel) {
  // The download is asked for by resource level, which is worked out from the role's level.
  StartUpPort::Get().BeginDownload(MUtils::GetResourceLevel(roleLevel));
}

void RoleReports::RoleUpdated(int32_t oldLevel, bool vipChanged) {
  // Read from the role's data, which must therefore hold the new level already; only the old one
  // comes as an argument. From 19 to 21 the analytics get 21 and a gain of 2.
  const int32_t level = RoleDataCenter::GetLevel();
  if (level != oldLevel) {
    Analytics::Get().ChangePlayerLevel(level, level - oldLevel);
    PlatformManager::UpdateRoleInfoToSDK(RoleInfoType::LevelUp);
  }
  if (vipChanged) Analytics::Get().SendAnalyticsEvt(PublisherEvent::VipChanged);
  Analytics::Get().SendAnalyticsLevel(level);
}

void RoleReports::Renamed(const std::string& name) {
  // Two events: the first only counts the renaming, the second carries the new name.
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::Renamed);
  Analytics::Get().ChangePlayerName(name);
}

// Passed on unfiltered; the analytics decide which star is worth an event.
void RoleReports::HeroStarChanged(int32_t star) { Analytics::Get().SendAnalyticsHeroStar(star); }

void RoleReports::IdleRewardsRequested() { Analytics::Get().SendAnalyticsEvt(PublisherEvent::IdleRewards); }

void RoleReports::OnlineRewardClaimed() {
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::OnlineRewardClaimed);
}

void RoleReports::SDKRecharge(const ChargeTemplateVO& row) { Purchases::SDKRecharge(row); }
void RoleReports::OnBuySuccess() { Purchases::OnBuySuccess(); }

void RoleReports::AccountBound() { LevelManagerLogin::GetInstance().AccountBound(); }

void RoleReports::EnteredGame(bool isNewUser) {
  // The SDK gets one of the two types, never both: a new role is reported as Created and not also
  // as Entered.
  PlatformManager::UpdateRoleInfoToSDK(isNewUser ? RoleInfoType::Created : RoleInfoType::Entered);
  if (isNewUser) {
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::RoleCreated);
    Analytics::Get().EventRegister("brenlowChineseMainLand");
  }
  // Sent for new and returning players alike, after the events for a new role.
  Analytics::Get().Track("ThinkingEnterGame", {{"Key_EnterGame", "进入游戏成功"}});
}

}  // namespace game
