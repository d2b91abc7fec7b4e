/*
 * Shows what a hero could wear at one position as a list with a details page, and sends the
 * requests that put a piece on or take it off. OnOpen stores the hero and the position, then
 * watches the data that the list depends on. ShowChoices rebuilds the list and hands an index to
 * Select, which fills the details and decides which button shows. The button handlers act on the
 * selected piece and on the kind of the position, so they need a selection.
 */
#include <algorithm>

#include "data/bag/bag_entries.h"
#include "data/bag/refine.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/items/quality.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ArtifactData.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "features/artifacts/public/artifacts.h"
#include "features/equipment/public/suit.h"
#include "features/formation/public/formation.h"
#include "features/heroes/common.h"
#include "features/heroes/gear_choices.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "protocol/artifact.h"
#include "protocol/equip.h"
#include "protocol/ornament.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/equipment_cells.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/attribute_line.h"

namespace game::heroes {
namespace {

// Writes each line into an AttributeLine of the block, and hides those that are left.
void ShowGearLines(Node& block, const std::vector<GearLine>& lines) {
  size_t i = 0;
  // Inactive lines are included because an earlier call may have hidden them. Without that, a
  // piece with one line would leave the next one with no more than one. Values beyond the number
  // of widgets are not shown.
  for (AttributeLine* line : block.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    line->node().SetActive(i < lines.size());
    if (i >= lines.size()) continue;
    // Read before the call below, one of whose arguments moves the index on.
    const auto attribute = EmHeroAttributes{lines[i].attribute};
    line->Show(AttributeName(attribute), lines[i++].value, "", MUtils::GetAttrIconID(attribute));
  }
}

// A piece in the list, and the head of its details.
class GearChoiceCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto gear = Data<GearChoice>();
    iconctrl->SetInfo(gear->id, static_cast<int32_t>(gear->item_type), 0, true, gear->grade);
    lblName->SetText(MUtils::Colored(MUtils::GetItemQualityColor(gear->grade), TextOf(gear->name)));
    lblEnhanceLev->SetText(TextOf("Level_Short", gear->level));
    part::ShowText(lblStarLev, {gear->refine_level > 0 ? TextOf("Heroes_Refined", gear->refine_level) : ""});
    // A key that finds no hero, as for a piece that nobody wears, leads to an empty text.
    const auto wearer = HeroQueries::GetHeroDataByKey(gear->wearer);
    part::ShowText(lblEquipHeroDes,
                   {wearer ? TextOf("Heroes_WornBy", TextOf(wearer->heroTmpl->nameType)) : ""});
    ShowGearLines(*attributes, gear->lines);
    qingYuanMark->SetActive(gear->in_fate);
    // The selection is kept in the entry's info, so a cell that is filled again shows the right
    // state.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectedBg->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconctrl{"iconctrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblEnhanceLev{"lblEnhanceLev"};
  Field<UILabel> lblStarLev{"lblStarLev"};
  Field<UILabel> lblEquipHeroDes{"lblEquipHeroDes"};
  Field<Node> attributes{"attributes"};
  Field<Node> qingYuanMark{"qingYuanMark"};  // the piece and the hero have a bond
  Field<Node> selectedBg{"selectedBg"};
};
const ComponentClass<GearChoiceCell> kGearCellClass;

// What a hero could wear at a position.
class HeroChooseEquimentPanel : public PanelOf<panels::HeroChooseEquimentPanel>, public EquipChoiceScreen {
 public:
  void OnOpen(int32_t position, Value /*worn*/, Shared<HeroData> hero) override {
    hero_ = hero;
    // The old selection and its details go before the check of the hero, so that a failed opening
    // shows nothing of the previous one.
    selected_ = nullptr;
    detailPage->SetActive(false);
    if (!hero_) return LogWarning("param error");
    // Comes after the check because HeroId(), which the slot makes reachable, reads hero_ without
    // a test.
    Keep(ScreenSlot<EquipChoiceScreen>::Fill(*this));
    position_ = position;
    grid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) { Select(cell.info->mDataIndex); });
    grid->ResetPosition();
    // ShowChoices reads hero_ and position_, so both are set before the watch begins. The list
    // mixes wearers, levels and refinement, hence the several kinds of data.
    Watch({EmDataType::HERO_DATA_LIST, EmDataType::EQUIP_IN_SLOT, EmDataType::EQUIP_REFINE_DATA,
           EmDataType::ORNAMENT_IN_SLOT, EmDataType::ArtifactData},
          &HeroChooseEquimentPanel::ShowChoices);
  }
  void OnClose() override {
    ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::PlayFightPowerAnima);
  }

  int32_t HeroId() override { return hero_->heroTmpl->heroID; }

  // Puts the selected piece on.
  void OnBtnZhuangBeiClicked() {
    // The messages differ in the order of their arguments: equipment takes the piece first,
    // ornaments and artifacts the hero. Both keys are int64_t, so the compiler would not notice a
    // swap.
    const int64_t hero = hero_->Key(), key = selected_->key;
    switch (Kind()) {
      case GearKind::Equipment: return EquipCGMessage::CG_Dress_Equip(key, hero, true, CloseWhenDone());
      case GearKind::Ornament: return OrnamentCGMessage::CG_Dress_Ornaments(hero, key, true, CloseWhenDone());
      case GearKind::Artifact: return ArtifactCGMessage::CG_Equip_Artifact(hero, key, true, CloseWhenDone());
    }
  }
  // Takes it off.
  void OnBtnXieXiaClicked() {
    const int64_t hero = hero_->Key(), key = selected_->key;
    switch (Kind()) {
      case GearKind::Equipment: return EquipCGMessage::CG_Unsnatch_Equip(key, hero, true, CloseWhenDone());
      case GearKind::Ornament:
        return OrnamentCGMessage::CG_Unsnatch_Ornaments(hero, key, true, CloseWhenDone());
      // Taking an artifact off is the same message as putting one on, with 0 as the artifact's
      // key.
      case GearKind::Artifact: return ArtifactCGMessage::CG_Equip_Artifact(hero, 0, true, CloseWhenDone());
    }
  }
  void OnStrengthenClick() {
    constexpr int32_t kStrengthening = 11;  // a function, as the first two below
    // Ornaments and artifacts leave before the check of the function at the end, which concerns
    // equipment alone. For an artifact this panel closes as well, while the workshops open with it
    // still there.
    if (Kind() == GearKind::Ornament) return OpenOrnamentWorkshop(kEnhancePage);
    if (Kind() == GearKind::Artifact) {
      artifacts::OpenStrengthening(selected_->entry.As<ArtifactDataInfo>());
      return ClosePanel();
    }
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(kStrengthening))
      Open(panels::EquipEnhanceAndRefiningPanel, kEnhancePage, selected_->entry.As<EquipDataInfo>());
  }
  void OnRefineClick() {
    constexpr int32_t kRefining = 35, kOrnamentRefining = 103;
    if (Kind() == GearKind::Artifact) return artifacts::OpenRefining(selected_->entry.As<ArtifactDataInfo>());
    const bool ornament = Kind() == GearKind::Ornament;
    // Asked before the piece itself is tested, so a player without the function gets its tips and
    // not the notice about the level.
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(ornament ? kOrnamentRefining : kRefining)) return;
    // Only the branch that is chosen runs, so the record is cast to the type that the position's
    // kind implies.
    const bool refinable =
        ornament ? OrnamentDataCenter::IsOrnamentCanRefine(*selected_->entry.As<OrnamentDataInfo>())
                 : EquipRefine::IsEquipCanRefine(*selected_->entry.As<EquipDataInfo>());
    if (!refinable) return MUtils::ShowNoticeWithoutCancel(TextOf("EquipRefine_LevNotReach"));
    if (ornament) return OpenOrnamentWorkshop(kRefinePage);
    Open(panels::EquipEnhanceAndRefiningPanel, kRefinePage, selected_->entry.As<EquipDataInfo>());
  }

 private:
  // The equipment workshop takes these numbers as they are. The ornament one takes a bool, which
  // OpenOrnamentWorkshop derives from them.
  static constexpr int32_t kEnhancePage = 1, kRefinePage = 2;  // of the workshops

  GearKind Kind() const { return KindOfPosition(position_); }

  // A selected piece that has gone leaves the last one selected.
  void ShowChoices() {
    // Every rebuild makes new GearChoice objects, so the selected one belongs to the previous list
    // and can be found again only by its key.
    choices_ = GearChoicesOf(*hero_, position_);
    grid->SetInfoList(choices_, gearItem);
    detailPage->SetActive(!choices_.empty());
    if (choices_.empty()) return;
    // The search stops before the last element, so a miss returns that element and not the end. Of
    // four choices with the selected key gone, index 3 is taken. With nothing selected the first
    // element matches at once. The list must not be empty here, which the return above ensures.
    const auto kept = std::ranges::find_if(choices_.begin(), choices_.end() - 1, [this](const auto& gear) {
      return !selected_ || gear->key == selected_->key;
    });
    Select(static_cast<int>(kept - choices_.begin()));
  }
  // The index must lie within choices_, whose order is also that of the grid.
  void Select(int index) {
    selected_ = choices_[index];
    grid->NotifySelect(index);
    detailHead->Show(selected_);
    equipmentDes->SetText(TextOf(selected_->about));
    const auto wearer = HeroQueries::GetHeroDataByKey(selected_->wearer);
    // Names the wearer only if it is another hero, since the hero's own piece is taken from
    // nobody.
    part::ShowText(takenFrom, {wearer && wearer->Key() != hero_->Key()
                                   ? TextOf("Heroes_TakenFrom", TextOf(wearer->heroTmpl->nameType))
                                   : ""});
    ShowGearLines(*strengthLines, selected_->lines);
    ShowGearLines(*refineLines, selected_->refine_lines);
    strengthLines->SetActive(!selected_->lines.empty());
    refineLines->SetActive(!selected_->refine_lines.empty());
    refining->SetText(TextOf(Kind() == GearKind::Ornament ? "Ornament_ByRefining" : "Heroes_Refining"));
    suit->OpenEquipSuitPanel(selected_->id, false, hero_->Key());
    artifactSummary->node().SetActive(Kind() == GearKind::Artifact);
    // The cast needs the test of the kind, for entry holds a different type of record for the
    // other kinds.
    if (Kind() == GearKind::Artifact) artifactSummary->Show(*selected_->entry.As<ArtifactDataInfo>());

    // Looking at the front is enough to learn whether the hero wears something here, because
    // GearChoicesOf puts his own piece first.
    const bool own = selected_->wearer == hero_->Key(), wears_one = choices_.front()->wearer == hero_->Key();
    // Equipment worn by another hero counts as a replacement even when this hero's place is empty.
    // An ornament or artifact in that situation shows the plain button.
    const bool replaces = wears_one || (Kind() == GearKind::Equipment && selected_->wearer != 0);
    // The three conditions exclude each other and cover all cases, so exactly one button shows.
    btnXieXia->SetActive(own);
    btnTiHUuan->SetActive(!own && replaces);
    btnZhuangBei->SetActive(!own && !replaces);
  }
  RequestEnded CloseWhenDone() {
    // The qualification is needed: inside the class the plain name would find this method and not
    // the free function. Each request makes its own expectation of a change for this hero.
    return game::CloseWhenDone(*this, HeroUpdates::ExpectEquipmentChange(hero_->Key()));
  }
  void OpenOrnamentWorkshop(int32_t page) {
    Open(panels::OrnamentStrengthAndRefiningPanel, selected_->entry.As<OrnamentDataInfo>(),
         page == kRefinePage);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<GearChoiceCell> gearItem{"gearItem"};
  Field<Node> detailPage{"detailPage"};
  Field<GearChoiceCell> detailHead{"detailHead"};
  Field<UILabel> equipmentDes{"equipmentDes"};
  Field<UILabel> takenFrom{"takenFrom"};  // who would lose it
  Field<Node> strengthLines{"strengthLines"};
  Field<Node> refineLines{"refineLines"};
  Field<UILabel> refining{"refining"};
  Field<artifacts::ArtifactSummary> artifactSummary{"artifactSummary"};
  Field<equipment::EquipSuit> suit{"equipSuit"};
  Field<Node> btnXieXia{"btnXieXia"};        // takes it off
  Field<Node> btnTiHUuan{"btnTiHUuan"};      // puts it on in place of another
  Field<Node> btnZhuangBei{"btnZhuangBei"};  // puts it on
  Shared<HeroData> hero_;
  int32_t position_ = 0;
  std::vector<Shared<GearChoice>> choices_;
  // Shared ownership keeps the piece alive when choices_ is replaced, so that its key can still be
  // compared.
  Shared<GearChoice> selected_;
};
using GearChooser = HeroChooseEquimentPanel;
const PanelClass<GearChooser, &GearChooser::OnBtnZhuangBeiClicked, &GearChooser::OnBtnXieXiaClicked,
                 &GearChooser::OnStrengthenClick, &GearChooser::OnRefineClick>
    kGearPanel(panels::HeroChooseEquimentPanel);
const PanelSample kGearSample(panels::HeroChooseEquimentPanel, {.player = "veteran", .args = [] {
                                                                  // In the order of OnOpen: position 1, which is
                                                                  // equipment, no worn piece, and the hero.
                                                                  return Args{1, nullptr, SampleHero()};
                                                                }});

}  // namespace
}  // namespace game::heroes
