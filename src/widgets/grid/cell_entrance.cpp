/*
 * Lets the cells of the UISuperGrid on the same node grow from a scale of 0.01 to 1, in the first
 * late update after Play() that finds any cells.
 */
#include "widgets/grid/cell_entrance.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "framework/anim/anim_center.h"
#include "framework/panels/panel_ports.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

const ComponentClass<CellEntrance> kEntranceClass;

}  // namespace

void CellEntrance::OnLateUpdate() {
  if (!due_) return;
  const auto& cells = node().GetComponent<UISuperGrid>()->itemObjList();
  if (cells.empty()) return;
  // The request is used up even with animations off, so nothing pops up later.
  due_ = false;
  if (!PanelPorts::Get().AreAnimationsOn()) return;
  constexpr float kSmall = 0.01f;
  for (const auto& cell : cells) {
    UIAnimCenter::StartAnim(Id(), &cell->node(), {kSmall, kSmall, kSmall}, {1, 1, 1},
                            CurveMethod::Scale_EastOut, UIAnimCenter::DEFAULT_ANIM_TIME);
  }
}

}  // namespace game
