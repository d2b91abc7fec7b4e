/*
 * Puts heroes into the orders that lists and battles use, and keeps the eight heroes of highest
 * level. An order is a function that turns a hero into an array of numbers, and one comparison and
 * one sort serve them all. The shared hero list is reordered when another sort type is asked for
 * or its order is marked stale. UpdateTopEight has to run after heroes change, because the level
 * limits, the attack bonus and the member lists read its result.
 */
#include "data/heroes/hero_order.h"

#include <algorithm>
#include <array>
#include <limits>

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/lists.h"
#include "enums/heroes.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr size_t kTopHeroes = 8;
// Lifts reincarnated heroes above others as long as the difference in power is smaller than this.
constexpr int64_t kReincarnationSortBonus = 1000000000;

// Larger keys come first.
using OrderKey = std::array<int64_t, 4>;
using Order = OrderKey (*)(const HeroData&);

int64_t StarKey(const HeroData& hero) {
  // A hero without a template sorts behind those that have one.
  return hero.heroTmpl ? hero.heroTmpl->star : std::numeric_limits<int64_t>::min();
}
int64_t IdKey(const HeroData& hero) { return hero.heroTmpl ? hero.heroTmpl->heroID : 0; }
int64_t PowerKey(const HeroData& hero) { return hero.heroServerData->fightPower; }
int64_t TimeKey(const HeroData& hero) { return hero.heroServerData->getTime; }

// Equal keys leave a stable sort nothing to move and make Compare return 0.
OrderKey ByNothing(const HeroData&) { return {}; }
OrderKey BySortValue(const HeroData& hero) { return {hero.sortValue}; }
OrderKey ByPowerAlone(const HeroData& hero) { return {PowerKey(hero)}; }
OrderKey ByPower(const HeroData& hero) { return {PowerKey(hero), TimeKey(hero)}; }
OrderKey ByLevel(const HeroData& hero) { return {hero.heroServerData->lv, PowerKey(hero), TimeKey(hero)}; }
OrderKey ByStar(const HeroData& hero) { return {StarKey(hero), PowerKey(hero), TimeKey(hero)}; }
OrderKey ByTime(const HeroData& hero) { return {TimeKey(hero)}; }
// On equal star and power the larger hero id comes first, whereas ForBattle negates the id to put
// the smaller one first.
OrderKey ForLists(const HeroData& hero) { return {StarKey(hero), PowerKey(hero), IdKey(hero)}; }
OrderKey ForBattle(const HeroData& hero) { return {StarKey(hero), PowerKey(hero), -IdKey(hero), hero.Key()}; }

Order OrderOf(HeroListSortType type) {
  switch (type) {
    case HeroListSortType::SortByPower: return ByPower;
    case HeroListSortType::SortByLevel: return ByLevel;
    case HeroListSortType::SortByStar: return ByStar;
    case HeroListSortType::SortByTime: return ByTime;
    default: return ByNothing;
  }
}

int32_t CompareBy(Order order, const Shared<HeroData>& a, const Shared<HeroData>& b) {
  if (!a || !b) return 0;
  const OrderKey first = order(*a), second = order(*b);
  // Negative means that a comes first: powers of 900 and 700 give 0 - 1 = -1. A missing hero on
  // either side counts as a tie.
  return (first < second) - (first > second);
}

void SortBy(Order order, HeroList& heroes) {
  const auto before = [order](const auto& a, const auto& b) { return order(*a) > order(*b); };
  // The check spares the sort when the list is already in order, which is common for repeated
  // calls.
  if (!std::is_sorted(heroes.begin(), heroes.end(), before)) {
    std::stable_sort(heroes.begin(), heroes.end(), before);
  }
}

HeroList& MoveToFront(HeroList& heroes, bool (*test)(const Shared<HeroData>&)) {
  // A stable partition keeps the order within both groups, so it can follow a sort without undoing
  // it.
  std::stable_partition(heroes.begin(), heroes.end(), test);
  return heroes;
}

void BringIntoOrder(HeroListSortType type) {
  HeroState& state = HeroStore::State();
  // Nothing is sorted while the type is the same and the order is not marked stale, so code that
  // changes the heroes has to set order_stale.
  if (type == state.CurrentSortType && !state.order_stale) return;
  state.CurrentSortType = type;
  state.order_stale = false;
  // SortByNone still means an order: star, power and id, with trial heroes in front. The named
  // types use their keys alone.
  if (type <= HeroListSortType::SortByNone) {
    state.heroDataList = MUtils::SortHeroList(std::move(state.heroDataList));
  } else {
    SortBy(OrderOf(type), state.heroDataList);
  }
}

const HeroList& TopHeroes() { return HeroStore::State().beforeEightHeroDataLists; }

int32_t PlaceAmongTop(int64_t key) {
  const auto first = HeroOrder::GetMaxLevelHero();
  const int32_t needed = StaticDataCenter::GetConstVO()->levelConfine_FunctionOpenLevel;
  // Until the hero of highest level reaches the opening level, nobody has a place, so IsInTopEight
  // is false even for heroes in the list.
  if (!first || first->heroServerData->lv < needed) return -1;
  return IndexWhere(TopHeroes(), [&](const auto& hero) { return hero->Key() == key; });
}

}  // namespace

HeroList MUtils::SortHeroList(HeroList list) {
  SortBy(ForLists, list);
  SortHeroListTrait(list);
  return list;
}

HeroList& MUtils::SortHeroListTrait(HeroList& list) {
  return MoveToFront(list, [](const Shared<HeroData>& hero) { return hero->IsTrial(); });
}

