/*
 * Turns a hero into its awakened form against five materials: the player gathers them, sees what
 * would be given back, confirms, and watches the change. The page deals the player's choices to
 * the material cells, and each cell works out what pays for its place. The chooser panel edits a
 * list of choices under the rules in awakening_rules, and the page takes that list over when the
 * chooser has closed. The same request goes out twice, first as a preview and then for real, each
 * time built from the cells. The hero asked about is kept outside the page, because the
 * restitution panel reads it from there.
 */
#include <algorithm>

#include "core/lifetime.h"
#include "data/arena/arena_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_tips.h"
#include "data/items/rewards.h"
#include "data_types/HERO_DATA_LIST.h"
#include "enums/items.h"
#include "features/heroes/awakening_rules.h"
#include "features/heroes/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroAwakeningRestitutionPanel.h"
#include "panels/UIAwakeChoosePanel.h"
#include "panels/UIAwakeModelShowPanel.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rules/heroes.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/stage/stand_figure.h"

namespace game::heroes {
namespace {

// The hero whose awakening the server was last asked about, until its restitution has been shown.
struct AwakeningState {
  // Set just before the preview is requested, and put back to 0 when the restitution panel closes.
  int32_t awakenHeroId = 0;
};
PerLogin<AwakeningState> awakening;

// The hero to awaken, or one of its five materials.
class HeroAwakenMaterialCtrl : public Component {
 public:
  // The payment is settled first, since the buttons and the icon follow from it. An open place
  // takes the given choice, while a named one ignores it and asks PaymentFor what the player has
  // now. Fragments may pay for a material but not for the hero that awakens, hence the negated
  // flag. Without a payment the icon shows what is wanted: the sign of a quality, or the named
  // hero's fragments with the number needed.
  void SetData(int32_t material, const Shared<RewardItemData>& chosen, bool isAwakenHero, bool step_reached) {
    const bool open_place = TakesAnyHero(material);
    step_reached_ = step_reached;
    payment_ = open_place ? chosen : PaymentFor(material, !isAwakenHero);
    addBtn->SetActive(open_place && !chosen);
    deleteBtn->SetActive(open_place && chosen);
    if (material == 0) return LogWarning("item id is 0");
    if (payment_) {
      iconCtrl->SetInfo(payment_->rewardId, payment_->rewardKind, payment_->rewardCount);
    } else if (open_place) {
      ShowAnyHero(material);
    } else if (const auto fragment = StaticDataCenter::GetHeroFragmentTemplate(FragmentOf(material))) {
      iconCtrl->SetInfo(fragment->heroID, FragmentKindOf(*fragment), fragment->synthesis);
    }
    // Grey means that the hero's step is too low or that a named hero cannot be paid for. An empty
    // open place keeps its colour once the step is reached, as it still waits for a choice.
    iconCtrl->SetGray(!step_reached || (!open_place && !payment_));
  }
  const Shared<RewardItemData>& payment() const { return payment_; }

  void OnAddBtnClicked() {
    if (!step_reached_) Toast("HeroAwaken_Order_number");
  }
  void OnRemoveBtnClicked() {
    if (!step_reached_) return Toast("HeroAwaken_Order_number");
    // Hands over a copy of the pointer. The page's handler takes a reference and refills the
    // cells, which overwrites payment_ in this one while the call is still running.
    onRemove(Shared(payment_));
  }
  Callback<const Shared<RewardItemData>&> onRemove;

