/*
 * Shows one hero on a tabbed panel and keeps the panel in step with the player's data. The hero is
 * held as a key and looked up again at each refresh, so data updates, steps to a neighbour and
 * changes of tab all lead into OnHeroDataUpdated, which fills pages, arrows, lock marks and dots.
 * Other code reaches the open panel through the three screen slots filled at opening. Results of a
 * level-up, an advance, a star or new gear come in there as before and after values and go on to
 * the page that plays them.
 */
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_share.h"
#include "data/items/reward_popup.h"
#include "data/role/role_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/ArtifactData.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HERO_DEBRIS_DATA_LIST.h"
#include "data_types/HeroAdvanceLockSkill.h"
#include "data_types/HeroAdvancePanelClose.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SkinDataUpdate.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/formation/public/formation.h"
#include "features/heroes/attribute_page.h"
#include "features/heroes/equipment_page.h"
#include "features/heroes/info_screen.h"
#include "features/heroes/star_up_page.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroInfoPanel.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/money/money_bar.h"

namespace game::heroes {
namespace {

// OnOpen watches all of these with the one handler, so a change in any of them redraws the whole
// panel. Data that a page starts to depend on has to be added here to have the same effect.
constexpr std::initializer_list<DataType> kShownData = {
    EmDataType::HERO_DATA_LIST,    EmDataType::ITEM_IN_SLOT,     EmDataType::HERO_DEBRIS_DATA_LIST,
    EmDataType::PLAYERINFO,        EmDataType::ORNAMENT_IN_SLOT, EmDataType::EQUIP_IN_SLOT,
    EmDataType::EQUIP_REFINE_DATA, EmDataType::ArtifactData,     EmDataType::SkinDataUpdate};

// All about one of the player's heroes, page by page. Arrows and slides lead to the next one.
class UIHeroInfoPanel : public PanelOf<panels::HeroInfoPanel>,
                        public HeroInfoScreen,
                        public StarUpRefundScreen,
                        public ShownHeroScreen {
 public:
  UIHeroInfoPanel() { showMoney = manualShowMoney = true; }

  // `heroes` gives the order for the arrows; `order` counts just when it is null, and the player's
  // heroes are then sorted here.
  void OnOpen(int32_t tab, int64_t hero, HeroListSortType order, Shared<List<int64_t>> heroes) override {
    Keep(ScreenSlot<HeroInfoScreen>::Fill(*this));
    Keep(ScreenSlot<StarUpRefundScreen>::Fill(*this));
    Keep(ScreenSlot<ShownHeroScreen>::Fill(*this));
    tabCtrl->OnTabSelected = {this, &UIHeroInfoPanel::OnTabSelected};
    // A tap on a tab goes to OnTabWanted, which either selects the tab itself or tells why it
    // stays shut; the selection then arrives in OnTabSelected.
    tabCtrl->CheckTabCanSelected = {this, &UIHeroInfoPanel::OnTabWanted};
    attributePage->onSlide = [this](int direction) {
      // The page may report a slide while another panel lies above; without this test the hero
      // below would change unseen.
      if (uimgr().IsTopPanel(PanelID())) Step(direction);
    };
    // Goes through the same check as a tap on the tab, so a hero who cannot gain a star gets the
    // toast and not an unusable page.
    attributePage->levelUpArea->onStarUp = [this] { OnTabWanted(kStarUpTab); };

    // Both are set before a tab is selected, because OnTabSelected refreshes the panel and that
    // reads the key and dereferences the list.
    key_ = hero;
    keys_ = heroes ? heroes : SortedKeys(order);
    // A tab out of range becomes the nearest valid one: -1 opens tab 0, and kTabCount opens the
    // last tab.
    tabCtrl->SelectTab(std::clamp<int32_t>(tab, 0, kTabCount - 1));

    Watch(kShownData, &UIHeroInfoPanel::OnHeroDataUpdated, WhileCovered::Rests);
    Listen(EmDataType::HeroAdvanceLockSkill, &UIHeroInfoPanel::OnSkillLocked);
    Listen(EmDataType::HeroAdvancePanelClose, &UIHeroInfoPanel::OnAdvanceClosed);
  }
  void OnResume() override {
    UIMoneyPanel::ShowMoneyCustom(*this, EItemType::HeroAdvanceItem, 0, EItemType::ExpItem, 0,
                                  EItemType::Silver, 0);
  }
  // Ends a held or guided run and drops the taps still waiting, so that none of them is taken up
  // on return.
  void OnPause() override { attributePage->levelUpArea->StopRepeating(); }
  void OnClose() override {
    attributePage->Reset();
    upgradePage->Reset();
    ScreenSlot<formation::LineUpScreen>::Call(&formation::LineUpScreen::PlayFightPowerAnima);
  }

  // The key need not be in keys_. One that finds no hero closes the panel in the refresh.
  void SetDataByHeroKey(int64_t heroKey) override {
    key_ = heroKey;
    OnHeroDataUpdated();
  }
  // Also the way out: a hero who is gone, for instance used up as material, closes the panel
  // before any page is touched.
  void OnHeroDataUpdated() override {
    const auto hero = Hero();
    if (!hero) return ClosePanel();
    // Happens on a step from a hero with skins to one without while the skin tab is open. The
    // refresh stops here and is done again by OnTabSelected for the attribute tab.
    if (!IsTabOpen(tabCtrl->curSelect(), *hero)) return tabCtrl->SelectTab(kAttributeTab);
    ShowTabs(*hero);
    // Filled whatever tab is selected, since the results passed on to this page below do not ask
    // which tab is open.
    attributePage->SetData(hero);
    if (const auto page = SelectedPage()) page->SetData(hero);
    // NeighbourKey gives 0 where the list ends, which hides the arrow; Step takes the same 0 as a
    // reason to stay.
    btnPrev->SetActive(NeighbourKey(*keys_, key_, -1) != 0);
    btnNext->SetActive(NeighbourKey(*keys_, key_, 1) != 0);
    heroLockedObj->SetActive(hero->heroServerData->lockHero == 1);
    heroUnLockObj->SetActive(hero->heroServerData->lockHero != 1);
    lockCaption->SetText(TextOf(hero->heroServerData->lockHero == 1 ? "Heroes_Kept" : "Heroes_Keep"));
    ShowDots(hero);
  }
  void OnHeroLevelUp(const Bean& before, const Bean& after) override {
    attributePage->OnHeroLevelUp(before, after);
  }
  void OnHeroAdvanced(const Bean& before, const Bean& after) override {
    attributePage->OnHeroAdvanced(before, after);
  }
  void HeroStarRaised(const Bean& before, const Bean& after) override {
    // A star gained on a screen above is celebrated there.
    if (isUIActive() && tabCtrl->curSelect() == kStarUpTab && before->key == key_)
      upgradePage->OnHeroStarUped(before, after);
  }
  // The attribute page is told on any tab, while the effect on the gear slots plays just where
  // they can be seen.
  void OnEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk) override {
    attributePage->OnEquimentChanged(before, after, oldKXAtk);
    if (tabCtrl->curSelect() == kEquipmentTab) equipmentPage->PlayHeroEquipmentChangeEffect(*before, *after);
  }
  void OnStarUpRefund(const Shared<GC_Sys_Reward_Msg>& notice) override {
    upgradePage->OnComposeRebackMsg(notice);
  }

