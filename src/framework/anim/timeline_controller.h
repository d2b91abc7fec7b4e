#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/singular.h"
#include "engine/pointer.h"
#include "framework/anim/timeline.h"

namespace game {

class UTAScreen;

// Knows every director by the name of its timeline, plays them one after another, keeps the history of
// screens that timelines show and hide, and takes no touches while a timeline forbids them.
class UTAController : public Singular<UTAController> {
 public:
  void RegisterDirector(UTADirector& director);
  void UnregisterDirector(UTADirector& director);
  // Names with ";" between them. Unknown ones are logged and skipped.
  void PlaySequence(std::string_view names);

  void RegisterScreen(UTAScreen& screen);
  Ref<UTAScreen> GetScreenByName(const std::string& name) const;
  void PushBackScreen(UTAScreen& screen);    // makes it the current one
  void ChangeBackScreen(UTAScreen& screen);  // puts it in the current one's place
  // Back to the screen before, or on to another; in sequence the new one waits until the old one is hidden.
  void GoBack(bool in_sequence);
  void GoToScreenWithHistory(UTAScreen& destination, bool in_sequence);
  const std::vector<Ref<UTAScreen>>& History() const { return history_; }  // the current one first

  Signal<bool> OnUTAStatusChanged;  // whether touches count

  void Update();  // once a frame

 private:
  void DropGone();

  std::unordered_map<std::string, Ref<UTADirector>> directors_;
  std::unordered_map<std::string, Ref<UTAScreen>> screens_;
  std::vector<Ref<UTAScreen>> history_;
  bool blocking_ = false;
};

// A part of the interface that one timeline shows and another hides.
class UTAScreen : public Component {
 public:
  Field<bool> m_IsFirstScreen{"m_IsFirstScreen", false};
  Field<UTADirector> m_ShowDirector{"m_ShowDirector"};
  Field<UTADirector> m_HideDirector{"m_HideDirector"};

  void Show();
  // Switches its node off at the end.
  void Hide(Callback<> endCallback = {});

  void OnWake() override;

 private:
  void OnHidden();
  Callback<> hidden_;
};

// Leads to another screen, or back.
class UTAHistoryButton : public Component, public PointerTarget {
 public:
  enum class ButtonMode { GoToParallel, GoToSequence, GoBackParallel, GoBackSequence };
  Field<ButtonMode> m_Mode{"m_Mode", ButtonMode::GoToParallel};
  Field<UTAScreen> m_Destination{"m_Destination"};

  void OnClick() override;
};
template <>
struct EnumNames<UTAHistoryButton::ButtonMode> {
  static constexpr std::pair<std::string_view, UTAHistoryButton::ButtonMode> kAll[] = {
      {"GoToParallel", UTAHistoryButton::ButtonMode::GoToParallel},
      {"GoToSequence", UTAHistoryButton::ButtonMode::GoToSequence},
      {"GoBackParallel", UTAHistoryButton::ButtonMode::GoBackParallel},
      {"GoBackSequence", UTAHistoryButton::ButtonMode::GoBackSequence}};
};

}  // namespace game