 private:
  // The sign for "any hero of this quality"; materials number the qualities 1 red, 2 gold, 3 purple.
  void ShowAnyHero(int32_t material) {
    constexpr IconValues kRed = {.imageID = 9009171, .grade = 4}, kGold = {.imageID = 9009172, .grade = 5},
                         kPurple = {.imageID = 9009170, .grade = 3};
    // Any number other than 1 and 2 gets the purple sign.
    iconCtrl->SetInfo(material == 1 ? kRed : material == 2 ? kGold : kPurple);
  }

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> addBtn{"addBtn"};
  Field<Node> deleteBtn{"deleteBtn"};
  // Null while nothing pays for this place. The page then gets no record from the cell, and its
  // count of materials falls short.
  Shared<RewardItemData> payment_;
  bool step_reached_ = false;
};
const ComponentClass<HeroAwakenMaterialCtrl, &HeroAwakenMaterialCtrl::OnAddBtnClicked,
                     &HeroAwakenMaterialCtrl::OnRemoveBtnClicked>
    kAwakenMaterialClass;

// Awakening is closed to every hero, and no tab leads here. The piece is `AwakenPage`.
class HeroInfoPanelAwakenPage : public HeroPage {
 public:
  // Choices belong to one hero: they outlast a second call with the same hero and are dropped when
  // another one comes.
  void SetData(const Shared<HeroData>& hero) override {
    if (std::exchange(hero_, hero) != hero) chosen_.clear();
    enableGroup->SetActive(false);
    disableGroup->SetActive(true);
    DisplayModelManager::SetModelGray(true);
  }
  // Walks the cells and the row's six ids side by side, so the page may have no more than six
  // cells, the hero's first. Choices go to the open places in the order in which they were made.
  // With materials 10020, 3, 3 and a single choice, 10020 takes none, the first 3 gets the choice,
  // and the second 3 shows its add button.
  void SetMaterials() {
    const auto row = GrowupAwakenVODataCenter::GetTemplateVO(hero_->heroTmpl->heroID, false);
    if (!row) return;
    const int32_t materials[] = {row->heroID,    row->Material1, row->Material2,
                                 row->Material3, row->Material4, row->Material5};
    size_t place = 0, next_choice = 0;
    for (HeroAwakenMaterialCtrl* cell : Cells()) {
      const int32_t material = materials[place];
      const bool takes_choice = TakesAnyHero(material) && next_choice < chosen_.size();
      cell->onRemove = {this, &HeroInfoPanelAwakenPage::RemoveChoosedItemData};
      // The place moves on here, after its material was read above, so the first cell alone is
      // told that it holds the awakening hero.
      cell->SetData(material, takes_choice ? chosen_[next_choice++] : nullptr, place++ == 0,
                    hero_->heroServerData->stepLv >= row->stage);
    }
    // Without a row for the awakened form the two descriptions keep their earlier text.
    if (!HeroTemplateVODataCenter::GetTemplateVO(hero_->heroTmpl->reincarnationhero, false)) return;
    qualityDescLabel->SetText(TextOf(row->prompt1));
    skillDescLabel->SetText(TextOf(row->prompt3));
  }
  // The list replaces the page's choices and is not added to them. It must not be null.
  void OnChooseAwakenMaterialPanelClosed(const Shared<AwakenChoices>& chosen) {
    chosen_ = *chosen;
    SetMaterials();
  }

  void ClearChoosedItems() { chosen_.clear(); }

  // Asks what the awakening would give back.
  void OnAwakenBtnClicked() {
    // Each cell that can pay gives one record, so fewer than five means that some place is still
    // unpaid.
    const auto records = BuildAwakenConsumeList();
    constexpr size_t kMaterials = 5;
    if (records.size() != kMaterials) return Toast("HeroAwaken_InsufficientMaterial");
    // The restitution panel is opened with the awards alone and finds its hero here.
    awakening->awakenHeroId = hero_->heroTmpl->heroID;
    HeronewCGMessage::CG_Awaken_Hero(hero_->heroTmpl->heroID, kPreview, records, true);
  }
  // The records are built afresh, so they follow the cells as they stand now and not as they stood
  // at the preview.
  void OnHeroAwakeningRestitutionPanelOk() {
    HeronewCGMessage::CG_Awaken_Hero(hero_->heroTmpl->heroID, kAwaken, BuildAwakenConsumeList(), true,
                                     HeroUpdates::ExpectAwakening(hero_->Key()));
  }

 private:
  static constexpr int32_t kPreview = 0, kAwaken = 1;  // kinds of the request

