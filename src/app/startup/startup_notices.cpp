/*
 * Builds the retry and quit notices of the start-up, both through Show, which marks them fatal.
 */
#include "app/startup/startup_notices.h"

#include "shell/main_root.h"
#include "shell/no_room.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game {
namespace {

// Whatever it was, a file that could not be opened may lie behind it.
void Show(Notice notice) {
  notice.text = UnlessFewFiles(std::move(notice.text));
  notice.fatal = true;
  MUtils::ShowNotice(std::move(notice));
}

// The same action is set for ok and cancel, so dismissing the notice cannot leave the player
// without a way on.
void ShowOnlyWayOn(std::string text, std::string_view button_key, const Callback<>& action) {
  Show({.text = std::move(text),
        .ok = action,
        .cancel = action,
        .buttons = ENoticPanelType::SingleBtn,
        .okText = TextOf(button_key)});
}

}  // namespace

void ShowRetryNotice(Callback<> retry, std::string text, Callback<> cancel) {
  if (text.empty()) text = TextOf("InternetDisable");
  // A `cancel` brings a second choice; without one, closing the notice also means another try.
  if (!cancel) return ShowOnlyWayOn(std::move(text), "Retry", retry);
  Show({.text = std::move(text),
        .ok = std::move(retry),
        .cancel = std::move(cancel),
        .okText = TextOf("Retry")});
}

void ShowQuitNotice(std::string text) { ShowOnlyWayOn(std::move(text), "StartUp_Quit", Main::QuitGame); }

}  // namespace game
