#pragma once

#include "engine/scene/component.h"

namespace game {

class UIPanelCtrlBase;

// A view inside a panel. The panel opens and closes it.
class UISubView : public Component {
 public:
  virtual void OnOpen(const Ref<UIPanelCtrlBase>& parentPanel, const Args& obj);
  virtual void OnClose();
};

}  // namespace game
