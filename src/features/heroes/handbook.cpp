/*
 * Lists the collectable heroes of a camp in two forms. Both start from CollectableHeroes, which
 * builds sorted entries from the collection's table. HeroHandBookUI shows them as one flat grid
 * and opens HeroStaticShowPanel with callbacks that lead to the neighbours. HeroHandBook::Show
 * groups them by quality instead, into a grid whose items each hold a set of hero cells, and
 * clicks in any group come back to its OnClickHero.
 */
#include "features/heroes/handbook.h"

#include <algorithm>
#include <map>

#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_handbook.h"
#include "data/heroes/hero_values.h"
#include "engine/base/callback_argument.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroHandBookPanel.h"
#include "panels/HeroStaticShowPanel.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/tabs.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_class_word.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/lists/cell_copies.h"
#include "widgets/stage/hero_theatre.h"

namespace game::heroes {
namespace {

const ComponentClass<HeroHandBook> kHandBookClass;

using Entries = std::vector<Shared<ItemInfo>>;

// In the order of the collection, last additions first.
Entries CollectableHeroes(int32_t camp) {
  Entries entries;
  for (const heroCollectTemplateVO* row : HeroHandbook::PagesOf(camp)) {
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(row->heroID, false);
    // A row whose hero has no template is left out, so the list can be shorter than the
    // collection.
    if (!hero) continue;
    const auto entry = entries.emplace_back(MakeShared<ItemInfo>());
    entry->itemId = hero->heroID;
    entry->itemType = static_cast<int32_t>(EItemType::Hero);
    // Entries carry the level cap, not the level of a hero that the player owns.
    entry->itemLv = HeroGrowth::GetHeroMaxLevel(hero->heroID);
    entry->heroQuality = hero->heroQuality;
    entry->isGrey = !HeroHandbook::IsUnlocked(hero->heroID);
    entry->instantTween = true;
    entry->sortValue = row->order;
  }
  // Higher order values come first. Rows with equal values keep the order of the table.
  std::ranges::stable_sort(entries, std::greater(), [](const auto& entry) { return entry->sortValue; });
  return entries;
}

// One quality's share of the list. The click handler travels with the data, because the hero cells
// are made inside the group's item, out of the outer grid's reach.
struct HerHandBookItemData : Record {
  int32_t heroNewQuality = 0;
  Entries heroInfos;
  Callback<UISuperGridItemCtrl&> on_click;
};

struct TitleColors {
  Color top, bottom;
};
// Found by quality less one, so these serve the qualities 1 to 3. For others the title keeps the
// gradient it has.
constexpr TitleColors kTitleColors[] = {{Color::Hex(0x3FB710), Color::Hex(0xC7FFAB)},
                                        {Color::Hex(0xBB1EFC), Color::Hex(0xFCA6FF)},
                                        {Color::Hex(0xFF7800), Color::Hex(0xFFDE6A)}};

// The heroes of one quality, below its name.
class HeroHandBookItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto group = Data<HerHandBookItemData>();
    titleLab->SetText(TextOf(Join("heroQuality_", group->heroNewQuality)));
    SetTitleColors(group->heroNewQuality);
    // Cells are added but not removed. An item that showed eight heroes and now gets five keeps
    // eight cells and hides the last three.
    while (cells_.size() < group->heroInfos.size())
      cells_.emplace_back(&CopyCell<UIChooseHeroItem>(*heroSample, *heroTable, Join("hero", cells_.size())));
    for (size_t i = 0; i < cells_.size(); ++i) {
      cells_[i]->node().SetActive(i < group->heroInfos.size());
      if (i >= group->heroInfos.size()) continue;
      cells_[i]->SetInfo(group->heroInfos[i], true);
      // The cell may have been marked while it showed another hero, so the mark is cleared with
      // each filling.
      cells_[i]->SetSelectedState(false);
      cells_[i]->SetCallbackAction(group->on_click);
    }
  }

