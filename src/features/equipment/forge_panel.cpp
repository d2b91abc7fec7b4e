/*
 * Opens the forge on one piece and hands that piece to the page behind the selected tab. Opening
 * selects a tab, the selection calls OnTabClick, and that fills the page; when the refine data
 * changes, CheckPiece looks the piece up again by its ID and refills the page or closes the panel.
 */
#include "data/equipment/equipment_data_center.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "features/equipment/forge.h"
#include "features/equipment/pieces.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEquipmentForge.h"
#include "widgets/buttons/tabs.h"

namespace game::equipment {
namespace {

// The forge: one page strengthens a piece, the other gives it another camp.
class UIEquipmentForge : public PanelOf<panels::UIEquipmentForge> {
 public:
  void OnOpen(Shared<EquipmentInfo> piece) override {
    piece_ = piece;
    if (!piece_) return ClosePanel();
    // Set before SelectTab, whose selection makes the first call to it.
    panelTab->OnTabSelected = {this, &UIEquipmentForge::OnTabClick};
    tabStrengthen->SetActive(piece_->IsCanStrenthen());
    tabRecast->SetActive(piece_->IsCanRecast());
    constexpr int kStrengthenTab = 0, kRecastTab = 1;
    // A piece that allows both starts on strengthening.
    panelTab->SelectTab(piece_->IsCanStrenthen() ? kStrengthenTab : kRecastTab);
    Watch(EmDataType::EQUIP_REFINE_DATA, &UIEquipmentForge::CheckPiece);
  }

 private:
  void OnTabClick(int index) {
    if (piece_) panelTab->cellList[index]->attachedPage->GetComponent<ForgePage>()->SetData(piece_);
  }
  // A new list brings new records, perhaps without this piece.
  void CheckPiece() {
    const auto piece = EquipmentDataCenter::GetDataByID(piece_->ID);
    if (!piece) return ClosePanel();
    // exchange stores the new record and returns the old one, so an unchanged record does not
    // refill the page.
    if (std::exchange(piece_, piece) != piece) OnTabClick(panelTab->curSelect());
  }

  Field<UITabCtrl> panelTab{"panelTab"};
  Field<Node> tabStrengthen{"tabStrengthen"};
  Field<Node> tabRecast{"tabRecast"};
  Shared<EquipmentInfo> piece_;
};
const PanelClass<UIEquipmentForge> kForgePanel(panels::UIEquipmentForge);
const PanelSample kForgeSample(panels::UIEquipmentForge,
                               {.player = "veteran",
                                .args = [] { return Args{SamplePiece(&EquipmentInfo::IsCanRecast)}; }});

}  // namespace
}  // namespace game::equipment
