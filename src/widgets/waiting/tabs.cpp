/*
 * Adds clips, a jump and a sliding mark to the plain tabs. Select on a cell opens its table, lays
 * the tabs out again and starts its effect; ShowSelection on the bar slides the mark and scrolls
 * the tab into sight. Positions are read from the laid-out nodes, so layouts have to be arranged
 * before the mark is placed.
 */
#include "widgets/waiting/tabs.h"

#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll_view.h"
#include "framework/anim/anim_center.h"

namespace game {
namespace {

const ComponentClass<UIAnimTabCellCtrl> kAnimCell;
const ComponentClass<UIAnimTabCtrl> kAnimBar;

// At once, since marks and lists go to where the tabs are then.
void Arrange(const Node* tabs) {
  if (const auto layout = tabs ? tabs->GetComponent<UILayout>() : nullptr) layout->Reposition();
}

}  // namespace

void UIAnimTabCellCtrl::FindClips() {
  // The search happens once, even if it finds no player.
  if (std::exchange(knows_clips_, true)) return;
  if (!myAnimation) myAnimation = node().GetComponent<ClipPlayer>();
  if (!myAnimation) return;
  for (const auto& state : myAnimation->States()) {
    if (!animNameUnSel.empty()) return;
    (animNameSel.empty() ? animNameSel : animNameUnSel) = state->Name();
  }
}

void UIAnimTabCellCtrl::Select(bool selected) {
  UITabCellCtrl::Select(selected);
  if (table) {
    table->SetActive(selected);
    Arrange(table.Get());
    // The table's own layout comes first, then that of the tabs around it, which may have to make
    // room for it.
    Arrange(node().Parent());
  }
  FindClips();
  const auto* animated = dynamic_cast<const UIAnimTabCtrl*>(bar.Get());
  // Clips take precedence over the jump. A bar that is not a UIAnimTabCtrl has no isPlay, and its
  // tabs jump as well.
  if (myAnimation && !myAnimation->States().empty()) {
    myAnimation->Play(selected && !animNameSel.empty() ? animNameSel : animNameUnSel);
  } else if (selected && bar && bar->Running() && (!animated || animated->isPlay)) {
    // Start and end scale are equal, so the jump comes from the curve alone.
    UIAnimCenter::StartAnim(bar->Id(), &node(), Vec3(1, 1, 1), Vec3(1, 1, 1), CurveMethod::Scale_Jump,
                            UIAnimTabCtrl::TAB_ANIM_DURATION);
  }
}

Vec3 UIAnimTabCtrl::MarkPlace(int index) const {
  // Goes through world space, since the mark and the tab may have different parents.
  return tabSelectBg->Parent()->FromWorld(cellList[index]->node().WorldPosition());
}

void UIAnimTabCtrl::OnStart() {
  if (!tabSelectBg || !HasCell(curSelect())) return;
  Arrange(cellList[curSelect()]->node().Parent());
  // Set directly, without a slide, as there is no earlier tab to come from.
  tabSelectBg->SetPosition(MarkPlace(curSelect()));
}

void UIAnimTabCtrl::ShowSelection(int index) {
  if (!Running()) return;
  Node& cell = cellList[index]->node();
  if (tabSelectBg) {
    UIAnimCenter::StartAnim(Id(), tabSelectBg, MarkPlace(index), CurveMethod::Pos_EaseOut, TAB_ANIM_DURATION);
  }
  const auto view = node().GetComponent<UIScrollView>();
  const auto box = view ? BoundsOf(cell, node()) : std::nullopt;
  if (!box) return;
  Vec2 way = view->Panel().ConstrainOffset(*box);
  if (!view->CanMoveHorizontally()) way.x = 0;
  if (!view->CanMoveVertically()) way.y = 0;
  // The correction has lost any axis the view cannot scroll; a tab already in sight leaves zero,
  // and nothing moves.
  if (way != Vec2()) view->SpringTo(node().Position() + Vec3(way), 10);
}

}  // namespace game
