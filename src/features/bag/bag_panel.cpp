/*
 * Shows the player's belongings in one grid behind tabs, and lets the player look at an entry or
 * sell several items at once. The tab, the gear filter and isSellMode_ decide in Shown which list
 * is built. Filters, mode switches and watched changes of data lead to Fill, which reloads the
 * grid, restores the choice and the picks, and ends in ShowDetail, where the nodes around the grid
 * are shown or hidden. Tabs with a BagPage of their own skip Fill and go straight to ShowDetail.
 * The picks are flags in the grid's item infos, so they have to be read before the list is
 * replaced.
 */
#include <algorithm>

#include "core/numbers.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/bag_dots.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/lists.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/role/role_data_center.h"
#include "data/skins/skin_data_center.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "data_types/HeroMaterialUpdate.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PantheonDataUpdate.h"
#include "data_types/SkinFragmentUpdate.h"
#include "enums/functions.h"
#include "features/bag/item_detail.h"
#include "features/bag/public/bag_page.h"
#include "features/bag/use_rules.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BagPanel.h"
#include "panels/ItemRecruitPanel.h"
#include "protocol/bag_info.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/bag_filters.h"
#include "widgets/items/bag_item.h"

namespace game::bag {
namespace {

using Entries = std::vector<Shared<Record>>;

template <class List>
void Append(Entries& entries, const List& more) {
  entries.insert(entries.end(), more.begin(), more.end());
}

// The material heroes stand among the items, at their place in the table's order.
Entries Items() {
  const auto& items = BagDataCenter::GetItemsInBag();
  const int32_t place = HeroMaterialControl::GetSortID();
  Entries before, after;
  // An item with the same sort id as the material heroes goes before them: with place 50, the ids
  // 40, 50 and 60 become 40, 50, the heroes, 60. Each part keeps the order of the bag.
  for (const auto& item : items) (item->GetSortID() <= place ? before : after).push_back(item);
  Append(before, HeroMaterialControl::HeroMaterialList());
  Append(before, after);
  return before;
}

Entries ItemsToSell() {
  // Items without a template are left out, which lets PriceOf read the template of a picked item
  // unchecked.
  const auto items = Where(BagDataCenter::GetItemsInBag(), [](const auto& item) {
    return item->itemTemplateVO && item->itemTemplateVO->isSale != 0;
  });
  return {items.begin(), items.end()};
}

// The equipment that nobody wears, of one grade or, with 0, of all.
Entries Gear(int32_t grade) {
  auto pieces = BagDataCenter::GetEquipsNotInHero();
  if (grade != 0)
    std::erase_if(pieces, [=](const auto& piece) { return piece->equipTemplateVO->grade != grade; });
  // Pieces with the same equipID keep the order in which they came. Filter and sort both need
  // every piece to have its template.
  std::ranges::stable_sort(pieces, {}, [](const auto& piece) { return piece->equipTemplateVO->equipID; });
  return {pieces.begin(), pieces.end()};
}

// What can be composed comes first.
Entries Fragments() {
  auto artifacts = ArtifactDataCenter::GetArtifactDebrisData();
  std::ranges::stable_sort(artifacts, ArtifactDebrisData::SortArtifactDebris);
  HeroDebrisList heroes = HeroFragments::GetHeroDebrisData();
  // Highest star first, then the larger count, then the higher id. A stack without a template
  // counts as star 0.
  std::ranges::stable_sort(heroes, std::greater(), [](const auto& stack) {
    const HeroFragmentMsgBean& record = *stack->heroDebrisServerData;
    return std::tuple(stack->heroDebrisTmpl ? stack->heroDebrisTmpl->star : 0, record.count,
                      record.heroFragmentId);
  });
  // Being stable, the partitions keep the order just sorted within both parts. Each returns the
  // part that cannot be composed, so the front part ends where that one begins.
  const auto other_artifacts =
      std::ranges::stable_partition(artifacts, [](const auto& stack) { return stack->canCompound; });
  const auto other_heroes =
      std::ranges::stable_partition(heroes, [](const auto& stack) { return stack->couldCompound; });
  Entries entries;
  Append(entries, std::ranges::subrange(artifacts.begin(), other_artifacts.begin()));
  Append(entries, std::ranges::subrange(heroes.begin(), other_heroes.begin()));
  Append(entries, other_artifacts);
  Append(entries, other_heroes);
  // Skin fragments come last, in the order they are given, whether or not they can be composed.
  Append(entries, SkinDataCenter::GetAllSkinFragment());
  return entries;
}

Entries StatueParts() {
  auto parts = PantheonDataCenter::StatuePartList();
  std::ranges::stable_sort(parts, {}, [](const auto& part) { return part->partCode; });
  return {parts.begin(), parts.end()};
}

// The tickets for a recruiting of one's choice lead there at once.
bool IsRecruitingTicket(const Record& entry) {
  const auto* item = dynamic_cast<const ItemDataInfo*>(&entry);
  // The constant holds a type and an id with a comma between, as in "3,120". With fewer than two
  // numbers, nothing counts as a ticket.
  const auto ticket = MUtils::SplitToIntList(StaticDataCenter::GetConstVO()->item_DirectionalRecruit, ",");
  return item && item->itemTemplateVO && ticket.size() >= 2 && item->itemTemplateVO->type == ticket[0] &&
         item->itemTemplateVO->itmeID == ticket[1];
}

// Everything the player holds that is no hero and is not worn.
class UIBagPanel : public PanelOf<panels::BagPanel> {
 public:
  void OnOpen(int32_t tab) override {
    tabCtrl->OnTabSelected = {this, &UIBagPanel::OnRightTabClick};
    bagItemGrid->SetItemCallbackAction({this, &UIBagPanel::OnBagItemClick});
    ShowTabs();
    // No tab has this number, so OnRightTabClick cannot take the first selection for a repeated
    // one and return without filling the grid.
    currentTabType_ = -1;
    isSellMode_ = false;
    tabCtrl->SelectTab(tab);
    Watch({EmDataType::ITEM_IN_SLOT, EmDataType::HeroMaterialUpdate, EmDataType::EQUIP_IN_SLOT},
          &UIBagPanel::RefreshItems);
    Watch({EmDataType::FRAGMENT_IN_SLOT, EmDataType::SkinFragmentUpdate}, &UIBagPanel::RefreshFragments);
    Watch(EmDataType::PantheonDataUpdate, &UIBagPanel::RefreshStatueParts);
    Watch(EmDataType::NEW_FUNCTION_OPEN, &UIBagPanel::ShowTabs);
  }