  // The order matters: the first cell is the awakening hero's, the others are the materials'.
  // Hidden cells are included, so that one of them being inactive does not shift the places after
  // it.
  std::vector<HeroAwakenMaterialCtrl*> Cells() const {
    return node().GetComponentsInChildren<HeroAwakenMaterialCtrl>(Inactive::Include);
  }
  void RemoveChoosedItemData(const Shared<RewardItemData>& entry) {
    // The cell returns the very entry that it was dealt from chosen_, so this finds it without
    // comparing kinds and ids.
    std::erase(chosen_, entry);
    SetMaterials();
  }
  std::vector<Shared<AwakenConsumeBase>> BuildAwakenConsumeList() const {
    std::vector<Shared<AwakenConsumeBase>> records;
    const auto cells = Cells();
    // Skips the hero's own cell, since its id travels separately in the request. There must be at
    // least one cell, as a subspan from 1 is not defined for an empty span.
    for (const HeroAwakenMaterialCtrl* cell : std::span(cells).subspan(1)) {
      if (cell->payment()) records.push_back(ConsumeRecordOf(*cell->payment()));
    }
    return records;
  }

  Field<Node> enableGroup{"enableGroup"};
  Field<Node> disableGroup{"disableGroup"};
  Field<UILabel> qualityDescLabel{"qualityDescLabel"};
  Field<UILabel> skillDescLabel{"skillDescLabel"};
  Shared<HeroData> hero_;
  std::vector<Shared<RewardItemData>> chosen_;
};
using AwakenPage = HeroInfoPanelAwakenPage;
const ComponentClass<AwakenPage, &AwakenPage::SetMaterials, &AwakenPage::OnChooseAwakenMaterialPanelClosed,
                     &AwakenPage::ClearChoosedItems, &AwakenPage::OnAwakenBtnClicked,
                     &AwakenPage::OnHeroAwakeningRestitutionPanelOk>
    kAwakenPageClass;

// Something that the player may use up, with its tick.
struct RewardItemDataCheck {
  Shared<RewardItemData> entry;
  // Null for cards and fragments, which therefore never count as being in the arena.
  Shared<HeroData> hero = nullptr;  // of an owned hero's entry
  // Worked out anew from the choices at each redraw; a tap does not write it.
  bool isCheck = false;

  bool InArena() const { return hero && ArenaDataCenter::SlotInFormation(hero->Key()); }
};

// A hero, a general hero card or a stack of fragments.
class UIAwakeChooseItemCtrl : public UISuperGridItemCtrl {
 public:
  // The entry's kind decides the detail line: level and power for an owned hero, owned against
  // needed for fragments, the number in the bag for a card.
  void SetInfo() override {
    const auto& [entry, hero, checked] = *Data<RewardItemDataCheck>();
    icon->SetInfo(entry->rewardId, entry->rewardKind, 0);
    checkMark->SetSprite(checked ? "ui/box_on" : "ui/box_off");
    inArenaMark->SetActive(Data<RewardItemDataCheck>()->InArena());
    // Off by default, so that a button left from the cell's earlier entry does not stay. The
    // fragment branch may turn it on again.
    acquireBtn->SetActive(false);
    power->SetActive(bool(hero));
    if (hero) {
      const HeroAttributeBean& record = *hero->heroServerData;
      // A step of 3 adds " +3" after the level, and a step of 0 adds nothing.
      detail->SetText(
          TextOf("HeroAwaken_Level", record.lv, record.stepLv > 0 ? Join(" +", record.stepLv) : ""));
      powerValue->SetText(Format("{0:N0}", record.fightPower));
    } else if (IsFragmentKind(entry->rewardKind)) {
      const int32_t owned = HeroFragments::GetHeroDebrisCountByID(entry->rewardId);
      WriteProgress(detail, owned, entry->rewardCount);
      // A stack of 20 where 50 are needed offers its sources. A stack that is large enough does so
      // too if the second check reports its hero as owned.
      acquireBtn->SetActive(owned < entry->rewardCount ||
                            HeroQueries::IsHeroOwned_Reincarnation(HeroOfFragment(entry->rewardId)));
    } else {
      detail->SetText(Format("{0:N0}", BagDataCenter::GetItemNumLongByID(entry->rewardId)));
    }
  }
  void OnAcquireBtnClicked() {
    const RewardItemData& entry = *Data<RewardItemDataCheck>()->entry;
    MUtils::ShowItemSources(EItemType{entry.rewardKind}, entry.rewardId);
  }

