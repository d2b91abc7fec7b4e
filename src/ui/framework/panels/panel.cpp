/*
 * Takes a panel through its opening: the node goes on, depth and texts are set, the screen's
 * OnOpen gets its arguments, and only then is the panel shown.
 */
#include "ui/framework/panels/panel.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "ui/framework/anim/sequence.h"
#include "ui/framework/anim/timeline.h"
#include "ui/framework/panels/panel_manager.h"
#include "ui/framework/ui_context.h"

namespace game {
namespace {

constexpr int64_t kCloseWarningFrames = 3;
constexpr int kDepthPerLayer = 10;

}  // namespace

static const ComponentClass<UIPanelCtrlBase> kClass("UIPanelCtrlBase",
                                                    {{"CloseClick", &UIPanelCtrlBase::CloseClick}});

void UIPanelCtrlBase::OpenPanelFromManager(const Args& args) {
  node().SetActive(true);
  if (const auto own = panel()) {
    // Set again at each opening, so a changed nLayer counts from the next one on; layer 2 gives
    // depth 20.
    own->SetDepth(nLayer * kDepthPerLayer);
    own->BringToFront();
  }
  // Counted in frames, not seconds: opened in frame 100, it holds 103.
  closeWarningFrameCount_ = world().Clock().frame + kCloseWarningFrames;
  node().SetUiHidden(false);
  node().Broadcast("OnLocalize");
  node().Broadcast("OnPanelOpen");
  Guarded(panelID_, [&] { OnOpen(args); });
  ShowPanelFromManager();
  if (functionID > 0) UiContext::Current().ports.FunctionOpened(functionID);
}

void UIPanelCtrlBase::ShowPanelFromManager() {
  ...
}
}  // namespace game
