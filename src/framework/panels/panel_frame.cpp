/*
 * Lets a button close the panel around it, and hands a template's look settings to its panel.
 */
#include "framework/panels/panel_frame.h"

#include "engine/scene/node.h"
#include "engine/ui/play_sound.h"
#include "framework/panels/panel.h"

namespace game {
namespace {

// Lets a piece close whichever panel it is used in.
const ComponentClass<PanelCloser, &PanelCloser::Close> kPanelCloserClass;
const ComponentClass<PanelFrame> kPanelFrameClass;

}  // namespace

// Goes through CloseClick, so a panel that overrides it decides what happens.
void PanelCloser::Close() { node().GetComponentInParent<UIPanelCtrlBase>()->CloseClick(); }

void PanelFrame::Configure(UIPanelCtrlBase& panel) const {
  // False leaves the panel's own setting alone: a template can switch these on but not off.
  if (covers) panel.isFullscreen = true;
  if (dims) panel.useBlackBg = true;
  if (!panel.closeAnim) panel.closeAnim = Ref<Node>(moving);
}

void PanelFrame::Opened() const {
  if (openSound) openSound->Play();
}

}  // namespace game
