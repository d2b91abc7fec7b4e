/*
 * Connects the game with the hall that started it. Init reads the player's id, keys and port from
 * the command line and opens a local socket, which Update drives. Login, orders, key renewal and
 * membership go to the login server by signed HTTP requests, while payments go to the hall as
 * socket messages. For a purchase, PlatformCustomOrderIdUrl asks for an order, ParseOrderId reads
 * the reply and pxPlatformPayRMB has the hall charge it. Both ways need the id and key that Init
 * sets, so it must run first.
 */
#include "platform/hall/qq_game_hall_sdk.h"

#include <nlohmann/json.hpp>

#include "core/kx_debug.h"
#include "core/split.h"
#include "data/role/role_data_center.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/payment.h"
#include "panels/RechrgeResultPanel.h"
#include "platform/login/level_manager_login.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "protocol/microtips.h"
#include "shell/download_manager.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/timer_schedule.h"
#include "tables/rows/charge.h"
#include "tables/rows/images.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int64_t kOpenKeyTime = 90 * 60'000;  // between two renewals of the hall's key
constexpr std::string_view kRenewalOffer = "ZP745789621611770";

const std::string kHallApp(QQGameHallSDK::APPID), kHallName(QQGameHallSDK::PF),
    kHallGameCode(DownloadManager::gameCode);

void WriteDebugLog(std::string_view content) { KXDebug::WriteFile(content, "Game_Log.txt"); }

std::string HallAddress(std::string_view script, const HttpFields& fields) {
  const DownloadManager& settings = DownloadManager::Instance();
  return Join(settings.loginServerInfo, script, "?", settings.SignedQuery(fields));
}

// The hall shows a picture of what it sells.
std::string GoodsPicture(const ChargeTemplateVO& row) {
  const auto icon = StaticDataCenter::GetIconImageData(row.iconID);
  // A row without image data for its icon still needs a picture, so it gets a general one.
  const std::string_view name = icon ? icon->imageName : "icon_recharge06";
  return Join(DownloadManager::Instance().Setting("goodsPictureServer"), "/Lurch/MicroClient/goodsurl/", name,
              ".png");
}

}  // namespace

Ptr<QQGameHallSDK> QQGameHallSDK::Instance() {
  return dynamic_cast<QQGameHallSDK*>(&PlatformManager::Binding());
}

void QQGameHallSDK::pxPlatformInit() {
  // Without an App there is no command line yet, and isInit stays false so that a later Init still
  // works.
  if (App::Exists()) Init(App::Current().Options().words);
}

// An argument means one thing only, or a token that happens to hold "id=" would be the player's id.
void QQGameHallSDK::Init(std::span<const std::string> commandLineArgs) {
  if (std::exchange(isInit, true)) return;
  // The order decides: the first mark found in an argument wins, so "token=abid=9" sets the key to
  // "abid=9" and leaves the id alone.
  const std::pair<std::string_view, std::string*> values[] = {
      {"token=", &key_}, {"pfkey=", &pfkey_}, {"id=", &openid_}};
  for (const std::string& argument : commandLineArgs) {
    const auto meant = std::ranges::find_if(
        values, [&](const auto& value) { return argument.find(value.first) != argument.npos; });
    if (meant != std::end(values)) {
      // Only the mark is cut out and the text on both sides of it is kept, so "id=42" gives "42".
      const size_t mark = argument.find(meant->first);
      *meant->second = argument.substr(0, mark) + argument.substr(mark + meant->first.size());
    } else if (argument.find("port") != argument.npos) {
      // "port=8080" gives 8080. An argument without digits leaves the port as it was.
      std::string digits = argument;
      std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
      port_ = ParseNumber<int32_t>(digits).value_or(port_);
    }
  }
  // Without both there is no socket, and SendMessageToHall then reports failure for each message.
  if (port_ == 0 || openid_.empty())
    return WriteDebugLog("未检查到openid和端口号! 请检查游戏是否配置了websocket启动");
  ConnectQQGame();
}

void QQGameHallSDK::ConnectQQGame() {
  WriteDebugLog("ConnectQQGame。。。");
  // The id is escaped because it becomes a part of the path.
  socket_ = std::make_unique<WebSocket>(Join("ws://127.0.0.1:", port_, "/websocket/", UrlEncode(openid_)));
  // The renewal of the key is scheduled only once the hall has answered.
  socket_->opened.Add({this, [this] {
                         WriteDebugLog("连接建立成功");
                         if (const auto timers = TimerSchedule::GetInstance())
                           timers->AddSchedule("QQGamePfKeyRenew", {this, &QQGameHallSDK::RenewOpenKeyTime},
                                               kOpenKeyTime, true);
                       }});
  // Only the fact is logged, since the message itself could hold a key.
  socket_->received.Add([](const std::string&) { WriteDebugLog("收到大厅消息"); });
  socket_->closed.Add([](const std::string& reason) { WriteDebugLog("连接关闭：" + reason); });
  World::Current().At(Phase::Poll).AddOnce(this, &QQGameHallSDK::Update);
}

