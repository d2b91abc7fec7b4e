#pragma once

#include "data/open_panels.h"
#include "panels/UIHelpPanel.h"
#include "shell/texts.h"

namespace game {

inline void ShowHelp(std::string_view key) { OpenGlobalPanel(UIPanelDefine::UIHelpPanel, {TextOf(key)}); }

}  // namespace game