  // Place 1 shows all the gear that nobody wears, the others one grade of it, and 0 the items again.
  void OnGearFilter(int32_t place) {
    gearFilters->OnCellClicked(place);
    isSellMode_ = false;  // nobody buys gear
    Fill({.bResetPos = true});
  }
  // Lists what somebody buys. From now on a tap picks what is to be sold.
  void OnSellClick() { SetSellMode(true); }
  void OnSellCancelled() { SetSellMode(false); }
  KXTask<> OnSellPicked() {
    const auto picked = Picked();
    if (picked.empty()) co_return Toast("Bag_SellHint");
    // The list to send and the price in the question are both made from the same picks before the
    // wait, so the player agrees to what is sent.
    List<Shared<SellBagInfo>> sold;
    for (const auto& item : picked) {
      SellBagInfo& each = *sold.emplace_back(MakeShared<SellBagInfo>());
      each.bagType = BagDataCenter::Item;
      each.key = item->Key();
      each.count = item->itemBagInfo->count;
    }
    const auto asking = Ask(TextOf("Bag_SellAsk", picked.size(), MUtils::FormatNumber(PriceOf(picked))));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    const auto selling = Send(BagInfoCGMessage::CG_BatchSell_BagInfo, sold);
    const auto done = co_await selling;
    // If the sale does not succeed, the mode and its picks stay, and the player can try again.
    if (done) SetSellMode(false);
  }

