/*
 * Lets the player choose a part of one statue and raise it by levels or by stars. The panel keeps
 * just a statue id and a part id, and Redraw looks up the rest in PantheonDataCenter, so tab
 * changes, accepted clicks in the grid and data updates all lead there. Redraw fills the list and
 * hands the chosen part to ShowPart, which fills the level page itself or passes the part on to
 * UIStatuePartsUpstarPanel. The level button sends a request and changes nothing on screen; the
 * new level appears when an update arrives.
 */
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PantheonDataUpdate.h"
#include "data_types/PantheonPartUplvDataUpdate.h"
#include "enums/items.h"
#include "features/pantheon/part_star_page.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIStatuePartsUpLvSuccessPanel.h"
#include "panels/UIStatuePartsUplvPanel.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::pantheon {
namespace {

// The values serve as tab index, as argument of GetStatueAllParts and for comparison with
// showType, so they must keep the order of the tabs.
enum Tab { kLevelTab, kStarTab };

// A part of the statue, in a list of PartShowData.
class UIStatuePartUplvItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto part = Data<PartShowData>();
    const auto statue = PantheonDataCenter::GetStatue(part->statueId);
    partIcon->SetInfo(part->partId, EItemType::StatuePart);
    partIcon->SetGray(!part->IsActive());
    partLv->SetShown(part->IsActive());
    partLv->SetText(TextOf("Level_Cell", part->lv));
    // Rows of the star tab get no mark, and neither does a part whose statue is not in the store.
    redpoint->SetActive(part->showType == kLevelTab && statue &&
                        statue->CanLevelUp(part->partId) == GrowthCheck::Yes);
    // The selection is kept in the row's info, so a cell that is filled again shows the right
    // state.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectObj->SetActive(selected); }

 private:
  Field<UIIconCtrl> partIcon{"partIcon"};
  Field<UILabel> partLv{"partLv"};
  Field<Node> selectObj{"selectObj"};
  Field<Node> redpoint{"redpoint"};
};

// Raises the parts of one statue, by levels or by stars.
class UIStatuePartsUplvPanel : public PanelOf<panels::UIStatuePartsUplvPanel> {
 public:
  UIStatuePartsUplvPanel() { isFullscreen = true; }

