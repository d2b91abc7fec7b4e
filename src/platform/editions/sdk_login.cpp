/*
 * Turns what an SDK tells of a signed-in player into a signed request to the login centre. Take
 * stores the values by name along with a pointer to their SdkLogin; Address and LogIn read both,
 * so they need an earlier Take that returned true.
 */
#include "platform/editions/sdk_login.h"

#include "core/split.h"
#include "engine/http.h"
#include "platform/login/level_manager_login.h"
#include "shell/download_manager.h"

namespace game {

std::string sdk::IdOf(const CSharpCallJavaBridge& sdk, std::string_view method) {
  std::string id = sdk.CallMethodReturnString(method);
  // "{12}" becomes "12". If nothing but braces is found, npos is cut to the size here, and wraps
  // to 0 in the next erase, which empties the text.
  id.erase(0, std::min(id.find_first_not_of('{'), id.size()));
  id.erase(id.find_last_not_of('}') + 1);
  return id;
}

bool SdkAccount::Take(const SdkLogin& login, std::string_view data, std::string_view names) {
  const auto order = Split(names, '|', EmptyPieces::Dropped);
  const auto pieces = Split(data, '|', EmptyPieces::Kept);
  // Checked before anything changes, so short data leaves the former account whole. Surplus pieces
  // are ignored.
  if (pieces.size() < order.size()) return false;
  login_ = &login;
  values_.clear();
  for (size_t i = 0; i < order.size(); ++i) values_.emplace(order[i], pieces[i]);
  // emplace keeps an existing entry, so a reported value wins over a fixed or an asked one of the
  // same name.
  for (const auto& [name, value] : login.fixed) values_.emplace(name, value);
  for (const auto& [name, method] : login.asked) values_.emplace(name, sdk::IdOf(login.sdk, method));
  return true;
}

std::string SdkAccount::Get(std::string_view name) const {
  const auto found = values_.find(name);
  return found == values_.end() ? "" : found->second;
}

std::string SdkAccount::Address() const {
  const DownloadManager& settings = DownloadManager::Instance();
  std::string signed_values;
  // For "uin token 6" with the values 12 and ab the signed text is "12ab6".
  for (const std::string_view name : Split(login_->signature, ' ', EmptyPieces::Dropped))
    signed_values += name == DownloadManager::gameCode ? std::string(name) : Get(name);

  std::string address = settings.loginServerInfo;
  std::string_view rest = login_->address;
  for (size_t open; (open = rest.find('{')) != rest.npos;) {
    const size_t close = rest.find('}', open);
    const std::string_view name = rest.substr(open + 1, close - open - 1);
    address += rest.substr(0, open);
    // The signature covers the raw values; only the address carries them escaped.
    address += name == "sign" ? settings.Sign(signed_values) : UrlEncode(Get(name));
    rest.remove_prefix(close + 1);
  }
  return address += rest;
}

void SdkAccount::LogIn() const {
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  // Both are cleared first, so at most one stays set.
  login.isFacebookLogin = login.isGoogleLogin = false;
  if (login_->remembered) login.*login_->remembered = true;
  login.SDKLoginAt(Address());
}

}  // namespace game
