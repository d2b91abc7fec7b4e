/*
 * Lists the pieces of one equipment position that can be made from the piece below them, and sends
 * the order for as many as the player picks. `Redraw` builds the entries anew from the tables and
 * the bag, so the selection is remembered as an equipment id and looked up through `Selected`. A
 * new selection passes through `UpdateCompoundArea`, which sets the stepper, while a new count
 * only needs `ShowCost`. A click checks the count and the silver before `Compound` plays the
 * effect and sends the request.
 */
#include "data/bag/refine.h"
#include "data/items/item_tips.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/equipment/pieces.h"
#include "features/equipment/workshop.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentBuildPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/by_column.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"

namespace game::equipment {
namespace {

constexpr int32_t kPiecesForOne = 3;

// A piece that can be made, and how many there are of the one below it.
struct EquipCompoundInfo : Record {
  bool HasMaterials() const { return materials >= kPiecesForOne; }
  // The price of a single piece is tested here. `CostOf` multiplies it by the chosen count.
  bool CanBeMade() const { return HasMaterials() && Cost(EItemType::Silver, 0, price).Enough(); }

  Ptr<const EquipTemplateVO> row;
  int32_t materials = 0, price = 0;
};

void ShowRow(UIIconCtrl& icon, const EquipTemplateVO& row) {
  icon.SetInfo(row.equipID, EItemType::EquipmentAndDebris);
}

// A piece in the list, with a dot if it can be made.
class UICompoundEquipDetail : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<EquipCompoundInfo>();
    ShowRow(*iconCtrl, *entry->row);
    lblName->SetText(NameOf(*entry->row));
    redPoint->SetActive(entry->CanBeMade());
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectSpr->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<Node> selectSpr{"selectSpr"};
  Field<Node> redPoint{"redPoint"};
};
const ComponentClass<UICompoundEquipDetail, &UICompoundEquipDetail::OnClick> kCompoundCellClass;

// Makes one piece out of three of the piece below it.
class EquipCompoundPanel : public PanelOf<panels::EquipmentBuildPanel> {
 public:
  void OnOpen() override {
    selected_ = 0;
    // Forgets what the stepper was last set for, so that it is set again even if the panel reopens
    // on the same piece with the same materials.
    offered_ = {};
    stepper->onChange = {this, &EquipCompoundPanel::ShowCost};
    equipGrid->SetItemCallbackAction({this, &EquipCompoundPanel::EquipSelected});
    rightTabs->OnTabSelected = {this, &EquipCompoundPanel::TabSelected};
    // The callbacks are in place before this, so that the first selection can reach `TabSelected`
    // and fill the list.
    rightTabs->SelectTab(TabWithMaterials());
    Watch({EmDataType::EQUIP_IN_SLOT, EmDataType::PLAYERINFO}, &EquipCompoundPanel::Redraw);
  }

  void CompoundClick() {
    const auto entry = Selected();
    // With 7 materials and the stepper turned down to 0, the player gets the build tip. With 2
    // materials, or nothing selected, he gets the other one.
    if (!entry || stepper->Count() < 1) {
      return Toast(entry && entry->HasMaterials() ? "EquipmentBuildPanel_buildtips"
                                                  : "EquipmentBuildPanel_tips");
    }
    // This covers the whole count, so silver for one piece isn't enough when three are chosen.
    if (CostOf(*entry).Check())
      StartRoutine(Compound(entry->row->equipID, static_cast<int32_t>(stepper->Count())));
  }
  void OnOriginalIconClick() { Describe(Original()); }
  void OnEvolveIconClick() {
    if (const auto entry = Selected()) Describe(entry->row);
  }

 private:
  void TabSelected(int) {
    // Lets `Redraw` pick a piece of the new tab. If the tab is empty, this stays 0 and `Selected`
    // gives null.
    selected_ = 0;
    Redraw();
  }
  void EquipSelected(UISuperGridItemCtrl& cell) {
    selected_ = cell.Data<EquipCompoundInfo>()->row->equipID;
    equipGrid->NotifySelect(cell.info->mDataIndex);
    UpdateCompoundArea();
  }

