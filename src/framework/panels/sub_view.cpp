/*
 * Shows the view's node when its panel opens it and hides it on closing; the arguments go unused.
 */
#include "framework/panels/sub_view.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {

static const ComponentClass<UISubView> kSubViewClass;

void UISubView::OnOpen(const Ref<UIPanelCtrlBase>&, const Args&) { node().SetActive(true); }
void UISubView::OnClose() { node().SetActive(false); }

}  // namespace game
