/*
 * Runs a bar of tabs of which at most one is selected, and builds simple cards for a bar that no
 * layout has drawn. A click goes from the cell to its bar, which either selects the tab or leaves
 * the decision to the screen. Selecting switches the old cell off and the new one on, then
 * notifies by message and by callback. The cells are gathered by the first call that needs them,
 * so a tab can be selected before the bar wakes.
 */
#include "widgets/buttons/tabs.h"

#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/port.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sprite.h"
#include "framework/anim/anim_center.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "framework/panels/panel_places.h"
#include "framework/panels/panel_ports.h"

namespace game {
namespace {

const ComponentClass<UITabCellCtrl> kTabClass;
const ComponentClass<UITabCtrl, &UITabCtrl::SelectTab> kTabBarClass;
const PlaceKeeper kChosenTab(&UITabCtrl::curSelect, &UITabCtrl::SelectTab);

constexpr int kTabSound = 200002;

void Show(const Ref<Node>& node, bool shown) {
  if (node) node->SetActive(shown);
}

// How tabs look that no layout has drawn: index cards that stand behind the page's upper edge.
Component& MakeTabs(const FieldPiece::Row& row) {
  constexpr int kTabs = 4;
  constexpr float kGap = 8;
  Node& bar = paper::Box(row.node, row.field, {0, 0, row.width, row.height});
  // Four tabs and three gaps fill the row: a width of 424 gives (424 - 24) / 4 = 100, with left
  // edges at 0, 108, 216 and 324.
  const float width = (row.width - kGap * (kTabs - 1)) / kTabs;
  for (int i = 0; i < kTabs; ++i) {
    const float left = static_cast<float>(i) * (width + kGap);
    Node& node = paper::Box(bar, "tab", {left, 0, width, row.height});
    auto& cell = node.AddComponent<UITabCellCtrl>();
    cell.imgNormal = &paper::Sheet(node, "off", "ui/tab_off", {0, 6, width, row.height - 6}).node();
    cell.imgSelected = &paper::Sheet(node, "on", "ui/tab_on", {0, 0, width, row.height}).node();
    paper::Text(node, "caption", {0, 0, width, row.height}, std::to_string(i + 1), paper::Type::Display, 22,
                paper::kText, Pivot::Center);
  }
  return bar.AddComponent(row.type);
}
const FieldPiece kTabPiece(ClassOf<UITabCtrl>(), 52, MakeTabs);

}  // namespace

void UITabCellCtrl::Select(bool selected) {
  Show(imgNormal, !selected);
  Show(imgSelected, selected);
  Show(attachedPage, selected);
}

void UITabCellCtrl::SetGray(bool gray) {
  // Sprites are greyed only on the cell's node and its two looks, but labels further below on the
  // whole subtree, hidden ones included.
  for (Node* paper : {&node(), imgNormal.Get(), imgSelected.Get()}) {
    const auto sprite = paper ? paper->GetComponent<UIBasicSprite>() : nullptr;
    if (sprite && sprite->Gray() != gray) sprite->SetGray(gray);
  }
  for (UILabel* label : node().GetComponentsInChildren<UILabel>(Inactive::Include)) label->SetGray(gray);
}

void UITabCellCtrl::OnClick() {
  constexpr float kJump = 0.4f;  // seconds
  UIPort::Get().PlaySound(kTabSound);
  bar->OnCellClicked(index);
  // The bar may have left the choice to the screen, so the jump plays only if this tab is the
  // selected one by now.
  if (bar->curSelect() != index || !PanelPorts::Get().AreAnimationsOn()) return;
  UIAnimCenter::StartAnim(Id(), &node(), CurveMethod::Scale_Jump, kJump);
}

void UITabCtrl::FindCells() {
  // The flag is set before the work, so the search runs once; cells that are created later do not
  // join by themselves.
  if (std::exchange(found_, true)) return;
  if (cellList.empty()) {
    for (UITabCellCtrl* cell : node().GetComponentsInChildren<UITabCellCtrl>(Inactive::Include)) {
      // The search covers the whole subtree, so tabs that belong to another bar nested below are
      // left out.
      if (cell->node().GetComponentInParent<UITabCtrl>() == this) cellList.push_back(cell);
    }
  }
  for (const Ref<UITabCellCtrl>& cell : cellList) {
    cell->bar = this;
    MakeTouchable(cell->node());
  }
  // Gives each cell its index and sets curSelect_ to -1, which is why other methods call FindCells
  // before they read the selection.
  CancleAllCheck();
}

void UITabCtrl::OnWake() {
  FindCells();
  if (!InitSelected || cellList.empty() || curSelect_ >= 0) return;
  // Set directly rather than through SelectTab, so the first tab shows its page without
  // ShowSelection, the message or the callback.
  curSelect_ = 0;
  cellList.front()->Select(true);
}

void UITabCtrl::CancleAllCheck() {
  curSelect_ = -1;
  for (size_t i = 0; i < cellList.size(); ++i) {
    cellList[i]->index = static_cast<int>(i);
    cellList[i]->Select(false);
  }
}

void UITabCtrl::SelectTab(int index) {
  FindCells();
  if (!HasCell(index)) return;
  // The old tab goes off before the new one comes on. When both are the same tab, or share a page,
  // the page thus ends up visible.
  if (HasCell(curSelect_)) cellList[curSelect_]->Select(false);
  curSelect_ = index;
  cellList[index]->Select(true);
  ShowSelection(index);
  if (handleObj && !isInterceptEvent) handleObj->Send(handleFunName, {index});
  OnTabSelected(index);
}

void UITabCtrl::OnCellClicked(int index) {
  if (!bConditionTab) {
    SelectTab(index);
    return;
  }
  // isInterceptEvent does not hold back this question, only the message about a finished
  // selection.
  if (handleObj) handleObj->Send(checkFunName, {index});
  CheckTabCanSelected(index);
}

int UITabCtrl::GetCellStringIndex(int index) {
  FindCells();
  // An index outside the bar also gives 0, which cannot be told from a tab whose cellIndex is 0.
  return HasCell(index) ? static_cast<int>(EmTabIndices(cellList[index]->cellIndex)) : 0;
}

std::string UITabCtrl::GetCellName(int index) {
  FindCells();
  return HasCell(index) ? cellList[index]->node().Name() : "";
}

void UITabCtrl::SetCellName(int index, std::string_view name) {
  FindCells();
  if (HasCell(index)) cellList[index]->node().SetName(name);
}

void UITabCtrl::EnableTabCtrl(int index, bool enable) {
  FindCells();
  if (HasCell(index)) cellList[index]->SetGray(!enable);
}

void UITabCtrl::RepostionCell() {
  if (const auto layout = node().GetComponent<UILayout>()) layout->RepositionLater();
}

}  // namespace game
