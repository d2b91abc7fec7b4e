#include "features/tips/public/tip_panel.h"

#include "engine/scene/box_collider.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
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

void TipPanel::OnClick() { std::exchange(isOpenedManually_, false) ? node().SetActive(false) : ClosePanel(); }

void TipPanel::MofifyPosition(const Ref<Node>& anchor) {
  PlaceAt((anchor ? *anchor : node()).WorldPosition());
}

void TipPanel::PlaceAt(Vec3 world_point) {
  ArrangeTree(node());
  const Vec3 wanted = node().FromWorld(world_point);
  const Vec2 screen = node().GetComponent<UIWidget>()->Size();
  box->node().SetPosition(Vec3(KeepOnScreen({wanted.x, wanted.y}, box->Size(), screen)));
}

void TipPanel::TakeTouches(bool takes) { node().GetComponent<BoxCollider>()->SetEnabled(takes); }

}  // namespace game::tips
