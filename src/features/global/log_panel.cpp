/*
 * Shows notices and questions one at a time, from a queue that belongs to the login. ShowNotice
 * queues one, and PresentNotice drops abandoned questions and opens the panel, whose OnOpen shows
 * the front of the queue. An answer takes the notice off the queue, runs its callback and presents
 * the next. The panel remembers its notice in shown_; once that is no longer queued, it can't be
 * answered. The same panel can also show the progress of a download.
 */
#include <algorithm>
#include <deque>

#include "core/lifetime.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/items/rewards.h"
#include "data/recruit/recruit_data_center.h"
#include "data_types/ArtifactAutoProTipReturn.h"
#include "engine/tapped_spot.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/global/public/dialogs.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel.h"
#include "protocol/common.h"
#include "shell/question.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/icon_ctrl.h"

namespace game::global {
namespace {

struct QueuedNotice : Record, Notice {
  QueuedNotice(Notice notice, bool is_choice) : Notice(std::move(notice)), is_choice(is_choice) {}
  bool is_choice;  // both buttons do something, so a cross and the back key answer nothing
};
PerLogin<std::deque<Shared<QueuedNotice>>> notice_queue;  // the first one is in the dialog

// The screens whose "don't remind me" has its own words, or an effect beside the notice's callback.
struct Reminder {
  std::string_view screen;
  std::string_view key;
  void (*apply)(bool ticked);
};
constexpr Reminder kReminders[] = {
    {"City/ArtifactAutomaticPanel", "ArtifactAutomatic8",
     [](bool ticked) {
       DynamicDataCenter::Current().ReceiveData(EmDataType::ArtifactAutoProTipReturn, {ticked});
     }},
    {"City/UICrossAllianceFortInfoPopupPanel", "crossAlliance164",
     [](bool ticked) {
       if (ticked) CrossAllianceDataCenter::NoteHintShown("CrossAlliance_FightBeforTip");
     }},
    {"City/RecruitUIpanel", "Summon_tentimes_tip01", RecruitDataCenter::SilenceTenDraws},
    {"City/DirectionalRecruitEntranceUIpanel", "Summon_tentimes_tip01", nullptr}};

// A screen without a row gets the general words and no extra effect; the notice's own remind
// callback runs all the same.
Reminder ReminderOf(std::string_view screen) {
  const auto found = std::ranges::find(kReminders, screen, &Reminder::screen);
  return found == std::end(kReminders) ? Reminder{screen, "Notice_DontRemind", nullptr} : *found;
}

// Callers may pass a text key or finished words.
std::string TextOrKey(std::string_view text) { return HasText(text) ? TextOf(text) : std::string(text); }

// Returns whether it is the next to be shown.
bool Enqueue(Notice notice, bool is_choice = false) {
  auto& queue = *notice_queue;
  // Five requests that fail alike are worth one notice.
  const auto repeats = [&](const auto& queued) { return queued->text == notice.text; };
  // One with a callback is queued even if its words repeat, since its asker needs an answer.
  if (!notice.ok && !notice.cancel && std::ranges::any_of(queue, repeats)) return false;
  // A fatal notice goes behind the fatal ones and before the rest: F2 added to F1, A, B gives F1,
  // F2, A, B. Added to A, B alone it becomes the first and takes the dialog over, while A stays
  // queued and comes again later.
  const auto place = notice.fatal
                         ? std::ranges::find_if(queue, [](const auto& queued) { return !queued->fatal; })
                         : queue.end();
  // Compared before the insertion, which makes the iterators of a deque invalid.
  const bool first = place == queue.begin();
  queue.insert(place, MakeShared<QueuedNotice>(std::move(notice), is_choice));
  return first;
}

// A question that the screen behind it has left. What only tells something is still worth reading.
bool IsInVain(const Shared<QueuedNotice>& notice) {
  // Only a callback that belongs to a Question can tell that its asker has left.
  const Ref<Question> question = notice->ok.Owner().As<Question>();
  return question && question->IsInVain() && notice->buttons == ENoticPanelType::DoubleBtn;
}

void PresentNotice() {
  std::erase_if(*notice_queue, IsInVain);
  if (!notice_queue->empty()) Open(panels::UILogPanel);
}

// The dialog that shows notices and questions, one after the other. Scripts and layouts, which know it as the
// log panel, may open it with a question of their own.
class UILogPanel : public PanelOf<panels::UILogPanel> {
 public:
  void OnOpen(Value layout, std::string text, Ref<Node> handler, std::string ok, Value cancel,
              std::string okText, std::string cancelText, Shared<RewardData> cost) override {
    if (PointerEvents::Exists()) Keep(PointerEvents::Current().urgent.Hold());
    Keep(PauseFight());
    // PresentNotice opens the panel without a text; a text means that the caller brings its own
    // question, which has to queue like the others.
    if (!text.empty()) {
      Notice notice = NoticeFor(text, handler, ok, cancel.Or<std::string>(""));
      // A missing cancel differs from an empty one: only the missing one asks for two buttons
      // here.
      if (cancel.IsNone()) notice.buttons = ENoticPanelType::DoubleBtn;
      notice.panelType = layout.Or(LogPanelType::type_01);
      notice.okText = okText;
      notice.cancelText = cancelText;
      if (cost) notice.cost = Amount(cost->rewardKind, cost->rewardId, cost->rewardCount);
      Enqueue(std::move(notice));
    }
    progressGroup->SetActive(false);
    buttons->SetActive(!notice_queue->empty());
    // Opening the panel again with the same notice leaves it alone, so a tick in its box is not
    // lost.
    if (!notice_queue->empty() && notice_queue->front() != shown_) Show(notice_queue->front());
  }

