/*
 * Runs a panel with two tabs, one for the crystal of heroes and one for that of artifacts. The
 * cells, the views and the tap handling are templates over a crystal type that supplies data,
 * texts and requests, so both tabs follow the same course. A tap goes from the grid to TapSlot,
 * which chooses by the slot's state whether to buy, take out, clear the cooling or fill, and puts
 * a question first where something is to be paid. The outcome comes back as a data event, which
 * redraws the view from the store and may also show a toast or play an effect.
 */
#include "core/numbers.h"
#include "data/dots/dots.h"
#include "data/help.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/ResonanceArtifactBuySlot.h"
#include "data_types/ResonanceArtifactInit.h"
#include "data_types/ResonanceArtifactOperate.h"
#include "data_types/ResonanceCrystalBuySlot.h"
#include "data_types/ResonanceCrystalInit.h"
#include "data_types/ResonanceCrystalOperate.h"
#include "enums/items.h"
#include "features/resonance/crystals.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIResonanceCrystalPanel.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/money/money_bar.h"
#include "widgets/texts/count_down_timer.h"

namespace game::resonance {
namespace {

// A slot: locked, free, filled or cooling down.
template <class Crystal>
class CrystalSlotItem : public UISuperGridItemCtrl {
 public:
  using Slot = typename Crystal::Slot;

  void SetInfo() override {
    const auto slot = Data<Slot>();
    // The states exclude each other by order: a closed slot counts as neither filled nor cooling,
    // and a filled one is not asked about cooling. TapSlot tests in the same order, so a tap fits
    // what the cell shows. Change both together.
    const bool open = slot->SlotIsUnlock(), filled = open && slot->SlotHaveHero();
    const bool cooling = open && !filled && slot->SlotInTheCooling(), free = open && !filled && !cooling;
    const auto unit = filled ? Crystal::InSlot(*slot) : nullptr;
    // Such a slot shows no face, but does not look free either, and TapSlot ignores a tap on it.
    if (filled && !unit) LogInfo("Slot ", slot->GetPosID(), " holds ", slot->GetHeroKey(), ", which is lost");
    lockGo->SetActive(!open);
    // Other closed slots show the lock alone. The way to unlock is asked for only when its price
    // will be shown.
    const bool next = !open && Crystal::Store::JudgeSlotCanUnlock(slot->GetPosID());
    price->node().SetActive(next);
    if (next) price->Show(slot->UnlockWay().price);
    emptyGo->SetActive(free);
    timeGo->SetActive(cooling);
    face->node().SetActive(!!unit);
    if (unit) Crystal::ShowFace(*face, *unit);
    redPointGo->SetActive(free && IsDotLit(Crystal::kDot));
    // When the time is up the cell fills itself again, and shows as free once the slot no longer
    // reports cooling.
    if (cooling) countdown->StartCountDown(slot->Cooled(), {this, &CrystalSlotItem::SetInfo});
  }
  void PlayUnlock() { unlockEffect->Play(); }

 private:
  Field<Node> timeGo{"timeGo"};
  Field<typename Crystal::Face> face{"face"};
  Field<Node> emptyGo{"emptyGo"};
  Field<Node> lockGo{"lockGo"};
  Field<PriceCtrl> price{"price"};
  Field<Node> redPointGo{"redPointGo"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<UIParticleEffect> unlockEffect{"unlockEffect"};
};

// One of those whose levels the crystal lends.
template <class Crystal>
class CrystalBaselineItem : public Component {
 public:
  void SetData() {
    // The place number is set in the piece, not by a grid, so these cells change only when
    // CrystalView::Redraw goes through them.
    const auto unit = Crystal::InBaseline(posId);
    emptyGo->SetActive(!unit);
    face->node().SetActive(!!unit);
    if (unit) Crystal::ShowFace(*face, *unit);
  }

