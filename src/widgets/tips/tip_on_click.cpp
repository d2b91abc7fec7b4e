/*
 * Pops up the text from its field whenever the node is clicked.
 */
#include "widgets/tips/tip_on_click.h"

#include "engine/scene/component_class.h"
#include "shell/pop_tips.h"

namespace game {

static const ComponentClass<TipOnClick> kTipOnClickClass;

void TipOnClick::OnClick() { UIPopTipsManager::PopText(text); }

}  // namespace game
