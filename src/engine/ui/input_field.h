#pragma once

#include <optional>
#include <string>

#include "engine/pointer.h"
#include "engine/ui/event_list.h"
#include "engine/ui/label.h"

namespace game {

class Device;

// A line of text that the player writes. It takes the keys while its node is the selected one.
class UIInput : public Component, public PointerTarget {
 public:
  enum class Type { Standard, Password, Number };

  const std::string& Value() const { return value_; }
  void SetValue(std::string_view value);
  // The same with a text that the first tap marks, so that an own one replaces it.
  void Propose(std::string_view value);
  // Whether a text stands here that the player has written, and no screen. A count is none.
  bool HoldsWriting() const { return inputType != Type::Number && !value_.empty() && value_ != given_; }

  Field<UILabel> label{"label"};                  // without one, the first below
  Field<std::string> defaultText{"defaultText"};  // seen while it is empty
  Field<Type> inputType{"inputType", Type::Standard};
  Field<int> characterLimit{"characterLimit", 0};               // in UTF-16 units; 0: none
  Field<Color> quietColor{"quietColor", Color::Hex(0x6E5648)};  // of the default text
  Field<Color> caretColor{"caretColor", Color::Hex(0xCB4630)};
  Field<EventList> onChange{"onChange"};
  Field<EventList> onSubmit{"onSubmit"};  // the enter key

  bool IsSelected() const { return selected_; }

  void OnWake() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnPress(bool pressed) override;
  void OnSelect(bool selected) override;
  void OnFieldSet() override { Show(); }

 private:
  void TakeKeys(const Input& input);
  void MoveCaret(const Input& input);
  void UseClipboard(const Input& input, Device& device);
  void Write(std::string_view typed);
  void Erase(bool forward);
  void Submit();
  bool IsSecond(double& last) const;
  void Insert(std::string_view typed);
  void Step(bool forward);
  void Show();
  void ShowCaret();

  Field<std::string> value_{"value"};
  std::string given_;  // the last text that a screen has set
  size_t caret_ = 0;   // in bytes
  size_t shown_caret_ = 0;
  static constexpr double kLongAgo = -1e9;
  double blink_from_ = 0;  // real time, as the next two
  double clicked_at_ = kLongAgo;
  double entered_at_ = kLongAgo;  // by the enter key, if nothing was written since
  bool all_marked_ = false;       // what is typed next replaces the text
  bool proposed_ = false;
  std::string composing_;
  std::optional<Color> text_color_;  // the label's own
  Ref<UIWidget> caret_mark_;
  bool selected_ = false;
};
template <>
struct EnumNames<UIInput::Type> {
  static constexpr std::pair<std::string_view, UIInput::Type> kAll[] = {{"standard", UIInput::Type::Standard},
                                                                        {"password", UIInput::Type::Password},
                                                                        {"number", UIInput::Type::Number}};
};

}  // namespace game
