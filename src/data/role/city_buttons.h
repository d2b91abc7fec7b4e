#pragma once

#include "data/role/role_screens.h"
#include "shell/screen_slot.h"

namespace game {

// Lets the main city, if it is open, decide again which of its top buttons show.
inline void ResetCityButtons() { ScreenSlot<MainCityScreen>::Call(&MainCityScreen::ResetTopBtnGroup); }

}  // namespace game
