#pragma once

namespace game::part {

// For a long press that has shown something: lifting the finger picks nothing then.
void EndTouchWithoutClick();

}  // namespace game::part
