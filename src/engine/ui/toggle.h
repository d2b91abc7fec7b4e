#pragma once

#include <functional>

#include "engine/pointer.h"
#include "engine/ui/event_list.h"
#include "engine/ui/widget.h"

namespace game {

// Something that is on or off; a click switches it. Of the toggles of one group in a screen only one is on.
class UIToggle : public Component, public PointerTarget {
 public:
  bool Value() const { return value_; }
  // Notifies nobody when `notify` is off.
  void SetValue(bool value, bool notify = true);

  Field<UIWidget> mark{"mark"};               // seen while it is on
  Field<UIWidget> offMark{"offMark"};         // seen while it is off
  Field<int> group{"group", 0};               // 0: alone
  Field<bool> canBeNone{"canBeNone", false};  // a click switches the group's last one off, too
  Field<bool> instant{"instant", false};      // the mark doesn't fade
  Field<EventList> onChange{"onChange"};      // brings the value along
  std::function<bool(bool value)> mayChange;  // asked before a tap changes it; code may do so at any time

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnClick() override;

 private:
  void ShowMarks(bool fade);

  Field<bool> value_{"value", false};
};

}  // namespace game
