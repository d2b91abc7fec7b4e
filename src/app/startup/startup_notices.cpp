#include "app/startup/startup_notices.h"

#include "shell/main_root.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game {
namespace {

void ShowOnlyWayOn(std::string text, std::string_view button_key, const Callback<>& action) {
  MUtils::ShowNotice({.text = std::move(text),
                      .ok = action,
                      .cancel = action,
                      .buttons = ENoticPanelType::SingleBtn,
                      .okText = TextOf(button_key),
                      .fatal = true});
}

}  // namespace

void ShowRetryNotice(Callback<> retry, std::string text, Callback<> cancel) {
  if (text.empty()) text = TextOf("InternetDisable");
  if (!cancel) return ShowOnlyWayOn(std::move(text), "Retry", retry);
  MUtils::ShowNotice({.text = std::move(text),
                      .ok = std::move(retry),
                      .cancel = std::move(cancel),
                      .okText = TextOf("Retry"),
                      .fatal = true});
}

void ShowQuitNotice(std::string text) { ShowOnlyWayOn(std::move(text), "StartUp_Quit", Main::QuitGame); }

}  // namespace game
