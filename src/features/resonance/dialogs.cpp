/*
 * Runs the dialogs that put a unit into a crystal's slot and those that take it out again, a pair
 * for heroes and a pair for artifacts. PutInPanel and TakeOutPanel hold the common course, while
 * the derived panels supply the list, the place where the choice is kept, or the faces and levels.
 * OnOpen receives the slot, confirming sends an operation for it, and the dialog closes without
 * waiting for the answer. Units are remembered by key, so that a choice can be compared again
 * after a redraw or a question.
 */
#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_skins.h"
#include "data_types/ArtifactData.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/ui/toggle.h"
#include "enums/heroes.h"
#include "features/resonance/crystals.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ResonanceCrystalArtifactPopup.h"
#include "panels/ResonanceCrystalChooseArtifactPanel.h"
#include "panels/ResonanceCrystalChooseHeroPanel.h"
#include "panels/ResonanceCrystalPopup.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/stage/stand_figure.h"

namespace game::resonance {
namespace {

// What both dialogs that fill a slot have in common.
template <class Crystal, class Cell, const auto& id>
class PutInPanel : public PanelOf<id> {
 public:
  void OnOpen(Shared<typename Crystal::Slot> slot) override {
    slot_ = slot;
    // Zero means no choice. The key lives in the store and would outlast the dialog, so it is
    // cleared here and again in OnClose.
    Chosen() = 0;
    grid->SetItemCallbackAction({this, &PutInPanel::OnItemClicked});
    grid->ResetPosition();
  }
  void OnClose() override { Chosen() = 0; }

  KXTask<> OnClickConfirm() {
    // The question names this unit, so its key is held apart from the choice, which may change
    // while the player thinks.
    const int64_t key = Chosen();
    if (!slot_ || key == 0) {
      Toast(Crystal::kTexts.choose_first);
      co_return;
    }
    const auto asking = Ask(Crystal::ConfirmPutIn(key));
    const bool agreed = co_await asking;
    // Closing the dialog sets the choice to 0, so a late yes sends nothing then either.
    if (!agreed || Chosen() != key) co_return;  // it was used up elsewhere meanwhile
    Crystal::Operate(Operation::PutIn, slot_->GetPosID(), key, Crystal::GearMark());
    this->ClosePanel();
  }

 protected:
  using Units = std::vector<typename Crystal::Unit>;

  // Returns a reference into the crystal's store, so that this class can both read and overwrite
  // the choice.
  virtual int64_t& Chosen() = 0;
  // The choice outlasts other camps and orders, but not the loss of the hero.
  void ShowUnits(const Units& all, const Units& shown) {
    // Tested against the full list, not the visible one: a hero chosen in camp 2 stays chosen
    // while camp 3 is shown, though no cell is marked. With an empty list none_of is true and the
    // choice is cleared.
    if (std::ranges::none_of(all, [&](const auto& unit) { return unit->Key() == Chosen(); })) Chosen() = 0;
    grid->SetInfoList(shown, cell);
    // Has to follow SetInfoList, because the index it passes on counts in the new list.
    Mark(shown);
  }

 private:
  void OnItemClicked(UISuperGridItemCtrl& item) {
    // The key is stored, not the index, because another order or camp moves the unit to another
    // index.
    Chosen() = item.Data<typename Crystal::UnitData>()->Key();
    // Clearing comes first, or it would also take the mark from the cell that was just tapped.
    grid->ClearSelectState();
    item.SetSelectedState(true);
    grid->NotifySelect(item.nDataIndex);
  }
  void Mark(const Units& shown) {
    const auto chosen = std::ranges::find(shown, Chosen(), [](const auto& unit) { return unit->Key(); });
    // The distance from the start is the index in the data: the third unit shown gives 2. A choice
    // that is not in this list marks nothing.
    if (chosen != shown.end()) grid->NotifySelect(static_cast<int>(chosen - shown.begin()));
  }

