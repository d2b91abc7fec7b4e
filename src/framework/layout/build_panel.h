#pragma once

#include <string>

#include "engine/scene/template.h"
#include "framework/panels/panel.h"

namespace game {

// A new panel below `root`, with its controller. What its class declares and the layout lacks is added in the
// paper look and logged. Null if the panel has neither a layout nor a class.
Ref<UIPanelCtrlBase> BuildPanel(const std::string& id, Ref<Template> layout, Node& root, bool visible);

}  // namespace game
