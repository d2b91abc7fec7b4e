/*
 * Opens the help panel with the text found by a key.
 */
#pragma once

#include "panels/UIHelpPanel.h"
#include "shell/texts.h"

namespace game {

inline void ShowHelp(std::string_view key) { Open(panels::UIHelpPanel, TextOf(key)); }

}  // namespace game