 private:
  Field<int32_t> posId{"posId", 0};  // from 1
  Field<Node> emptyGo{"emptyGo"};
  Field<typename Crystal::Face> face{"face"};
};

// A crystal with its baseline and its slots.
template <class Crystal>
class CrystalView : public Component {
 public:
  void Redraw() {
    // Data events redraw a view even when the other tab is selected, so hidden places are
    // included. Otherwise they would keep old faces.
    for (const auto& place : node().GetComponentsInChildren<CrystalBaselineItem<Crystal>>(Inactive::Include))
      place->SetData();
    hint->SetText(Crystal::Hint());
    slotSupergrid->SetInfoList(Crystal::Slots(), slotCellTemplate);
    intheSlotNumLabel->SetText(TextOf("crystalTips04", Crystal::FilledSlots(), Crystal::UnlockedSlots()));
  }
  void PlayUnlock(int32_t position) {
    for (const auto& cell : slotSupergrid->itemObjList()) {
      // A cast to a reference throws on a cell of another class, so this grid may hold only slot
      // cells of the same crystal.
      auto& item = dynamic_cast<CrystalSlotItem<Crystal>&>(*cell);
      // Compares the slot's own number, not the cell's index. If no cell holds that slot, no
      // effect plays.
      if (item.template Data<typename Crystal::Slot>()->GetPosID() == position) item.PlayUnlock();
    }
  }

  Field<UISuperGrid> slotSupergrid{"slotSupergrid"};

 private:
  Field<UILabel> hint{"hint"};
  Field<CrystalSlotItem<Crystal>> slotCellTemplate{"slotCellTemplate"};
  Field<UILabel> intheSlotNumLabel{"intheSlotNumLabel"};
};

const ComponentClass<CrystalSlotItem<HeroCrystal>> kHeroSlot("UIResonanceCrystalSlotItem");
const ComponentClass<CrystalSlotItem<ArtifactCrystal>, &UISuperGridItemCtrl::OnClick> kArtifactSlot(
    "UIResonanceArtifactSlotItem");
const ComponentClass<CrystalBaselineItem<HeroCrystal>> kHeroPlace("UIResonanceCrystalBaselineHeroItem");
const ComponentClass<CrystalBaselineItem<ArtifactCrystal>> kArtifactPlace(
    "UIResonanceArtifactBaselineArtifactItem");
const ComponentClass<CrystalView<HeroCrystal>> kHeroView("UIResonanceHeroMainPanel");
const ComponentClass<CrystalView<ArtifactCrystal>> kArtifactView("UIResonanceArtifactMainPanel");

// The crystals of heroes and of artifacts, a tab each. They lend the levels of the best ones to others.
class UIResonanceCrystalMainPanel : public PanelOf<panels::UIResonanceCrystalPanel> {
 public:
  UIResonanceCrystalMainPanel() { showMoney = manualShowMoney = true; }
  void OnOpen() override {
    heroView->slotSupergrid->SetItemCallbackAction(
        {this, [this](UISuperGridItemCtrl& cell) { TapSlot<HeroCrystal>(cell); }});
    artifactView->slotSupergrid->SetItemCallbackAction(
        {this, [this](UISuperGridItemCtrl& cell) { TapSlot<ArtifactCrystal>(cell); }});
    tabCtrl->OnTabSelected = {this, &UIResonanceCrystalMainPanel::OnTabSelected};
    // Set before SelectTab, because the panel may have been left on tab 1. A report of tab 0 then
    // finds no change and OnTabSelected sends no request of its own.
    tab_ = 0;
    tabCtrl->SelectTab(0);

    using Panel = UIResonanceCrystalMainPanel;
    Watch({EmDataType::ResonanceCrystalInit, EmDataType::ResonanceCrystalOperate,
           EmDataType::ResonanceCrystalBuySlot, EmDataType::HERO_DATA_LIST, EmDataType::ITEM_IN_SLOT},
          &Panel::RedrawHeroes);
    Watch({EmDataType::ResonanceArtifactInit, EmDataType::ResonanceArtifactOperate,
           EmDataType::ResonanceArtifactBuySlot},
          &Panel::RedrawArtifacts);
    // The handlers above redraw from the store and need no answer. These read the answer itself,
    // for the kind of operation or the slot that was bought.
    Listen(EmDataType::ResonanceCrystalOperate, &Panel::OnHeroOperated);
    Listen(EmDataType::ResonanceArtifactOperate, &Panel::OnArtifactOperated);
    Listen(EmDataType::ResonanceCrystalBuySlot, &Panel::OnHeroSlotBought);
    Listen(EmDataType::ResonanceArtifactBuySlot, &Panel::OnArtifactSlotBought);
    AskWith(&Panel::Request);
  }
  void OnResume() override {
    const auto item = MUtils::SplitToIntList(HeroCrystal::Store::GetCrystalConsTemplate()->item, "|");
    // The field is a list of numbers parted by bars, and the id stands at index 1. Without a
    // positive id the first money place is given the kind None, and diamonds still follow.
    const int32_t id = EntryAt(item, 1);  // it opens slots
    UIMoneyPanel::ShowMoneyCustom(*this, id > 0 ? EItemType::NormalItem : EItemType::None, id,
                                  EItemType::Diamond);
  }