 private:
  void SetTitleColors(int32_t quality) {
    if (quality < 1 || quality > std::ssize(kTitleColors)) return;
    const TitleColors& colors = kTitleColors[quality - 1];
    titleLab->SetGradient(true, colors.top, colors.bottom);
  }

  Field<UILabel> titleLab{"titleLab"};
  Field<Node> heroTable{"heroTable"};
  Field<Node> heroSample{"heroSample"};
  std::vector<Ref<UIChooseHeroItem>> cells_;
};
const ComponentClass<HeroHandBookItem> kGroupClass;

// The developers' list of all heroes. It opens the static view, which pages through the list.
class HeroHandBookUI : public PanelOf<panels::HeroHandBookPanel> {
 public:
  void OnOpen() override {
    // Both handlers are in place before the first tab is selected, so that this selection can
    // already fill the grid.
    btnTabCtrl->OnTabSelected = {this, &HeroHandBookUI::OnTabSelected};
    heroSuperGrid->SetItemCallbackAction({this, &HeroHandBookUI::OnClickHero});
    btnTabCtrl->SelectTab(1);
  }

 private:
  void OnTabSelected(int camp) {
    // The tab's number serves as the camp. The list is kept because clicks and steps refer to it
    // by index.
    heroes_ = CollectableHeroes(camp);
    heroSuperGrid->SetInfoList(heroes_, heroTempObj, {.bResetPos = true});
  }
  void OnClickHero(UISuperGridItemCtrl& cell) { ShowHero(cell.nDataIndex); }
  // Each step comes back here with its own index and opens the view with a new pair of neighbours.
  // At index 0 the previous one is null and the next leads to 1.
  void ShowHero(int32_t index) {
    heroSuperGrid->SelectItem(index);
    Open(panels::HeroStaticShowPanel, heroes_[static_cast<size_t>(index)]->itemId, StepTo(index - 1),
         StepTo(index + 1));
  }
  // Null beyond the list.
  Shared<CallbackArgument> StepTo(int32_t index) {
    if (index < 0 || index >= std::ssize(heroes_)) return nullptr;
    // Holds the index and not the hero, so heroes_ is read only when the step is taken.
    return MakeShared<CallbackArgument>(Callback<>(&Scope(), [this, index] { ShowHero(index); }));
  }

  Field<UITabCtrl> btnTabCtrl{"btnTabCtrl"};
  Field<UISuperGrid> heroSuperGrid{"heroSuperGrid"};
  Field<UIChooseHeroItem> heroTempObj{"heroTempObj"};
  Entries heroes_;
};
const PanelClass<HeroHandBookUI> kHandBookPanel(panels::HeroHandBookPanel);
const PanelSample kHandBookSample(panels::HeroHandBookPanel, {.player = "veteran"});

// Any hero at its level cap.
class HeroStaticShowPanel : public PanelOf<panels::HeroStaticShowPanel> {
 public:
  void OnOpen(int32_t hero, Shared<CallbackArgument> previous, Shared<CallbackArgument> next) override {
    // Either callback may be null at an end of the list, or both when the view is opened without a
    // list. The matching button is then hidden.
    prev_ = previous;
    next_ = next;
    prevBtnObj->SetActive(!!prev_);
    nextBtnObj->SetActive(!!next_);
    ShowHeroBaseData(hero);
  }
  void OnClose() override { prev_ = next_ = nullptr; }

  void OnClickAllAttributes() { allAttributs->SetActive(true); }
  void OnAllAttributesBgClick() { allAttributs->SetActive(false); }
  void OnPrevBtnClicked() { Run(prev_); }
  void OnNextBtnClicked() { Run(next_); }