  // Closed from outside, its notice goes unanswered. The next one waits until this call is over.
  void OnClose() override {
    // After an answer shown_ is already null, so nothing is posted here and Report presents the
    // next notice.
    if (TakeShown() && !notice_queue->empty()) world().Post(PresentNotice);
  }
  void OnUpdate() override {
    if (shown_ && IsInVain(shown_)) ClosePanel();
  }
  void CloseClick() override {
    if (shown_ && shown_->is_choice) return Dismiss();
    // While only a download is shown, there is nothing to answer and the panel stays open.
    if (!shown_) return;
    // With a single button, closing means the same as pressing it.
    if (shown_->buttons != ENoticPanelType::DoubleBtn) return Sure();
    if (!TappedSpot::IsTooSoonToSpend()) Cancel();  // hurrying on is no answer
  }

  void Sure() {
    // Taking the notice empties shown_, so a second press finds nothing and can't run the callback
    // twice.
    const auto notice = TakeAnswered();
    if (!notice) return;
    if (!notice->remindType.empty()) {
      // The tick counts only with a yes. It is passed on before the ok callback runs, whether it
      // is set or not.
      if (const auto apply = ReminderOf(notice->remindType).apply) apply(tipBtn->Value());
      notice->remind(tipBtn->Value());
    }
    Report(*notice, notice->ok);
  }
  void Cancel() {
    if (const auto notice = TakeAnswered()) Report(*notice, notice->cancel);
  }
  void Dismiss() {
    // Takes the notice off the queue without running either of its callbacks.
    if (const auto notice = TakeAnswered()) Report(*notice, {});
  }

  // A question that waits for its answer keeps its text.
  void ShowDownload(int64_t cur, int64_t total, std::string_view progressFormat,
                    std::string_view displayText) {
    if (!shown_) {
      logText->SetText(displayText);
      tipBtn->node().SetActive(false);
    }
    // Without a known total only the text is shown.
    progressGroup->SetActive(total > 0);
    if (total <= 0) return;
    const double part = static_cast<double>(cur) / static_cast<double>(total);
    progressBar->SetValue(static_cast<float>(part));
    // 1 of 3 puts "33.33" into the format.
    progressText->SetText(Format(TextOrKey(progressFormat), Format("{0:0.00}", part * 100)));
  }

 private:
  void Show(const Shared<QueuedNotice>& notice) {
    shown_ = notice;
    logText->SetText(TextOrKey(notice->text));
    OKBtnLabel->SetText(notice->okText.empty() ? TextOf("Id_General_Ok") : notice->okText);
    CancelBtnLabel->SetText(notice->cancelText.empty() ? TextOf("Id_General_Cancel") : notice->cancelText);
    CancelBtn->SetActive(notice->buttons == ENoticPanelType::DoubleBtn);
    OKBtn->settles = notice->buttons == ENoticPanelType::DoubleBtn;  // hurrying on is no answer
    closeButton->SetActive(notice->is_choice);

    const bool costs = notice->cost && notice->panelType == LogPanelType::type_01;
    // The price takes the place of the button's words.
    OKBtnLabel->node().SetActive(!costs);
    costItem->node().SetActive(costs);
    if (costs) costItem->SetInfo(notice->cost->id, static_cast<int>(notice->cost->kind), notice->cost->count);

    tipBtn->node().SetActive(!notice->remindType.empty());
    // The panel is used again for the next notice, which must not inherit the last one's tick.
    tipBtn->SetValue(false, false);
    if (!notice->remindType.empty()) tipText->SetText(TextOf(ReminderOf(notice->remindType).key));
  }