void QQGameHallSDK::Update() {
  // The socket is gone after pxPlatformExit and was never made if Init lacked the port or the id.
  if (socket_) socket_->Update();
}

// A purchase that names no goods buys nothing, but the use of the key keeps it valid.
void QQGameHallSDK::RenewOpenKeyTime() {
  const std::string url = HallAddress("qqGameBuyGoods.py", {{"passportId", LoginAccount::Current().userID},
                                                            {"sdkToken", key_},
                                                            {"sdkAppId", kHallApp},
                                                            {"pf", kHallName},
                                                            {"gameCode", kHallGameCode}});
  // The reply's content is ignored, since the request itself is what renews the key.
  Http::Current().Send({.url = url}, [](const HttpReply& reply) {
    WriteDebugLog(reply.Ok() ? "RenewOpenKeyTime" : "RenewOpenKeyTime error : " + reply.message);
  });
}

void QQGameHallSDK::pxPlatformLogin() {
  LevelManagerLogin::GetInstance().SDKLoginLoginServer("loginQQGame.py", openid_, key_);
}

std::optional<std::string> QQGameHallSDK::PlatformCustomLoginUrl(std::span<const std::string> args) {
  // The arguments are the script, the player's id and the key, in the order in which
  // pxPlatformLogin gives them. At least three are needed.
  return HallAddress(args[0], {{"sdkUin", args[1]},
                               {"sdkToken", args[2]},
                               {"sdkAppId", kHallApp},
                               {"pf", kHallName},
                               {"gameCode", kHallGameCode}}) +
         "&serverShowEnum=2";
}

void QQGameHallSDK::pxSaveRoleInfo() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::QQBlueDiamondGiftbag)) return;
  MicrotipsTokenNData token;
  token.sdkUin = LoginAccount::Current().userID;
  token.sdkToken = key_;
  MicrotipsCGMessage::CG_Send_Token(token, true);
}

// The name and the description stand in no signature, and are escaped once more for the hall.
std::optional<std::string> QQGameHallSDK::PlatformCustomOrderIdUrl(const ChargeTemplateVO& chargeTemp) {
  // Escaped here and again in the loop below, so "50%" becomes "50%25" and then "50%2525".
  const std::string name = UrlEncode(Localization::Get(chargeTemp.nameLangId));
  const HttpFields fields = {{"passportId", LoginAccount::Current().userID},
                             {"sdkToken", key_},
                             {"sdkAppId", kHallApp},
                             {"serverId", GameServers::Current().GetEffectServerId()},
                             {"pf", kHallName},
                             {"pfKey", pfkey_},
                             {"productId", Join(chargeTemp.statusID)},
                             {"amount", Join(Purchases::PriceOf(chargeTemp) / PriceUnit())},
                             {"productName", name},
                             {"productDesc", name},
                             {"goodsurl", GoodsPicture(chargeTemp)},
                             {"gameCode", kHallGameCode}};
  // The query takes escaped values with their names, the signature the plain values joined without
  // names or separators. A passportId of 7 and an sdkToken of k give "passportId=7&sdkToken=k&"
  // and "7k", so changing the order of the fields changes the signature.
  std::string query, values;
  for (const auto& [key, value] : fields) {
    query += Join(key, "=", UrlEncode(value), "&");
    if (key != "productName" && key != "productDesc") values += value;
  }
  const DownloadManager& settings = DownloadManager::Instance();
  return Join(settings.loginServerInfo, "qqGameBuyGoods.py?", query, "safeMd5=", settings.Sign(values));
}

std::optional<OrderId> QQGameHallSDK::ParseOrderId(const std::string& response) const {
  // Only the first '&' divides, because the address can hold more of them: "1001&a?b=1&c=2" gives
  // order 1001 and "a?b=1&c=2". A reply without a number or without '&' is no order.
  const size_t end = response.find('&');
  const auto id = ParseNumber<int64_t>(response.substr(0, end));
  if (!id || end == response.npos) return std::nullopt;
  return OrderId{*id, response.substr(end + 1)};
}

bool QQGameHallSDK::pxPlatformPayRMB(const std::string& url, const ChargeTemplateVO&) {
  constexpr int kRealMoney = 0;
  // The result panel opens only when the message has been handed to the socket; otherwise the
  // caller gets false.
  if (!SendMessageToHall(
          "pay", {{"action", "buy"}, {"appid", kHallApp}, {"sandbox", kRealMoney}, {"goodstokenurl", url}}))
    return false;
  Open(panels::RechrgeResultPanel);
  return true;
}