  void OnPrevBtnClicked() { Step(-1); }
  void OnNextBtnClicked() { Step(1); }
  // The request carries the state that is wanted: lockHero 0 sends true, 1 sends false. The marks
  // are not touched here but in the next refresh.
  void OnHeroLockClick() {
    const auto hero = Hero();
    if (hero && !RefusesTrial(*hero))
      HeronewCGMessage::CG_Lock_Hero(hero->heroServerData->lockHero == 0, key_, true);
  }
  void OnClickShareBtn() {
    const auto hero = Hero();
    if (!hero || RefusesTrial(*hero) || !CheckCanShare()) return;
    ShareHero(hero->Key(), false);
  }

 private:
  // A copy of the order at opening. A level-up that changes a hero's power does not move him under
  // the arrows, and a hero gained later is not reached by them.
  static Shared<List<int64_t>> SortedKeys(HeroListSortType order) {
    HeroList heroes = HeroQueries::GetAllHero();
    SortForList(heroes, order == HeroListSortType::SortByNone ? HeroListSortType::SortByPower : order);
    const auto keys = MakeShared<List<int64_t>>();
    for (const auto& hero : heroes) keys->push_back(hero->Key());
    return keys;
  }
  // Null both for an unknown key and for a hero without a template, so callers may use heroTmpl
  // unchecked.
  Shared<HeroData> Hero() const {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key_);
    return hero && hero->heroTmpl ? hero : nullptr;
  }
  // Null if the page attached to the tab has no HeroPage; the caller then skips it.
  Ref<HeroPage> SelectedPage() const {
    const Ref<Node> page = tabCtrl->cellList[tabCtrl->curSelect()]->attachedPage;
    return page->GetComponent<HeroPage>();
  }
  void Step(int direction) {
    if (const int64_t key = NeighbourKey(*keys_, key_, direction)) SetDataByHeroKey(key);
  }

