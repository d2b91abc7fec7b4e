#pragma once

#include <string_view>

#include "data/role/role_screens.h"
#include "features/horns/horn_rules.h"

namespace game::horns {

// What a bar has to show. It ends with the login and does not need the bar's panel.
struct BarState {
  std::vector<HornCarrier> pool;
  HornQueue waiting;
  Shared<Broadcast> playingNotice;
  bool has_news = false;  // something has come since the last line ended, which ends the gap after it
};
BarState& StateOf(HornScreen::Horn horn);

}  // namespace game::horns