 private:
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> detail{"detail"};
  Field<Node> power{"power"};
  Field<UILabel> powerValue{"powerValue"};
  Field<UISprite> checkMark{"checkMark"};
  Field<Node> inArenaMark{"inArenaMark"};
  Field<Node> acquireBtn{"acquireBtn"};
};
const ComponentClass<UIAwakeChooseItemCtrl, &UIAwakeChooseItemCtrl::OnAcquireBtnClicked> kAwakeChoiceClass;

// Chooses what is used up for the materials that may be any hero of so many stars.
class UIAwakeChoosePanel : public PanelOf<panels::UIAwakeChoosePanel> {
 public:
  // The list of choices is edited in place, so every accepted tap takes effect at once for whoever
  // holds the list, and confirming has nothing left to do but close. The fields are filled before
  // the tab is selected, because drawing the entries reads them.
  void OnOpen(int32_t stars, Shared<AwakenChoices> chosen, int32_t needed,
              Shared<List<int32_t>> forbidden) override {
    stars_ = stars;
    chosen_ = chosen;
    needed_ = needed;
    forbidden_ = forbidden;
    if (!chosen_ || !forbidden_) return LogWarning("obj's length is wrong!");
    HeroUpdates::OnPanelOpened();
    tabCtrl->OnTabSelected = [this](int) { ShowEntries(); };
    tabCtrl->SelectTab(0);
    grid->SetItemCallbackAction({this, &UIAwakeChoosePanel::OnEntryClicked});
    // Owned heroes may change while the panel is open, so the entries are built again from the new
    // data.
    Watch(EmDataType::HERO_DATA_LIST, &UIAwakeChoosePanel::ShowEntries);
  }
  void OnConfirm() { CloseClick(); }

 private:
  using Entries = std::vector<RewardItemDataCheck>;

  // Entries for the tab of owned heroes. Stars are compared in whole units of kOneStar, the unit
  // of the table's value.
  Entries Heroes() const {
    Entries entries;
    for (const auto& hero : HeroQueries::GetAllHero()) {
      if (hero->heroTmpl->star / kOneStar == stars_)
        entries.push_back({MakeEntry(static_cast<int32_t>(EItemType::Hero), hero->heroTmpl->heroID), hero});
    }
    // Moves heroes in the arena formation behind the rest and keeps the order within both groups.
    // If A and C of A, B, C, D are in it, the list becomes B, D, A, C.
    std::ranges::stable_partition(entries, [](const auto& entry) { return !entry.InArena(); });
    int32_t card = 0;  // which stands for any hero of these stars
    if (stars_ == 3) card = Constants().generalCardPurple;
    if (stars_ == 4) card = Constants().generalCardRed;
    if (stars_ == 5) card = Constants().generalCardGold;
    // Added after the sorting above, so the card comes last, behind even the heroes in the arena.
    if (BagDataCenter::GetItemNumLongByID(card) > 0)
      entries.push_back({MakeEntry(static_cast<int32_t>(EItemType::NormalItem), card)});
    return entries;
  }
  Entries Fragments() const {
    Entries entries;
    HeroFragments::SortHeroDebrisList();
    for (const auto& stack : HeroFragments::GetHeroDebrisData()) {
      const auto row = stack->heroDebrisTmpl;
      // Stacks without a row are left out. The entry carries the number needed to make the hero,
      // not the number owned, which the cell and the rules look up themselves.
      if (row && row->star / kOneStar == stars_)
        entries.push_back({MakeEntry(FragmentKindOf(*row), row->heroID, row->synthesis)});
    }
    return entries;
  }
  void ShowEntries() {
    Entries entries = tabCtrl->curSelect() == 0 ? Heroes() : Fragments();
    // The entries are new objects at every redraw, so ticks are found by kind and id; comparing
    // pointers would never match.
    for (RewardItemDataCheck& each : entries) each.isCheck = IsChosen(*chosen_, *each.entry);
    grid->SetInfoList(entries, item);
    chosenCount->SetText(TextOf("Heroes_ChosenToLeave", chosen_->size(), needed_));
  }
  void OnEntryClicked(UISuperGridItemCtrl& cell) {
    // Either the choices have changed and the text key is empty, or nothing has changed and the
    // key says why. A redraw is needed only in the first case, to move the ticks and the count.
    const std::string_view refusal =
        ToggleAwakenChoice(*chosen_, *cell.Data<RewardItemDataCheck>()->entry, needed_, *forbidden_);
    if (!refusal.empty()) return Toast(refusal);
    ShowEntries();
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIAwakeChooseItemCtrl> item{"item"};
  Field<UILabel> chosenCount{"chosenCount"};
  int32_t stars_ = 0, needed_ = 0;
  Shared<AwakenChoices> chosen_;
  Shared<List<int32_t>> forbidden_;
};
const PanelClass<UIAwakeChoosePanel, &UIAwakeChoosePanel::OnConfirm> kAwakeChoosePanel(
    panels::UIAwakeChoosePanel);
const PanelSample kAwakeChooseSample(
    panels::UIAwakeChoosePanel,
    {.player = "trainer", .args = [] {
       return Args{3, MakeShared<AwakenChoices>(), 2, NamedHeroes(GrowupAwakenVODataCenter::All().front())};
     }});

// What an awakening would give back of all that its materials have cost.
class HeroAwakeningRestitutionPanel : public PanelOf<panels::HeroAwakeningRestitutionPanel> {
 public:
  // A null list of awards shows as an empty grid. The hero's id must be set before the panel
  // opens, and an id without a row leaves the title empty.
  void OnOpen(AwardList returned) override {
    itemGrid->ShowAwards(returned ? returned : MakeShared<RewardDataList>());
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(awakening->awakenHeroId, false);
    titleLabel->SetText(hero ? TextOf("HeroAwaken_AwakenRestitutionConfirm", TextOf(hero->nameType)) : "");
    StandHero(*guest, awakening->awakenHeroId);
  }
  void OnClose() override { awakening->awakenHeroId = 0; }
  // Sends nothing itself; the real request is made by the page's
  // OnHeroAwakeningRestitutionPanelOk.
  void OnOk() { CloseClick(); }