  void OnClickHelp() { ShowHelp(tab_ == 0 ? HeroCrystal::kTexts.help : ArtifactCrystal::kTexts.help); }
  KXTask<> OnClickEmpty() {
    // Read before the question, so that a yes leads to the source that the question was about even
    // if the tab has changed meanwhile.
    const bool heroes = tab_ == 0;
    const auto asking =
        Ask(TextOf(heroes ? HeroCrystal::kTexts.baseline_missing : ArtifactCrystal::kTexts.baseline_missing));
    const bool agreed = co_await asking;
    if (agreed) heroes ? HeroCrystal::OpenBaselineSource() : ArtifactCrystal::OpenBaselineSource();
  }

 private:
  void OnTabSelected(int tab) {
    // exchange gives back the old tab, so a second tap on the same tab sends no request.
    if (std::exchange(tab_, tab) != tab) Request();
  }
  void Request() { tab_ == 0 ? HeroCrystal::Request() : ArtifactCrystal::Request(); }

  void RedrawHeroes() {
    firstSlotPoint->SetParent(&node());  // its cell may go with the old list
    heroView->Redraw();
    // Looked up after Redraw, when the cells belong to the new list. With no slots the marker is
    // hidden and stays under the panel.
    const auto first = heroView->slotSupergrid->GetItemObjectByDataIndex(0);
    firstSlotPoint->SetActive(!!first);
    if (first) firstSlotPoint->SetParent(&first->node());
    // Comes last, so that the zero offset counts from the final parent.
    firstSlotPoint->SetPosition({});
    HeroCrystal::Store::SlotsShown();
  }
  void RedrawArtifacts() {
    artifactView->Redraw();
    // The view is redrawn under either tab, but its slots count as shown only while the player is
    // on this one.
    if (tab_ == 1) ArtifactCrystal::Store::SlotsShown();
  }
  void OnHeroOperated(const Shared<GC_Crystal_Hero_Operate_Msg>& answer) {
    Tell<HeroCrystal>(answer->operateType);
  }
  void OnArtifactOperated(const Shared<GC_Artifact_Hero_Operate_Msg>& answer) {
    Tell<ArtifactCrystal>(answer->operateType);
  }
  void OnHeroSlotBought(const Shared<GC_Crystal_Buy_Pos_Msg>& answer) {
    heroView->PlayUnlock(answer->crystalPos);
  }
  void OnArtifactSlotBought(const Shared<GC_Artifact_Buy_Pos_Msg>& answer) {
    artifactView->PlayUnlock(answer->crystalPos);
  }
  template <class Crystal>
  CrystalView<Crystal>& View() {
    // The choice must be made at compile time: the two views are different types, and the unused
    // return would not compile.
    if constexpr (std::is_same_v<Crystal, HeroCrystal>) {
      return *heroView;
    } else {
      return *artifactView;
    }
  }
  template <class Crystal>
  void Tell(int32_t operation) {
    // An operation other than these three passes without a toast. The text for cleared cooling is
    // shared by both crystals.
    if (Operation{operation} == Operation::PutIn) Toast(Crystal::kTexts.put_in);
    if (Operation{operation} == Operation::TakeOut) Toast(Crystal::kTexts.taken_out);
    if (Operation{operation} == Operation::ClearCooling) Toast("crystalTips17");
  }

