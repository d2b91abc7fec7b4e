/*
 * Runs the workshop screen, whose two tabs work on one chosen piece. Opening, tab changes and
 * choices lead to ShowPiece, which lists the pieces anew, makes sure that piece_ is still in the
 * bag, and passes it to the pager, the head and the page of the current tab. Data changes and the
 * pages' onChanged take the way through Redraw, which waits while a page plays an effect. The
 * callbacks must be in place before OnOpen selects a tab, because that selection draws the first
 * piece.
 */
#include "data/role/role_data_center.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "enums/functions.h"
#include "features/equipment/workshop.h"
#include "framework/anim/arrival.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/equipment_cells.h"
#include "widgets/texts/attribute_line.h"

namespace game::equipment {
namespace {

// The values index tabs->cellList in Page, so they must keep the order of the tabs.
enum WorkshopTab { kEnhance, kRefine };
constexpr int32_t kRefinePage = 2;  // what opens the workshop at kRefine; anything else opens it at kEnhance

// The grade that a piece has reached, and what that brings its wearer.
class EquipRefineSucessDlg : public Component {
 public:
  void SetData(const EquipRefineInfo& info) {
    // This is the grade just reached. For a 3 the dialog shows grade 2 turning into 3, and
    // AdvanceOf is asked for 2 so that its next is the gain at 3.
    const int32_t grade = info.equipFinishSuccinct->grade;
    const auto piece = BagDataCenter::GetEquipByKey(info.equipFinishSuccinct->key);
    // If the bag no longer has the piece, the dialog stays as it is and does not come up.
    if (!piece) return;
    upToEquip->SetEquipWithOutName(*piece);
    equipName->SetText(NameOf(*piece->equipTemplateVO));
    upFromEquipStar->SetText(GradeText(grade - 1));
    upToEquipStar->SetText(GradeText(grade));
    const AdvanceGain gain = AdvanceOf(piece->equipTemplateVO->equipID, grade - 1);  // before and after
    attribute->Show(TextOf(Join("propertyName", gain.type)), Format("{0:0.##}%", gain.now),
                    Format("{0:0.##}%", gain.next));
    sheet->Come();
  }
  void OnClick() { sheet->Leave(); }

 private:
  Field<UIArrival> sheet{"sheet"};
  Field<UIIconCtrl> upToEquip{"upToEquip"};
  Field<UILabel> equipName{"equipName"};
  Field<UILabel> upFromEquipStar{"upFromEquipStar"};
  Field<UILabel> upToEquipStar{"upToEquipStar"};
  Field<AttributeLine> attribute{"attribute"};
};
const ComponentClass<EquipRefineSucessDlg, &EquipRefineSucessDlg::OnClick> kRefinedClass;

// Enhances and refines the bag's equipment.
class UIEquipEnhanceAndRefiningPanel : public PanelOf<panels::EquipEnhanceAndRefiningPanel>,
                                       public EquipRefineScreen {
 public:
  void OnOpen(int32_t page, Shared<EquipDataInfo> piece) override {
    Keep(ScreenSlot<EquipRefineScreen>::Fill(*this));
    piece_ = piece;
    refineSuccessDlg->node().SetActive(false);
    chooseList->SetActive(false);
    // The pager was given its keys in the order of pieces_, so a place in one is a place in the
    // other. Changing pieces_ without showing the pager again would break that.
    pager->onTurn = [this](int place) { Select(pieces_[place]); };
    grid->SetItemCallbackAction({this, &UIEquipEnhanceAndRefiningPanel::SlectedEquipmentItem});
    tabs->CheckTabCanSelected = {this, &UIEquipEnhanceAndRefiningPanel::OnTabWanted};
    tabs->OnTabSelected = [this](int) { ShowPiece(); };
    // Inactive pages are included, because the page of the tab that is not selected needs its
    // callback and its reset as well.
    for (auto* each : node().GetComponentsInChildren<WorkshopPage>(Inactive::Include)) {
      each->onChanged = {this, &UIEquipEnhanceAndRefiningPanel::Redraw};
      each->Reset();
    }
    // Comes after the hooks above: through OnTabSelected it reaches ShowPiece, which fills pieces_
    // for the first time.
    tabs->SelectTab(page == kRefinePage ? kRefine : kEnhance);
    Watch({EmDataType::EQUIP_IN_SLOT, EmDataType::EQUIP_REFINE_DATA, EmDataType::ITEM_IN_SLOT,
           EmDataType::PLAYERINFO, EmDataType::NEW_FUNCTION_OPEN},
          &UIEquipEnhanceAndRefiningPanel::Redraw, WhileCovered::Rests);
  }
  void GradeRaised(const Shared<EquipRefineInfo>& info) override {
    // News of a grade that arrives on the enhancing tab opens no dialog.
    if (tabs->curSelect() == kRefine) refineSuccessDlg->SetData(*info);
  }

  void OnBtnChooseClicked() {
    chooseList->SetActive(!chooseList->IsActive());
    if (!chooseList->IsActive()) return;
    const BagDataCenter::Equips choices = Choices();
    grid->SetInfoList(choices, equipItem, {.bResetPos = true});
    // On the refining tab the choices are narrower than the pieces shown, so the current piece may
    // be missing; then no cell is marked.
    const auto place = std::ranges::find(choices, piece_);
    if (place != choices.end()) grid->NotifySelect(static_cast<int>(place - choices.begin()));
  }

 private:
  // For refining, those that are worth it.
  BagDataCenter::Equips Choices() const {
    return tabs->curSelect() == kRefine ? Sorted(EquipRefine::GetEquipsWorthRefining()) : pieces_;
  }
  void OnTabWanted(int tab) {
    // Enhancing needs no check. For refining, the check itself tells the player why the tab stays
    // closed.
    if (tab == kEnhance || RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipmentRefine))
      tabs->SelectTab(tab);
  }
  void SlectedEquipmentItem(UISuperGridItemCtrl& cell) {
    chooseList->SetActive(false);
    Select(cell.Data<EquipDataInfo>());
  }
  void Select(const Shared<EquipDataInfo>& piece) {
    piece_ = piece;
    ShowPiece();
  }

