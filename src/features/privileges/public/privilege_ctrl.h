#pragma once

#include "framework/panels/screen_part.h"

namespace game::privileges {

// What a tab of the privileges shows: cards, a fund, a battle pass. Its piece stands in the layout
// RechargeCompilationPanel with the number of its function, and is shown with that tab. A tab without one is
// left out.
class PrivilegeCtrlBase : public ScreenPart {
 public:
  Field<int> function{"function", 0};              // an EmFunctionID
  Field<int> secondFunction{"secondFunction", 0};  // which opens the same
  Field<int> logSpot{"logSpot", 0};                // in the publisher's statistics; 0 for none
};

// The second tower fund has a switch of its own, too.
bool IsPrivilegeOpen(int32_t function);

}  // namespace game::privileges
