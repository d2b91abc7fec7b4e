#include "engine/ui/input_field.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/device.h"
#include "engine/digits.h"
#include "engine/draw/texture.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"

namespace game {
namespace {

const ComponentClass<UIInput> kInputFieldClass;

constexpr std::string_view kDot = "\u2022";
constexpr double kBlink = 0.5;   // seconds
constexpr double kDouble = 0.4;  // between two clicks, or presses of the enter key, that mean one thing

bool IsStart(char byte) { return (static_cast<uint8_t>(byte) & 0xC0) != 0x80; }

std::string Dots(std::string_view text) {
  std::string dots;
  for (size_t i = LengthOf(text); i > 0; --i) dots += kDot;
  return dots;
}

// Of the same screen; after the last comes the first.
void SelectNext(const UIInput& input) {
  const auto is_screen = [](const Node& node) {  // and no list in it
    const auto panel = node.GetComponent<UIPanel>();
    return panel && !panel->Clips();
  };
  const Node* screen = &input.node();
  while (screen->Parent() && !is_screen(*screen)) screen = screen->Parent();
  const std::vector<UIInput*> inputs = screen->GetComponentsInChildren<UIInput>();
  const auto own = std::ranges::find(inputs, &input);
  if (inputs.size() < 2 || own == inputs.end()) return;
  Node& next = (own + 1 == inputs.end() ? inputs.front() : own[1])->node();
  // In the next frame, or it would take the same key.
  input.world().Post([next = Ref(&next)] {
    if (next) PointerEvents::Current().Select(next);
  });
}

// While an answer is awaited, a cover keeps fingers from asking twice, and so the enter key.
bool IsCovered(const Node& node) {
  const std::optional<Rect>& place = Input::Current().TextPlace();
  return place && PointerEvents::Current().HitAt(place->Centre()).node != &node;
}

// The digits of a number, whatever keyboard writes them.
std::string DigitsOf(std::string_view text, bool begins) {
  std::string digits;
  while (!text.empty()) {
    const char32_t letter = LatinDigit(NextCharacter(text));
    const bool is_sign = letter == '-' && begins && digits.empty();
    if (is_sign || (letter >= '0' && letter <= '9')) digits += static_cast<char>(letter);
  }
  return digits;
}

// In bytes, at the side of the nearest letter where the point is.
size_t CaretAt(const UILabel& label, std::string_view text, Vec3 world_point) {
  const int character = std::max(label.CharacterAt(world_point, false), 0);
  const Rect box = label.CharacterBox(character);
  const bool from_right = label.CursorBefore(character) > box.x;
  const bool behind = (label.node().FromWorld(world_point).x > box.Centre().x) != from_right;
  return CutText(text, 0, static_cast<size_t>(character + behind)).size();
}

// The same one line further up or down, if there is one.
size_t CaretBeside(const UILabel& label, std::string_view text, size_t caret, float lines_up) {
  const int place = static_cast<int>(LengthOf(text.substr(0, caret)));
  const Rect box = label.CharacterBox(place);
  const Vec3 beside = {label.CursorBefore(place), box.Centre().y + lines_up * box.height, 0};
  return CaretAt(label, text, label.node().ToWorld().Point(beside));
}

// What a field takes of a text.
std::string Allowed(std::string_view text, UIInput::Type type, bool begins = true) {
  if (type == UIInput::Type::Number) return DigitsOf(text, begins);
  std::string allowed;
  for (const char given : text) {
    const char c = given == '\n' || given == '\t' ? ' ' : given;  // pasted lines stay apart
    if (static_cast<uint8_t>(c) >= ' ' && c != '\x7f') allowed += c;
  }
  return allowed;
}

}  // namespace

void UIInput::OnWake() {
  MakeTouchable(node());
  if (!label) label = node().GetComponentInChildren<UILabel>(Inactive::Include);
  if (!label) return;
  label->SetMarkup(false);
  Show();
}

void UIInput::OnDisable() {
  if (selected_ && PointerEvents::Exists()) PointerEvents::Current().Select(nullptr);
  OnSelect(false);
}

void UIInput::SetValue(std::string_view value) {
  std::string allowed = Allowed(value, inputType);
  if (characterLimit > 0)
    allowed = CutText(allowed, 0, static_cast<size_t>(static_cast<int>(characterLimit)));
  all_marked_ = proposed_ = false;
  caret_ = std::min(caret_, allowed.size());
  while (caret_ > 0 && caret_ < allowed.size() && !IsStart(allowed[caret_])) --caret_;
  const bool changed = value_ != allowed;
  value_ = std::move(allowed);
  if (!selected_) given_ = value_;
  Show();
  if (changed) onChange.Run({game::Value(std::string_view(value_))});
}

void UIInput::Propose(std::string_view value) {
  SetValue(value);
  proposed_ = !value_.empty();
}

void UIInput::OnSelect(bool selected) {
  if (selected_ == selected) return;
  // Who leaves the field has written what the input method still shows: in Korean, each last syllable.
  if (!composing_.empty()) Insert(std::exchange(composing_, {}));
  selected_ = selected;
  all_marked_ = false;
  if (selected) caret_ = value_.size();
  blink_from_ = world().Clock().real_time;
  if (Input::Exists() && !selected) Input::Current().SetTextPlace(std::nullopt);
  Show();
  // Only now a number is finished: while it was written, a 1 could become 12.
  if (!selected && inputType == Type::Number && node().IsActiveInScene())
    onChange.Run({game::Value(std::string_view(value_))});
}

// Puts the caret where the finger is. A double click marks a number, and keeps a proposed text marked.
void UIInput::OnPress(bool pressed) {
  if (!pressed) return;
  const auto point = UISystem::TouchedPoint(node());
  const bool is_second = IsSecond(clicked_at_);
  const bool marks = all_marked_ || (inputType == Type::Number && !value_.empty());
  all_marked_ = std::exchange(proposed_, false) || (is_second && marks);
  if (all_marked_ || !label || !point || value_.empty()) return;
  caret_ = CaretAt(*label, value_, *point);
  ShowCaret();
}

void UIInput::OnUpdate() {
  if (!selected_ || !Input::Exists()) return;
  TakeKeys(Input::Current());
  ShowCaret();
}

void UIInput::TakeKeys(const Input& input) {
  all_marked_ |= std::exchange(proposed_, false);  // it was reached without a tap
  MoveCaret(input);
  if (input.Pressed(Key::Tab)) SelectNext(*this);
  if (Device::Exists()) UseClipboard(input, Device::Current());
  if (composing_ != input.Composing()) {
    if (all_marked_) SetValue("");
    composing_ = input.Composing();
    Show();
  }
  Write(input.Typed());
}

void UIInput::MoveCaret(const Input& input) {
  const bool moves =
      std::ranges::any_of(std::array{Key::Left, Key::Right, Key::Up, Key::Down, Key::Home, Key::End},
                          [&input](Key key) { return input.Pressed(key); });
  const bool leaves_marked = moves && std::exchange(all_marked_, false);
  if (input.Pressed(Key::SelectAll)) all_marked_ = !value_.empty();
  // The arrows go the way that the text begins to read.
  const bool from_right = label && !value_.empty() && label->CursorBefore(0) > label->CharacterBox(0).x;
  const auto step = [&](bool forward) {  // out of a marked text to its end
    leaves_marked ? void(caret_ = forward ? value_.size() : 0) : Step(forward);
  };
  if (input.Pressed(Key::Left)) step(from_right);
  if (input.Pressed(Key::Right)) step(!from_right);
  if (label && !value_.empty() && input.Pressed(Key::Up)) caret_ = CaretBeside(*label, value_, caret_, 1);
  if (label && !value_.empty() && input.Pressed(Key::Down)) caret_ = CaretBeside(*label, value_, caret_, -1);
  if (input.Pressed(Key::Home)) caret_ = 0;
  if (input.Pressed(Key::End)) caret_ = value_.size();
}

void UIInput::UseClipboard(const Input& input, Device& device) {
  const bool open = inputType != Type::Password;
  if (open && (input.Pressed(Key::Copy) || input.Pressed(Key::Cut))) device.SetClipboard(value_);
  if (open && input.Pressed(Key::Cut)) SetValue("");
  if (input.Pressed(Key::Paste)) Insert(device.Clipboard());
}

// What was typed in one frame: text, and between it the keys that erase or send.
void UIInput::Write(std::string_view typed) {
  while (!typed.empty() && selected_) {
    const size_t plain = std::min(typed.find_first_of("\b\x7f\n"), typed.size());
    if (plain > 0) {
      Insert(typed.substr(0, plain));
      typed.remove_prefix(plain);
      continue;
    }
    const char key = typed.front();
    typed.remove_prefix(1);
    key == '\n' ? Submit() : Erase(/*forward=*/key == '\x7f');
  }
}

void UIInput::Submit() {
  if (IsSecond(entered_at_) || IsCovered(node())) return;
  if (!onSubmit.Run({game::Value(std::string_view(value_))})) SelectNext(*this);
}

// Whether this comes right after the last one. A slow frame between them makes them look further apart.
bool UIInput::IsSecond(double& last) const {
  const FrameClock& clock = world().Clock();
  const double passed = clock.real_time - std::exchange(last, clock.real_time);
  return passed - static_cast<double>(clock.real_delta) < kDouble;
}

void UIInput::Erase(bool forward) {
  entered_at_ = kLongAgo;
  if (all_marked_) return SetValue("");
  const size_t from = caret_;
  Step(forward);
  const size_t start = std::min(from, caret_), end = std::max(from, caret_);
  std::string shorter = value_;
  shorter.erase(start, end - start);
  caret_ = start;
  SetValue(shorter);
}

void UIInput::Insert(std::string_view typed) {
  entered_at_ = kLongAgo;
  if (all_marked_) SetValue("");
  std::string added = Allowed(typed, inputType, caret_ == 0);
  // What is there already stays; the new text is cut.
  if (characterLimit > 0)
    added = CutText(added, 0, static_cast<size_t>(static_cast<int>(characterLimit)) - LengthOf(value_));
  std::string longer = value_;
  longer.insert(caret_, added);
  caret_ += added.size();
  SetValue(longer);
}

void UIInput::Step(bool forward) {
  if (forward ? caret_ == value_.size() : caret_ == 0) return;
  do {
    forward ? ++caret_ : --caret_;
  } while (caret_ > 0 && caret_ < value_.size() && !IsStart(value_[caret_]));
}

void UIInput::Show() {
  if (!label) return;
  if (!text_color_) text_color_ = label->GetColor();  // also on a page that has not been shown yet
  const bool empty = value_.empty() && composing_.empty() && !selected_;
  std::string text = value_;
  text.insert(caret_, composing_);
  if (inputType == Type::Password) text = Dots(text);
  label->SetText(empty ? static_cast<const std::string&>(defaultText) : text);
  label->SetColor(empty ? static_cast<const Color&>(quietColor) : *text_color_);
  ShowCaret();
}

void UIInput::ShowCaret() {
  // Whenever it moves it is seen at once.
  const double now = world().Clock().real_time;
  if (std::exchange(shown_caret_, caret_) != caret_) blink_from_ = now;
  const bool on = selected_ && (all_marked_ || std::fmod(now - blink_from_, 2 * kBlink) < kBlink);
  if (!caret_mark_) {
    if (!selected_ || !label) return;
    Node& mark = world().NewNode("Caret", &label->node());
    auto& texture = mark.AddComponent<UITexture>();
    texture.SetTexture(&Texture::White());
    texture.SetColor(caretColor);
    caret_mark_ = &texture;
  }
  caret_mark_->SetShown(on);
  if (!selected_) return;
  const size_t place = LengthOf(std::string_view(value_).substr(0, caret_)) + LengthOf(composing_);
  const Rect box = label->CharacterBox(static_cast<int>(place));
  const float at = label->CursorBefore(static_cast<int>(place));
  Rect mark = Rect::Around({at, box.Centre().y}, {2, std::max(box.height, label->FontSize())});
  // Where nothing is written yet, the line has no height.
  if (box.height == 0) mark.y += (0.5f - PartOf(label->GetPivot()).y) * mark.height;
  if (all_marked_) {
    const int end = static_cast<int>(LengthOf(value_));
    const Rect first = label->CharacterBox(0), last = label->CharacterBox(end);
    const float from = label->CursorBefore(0), to = label->CursorBefore(end);
    const bool is_one_line = std::abs(first.y - last.y) < 1;
    mark.x = is_one_line ? std::min(from, to) : label->Box().x;
    mark.width = is_one_line ? std::abs(to - from) : label->Box().width;
    mark.y = last.y;
    mark.height = first.Top() - last.y;
  }
  caret_mark_->SetAlpha(all_marked_ ? 0.3f : 1);
  caret_mark_->SetSize(mark.Size());
  caret_mark_->node().SetPosition(Vec3(mark.Centre()));
  if (Input::Exists()) Input::Current().SetTextPlace(UISystem::RectOnScreen(*label));
}

}  // namespace game