  void OnOpen(int32_t statue, int32_t part) override {
    statue_id_ = statue;
    part_id_ = part;
    partGrid->SetItemCallbackAction({this, &UIStatuePartsUplvPanel::OnClickPartUplvItem});
    // The handler is set before the first tab is selected, so that it can hear of this selection
    // too.
    tab->OnTabSelected = {this, &UIStatuePartsUplvPanel::OnTabSelected};
    tab->SelectTab(kLevelTab);
    Listen(EmDataType::PantheonPartUplvDataUpdate, &UIStatuePartsUplvPanel::PantheonPartUplvDataUpdate);
    Watch({EmDataType::PantheonDataUpdate, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &UIStatuePartsUplvPanel::Redraw);
  }

  void OnClickPartUplvBtn() {
    const auto part = statuePartsTemplateVODataCenter::GetTemplateVO(part_id_, false);
    // The request goes out when CheckCosts accepts the price of the next level; the place on the
    // statue comes from the part's template.
    if (part && CheckCosts(Costs()))
      PantheonCGMessage::CG_Part_Uplv_Info(statue_id_, part->statuePartsPlace, part_id_, true);
  }

  void AddLeftBtn() { ShowSource(Costs(), 0); }
  void AddRightBtn() { ShowSource(Costs(), 1); }

 private:
  void OnTabSelected(int index) {
    partUplvFrame->SetActive(index == kLevelTab);
    partUpstarFrame->node().SetActive(index == kStarTab);
    title->SetText(TextOf(index == kLevelTab ? "statueTips10" : "statueTips18"));
    Redraw();
  }

  void OnClickPartUplvItem(UISuperGridItemCtrl& cell) {
    const auto part = cell.Data<PartShowData>();
    // An inactive part cannot be chosen: a toast gives the reason, depending on IsHave, and
    // part_id_ stays as it was.
    if (!part->IsActive()) return Toast(part->IsHave() ? "statueTips125" : "statueTips111");
    part_id_ = part->partId;
    Redraw();
  }

  void Redraw() {
    const auto statue = PantheonDataCenter::GetStatue(statue_id_);
    if (!statue) return;
    const auto parts = statue->GetStatueAllParts(tab->curSelect());
    partGrid->SetInfoList(parts, partItem);
    // If the statue has no part with the chosen id, the first active row takes its place: of
    // inactive, active, active it is index 1. Without an active row the list is still filled, but
    // the details are left alone.
    if (!statue->GetPart(part_id_)) {
      const int32_t first = IndexWhere(parts, [](const PartShowData& part) { return part.IsActive(); });
      if (first < 0) return;
      part_id_ = parts[static_cast<size_t>(first)].partId;
    }
    // Done after the list is set and the id is settled, so the mark falls on the row that ShowPart
    // describes.
    partGrid->SelectItem(
        IndexWhere(parts, [&](const PartShowData& part) { return part.partId == part_id_; }));
    ShowPart(*statue, *statue->GetPart(part_id_));
  }

  void ShowPart(const PantheonStatue& statue, const PartInfoNData& part) {
    const auto row = statuePartsTemplateVODataCenter::GetTemplateVO(part_id_, false);
    if (!row) return;
    partName->SetText(PartTitle(*row, part.partLv));
    partIcon->SetInfo(part_id_, EItemType::StatuePart);
    // Name and icon serve both tabs. What follows belongs to the level page, so the star tab
    // leaves here.
    if (tab->curSelect() == kStarTab) return partUpstarFrame->Show(statue_id_, part);

    ShowChanges(*baseAttrs, statue.GetPartBaseAttr(part_id_));
    appendAttrs->SetText(ExtraLines(statue.GetPartAppendAttr(part_id_)));
    extraShowTip->SetText(TextOf(row->extraKey));
    // AtLimit alone swaps the two frames; a part that cannot rise for another reason still shows
    // canUplvFrame.
    const bool at_top = statue.CanLevelUp(part_id_) == GrowthCheck::AtLimit;
    canUplvFrame->SetActive(!at_top);
    disableUplvFrame->SetActive(at_top);
    ShowCosts(Costs(), *needCount_1, *needCount_2);
  }

  // Of the next level; empty without a row, when the server decides.
  Rewards Costs() const {
    // The row is found by the present level: a part at level 4 pays what row 4 lists to reach
    // level 5.
    const auto statue = PantheonDataCenter::GetStatue(statue_id_);
    const auto part = statue ? statue->GetPart(part_id_) : nullptr;
    const auto row = part ? PartLevelRow(part_id_, part->partLv) : nullptr;
    return row ? Rewards(row->costs()) : Rewards();
  }

  void PantheonPartUplvDataUpdate(const Value& told) {
    if (told.IsNone()) return;
    // The new level is drawn first, so it already stands on the page while the effect plays.
    Redraw();
    StartRoutine(Celebrate());
  }
  Routine Celebrate() {
    Routine playing = PlayUndisturbed(effect, 1.8f);
    // Opening the success panel waits for the effect's routine to end, so the panel does not cover
    // it.
    co_await std::move(playing);
    Open(panels::UIStatuePartsUpLvSuccessPanel);
  }

  Field<UILabel> title{"title"};
  Field<UITabCtrl> tab{"partTabs"};
  Field<Node> partUplvFrame{"partUplvFrame"};
  Field<UIStatuePartsUpstarPanel> partUpstarFrame{"partUpstarFrame"};
  Field<UISuperGrid> partGrid{"partGrid"};
  Field<UIStatuePartUplvItem> partItem{"partItem"};
  Field<UILabel> partName{"partName"};
  Field<UIIconCtrl> partIcon{"shownPart"};
  Field<UILabel> extraShowTip{"extraShowTip"};
  Field<Node> baseAttrs{"baseAttrs"};
  Field<UILabel> appendAttrs{"appendAttrs"};
  Field<PriceCtrl> needCount_1{"needCount_1"};
  Field<PriceCtrl> needCount_2{"needCount_2"};
  Field<Node> canUplvFrame{"canUplvFrame"};
  Field<Node> disableUplvFrame{"disableUplvFrame"};
  Field<UIParticleEffect> effect{"levelEffect"};
  int32_t statue_id_ = 0, part_id_ = 0;
};

const ComponentClass<UIStatuePartUplvItem> kPartItemClass;
const PanelClass<UIStatuePartsUplvPanel, &UIStatuePartsUplvPanel::OnClickPartUplvBtn,
                 &UIStatuePartsUplvPanel::AddLeftBtn, &UIStatuePartsUplvPanel::AddRightBtn>
    kPartPanel(panels::UIStatuePartsUplvPanel);
// Opens statue 1 with part 102, in the order in which OnOpen takes them.
const PanelSample kPartSample(panels::UIStatuePartsUplvPanel, {.player = "veteran", .args = [] {
                                                                 return Args{1, 102};
                                                               }});

}  // namespace
}  // namespace game::pantheon