 private:
  Field<UIModel> guest{"guest"};
  Field<UILabel> titleLabel{"titleLabel"};
  Field<AwardGridCtrl> itemGrid{"itemGrid"};
};
const PanelClass<HeroAwakeningRestitutionPanel, &HeroAwakeningRestitutionPanel::OnOk> kRestitutionPanel(
    panels::HeroAwakeningRestitutionPanel);
const PanelSample kRestitutionSample(
    panels::HeroAwakeningRestitutionPanel, {.args = [] {
      // Stands in for the page, which sets this id before it asks for the preview.
      awakening->awakenHeroId = SampleHero()->heroTmpl->heroID;
      return Args{Rewards{{EItemType::ExpItem, 1001, 2400}, {EItemType::Silver, 0, 36000}}.ToRewardData()};
    }});

// The hero as it was turns into the awakened one.
class UIAwakeModelShowPanel : public PanelOf<panels::UIAwakeModelShowPanel> {
 public:
  void OnOpen(Bean before, Bean after) override {
    if (!before || !after) return LogWarning("obj'length is wrong!");
    StartRoutine(Awaken(MakeShared<HeroData>(before), MakeShared<HeroData>(after)));
  }
  void OnConfirm() { CloseClick(); }

 private:
  // The old hero stands alone for half a second, the effect then plays for one second, and the new
  // hero appears after 1.5 seconds in all. Both heroes are taken by value, so they live on through
  // the waits. The button comes back at the very end, so the change cannot be cut short with it.
  Routine Awaken(Shared<HeroData> before, Shared<HeroData> after) {
    confirmBtn->SetActive(false);
    theatre->Show(*before->heroTmpl, EmModelDisplayType::RecruitModelDisplayInfo);
    co_await Seconds(0.5);
    awakeEffect->Play();
    co_await Seconds(1);
    awakeEffect->Stop();
    theatre->Show(*after->heroTmpl, EmModelDisplayType::RecruitModelDisplayInfo);
    theatre->stage->PlayRecruitEffect();
    confirmBtn->SetActive(true);
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<UIParticleEffect> awakeEffect{"awakeEffect"};
  Field<Node> confirmBtn{"confirmBtn"};
};
const PanelClass<UIAwakeModelShowPanel, &UIAwakeModelShowPanel::OnConfirm> kAwakeShowPanel(
    panels::UIAwakeModelShowPanel);
const PanelSample kAwakeShowSample(panels::UIAwakeModelShowPanel, {.args = [] {
                                     return Args{SampleHero()->heroServerData, SampleGrowth(0, true)};
                                   }});

}  // namespace
}  // namespace game::heroes
