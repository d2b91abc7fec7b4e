/*
 * Shows what a labyrinth cell offers and sends the player's choice to the server. Opening the
 * panel hides the groups, numbers the slots from 1 and starts Look, whose answer Show draws. A
 * charm or a hero is first marked by a tap and then confirmed with the sure button, which may have
 * to move the marker before Choose runs; goods skip the marking and order themselves through Buy.
 * Both ways end in Finish, which sends the number and either redraws the shop or closes the panel.
 * The routine in asking_ is shared by looking and finishing, so that taps can be ignored while one
 * of them waits.
 */
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/labyrinth/charm_card.h"
#include "features/labyrinth/rules.h"
#include "features/labyrinth/walk.h"
#include "features/shop/public/goods_cell.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEliteTranscriptBuffRewardPanel.h"
#include "panels/UIEliteTranscriptReward.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_list_cells.h"

namespace game::labyrinth {
namespace {

using Requests = EliteTranscriptCGMessage;

// An offer of a cell's shop; `onBuy` orders it.
class UIEliteTranscriptShopItemDetail : public shop::UIShopItemDetail {
 public:
  // Gets the slot's number, counted from 1, which Finish sends as the choice.
  Callback<int32_t> onBuy;

  // The player has to go there first.
  void Lock(bool locked) {
    locked_ = locked;
    // Reads the goods from the slot's data, so the slot must be filled before it is locked or
    // unlocked. Being in reach is not enough: with a GetCanBuyNum of 0 the button stays off as
    // well.
    buyBtn->node().GetComponent<UIButton3>()->SetIsEnabled(!locked && Data<ShopData>()->GetCanBuyNum() != 0);
  }
  void OnButtonClick() { StartRoutine(Buy()); }

 private:
  Routine Buy() {
    if (locked_) co_return Toast("lab_shop_far");
    const auto offer = Data<ShopData>();
    if (!CheckOne()) co_return;
    const auto asking = Ask(BuyQuestion(offer->Goods()), offer->CostOf(1));
    const bool agreed = co_await asking;
    // Reached after a yes; any other answer ends the routine with nothing ordered.
    if (agreed) onBuy(nDataIndex);
  }

  bool locked_ = false;
};

// A hero for hire, with a look at what he can do.
class UiEliteTranscriptHeroListItem : public HeroListItemCtrl {
 public:
  void OnClickCheckHeroInfoBtn() { ShowHeroCard(data); }
};

// What a cell offers to choose from: a charm, a hero for hire, or goods.
class UIEliteTranscriptReward : public PanelOf<panels::UIEliteTranscriptReward> {
 public:
  void OnOpen(Shared<GridData> cell) override {
    // The panel may open for another cell while a routine for the last one still waits, and that
    // answer would be drawn over the new cell.
    StopRoutines();
    cell_ = cell;
    chosen_ = 0;
    title->SetText(TextOf(cell->gridNameKey));
    for (Node* group : {&*charms, &*heroes, &*goods}) group->SetActive(false);
    // Numbers start at 1, because 0 in chosen_ and in selectIndex means that nothing is chosen.
    // The first slot gets 1, the second 2, and so on.
    for (int32_t i = 0; const auto& slot : charmSlots) Prepare(*slot, ++i);
    for (int32_t i = 0; const auto& slot : heroSlots) Prepare(*slot, ++i);
    for (int32_t i = 0; const auto& slot : shopItems) {
      slot->nDataIndex = ++i;
      slot->onBuy = {this, &UIEliteTranscriptReward::Buy};
    }
    sureBtn->node().SetActive(false);
    asking_ = StartRoutine(Look());
  }

  void OnClickSureBtn() {
    // One request at a time: while Look or Finish waits for its answer, the tap does nothing.
    if (asking_ && !asking_->Done()) return;
    const auto cell = cell_;
    // Goods have buttons of their own, so at a shop this one just sends the marker there. Show
    // offers it when the shop is the next cell.
    if (EventOf(*cell) == Event::Shop) {
      ClosePanel();
      return ScreenSlot<Walk>::Call(&Walk::WalkInto, cell);
    }
    if (chosen_ == 0) return Toast("lampTips76");
    // An offer is taken on its own cell. If the marker is not there yet, it steps first, and
    // Choose runs once it has arrived.
    if (Run::IsCurGrid(*cell)) return Choose();
    ScreenSlot<Walk>::Call(&Walk::StepOnto, cell, Callback<>(&Scope(), [this] { Choose(); }));
  }

