#pragma once

#include "engine/base/signal.h"
#include "engine/scene/node.h"

namespace game {
struct NewFunctionTemplateVO;
}

namespace game::guide {

// The stages of a card about a function: it is shown, its spark flies, what the spark has reached shines, and
// the card is gone.
enum class PanelState { None, PanelOpen, MovePoint, BtnEffect, Over };
using PanelStateCallback = Callback<PanelState>;

// Shows the card. After a tap a spark flies from it to `targetGo`. The callback hears each stage.
void OpenFunctionCard(const NewFunctionTemplateVO& functionTmpl, Ref<Node> targetGo,
                      PanelStateCallback callback);

}  // namespace game::guide
