/*
 * Places children side by side, starting from where the first of them stood at the beginning.
 * Reposition measures them all, then walks along the row and sets each by its own width and that
 * of the last visible one.
 */
#include "widgets/waiting/anchor_window.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "engine/ui/widget.h"

namespace game {

static const ComponentClass<AnchorChild> kAnchorChildClass;
static const ComponentClass<AnchorWindow> kAnchorWindowClass;

float AnchorChild::PosX() {
  // Kept from the first call on, so that repeated calls of Reposition start from the same place
  // and don't drift.
  if (!PosX_) PosX_ = node().Position().x;
  return *PosX_;
}

void AnchorChild::Measure() {
  constexpr float kWidthWithoutWidget = 205;
  const auto widget = node().GetComponent<UIWidget>();
  const float width = widget ? widget->Width() : kWidthWithoutWidget;
  // A width of 200 with the pivot at a quarter gives 50 to the left and 150 to the right. Without
  // a widget all 205 lie to the right.
  antiSizeX = widget ? width * PartOf(widget->GetPivot()).x : 0;
  sizeX = width - antiSizeX;
}

void AnchorChild::SetNewPos(float px) {
  // Remembers the first place before it is overwritten.
  PosX();
  node().SetPosition({px, node().Position().y, node().Position().z});
}

void AnchorWindow::Reposition() {
  std::vector<Ref<AnchorChild>> row;
  for (const Node* child : node().Children()) {
    if (const auto anchored = child->GetComponent<AnchorChild>()) row.push_back(anchored);
  }
  if (row.empty()) return;
  if (!isPaddingLeft) std::ranges::reverse(row);
  for (const Ref<AnchorChild>& child : row) child->Measure();
  const auto ahead = [this](const AnchorChild& child) {
    return isPaddingLeft ? child.sizeX : child.antiSizeX;
  };
  const auto behind = [this](const AnchorChild& child) {
    return isPaddingLeft ? child.antiSizeX : child.sizeX;
  };
  const float direction = isPaddingLeft ? 1 : -1;
  constexpr float kGap = 1;
  float px = row.front()->PosX();
  Ref<AnchorChild> last;  // that takes room
  for (const Ref<AnchorChild>& child : row) {
    // With px 0, 100 ahead of the last and 50 behind this one, the place is 0 + 100 + 1 + 50 =
    // 151.
    const float place = last ? px + direction * (ahead(*last) + kGap + behind(*child)) : px;
    child->SetNewPos(place);
    // A hidden child gets a place but takes no room, so the next one is set to the same place.
    if (!child->node().IsActiveInScene()) continue;
    px = place;
    last = child;
  }
}

}  // namespace game
