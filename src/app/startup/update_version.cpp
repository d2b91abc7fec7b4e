/*
 * Decides whether a newer app is needed and, if so, leads the player to it. SetUpdateInfo stores
 * what the server said and opens the question; consent goes to UpdateNewVersion, which opens the
 * download address, directly or after looking it up in a text file, and then quits.
 */
#include "app/startup/update_version.h"

#include <algorithm>
#include <cctype>

#include "app/startup/startup_notices.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/text.h"
#include "shell/ask.h"
#include "shell/main_root.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr std::string_view kPackageId = "com.korvane.trov";

void OpenAndQuit(std::string_view address) {
  // The app quits only if the address was really opened; otherwise the player is told to update by
  // hand.
  const bool opened = !address.empty() && Device::Current().OpenAddress(address);
  opened ? Main::QuitGame() : ShowQuitNotice(TextOf("UpdateVersion_ByHand"));
}

}  // namespace

bool IsOlderVersion(std::string_view own, std::string_view newest) { return own < newest; }

// Finds "packageId=" in any letter case and returns the rest of that line without blanks. From
// "a=1\r\nb=2" the id b gives "2". If the id is missing, the search ends at the end of the file
// and the result is empty.
std::string ChannelAddress(std::string_view file, std::string_view packageId) {
  const auto found = std::ranges::search(file, Join(packageId, "="), [](unsigned char a, unsigned char b) {
    return std::tolower(a) == std::tolower(b);
  });
  const std::string_view rest(found.end(), file.end());
  return std::string(TrimBlanks(rest.substr(0, rest.find_first_of("\r\n"))));
}

bool UpdateVersionManager::CheckIfAppShouldUpdate() const {
  // An empty appVersion_ is not greater than anything, so no update is due before a version is
  // set.
  return IsOlderVersion(Main::BundleVersion, appVersion_);
}

bool UpdateVersionManager::SetUpdateInfo(std::string version, std::string_view size, std::string downloadUrl,
                                         std::string_view desc) {
  // Both are stored before the check, which reads the version; the address is needed only after
  // the player agrees.
  appVersion_ = std::move(version);
  downloadPackageUrl_ = std::move(downloadUrl);
  if (!CheckIfAppShouldUpdate()) return false;
  Main::Pause();
  const bool wifi = Device::Current().Reachability() == Network::Local;
  OfferUpdate(wifi ? TextOf("UpdateVersion_Wifi_Des", appVersion_, desc)
                   : TextOf("UpdateVersion_No_Wifi_Des", size, appVersion_, desc));
  return true;
}

KXTask<> UpdateVersionManager::OfferUpdate(std::string question) {
  const auto asking = Ask({.text = question,
                           .okText = TextOf("Update_Title"),
                           .cancelText = TextOf("StartUp_Quit"),
                           .fatal = true});
  const bool updates = co_await asking;
  updates ? UpdateNewVersion() : Main::QuitGame();
}

void UpdateVersionManager::UpdateNewVersion() {
  // An address ending in .txt names a list to search for this package; any other is opened as it
  // is. A failed request passes an empty address on, which ends in the notice to update by hand.
  if (!downloadPackageUrl_.ends_with(".txt")) return OpenAndQuit(downloadPackageUrl_);
  Http::Current().Send({.url = downloadPackageUrl_},
                       {this, [](const HttpReply& reply) {
                          if (!reply.Ok()) LogWarning(reply.message);
                          OpenAndQuit(reply.Ok() ? ChannelAddress(reply.body, kPackageId) : "");
                        }});
}

}  // namespace game