 private:
  void Prepare(UISuperGridItemCtrl& slot, int32_t number) {
    slot.nDataIndex = number;
    slot.SetCallbackAction({this, &UIEliteTranscriptReward::OnClickItem});
  }

  // At a camp, the question names the player's first hero.
  Routine Look() {
    const auto first = HeroQueries::GetHeroDataByIndex(0);
    // The key goes along for a camp, and only if there is a first hero; otherwise the parameter
    // stays empty.
    const std::string param = EventOf(*cell_) == Event::Camp && first ? Join(first->Key()) : "";
    const auto asking = Send<GC_Show_Lattice_Info_Msg>(Requests::CG_Show_Lattice_Info, PosOf(*cell_), param);
    const auto info = co_await asking;
    // Without an answer the panel stays as OnOpen left it, with its groups and its button hidden.
    if (info) Show(*info->lampTypeInfo);
  }

  // Draws the whole offer from one answer. It runs after Look and again after a purchase, so it
  // has to set everything anew, including what an earlier call showed or hid.
  void Show(const LampTypeInfoBean& offer) {
    const Event event = EventOf(*cell_);
    charms->SetActive(event == Event::Charm);
    heroes->SetActive(event == Event::Camp);
    goods->SetActive(event == Event::Shop);
    const LampSelectBean& select = *offer.selectInfo;
    std::vector<Shared<BuffData>> buffs;
    for (const int32_t id : ItemsOf(select.buffIds)) {
      buffs.push_back(MakeShared<BuffData>());
      buffs.back()->id = id;
    }
    HeroList hired;
    for (const auto& record : ItemsOf(select.heroDetailedList)) hired.push_back(MakeShared<HeroData>(record));
    Fill(charmSlots, buffs);
    Fill(heroSlots, hired);
    Fill(shopItems, Run::InitShopDatas(ItemsOf(offer.countInfo)));

    const Reach reach = ReachOf(*cell_);
    const bool in_reach = reach == Reach::Here || reach == Reach::Next;
    const bool is_shop = event == Event::Shop;
    // Comes after Fill, which decides which slots are active; a slot left without goods has
    // nothing for Lock to read. Goods can be looked at from afar but bought only on the cell
    // itself.
    for (const auto& slot : shopItems) {
      if (slot->node().IsActive()) slot->Lock(reach != Reach::Here);
    }
    // The choice is closed once one was made, or while the cell is out of reach. With a
    // selectIndex of 2 the second slot is marked, further taps change nothing and the sure button
    // is hidden.
    decided_ = select.selectIndex > 0 || !in_reach;
    Mark(select.selectIndex);
    const Words words = WordsFor(event, reach);
    // A shop has its own words for being too far away, chosen in WordsFor; the other events share
    // one text.
    hint->SetText(TextOf(is_shop || in_reach ? words.hint : "lab_too_far"));
    sureBtn->label->SetText(TextOf(words.button));
    // At a shop, the button only walks there: each of the goods has a button of its own to buy it.
    sureBtn->node().SetActive(is_shop ? reach == Reach::Next : !decided_);
  }

  struct Words {
    std::string_view hint, button;
  };
  static Words WordsFor(Event event, Reach reach) {
    if (event == Event::Charm) return {"lampTips39", "Bag_button_sure"};
    if (event == Event::Camp) return {"lampTips42", "lampTips41"};
    return {reach == Reach::Here ? "lampTips40" : "lab_shop_far", "lampTips34"};
  }

  template <class Slots, class List>
  static void Fill(const Slots& slots, const List& entries) {
    // Slots beyond the entries are hidden, and entries beyond the slots are not shown. With three
    // slots and two entries, the third slot goes dark.
    for (size_t i = 0; i < slots.size(); ++i) {
      slots[i]->node().SetActive(i < entries.size());
      // Kept across Show and put back, so that the slot still has the number from OnOpen whatever
      // Show does to it. Taps, marks and requests all rely on it.
      const int number = slots[i]->nDataIndex;
      if (i < entries.size()) slots[i]->Show(entries[i]);
      slots[i]->nDataIndex = number;
    }
  }

