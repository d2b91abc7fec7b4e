/*
 * Asks the login centre for three community addresses and keeps them for the getters.
 * RequestSetupInfo sends a signed query, TakeAnswer checks the reply and stores the addresses
 * together, and changed then tells listeners to read them again. Until that happens, or if it
 * fails, the getters return the texts of the current language, so screens can use them at any
 * time.
 */
#include "platform/set_up_info.h"

#include "core/kx_debug.h"
#include "core/split.h"
#include "data/login/game_servers.h"
#include "data/login/login_account.h"
#include "data/role/role_data_center.h"
#include "engine/http.h"
#include "engine/text.h"
#include "enums/result_codes.h"
#include "framework/prefs/player_prefer_entries.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"
#include "shell/texts.h"
#include "shell/web_page.h"

namespace game {
namespace {

constexpr std::string_view kAnimationsKey = "UTAISOPENVALUE";  // of the preference

const ComponentClass<SetUpInfoManager> kSetUpInfoClass;

// An empty address counts as unknown, also when the centre itself sent it empty.
std::string AddressOrText(const std::string& address, std::string_view key) {
  return address.empty() ? TextOf(key) : address;
}

std::string SetUpQuery() {
  return DownloadManager::Instance().SignedQuery({{"passportId", LoginAccount::Current().userID},
                                                  {"humanId", Join(RoleDataCenter::Info().roleKey)},
                                                  {"sdkEnum", Join(PlatformManager::platformType())},
                                                  {"serverId", GameServers::Current().GetEffectServerId()},
                                                  {"gameCode", std::string(DownloadManager::gameCode)}});
}

}  // namespace

void SetUpInfoManager::RequestSetupInfo() {
  // One empty address is enough to ask again, and the answer then replaces all three.
  if (!qq_address_.empty() && !bbs_address_.empty() && !bug_report_address_.empty()) return;
  const std::string& centre = DownloadManager::Instance().loginServerInfo;
  if (centre.empty()) return;
  // Joined without a separator, so the centre's address has to end with its own slash.
  const std::string script = centre + "clientConfig.py";
  KXDebug::LogT("set info Request:" + script);  // the query is signed
  Http::Current().Send({.url = script + "?" + SetUpQuery()},
                       {this, [this](const HttpReply& reply) {
                          if (reply.Ok()) return TakeAnswer(reply.body);
                          KXDebug::LogT("request set info error,error is:" + reply.message);
                        }});
}

void SetUpInfoManager::TakeAnswer(std::string_view answer) {
  KXDebug::LogT(Join("request set info ok:", answer));
  // Empty pieces are kept so that positions hold: "code|a||c" still has four parts, with the
  // second address empty. Dropping them would leave three, and the answer would be refused.
  const auto parts = Split(TrimBlanks(answer), '|', EmptyPieces::Kept);
  // The code is tested before the number of parts, so an answer that reports a failure may be
  // shorter. Text that is no number never equals the code and ends here too.
  if (ParseNumber<int32_t>(parts[0]) !=
      static_cast<int32_t>(EmClientSettingInfoReturnCode::CLIENTCONFIG_SUCC))
    return;
  // One code and three addresses. Nothing has been stored so far, so a malformed answer leaves the
  // old addresses as they were.
  if (parts.size() != 4) return KXDebug::LogT(Join("param num error ", parts.size(), " ", answer));
  qq_address_ = parts[1];
  bbs_address_ = parts[2];
  bug_report_address_ = parts[3];
  // Comes last, so that a listener finds all three addresses new.
  changed();
}

std::string SetUpInfoManager::GetQQAddress() const {
  return AddressOrText(qq_address_, "setting_info_qq_address");
}
std::string SetUpInfoManager::GetBBSAddress() const {
  return AddressOrText(bbs_address_, "setting_info_bbs_address");
}

std::string SetUpInfoManager::GetBugReportAddress() const {
  return AddressOrText(bug_report_address_, "setting_info_bug_report_address");
}

void SetUpInfoManager::FeedBackBug() const {
  if (!PlatformManager::OpenCustomerFeedback()) OpenWebPage(GetBugReportAddress());
}

// The stored value says shown, the setter's argument says hidden: hiding stores 0. A player who
// never chose gets the default 1, animations on.
bool SetUpInfoManager::AreAnimationsOn() { return PlayerPreferEntries::GetInt(kAnimationsKey, 1) == 1; }
void SetUpInfoManager::SetAnimationsHidden(bool hidden) {
  PlayerPreferEntries::SetInt(kAnimationsKey, hidden ? 0 : 1);
}

}  // namespace game
