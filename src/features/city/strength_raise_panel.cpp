/*
 * Shows whether a free portion of stamina is ready and lets the player take it. Opening asks the
 * server for the countdown, whose answer shows either the portion or the timer, and the end of the
 * timer brings the portion. After eating, the feedback event reports the gain, asks for the next
 * countdown and closes the panel.
 */
#include "data/system/stamina.h"
#include "data_types/STRENGTH_RAISE_COUNTDOWN.h"
#include "data_types/STRENGTH_RAISE_FEEDBACK.h"
#include "engine/scene/node.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/StrengthRaise.h"
#include "protocol/physical.h"
#include "protocol/send.h"
#include "shell/toast.h"
#include "widgets/texts/count_down_timer.h"

namespace game::city {
namespace {

// A free portion of stamina at intervals that the server sets.
class UIStrengthRaisePanel : public PanelOf<panels::StrengthRaise> {
 public:
  void OnOpen() override {
    ShowPortion(false);
    waiting->SetActive(false);  // until the answer
    countDownTimerCtr->node().SetActive(false);
    Listen(EmDataType::STRENGTH_RAISE_FEEDBACK, &UIStrengthRaisePanel::StrengthRaiseFeedBack);
    Listen(EmDataType::STRENGTH_RAISE_COUNTDOWN, &UIStrengthRaisePanel::StrengthRaiseCountDown);
    // Comes after both Listen calls, so that the answer finds its listener.
    AskWith(&UIStrengthRaisePanel::Ask);
  }

  // What has come back by itself since the server last told of it is no part of the meal.
  KXTask<> OnEatClick() {
    // Fetches the current stamina first, and without an answer nothing is eaten. If 20 was known,
    // 23 is the true value and the meal brings 73, the toast says 50 and not 53.
    const auto asking = Send(PhysicalCGMessage::CG_Show_Physical);
    const auto known = co_await asking;
    if (!known) co_return;
    stamina_before_ = StrengthRaiseDataCenter::Stamina();
    PhysicalCGMessage::CG_Free_Add_Physical();
  }

 private:
  void Ask() {
    constexpr int32_t kFreeMeal = 0;
    PhysicalCGMessage::CG_Get_Count_Down(kFreeMeal);
  }
  void StrengthRaiseCountDown(const Shared<GC_Get_Count_Down_Msg>& answer) {
    const Deadline ready = answer->countDown;
    // A deadline already passed shows the portion at once and keeps the timer hidden.
    ShowPortion(ready.Passed());
    countDownTimerCtr->node().SetActive(!ready.Passed());
    countDownTimerCtr->StartCountDown(ready, {this, &UIStrengthRaisePanel::OnCountDownOver});
  }
  void OnCountDownOver() {
    countDownTimerCtr->node().SetActive(false);
    ShowPortion(true);
  }
  void StrengthRaiseFeedBack() {
    Toast("strengthRaisePrompt", StrengthRaiseDataCenter::Stamina() - stamina_before_);
    Ask();
    CloseClick();
  }
  // The portion and the waiting note exclude each other; the timer is switched apart from them.
  void ShowPortion(bool ready) {
    strengthPicGo->SetActive(ready);
    btnEat->SetActive(ready);
    waiting->SetActive(!ready);
  }

  Field<Node> strengthPicGo{"strengthPicGo"};
  Field<Node> waiting{"waiting"};
  Field<Node> btnEat{"btnEat"};
  Field<UICountDownTimer> countDownTimerCtr{"countDownTimerCtr"};
  int32_t stamina_before_ = 0;
};

const PanelClass<UIStrengthRaisePanel, &UIStrengthRaisePanel::OnEatClick> kStaminaPanel(
    panels::StrengthRaise);

}  // namespace
}  // namespace game::city
