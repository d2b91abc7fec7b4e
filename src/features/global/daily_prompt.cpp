/*
 * Asks yes-or-no questions that a player can silence until the server's day changes. AskDaily
 * answers true at once if today's date is stored for the kind of question; otherwise it opens the
 * panel and returns a task that the panel's buttons complete. The asker and the panel share one
 * Question, which the panel gets only after it has opened.
 */
#include "features/global/public/daily_prompt.h"

#include <algorithm>
#include <variant>

#include "data/system/server_day.h"
#include "engine/ui/toggle.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/UILogPromptPanel.h"
#include "shell/format_time.h"
#include "shell/question.h"
#include "shell/texts.h"
#include "widgets/texts/count_down_timer.h"

namespace game::global {
namespace {

// A question that may be silenced for the rest of the day.
struct PromptKind {
  EMPTYPROMPTTYPE type;
  // The last day on which it was: for all who play on the device, or for one role.
  std::variant<PlayerPreferEntries::Global<std::string>, PlayerPreferEntries::Text> silenced;
  std::string_view suffix = {};  // what follows the time that is left
};
// A type without a row here is still asked about, but its tick is stored nowhere.
constexpr PromptKind kPrompts[] = {
    {EMPTYPROMPTTYPE::PetTip, PlayerPreferEntries::Global<std::string>("PetPrefs"), "pet_empty_wishValue"},
    {EMPTYPROMPTTYPE::TreasureTip, PlayerPreferEntries::Global<std::string>("TreasurePrefs"),
     "treasure_empty_wishValue"},
    {EMPTYPROMPTTYPE::GoldEggRefresh, PlayerPreferEntries::Global<std::string>("goldEggRefreshNoticPrefs")},
    {EMPTYPROMPTTYPE::worldbossBuyFightTimes,
     PlayerPreferEntries::Global<std::string>("worldbossBuyFightNoticPrefs")},
    {EMPTYPROMPTTYPE::HitPlannnerBuyFightTimes,
     PlayerPreferEntries::Global<std::string>("hitPlannnerBuyFightNoticPrefs")},
    {EMPTYPROMPTTYPE::CompanionVisit, PlayerPreferEntries::Text("HaremKey")}};

Ptr<const PromptKind> KindOf(EMPTYPROMPTTYPE type) {
  const auto found = std::ranges::find(kPrompts, type, &PromptKind::type);
  return found == std::end(kPrompts) ? nullptr : found;
}

// Built by sums, so month and day keep their leading zeros: 5 March 2024 gives 20240000 + 300 + 5
// = "20240305".
std::string Today() {  // yyyyMMdd
  const std::chrono::year_month_day day(ServerDay());
  return std::to_string(int{day.year()} * 10000 + static_cast<int>(unsigned{day.month()} * 100) +
                        static_cast<int>(unsigned{day.day()}));
}
// Only an exact match with today silences, so a date stored on an earlier day needs no clearing.
bool IsSilenced(const PromptKind& kind) {
  return std::visit([](const auto& last) { return last.Get(); }, kind.silenced) == Today();
}
void Silence(const PromptKind& kind) {
  std::visit([](const auto& last) { last.Set(Today()); }, kind.silenced);
}

// Asks such a question, with a box to silence it.
class UILogPromptPanel : public PanelOf<panels::UILogPromptPanel> {
 public:
  // An int64_t in about is the time left and starts a countdown; anything else is shown as text,
  // or as an empty one if it is no string.
  void OnOpen(Value about, EMPTYPROMPTTYPE type) override {
    type_ = type;
    checkBox->SetValue(false);
    const bool counts = about.Is<int64_t>();
    emptyTip->SetShown(!counts);
    emptyCountDown->SetShown(counts);
    emptyCountDown->SetCounting(counts);
    if (!counts) return emptyTip->SetText(about.Or(std::string()));
    // Takes the type by value instead of the panel, so the timer's function does not depend on the
    // panel's state.
    emptyCountDown->SetShowTimeFunc([type = type_](int64_t left, UILabel& label) {
      const auto kind = KindOf(type);
      label.SetText(TextOf("Text_Pair", TimeLeftText(left), kind ? TextOf(kind->suffix) : ""));
    });
    emptyCountDown->StartCountDown(Deadline::In(about.As<int64_t>()));
  }
  void OnClose() override { question_ = nullptr; }
  void OnUpdate() override {
    // The question is null until WaitFor has been called, so the first frames may pass without
    // one.
    if (question_ && question_->IsInVain()) ClosePanel();
  }

  void WaitFor(std::shared_ptr<Question> question) { question_ = std::move(question); }
  void OnClickSure() {
    const auto kind = KindOf(type_);
    // The tick counts only together with a yes, because a silenced question is answered with yes
    // from then on. Cancelling with the box ticked stores nothing.
    if (checkBox->Value() && kind) Silence(*kind);
    Answer(true);
  }
  void OnClickCancel() { Answer(false); }

 private:
  void Answer(bool agreed) {
    const auto question = question_;  // which closing forgets
    // Closes before it sets the result, so code that goes on with the answer does not run ahead of
    // the closing.
    ClosePanel();
    if (question) question->choice->TrySetResult(agreed);
  }

  Field<UILabel> emptyTip{"emptyTip"};
  Field<UICountDownTimer> emptyCountDown{"emptyCountDown"};
  Field<UIToggle> checkBox{"checkBox"};
  EMPTYPROMPTTYPE type_ = {};
  std::shared_ptr<Question> question_;
};

const PanelClass<UILogPromptPanel, &UILogPromptPanel::OnClickSure, &UILogPromptPanel::OnClickCancel>
    kPromptPanel(panels::UILogPromptPanel);
// The int64_t makes the sample show the countdown, with the suffix of PetTip behind the time.
const PanelSample kPromptSample(panels::UILogPromptPanel, {.args = [] {
                                  return Args{int64_t{15'200'000}, EMPTYPROMPTTYPE::PetTip};
                                }});

}  // namespace

KXTask<bool> AskDaily(EMPTYPROMPTTYPE type, const Value& about) {
  const auto kind = KindOf(type);
  if (kind && IsSilenced(*kind)) return true;
  const auto question = std::make_shared<Question>();
  const auto opening = OpenIn(UIPanelManagerLocal::Instance(), panels::UILogPromptPanel, about, type);
  // The panel may come later than this function returns, so the callback holds the question and
  // the opening itself.
  opening.OnCompleted([opening, question] {
    if (const Ref<UIPanelCtrlBase> panel = opening.GetResult())
      panel->node().GetComponent<UILogPromptPanel>()->WaitFor(question);
  });
  return question->choice->Task();
}

}  // namespace game::global