  void OnClickItem(UISuperGridItemCtrl& cell) {
    if (!decided_) Mark(cell.nDataIndex);
  }
  // A number of 0 clears the marks, since no slot has it.
  void Mark(int32_t number) {
    chosen_ = number;
    for (const auto& slot : charmSlots) slot->SetSelectedState(slot->nDataIndex == number);
    for (const auto& slot : heroSlots) slot->SetSelectedState(slot->nDataIndex == number);
  }

  void Choose() { asking_ = StartRoutine(Finish(chosen_)); }
  void Buy(int32_t number) {
    // A second tap on a button to buy is dropped while the first order, or the look at the cell,
    // still waits.
    if (!asking_ || asking_->Done()) asking_ = StartRoutine(Finish(number));
  }

  Routine Finish(int32_t number) {
    const auto asking =
        Send<GC_Finish_Lattice_Info_Msg>(Requests::CG_Finish_Lattice_Info, PosOf(*cell_), Join(number));
    const auto finished = co_await asking;
    // Without an answer the panel stays open with its choice, and the player may try again.
    if (!finished) co_return;
    const LampTypeInfoBean& result = *finished->lampTypeInfo;
    // A shop stays open for further purchases, drawn again from the stock in the answer.
    if (EventOf(*cell_) == Event::Shop) co_return Show(result);
    ClosePanel();
    if (EventOf(*cell_) == Event::Charm) {
      Requests::CG_Get_Layer_Function_Info(kCharms, true);
      // Numbers count from 1 but the list from 0: choice 2 is entry 1.
      co_return Open(panels::UIEliteTranscriptBuffRewardPanel,
                     EntryAt(ItemsOf(result.selectInfo->buffIds), number - 1));
    }
    Requests::CG_Get_Layer_Function_Info(kHeroes, true);
    const auto hired = EntryAt(ItemsOf(result.selectInfo->heroDetailedList), number - 1);
    // The hero or his row may be missing; the toast then goes without a name.
    const auto row = hired ? HeroTemplateVODataCenter::GetTemplateVO(hired->heroId, true) : nullptr;
    Toast("lampTips64", row ? TextOf(row->nameType) : "");
  }

  Field<UILabel> title{"title"}, hint{"hint"};
  Field<Node> charms{"charms"}, heroes{"heroes"}, goods{"goods"};
  Field<std::vector<Ref<UIEquipmentHouseItem>>> charmSlots{"charmSlots"};
  Field<std::vector<Ref<UiEliteTranscriptHeroListItem>>> heroSlots{"heroSlots"};
  Field<std::vector<Ref<UIEliteTranscriptShopItemDetail>>> shopItems{"shopItems"};
  Field<UIButton3> sureBtn{"sureBtn"};
  Shared<GridData> cell_;
  // The last request begun, for the look or the choice; null before the first.
  Shared<RoutineRun> asking_;
  int32_t chosen_ = 0;  // from 1
  // Taps on charms and heroes no longer move the mark.
  bool decided_ = false;
};

const ComponentClass<UIEliteTranscriptShopItemDetail, &UIEliteTranscriptShopItemDetail::OnButtonClick>
    kGoodsClass;
const ComponentClass<UiEliteTranscriptHeroListItem, &UiEliteTranscriptHeroListItem::OnClickCheckHeroInfoBtn>
    kHeroClass;
const PanelClass<UIEliteTranscriptReward, &UIEliteTranscriptReward::OnClickSureBtn> kOfferPanel(
    panels::UIEliteTranscriptReward);
// FirstCell reads the run's data, so AskForRun has to come before the arguments are made.
const PanelSample kOfferSample(panels::UIEliteTranscriptReward,
                               {.player = "veteran", .before = AskForRun, .args = [] {
                                  return Args{FirstCell(Event::Camp)};
                                }});

}  // namespace
}  // namespace game::labyrinth
