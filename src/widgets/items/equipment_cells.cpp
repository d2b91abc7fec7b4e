/*
 * Fills three kinds of list cells: equipment fragments with buttons to compose or find them,
 * equipment with its attributes and buttons to strengthen or refine it, and equipment to choose
 * from. Each SetInfo reads the cell's entry and writes the labels through the small helpers at the
 * top, which empty a label when there is nothing to say. The fragment cell keeps its entry for the
 * buttons, while the equipment cell asks for its data again at each tap.
 */
#include "widgets/items/equipment_cells.h"

#include "data/bag/equip_attributes.h"
#include "data/bag/refine.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "shell/format_number.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/text_view.h"
#include "shell/texts.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"
#include "widgets/texts/attribute_line.h"

namespace game {
namespace {

const ComponentClass<EquipFragmentListItemCtrl, &EquipFragmentListItemCtrl::OnComposeClick,
                     &EquipFragmentListItemCtrl::OnGoTraceClick>
    kEquipFragmentItemClass;
const ComponentClass<EquipListItemCtrl, &EquipListItemCtrl::OnBtnStrengthClicked,
                     &EquipListItemCtrl::OnBtnRefineClicked>
    kEquipItemClass;
const ComponentClass<EquipmentDetailedItemCtrl, &EquipmentDetailedItemCtrl::OnClick> kEquipChoiceItemClass;

// Compared with the row's grade in two places, for showing the refine button and for its tap,
// which must agree.
constexpr int32_t kFirstRefinedGrade = 2;
constexpr int32_t kStrengthenPage = 1, kRefinePage = 2;

void WriteEquipName(const Ref<UILabel>& label, const EquipTemplateVO& row) {
  // The colour opens a markup tag that the closing [-] ends, so text after the name is not
  // coloured.
  part::Write(label, {MUtils::GetItemQualityColor(row.grade), ViewOfText(row.nameID), "[-]"});
}

void WriteWearer(const Ref<UILabel>& label, int64_t heroKey) {
  // Key 0 means that nobody wears the piece. A key without a known hero is treated alike, and the
  // label is emptied.
  const auto hero = heroKey != 0 ? HeroQueries::GetHeroDataByHeroKey(heroKey) : nullptr;
  if (!hero || !hero->heroTmpl) return part::Write(label, {});
  part::Write(label, {MUtils::GetHeroQualityColor(0), "(", ViewOfText(hero->heroTmpl->nameType), ")[-]"});
}

// Grade 3 gives the refined text followed by +3; at 0 or below the label is emptied, as a reused
// cell may still hold an old grade.
void WriteRefinement(const Ref<UILabel>& label, int64_t piece) {
  const int32_t grade = EquipRefine::GetEquipRefineLev(piece);
  if (grade <= 0) return part::Write(label, {});
  part::Write(label, {ViewOfText("Cell_Refined"), " +", grade});
}

Shared<RewardData> AsReward(const EquipTemplateVO& row) {
  return MakeRewardData({EItemType::EquipmentAndDebris, row.equipID, 0});
}

}  // namespace

void EquipFragmentListItemCtrl::SetInfo() {
  equipFragmentData_ = Data<FragmentDataInfo>();
  const auto row = equipFragmentData_ ? equipFragmentData_->fragmentTemplateVO : nullptr;
  // An entry without its row is dropped, so the button handlers need to test only this pointer
  // before they use the row.
  if (!row) equipFragmentData_ = nullptr;
  awardCtrl->SetRewardData(row ? AsReward(*row) : nullptr);
  // At most one of the two buttons is seen, and neither without a row.
  part::Show(objComposeBtn, row && equipFragmentData_->CanCompose());
  part::Show(objCanNotComposeBtn, row && !equipFragmentData_->CanCompose());
  part::Show(nameLabel, row != nullptr);
  part::Show(progressLabel, row != nullptr);
  if (!row) return;
  // The reward names the equipment itself, so the fragment mark is put on after SetRewardData has
  // filled the icon.
  part::Show(awardCtrl->IconCtrl().heroFragmentMark, true);
  WriteEquipName(nameLabel, *row);
  WriteProgress(progressLabel, equipFragmentData_->fragmentBagInfo->count, row->stack);
}

void EquipFragmentListItemCtrl::OnComposeClick() {
  if (!equipFragmentData_) return;
  // Tested again at the tap, so that a stack that is too small gives a notice and sends no
  // request.
  if (!equipFragmentData_->CanCompose())
    return MUtils::ShowNoticeWithoutCancel(TextOf("Compose_Fragment_NotEnough"));
  BagInfoCGMessage::CG_Compose_BagInfo(equipFragmentData_->Key());
}

void EquipFragmentListItemCtrl::OnGoTraceClick() {
  if (!equipFragmentData_) return;
  MUtils::ShowItemSources(EItemType::EquipmentAndDebris, equipFragmentData_->fragmentTemplateVO->equipID);
}

// The entry and its row must be there; they are used without a check.
void EquipListItemCtrl::SetInfo() {
  const auto equip = Data<EquipDataInfo>();
  const EquipTemplateVO& row = *equip->equipTemplateVO;
  WriteEquipName(lblName, row);
  part::Write(lblLevel, {TextOf("Level_Short", equip->equipBagInfo->lv)});
  awardctrl->SetRewardData(AsReward(row));
  // Replaces the usual tips of a reward, which know only the kind, with the details of this very
  // piece.
  awardctrl->SetOnClickFunc(Callback<>(this, &EquipListItemCtrl::OnIconClick));
  RefreshProperty(*equip);
  WriteWearer(lblEquipHeroDes, equip->equipBagInfo->heroKey);
  part::Show(objRefineBtn, row.grade >= kFirstRefinedGrade);
  SetRefineAttInfo(equip->Key());
}

void EquipListItemCtrl::RefreshProperty(const EquipDataInfo& equip) {
  // Inactive lines are included, since those hidden by an earlier call must be found again.
  const auto lines = attributes->GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (AttributeLine* line : lines) line->node().SetActive(false);
  size_t used = 0;
  const auto show = [&](EmHeroAttributes type, int64_t points) {
    // A zero takes no line, so the shown ones follow without gaps, and what exceeds the lines in
    // the layout is dropped. With three lines and only two values that aren't zero, the third line
    // stays hidden.
    if (points == 0 || used == lines.size()) return;
    lines[used]->node().SetActive(true);
    lines[used++]->Show(type, points);
  };
  // Comes before the other attributes, and so is sure of a line if it isn't zero.
  show(EmHeroAttributes::KXAttack, equip.equipTemplateVO->KXattack);
  for (const EquipAttribute& attribute : AttributesOf(*equip.equipTemplateVO))
    show(attribute.type, attribute.ValueOf(equip));
}

void EquipListItemCtrl::SetRefineAttInfo(int64_t key) { WriteRefinement(lblStarLev, key); }

void EquipListItemCtrl::OnIconClick() {
  const EquipBagInfo& piece = *Data<EquipDataInfo>()->equipBagInfo;
  Open(panels::UIEquipDetailPanel, piece.equipId, piece.key);
}

void EquipListItemCtrl::OnBtnStrengthClicked() {
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipmentStrengthen)) return;
  // Both buttons open the same panel; only the page differs.
  Open(panels::EquipEnhanceAndRefiningPanel, kStrengthenPage, Data<EquipDataInfo>());
}

