/*
 * Plays named timelines in a chain, moves between screens with a history, and turns pointer input
 * off while a timeline blocks it. Directors and screens sit in maps by name, where the first
 * living holder keeps its place. `history_` has the current screen at the front and changes at
 * once, even when the next screen still waits for the old one to hide. That wait is a callback
 * given to Hide(), which OnHidden() runs at the end.
 */
#include "framework/anim/timeline_controller.h"

#include <algorithm>

#include "engine/scene/component_class.h"

namespace game {

void UTAController::RegisterDirector(UTADirector& director) {
  if (!director.timeline) return;
  // A later director with the same name isn't registered while the first one lives, and gets no
  // `registered_as_` here.
  Ref<UTADirector>& place = directors_[director.timeline->Name()];
  if (place) return;
  place = &director;
  director.registered_as_ = director.timeline->Name();
}

void UTAController::UnregisterDirector(UTADirector& director) {
  // Goes by the name stored at registration, so a timeline changed since then doesn't matter. The
  // entry is erased only if it still holds this director.
  const auto found = directors_.find(std::exchange(director.registered_as_, ""));
  if (found != directors_.end() && found->second == &director) directors_.erase(found);
}

void UTAController::PlaySequence(std::string_view names) {
  Callback<> next;  // from the last name to the first, since each plays what follows it
  while (true) {
    const size_t cut = names.rfind(';');
    // For "A;B" the first round takes "B" and leaves "A". Then `cut` is npos, npos + 1 wraps to 0,
    // and the whole rest is the name.
    const std::string name(names.substr(cut + 1));
    const auto found = directors_.find(name);
    if (found != directors_.end() && found->second) {
      next = [director = found->second, next] {
        if (director) director->Play(next);
      };
    } else {
      LogError("Could not find a sequence with name ", name);
    }
    if (cut == names.npos) break;
    names = names.substr(0, cut);
  }
  next();
}

void UTAController::Update() {
  if (!PointerEvents::Exists()) return;
  // A director at a depth of 0 or more lies behind the interface and blocks nothing.
  const bool blocking = std::ranges::any_of(directors_, [](const auto& entry) {
    const Ref<UTADirector>& director = entry.second;
    return director && director->Component::Running() && director->ShouldBreakInteractions() &&
           !director->node().HiddenInTree() && director->node().WorldPosition().z < 0;
  });
  PointerEvents& events = PointerEvents::Current();
  // Acts only on a change, so that a call each frame doesn't repeat the signal.
  if (blocking != blocking_) {
    blocking_ = blocking;
    events.SetEnabled(!blocking);
    OnUTAStatusChanged(!blocking);
  }
}

void UTAController::RegisterScreen(UTAScreen& screen) {
  Ref<UTAScreen>& place = screens_[screen.node().Name()];
  if (place) {
    LogError("Already registered a screen with name ", screen.node().Name());
  } else {
    place = &screen;
  }
}

Ref<UTAScreen> UTAController::GetScreenByName(const std::string& name) const {
  const auto found = screens_.find(name);
  if (found != screens_.end() && found->second) return found->second;
  LogError("Cannot find screen with name ", name);
  return {};
}

void UTAController::DropGone() { std::erase(history_, nullptr); }

void UTAController::PushBackScreen(UTAScreen& screen) {
  // Taken out first, so that the push leaves the screen in the history once: A pushed onto [B, A]
  // gives [A, B].
  std::erase(history_, &screen);
  history_.insert(history_.begin(), &screen);
}

void UTAController::ChangeBackScreen(UTAScreen& screen) {
  DropGone();
  if (history_.empty()) {
    history_.push_back(&screen);
  } else {
    history_.front() = &screen;
  }
}

void UTAController::GoBack(bool in_sequence) {
  DropGone();
  if (history_.size() < 2) {
    LogWarning("Trying to go back but the history doesn't contain more than one screen");
    return;
  }
  // Copies, because the erase below shifts the elements.
  const auto current = history_[0], previous = history_[1];
  history_.erase(history_.begin());
  if (in_sequence) {
    current->Hide({previous.Get(), &UTAScreen::Show});
  } else {
    current->Hide();
    previous->Show();
  }
}

void UTAController::GoToScreenWithHistory(UTAScreen& destination, bool in_sequence) {
  DropGone();
  const auto current = history_.empty() ? Ref<UTAScreen>() : history_.front();
  if (current && in_sequence) {
    current->Hide({&destination, &UTAScreen::Show});
  } else {
    if (current) current->Hide();
    destination.Show();
  }
  PushBackScreen(destination);
}

static const ComponentClass<UTAScreen, &UTAScreen::Show> kScreen;
static const ComponentClass<UTAHistoryButton> kButton;

void UTAScreen::OnWake() {
  if (m_IsFirstScreen) UTAController::Current().PushBackScreen(*this);
  UTAController::Current().RegisterScreen(*this);
}

void UTAScreen::Show() {
  node().SetActive(true);
  if (m_ShowDirector) m_ShowDirector->Play();
}

void UTAScreen::Hide(Callback<> endCallback) {
  hidden_ = std::move(endCallback);
  if (m_HideDirector) {
    m_HideDirector->Play({this, &UTAScreen::OnHidden});
  } else {
    OnHidden();
  }
}

void UTAScreen::OnHidden() {
  // Emptied before the call, so that it runs once for each Hide(). The node goes off after it, so
  // in sequence the next screen is already on by then.
  std::exchange(hidden_, {})();
  node().SetActive(false);
}

void UTAHistoryButton::OnClick() {
  const bool in_sequence = m_Mode == ButtonMode::GoToSequence || m_Mode == ButtonMode::GoBackSequence;
  // Counts on the order of ButtonMode, where both GoBack values come last. They ignore
  // `m_Destination`; the GoTo values need it set.
  if (m_Mode >= ButtonMode::GoBackParallel) {
    UTAController::Current().GoBack(in_sequence);
  } else {
    UTAController::Current().GoToScreenWithHistory(*m_Destination, in_sequence);
  }
}

}  // namespace game