  // Rows without an order or without a piece below them can't be made and are left out. The list
  // is built at each call, so it is current but not free: `Redraw` builds it once for each dot and
  // once more for the grid.
  static std::vector<Shared<EquipCompoundInfo>> EntriesFor(int32_t position) {
    std::vector<Shared<EquipCompoundInfo>> entries;
    for (const EquipTemplateVO& row : EquipTemplateVODataCenter::All()) {
      if (row.equipType != position || row.order < 1 || row.originalID < 1) continue;
      EquipCompoundInfo& entry = *entries.emplace_back(MakeShared<EquipCompoundInfo>());
      entry.row = &row;
      // Counts the pieces of the lower kind, not those of the kind to be made.
      entry.materials = EquipRefine::CountUntouchedEquips(row.originalID);
      const auto original = EquipTemplateVODataCenter::GetTemplateVO(row.originalID, true);
      // The price stands in the row of the piece that is used up, not of the one that is made.
      // Without such a row it is 0.
      entry.price = original ? original->spendMoney : 0;
    }
    // Rows of equal order keep the order of the table.
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry->row->order; });
    return entries;
  }

  static bool HasAny(int32_t position, bool (EquipCompoundInfo::*test)() const) {
    return std::ranges::any_of(EntriesFor(position), [=](const auto& entry) { return ((*entry).*test)(); });
  }
  // Tabs count from 0 and equipment positions from 1, hence the `tab + 1`. If no tab has
  // materials, the first is taken.
  int TabWithMaterials() const {
    const std::vector<Ref<Node>>& dots = tabDots;
    for (int tab = 0; tab < std::ssize(dots); ++tab) {
      if (HasAny(tab + 1, &EquipCompoundInfo::HasMaterials)) return tab;
    }
    return 0;
  }

  void Redraw() {
    // The dots ask for silver too, while the choice of a tab and of a first piece asks only for
    // materials.
    const std::vector<Ref<Node>>& dots = tabDots;
    for (int32_t position = 1; const Ref<Node>& dot : dots)
      dot->SetActive(HasAny(position++, &EquipCompoundInfo::CanBeMade));
    entries_ = EntriesFor(rightTabs->curSelect() + 1);
    // A selection that is still listed survives the redraw. Otherwise the first piece with
    // materials is taken, or simply the first.
    if (!Selected() && !entries_.empty()) {
      const auto ready =
          std::ranges::find_if(entries_, [](const auto& entry) { return entry->HasMaterials(); });
      selected_ = (ready == entries_.end() ? entries_.front() : *ready)->row->equipID;
    }
    equipGrid->SetInfoList(entries_, compoundItem);
    // Looked up after the entries are replaced, since the index must be that of the new list.
    const auto place = std::ranges::find(entries_, Selected());
    if (place != entries_.end()) equipGrid->NotifySelect(static_cast<int>(place - entries_.begin()));
    UpdateCompoundArea();
  }

  void UpdateCompoundArea() {
    const auto entry = Selected();
    const auto original = Original();
    compoundArea->SetActive(!!original);
    // `Original` is null when nothing is selected, so past this line `entry` can't be null.
    if (!original) return;
    ShowRow(*evolveIcon, *entry->row);
    ShowRow(*originalIcon, *original);
    part::ShowCount(lblOwnedCount, entry->materials, kPiecesForOne);
    // Two of three fill it to 0.67; seven would give 2.33 and are held at 1.
    evolveSlider->SetValue(std::min(1.0f, static_cast<float>(entry->materials) / kPiecesForOne));
    const std::pair offered(selected_, entry->materials);
    // Only another piece or another number of materials sets the stepper anew, so a redraw for
    // other reasons keeps the player's choice. Seven materials allow 7 / 3 = 2 pieces, which is
    // also what is offered at first.
    if (std::exchange(offered_, offered) != offered)  // or the player has chosen how many
      stepper->Reset(0, entry->materials / kPiecesForOne, entry->materials / kPiecesForOne);
    // Called in any case, because the stepper may have been left as it was while the selected
    // piece is a new one.
    ShowCost();
  }
  void ShowCost() {
    const auto entry = Selected();
    if (!entry) return;
    costMoney->Show(CostOf(*entry));
    costMoney->node().GetComponent<UIWidget>()->SetAlpha(stepper->Count() > 0 ? 1 : 0);  // it keeps its place
    // Silver doesn't count here; `CompoundClick` tests it.
    compound->SetState(stepper->Count() > 0);
  }

  // Returns a share of the entry, which therefore outlives a `Redraw` that replaces the list.
  Shared<EquipCompoundInfo> Selected() const {
    const auto found =
        std::ranges::find(entries_, selected_, [](const auto& entry) { return entry->row->equipID; });
    return found == entries_.end() ? nullptr : *found;
  }
  Ptr<const EquipTemplateVO> Original() const {
    const auto entry = Selected();
    return entry ? EquipTemplateVODataCenter::GetTemplateVO(entry->row->originalID, true) : nullptr;
  }
  Cost CostOf(const EquipCompoundInfo& entry) const {
    // Widened before it is multiplied: 2,000,000 times 2,000 is 4,000,000,000, more than 32 bits
    // with a sign can hold.
    return {EItemType::Silver, 0, int64_t{entry.price} * stepper->Count()};
  }
  static void Describe(const Ptr<const EquipTemplateVO>& row) {
    if (!row) return;
    // The piece has a row but no bag record, so it is described without training or wearer.
    const auto piece = MakeShared<EquipDataInfo>();
    piece->equipTemplateVO = row;
    Open(panels::UIEquipDetailPanel, piece);
  }

  // Takes plain numbers instead of the entry, so that what is sent is what was clicked, whatever
  // the selection is a second later.
  Routine Compound(int32_t made, int32_t count) {
    // Lives until the routine ends, which keeps touches blocked through the wait and the request.
    const BlockToken block = BlockTouches();
    compoundEffect->Play();
    co_await Seconds(1);
    EquipCGMessage::CG_Compose_Equip(made, count);
  }

  Field<UITabCtrl> rightTabs{"rightTabs"};
  Field<std::vector<Ref<Node>>> tabDots{"tabDots"};
  Field<UISuperGrid> equipGrid{"equipGrid"};
  Field<UICompoundEquipDetail> compoundItem{"compoundItem"};
  Field<Node> compoundArea{"compoundArea"};
  Field<UIIconCtrl> originalIcon{"originalIcon"};
  Field<UIIconCtrl> evolveIcon{"evolveIcon"};
  Field<UILabel> lblOwnedCount{"lblOwnedCount"};
  Field<UIProgressBar> evolveSlider{"evolveSlider"};
  Field<CountStepper> stepper{"stepper"};
  Field<PriceCtrl> costMoney{"costMoney"};
  Field<UIButton3> compound{"compound"};
  Field<UIParticleEffect> compoundEffect{"compoundEffect"};
  std::vector<Shared<EquipCompoundInfo>> entries_;
  std::pair<int32_t, int32_t> offered_;  // the piece and its materials
  int32_t selected_ = 0;                 // an equipment id
};
const PanelClass<EquipCompoundPanel, &EquipCompoundPanel::CompoundClick,
                 &EquipCompoundPanel::OnOriginalIconClick, &EquipCompoundPanel::OnEvolveIconClick>
    kCompoundPanel(panels::EquipmentBuildPanel);
const PanelSample kCompoundSample(panels::EquipmentBuildPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::equipment
