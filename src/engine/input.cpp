#include "engine/input.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace game {
namespace {

// All but Escape.
constexpr std::bitset<kKeys> kTextKeys((1u << kKeys) - 2);

}  // namespace

Input::Input(World& world) { world.At(Phase::Events).Add(this, &Input::Sample); }

Ptr<const Touch> Input::Primary() const {
  const auto is_primary = [](const Touch& touch) { return touch.id == kLeftButton || touch.id == 0; };
  const auto found = std::find_if(touches_.begin(), touches_.end(), is_primary);
  return found == touches_.end() ? nullptr : &*found;
}

void Input::Sample() {
  std::erase_if(touches_, [](const Touch& touch) { return touch.ended; });
  buttons_ = static_cast<size_t>(
      std::count_if(touches_.begin(), touches_.end(), [](const Touch& touch) { return touch.id < 0; }));
  for (Touch& touch : touches_) {
    touch.began = false;
    touch.delta = {};
  }
  wheel_ = 0;
  pressed_.reset();
  typed_.clear();

  size_t waiting = 0;
  for (Event& event : events_) {
    // What follows a waiting event of the same touch waits with it, and so do keys that follow a press or
    // another key.
    const bool is_key = event.kind >= Event::KeyDown;
    const auto holds_back = [&](const Event& earlier) {
      return is_key ? earlier.kind == Event::Down || earlier.kind >= Event::KeyDown
                    : earlier.IsOfTouch() && earlier.id == event.id;
    };
    const bool blocked =
        (is_key || event.IsOfTouch()) &&
        std::any_of(events_.begin(), events_.begin() + static_cast<ptrdiff_t>(waiting), holds_back);
    if (blocked || !Take(event)) std::swap(events_[waiting++], event);
  }
  events_.resize(waiting);
}

bool Input::Take(const Event& event) {
  const auto key = static_cast<size_t>(event.id);
  switch (event.kind) {
    case Event::Down:
    case Event::Move:
    case Event::Up: return TakeTouch(event);
    case Event::CancelAll:
      for (Touch& touch : touches_) {
        if (!touch.ended) touch.ended = touch.canceled = true;
      }
      held_.reset();
      break;
    case Event::Turn: wheel_ += event.at.y; break;
    case Event::KeyDown:
      // Pressed once more in a slow frame; one that is held only repeats itself.
      if (pressed_[key] && !held_[key]) return false;
      if (kTextKeys[key] && !typed_.empty()) return false;
      pressed_.set(key);
      held_.set(key);
      break;
    case Event::KeyUp: held_.reset(key); break;
    case Event::Type:
      // Such a key moves the caret, marks all or leads to another field: what follows belongs behind it.
      if ((pressed_ & kTextKeys).any()) return false;
      typed_ += event.text;
      break;
    case Event::Compose: composing_ = event.text; break;
  }
  return true;
}

bool Input::TakeTouch(const Event& event) {
  // A press may lead to another text field, which is not to get what was written before it.
  if (event.kind == Event::Down && (pressed_.any() || !typed_.empty())) return false;
  const bool is_mouse = event.id < 0;
  const auto touch =
      std::find_if(touches_.begin(), touches_.end(), [&](const Touch& t) { return t.id == event.id; });
  if (event.kind == Event::Down && touch != touches_.end()) {
    // One touch of an id a frame. If the old one is not over yet, its end went astray.
    if (!touch->ended) touch->ended = touch->canceled = true;
    return false;
  }
  position_ = event.at;
  mouse_ = is_mouse;
  if (event.kind == Event::Down) {
    const Touch fresh = {.id = event.id, .start = event.at, .position = event.at, .began = true};
    touches_.insert(is_mouse ? touches_.begin() : touches_.end(), fresh);
    buttons_ += is_mouse;
    return true;
  }
  for (Touch& moved : touches_) {  // the mouse carries all its buttons along
    if (moved.ended || (is_mouse ? moved.id >= 0 : moved.id != event.id)) continue;
    moved.delta += event.at - moved.position;
    moved.position = event.at;
  }
  if (event.kind == Event::Up && touch != touches_.end()) touch->ended = true;
  return true;
}

}  // namespace game
