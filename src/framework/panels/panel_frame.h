#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/play_sound.h"

namespace game {

class UIPanelCtrlBase;

// On the root of a template for panels: the settings that go with its look.
class PanelFrame : public Component {
 public:
  Field<bool> covers{"covers", false};  // makes the panel a full screen
  Field<bool> dims{"dims", false};      // gives it the dark sheet
  Field<Node> moving{"moving"};         // what folds up, unless the panel names something else
  Field<UIPlaySound> openSound{"openSound"};

  void Configure(UIPanelCtrlBase& panel) const;
  void Opened() const;
};

// On a button that closes its panel.
class PanelCloser : public Component {
 public:
  void Close();
};

}  // namespace game
