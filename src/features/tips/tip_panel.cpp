#include "features/tips/public/tip_panel.h"

#include <algorithm>
#include <utility>

#include "engine/scene/box_collider.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/system.h"
#include "widgets/screen_points.h"

// A box of text beside the thing that was tapped.
namespace game::tips {

TipPanel::TipPanel() {
  nLayer = 5;  // above the pop-up whose cell was tapped
  motion = PanelMotion::None;
}

void TipPanel::OpenManually(const Args& args) {
  isOpenedManually_ = true;
  node().SetActive(true);
  OnOpen(args);
}

void TipPanel::OnClick() {
  const Ref<Node> button = ButtonBeneath();
  Leave();
  if (!button) return;
  PointerEvents::Current().Select(button);
  for (const bool pressed : {true, false}) PointerEvents::Notify(button, &PointerTarget::OnPress, pressed);
  PointerEvents::Notify(button, &PointerTarget::OnClick);
}

// In a window of another size the thing lies elsewhere, and a screen that closes by itself takes it along.
void TipPanel::OnUpdate() {
  const bool is_gone = asked_on_ && !asked_on_->isUIActive();
  if (is_gone || node().GetComponent<UIWidget>()->Size() != screen_) Leave();
}

// What fills the screen is no button: a tap there would close the dialog too.
Ref<Node> TipPanel::ButtonBeneath() const {
  const PointerEvents& events = PointerEvents::Current();
  const auto touch = events.CurrentTouch();
  const auto own = UISystem::RectOnScreen(*box);
  if (!touch || (own && own->Contains(touch->position))) return {};
  const std::vector<Node*> hits = events.AllAt(touch->position);
  const auto tip = std::ranges::find(hits, &node());
  const Ref<Node> beneath = hits.end() - tip > 1 ? tip[1] : nullptr;
  const auto widget = beneath ? beneath->GetComponent<UIWidget>() : nullptr;
  if (!widget || beneath == opener_) return {};
  const Vec2 size = widget->Size(), screen = node().GetComponent<UIWidget>()->Size();
  return size.x < screen.x || size.y < screen.y ? beneath : nullptr;
}

void TipPanel::MofifyPosition(const Ref<Node>& anchor) {
  PlaceAt((anchor ? *anchor : node()).WorldPosition());
}

void TipPanel::PlaceAt(Vec3 world_point) {
  opener_ = PointerEvents::Current().Selected();
  asked_on_ = opener_ ? opener_->GetComponentInParent<UIPanelCtrlBase>() : nullptr;
  if (asked_on_ && !asked_on_->isUIActive()) asked_on_ = nullptr;
  ArrangeTree(node());
  const Vec3 wanted = node().FromWorld(world_point);
  screen_ = node().GetComponent<UIWidget>()->Size();
  box->node().SetPosition(Vec3(KeepOnScreen({wanted.x, wanted.y}, box->Size(), screen_)));
}

void TipPanel::TakeTouches(bool takes) { node().GetComponent<BoxCollider>()->SetEnabled(takes); }

}  // namespace game::tips
