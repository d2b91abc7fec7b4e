#pragma once

#include "shell/pop_tips.h"
#include "shell/texts.h"

namespace game {

// Shows the text of a key for a moment: Toast("Shop_Left", 3).
template <class... Values>
void Toast(std::string_view key, const Values&... values) {
  UIPopTipsManager::PopText(TextOf(key, values...));
}

}  // namespace game
