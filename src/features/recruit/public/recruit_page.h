#pragma once

#include "engine/scene/component.h"

namespace game::recruit {

// What another feature shows on a tab of the wishing tree: the horoscope and the statue draw. The panel finds
// it at or below the tab's node.
class RecruitTabPage : public Component {
 public:
  virtual void OnOpen() {}  // with the panel, whichever tab it shows
  virtual void OnClose() {}
  virtual void ShowPanel() {}
  virtual void HidePanel() {}
};

}  // namespace game::recruit