 private:
  void ShowTabs() {
    for (const int tab : {kSoulGear, kSoulGearStones}) Cell(tab).node().SetActive(!!PageOf(tab));
    Cell(kStatueParts).node().SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Pantheon));
  }
  // The values index the tab cells and are compared with the number of the selected tab, so they
  // have to follow the order of the cells.
  enum Tab { kItems, kFragments, kSoulGear, kSoulGearStones, kStatueParts };

  UITabCellCtrl& Cell(int tab) { return *tabCtrl->cellList[static_cast<size_t>(tab)]; }
  Ref<BagPage> PageOf(int tab) {
    // Before the first selection the tab is -1, which must not reach Cell: the cast there would
    // turn it into a huge index.
    const Ref<Node> page = tab < 0 ? nullptr : Ref<Node>(Cell(tab).attachedPage);
    return page ? page->GetComponentInChildren<BagPage>(Inactive::Include) : nullptr;
  }

  void HideAllDetail() {
    bagItemGrid->NotifySelect(-1);
    ShowDetail(nullptr);
  }

  void OnRightTabClick(int tab) {
    if (tab == currentTabType_) return;
    currentTabType_ = tab;
    isSellMode_ = false;
    gearFilters->ShowBottom(tab == kItems);
    PageOf(tab) ? HideAllDetail() : Fill({.bResetPos = true});
  }

  void RefreshItems() { RefreshIfShown(kItems); }
  void RefreshFragments() {
    // The dot is set whichever tab is open, while the grid waits until its tab is shown.
    fragmentDot->SetActive(HasFragmentsToCompose());
    RefreshIfShown(kFragments);
  }
  void RefreshStatueParts() { RefreshIfShown(kStatueParts); }
  void RefreshIfShown(Tab tab) {
    // No reset here, so what is chosen survives the change. Other tabs need nothing, as they build
    // their list anew when selected.
    if (tab == currentTabType_) Fill({});
  }

  Entries Shown() const {
    if (currentTabType_ == kFragments) return Fragments();
    if (currentTabType_ == kStatueParts) return StatueParts();
    // Place 0 is the items, so the places run one ahead of the grades: 1 becomes Gear(0), which is
    // all grades, and 4 becomes Gear(3).
    const int32_t filter = gearFilters->currentTab();
    if (filter > 0) return Gear(filter - 1);
    return isSellMode_ ? ItemsToSell() : Items();
  }

  // What the player has chosen stays so, as long as it is there.
  void Fill(GridUpdate how) {
    constexpr int32_t kFirstCellGuide[] = {10016};
    // The entry and the picks are read before SetInfoList replaces the list. A reset drops the
    // chosen entry, but picks are carried over whenever sell mode is on.
    const Shared<Record> chosen = how.bResetPos ? nullptr : detail->Entry();
    const Stacks picked = isSellMode_ ? Picked() : Stacks();
    const Entries entries = Shown();
    const bool fragments = currentTabType_ == kFragments;
    bagItemGrid->SetInfoList(entries, fragments ? Ref(fragmentItem) : Ref(bagItem), how);
    guide::BindUIObject(*bagItemGrid, kFirstCellGuide);
    // An entry that is gone gives -1, so nothing is selected and the detail is emptied.
    const int32_t place =
        chosen ? IndexWhere(entries, [&](const auto& entry) { return entry == chosen; }) : -1;
    bagItemGrid->NotifySelect(place);
    // The new infos get their flags back by comparing entries. The cells that exist at the moment
    // are then painted to match.
    for (UISuperGridItemInfo& each : bagItemGrid->itemInfoList()) {
      const auto entry = each.mDataBase.As<Record>();
      if (std::ranges::any_of(picked, [&](const auto& item) { return item == entry; }))
        each.bSelectedState = true;
    }
    if (isSellMode_) {
      for (const auto& cell : bagItemGrid->itemObjList()) cell->SetSelectedState(cell->info->bSelectedState);
    }
    // Comes last, because it counts the grid's new entries and, in sell mode, sums up the restored
    // picks.
    ShowDetail(place < 0 ? nullptr : chosen);
  }

