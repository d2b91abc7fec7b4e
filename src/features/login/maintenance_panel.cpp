/*
 * Turns the server's answer about maintenance into a title, a text and a deadline, and keeps the
 * enter button off until that deadline has passed. The answer comes as the opening argument or
 * through the refresh button, and both ways lead to Show. Show either starts the countdown or,
 * with the deadline passed, goes straight to EndOfCountdown, which is also the timer's callback.
 */
#include "core/deadline.h"
#include "core/split.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MaintenanceNotice.h"
#include "panels/UILoginServerPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/texts/count_down_timer.h"

namespace game::login {
namespace {

// Tells that the server is under maintenance, and counts down until it can be entered.
class UIMaintenanceNoticePanel : public PanelOf<panels::MaintenanceNotice> {
 public:
  void OnOpen(std::string text) override {
    if (!text.empty()) Show(text);
    selectServerButton->SetActive(Login().HasEverlogined());
  }

  void OnClickRefresh() {
    Login().RequestServerMaintenance({&Scope(), [this](const std::string& answer) { Show(answer); }});
  }
  void OnClickEnterGame() {
    const auto panel = uimgr().TryGetPanel(std::string(panels::UILoginServerPanel));
    if (panel) panel->Call("EnterGame");
  }
  void OnClickSelectServer() {
    OpenServerChooser();
    ClosePanel();
  }

 private:
  // code & title key & content key & milliseconds left; absent fields keep what they were.
  void Show(const std::string& answer) {
    // Empty pieces are kept so that each field stays at its place: in "36001&&Info&0" the content
    // key is still field 2. Field 0, the code, isn't used here.
    const auto fields = Split(answer, '&', EmptyPieces::Kept);
    if (fields.size() > 1) titleLabel->SetText(Localization::Get(fields[1]));
    if (fields.size() > 2) contenLabel->SetText(Localization::Get(fields[2]));
    // A number that can't be read counts as 0 milliseconds left.
    if (fields.size() > 3) end_ = Deadline::In(ParseNumber<int64_t>(fields[3]).value_or(0));
    scrollView->ResetPosition();
    if (end_.Passed()) {
      Toast("severTips1");  // the maintenance is over
      return EndOfCountdown();
    }
    enterGameButton->BeDisabled();
    countdown->StartCountDown(end_, {this, &UIMaintenanceNoticePanel::EndOfCountdown});
  }
  void EndOfCountdown() {
    enterGameButton->BeNormal();
    // The count is stopped before the zeros are written, since an answer with a passed deadline
    // can come while an earlier count still runs.
    countdown->SetCounting(false);
    countdown->SetText("00:00:00");
  }

  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> contenLabel{"contenLabel"};
  Field<UIScrollView> scrollView{"scrollView"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<UIButton3> enterGameButton{"enterGameButton"};
  Field<Node> selectServerButton{"selectServerButton"};
  Deadline end_;
};

const PanelClass<UIMaintenanceNoticePanel, &UIMaintenanceNoticePanel::OnClickRefresh,
                 &UIMaintenanceNoticePanel::OnClickEnterGame, &UIMaintenanceNoticePanel::OnClickSelectServer>
    kMaintenancePanel(panels::MaintenanceNotice);
const PanelSample kMaintenanceSample(panels::MaintenanceNotice,
                                     {.before = OpenStage, .args = [] {
                                        // 5400000 milliseconds are 90 minutes, so the sample opens
                                        // with the enter button off and a running countdown.
                                        return Args{"36001&Maintenance_Title&Maintenance_Info&5400000"};
                                      }});

}  // namespace
}  // namespace game::login