void EquipListItemCtrl::OnBtnRefineClicked() {
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipmentRefine)) return;
  // Tested after the function itself, so a grade 1 piece gets this notice only once refining is
  // open.
  if (Data<EquipDataInfo>()->equipTemplateVO->grade < kFirstRefinedGrade) {
    return MUtils::ShowNoticeWithoutCancel(TextOf("EquipRefine_LevNotReach"));
  }
  Open(panels::EquipEnhanceAndRefiningPanel, kRefinePage, Data<EquipDataInfo>());
}

void EquipmentDetailedItemCtrl::SetInfo() {
  const auto equip = Data<EquipDataInfo>();
  const EquipBagInfo& piece = *equip->equipBagInfo;
  const int32_t hero = ScreenSlot<EquipChoiceScreen>::Call(&EquipChoiceScreen::HeroId);
  // Marks equipment bound to the hero of the choice screen. With a hero of 0 the fates are not
  // asked.
  part::Show(qingYuanMark, hero != 0 && HeroFates::IsBoundToEquipment(hero, piece.equipId));
  WriteEquipName(lblName, *equip->equipTemplateVO);
  part::Write(lblEnhanceLev, {TextOf("Level_Short", piece.lv)});
  WriteRefinement(lblStarLev, piece.key);
  iconctrl->SetEquipWithOutName(*equip);
  part::Show(objAlreadyEquip, piece.heroKey != 0);
  WriteWearer(lblEquipHeroDes, piece.heroKey);
  SetSelectedState(info->bSelectedState);
}

void EquipmentDetailedItemCtrl::SetSelectedState(bool selected) {
  // Kept in the cell's info, from which SetInfo restores the mark when the cell is filled again.
  if (info) info->bSelectedState = selected;
  part::Show(selectedBg, selected);
}

}  // namespace game