  void OnTabSelected(int) {
    if (Hero()) OnHeroDataUpdated();
  }
  // A tab that is closed stays closed with a reason. For soul gear and skins the hero's own reason
  // is given just when the function itself is open; otherwise the function check has its say.
  void OnTabWanted(int tab) {
    const auto hero = Hero();
    if (!hero) return;
    if (IsTabOpen(tab, *hero)) return tabCtrl->SelectTab(tab);
    if (tab == kSoulGearTab && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::YuHun))
      Toast("secStoneInterface59", Constants().triggerLvl);
    if (tab == kStarUpTab) Toast("Heroes_TopStar");
    if (tab == kSkinTab && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Skin))
      Toast("Heroes_NoSkins");
  }
  void ShowTabs(const HeroData& hero) {
    for (const int32_t tab : {kSoulGearTab, kStarUpTab, kSkinTab})
      tabCtrl->cellList[tab]->SetGray(!IsTabOpen(tab, hero));
    // A star-up that is open stands before soul gear that is not.
    const bool swapped = !IsTabOpen(kSoulGearTab, hero) && IsTabOpen(kStarUpTab, hero);
    // Moves the cell on screen but not in cellList, so the tab numbers stay valid. With soul gear
    // shut and star-up open, the star-up cell takes the soul gear place; for a hero with soul gear
    // open the next call puts that cell back.
    Node& first = tabCtrl->cellList[swapped ? kStarUpTab : kSoulGearTab]->node();
    if (first.SiblingIndex() != kSoulGearTab) first.SetSiblingIndex(kSoulGearTab);
  }
  void ShowDots(const Shared<HeroData>& hero) {
    // Done before the dots are read, so that they are worked out after the gear state of this hero
    // is renewed.
    EquipmentDataCenter::RefreshOneKeyWearRedPoint(*hero);
    const HeroDots::TabDots dots = HeroDots::DotsOf(hero);
    heroSpecialLvUpRedPoint->SetActive(dots.level);
    equipmentRedPoint->SetActive(dots.gear);
    starUpRedPoint->SetActive(dots.star);
  }
  void OnSkillLocked(int32_t /*skill*/, int32_t index, int32_t family, bool locked) {
    attributePage->OnAdvancePanelOpenLockSkill(index, family, locked);
  }
  void OnAdvanceClosed(int32_t /*skill*/, int32_t index, int32_t family) {
    attributePage->OnAdvancePanelClose(index, family);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<HeroInfoPanelAttributePage> attributePage{"attributePage"};
  Field<HeroInfoPanelEquipmentPage> equipmentPage{"equipmentPage"};
  Field<HeroInfoPanelUpgradePage> upgradePage{"upgradePage"};
  Field<Node> btnPrev{"btnPrev"};
  Field<Node> btnNext{"btnNext"};
  Field<Node> heroLockedObj{"heroLockedObj"};
  Field<Node> heroUnLockObj{"heroUnLockObj"};
  Field<UILabel> lockCaption{"lockCaption"};
  Field<Node> heroSpecialLvUpRedPoint{"heroSpecialLvUpRedPoint"};
  Field<Node> equipmentRedPoint{"equipmentRedPoint"}, starUpRedPoint{"starUpRedPoint"};
  int64_t key_ = 0;
  // Not null once OnOpen has set it; Step and the arrows dereference it unchecked.
  Shared<List<int64_t>> keys_;
};

const PanelClass<UIHeroInfoPanel, &UIHeroInfoPanel::OnPrevBtnClicked, &UIHeroInfoPanel::OnNextBtnClicked,
                 &UIHeroInfoPanel::OnHeroLockClick, &UIHeroInfoPanel::OnClickShareBtn>
    kInfoPanel(panels::HeroInfoPanel);
const PanelSample kInfoSample(panels::HeroInfoPanel, {.player = "veteran", .args = [] {
                                                        return Args{0, SampleHero()->Key()};
                                                      }});

}  // namespace
}  // namespace game::heroes