// Adds the player's id and key to the parameters, which is why they come by value, and wraps them
// in the hall's envelope.
bool QQGameHallSDK::SendMessageToHall(std::string_view cmd, nlohmann::ordered_json parameters) {
  parameters["openid"] = openid_;
  parameters["openkey"] = key_;
  // Text that is not valid UTF-8 gets replacement characters, where dump would otherwise throw.
  const std::string text = parameters.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  const bool sent =
      socket_ && socket_->Send(Join("{ \"cmd\":\"", cmd, "\", \"param\":\"", UrlEncode(text), "\"}"));
  // Only the command is logged, as the text holds the key.
  WriteDebugLog(sent ? Join("发送请求：", cmd) : "连接已断开，消息发送失败");
  return sent;
}

void QQGameHallSDK::SendBluevipInfoRequest(bool is_renew) {
  const std::string url = HallAddress("qqGameBlueVip.py", {{"passportId", LoginAccount::Current().userID},
                                                           {"sdkToken", key_},
                                                           {"sdkAppId", kHallApp},
                                                           {"pf", kHallName},
                                                           {"renewState", is_renew ? "1" : "0"},
                                                           {"gameCode", kHallGameCode}});
  Http::Current().Send({.url = url},
                       {this, [this](const HttpReply& reply) {
                          // Without an '&' the end is the body's size, which marks a reply that
                          // has no record. "1&{...}" logs "1" and reads the object behind the '&'.
                          const size_t end = std::min(reply.body.find('&'), reply.body.size());
                          WriteDebugLog("OnBluevipResponse " + reply.body.substr(0, end));
                          if (!reply.Ok() || end == reply.body.size()) return;
                          // An unreadable record leaves the former bdInfo in place.
                          if (const auto info = BlueDiamondInfo::Read(reply.body.substr(end + 1)))
                            bdInfo = info;
                        }});
}

void QQGameHallSDK::PayBlueVip() {
  ForceInputCtrl::HideForceInputPanel();
  if (!SendMessageToHall("buy_vip", {{"action", "openVip"}, {"appid", kHallApp}}))
    return MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Unavailable"));
  Open(panels::RechrgeResultPanel, RECHARGE_MODE::QQ_BLUE_VIP_PAY);
}

void QQGameHallSDK::PayYearVip() {
  const std::string page = DownloadManager::Instance().Setting("yearVipPage");
  // This purchase opens a page on the device, so it works without the socket to the hall.
  if (!Device::Current().OpenAddress(Join(page, "?aid=game", APPID, ".yop&paytime=year")))
    return MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Unavailable"));
  Open(panels::RechrgeResultPanel, RECHARGE_MODE::QQ_BLUE_VIP_PAY);
}

// The login server gives a token, with which the hall's own program shows the offer.
void QQGameHallSDK::PayBlueVipRenewal() {
  const std::string url =
      HallAddress("qqGameToken.py", {{"passportId", LoginAccount::Current().userID},
                                     {"sdkToken", key_},
                                     {"sdkAppId", kHallApp},
                                     {"serverId", GameServers::Current().GetEffectServerId()},
                                     {"pf", kHallName},
                                     {"discountid", std::string(kRenewalOffer)},
                                     {"tokentype", "1"},
                                     {"gameCode", kHallGameCode}});
  Http::Current().Send(
      {.url = url},
      {this, [](const HttpReply& reply) {
         // A failed request is only logged, while a refusal by the server is shown to the player
         // as the text of its code.
         if (!reply.Ok()) return WriteDebugLog("PayBlueVipRenewal error: " + reply.message);
         const auto parts = Split(reply.body, '&', EmptyPieces::Kept);
         const auto code = ParseNumber<int32_t>(parts[0]);
         // An empty code differs from any number, so a reply that does not start with one is
         // refused too. The second piece is the token and must be there.
         if (code != static_cast<int32_t>(EmPayOrderReturnCode::QQGAMETOKEN_SUCC) || parts.size() < 2)
           return MUtils::ShowNoticeWithoutCancel(Purchases::TextOfCode(code.value_or(-1)));
         const std::string offer = Join(DownloadManager::Instance().Setting("socialHall"),
                                        "/plat/social_hall/app_frame/?appid=", APPID, "&param=renewVip|",
                                        kRenewalOffer, "|", parts[1]);
         // The result panel waits for the program to start, since without it there is no offer to
         // pay.
         if (!Device::Current().StartProgram(ProgramFolder() / "GameBuyWeb.exe", offer))
           return MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Unavailable"));
         Open(panels::RechrgeResultPanel, RECHARGE_MODE::QQ_BLUE_VIP_RENEWAL);
       }});
}

}  // namespace game
