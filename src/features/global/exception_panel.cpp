#include "core/kx_debug.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "panels/UIExceptionPanel.h"
#include "shell/download_manager.h"

namespace game::global {
namespace {

// The end of the exception file, for those who support a player.
class UIExceptionPanel : public PanelOf<panels::UIExceptionPanel> {
 public:
  void OnOpen() override {
    constexpr size_t exceptionMaxLine = 300;
    const KXDebug::Lines lines = KXDebug::ReadLines(KXDebug::kExceptionFile);
    calm->SetActive(lines.empty());
    log->SetActive(!lines.empty());
    std::string text;
    for (size_t i = lines.size() - std::min(lines.size(), exceptionMaxLine); i < lines.size(); ++i)
      text += lines[i] + "\n";
    content->SetText(text);
    scrollView->ResetPosition();
  }

 private:
  Field<Node> calm{"calm"}, log{"log"};
  Field<UILabel> content{"exceptions"};
  Field<UIScrollView> scrollView{"scrollView"};
};

// Hides the button that opens it, unless the server's settings want it, which are read before any screen is
// shown.
class ExceptionCtrl : public Component {
 public:
  void OnStart() override { SetBtnState(); }
  void SetBtnState() { node().SetActive(DownloadManager::Instance().isShowExceptionBtn); }
  void OnClickBtn() { OpenIn(UIPanelManagerGlobal::Instance(), panels::UIExceptionPanel); }
};

const PanelClass<UIExceptionPanel> kExceptionPanel(panels::UIExceptionPanel);
const ComponentClass<ExceptionCtrl, &ExceptionCtrl::OnClickBtn> kExceptionButtonClass;

}  // namespace
}  // namespace game::global
