/*
 * Carries data changes to screens, either as a mark to draw again or as a call with the payload. A
 * subscription gives the data center its `receive` closure; a watcher answers by marking its
 * redraw, which waits in `marked_` until Run, while a listener is called directly. Entries that
 * rest under a full screen store what arrives until SetCovered lets it out. End takes a screen's
 * callbacks out of the shared Redraws and out of the data center.
 */
#include "framework/panels/subscriptions.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "net/unasked_requests.h"

namespace game {

namespace {

constexpr double kQuestionPause = 5;  // seconds

template <class T>
void AddOnce(std::vector<T>& all, const T& one) {
  if (std::ranges::find(all, one) == all.end()) all.push_back(one);
}

// A callback that has no component as its owner belongs to no screen, so a refresh passes it by.
bool BelongsTo(const Node& screen, const Callback<>& call) {
  const Ref<Component> owner = call.Owner().As<Component>();
  return owner && owner->node().IsUnder(&screen);
}

double Now() { return World::Current().Clock().real_time; }

}  // namespace

void Redraws::Mark(const Callback<>& redraw) { AddOnce(marked_, redraw); }

void Redraws::Add(const Callback<>& redraw) {
  AddOnce(watching_, redraw);
  Mark(redraw);
}

// Stored before the call, since `ask` may change `questions_`. Replacing the whole question also
// clears `due`, so only another refresh can raise it again.
void Redraws::Ask(const Callback<>& ask) {
  const auto known = std::ranges::find(questions_, ask, &Question::ask);
  if (known == questions_.end()) {
    questions_.push_back({ask, Now()});
  } else {
    *known = {ask, Now()};
  }
  ask();
}

void Redraws::Refresh(const Node& screen) {
  std::erase_if(watching_, [](const Callback<>& redraw) { return !redraw.Alive(); });
  std::erase_if(questions_, [](const Question& question) { return !question.ask.Alive(); });
  for (const Callback<>& redraw : watching_) {
    if (BelongsTo(screen, redraw)) Mark(redraw);
  }
  // A question stays due while its pause lasts: refreshed 2 s after it was asked, it is put in the
  // first run from 5 s on.
  for (Question& question : questions_) question.due |= BelongsTo(screen, question.ask);
}

void Redraws::Forget(const Callback<>& call) {
  std::erase(watching_, call);
  std::erase(marked_, call);
  // Blanked instead of erased, since Run may be walking this list and erasing would upset its
  // loop.
  std::ranges::replace(running_, call, Callback<>());
  std::erase_if(questions_, [&](const Question& question) { return question.ask == call; });
}

void Redraws::Run() {
  // Questions go first, so that a redraw marked by an immediate answer still belongs to this run.
  RunQuestions();
  // What is marked meanwhile waits for the next frame; a redraw may close the panel of a later one.
  running_.swap(marked_);
  for (Callback<>& next : running_) {
    const Callback<> redraw = std::exchange(next, {});
    Guarded("redraw", [&] { redraw(); });
  }
  running_.clear();
}

// The screen is there already, so its taps don't wait. An answer may come at once and end it.
void Redraws::RunQuestions() {
  const UnaskedRequests unasked;
  // Copied out, because asking writes to `questions_` and would disturb a loop over it.
  std::vector<Callback<>> asked;
  for (const Question& question : questions_) {
    if (question.due && Now() >= question.asked + kQuestionPause) asked.push_back(question.ask);
  }
  for (const Callback<>& ask : asked) {
    Guarded("question", [&] { Ask(ask); });
  }
}

struct Subscriptions::Watcher : Entry {
  explicit Watcher(Callback<> redraw) : redraw(std::move(redraw)) {}
  bool Same(const Entry& other) const override {
    const auto* watcher = dynamic_cast<const Watcher*>(&other);
    return watcher && watcher->redraw == redraw;
  }
  void Deliver(const Args&) override { Redraws::Current().Mark(redraw); }
  Callback<> redraw;
};

void Subscriptions::Watch(std::initializer_list<DataType> types, const Callback<>& redraw,
                          WhileCovered covered) {
  Redraws::Current().Add(redraw);
  AddOnce(kept_, redraw);
  for (const DataType type : types) {
    Add(MakeShared<Watcher>(redraw), type, covered, !DynamicDataCenter::Current().HasReceived(type));
  }
}

void Subscriptions::AskWith(const Callback<>& ask) {
  AddOnce(kept_, ask);
  Redraws::Current().Ask(ask);
}

void Subscriptions::Add(const Shared<Entry>& entry, DataType type, WhileCovered covered, bool ask) {
  // The new entry is dropped whole, so the `covered` of the first one stays in force.
  for (const auto& known : entries_) {
    if (known->type == type && known->Same(*entry)) return;
  }
  entry->type = type;
  entry->covered = covered;
  entry->resting = covered_ && covered == WhileCovered::Rests;
  // The closure holds its entry and the entry holds the closure, until End empties `receive` and
  // so breaks the ring.
  entry->receive = [entry](const Args& payload) {
    if (!entry->receive) return;  // a delivery that was under way when it ended
    if (!entry->resting) return entry->Deliver(payload);
    // After three changes under cover, a watcher has one delivery left, but a listener with
    // parameters has all three payloads in order.
    if (!entry->TakesPayload()) entry->missed.clear();
    entry->missed.push_back(payload);
  };
  entries_.push_back(entry);
  DynamicDataCenter::Current().RequestData(type, entry->receive, ask, false);
}

void Subscriptions::SetCovered(bool covered) {
  covered_ = covered;
  for (const auto& entry : entries_) entry->resting = covered && entry->covered == WhileCovered::Rests;
  // A delivery may subscribe, cover the panel again or close it.
  for (const auto& entry : std::vector(entries_)) {
    // Checked anew in each round, as a delivery may cover the panel again or end the entry; what
    // is left then stays in `missed`.
    while (!entry->resting && entry->receive && !entry->missed.empty()) {
      // Taken out before the delivery, so that a nested SetCovered can't deliver it twice.
      const Args payload = std::move(entry->missed.front());
      entry->missed.erase(entry->missed.begin());
      Guarded("data subscriber", [&] { entry->Deliver(payload); });
    }
  }
}

void Subscriptions::End() {
  for (const Callback<>& call : std::exchange(kept_, {})) {
    if (Redraws::Exists()) Redraws::Current().Forget(call);
  }
  for (const auto& entry : std::exchange(entries_, {})) {
    if (DynamicDataCenter::Exists()) DynamicDataCenter::Current().RemoveCallBack(entry->type, entry->receive);
    // Emptied only now, because RemoveCallBack needs it to name the callback.
    entry->receive = {};
  }
}

}  // namespace game
