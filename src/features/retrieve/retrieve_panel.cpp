/*
 * Runs the retrieve screen: the tabs, the list, the places for chosen things, what comes back and
 * the price. entries_ holds what the page offers and chosen_ some of the same shared entries.
 * Clicks change the choice through Choose and then call Redraw; a new tab or changed data goes
 * through Rebuild, which makes new entries and carries the choice over by key. OnDoBtnClick asks
 * the player, checks that nothing has changed while the question stood, and calls Begin, which
 * sends a reset or rebirth straight to the server and opens the result dialog for the other pages.
 */
#include <algorithm>

#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/formation/lineup_guards.h"
#include "data/help.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_rebirth.h"
#include "data/heroes/hero_updates.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/resonance/resonance_crystal.h"
#include "data/retrieve/retrieve_data_center.h"
#include "data/retrieve/returns.h"
#include "data/role/hero_room.h"
#include "data/role/role_data_center.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroRebirthClearCD.h"
#include "data_types/HeroRebirthResult.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/ResonanceCrystalOperate.h"
#include "engine/ui/localize.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/retrieve/cells.h"
#include "features/retrieve/rebirth_cooldown.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CombineShopPanel.h"
#include "panels/RetrievePanel.h"
#include "panels/UIEquipListPanel.h"
#include "panels/UIRetrieveResultPanel.h"
#include "shell/ask.h"
#include "shell/pop_tips.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/retrieve.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/money/money_bar.h"

namespace game::retrieve {
namespace {

constexpr int32_t kAltarShop = 9;

// Gives back what was put into heroes and gear.
class UIRetrievePanel : public PanelOf<panels::RetrievePanel> {
 public:
  UIRetrievePanel() { showMoney = manualShowMoney = true; }
  void OnResume() override { ShowMoney(); }
  void OnOpen(int32_t page) override {
    using Panel = UIRetrievePanel;
    // The handlers are set before SelectTab below, because the first selection is what fills the
    // panel.
    tabCtrl->OnTabSelected = {this, &Panel::OnTabSelectedFunc};
    tabCtrlCamp->OnTabSelected = {this, &Panel::OnCampTypeSelect};
    heroGrid->SetItemCallbackAction({this, &Panel::OnItemClicked});
    pieceGrid->SetItemCallbackAction({this, &Panel::OnItemClicked});
    for (UIRetrieveItem* slot : Slots()) slot->removed = {this, &Panel::Remove};
    // No page has this value, so the first selection counts as a change. With RT_Reset left in
    // place, OnTabSelectedFunc would return at once for tab 0 and the panel would stay empty.
    page_ = RetrieveType{-1};
    // An argument outside 0 to 6 opens the first page.
    tabCtrl->SelectTab(page >= 0 && page < kPages ? page : 0);
    Watch(
        {EmDataType::HERO_DATA_LIST, EmDataType::EQUIP_IN_SLOT, EmDataType::ORNAMENT_IN_SLOT,
         EmDataType::ResonanceCrystalOperate, EmDataType::HeroRebirthResult, EmDataType::HeroRebirthClearCD},
        &Panel::Rebuild, WhileCovered::Rests);
  }
  void OnClose() override {
    // This also clears the selection that HeroRebirthControl was told of.
    Choose({});
    RetrieveDataCenter::ReleaseSplitList();
  }

  void OnHelpClick() { ShowHelp(page().help); }
  void OnJumpClick() {
    // The same test as in Rebuild, which writes the name on this button.
    if (page_ == RetrieveType::SplitEquipment) return Open(panels::UIEquipListPanel);
    Open(panels::CombineShopPanel, kAltarShop);
  }
  void OnAddBtnClick() {
    // Gets the entries of all camps, so it can also choose heroes whom the camp tab hides at the
    // moment.
    const Entries chosen = ChooseForPlayer(page_, entries_);
    // When nothing fits, the present choice stays as it is.
    if (chosen.empty()) return MUtils::ShowNoticeWithoutCancel(TextOf(page().nothing_to_fill));
    Choose(chosen);
    Redraw();
  }

