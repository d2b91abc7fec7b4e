#include "platform/login/login_urls.h"

#include <algorithm>
#include <cstring>

#include "core/android_intraction.h"
#include "core/calendar.h"
#include "core/digest.h"
#include "engine/device.h"
#include "enums/login.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"
#include "shell/texts.h"

namespace game::login_urls {
namespace {

const std::string kGameCode(DownloadManager::gameCode);
const std::string kAppType = "android";
const std::string kEmailBinding = "2";
const std::pair<std::string, std::string> kShowServers = {"serverShowEnum", "2"};

struct Request {
  std::string script;
  HttpFields query;
};

std::string WithoutBlanks(std::string text) {
  std::erase(text, ' ');
  return text;
}

std::pair<std::string, std::string> Signed(const std::string& values) {
  return {"safeMd5", DownloadManager::Instance().Sign(values)};
}

// The same in small letters, as logins of an SDK are signed.
std::string LowerSignature(const std::string& values) {
  return MUtils::Get16Md5Str(values + DownloadManager::Instance().key);
}

// Escapes only what would break a query, so that an e-mail address travels as it is.
std::string Escaped(std::string_view value) {
  std::string escaped;
  for (const char letter : value) {
    const bool plain = letter > ' ' && letter < 0x7f && !std::strchr("&#%+=?\"<>\\^`{|}", letter);
    escaped += plain ? std::string(1, letter) : UrlEncode({&letter, 1});
  }
  return escaped;
}

std::string Address(std::string url, const HttpFields& query) {
  char separator = '?';
  for (const auto& [name, value] : query)
    url += Join(std::exchange(separator, '&'), name, '=', Escaped(value));
  return url;
}

std::string AtCentre(const Request& request) {
  return Address(StartUpPort::Get().Info().loginServerInfo + request.script, request.query);
}

HttpFields operator+(HttpFields first, const HttpFields& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

HttpFields WithoutBlanks(HttpFields query) {
  for (auto& [name, value] : query) std::erase(value, ' ');
  return query;
}

HttpFields DeviceFields(const std::string& idfa) {
  return {{"appType", kAppType},
          {"deviceIDFA", idfa},
          {"deviceIDFV", Device::Current().Id()},
          {"deviceIMEI", AndroidIntraction::getIMEI()},
          {"deviceMac", AndroidIntraction::getMacAddress()}};
}

HttpFields ClientFields() {
  Device& device = Device::Current();
  return DeviceFields(device.Id()) + HttpFields{{"deviceModel", device.Model()},
                                                {"deviceOS", device.System()},
                                                {"clientVersion", StartUpPort::Get().Info().BundleVersion}};
}

HttpFields EditionFields() {
  return {{"appId", StartUpPort::Get().Info().AppId},
          {"sdkEnum", Join(PlatformManager::platformType())},
          {"adSpreadChannel", PlatformManager::GetADChannelID()}};
}

std::string Language() { return Join(Localization::LanguageCode(Localization::curLanguage())); }

using Values = std::span<const std::string>;

Request GuestLogin(Values) {
  const std::string& id = Device::Current().Id();
  return {"newQuickerData.py",
          {{"IDFA", id}, {"IDFV", id}, {"gameCode", kGameCode}, Signed(id + id + kGameCode), kShowServers}};
}

// Tells the centre that the game was started on this device.
Request AwakeMark(Values) {
  HttpFields query =
      WithoutBlanks(HttpFields{{"gameCode", kGameCode}} + EditionFields() +
                    HttpFields{{"serverId", GameServers::Current().GetEffectServerId()}} + ClientFields());
  std::string values;
  for (const auto& [name, value] : query) values += value;
  query.push_back(Signed(values));
  return {"activeIDFA.py", query};
}

Request SdkLogin(Values args) {
  const std::string &uin = args[1], &token = args[2];
  return {args[0],
          {{"sdkUin", uin},
           {"sdkToken", token},
           {"gameCode", kGameCode},
           {"safeMd5", LowerSignature(uin + kGameCode + token)},
           kShowServers}};
}

Request Registration(Values args) {
  const std::string &account = args[0], &password = args[1], &email = args[2];
  return {"/registered.py", HttpFields{{"userName", account},
                                       {"passWord", password},
                                       {"confirmPassWord", password},
                                       {"gameCode", kGameCode},
                                       Signed(account + password + password + kGameCode),
                                       {"bindPhone", ""},
                                       kShowServers} +
                                DeviceFields("") +
                                HttpFields{{"bindKind", kEmailBinding}, {"bindEmail", email}}};
}

Request PhoneRegistration(Values args) {
  const std::string &phone = args[0], &code = args[1];
  return {"/phoneRegister.py", HttpFields{{"bindPhone", phone},
                                          {"identifyCode", code},
                                          {"gameCode", kGameCode},
                                          Signed(phone + code + kGameCode),
                                          kShowServers} +
                                   DeviceFields("")};
}

Request PhoneRegistrationWithPassword(Values args) {
  const std::string &phone = args[0], &password = args[1], &code = args[2];
  return {"/newPhoneRegister.py", HttpFields{{"bindPhone", phone},
                                             {"passWord", password},
                                             {"identifyCode", code},
                                             {"gameCode", kGameCode},
                                             Signed(phone + password + code + kGameCode),
                                             kShowServers} +
                                      DeviceFields("")};
}

Request RegistrationCode(Values args) {
  return {"/registerFetchIdentifyCode.py",
          {{"bindPhone", args[0]}, {"gameCode", kGameCode}, Signed(args[0] + kGameCode)}};
}

Request AccountLogin(Values args) {
  const std::string &account = args[0], &password = args[1];
  return {"/login.py",
          {{"userName", account},
           {"passWord", password},
           {"gameCode", kGameCode},
           Signed(account + password + kGameCode),
           kShowServers}};
}

Request Recovery(Values args) {
  const std::string &account = args[0], &email = args[1], &code = args[2];
  return {"/findPassWord.py",
          {{"userName", account},
           {"bindPhone", ""},
           {"identifyCode", code},
           {"gameCode", kGameCode},
           Signed(account + email + code + kGameCode),
           {"bindKind", kEmailBinding},
           {"bindEmail", email}}};
}

Request RecoveryCode(Values args) {
  const std::string &account = args[0], &email = args[1];
  return {"/findPassWordFetchIdentifyCode.py",
          {{"userName", account},
           {"bindPhone", ""},
           {"gameCode", kGameCode},
           Signed(account + email + kGameCode),
           {"bindKind", kEmailBinding},
           {"bindEmail", email}}};
}

std::string LoginCheck() {
  const LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  const auto server = login.GetEffectServerInfo();
  if (!server) return {};
  if (server->serverName.empty()) LogError("！！！！！服务器名为空！！！！！");
  const HttpFields account = {
      {"uid", login.userID}, {"usercode", login.userCode}, {"serviceId", PlatformManager::GetServerID()}};
  const HttpFields place = {{"serverId", login.GetEffectServerId()},
                            {"spreadPakageId", Join(StartUpPort::Get().Info().regionID)},
                            {"timeZone", MUtils::GetTimeZone(/*withDaylightSaving=*/true)},
                            {"serviceCode", PlatformManager::GetServiceCode()},
                            {"language", Language()},
                            {"serverName", server->serverName},
                            {"thinkingcode", Analytics::Get().GetDistinctId()}};
  return Address(WithoutBlanks(Join(server->url, ":", server->port, "/checkLogin")),
                 WithoutBlanks(account + EditionFields() + ClientFields() + place));
}

struct RequestKind {
  EURLTYPE type;
  size_t arguments;
  Request (*make)(Values);
};
constexpr RequestKind kRequestKinds[] = {{EURLTYPE::E_URL_GUESTLOGINCENTER, 0, GuestLogin},
                                         {EURLTYPE::E_URL_AWAKEGAME, 0, AwakeMark},
                                         {EURLTYPE::E_URL_SDKLOGINCENTER, 3, SdkLogin},
                                         {EURLTYPE::E_URL_NORMALREGISTER, 3, Registration},
                                         {EURLTYPE::E_RUL_PHONEREGISTER, 2, PhoneRegistration},
                                         {EURLTYPE::E_URL_NEWPHONEREGISTER, 3, PhoneRegistrationWithPassword},
                                         {EURLTYPE::E_URL_PHONEVARIFYCODE, 1, RegistrationCode},
                                         {EURLTYPE::E_URL_NORMALLOGINCENTER, 2, AccountLogin},
                                         {EURLTYPE::E_URL_FINDPASSWARD, 3, Recovery},
                                         {EURLTYPE::E_URL_FINDPWDVARIFYCODE, 2, RecoveryCode}};

}  // namespace

std::string Of(EURLTYPE type, std::span<const std::string> args) {
  if (type == EURLTYPE::E_URL_GAMESERVER) return LoginCheck();
  const auto kind = std::ranges::find(kRequestKinds, type, &RequestKind::type);
  if (kind == std::end(kRequestKinds) || kind->arguments != args.size()) return {};
  if (type == EURLTYPE::E_URL_SDKLOGINCENTER) {
    if (auto own = PlatformManager::Binding().PlatformCustomLoginUrl(args)) return *own;
  }
  return AtCentre(kind->make(args));
}

std::string MaintenanceNotice() {
  const std::string batch = StartUpPort::Get().Info().branchNumber;
  return AtCentre({"getStopNotice.py",
                   WithoutBlanks(HttpFields{{"gameCode", kGameCode},
                                            Signed(batch + kGameCode),
                                            {"clientBatch", batch},
                                            {"language", Language()},
                                            {"serverId", GameServers::Current().GetEffectServerId()}})});
}

std::string GameNotice() {
  return AtCentre(
      {"clientNotice.py", WithoutBlanks(HttpFields{{"gameCode", kGameCode},
                                                   Signed(kGameCode),
                                                   {"clientBatch", StartUpPort::Get().Info().branchNumber},
                                                   {"language", Language()},
                                                   {"adSpreadChannel", PlatformManager::GetADChannelID()}})});
}

}  // namespace game::login_urls