 private:
  // Takes the callback by value on purpose: calling it can open this panel again, and OnOpen then
  // overwrites prev_ and next_. The copy keeps the callback alive until its call returns.
  static void Run(Shared<CallbackArgument> action) {
    if (action) action->Call();
  }
  void ShowHeroBaseData(int32_t heroId) {
    allAttributs->SetActive(false);
    const auto record = HeroValues::MakeHeroStaticShowData(heroId, HeroGrowth::GetHeroMaxLevel(heroId));
    // Without a record the method leaves before it touches the model or the texts. Only the page
    // of all attributes has been closed by then.
    if (!record || !record->HeroTempl) return;
    theatre->Show(*record->HeroTempl, EmModelDisplayType::HeroPanelHeroDisplayInfo, 0,
                  HeroValues::GetHeroPower(record));
    DisplayModelManager::PlayHeroBornSound(heroId);
    labelLevel->SetText(TextOf("Level_Short", record->Lv));
    labelHeroPosition->Show(*record->HeroTempl);
    heroDesc->SetText(TextOf(record->HeroTempl->heroDesc));
    // Includes inactive blocks, since any that lie under allAttributs have just been hidden with
    // it.
    for (HeroAttributeCtrl* block : node().GetComponentsInChildren<HeroAttributeCtrl>(Inactive::Include))
      block->SetData(*record);
    skillCells->Show(heroId, record->Lv);
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<HeroClassWord> labelHeroPosition{"labelHeroPosition"};
  Field<UILabel> heroDesc{"heroDesc"};
  Field<Node> allAttributs{"allAttributs"};
  Field<HeroSkillCells> skillCells{"skillCells"};
  Field<Node> prevBtnObj{"prevBtnObj"};
  Field<Node> nextBtnObj{"nextBtnObj"};
  Shared<CallbackArgument> prev_, next_;
};
const PanelClass<HeroStaticShowPanel, &HeroStaticShowPanel::OnClickAllAttributes,
                 &HeroStaticShowPanel::OnAllAttributesBgClick, &HeroStaticShowPanel::OnPrevBtnClicked,
                 &HeroStaticShowPanel::OnNextBtnClicked>
    kStaticPanel(panels::HeroStaticShowPanel);
const PanelSample kStaticSample(panels::HeroStaticShowPanel, {.args = [] { return Args{10015}; }});

}  // namespace

void HeroHandBook::Show(int32_t camp) {
  // Sorted in descending order, so the highest quality comes first. Within a group the heroes keep
  // the order of CollectableHeroes.
  std::map<int32_t, Shared<HerHandBookItemData>, std::greater<>> by_quality;
  for (const auto& entry : CollectableHeroes(camp)) {
    auto& group = by_quality[entry->heroQuality];
    // Looking up a new quality creates a null entry, which gets its group here with the first
    // hero.
    if (!group) group = MakeShared<HerHandBookItemData>();
    group->heroNewQuality = entry->heroQuality;
    group->on_click = {this, &HeroHandBook::OnClickHero};
    group->heroInfos.push_back(entry);
  }
  // A camp without heroes leaves the former list and its mark as they were.
  if (by_quality.empty()) return;
  std::vector<Shared<HerHandBookItemData>> groups;
  for (const auto& [quality, group] : by_quality) groups.push_back(group);
  // The mark refers to a cell and not to a hero. The new list may fill that cell with someone
  // else, and filling clears its state, so the old mark must be forgotten.
  marked_ = nullptr;
  handBookTable->SetInfoList(groups, groupSample, {.varyH = true, .bResetPos = true});
}

void HeroHandBook::OnClickHero(UISuperGridItemCtrl& cell) {
  // A second click on the marked hero does nothing, so onHeroClick is not called twice in a row
  // for the same cell.
  if (marked_ == &cell) return;
  // All groups share this handler, so a single mark is enough to keep one hero selected across
  // them.
  if (marked_) marked_->SetSelectedState(false);
  marked_ = &cell;
  cell.SetSelectedState(true);
  // The cast holds because Show hands this handler to the groups, and they set it on
  // UIChooseHeroItem cells only.
  const auto& hero = static_cast<UIChooseHeroItem&>(cell).tmpl;
  if (hero) onHeroClick(hero);
}

}  // namespace game::heroes
