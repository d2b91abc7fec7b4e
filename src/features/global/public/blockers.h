#pragma once

#include "shell/input_blocker.h"

namespace game::global {

// Both blockers lie on the top window; without it nothing happens.
class ForceInputView : public ForceInputCtrl::View {
 public:
  void Switch(bool isShow, std::string_view showStr, float closeAuto) override;
  void HideSelf() override;
  bool IsActive() override;
  Node* Signs() override;
};

// Takes all touches while a panel's layout loads, for five seconds at most.
void ShowLoadForceInput(bool isShow);
bool IsPanelLoading();

}  // namespace game::global