  WorkshopPage& Page() const {
    // Needs a selected tab with an attached page that carries a WorkshopPage; neither is tested
    // here.
    return *tabs->cellList[tabs->curSelect()]->attachedPage->GetComponent<WorkshopPage>();
  }
  void Redraw() {
    // A change that arrives during an effect is not lost: the effect ends with onChanged, which
    // leads here again. Select and a change of tab go straight to ShowPiece without this check.
    if (!Page().IsBusy()) ShowPiece();
  }
  void ShowPiece() {
    pieces_ = Sorted(tabs->curSelect() == kRefine ? EquipRefine::GetEquipCanRefine()
                                                  : BagDataCenter::GetEquipsInBag());
    // Looks in the whole bag, not in pieces_, so a piece that cannot be refined stays chosen when
    // the player goes to the refining tab. A piece no longer found is looked up again by its key,
    // which may give null.
    if (piece_ && !std::ranges::count(BagDataCenter::GetEquipsInBag(), piece_)) {
      piece_ = BagDataCenter::GetEquipByKey(piece_->Key());
    }
    // Falls back to the first of the list. With an empty list piece_ stays null, the pager gets
    // key 0 and the page is shown with null.
    if (!piece_ && !pieces_.empty()) piece_ = pieces_.front();
    std::vector<int64_t> keys;
    for (const auto& piece : pieces_) keys.push_back(piece->Key());
    pager->Show(std::move(keys), piece_ ? piece_->Key() : 0);
    ShowHead();
    Page().Show(piece_);
  }
  void ShowHead() {
    head->SetActive(!!piece_);
    // Hidden when the current piece is the sole choice, since the list would offer nothing new.
    choose->SetActive(std::ranges::any_of(Choices(), [this](const auto& each) { return each != piece_; }));
    // The head is hidden by now, and the lines below need a piece.
    if (!piece_) return;
    const EquipBagInfo& record = *piece_->equipBagInfo;
    equipIcon->SetEquipWithOutName(*piece_);
    lblEquipName->SetText(NameOf(*piece_->equipTemplateVO));
    const std::string wearer = WearerOf(*piece_);
    lblHeroName->SetText(wearer.empty() ? TextOf("Enhance_Unworn") : TextOf("Enhance_WornBy", wearer));
    lblEnhanceLev->SetText(TextOf("Level_Short", record.lv));
    lblStarLev->SetText(GradeText(EquipRefine::GetEquipRefineLev(record.key)));
  }

  Field<Node> head{"head"};
  Field<Pager> pager{"pager"};
  Field<UIIconCtrl> equipIcon{"equipIcon"};
  Field<UILabel> lblEquipName{"lblEquipName"};
  Field<UILabel> lblHeroName{"lblHeroName"};
  Field<UILabel> lblEnhanceLev{"lblEnhanceLev"};
  Field<UILabel> lblStarLev{"lblStarLev"};
  Field<UITabCtrl> tabs{"workshopTabs"};
  Field<Node> choose{"choose"};
  Field<Node> chooseList{"chooseList"};
  Field<UISuperGrid> grid{"grid"};
  Field<EquipmentDetailedItemCtrl> equipItem{"equipItem"};
  Field<EquipRefineSucessDlg> refineSuccessDlg{"refineSuccessDlg"};
  // What the pager turns through, rebuilt by each ShowPiece.
  BagDataCenter::Equips pieces_;
  Shared<EquipDataInfo> piece_;
};
using Workshop = UIEquipEnhanceAndRefiningPanel;
const PanelClass<Workshop, &Workshop::OnBtnChooseClicked> kWorkshopPanel(
    panels::EquipEnhanceAndRefiningPanel);
const PanelSample kWorkshopSample(panels::EquipEnhanceAndRefiningPanel,
                                  {.player = "veteran", .args = [] { return Args{kRefinePage}; }});

}  // namespace
}  // namespace game::equipment
