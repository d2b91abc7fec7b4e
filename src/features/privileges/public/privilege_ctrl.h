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
};

}  // namespace game::privileges
