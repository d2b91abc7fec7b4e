/*
 * Turns the events of play into lines of name=value pairs for the debug log. SendAnalyticsLog adds
 * the values of player and server, Track adds a time stamp, and both end in the virtual Report.
 * Game logs go another way, through SendToPhone, which stops calling the phone after a failure. A
 * sale takes two calls in order: SaveRevenue remembers the product, and SendRevenue reports it as
 * sold and forgets it.
 */
#include "platform/publisher_analytics.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/calendar.h"
#include "core/deadline.h"
#include "core/digest.h"
#include "core/kx_debug.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/device.h"
#include "framework/dots/function_switches.h"
#include "framework/prefs/player_prefer_entries.h"
#include "platform/editions/sdk_logins.h"
#include "platform/login/level_manager_login.h"
#include "platform/payment/purchases.h"
#include "shell/main_root.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

constexpr int32_t kLevelMilestones[] = {20, 24, 35, 62, 74, 78, 84, 91};
constexpr int32_t kHeroStarMilestone = 80000;  // the eighth: tables count 10,000 for each
constexpr int32_t kLastLevelOfPanelLogs = 15, kPanelLog = 1001, kNetLog = 8080;
// The products, by their statusID, whose sale is an event of its own.
constexpr int32_t kWeekCard = 10, kMonthCard = 20, kOtherMonthCard = 30, kProduct350 = 350, kProduct530 = 530;

// What every event tells of the player.
std::map<std::string, std::string> LaunchCommonArgs() {
  const auto server = GameServers::Current().GetEffectServerInfo();
  // Before a server is known there is nothing to add, and the event goes out with its own
  // arguments alone.
  if (!server) return {};
  const RoleInfoBean& role = RoleDataCenter::Info();
  return {{"server_id_server_name", server->serverName},
          {"game_server_id", Join(server->serverID)},
          {"vp_global_level", Join(role.lv)},
          {"game_user_id", Join(role.roleKey)},
          {"game_user_name", role.name},
          {"user_lv", Join(role.lv)},
          {"user_vip_lv", Join(role.vipLv)},
          {"user_level_progress", Join(RoleDataCenter::War().maxTongguanWave)},
          {"user_fighting_power", Join(role.fightpower)},
          {"user_tower_progress", Join(ClimbTowerDataCenter::State().CurrentTowerLayerID)},
          {"game_version", std::string(Main::BundleVersion)},
          {"client_event_time", Join(MUtils::SteadyMilliseconds())}};
}

}  // namespace

// The others build on this method, so an override in a subclass redirects the events but not the
// game logs. A rename to Ann, for instance, gives the line "ChangePlayerName name=Ann".
void PublisherAnalytics::Report(std::string_view event, Properties properties) {
  std::string line(event);
  for (const auto& [name, value] : properties) line += Join(" ", name, "=", value);
  KXDebug::LogT(line);
}

void PublisherAnalytics::Track(std::string_view event, Properties properties) {
  // Assigned by key, so these two replace properties of the same name that the caller passed.
  properties["collect_type"] = "0";
  properties["Key_LocalTime"] = MUtils::WriteDateTime(ToLocal(UtcNow()));
  Report(event, std::move(properties));
}

// Like Logout, ChangePlayerName and EventRegister, this goes straight to Report and so carries
// neither the common values nor Track's time stamp.
void PublisherAnalytics::Login(std::string_view accountId) {
  Report("login", {{"account", std::string(accountId)}});
}
void PublisherAnalytics::Logout() { Report("logout", {}); }

// Made from the device's id, which itself is a guest's key and must not leave.
std::string PublisherAnalytics::GetDistinctId() {
  std::string id = PlayerPreferEntries::ThinkingCode.Get();
  // A stored "0" counts as no id, just as an empty text does. Any other stored value is returned
  // as it is, even if the device's id has changed since.
  if (!id.empty() && id != "0") return id;
  // The digest depends on the device's id alone, so the same device gets the same result again if
  // the stored value is lost.
  id = Md5(Join("analytics ", Device::Current().Id()));
  PlayerPreferEntries::ThinkingCode.Set(id);
  return id;
}

// The publisher counts none of the events in these ranges, except one.
bool PublisherAnalytics::IsWanted(int32_t event) {
  // Both ends belong to the range: 30 and 51 are dropped, 29 and 52 pass.
  const auto within = [event](int32_t first, int32_t last) { return event >= first && event <= last; };
  // Tested apart from the ranges, so this event passes whichever number it has.
  const bool is_own_order = event == static_cast<int32_t>(PublisherEvent::PaidOrder350);
  return is_own_order || (!within(30, 51) && !within(69, 155) && !within(200, 220));
}

void PublisherAnalytics::SendAnalyticsEvt(PublisherEvent event) {
  const auto id = static_cast<int32_t>(event);
  // The number becomes part of the name: event 12 is sent as "custom12". Events sent by
  // SendAnalyticsLog directly do not pass this filter.
  if (IsWanted(id)) SendAnalyticsLog(Join("custom", id));
}

void PublisherAnalytics::SendAnalyticsLog(std::string_view logKey, Properties args) {
  // merge leaves keys that args already holds, so an event's own value wins over the common one.
  args.merge(LaunchCommonArgs());
  Report(logKey, std::move(args));
}

void PublisherAnalytics::ChangePlayerLevel(int32_t newlevel, int32_t upgrade) {
  // newlevel is the level reached and upgrade the number of levels gained: from 19 to 21 they are
  // 21 and 2.
  SendAnalyticsLog("level_upgrade", {{"newlevel", Join(newlevel)}, {"upgrade", Join(upgrade)}});
}

void PublisherAnalytics::ChangePlayerName(std::string_view playerName) {
  Report("ChangePlayerName", {{"name", std::string(playerName)}});
}

