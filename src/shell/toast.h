#pragma once

#include "shell/pop_tips.h"
#include "shell/texts.h"

namespace game {

inline void Toast(std::string_view key) { UIPopTipsManager::PopText(TextOf(key)); }

}  // namespace game
