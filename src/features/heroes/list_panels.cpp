/*
 * Shows the player's heroes in two lists: the full one, with camps, orders, bag count and the
 * guide's pointer, and a picker for the line-up. Both fetch the heroes afresh when the hero data
 * changes. In the full list camp_ and order_ decide what is shown, and each redraw goes through
 * ShowList, which keeps the result for the pointer and for the panel a tap opens. The picker keeps
 * no list; it asks the line-up through its screen slot who is already placed, and passes the
 * chosen hero back the same way.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/bag/bag_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_contract.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/role/role_data_center.h"
#include "data/role/store_review.h"
#include "data_types/HERO_BAG_DILATATION.h"
#include "data_types/HERO_DATA_LIST.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "enums/heroes.h"
#include "features/formation/public/formation.h"
#include "features/heroes/common.h"
#include "features/heroes/public/hero_screens.h"
#include "features/heroes/rules.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseHeroToFormationPanel.h"
#include "panels/HeroInfoPanel.h"
#include "panels/HeroPanel.h"
#include "panels/RecruitPanel.h"
#include "platform/review_util.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/text_view.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/parts/show_count.h"

namespace game::heroes {
namespace {

// The player's heroes, by camp and in an order of his choice. Opened from the campaign's map, it is `plain`:
// the list without the buttons that lead elsewhere.
class UIHeroPanel : public PanelOf<panels::HeroPanel> {
 public:
  void OnOpen(bool plain) override {
    const bool reviewed = IsIOSAuditServer();  // by the store, which is shown fewer buttons
    // A review by the store forces the plain look and also takes away the button that enlarges the
    // bag; a plain opening alone leaves that one.
    plain |= reviewed;
    BagAddBtn->SetActive(!reviewed);
    for (const Ref<Node>& button : {Ref<Node>(RetrieveBtn), Ref<Node>(BookBtn), Ref<Node>(RankingBtn)})
      button->SetActive(!plain);
    tableCtrl->OnTabSelected = {this, &UIHeroPanel::OnTabSelected};
    heroListGrid->SetItemCallbackAction({this, &UIHeroPanel::OnHeroListItemClicked});
    // Set before the tab is selected, so OnTabSelected finds no change and draws nothing. The list
    // is first drawn by the sort call two lines down, with camp and order both settled.
    camp_ = 0;
    tableCtrl->SelectTab(0);
    OnClickSortBtn(static_cast<int32_t>(HeroListSortType::SortByPower));
    HeroUpdates::OnPanelOpened();
    Watch(EmDataType::HERO_DATA_LIST, &UIHeroPanel::RefreshHeroList, WhileCovered::Rests);
    Watch(EmDataType::HERO_BAG_DILATATION, &UIHeroPanel::RefreshHeroBagNum, WhileCovered::Rests);
    const int32_t contract = ListedActivities::GetActivityIdByType(ActivityType::HeroContractActivity);
    if (HeroContractDataCenter::WarnOfExpiry(contract))
      MUtils::ShowNoticeWithoutCancel(TextOf("heroTryOut35"));
  }
  void OnClose() override {
    heroMountPointCtrl->SetActive(false);
    CrossAllianceDataCenter::RequestMainPanelData();  // the city may have to tell of a lost fort
  }

  void OnClickSortListBtn() { SortListObj->SetActive(!SortListObj->IsActive()); }
  // The number serves three times: as the value of the order, as the ending of its text key, and
  // as the place of its mark counted from 1. With 2 the text is "Heroes_Order2" and the second
  // mark is lit.
  void OnClickSortBtn(int32_t sortId) {
    order_ = HeroListSortType{sortId};
    sortName->SetText(TextOf(Join("Heroes_Order", sortId)));
    int32_t entry = 0;
    for (const Ref<Node>& mark : selectMarks) mark->SetActive(++entry == sortId);
    SortListObj->SetActive(false);
    ShowFromTop();
  }
  void OnClickAddBagNum() { RoleDataCenter::ShowHeroBagBuy(false); }
  void OnGoToChouKa() {
    // Leaves the list open, whereas the way below closes it whether or not recruiting was opened.
    if (ReviewUtil::IsReviewed(ReviewUtil::kFifthPackage)) return;  // its reviewers see no recruiting
    if (CheckNoDebt(recruit::kRecruitFunction)) Open(panels::RecruitPanel);
    ClosePanel();
  }

 private:
  // Tab 0 is all camps, and so is a second tap on a camp.
  void OnTabSelected(int camp) {
    // With camp 3 shown, another tap on 3 selects tab 0, which comes back here as a change from 3
    // to 0. The test for 0 keeps tab 0 from selecting itself without end.
    if (camp != 0 && camp == camp_) return tableCtrl->SelectTab(0);
    // Selecting the camp already shown does not redraw the list or throw it back to the top.
    if (std::exchange(camp_, camp) != camp) ShowFromTop();
  }
  // A new camp or order starts at the top; an update of the data does not ask for that, so the
  // player's place is not given up at each change.
  void ShowFromTop() { ShowList({.bResetPos = true}); }
  void RefreshHeroList() { ShowList({}); }
  void ShowList(GridUpdate how) {
    heroMountPointCtrl->SetParent(&node());  // its cell may go with the old list
    // heroes_ must stay in the very order the grid is given, as PlaceMountPoint uses a position in
    // it as the grid's index.
    heroes_ = HeroQueries::GetHeroData(camp_);
    SortForList(heroes_, order_);
    heroListGrid->SetInfoList(heroes_, heroItem, how);
    emptyObj->SetActive(heroes_.empty());
    RefreshHeroBagNum();
    // Comes last because it needs the new list and the grid's new cells.
    PlaceMountPoint();
  }
  void RefreshHeroBagNum() {
    part::ShowCount(HeroBagNumLab, HeroQueries::GetHeroDataCount(), RoleDataCenter::GetHeroBagCount());
  }
  // Whether he could put on gear, or wears some to strengthen, if the guide teaches that.
  static bool IsTaughtWith(const GuidePosition& guide, const HeroData& hero) {
    // Any other event teaches nothing about a hero, so both searches in PlaceMountPoint then rest
    // on their other conditions.
    if (guide.openEvent != EmGuideEvent::NewFunctionOpenTips) return false;
    switch (EmFunctionID{guide.openArgument}) {
      case EmFunctionID::EquipmentBag: return HeroDots::HasBetterGear(hero);
      case EmFunctionID::EquipmentStrengthen: return BagDataCenter::HasArmourOnHero(hero.Key());
      default: return false;
    }
  }
  // The guide points at a cell: of the hero its step speaks of or can be done with, first of those in the
  // team; else the first one.
  void PlaceMountPoint() {
    const GuidePosition guide = GuidePort::Get().Position();
    // With no guide running, or no hero to point at, the pointer is hidden and the selection in
    // the grid stays as it is.
    if (guide.groupID == 0 || heroes_.empty()) return heroMountPointCtrl->SetActive(false);
    auto named = std::ranges::find_if(heroes_, [&](const Shared<HeroData>& hero) {
      // A step that speaks of a hero names him by heroId, the kind of hero and not his key, so the
      // first of that kind in the shown order is taken, in the team or not.
      if (guide.openEvent == EmGuideEvent::FirstBattleFiled)
        return hero->heroServerData->heroId == guide.openArgument;
      return IsTaughtWith(guide, *hero) &&
             CommonFormation::IsInDefFormationByTarget(CommonFormation::BattleFormationTag, hero->Key());
    });
    // The second search drops the condition of the team. After a step that names a hero it finds
    // nobody, since IsTaughtWith refuses that event, and the first cell is used.
    if (named == heroes_.end())
      named = std::ranges::find_if(heroes_, [&](const auto& hero) { return IsTaughtWith(guide, *hero); });
    const bool is_named = named != heroes_.end();
    // A hero found fifth in the list gives 4; nobody found gives 0, and the grid is then not made
    // to select anything.
    const int index = is_named ? static_cast<int>(named - heroes_.begin()) : 0;
    if (is_named) heroListGrid->SelectItem(index);
    const auto cell = heroListGrid->GetItemObjectByDataIndex(index);
    // The grid may have no object for this index; a pointer left on the panel itself would mark
    // the wrong place.
    if (!cell) return heroMountPointCtrl->SetActive(false);
    heroMountPointCtrl->SetParent(&cell->node());  // without a break in which a tap would be lost
    // Puts the pointer at the origin of its new parent, so that no offset from the old one
    // remains.
    heroMountPointCtrl->SetPosition({});
    heroMountPointCtrl->SetActive(true);
  }
  void OnHeroListItemClicked(UISuperGridItemCtrl& cell) {
    // Hands on the keys as shown, so the arrows of the information panel follow this camp and this
    // order. Because a list is given, SortByNone has no effect there.
    const auto keys = MakeShared<List<int64_t>>();
    for (const auto& hero : heroes_) keys->push_back(hero->Key());
    Open(panels::HeroInfoPanel, 0, cell.Data<HeroData>()->Key(), HeroListSortType::SortByNone, keys);
  }

  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<HeroListItemCtrl> heroItem{"heroItem"};
  Field<Node> heroMountPointCtrl{"heroMountPointCtrl"};
  Field<UITabCtrl> tableCtrl{"tableCtrl"};
  Field<Node> emptyObj{"emptyObj"};
  Field<Node> RetrieveBtn{"RetrieveBtn"};
  Field<Node> BookBtn{"BookBtn"};
  Field<Node> BagAddBtn{"BagAddBtn"};
  Field<Node> RankingBtn{"RankingBtn"};
  Field<Node> SortListObj{"SortListObj"};
  Field<std::vector<Ref<Node>>> selectMarks{"selectMarks"};
  Field<UILabel> sortName{"sortName"};
  Field<UILabel> HeroBagNumLab{"HeroBagNumLab"};
  // The list as last drawn, sorted; ShowList replaces it whole.
  HeroList heroes_;
  int32_t camp_ = 0;
  HeroListSortType order_ = HeroListSortType::SortByPower;
};
const PanelClass<UIHeroPanel, &UIHeroPanel::OnClickSortListBtn, &UIHeroPanel::OnClickSortBtn,
                 &UIHeroPanel::OnClickAddBagNum, &UIHeroPanel::OnGoToChouKa>
    kListPanel(panels::HeroPanel);

// The heroes who are not in the line-up that is being edited, the strongest first.
class ChooseHeroToFormationPanel : public PanelOf<panels::ChooseHeroToFormationPanel>,
                                   public HeroPickerScreen {
 public:
  void OnOpen() override {
    // Stays hidden until RefreshHeroList knows whether there is anyone to pick.
    mountPoint->SetActive(false);
    // A hero comes back when one in the line-up is to be exchanged, and the title then names him;
    // otherwise it is the general one.
    const auto replaced = ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::Replaced);
    title->SetText(replaced ? TextOf("Heroes_PickInstead", ViewOfText(replaced->heroTmpl->nameType))
                            : TextOf("Heroes_Pick"));
    Keep(ScreenSlot<HeroPickerScreen>::Fill(*this));
    heroListGrid->SetItemCallbackAction({this, &ChooseHeroToFormationPanel::OnHeroListItemClicked});
    heroListGrid->ResetPosition();
    Watch(EmDataType::HERO_DATA_LIST, &ChooseHeroToFormationPanel::RefreshHeroList, WhileCovered::Rests);
  }
  void OnClose() override {
    mountPoint->SetActive(false);
    // Runs on any closing, with or without a hero chosen.
    ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::PlayFightPowerAnima);
  }
  // Reached through the HeroPickerScreen slot. It passes the hero on and leaves the picker open.
  void UpHero(const Shared<HeroData>& hero) override {
    ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::UpHero, hero);
  }

 private:
  void RefreshHeroList() {
    HeroList heroes = HeroQueries::GetHeroData();
    // Asks the line-up about each hero at every refresh, so one who has been placed drops out with
    // the next update of the data.
    std::erase_if(heroes, [](const auto& hero) {
      return ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::Holds, hero->Key());
    });
    // Stable, so heroes of equal power keep the order of the query and do not change places
    // between updates: 900, 1200, 900 becomes 1200 and then the two 900s as they came.
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    heroListGrid->SetInfoList(heroes, heroItem);
    mountPoint->SetActive(!heroes.empty());
  }
  // A tap does not place the hero; it opens his information, and the placing comes later through
  // UpHero.
  void OnHeroListItemClicked(UISuperGridItemCtrl& cell) { OpenInfo(cell.Data<HeroData>()->Key()); }

  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<HeroListItemCtrl> heroItem{"heroItem"};
  Field<UILabel> title{"title"};
  Field<Node> mountPoint{"mountPoint"};
};
const PanelClass<ChooseHeroToFormationPanel> kPickerPanel(panels::ChooseHeroToFormationPanel);
const PanelSample kPickerSample(panels::ChooseHeroToFormationPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::heroes
