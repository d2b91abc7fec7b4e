#include "framework/panels/still.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "engine/draw/renderer.h"
#include "engine/scene/component_class.h"
#include "engine/ui/system.h"
#include "framework/ui_context.h"
#include "panels/DialoguePanel.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"

namespace game {
namespace {

// Whether another screen than this one is still coming in or going.
bool HasMovingScreens(const UIPanelManager& manager, const Ref<UIPanel>& top) {
  const Ref<Node> root = manager.UiRoot();
  return root && std::ranges::any_of(root->Children(), [&](const Node* screen) {
           const auto mover = screen->GetComponent<PanelMover>();
           return mover && mover->Enabled() && screen->IsActive() && screen->GetComponent<UIPanel>() != top;
         });
}

// Its own panel may only hold others.
bool IsDrawn(const UIPanelCtrlBase& screen) {
  const auto panels = screen.node().GetComponentsInChildren<UIPanel>();
  return std::ranges::any_of(panels, [](const UIPanel* panel) { return !panel->DrawCalls().empty(); });
}

// Whether a full screen or a pop-up has come in sight, or back to it, only in this frame; or any is about to
// come back, since what a closing screen opens comes before those that it covered.
bool HasUndrawnScreens(const UIPanelManager& manager, const Ref<UIPanel>& top) {
  for (const PanelStack::Entry& entry : manager.Stack().Entries() | std::views::reverse) {
    if (!entry.shown) return true;
    const auto screen = manager.TryGetPanel(entry.id);
    if (screen && (screen->isFullscreen || screen->useBlackBg) && screen->panel() != top && !IsDrawn(*screen))
      return true;
    if (entry.fullscreen) break;
  }
  return false;
}

// The panels that lie above a whole screen, such as a pop-up with the dark sheet beneath it.
std::vector<Node*> PanelsAbove(const UIPanelCtrlBase& screen) {
  const std::vector<UIPanel*>& drawn = UISystem::Current().Panels();
  UIPanel* const own = &screen.panel()->Screen();
  std::vector<Node*> above;
  for (auto at = std::ranges::find(drawn, own); at != drawn.end(); ++at) {
    UIPanel& other = (*at)->Screen();
    if (&other != own && other.node().GetComponent<UIPanelCtrlBase>()) above.push_back(&(*at)->node());
  }
  return above;
}

const ComponentClass<BlurredBackdrop> kBackdropClass;

}  // namespace

bool IsAtRestBelow(const Ref<UIPanel>& screen) {
  const UiContext& context = UiContext::Current();
  return !GameStateManager::Instance().IsLoading() && !context.global.IsPanelOpen(panels::DialoguePanel) &&
         !HasMovingScreens(context.scene, screen) && !HasMovingScreens(context.global, screen) &&
         !HasUndrawnScreens(context.scene, screen) && !HasUndrawnScreens(context.global, screen);
}

std::unique_ptr<RenderTarget> StillWithout(std::vector<Node*> nodes) {
  std::vector<Node*> hidden;
  nodes.push_back(ForceInputCtrl::Signs());
  nodes.push_back(ShownMessages::Get().Strips());
  for (Node* node : nodes) {
    if (!node || node->UiHidden()) continue;
    node->SetUiHidden(true);
    hidden.push_back(node);
  }
  auto still = Renderer::Current().BlurredStill();
  for (Node* node : hidden) node->SetUiHidden(false);
  return still;
}

bool HasPicture(const std::unique_ptr<RenderTarget>& still) { return still && still->IsOpaque(); }

BlurredBackdrop::BlurredBackdrop() = default;
BlurredBackdrop::~BlurredBackdrop() = default;

void BlurredBackdrop::OnEnable() {
  UITexture::OnEnable();
  // As large as the screen, however far the dialog reaches.
  if (const auto root = node().GetComponentInParent<UIRoot>()) anchor = Ref<Node>(&root->node());
}

void BlurredBackdrop::OnDisable() {
  SetTexture(nullptr);
  still_.reset();
  UITexture::OnDisable();
}

// Until what lies behind the dialog is at rest, it is seen itself.
void BlurredBackdrop::OnLateUpdate() {
  if (HasPicture(still_) || !Renderer::Exists() || !IsAtRestBelow(nullptr)) return;
  const auto screen = node().GetComponentInParent<UIPanelCtrlBase>();
  std::vector<Node*> in_front = screen ? PanelsAbove(*screen) : std::vector<Node*>();
  in_front.push_back(&node().GetComponentInParent<UIPanel>()->node());
  still_ = StillWithout(std::move(in_front));
  SetTexture(still_.get());
}

}  // namespace game