  using Stacks = std::vector<Shared<ItemDataInfo>>;
  Stacks Picked() {
    Stacks picked;
    for (const UISuperGridItemInfo& each : bagItemGrid->itemInfoList()) {
      // Relies on picks being made only in sell mode, where the grid lists nothing but items.
      if (each.bSelectedState) picked.push_back(each.mDataBase.As<Record>().As<ItemDataInfo>());
    }
    return picked;
  }
  static int64_t PriceOf(const Stacks& items) {
    int64_t price = 0;
    for (const auto& item : items)
      price += int64_t{item->itemTemplateVO->recyclingPrice} * item->itemBagInfo->count;
    return price;
  }
  void SetSellMode(bool sells) {
    isSellMode_ = sells;
    // Fill would carry these flags over into sell mode, so they are cleared first and each switch
    // starts without picks.
    for (UISuperGridItemInfo& each : bagItemGrid->itemInfoList()) each.bSelectedState = false;
    Fill({.bResetPos = true});
  }
  void Pick(UISuperGridItemCtrl& cell) {
    // Picked reads the flag in the info; the cell only displays it, so both have to change
    // together.
    cell.info->bSelectedState = !cell.info->bSelectedState;
    cell.SetSelectedState(cell.info->bSelectedState);
    ShowPicked();
  }
  void ShowPicked() {
    const Stacks picked = Picked();
    pickedLabel->SetText(
        picked.empty() ? TextOf("Bag_SellHint")
                       : TextOf("Bag_SellPicked", picked.size(), MUtils::FormatNumber(PriceOf(picked))));
  }

  void OnBagItemClick(UISuperGridItemCtrl& cell) {
    if (isSellMode_) return Pick(cell);
    bagItemGrid->NotifySelect(cell.nDataIndex);
    const auto entry = cell.Data<Record>();
    if (!entry || !IsRecruitingTicket(*entry)) return ShowDetail(entry);
    // Keeps an entry looked at earlier from staying in the detail while the other panel opens.
    ShowDetail(nullptr);
    Open(panels::ItemRecruitPanel);
  }
  void ShowDetail(const Shared<Record>& entry) {
    // Has to come first, as nothingChosen below depends on the entry that the detail now holds.
    detail->RefreshDetail(entry);
    const auto page = PageOf(currentTabType_);
    // A tab with its own page has to answer for itself, because the grid may still hold the
    // entries of an earlier tab.
    const bool has_entries = page ? !page->IsEmpty() : bagItemGrid->itemInfoCount() > 0;
    detailCard->SetActive(has_entries);
    nothingChosen->SetActive(has_entries && !detail->Entry() && !isSellMode_);
    // Offered only over the unfiltered items, outside sell mode, and only if at least one of them
    // can be sold.
    sellSeveral->SetActive(currentTabType_ == kItems && gearFilters->currentTab() == 0 && !isSellMode_ &&
                           !ItemsToSell().empty());
    sellPage->SetActive(isSellMode_);
    if (isSellMode_) ShowPicked();
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> fragmentDot{"fragmentDot"};
  Field<UISuperGrid> bagItemGrid{"bagItemGrid"};
  Field<UIBagItemDetail> bagItem{"bagItem"};
  Field<UIBagItemDetail> fragmentItem{"fragmentItem"};
  Field<ItemDetailTab> detail{"leftDetail"};
  Field<Node> detailCard{"detailCard"};
  Field<Node> nothingChosen{"nothingChosen"};
  Field<Node> sellSeveral{"sellSeveral"};
  Field<Node> sellPage{"sellPage"};
  Field<UIBagBottomTabCtr> gearFilters{"gearFilters"};
  Field<UILabel> pickedLabel{"picked"};
  int currentTabType_ = -1;
  bool isSellMode_ = false;
};
const PanelClass<UIBagPanel, &UIBagPanel::OnSellClick, &UIBagPanel::OnSellCancelled,
                 &UIBagPanel::OnSellPicked, &UIBagPanel::OnGearFilter>
    kBagPanel(panels::BagPanel);
const PanelSample kBagSample(panels::BagPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::bag
