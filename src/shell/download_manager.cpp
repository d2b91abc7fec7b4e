/*
 * Spreads the settings text over the objects that use it, signs requests and switches the centre
 * server. LoadSettingDone has to fill the dictionary first, because Setting reads from there, and
 * it sets the key that Sign appends. SignedQuery therefore depends on the settings having been
 * loaded.
 */
#include "shell/download_manager.h"

#include <algorithm>
#include <cctype>

#include "core/aes_text.h"
#include "core/archives/zip_conf.h"
#include "core/digest.h"
#include "core/kx_debug.h"
#include "engine/text.h"

namespace game {

std::string DownloadManager::Sign(std::string_view values) const {
  return MUtils::Get16Md5Capitals(Join(values, key));
}

// Only the values are signed, unescaped and in the order of the fields. Fields a=1 and b=2 give
// "a=1&b=2&safeMd5=" followed by Sign("12"), so reordering them changes the signature.
std::string DownloadManager::SignedQuery(const HttpFields& fields) const {
  std::string query, values;
  for (const auto& [name, value] : fields) {
    query += Join(name, "=", UrlEncode(value), "&");
    values += value;
  }
  return query + "safeMd5=" + Sign(values);
}

// `otherwise` stands in for a missing name only; a name with an empty value yields the empty text.
std::string DownloadManager::Setting(std::string_view name, std::string_view otherwise) const {
  const auto found = dictionary.find(name);
  return found == dictionary.end() ? std::string(otherwise) : found->second;
}

void DownloadManager::LoadSettingDone(std::string_view text) {
  dictionary = ReadDictionary(text);
  setting = {.settingID = ParseNumber<int32_t>(Setting("settingID")).value_or(1),
             .regionID = ParseNumber<int32_t>(Setting("regionID")).value_or(0),
             .branchNumber = Setting("branchNumber"),
             .centerServerAddress = Setting("centerServerAddress")};
  key = Setting("signingKey");
  AESHelper::iv = Setting("aesIV");
  ZipConf::encodedPassword = Setting("zipPassword");
  // The sense is reversed here: a missing entry counts as "true" and leaves checking on, while a
  // value other than exactly "true" turns it off.
  KXDebug::Instance().donotCheckRes_WorkOffline = Setting("checkRes", "true") != "true";
  if (Setting("debugLog") == "true") {
    KXDebug::Instance().debugT = KXDebug::Instance().debugLoad = DebugLevel::Info;
    KXDebug::debugUI = true;
  }
  // Passing the present value as the fallback keeps it when the entry is missing.
  AppId = Setting("AppID", AppId);
  VantorIosAppId = Setting("VantorIosAppId", VantorIosAppId);
  directlyRecharge = Setting("directlyRecharge") == "true";
  useQuorSenPay = Setting("useQuorSenPay") == "true";
  isShowExceptionBtn = Setting("isShowExceptionBtn") == "true";
  ShowServerList = Setting("showServerList", ShowServerList ? "true" : "") == "true";
  std::string encrypted = Setting("keyUrlAES");
  // Lower case lets "True" count as well. An empty or missing entry leaves the switch as it was.
  std::ranges::transform(encrypted, encrypted.begin(), [](unsigned char c) { return std::tolower(c); });
  if (!encrypted.empty()) Config::keyUrlAES = encrypted.find("true") != encrypted.npos;
}

void DownloadManager::ChangeCenterServ(std::string url) {
  // Only the first of several changes saves the address: going from A to B and then to C before
  // the flag is cleared still keeps A.
  if (!changeCenterServing) lastCenterServ = setting.centerServerAddress;
  setting.centerServerAddress = std::move(url);
  SetState(STATE_REQUEST_CENTER_SERVER);
  changeCenterServing = true;
}

}  // namespace game