  KXTask<> OnDoBtnClick() {
    // A copy to hold against chosen_ after the question, since Rebuild may replace the choice
    // while the player is thinking.
    const Entries chosen = chosen_;
    if (chosen.empty()) {
      Toast(page().choose_first);
      co_return;
    }
    std::optional<Cost> price;  // other pages show theirs in the next dialog
    // This page has a limit of 1, so the first entry is the whole choice.
    if (page_ == RetrieveType::RT_Reset) price = Cost(EItemType::Diamond, 0, page().diamonds(*chosen[0]));
    if (price && !price->Check()) co_return;
    if (const std::string question = Question(); !question.empty()) {
      const auto asking = Ask(question, price);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // The entries date from the last Rebuild, so both tests go back to the live data. IsAsShown
    // comes first, as the obstacle has nothing to say about a hero who is gone.
    const auto as_shown = [this](const Entry& entry) {
      return IsAsShown(*entry) && page().obstacle(*entry).empty();
    };
    // Compared by key: a Rebuild during the question puts new entries for the same things into
    // chosen_, and their pointers would differ although nothing has changed.
    const bool is_unchanged =
        std::ranges::equal(chosen, chosen_, {}, KeyOf, KeyOf) && std::ranges::all_of(chosen, as_shown);
    is_unchanged ? Begin() : Toast("Retrieve_Changed");
  }

  KXTask<> ClearCooldown(bool by_item) {
    const Cost price = RebirthCooldown::Price(by_item);
    if (!price.Check()) co_return;
    const auto asking = Ask(TextOf("heroRebirth5"), price);
    const bool agreed = co_await asking;
    const Cost now = RebirthCooldown::Price(by_item);  // it may have fallen meanwhile
    // The price agreed to is the ceiling. If 50 was shown and it is 40 now, 40 is sent; if it is
    // 60 now, nothing is. Below 1 there is no wait left to end.
    if (!agreed || now.count < 1 || now.count > price.count) co_return;
    constexpr int32_t kByDiamonds = 1, kByItem = 2;
    HeronewCGMessage::CG_Hero_Retrieve_Clear_Time(by_item ? kByItem : kByDiamonds,
                                                  static_cast<int32_t>(now.count), true);
  }

 private:
  static int64_t KeyOf(const Entry& entry) { return entry->key; }
  const Page& page() const { return PageOf(page_); }
  // Inactive places are included, because ShowSlots switches some off and must find them again on
  // a page with a higher limit.
  std::vector<UIRetrieveItem*> Slots() const {
    return useList->GetComponentsInChildren<UIRetrieveItem>(Inactive::Include);
  }

  void OnTabSelectedFunc(int tab) {
    // page_ takes the new value before the comparison, so everything below already works with the
    // new page. Selecting the same tab again does nothing.
    if (std::exchange(page_, RetrieveType{tab}) == RetrieveType{tab}) return;
    // Has to come before Rebuild, which would otherwise carry over whatever the new page offers as
    // well, such as a hero chosen for a reset who can also be given up.
    Choose({});
    title->SetText(TextOf(page().title));
    hint->SetText(TextOf(page().hint));
    actionName->SetText(TextOf(page().action));
    for (const auto& note : {Ref(noHeroes), Ref(noPieces)}) {
      note->key = std::string(page().none);
      note->OnLocalize();
    }
    autoButton->SetActive(page().fills);
    campRow->SetActive(page().HoldsHeroes());
    heroPage->SetActive(page().HoldsHeroes());
    piecePage->SetActive(!page().HoldsHeroes());
    ShowMoney();
    heroGrid->ResetPosition();
    pieceGrid->ResetPosition();
    // Set before SelectTab, so that OnCampTypeSelect finds no change and doesn't draw the new page
    // with the entries of the old one. Rebuild then draws once.
    camp_ = 0;
    tabCtrlCamp->SelectTab(0);
    Rebuild();
  }
  void OnCampTypeSelect(int camp) {
    if (std::exchange(camp_, camp) != camp) Redraw();
  }
  // Beside silver and diamonds, what the page gives or takes.
  void ShowMoney() {
    const auto rebirth = HeroRebirthControl::GetCons();
    // The row of grade 1 tells which item to show, whatever the grades of the listed pieces are.
    const auto resolved = ResolveTemplateVODataCenter::GetTemplateVO(1, true);
    switch (page_) {
      case RetrieveType::RT_Rebirth:
        return UIMoneyPanel::ShowMoney(*this, EItemType{rebirth->consumeType}, rebirth->consumeId);
      case RetrieveType::SplitEquipment:
        return UIMoneyPanel::ShowMoney(*this, EItemType{resolved->equipResolveItemType},
                                       resolved->equipResolveItemID);
      case RetrieveType::RT_Reset:
      case RetrieveType::RT_Retrieve:
        return UIMoneyPanel::ShowMoney(*this, EItemType::NormalItem,
                                       StaticDataCenter::GetConstVO()->altarSellID);
      default: return UIMoneyPanel::ShowMoney(*this);
    }
  }

  // Whatever has changed: a choice that the list would refuse now is gone.
  void Rebuild() {
    const bool gear = page_ == RetrieveType::SplitEquipment;
    jumpName->SetText(TextOf(gear ? "Retrieve_MyGear" : "Retrieve_AltarShop"));
    // Splitting equipment always has the jump, pages of heroes only once the altar shop is open,
    // and the two pages that renew gear never.
    jumpButton->SetActive(
        gear || (page().HoldsHeroes() && RoleDataCenter::IsFunctionOpened(EmFunctionID::AltarShop)));
    entries_ = page().candidates();
    for (const Entry& entry : entries_) {
      // A thing with an obstacle stays in the list, greyed and with a word that says where it is
      // needed, instead of vanishing without a reason.
      const std::string_view obstacle = page().obstacle(*entry);
      entry->isGrey = !obstacle.empty();
      entry->neededFor = WordFor(obstacle);
    }
    // Stable, so the order of the page survives among the things that may go and among the grey
    // ones behind them.
    std::ranges::stable_sort(entries_, {}, [](const Entry& entry) { return entry->isGrey; });
    Entries chosen;
    for (const Entry& old : chosen_) {
      // Searched by key, since candidates() has just made new entries and the old pointers are in
      // none of them. What the page no longer offers falls out of the choice.
      const Entry entry = FirstWhere(entries_, [&](const Entry& each) { return each->key == old->key; });
      if (entry && page().obstacle(*entry).empty()) chosen.push_back(entry);
    }
    Choose(std::move(chosen));
    Redraw();
  }
  // Camp 0 means no filter. Gear is not filtered at all, because its sortValue is a refine level.
  Entries Listed() const {
    return camp_ == 0 || !page().HoldsHeroes()
               ? entries_
               : Where(entries_, [this](const Entry& entry) { return entry->sortValue == camp_; });
  }

  void OnItemClicked(UISuperGridItemCtrl& cell) {
    const auto entry = cell.Data<ItemInfo>();
    // Works because the cells and chosen_ share the same entries. It stands before the test of the
    // cooldown, so a hero can be taken out even during the wait.
    if (Contains(chosen_, entry)) return Remove(entry);
    if (page_ == RetrieveType::RT_Rebirth && cooldown->Runs()) return Toast("heroRebirth20");
    if (const std::string why = WhyNot(page_, *entry, chosen_, Listed()); !why.empty())
      return UIPopTipsManager::PopText(why);
    // With a limit of 1 the new thing replaces the old one, which is why WhyNot doesn't count
    // places on such a page.
    Entries chosen = page().limit == 1 ? Entries() : chosen_;
    chosen.push_back(entry);
    Choose(std::move(chosen));
    Redraw();
  }
  // The entry may be a place's own item_, which Redraw can replace, so it is not to be used after
  // that call.
  void Remove(const Entry& entry) {
    Entries chosen = chosen_;
    std::erase(chosen, entry);
    Choose(std::move(chosen));
    Redraw();
  }
  // Each change of chosen_ goes through here, so that HeroRebirthControl always knows the same
  // selection; on other pages it is told of an empty one. Drawing is left to the caller.
  void Choose(Entries chosen) {
    chosen_ = std::move(chosen);
    HeroRebirthControl::Select(page_ == RetrieveType::RT_Rebirth ? chosen_ : Entries());
  }

  void Redraw() {
    const Entries listed = Listed();
    for (const Entry& entry : entries_) entry->isCheck = Contains(chosen_, entry);
    if (page().HoldsHeroes()) {
      heroGrid->SetInfoList(listed, heroItem);
      heroCountLbl->SetText(TextOf("Retrieve_Listed", listed.size(), HeroQueries::GetHeroDataCount()));
    } else {
      pieceGrid->SetInfoList(listed, pieceItem);
    }
    ShowSlots();
    ShowReturns();
    ShowCost();
  }
  void ShowSlots() {
    size_t index = 0;
    for (UIRetrieveItem* slot : Slots()) {
      // Places up to the limit are shown, filled or not: with a limit of 6 and two chosen, two
      // hold a thing and four are empty. On a page with a limit of 1 the others disappear.
      slot->node().SetActive(static_cast<int32_t>(index) < page().limit);
      slot->SetBaseData(index < chosen_.size() ? chosen_[index] : nullptr);
      ++index;
    }
  }
  // Other pages show it in the next dialog, as the server counts it.
  void ShowReturns() {
    // Key 0 stands for nobody. Both pages with returns here take one hero at a time, so the first
    // is enough.
    const int64_t key = chosen_.empty() ? 0 : chosen_[0]->key;
    AwardList returns;
    if (key != 0 && page_ == RetrieveType::RT_Reset) returns = ReturnsOfReset(key);
    if (key != 0 && page_ == RetrieveType::RT_Rebirth) returns = ReturnsOfRebirth(key);
    // The list stays null on the other pages and without a choice, so it is tested before each
    // use.
    if (returns) AddOtherGear(returns, key);
    returnRoot->SetActive(returns && !returns->empty());
    // Shown only while nothing is chosen. A choice without returns to show leaves both this and
    // the returns hidden.
    waiting->SetActive(!returnRoot->IsActive() && chosen_.empty());
    if (returns) resetGainGrid->ShowAwards(returns);
  }
  // Gear that is made for a class, and ornaments.
  static void AddOtherGear(const AwardList& returns, int64_t hero) {
    for (const auto& piece : EquipmentParts(*HeroQueries::GetHeroDataByKey(hero)).GetHeroWearsEquipments()) {
      returns->push_back(MakeRewardData({EItemType::EquipmentType, piece->Conf.confID, 1}));
      // Camp and level go into one text with a bar between them: camp 2 at level 5 gives 2|5.
      returns->back()->param = Join(piece->GetData().equipCamp, "|", piece->GetLevel());
    }
    for (const auto& piece : OrnamentDataCenter::GetOrnamentsOnHero(hero)) {
      if (piece)
        returns->push_back(MakeRewardData({EItemType::ornaments, piece->ornamentsTempVO->ornamentsID, 1}));
    }
  }
  void ShowCost() {
    const bool waits = page_ == RetrieveType::RT_Rebirth && cooldown->Runs();
    // Pages without a price have no diamonds function, so the pointer is tested before the call
    // below.
    const bool costs = page().diamonds && !chosen_.empty();
    price->node().SetActive(costs);
    // Each page with a price has a limit of 1, so the price of the first entry is the whole price.
    if (costs) price->Show({EItemType::Diamond, 0, page().diamonds(*chosen_[0])});
    doButton->SetActive(!waits);
    cooldown->node().SetActive(waits);
    // Each Redraw during the wait starts the countdown anew from the time really left. When it
    // ends, Redraw comes here again, finds that it no longer runs and brings doButton back.
    if (waits) cooldown->Begin({this, &UIRetrievePanel::Redraw});
    hint->SetText(TextOf(waits ? "heroRebirth3" : page().hint));
  }

  // What the player may not have thought of: a team that defends would be left empty, or the heroes who set
  // the crystal's level would be weaker.
  std::string_view Warning() const {
    const bool gone = page_ == RetrieveType::RT_Retrieve || page_ == RetrieveType::RT_Rebirth;
    // Comes before the test of the crystal, so if both apply the player reads about the
    // stronghold.
    if (gone && CrossAllianceDataCenter::IsLostStronghold(chosen_)) return "crossAlliance101";
    // The three pages of gear end here; on all four pages of heroes a hero's level is at stake.
    if (!gone && page_ != RetrieveType::RT_Reset && page_ != RetrieveType::RenewHero) return "";
    const auto keys = ChosenHeroKeys(chosen_);
    return std::ranges::any_of(keys, ResonanceCrystalDataCenter::JudgeIsBaselineHero) ? "crystalTips22" : "";
  }
  // A reset and a rebirth have no further dialog that asks, and tells whose team is weakened.
  std::string Question() const {
    const std::string_view warning = Warning();
    // The other pages bring only the warning, since their result dialog has a question and a
    // confirm button of its own.
    if (page_ != RetrieveType::RT_Reset && page_ != RetrieveType::RT_Rebirth) return TextOf(warning);
    const std::string_view usual =
        page_ == RetrieveType::RT_Reset ? "Retrieve_ResetAsk" : "Retrieve_RebirthAsk";
    // A warning takes the place of the usual question, so the player answers one dialog, not two.
    return TellWhoFights(ChosenHeroKeys(chosen_), TextOf(warning.empty() ? usual : warning));
  }
  // Needs a choice that is not empty, which OnDoBtnClick has checked.
  void Begin() {
    const int64_t key = chosen_[0]->key;
    if (page_ == RetrieveType::RT_Reset) return HeronewCGMessage::CG_Hero_reset(key, true);
    if (page_ == RetrieveType::RT_Rebirth) return BeginRebirth(HeroQueries::GetHeroDataByKey(key));
    // A list of its own, so a later Choose in this panel doesn't change what the dialog was opened
    // with. The entries in it are still shared.
    const auto list = MakeShared<List<Entry>>();
    list->assign(chosen_.begin(), chosen_.end());
    // -1 means no price, and the dialog then shows none.
    const int32_t diamonds = page().diamonds ? page().diamonds(*chosen_[0]) : -1;
    Open(panels::UIRetrieveResultPanel, TextOf(page().question), page().operation, page().things, list,
         diamonds);
  }
  void BeginRebirth(const Shared<HeroData>& hero) {
    const auto row = HeroRebirthControl::GetTemplate(hero);
    if (!row) return LogError("No rebirth for the hero ", hero->heroTmpl->heroID);
    // The rebirth yields heroNum heroes, so there must be room for them before the message goes
    // out.
    if (!CheckHeroRoom(row->heroNum)) return;
    // The rewards show them all together.
    HeronewCGMessage::CG_Hero_Retrieve(hero->Key(), row->id, true, HeroUpdates::ExpectHeroes(row->heroNum));
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UITabCtrl> tabCtrlCamp{"tabCtrlCamp"};
  Field<UILabel> title{"title"};
  Field<UILabel> hint{"hint"};
  Field<Node> campRow{"campRow"};
  Field<UILabel> heroCountLbl{"heroCountLbl"};
  Field<Node> heroPage{"heroPage"};
  Field<UISuperGrid> heroGrid{"heroGrid"};
  Field<UIChooseHeroItem> heroItem{"heroItem"};
  Field<UILocalize> noHeroes{"noHeroes"};
  Field<Node> piecePage{"piecePage"};
  Field<UISuperGrid> pieceGrid{"pieceGrid"};
  Field<UIChooseEquipItem> pieceItem{"pieceItem"};
  Field<UILocalize> noPieces{"noPieces"};
  Field<Node> useList{"useList"};
  Field<Node> returnRoot{"returnRoot"};
  Field<Node> waiting{"waiting"};  // what stands there until something is chosen
  Field<AwardGridCtrl> resetGainGrid{"resetGainGrid"};
  Field<PriceCtrl> price{"price"};
  Field<Node> doButton{"doButton"};
  Field<UILabel> actionName{"actionName"};
  Field<Node> autoButton{"autoButton"};
  Field<Node> jumpButton{"jumpButton"};
  Field<UILabel> jumpName{"jumpName"};
  Field<RebirthCooldown> cooldown{"cooldown"};
  RetrieveType page_ = RetrieveType::RT_Reset;
  int32_t camp_ = 0;
  Entries entries_;  // all that the page offers
  // After each Rebuild these are the same pointers as in entries_, which Contains relies on when
  // Redraw marks the chosen ones.
  Entries chosen_;   // some of them
};
const PanelClass<UIRetrievePanel, &UIRetrievePanel::OnHelpClick, &UIRetrievePanel::OnJumpClick,
                 &UIRetrievePanel::OnAddBtnClick, &UIRetrievePanel::OnDoBtnClick,
                 &UIRetrievePanel::ClearCooldown>
    kRetrievePanel(panels::RetrievePanel);
const PanelSample kRetrieveSample(panels::RetrievePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::retrieve
