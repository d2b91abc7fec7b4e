/*
 * Shows the player's heroes as a filtered, sorted list and the chosen one in detail. Class tabs,
 * sorting and changed hero data all lead to FillList, which rebuilds the list, settles who is
 * chosen and ends in ShowHero. A click on a hero or a page tab needs ShowHero alone. Upgrade
 * changes the shared card and the purse, then announces HERO_DATA_LIST, which OnOpen has tied to
 * ShowList.
 */
#include "features/hero/hero_panel.h"

#include "core/short_number.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "engine/format.h"
#include "features/hero/public/sample_player.h"
#include "panels/HeroPanel.h"
#include "shell/pop_tips.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/ui_context.h"

namespace game {

static const PanelClass<HeroPanel> kPanel(UIPanelDefine::HeroPanel,
                                          {{"OnSortListClick", &HeroPanel::OnSortListClick},
                                           {"OnSortClick", &HeroPanel::OnSortClick},
                                           {"OnUpgradeClick", &HeroPanel::OnUpgradeClick},
                                           {"OnUpgradeTenClick", &HeroPanel::OnUpgradeTenClick}});

namespace {

constexpr int kGearPage = 1;

// Orders of the list, the greatest first.
struct Sorting {
  // An entry's index is the number that OnSortClick takes and sorting_ keeps.
  std::string_view name;
  int64_t (*key)(const HeroCard& hero);
};
constexpr Sorting kSortings[] = {
    {"Level", [](const HeroCard& hero) -> int64_t { return hero.level; }},
    {"Stars", [](const HeroCard& hero) -> int64_t { return hero.stars; }},
    {"Quality", [](const HeroCard& hero) -> int64_t { return static_cast<int64_t>(hero.quality); }},
    {"Power", [](const HeroCard& hero) { return hero.Power(); }}};

// A hero that has learned something shares its luck with the player.
void TakeGift(const HeroCard& hero, SamplePlayer::Purse& purse) {
  // Counted from the level just reached, and given once per Upgrade call however many levels it
  // gained. Level 20 brings 2000 gold, 5 gems and 2 books; below level 4 the division leaves no
  // gems.
  const SamplePlayer::Purse more = {100 * hero.level, hero.level / 4, 2};
  purse.gold += more.gold;
  purse.gems += more.gems;
  purse.books += more.books;
  constexpr int32_t kLessonBook = 1001;
  CommonRewardPanel::Show(Rewards{
      {EItemType::Silver, 0, more.gold},
      {EItemType::Diamond, 0, more.gems},
      {EItemType::ExpItem, kLessonBook,
       more.books}}.ToRewardData());
}

}  // namespace

void HeroPanel::OnWake() {
  classes->OnTabSelected = {this, &HeroPanel::OnClassTab};
  pages->OnTabSelected = {this, &HeroPanel::OnPageTab};
  grid->SetItemCallbackAction({this, &HeroPanel::OnHeroClick});
}

void HeroPanel::OnOpen(const Args& /*args*/) { Watch(EmDataType::HERO_DATA_LIST, &HeroPanel::ShowList); }

void HeroPanel::FillList(GridUpdate how) {
  const auto& all = SamplePlayer::Get().heroes;
  heroes_.clear();
  // Only the shared handles are copied, so the list and the player keep seeing the same cards.
  std::ranges::copy_if(all, std::back_inserter(heroes_),
                       [this](const auto& hero) { return !class_ || hero->kind == *class_; });
  const auto key = kSortings[sorting_].key;
  // Heroes with equal keys stay in the player's order. The comparison must remain strict, as the
  // sort requires.
  std::ranges::stable_sort(heroes_, [key](const auto& a, const auto& b) { return key(*a) > key(*b); });
  grid->SetInfoList(heroes_, heroItem, how);
  sortName->SetText(kSortings[sorting_].name);
  count->SetText(Format("{0:N0} / {1:N0}", heroes_.size(), all.size()));

  // Looked up after sorting, since the grid needs the position in the new order. A chosen hero
  // that the filter has dropped gives way to the first in the list; an empty list leaves nobody
  // chosen.
  auto place = std::ranges::find(heroes_, chosen_);
  if (place == heroes_.end()) place = heroes_.begin();
  chosen_ = heroes_.empty() ? nullptr : *place;
  grid->NotifySelect(static_cast<int>(place - heroes_.begin()));
  ShowHero();
}

void HeroPanel::ShowHero() {
  const SamplePlayer::Purse& purse = SamplePlayer::Get().purse;
  gold->SetText(ShortNumber(purse.gold));
  gems->SetText(ShortNumber(purse.gems));
  books->SetText(ShortNumber(purse.books));
  stage->SetShown(chosen_ != nullptr);
  sheet->SetShown(chosen_ != nullptr);
  pageNews->SetActive(chosen_ && chosen_->news);
  // By now the stage and the sheet are hidden and the purse is up to date; the rest needs a hero.
  if (!chosen_) return;
  stage->Show(*chosen_);
  sheet->Show(*chosen_, purse);
  // One level still open is enough for both buttons, because Upgrade stops at the limit by itself.
  for (UIButton* button : {&*upgrade, &*upgradeTen})
    button->SetEnabled(chosen_->level < chosen_->MostLevel());
}

void HeroPanel::OnHeroClick(UISuperGridItemCtrl& cell) {
  chosen_ = cell.Data<HeroCard>();
  grid->NotifySelect(cell.nDataIndex);
  ShowHero();
}

void HeroPanel::OnClassTab(int index) {
  // Tab 0 stands for all classes, so the others are one ahead of the enum: tab 3 becomes 2, Hunt.
  class_ = index == 0 ? std::nullopt : std::optional(static_cast<HeroClass>(index - 1));
  FillList({.bResetPos = true});
}

// Who looks at the gear has seen the news.
void HeroPanel::OnPageTab(int index) {
  // Cleared on the shared card, so it stays cleared when another hero is chosen. ShowHero then
  // hides pageNews.
  if (index == kGearPage && chosen_) chosen_->news = false;
  ShowHero();
}

void HeroPanel::OnSortListClick() { sortList->SetActive(!sortList->IsActive()); }

void HeroPanel::OnSortClick(int32_t sorting) {
  // Keeps the index valid for kSortings: 7 becomes 3, the order by power.
  sorting_ = std::clamp<int32_t>(sorting, 0, std::size(kSortings) - 1);
  sortList->SetActive(false);
  FillList({.bResetPos = true});
}

// Buys levels one by one until the number is reached or Try refuses. With gold for only three of
// ten levels, the three are kept and count as success; a refusal is told only when no level was
// gained.
void HeroPanel::Upgrade(int levels) {
  if (!chosen_) return;
  using enum SamplePlayer::Upgrade;
  SamplePlayer& player = SamplePlayer::Get();
  SamplePlayer::Upgrade result = Done;
  const int32_t before = chosen_->level;
  while (levels-- > 0 && result == Done) result = player.Try(*chosen_);
  if (chosen_->level > before) {
    TakeGift(*chosen_, player.purse);
    // Comes after the gift, so that the redrawn purse already holds it.
    UiContext::Current().data.ReceiveData(EmDataType::HERO_DATA_LIST);
  } else {
    // Both callers ask for at least one level, so the result can't be Done here and the last case
    // is LacksBooks.
    UIPopTipsManager::PopText(result == Highest     ? "More stars come first"
                              : result == LacksGold ? "Not enough gold"
                                                    : "Not enough lesson books");
  }
}

}  // namespace game