  Field<UISuperGrid> grid{"grid"};
  Field<Cell> cell{"cell"};
  Shared<typename Crystal::Slot> slot_;
};

// The heroes who may fill a slot, by camp and in the player's order.
class UIResonanceCrystalPutInHeroPanel
    : public PutInPanel<HeroCrystal, HeroListItemCtrl, panels::ResonanceCrystalChooseHeroPanel> {
 public:
  void OnOpen(Shared<HeroCrystal::Slot> slot) override {
    PutInPanel::OnOpen(slot);
    tableCtrl->OnTabSelected = {this, &UIResonanceCrystalPutInHeroPanel::OnTabSelected};
    orders->OnTabSelected = {this, &UIResonanceCrystalPutInHeroPanel::OnOrderSelected};
    // Camp and order are reset before the tabs are selected, so that a report of tab 0 from either
    // finds no change and causes no extra redraw.
    camp_ = 0;
    order_ = HeroListSortType::SortByPower;
    tableCtrl->SelectTab(0);
    orders->SelectTab(0);
    Watch(EmDataType::HERO_DATA_LIST, &UIResonanceCrystalPutInHeroPanel::Redraw);
  }

 private:
  int64_t& Chosen() override { return HeroCrystal::Store::State().SelectHeroKey; }
  // Tab 0 is all camps, and so is a second tap on a camp.
  void OnTabSelected(int camp) {
    // Selecting tab 0 is left to report back here with camp 0. The test for 0 keeps a tap on tab 0
    // from selecting itself again and again.
    if (camp != 0 && camp == camp_) return tableCtrl->SelectTab(0);
    if (std::exchange(camp_, camp) != camp) Redraw();
  }
  void OnOrderSelected(int tab) {
    // The tabs must stand in the order of the enum's values, which are taken from 1: tab 0 gives
    // 1, tab 1 gives 2. OnOpen pairs tab 0 with SortByPower, so the two must agree.
    const HeroListSortType order{tab + 1};
    if (std::exchange(order_, order) != order) Redraw();
  }
  void Redraw() {
    HeroList shown = HeroCrystal::Store::GetHeroDataList(camp_);
    SortForList(shown, order_);
    // Camp 0 already holds everyone, so its list serves twice. For another camp the full list is
    // fetched as well, to tell a hero who is merely out of sight from one who is gone.
    ShowUnits(camp_ == 0 ? shown : HeroCrystal::Store::GetHeroDataList(0), shown);
  }

  Field<UITabCtrl> tableCtrl{"tableCtrl"};
  Field<UITabCtrl> orders{"orders"};
  int camp_ = 0;
  HeroListSortType order_ = HeroListSortType::SortByPower;
};

// An artifact that may be put into the slot.
class UIResonanceArtifactPutInItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    ArtifactCrystal::ShowFace(*iconCtrl, *Data<ArtifactDataInfo>());
    // The mark is taken from the list entry, so it is right whichever data the cell is filled
    // with.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { checkMarkGo->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> checkMarkGo{"checkMarkGo"};
};
const ComponentClass<UIResonanceArtifactPutInItem, &UISuperGridItemCtrl::OnClick> kArtifactItem;

class UIResonanceArtifactPutInPanel : public PutInPanel<ArtifactCrystal, UIResonanceArtifactPutInItem,
                                                        panels::ResonanceCrystalChooseArtifactPanel> {
 public:
  void OnOpen(Shared<ArtifactCrystal::Slot> slot) override {
    PutInPanel::OnOpen(slot);
    Watch(EmDataType::ArtifactData, &UIResonanceArtifactPutInPanel::Redraw);
  }

 private:
  int64_t& Chosen() override { return ArtifactCrystal::Store::State().SelectArtifactKey; }
  void Redraw() {
    const ArtifactList artifacts = ArtifactCrystal::Store::GetArtifactDataList();
    // Nothing is filtered here, so one list is both the full one and the visible one.
    ShowUnits(artifacts, artifacts);
  }
};

bool DefendsAlliance(int64_t key) {
  using F = CommonFormation;
  constexpr F::Tag kTeams[] = {F::CrossAllianceDefenceFormationTag_1, F::CrossAllianceDefenceFormationTag_2,
                               F::CrossAllianceDefenceFormationTag_3};
  // One of the three teams is enough.
  return std::ranges::any_of(kTeams, [key](F::Tag team) { return F::IsInDefFormationByTarget(team, key); });
}

// A unit with the level that the crystal lends it, and the one to which it would return.
template <class Crystal, const auto& id>
class TakeOutPanel : public PanelOf<id> {
 public:
  void OnOpen(Shared<typename Crystal::Slot> slot) override {
    slot_ = slot;
    const auto unit = slot_ ? Crystal::InSlot(*slot_) : nullptr;
    // Covers a missing slot and a slot whose unit cannot be found. Show can therefore take a
    // reference, and the confirm handlers can use slot_ without a test.
    if (!unit) return this->ClosePanel();
    Show(*unit);
  }
  void OnClickCancel() { this->CloseClick(); }

 protected:
  virtual void Show(const typename Crystal::UnitData& unit) = 0;
  void TakeOut(int64_t key, int32_t gear_mark) {
    // The slot may have been emptied or filled anew during a question. Then nothing is sent, but
    // the dialog still closes, as what it shows no longer holds.
    if (slot_->GetHeroKey() == key) Crystal::Operate(Operation::TakeOut, slot_->GetPosID(), key, gear_mark);
    this->ClosePanel();
  }

