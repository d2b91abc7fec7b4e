/*
 * Lets cells appear one by one, scales them by their distance from a rest point and brings one of
 * them to rest there. After a drag the cell nearest to that point is chosen, its item is selected,
 * and the way left to the point becomes a move of the scroll view. Distances are measured in the
 * grid's own space, moves in that of the view's parent. The entrance is a routine kept in `cor_`,
 * so a second one can't start while it runs.
 */
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "framework/ui_context.h"
#include "shell/script_entries.h"
#include "widgets/grid/super_grid.h"

// How the cells of a grid come in, grow and come to rest.
namespace game {

bool UISuperGrid::HasEntrance() const {
  return isPlayTimelineEffect && UiContext::Exists() && PanelPorts::Get().AreAnimationsOn();
}

void UISuperGrid::SetItemState(bool isActive) {
  for (const auto& cell : itemObjList()) cell->node().GetComponent<UIWidget>()->SetAlpha(isActive ? 1 : 0);
}

void UISuperGrid::StartEntrance() {
  if (!HasEntrance() || !Running() || itemObjList().empty() || (cor_ && !cor_->Done())) return;
  cor_ = StartRoutine(PlayItemEffect());
}

Routine UISuperGrid::PlayItemEffect() {
  // All cells turn transparent before the first wait, so none is seen ahead of its turn.
  SetItemState(false);
  const auto screen = node().GetComponentInParent<UIPanelCtrlBase>();
  while (screen && screen->panelAnimation && screen->panelAnimation->Playing()) co_await NextFrame();
  Blocker::Token still = UiContext::Current().drags.Hold();  // let go however the routine ends
  co_await RealSeconds(delayTime);
  float last = 0;
  // The size is read anew in each round, since the list of cells may change during a wait.
  for (size_t i = 0; i < itemObjList().size(); ++i) {
    Node& item = itemObjList()[i]->node();
    item.GetComponent<UIWidget>()->SetAlpha(1);
    const auto director = item.GetComponent<UTADirector>();
    // A cell without a director is simply visible at once and costs no delay.
    if (!director) continue;
    last = director->Duration();
    director->Play();
    co_await RealSeconds(delayPlayTime);
  }
  // With 5 cells, a delay of 0.1 and a last director of 0.5 s this waits 0.4 + 0.5 = 0.9 s, on top
  // of the waits in the loop. An empty list counts as 0 later cells, not -1.
  const float later_cells = std::max(0.0f, static_cast<float>(itemObjList().size()) - 1);
  co_await RealSeconds(delayPlayTime * later_cells + last);
  still = nullptr;
  Reposition(isReposition);
}

void UISuperGrid::DragFinish() {
  if (IsScaleEffect && !itemObjList().empty()) {
    const int index = SpringbackItemIndex();
    SelectItem(index);
    SpringbackItem(index, true);
  }
  // The battle pass is a screen of the scripts, which know its grid by this name.
  if (node().Name().starts_with("ILR_TempBattlePassMainPanelGrid"))
    ILRContext::CallStaticFunc("TempBattlePassMainPanel", "OnDragFinish");
}

Vec3 UISuperGrid::RestPoint() const {
  const UIPanel* clip = Clip();
  // Without a clipping panel the point is the world's origin.
  return clip ? clip->node().ToWorld().Point(Vec3(clip->FinalClipRegion().Centre())) : Vec3();
}

int UISuperGrid::SpringbackItemIndex() {
  if (itemObjList().empty()) return -1;
  const Vec3 rest = node().FromWorld(RestPoint());
  const auto nearest = std::ranges::min_element(
      itemObjList(), {}, [&](const auto& cell) { return Distance(cell->node().Position(), rest); });
  // The index of the item, not of the cell, as cells are reused. Of two equally near the first in
  // the list wins.
  return (*nearest)->nDataIndex;
}

void UISuperGrid::MoveBy(Vec3 world_way, float time) {
  const auto view = scrollview();
  if (!view || !view->node().Parent()) return;
  // Turned as a direction, not as a point, so the place of the parent doesn't matter. Of the
  // result only the part along the scrolling axis is used.
  const Vec3 way = view->node().Parent()->ToWorld().Inverse().Vector(world_way);
  if (view->movement == ScrollMovement::Horizontal) view->MoveRelative({way.x, 0}, time);
  if (view->movement == ScrollMovement::Vertical) view->MoveRelative({0, way.y}, time);
}

void UISuperGrid::SpringbackItem(int index, bool effectOn) {
  const auto cell = GetItemObjectByDataIndex(index);
  // An item without a cell has no position to start from, so nothing moves.
  if (cell) MoveBy(RestPoint() - cell->node().WorldPosition(), effectOn ? springbackTime : 0.0f);
}

// A positive `scaleIntensity` is the scale of the cell in the middle, while distant ones keep theirs. Of a
// negative one the amount is the scale of the distant ones, while the middle one keeps its own.
void UISuperGrid::ScaleItems() {
  if (disIntensity <= 0) return;
  const Vec3 middle = node().FromWorld(RestPoint());
  for (const auto& cell : itemObjList()) {
    const float distance = Distance(middle, cell->node().Position());
    // From 1 in the middle down to 0 at `disIntensity` and beyond. With 200 and a `scaleIntensity`
    // of 1.2, a cell 50 away has 0.75 and the scale 1 + 0.75 * 0.2 = 1.15; with -0.8 it gets 0.8 +
    // 0.75 * 0.2 = 0.95.
    const float near = std::max(0.0f, 1 - distance / disIntensity);
    const float distant_scale = scaleIntensity > 0 ? 1 : -scaleIntensity;
    const float middle_scale = scaleIntensity > 0 ? float{scaleIntensity} : 1;
    cell->node().SetScale(distant_scale + near * (middle_scale - distant_scale));
  }
}

void UISuperGrid::SetMoveingCallback(MoveingCallbackType callback, Vec3 standardPos) {
  movingCallback_ = std::move(callback);
  standardPos_ = standardPos;
  // The callback must be stored by now, because MarkerPosition() gives no real positions without
  // one.
  movingCallback_(FiltrateItems());
}

Vec3 UISuperGrid::MarkerPosition(int index) const {
  if (!movingCallback_ || index < 0 || index >= itemInfoCount()) return {};
  // Reckoned from the pitch, so items without a cell have a place too. Item 3 at a pitch of 100
  // lies at 300, or at -300 if the list begins on the right.
  const float way = Lines().pitch.x * static_cast<float>(index);
  return node().ToWorld().Point({Lines().Beginning().x > 0 ? -way : way, 0});
}

std::vector<int> UISuperGrid::FiltrateItems() const {
  std::vector<int> beyond;
  for (int i = 0; i < itemInfoCount(); ++i) {
    // Positive if the way from the point to the item leads further from the origin. For a point at
    // x = 2, an item at 3 counts and one at 1 doesn't.
    if (Dot((MarkerPosition(i) - standardPos_).Unit(), standardPos_.Unit()) > 0) beyond.push_back(i + 1);
  }
  return beyond;
}

}  // namespace game
