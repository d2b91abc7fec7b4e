/*
 * Fills one panel that serves two occasions: asking a player whether to quit, or only telling him
 * about his luck. The two deadlines come from LuckPort; Redraw passes each through ShowLuck, which
 * shows or hides a tip, and then picks the notice from the results. OnOpen stores `quitting_`
 * before it registers Redraw, because the notice depends on it. The buttons leave the game, or
 * open the pet or treasure panel and close this one.
 */
#include "features/global/game_exit_panel.h"
#include "features/global/public/dialogs.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PetPanel.h"
#include "panels/TreasureUIPanel.h"
#include "panels/UILuckyValueHintPanel.h"
#include "protocol/pet.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/texts/count_down_timer.h"

namespace game::global {
namespace {

// Returns whether there was a deadline, from which Redraw chooses its notice. Without one the tip
// is hidden and the timer is left as it was.
bool ShowLuck(Node& tip, UICountDownTimer& timer, std::optional<Deadline> end, std::string_view key) {
  tip.SetActive(end.has_value());
  if (!end) return false;
  timer.ShowAs(key);
  timer.StartCountDown(*end);
  return true;
}

// Warns a player who leaves that the luck he has gathered will be emptied. It may also ask whether to quit.
class UILuckyValueHintPanel : public PanelOf<panels::UILuckyValueHintPanel> {
 public:
  void OnOpen(bool quitting) override {
    quitting_ = quitting;
    exitbtnGroup->SetActive(quitting);
    confirmBtnGroup->SetActive(!quitting);
    // Ends an UnlockExit left from an earlier opening, so that two never work on the same button.
    StopRoutines();
    if (quitting) StartRoutine(UnlockExit(*exitBtn, *ExitLabel));
    Watch({}, &UILuckyValueHintPanel::Redraw);
  }

  void OnButtonExit() { ExitGame(*exitBtn); }
  void OnClickGoToPet() { LeaveFor(panels::PetPanel); }
  void OnClickGoToTreasure() { LeaveFor(panels::TreasureUIPanel); }

 private:
  void Redraw() {
    LuckPort& luck = LuckPort::Get();
    // Both results are taken before the `||` below, which would skip the second call, and so leave
    // the pet tip undrawn, whenever the first was true.
    const bool hunts =
        ShowLuck(*treasureTip, *treasureCountDown, luck.TreasureLuckEnd(), "Treasure_AfterEmpty");
    const bool wishes = ShowLuck(*petTip, *petCountDown, luck.PetWishEnd(), "Pet_AfterEmpty");
    // Quitting outranks the luck. With `quitting_` false and only a pet deadline, `wishes` alone
    // is enough for the hint text.
    NoticeLabel->SetText(TextOf(quitting_         ? "Exit_lable"
                                : hunts || wishes ? "LuckyValue_Hint_Info"
                                                  : "LuckyValue_None"));
  }
  void LeaveFor(const PanelId<0>& panel) {
    Open(panel);
    ClosePanel();
  }

  Field<Node> treasureTip{"treasureTip"};
  Field<Node> petTip{"petTip"};
  Field<UICountDownTimer> treasureCountDown{"treasureCountDown"};
  Field<UICountDownTimer> petCountDown{"petCountDown"};
  Field<UIButton3> exitBtn{"exitBtn"};
  Field<UILabel> ExitLabel{"ExitLabel"};
  Field<UILabel> NoticeLabel{"NoticeLabel"};
  Field<Node> exitbtnGroup{"exitbtnGroup"};
  Field<Node> confirmBtnGroup{"confirmBtnGroup"};
  bool quitting_ = false;
};

const PanelClass<UILuckyValueHintPanel, &UILuckyValueHintPanel::OnButtonExit,
                 &UILuckyValueHintPanel::OnClickGoToPet, &UILuckyValueHintPanel::OnClickGoToTreasure>
    kLuckPanel(panels::UILuckyValueHintPanel);

const PanelSample kLuckSample(panels::UILuckyValueHintPanel,
                              {.player = "veteran", .before = [] { PetCGMessage::CG_Show_Pet_Info(); }});

}  // namespace
}  // namespace game::global