  Field<UIModel> guest{"guest"};  // whom it is about
  Field<typename Crystal::Face> faceNow{"faceNow"};
  Field<typename Crystal::Face> faceBefore{"faceBefore"};
  Field<UILabel> nowLevelLabel{"nowLevelLabel"};
  Field<UILabel> sourceLevelLabel{"sourceLevelLabel"};
  Shared<typename Crystal::Slot> slot_;
};

class UIResonanceCrystalPutForwardHeroPanel
    : public TakeOutPanel<HeroCrystal, panels::ResonanceCrystalPopup> {
 public:
  KXTask<> OnClickConfirm() {
    // Read before the question, so that TakeOut can tell whether the slot still holds the same
    // hero.
    const int64_t key = slot_->GetHeroKey();
    // Only a hero in one of the defending teams needs the extra question. Others are taken out at
    // once.
    if (DefendsAlliance(key)) {
      const auto asking = Ask(TextOf("crossAlliance130"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // The toggle is read after the question. Ticked becomes 1, the same value that Show compares
    // GearMark with.
    TakeOut(key, checkMark->Value());
  }

 private:
  void Show(const HeroData& hero) override {
    const HeroAttributeBean& record = *hero.heroServerData;
    guest->Load(ModelAssetOf(HeroSkins::GetHeroModel(*hero.heroTmpl, record), /*niceModel=*/true));
    for (const auto& face : {Ref(faceNow), Ref(faceBefore)}) face->SetPortrait(hero);
    faceNow->SetLevel(record.lv, "", hero.Key());
    // lv includes the loan and originalLv does not: a hero of 120 lifted to 200 shows 200 on the
    // first face and 120 here.
    faceBefore->SetLevel(record.originalLv);
    nowLevelLabel->SetText(TextOf("Level_Short", record.lv));
    sourceLevelLabel->SetText(TextOf("Level_Short", record.originalLv));
    checkMark->SetValue(HeroCrystal::GearMark() == 1);
  }

  Field<UIToggle> checkMark{"checkMark"};
};

class UIResonanceArtifactPutForwardPanel
    : public TakeOutPanel<ArtifactCrystal, panels::ResonanceCrystalArtifactPopup> {
 public:
  void OnClickConfirm() { TakeOut(slot_->GetHeroKey(), 0); }

 private:
  void Show(const ArtifactDataInfo& artifact) override {
    StandHero(*guest, artifact.artifactTempVO->ownHero);
    for (const auto& face : {Ref(faceNow), Ref(faceBefore)}) {
      ArtifactCrystal::ShowFace(*face, artifact);
      // Must follow ShowFace, which sets a level on the face itself.
      face->SetHerolv(0);  // the levels stand below
    }
    nowLevelLabel->SetText(TextOf("Level_Short", artifact.GetArtifactStrengLevel()));
    sourceLevelLabel->SetText(TextOf("Level_Short", artifact.GetArtifactStrengSourceLevel()));
  }
};

const PanelClass<UIResonanceCrystalPutInHeroPanel, &UIResonanceCrystalPutInHeroPanel::OnClickConfirm>
    kPutHeroIn(panels::ResonanceCrystalChooseHeroPanel);
const PanelClass<UIResonanceArtifactPutInPanel, &UIResonanceArtifactPutInPanel::OnClickConfirm>
    kPutArtifactIn(panels::ResonanceCrystalChooseArtifactPanel);
const PanelClass<UIResonanceCrystalPutForwardHeroPanel,
                 &UIResonanceCrystalPutForwardHeroPanel::OnClickConfirm,
                 &UIResonanceCrystalPutForwardHeroPanel::OnClickCancel>
    kTakeHeroOut(panels::ResonanceCrystalPopup);
const PanelClass<UIResonanceArtifactPutForwardPanel, &UIResonanceArtifactPutForwardPanel::OnClickConfirm,
                 &UIResonanceArtifactPutForwardPanel::OnClickCancel>
    kTakeArtifactOut(panels::ResonanceCrystalArtifactPopup);

template <class Crystal, bool kFilled>
Args SampleOf() {
  // Passed on as a function, so the slot need not be looked for while the sample constants are
  // built. Without a fitting slot the argument is null.
  return {SampleSlot<Crystal>(kFilled)};
}
template <class Crystal>
void FillFirstSlot(const std::vector<typename Crystal::Unit>& units) {
  // Always uses position 1 and the first unit, with gear mark 0. The samples for taking out need
  // this, since they look for a filled slot. With no units nothing is sent.
  if (!units.empty()) Crystal::Operate(Operation::PutIn, 1, units[0]->Key(), 0);
}
const PanelSample kPutHeroInSample(panels::ResonanceCrystalChooseHeroPanel,
                                   {.player = "veteran", .args = SampleOf<HeroCrystal, false>});
const PanelSample kPutArtifactInSample(panels::ResonanceCrystalChooseArtifactPanel,
                                       {.player = "veteran", .args = SampleOf<ArtifactCrystal, false>});
const PanelSample kTakeHeroOutSample(
    panels::ResonanceCrystalPopup,
    {.player = "veteran",
     .before = [] { FillFirstSlot<HeroCrystal>(HeroCrystal::Store::GetHeroDataList(0)); },
     .args = SampleOf<HeroCrystal, true>});
const PanelSample kTakeArtifactOutSample(
    panels::ResonanceCrystalArtifactPopup,
    {.player = "veteran",
     .before = [] { FillFirstSlot<ArtifactCrystal>(ArtifactCrystal::Store::GetArtifactDataList()); },
     .args = SampleOf<ArtifactCrystal, true>});

}  // namespace
}  // namespace game::resonance
