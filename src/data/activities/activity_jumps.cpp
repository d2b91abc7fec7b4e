/*
 * Follows an activity's jump text and reports whether it led anywhere; closing the activity centre
 * is a separate call.
 */
#include "data/activities/activity_jumps.h"
#include "data/go_to.h"
#include "data/open_panels.h"
#include "panels/OperationActivityPanel.h"

namespace game {

ActivityJumps::JumpResult ActivityJumps::Jump(std::string_view jumpStr) {
  return GoTo(jumpStr) ? kOverCentre : kNoPanel;
}

void ActivityJumps::CloseActivityPanel() { CloseLocalPanel(panels::OperationActivityPanel); }

}  // namespace game
