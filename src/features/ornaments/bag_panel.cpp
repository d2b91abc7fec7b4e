/*
 * Lists the player's ornaments with their strengthened and refined values and leads from each to
 * its details or to the workshop. The panel rebuilds and sorts the whole list whenever ornament or
 * player data changes, and each cell draws itself from its own entry. While the beginner's guide
 * is running, the panel also selects the first refinable ornament and offers its refine button to
 * the guide.
 */
#include <algorithm>

#include "data/lists.h"
#include "data/ornaments/ornament_card.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "enums/functions.h"
#include "features/guide/public/mount_point.h"
#include "features/ornaments/ornament_head.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentBagPanel.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "shell/guide.h"
#include "tables/rows/ornaments.h"
#include "widgets/grid/super_grid.h"

namespace game::ornaments {
namespace {

// An ornament with what strengthening and refining have made of it.
class OrnamentDetailedItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto ornament = Data<OrnamentDataInfo>();
    const OrnamentsTemplateVO& row = *ornament->ornamentsTempVO;
    // Decides on both the refined values and the button. For an ornament that cannot be refined
    // the empty list makes ShowAttributes hide the whole block, so a reused cell shows nothing
    // from the one before.
    const bool refinable = OrnamentDataCenter::IsOrnamentCanRefine(*ornament);
    head->Show(*ornament);
    ShowAttributes(*strengthInfoObj, ValuesAt(row, ornament->OrnamentBagInfo->lv));
    ShowAttributes(*refineInfoObj,
                   refinable ? RefinedAt(row, ornament->OrnamentBagInfo->refinelv) : AttributeTexts());
    btnJinLian->SetActive(refinable);
  }

  void OnBtnQiangHuaClicked() { OpenWorkshop(false); }  // strengthens
  void OnBtnJingLianClicked() {
    // Refining has to be unlocked first, and the check itself tells the player if it is not.
    // Strengthening has no such test here.
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::OrnamentRefine)) OpenWorkshop(true);
  }
  void OnIconClicked() { Open(panels::OrnamentDetailPanel, OrnamentCard::OfOwned, Data<OrnamentDataInfo>()); }

 private:
  // The flag picks the side of the workshop: true for refining, false for strengthening.
  void OpenWorkshop(bool refines) {
    Open(panels::OrnamentStrengthAndRefiningPanel, Data<OrnamentDataInfo>(), refines);
  }

  Field<OrnamentHead> head{"head"};
  Field<Node> strengthInfoObj{"strengthInfoObj"};
  Field<Node> refineInfoObj{"refineInfoObj"};
  Field<Node> btnJinLian{"btnJinLian"};
};
using BagCell = OrnamentDetailedItemCtrl;
const ComponentClass<BagCell, &BagCell::OnBtnQiangHuaClicked, &BagCell::OnBtnJingLianClicked,
                     &BagCell::OnIconClicked>
    kBagCell;

// Every ornament but those that only serve as material.
class UIOrnamentBagPanel : public PanelOf<panels::OrnamentBagPanel> {
 public:
  void OnOpen() override {
    // Done on opening and not in UpdateGridUI, so a change of data does not throw the player back
    // to the top.
    grid->ResetPosition();
    Watch(EmDataType::ORNAMENT_IN_SLOT, &UIOrnamentBagPanel::UpdateGridUI);
    Watch(EmDataType::PLAYERINFO, &UIOrnamentBagPanel::UpdateGridUI);
  }

 private:
  void UpdateGridUI() {
    OrnamentList ornaments = OrnamentDataCenter::GetOrnamentsExceptMaterials();
    // The sort values are brought up to date before the sort, so that the order does not rest on
    // old ones.
    for (const auto& each : ornaments) each->UpdateHeroSortValue();
    std::ranges::sort(ornaments, OrnamentDataInfo::BagListSortFunc);
    grid->SetInfoList(ornaments, ornamentItem);
    ShowGuideMountPoint(ornaments);
  }

  // The guide points at the first that can be refined.
  void ShowGuideMountPoint(const OrnamentList& ornaments) {
    constexpr int32_t kRefineMountPoint = 14001;
    if (BeginnersGuideLogic::IsBeginnersGuideFinished()) return;
    // Searches the sorted list that the grid has just been given, so the index fits the grid's
    // cells. The guide must therefore come after SetInfoList.
    const int32_t index = IndexWhere(
        ornaments, [](const auto& each) { return OrnamentDataCenter::IsOrnamentCanRefine(*each); });
    if (index < 0) return;
    // Selected before its cell is asked for. The cell may still be missing, and then nothing is
    // bound.
    grid->SelectItem(index);
    const auto cell = grid->GetItemObjectByDataIndex(index);
    // The name must match the node of the refine button in the cell's layout.
    if (cell) guide::BindUIObject(*cell->node().FindInTree("btnJinLian"), kRefineMountPoint);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<BagCell> ornamentItem{"ornamentItem"};
};
const PanelClass<UIOrnamentBagPanel> kBagPanel(panels::OrnamentBagPanel);
const PanelSample kBagSample(panels::OrnamentBagPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::ornaments