HeroList& MUtils::SortHeroListEliteTranscript(HeroList& list) {
  return MoveToFront(list, [](const Shared<HeroData>& hero) {
    return hero->heroServerData->sourceId == kLabyrinthHeroSource;
  });
}

void SortForList(HeroList& heroes, HeroListSortType order) {
  // With SortByNone this keeps the given order, unlike BringIntoOrder, and the next step just
  // moves trial heroes to the front.
  SortBy(OrderOf(order), heroes);
  MUtils::SortHeroListTrait(heroes);
}

int32_t HeroOrder::Compare(const Shared<HeroData>& a, const Shared<HeroData>& b) {
  return CompareBy(OrderOf(State().CurrentSortType), a, b);
}

int32_t HeroOrder::HeroSortFunc(const Shared<HeroData>& a, const Shared<HeroData>& b) {
  return CompareBy(BySortValue, a, b);
}

int32_t HeroOrder::SortHeroByPower(const Shared<HeroData>& a, const Shared<HeroData>& b) {
  return CompareBy(ByPowerAlone, a, b);
}

int32_t HeroOrder::StortHeroByHeroList(const Shared<HeroData>& a, const Shared<HeroData>& b) {
  return CompareBy(ForBattle, a, b);
}

// Reads the stored sortValue, so the values have to be calculated before the call.
void HeroOrder::SortHeroList() { SortBy(BySortValue, State().heroDataList); }

int64_t HeroOrder::CalculateHeroSortValue(const HeroData& data) {
  const bool is_reincarnated = data.heroTmpl && data.heroTmpl->reincarnation != 0;
  // A reincarnated hero of power 5000 gets 1000005000 and so passes an ordinary one of power
  // 80000.
  return PowerKey(data) + (is_reincarnated ? kReincarnationSortBonus : 0);
}

int32_t HeroOrder::GetSortedHeroIndexByHeroKey(int64_t heroKey, HeroListSortType sortType) {
  // The index depends on the order of the shared list, so the sorting has to come first.
  BringIntoOrder(sortType);
  return HeroQueries::GetHeroIndexByHeroKey(heroKey);
}

int64_t HeroOrder::GetSortedPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey, HeroListSortType sortType) {
  BringIntoOrder(sortType);
  return GetPreViewHeroKey(lastOrNext, curryHeroKey);
}

int64_t HeroOrder::GetPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey) {
  const int32_t index = HeroQueries::GetHeroIndexByHeroKey(curryHeroKey);
  // True asks for the hero before, false for the one after. The result is 0 when the key is not in
  // the list or there is no neighbour.
  const auto neighbour =
      index < 0 ? nullptr : HeroQueries::GetHeroDataByIndex(lastOrNext ? index - 1 : index + 1);
  return neighbour ? neighbour->Key() : 0;
}

// One pass instead of a sort: this runs after every hero answer.
void HeroOrder::UpdateTopEight() {
  HeroList& top = State().beforeEightHeroDataLists;
  top.clear();
  for (const auto& hero : HeroQueries::GetAllHero()) {
    // The list is kept sorted by level, then power, then time, while the heroes pass through. A
    // full list with a lowest level of 40 skips a hero of level 39; one of level 55 is inserted
    // further up and the ninth is dropped.
    const OrderKey key = ByLevel(*hero);
    auto place = top.end();
    while (place != top.begin() && key > ByLevel(**(place - 1))) --place;
    // The comparison is strict, so a newcomer equal to the last entry of a full list does not
    // replace it.
    if (place == top.end() && top.size() == kTopHeroes) continue;
    top.insert(place, hero);
    if (top.size() > kTopHeroes) top.pop_back();
  }
}

Shared<HeroData> HeroOrder::GetMaxLevelHero() { return EntryAt(TopHeroes(), 0); }

int32_t HeroOrder::LowestLevelOfTopEight() {
  // With fewer than eight heroes this is the lowest of those there are, and with none it is 0.
  return TopHeroes().empty() ? 0 : TopHeroes().back()->heroServerData->lv;
}

int32_t HeroOrder::PlaceInTopEight(const Shared<HeroData>& hero) {
  return hero ? PlaceAmongTop(hero->Key()) : -1;
}

bool HeroOrder::IsInTopEight(int64_t key) { return PlaceAmongTop(key) >= 0; }

bool HeroOrder::HeroIsUpgrade(int32_t heroLv) {
  // The row is that of the level to be reached. If a hero of level 100 finds a row for 101 with a
  // minLevel of 90, the lowest of the top eight must have reached 90; without a row the step is
  // free.
  const auto confine = LevelConfineTemplateVODataCenter::GetTemplateVO(heroLv + 1, false);
  return !confine || LowestLevelOfTopEight() >= confine->minLevel;
}

int32_t HeroOrder::CalculateHeroAttackAddition(const HeroAttributeBean& hero) {
  // Heroes outside the top eight, or before the opening level is reached, get no bonus.
  if (!IsInTopEight(hero.key)) return 0;
  const auto bonus = LevelPropertyTemplateVODataCenter::GetTemplateVO(hero.lv, true);
  return bonus ? bonus->value1 : 0;
}

HeroList HeroOrder::GetMemberHeroList() { return GetMemberHeroList(GetMaxLevelHero()); }

HeroList HeroOrder::GetMemberHeroList(const Shared<HeroData>& left_out) {
  // With no hero to leave out, the whole top list is returned.
  return Where(TopHeroes(), [&](const auto& hero) { return !left_out || hero->Key() != left_out->Key(); });
}

int32_t HeroOrder::CountMembersAtLevel(int32_t levelLimit) {
  return static_cast<int32_t>(std::ranges::count_if(
      GetMemberHeroList(), [&](const auto& hero) { return hero->heroServerData->lv >= levelLimit; }));
}

}  // namespace game
