/*
 * Puts two update questions on the screen and runs the callback that belongs to the player's
 * choice. Callbacks travel through the panel arguments as Values: OpenForcedUpdatePrompt wraps
 * them, and CallbackIn takes them out again in OnOpen. Both panels ignore CloseClick, so an answer
 * comes through their two buttons. Both also drop their callbacks in OnClose, so a choice has to
 * be taken out of its member before the panel closes.
 */
#include "features/global/public/update_prompts.h"

#include "engine/base/callback_argument.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel_tishen.h"
#include "panels/UIUpdateVersionPanel.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game::global {
namespace {

// The returned callback holds the shared argument, which therefore lives as long as the callback
// does. A Value that holds no CallbackArgument gives an empty callback.
Callback<> CallbackIn(const Value& argument) {
  const auto held = argument.Or(Shared<CallbackArgument>());
  return held ? Callback<>([held] { held->Call(); }) : Callback<>();
}

// Asks whether to download new content, without which the game cannot go on.
class UILogTishenPanel : public PanelOf<panels::UILogPanel_tishen> {
 public:
  void OnOpen(std::string text, Value ok, Value cancel) override {
    message->SetText(text);
    ok_ = CallbackIn(ok);
    cancel_ = CallbackIn(cancel);
  }
  void OnClose() override { ok_ = cancel_ = {}; }
  void CloseClick() override {}  // the game waits for a choice
  void OnClickSure() { Choose(ok_); }
  void OnClickCancel() { Choose(cancel_); }

 private:
  // The parameter is a copy on purpose: OnClose empties `ok_` and `cancel_`, and a reference would
  // then lead to an emptied callback.
  void Choose(Callback<> choice) {
    ClosePanel();
    choice();
  }

  Field<UILabel> message{"message"};
  Callback<> ok_, cancel_;
};

// Tells what a new version brings. As the player chooses, a callback runs or a method of the handler.
class UIUpdateVersionPanel : public PanelOf<panels::UIUpdateVersionPanel> {
 public:
  void OnOpen(std::string text, Ref<Node> handler, Value ok, Value cancel, std::string okText,
              std::string cancelText) override {
    // Names of handler methods come first: a Value that is not a string counts as an empty name
    // here. A side that is still empty afterwards takes the callback held in its Value.
    notice_ = NoticeFor(text, handler, ok.Or<std::string>(""), cancel.Or<std::string>(""));
    if (!notice_.ok) notice_.ok = CallbackIn(ok);
    if (!notice_.cancel) notice_.cancel = CallbackIn(cancel);
    message->SetText(notice_.text);
    scroll->ResetPosition();
    // Only an empty string as `cancel` hides the button; a callback or a method name keeps it.
    CancelBtn->SetActive(cancel != Value(""));
    OKBtnLabel->SetText(okText.empty() ? TextOf("Id_General_Ok") : okText);
    CancelBtnLabel->SetText(cancelText.empty() ? TextOf("Id_General_Cancel") : cancelText);
  }
  void OnClose() override { notice_ = {}; }
  void CloseClick() override {}  // the update waits for a choice

  void Sure() {
    // Copied because closing clears `notice_`, while the callback has yet to run.
    const Callback<> ok = notice_.ok;
    ClosePanel();
    ok();
  }
  void Cancel() {
    // Unlike in Sure, the callback runs while the panel is still open. It is moved out first, so a
    // second Cancel during the call cannot run it again.
    std::exchange(notice_.cancel, {})();
    ClosePanel();
  }

 private:
  Field<UILabel> message{"message"};
  Field<UIScrollView> scroll{"scroll"};
  Field<Node> CancelBtn{"CancelBtn"};
  Field<UILabel> OKBtnLabel{"OKBtnLabel"};
  Field<UILabel> CancelBtnLabel{"CancelBtnLabel"};
  Notice notice_;
};

const PanelClass<UILogTishenPanel, &UILogTishenPanel::OnClickSure, &UILogTishenPanel::OnClickCancel>
    kTishenPanel(panels::UILogPanel_tishen);
const PanelClass<UIUpdateVersionPanel, &UIUpdateVersionPanel::Sure, &UIUpdateVersionPanel::Cancel>
    kUpdateVersionPanel(panels::UIUpdateVersionPanel);

const PanelSample kTishenSample(panels::UILogPanel_tishen,
                                {.args = [] { return Args{TextOf("UpdateVersion_NoWifi_Des", "12.5")}; }});

// The order follows OnOpen: text, handler, the two choices, the two button texts.
Args SampleUpdate() {
  const std::string news =
      "\n" + TextOf("function_mystery_land") + "\n" + TextOf("function_mystery_land_about");
  return {TextOf("UpdateVersion_Wifi_Des", "1.1", news),
          Ref<Node>(),
          Value(),
          Value(),
          TextOf("Update_Title"),
          TextOf("StartUp_Quit")};
}
const PanelSample kUpdateVersionSample(panels::UIUpdateVersionPanel, {.args = SampleUpdate});

}  // namespace

void OpenForcedUpdatePrompt(std::string_view text, Callback<> ok, Callback<> cancel) {
  Open(panels::UILogPanel_tishen, text, MakeShared<CallbackArgument>(std::move(ok)),
       MakeShared<CallbackArgument>(std::move(cancel)));
}

}  // namespace game::global
