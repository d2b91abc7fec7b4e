#pragma once

#include <bitset>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/singular.h"

namespace game {

class World;

// Fingers are numbered from 0, the buttons of the mouse have these ids.
inline constexpr int32_t kLeftButton = -1;
inline constexpr int32_t kRightButton = -2;
inline constexpr int32_t kMiddleButton = -3;

// A finger or a mouse button that is down in this frame. A quick tap begins and ends in one frame.
struct Touch {
  int32_t id = 0;
  Vec2 start = {};     // where it came down
  Vec2 position = {};  // where it is now
  Vec2 delta = {};     // its way since the last frame
  bool began = false;
  bool ended = false;
  bool canceled = false;  // ended without being lifted: the window lost it
};

// The keys that the game and its text fields know. Escape is also the phone's back button.
enum class Key { Escape, Left, Right, Up, Down, Home, End, Tab, Copy, Cut, Paste, SelectAll };
inline constexpr size_t kKeys = 12;

// Touches and keys as they stand in this frame. All positions are points of the logical screen, from its
// lower left corner.
class Input : public Object, public Singular<Input> {
 public:
  // Takes its sample in each frame's first phase.
  explicit Input(World& world);

  // Fingers alone, for gestures, and together with mouse buttons.
  std::span<const Touch> Fingers() const { return {touches_.data() + buttons_, touches_.size() - buttons_}; }
  std::span<const Touch> Touches() const { return touches_; }
  // The first finger or the left button, for code that wants to know of any tap at all.
  Ptr<const Touch> Primary() const;
  // Where the last finger or the mouse was seen.
  Vec2 Position() const { return position_; }
  // The mouse, unless a finger was used since it moved.
  std::optional<Vec2> Mouse() const { return mouse_ ? std::optional(position_) : std::nullopt; }
  float Wheel() const { return wheel_; }  // turned in this frame, away from the player is positive

  bool Pressed(Key key) const { return pressed_[static_cast<size_t>(key)]; }  // went down in this frame
  bool Held(Key key) const { return held_[static_cast<size_t>(key)]; }
  // What was typed in this frame; '\b' stands for backspace, '\x7f' for delete, '\n' for enter.
  const std::string& Typed() const { return typed_; }
  // What an input method shows before the player has chosen.
  const std::string& Composing() const { return composing_; }
  // While a place is set, a phone shows its keyboard and input methods open beside it.
  void SetTextPlace(std::optional<Rect> place) {
    text_place_ = place;
    if (!place) composing_.clear();
  }
  const std::optional<Rect>& TextPlace() const { return text_place_; }

  // What the window, a tool or a test reports. It counts from the next sample on; nothing is lost or merged.
  void Down(int32_t id, Vec2 at) { Report({.kind = Event::Down, .id = id, .at = at}); }
  void Move(int32_t id, Vec2 at) { Report({.kind = Event::Move, .id = id, .at = at}); }
  void Up(int32_t id, Vec2 at) { Report({.kind = Event::Up, .id = id, .at = at}); }
  void CancelAll() { Report({.kind = Event::CancelAll}); }  // touches and held keys
  void Turn(float wheel) { Report({.kind = Event::Turn, .at = {0, wheel}}); }
  void KeyDown(Key key) { Report({.kind = Event::KeyDown, .id = static_cast<int32_t>(key)}); }
  void KeyUp(Key key) { Report({.kind = Event::KeyUp, .id = static_cast<int32_t>(key)}); }
  void Type(std::string_view text) { Report({.kind = Event::Type, .text = std::string(text)}); }
  void Compose(std::string_view text) { Report({.kind = Event::Compose, .text = std::string(text)}); }

 private:
  struct Event {
    enum Kind { Down, Move, Up, CancelAll, Turn, KeyDown, KeyUp, Type, Compose } kind;
    int32_t id = 0;  // of the touch, or the key
    Vec2 at = {};
    std::string text = {};

    bool IsOfTouch() const { return kind == Down || kind == Move || kind == Up; }
  };
  void Report(Event event) { events_.push_back(std::move(event)); }
  void Sample();
  bool Take(const Event& event);  // false: it has to wait for the next frame
  bool TakeTouch(const Event& event);

  std::vector<Event> events_;
  std::vector<Touch> touches_;  // buttons first
  size_t buttons_ = 0;
  Vec2 position_;
  bool mouse_ = false;
  float wheel_ = 0;
  std::bitset<kKeys> pressed_;
  std::bitset<kKeys> held_;
  std::string typed_;
  std::string composing_;
  std::optional<Rect> text_place_;
};

}  // namespace game