  template <class Crystal>
  void TapSlot(UISuperGridItemCtrl& cell) {
    const auto slot = cell.Data<typename Crystal::Slot>();
    if (!slot->SlotIsUnlock()) {
      if (!Crystal::Store::JudgeSlotCanUnlock(slot->GetPosID())) return Toast("crystalTips12");
      BuySlot<Crystal>(slot);
    } else if (slot->SlotHaveHero()) {
      if (Crystal::InSlot(*slot)) Crystal::OpenTakeOut(slot);
    } else if (slot->SlotInTheCooling()) {
      ClearCooling<Crystal>(slot);
    } else {
      // The first tap on a free slot puts out the dot, whether or not a unit is then put in. The
      // redraw is needed because the free cells read the dot only in SetInfo.
      Crystal::Store::HideFreeSlotDot();
      SetDot(Crystal::kDot, 0);
      View<Crystal>().Redraw();
      // Both arms need the same type, so the task from OnClickEmpty is cast to void and runs on
      // without being awaited.
      Crystal::BaselineIsFull() ? Crystal::OpenPutIn(slot) : static_cast<void>(OnClickEmpty());
    }
  }
  // The player pays what the question said, whatever has become cheaper or dearer meanwhile.
  template <class Crystal>
  KXTask<> BuySlot(Shared<typename Crystal::Slot> slot) {
    // A copy, taken before the question. The slot is passed by value too, so the coroutine keeps
    // it alive while it waits.
    const CrystalUnlockWay way = slot->UnlockWay();
    if (way.price.kind == 0) {
      LogError("The slot ", slot->GetPosID(), " has no price");
      co_return;
    }
    const auto asking = Ask(way.description);
    const bool agreed = co_await asking;
    // The slot may have opened while the question stood. The cost is checked last, so it is not
    // looked at after a no or for an open slot.
    if (agreed && !slot->SlotIsUnlock() && Cost(way.price).Check())
      Crystal::BuySlot(slot->GetPosID(), way.number);
  }
  template <class Crystal>
  KXTask<> ClearCooling(Shared<typename Crystal::Slot> slot) {
    // One price object serves the question and the later check, so both use the same sum even if
    // the clearing cost changes in between.
    const Cost price(EItemType::Diamond, 0, Crystal::ClearingCost());
    const auto asking = Ask(TextOf("crystalTips13"), price);
    const bool agreed = co_await asking;
    // The cooling may run out while the player thinks. Then nothing is sent and nothing need be
    // paid.
    if (!agreed || !slot->SlotInTheCooling() || !price.Check()) co_return;
    Crystal::Operate(Operation::ClearCooling, slot->GetPosID(), slot->GetHeroKey(), Crystal::GearMark());
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<CrystalView<HeroCrystal>> heroView{"resonanceHeroGo"};
  Field<CrystalView<ArtifactCrystal>> artifactView{"resonanceArtifactGo"};
  Field<Node> firstSlotPoint{"firstSlotPoint"};  // for the guide
  int tab_ = 0;
};
const PanelClass<UIResonanceCrystalMainPanel, &UIResonanceCrystalMainPanel::OnClickHelp,
                 &UIResonanceCrystalMainPanel::OnClickEmpty>
    kCrystalPanel(panels::UIResonanceCrystalPanel);
const PanelSample kCrystalSample(panels::UIResonanceCrystalPanel, {.player = "collector"});

}  // namespace
}  // namespace game::resonance