  // Null if it has been answered, or belonged to an earlier login.
  Shared<QueuedNotice> TakeShown() {
    const auto notice = std::exchange(shown_, nullptr);
    // With nothing shown this looks for null, finds none and returns null.
    return std::erase(*notice_queue, notice) > 0 ? notice : nullptr;
  }

  // One whose login has ended only closes.
  Shared<QueuedNotice> TakeAnswered() {
    // Read first, because TakeShown empties shown_. It tells a stale notice, whose panel must
    // close, from no notice at all.
    const bool shows = shown_ != nullptr;
    const auto notice = TakeShown();
    if (shows && !notice) ClosePanel();
    return notice;
  }

  // Closes first, so that the callback may raise the next notice.
  void Report(const Notice& notice, const Callback<>& choice) {
    // OnClose finds shown_ empty by now, so this closing does not present the next notice ahead of
    // the callback.
    if (notice.closeOnClick) ClosePanel();
    Guarded("notice", choice);
    // Comes after the callback, so a notice raised there is already in the queue.
    PresentNotice();
  }

  Field<UILabel> logText{"logText"};
  Field<Node> buttons{"buttons"};
  Field<Node> CancelBtn{"CancelBtn"}, closeButton{"closeButton"};
  Field<UIButton3> OKBtn{"OKBtn"};
  Field<UILabel> OKBtnLabel{"OKBtnLabel"};
  Field<UILabel> CancelBtnLabel{"CancelBtnLabel"};
  Field<UIIconCtrl> costItem{"costItem"};
  Field<UIToggle> tipBtn{"tipBtn"};
  Field<UILabel> tipText{"tipText"};
  Field<Node> progressGroup{"progressGroup"};
  Field<UIProgressBar> progressBar{"progressBar"};
  Field<UILabel> progressText{"progressText"};
  Shared<QueuedNotice> shown_;
};

const PanelClass<UILogPanel, &UILogPanel::Sure, &UILogPanel::Cancel> kLogPanel(panels::UILogPanel);

// The missing cancel gives the sample two buttons, and with type_01 the cost of 500 silver
// replaces the words on the OK button.
Args SampleQuestion() {
  const auto cost = MakeRewardData({EItemType::Silver, 0, 500});
  return {
      LogPanelType::type_01, TextOf("MysteryShop_RefreshQuestion"), nullptr, nullptr, nullptr, "", "", cost};
}
const PanelSample kLogSample(panels::UILogPanel, {.args = SampleQuestion});

}  // namespace

static void ShowNotice(Notice notice, bool is_choice) {
  const bool first = Enqueue(std::move(notice), is_choice);
  // Behind another notice in an open dialog it just waits, since the answer to that one presents
  // the next.
  if (first || !UIPanelManagerGlobal::Instance().IsPanelOpen(panels::UILogPanel)) PresentNotice();
}

void NoticeDialog::Show(Notice notice) { ShowNotice(std::move(notice), false); }
void OfferChoice(Notice notice) { ShowNotice(std::move(notice), true); }

void WithdrawNotice(const Callback<>& ok) {
  auto& queue = *notice_queue;
  // Finds the notice by its ok callback, so the caller must pass one equal to that with which it
  // was shown.
  const auto found = std::ranges::find_if(queue, [&](const auto& queued) { return queued->ok == ok; });
  if (found == queue.end()) return;
  // Has to be known before the erasure, which makes the iterator invalid.
  const bool is_shown = found == queue.begin();
  queue.erase(found);
  if (!is_shown) return;
  // The notice has left the queue, so OnClose finds nothing to take and posts nothing; the next
  // one is presented here instead.
  UIPanelManagerGlobal::Instance().ClosePanel(panels::UILogPanel);
  PresentNotice();
}

void NoticeDialog::ShowDownload(int64_t cur, int64_t total, std::string_view progressText,
                                std::string_view displayText) {
  UIPanelManager& panels = UIPanelManagerGlobal::Instance();
  const std::string id(panels::UILogPanel);
  // Opened without a text, so this queues no notice.
  if (!panels.IsPanelOpen(id)) panels.OpenPanel(id);
  const auto loading = panels.GetPanel(id, true);
  // The panel may still be loading, so the callback keeps copies of both texts, whose views may
  // not last that long.
  loading.OnCompleted([=, format = std::string(progressText), text = std::string(displayText)] {
    if (const auto panel = loading.GetResult().As<UILogPanel>())
      panel->ShowDownload(cur, total, format, text);
  });
}

}  // namespace game::global
