#include "features/global/public/update_prompts.h"

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel_tishen.h"
#include "panels/UIUpdateVersionPanel.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game::global {
namespace {

struct CallbackArgument : Record {
  explicit CallbackArgument(Callback<> call) : call(std::move(call)) {}
  Callback<> call;
};

Callback<> CallbackIn(const Value& argument) {
  const auto held = argument.Or(Shared<CallbackArgument>());
  return held ? held->call : Callback<>();
}

// Opened with [text, OK callback, cancel callback].
class UILogTishenPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& given) override {
    Args args = given;
    args.resize(3);
    message->SetText(args[0].Or<std::string>(""));
    ok_ = CallbackIn(args[1]);
    cancel_ = CallbackIn(args[2]);
  }
  void OnClose() override { ok_ = cancel_ = {}; }
  void CloseClick() override {}  // the game waits for a choice
  void OnClickSure() { Choose(ok_); }
  void OnClickCancel() { Choose(cancel_); }

 private:
  void Choose(Callback<> choice) {
    ClosePanel();
    choice();
  }

  Field<UILabel> message{"message"};
  Callback<> ok_, cancel_;
};

// Opened with [text, handler, OK method, cancel method, OK text, cancel text]; a callback may stand for a
// method.
class UIUpdateVersionPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& given) override {
    Args args = given;
    args.resize(6);
    const auto text = [&](size_t index) { return args[index].Or<std::string>(""); };
    notice_ = NoticeFor(text(0), args[1].Or(Ref<Node>()), text(2), text(3));
    if (!notice_.ok) notice_.ok = CallbackIn(args[2]);
    if (!notice_.cancel) notice_.cancel = CallbackIn(args[3]);
    message->SetText(notice_.text);
    scroll->ResetPosition();
    CancelBtn->SetActive(args[3] != Value(""));
    OKBtnLabel->SetText(text(4).empty() ? TextOf("Id_General_Ok") : text(4));
    CancelBtnLabel->SetText(text(5).empty() ? TextOf("Id_General_Cancel") : text(5));
  }
  void OnClose() override { notice_ = {}; }
  void CloseClick() override {}  // the update waits for a choice

  void Sure() {
    const Callback<> ok = notice_.ok;
    ClosePanel();
    ok();
  }
  void Cancel() {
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
    kTishenPanel(UIPanelDefine::UILogPanel_tishen);
const PanelClass<UIUpdateVersionPanel, &UIUpdateVersionPanel::Sure, &UIUpdateVersionPanel::Cancel>
    kUpdateVersionPanel(UIPanelDefine::UIUpdateVersionPanel);

const PanelSample kTishenSample(UIPanelDefine::UILogPanel_tishen, {.args = [] {
                                  return Args{"The game needs 12.5 MB of new content. Download it now?"};
                                }});
const PanelSample kUpdateVersionSample(
    UIPanelDefine::UIUpdateVersionPanel, {.args = [] {
      return Args{
          "Version 1.1 is here.\n\nTwo new heroes join the troupe.\nThe campaign gains a snowy chapter.\n"
          "Battles load faster."};
    }});

}  // namespace

void OpenForcedUpdatePrompt(std::string_view text, Callback<> ok, Callback<> cancel) {
  UIPanelManagerLocal::Instance().OpenPanel(
      UIPanelDefine::UILogPanel_tishen,
      {text, MakeShared<CallbackArgument>(std::move(ok)), MakeShared<CallbackArgument>(std::move(cancel))});
}

void OpenUpdateVersionPanel(std::string_view text, Callback<> okfunc, Callback<> cancelfunc) {
  const Value cancel = cancelfunc ? Value(MakeShared<CallbackArgument>(std::move(cancelfunc))) : Value("");
  UIPanelManagerGlobal::Instance().OpenPanel(
      UIPanelDefine::UIUpdateVersionPanel,
      {text, nullptr, MakeShared<CallbackArgument>(std::move(okfunc)), cancel});
}

}  // namespace game::global
