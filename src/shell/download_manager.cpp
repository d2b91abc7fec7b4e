#include "shell/download_manager.h"

#include <algorithm>
#include <cctype>

#include "core/digest.h"
#include "engine/text.h"

namespace game {

std::string DownloadManager::Sign(std::string_view values) const {
  std::string digits = Md5(Join(values, key)).substr(8, 16);
  std::ranges::transform(digits, digits.begin(), [](unsigned char digit) { return std::toupper(digit); });
  return digits;
}

void DownloadManager::LoadSettingDone(std::string_view text) {
  dictionary = ReadDictionary(text);
  const auto value = [this](std::string_view name, std::string_view otherwise = "") {
    const auto found = dictionary.find(name);
    return found == dictionary.end() ? std::string(otherwise) : found->second;
  };
  setting = {.settingID = ParseNumber<int32_t>(value("settingID")).value_or(1),
             .regionID = ParseNumber<int32_t>(value("regionID")).value_or(0),
             .branchNumber = value("branchNumber"),
             .centerServerAddress = value("centerServerAddress")};
  key = value("signKey");
  AppId = value("AppID", AppId);
  VantorIosAppId = value("VantorIosAppId", VantorIosAppId);
  directlyRecharge = value("directlyRecharge") == "true";
  useQuorSenPay = value("useQuorSenPay") == "true";
  isShowExceptionBtn = value("isShowExceptionBtn") == "true";
  ShowServerList = value("showServerList", ShowServerList ? "true" : "") == "true";
  std::string encrypted = value("keyUrlAES");
  std::ranges::transform(encrypted, encrypted.begin(), [](unsigned char c) { return std::tolower(c); });
  if (!encrypted.empty()) Config::keyUrlAES = encrypted.find("true") != encrypted.npos;
}

void DownloadManager::ChangeCenterServ(std::string_view url) {
  setting.centerServerAddress = url;
  SetState(STATE_REQUEST_CENTER_SERVER);
  changeCenterServing = true;
}

}  // namespace game
