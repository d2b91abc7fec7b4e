#pragma once

#include "engine/base/signal.h"
#include "engine/scene/node.h"

namespace game {
struct NewFunctionTemplateVO;
}

namespace game::guide {

// The stages of such a card: it is shown, its spark flies, what it has reached shines, and it is gone.
enum class PanelState { None, PanelOpen, MovePoint, BtnEffect, Over };
using PanelStateCallback = Callback<PanelState>;

// A card about a function; after a tap a spark flies from it to `targetGo`. The callback hears each stage.
void OpenFunctionCard(const NewFunctionTemplateVO& functionTmpl, Ref<Node> targetGo,
                      PanelStateCallback callback);

}  // namespace game::guide