void PublisherAnalytics::StartFight(int32_t stage) {
  SendAnalyticsLog("fight_start", {{"stage", Join(stage)}});
}

void PublisherAnalytics::EndFight(int32_t stage, bool isWin) {
  SendAnalyticsLog("fight_done", {{"stage", Join(stage)}, {"results", isWin ? "victory" : "failure"}});
}

void PublisherAnalytics::SendAnalyticsLevel(int32_t lv) {
  // Only an exact match counts: 24 sends "level24", 25 sends nothing.
  if (std::ranges::count(kLevelMilestones, lv)) SendAnalyticsLog(Join("level", lv));
}

void PublisherAnalytics::SendAnalyticsHeroStar(int32_t star) {
  if (star == kHeroStarMilestone) SendAnalyticsLog("hero_quality_lv8");
}

void PublisherAnalytics::EventRegister(std::string_view channel) {
  Report("EventRegister", {{"channel", std::string(channel)}});
}

void PublisherAnalytics::SaveRevenue(const ChargeTemplateVO& charge) {
  // Keeps a pointer and no copy, so the row must live until SendRevenue. A second call before that
  // replaces the first product.
  charge_ = &charge;
  // 0 stands for no order yet, and leaves recharge_order_id out of the event.
  PackAndSendRevenueLog("click", 0);
}

// Reads charge_ without a check. SaveRevenue sets it just before the call and SendRevenue returns
// early when it is null; a new caller must see to the same.
void PublisherAnalytics::PackAndSendRevenueLog(std::string_view status, int64_t order) {
  Properties sale = {{"recharge_status", std::string(status)},
                     {"recharge_value", Purchases::PriceText(*charge_)},
                     {"recharge_unit", "USD"},
                     {"recharge_name", std::string(charge_->name)},
                     {"recharge_store_id", std::string(charge_->appstoreType)}};
  if (order != 0) sale["recharge_order_id"] = Join(order);
  SendAnalyticsLog("recharge", std::move(sale));
}

void PublisherAnalytics::SendRevenue(int64_t order) {
  // Without a remembered product there is nothing to report. As the product is forgotten below, a
  // second success for the same sale ends here too.
  if (!charge_) return;
  // Must come before the exchange, since it still reads the product through charge_.
  PackAndSendRevenueLog("success", order);
  // exchange clears charge_ and hands over the old pointer, whose statusID picks the extra event.
  // Both month cards share one name. The two numbered products go through SendAnalyticsEvt and
  // therefore through IsWanted; other products get only the "recharge" event.
  switch (std::exchange(charge_, nullptr)->statusID) {
    case kMonthCard:
    case kOtherMonthCard: return SendAnalyticsLog("paysuccess_monthcard");
    case kWeekCard: return SendAnalyticsLog("paysuccess_weekcard");
    case kProduct350: return SendAnalyticsEvt(PublisherEvent::PaidOrder350);
    case kProduct530: return SendAnalyticsEvt(PublisherEvent::PaidOrder530);
    default: return;
  }
}

void PublisherAnalytics::SendToPhone(const std::string& id, const std::string& activity,
                                     const std::string& name) {
  // Once a call has failed, this object makes no further attempt, so a phone without the method
  // costs one failed call and not one for each log.
  if (!phone_listens_) return;
  phone_listens_ = Guarded("game log", [&] {
    kTalvik.CallMethodReturnVoid("BrenLow_SeedGameLog", {id, activity, name});
  });
}

void PublisherAnalytics::SendGameLog(PublisherLog log, std::string_view activity) {
  const auto id = Join(static_cast<int32_t>(log));
  constexpr std::pair<PublisherLog, const char*> kNames[] = {
      {PublisherLog::BeginArea, "BeginArea"},        {PublisherLog::EndAmerica, "EndAmerica"},
      {PublisherLog::EndEurope, "EndEurope"},        {PublisherLog::BeginLogin, "BeginLogin"},
      {PublisherLog::EndLogin, "EndLogin"},          {PublisherLog::CustumEnterArea, "CustumEnterArea"},
      {PublisherLog::BeginnerGuide, "BeginnerGuide"}};
  // A log that is not in the table is sent with its number as its name.
  const auto name = std::ranges::find(kNames, log, &std::pair<PublisherLog, const char*>::first);
  SendToPhone(id, std::string(activity), name == std::end(kNames) ? id : name->second);
}

void PublisherAnalytics::SendNetMessageLog(int16_t serialID, int16_t messageID, int sendTimes,
                                           int64_t milliseconds) {
  // The same number, 8080, is both the switch that turns these logs off and the id they are sent
  // under.
  if (FunctionOpenMgr::Current().CheckFunctionOffByGM(kNetLog)) return;
  // ordered_json writes the fields in the order given here; the plain json type would sort them by
  // name.
  const nlohmann::ordered_json timing = {{"serialID", serialID},
                                         {"messageID", messageID},
                                         {"sendTimes", sendTimes},
                                         {"costTime", milliseconds},
                                         {"receiveServTime", ServerNow()}};
  SendToPhone(Join(kNetLog), "NetMessageTimeCost", timing.dump());
}

void PublisherAnalytics::CommondUILog(std::string_view panel, bool isOpen) {
  // loaded is tested first, so the level is not read before the role is there. Level 15 still logs
  // and level 16 does not. A panel "Bag" is sent as "Bag_1" when it opens and "Bag_0" when it
  // closes.
  if (RoleDataCenter::State().loaded && RoleDataCenter::GetLevel() <= kLastLevelOfPanelLogs)
    SendToPhone(Join(kPanelLog), Join(panel, "_", isOpen ? 1 : 0), "CommondUI");
}

}  // namespace game
