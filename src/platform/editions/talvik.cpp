/*
 * Passes links to the Talvik SDK, takes its reports on shares and friends, and turns its service
 * id into a channel. PostLink stores the callback before it calls the SDK, and OnShare runs it
 * after a good report.
 */
#include <nlohmann/json.hpp>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "platform/editions/own_editions.h"
#include "platform/editions/sdk_logins.h"

namespace game {
namespace {

PerLogin<Callback<>> link_posted;

}  // namespace

bool TalvikPlatform::Feed::PostLink(const std::string& text, const std::string& link, Callback<> posted) {
  *link_posted = std::move(posted);
  return Guarded("share", [&] { kTalvik.CallMethodReturnVoid("FaceBook_Share", {text, text, link, ""}); });
}

void TalvikPlatform::OnShare(const SdkReport& report) {
  // The stored callback is emptied as it is taken, so a second report cannot run it again.
  if (report.good) std::exchange(*link_posted, {})();
}

// Their names are nobody's business.
void TalvikPlatform::OnFriends(const SdkReport& report) {
  // With exceptions turned off, unreadable text gives a value that is no object, and is_list
  // becomes false.
  const auto page = nlohmann::json::parse(report.data, nullptr, false);
  const bool is_list = report.good && page.is_object() && page.contains("friendList");
  KXDebug::LogT(is_list ? Join(page["friendList"].size(), " friends") : "no list of friends");
}

std::string TalvikPlatform::Channel() {
  constexpr std::pair<std::string_view, std::string_view> kChannels[] = {{"1000106731042600000", "80820004"},
                                                                         {"1000106731033900000", "80820002"},
                                                                         {"1000106731000800000", "80820001"}};
  const std::string service = kTalvik.CallMethodReturnString("getServiceId");
  const auto known =
      std::ranges::find(kChannels, service, &std::pair<std::string_view, std::string_view>::first);
  // An id that is not in the table gives channel "0".
  return std::string(known == std::end(kChannels) ? "0" : known->second);
}

}  // namespace game
