/*
 * Answers questions about the owned heroes by scanning heroDataList in the shared hero state, or
 * through by_key when a hero's own key is given. The filters are small tests handed to list
 * helpers, so a search for one hero gives the first match in list order. Results share their
 * heroes with the store, so a change to a hero shows in both. The last lookups start from a
 * template id: they read its row, then go through its base id or awakening list to owned heroes or
 * related rows.
 */
#include "data/heroes/hero_queries.h"

#include <algorithm>

#include "data/heroes/guest_heroes.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/lists.h"
#include "protocol/war.h"
#include "tables/rules/heroes.h"

namespace game {
namespace {

template <class Test>
HeroList OwnedWhere(Test test) {
  return Where(HeroQueries::GetAllHero(), test);
}

auto OfHeroId(int32_t id) {
  return [id](const Shared<HeroData>& hero) { return hero->heroServerData->heroId == id; };
}

auto OfStar(int32_t star) {
  return [star](const Shared<HeroData>& hero) { return hero->heroTmpl->star == star; };
}

// `group` points to a member that itself holds a function, so `guests.*group` picks the function
// and the second parentheses call it. The lists of all registered guests are joined without
// removing duplicates.
HeroList Guests(HeroList (*GuestHeroes::*group)()) {
  HeroList heroes;
  for (const GuestHeroes& guests : Registered<GuestHeroes>::All()) {
    for (auto& hero : (guests.*group)()) heroes.push_back(std::move(hero));
  }
  return heroes;
}

// Camp 0 is tested first, so the hero's row is not read in that case.
bool IsOfCamp(const HeroData& hero, int32_t camp) { return camp == 0 || hero.heroTmpl->campType == camp; }

}  // namespace

void HeroQueries::SetHeroHelpList(const Shared<List<Shared<HeroHelpInfo>>>& list) {
  State().heroHelpList.clear();
  // The new list shares its entries with the one passed in. A null list leaves the help list
  // empty.
  if (list) State().heroHelpList = *list;
}

void HeroQueries::SetHeroHelpListInWarhighest(const Shared<List<Bean>>& list) {
  State().heroHelpList.clear();
  if (!list) return;
  for (const Bean& record : *list) {
    // Wraps the plain record so that both setters fill the same list. Fields of HeroHelpInfo that
    // are not set here keep their defaults.
    auto help = MakeShared<HeroHelpInfo>();
    help->rolekey = record->key;
    help->heroDetailed = record;
    State().heroHelpList.push_back(std::move(help));
  }
}

HeroList HeroQueries::GetHeroData(int32_t Camp, bool includeElite) {
  HeroList heroes = includeElite ? Guests(&GuestHeroes::team) : HeroList();  // of every camp
  for (const auto& hero : GetAllHero()) {
    // A negative Camp counts as any camp, since max(-1, 0) is 0.
    if (IsOfCamp(*hero, std::max(Camp, 0))) heroes.push_back(hero);
  }
  return heroes;
}

Shared<HeroData> HeroQueries::GetHeroDataByKey(int64_t heroKey) {
  const auto found = State().by_key.find(heroKey);
  return found == State().by_key.end() ? nullptr : found->second;
}

// Owned heroes win over guests, and the team over the assistants, if a key occurs in more than one
// group.
Shared<HeroData> HeroQueries::GetHeroDataByHeroKey(int64_t heroKey) {
  const auto has_key = [&](const Shared<HeroData>& hero) { return hero->Key() == heroKey; };
  if (auto hero = GetHeroDataByKey(heroKey)) return hero;
  if (auto hero = FirstWhere(Guests(&GuestHeroes::team), has_key)) return hero;
  return FirstWhere(Guests(&GuestHeroes::assistants), has_key);
}

// The position is tied to the present order of the list, so it must be looked up again after a
// sort or a change of the list.
int32_t HeroQueries::GetHeroIndexByHeroKey(int64_t heroKey) {
  return IndexWhere(GetAllHero(), [&](const auto& hero) { return hero->Key() == heroKey; });
}

Shared<HeroData> HeroQueries::GetHeroDataByIndex(int32_t index) { return EntryAt(GetAllHero(), index); }

Shared<HeroData> HeroQueries::GetHeroDataByHeroId(int32_t heroId) {
  return FirstWhere(GetAllHero(), OfHeroId(heroId));
}

HeroList HeroQueries::GetHerosByHeroId(int32_t heroId) { return OwnedWhere(OfHeroId(heroId)); }

int32_t HeroQueries::GetHeroCountByHeroId(int32_t heroId) {
  // Counts in place, without building the list that GetHerosByHeroId returns.
  return static_cast<int32_t>(std::ranges::count_if(GetAllHero(), OfHeroId(heroId)));
}

HeroList HeroQueries::GetHerosByBaseHeroId(int32_t baseHeroId) {
  return OwnedWhere([&](const auto& hero) { return hero->heroTmpl->baseheroID == baseHeroId; });
}

int32_t HeroQueries::GetHeroHeighestStarByHeroBaseID(int32_t baseHeroId) {
  const auto hero = GetHighestStarHeroDataByBaseID(baseHeroId);
  return hero ? hero->heroTmpl->star : 0;
}

Shared<HeroData> HeroQueries::GetHighestStarHeroDataByBaseID(int32_t baseHeroID) {
  Shared<HeroData> best;
  for (const auto& hero : GetHerosByBaseHeroId(baseHeroID)) {
    // A tie keeps the earlier hero: of stars 5, 6 and 6 the first 6 is returned.
    if (!best || hero->heroTmpl->star > best->heroTmpl->star) best = hero;
  }
  return best;
}

HeroList HeroQueries::GetHerosByStar(int32_t star) { return OwnedWhere(OfStar(star)); }

HeroList HeroQueries::GetHerosByCampFromStar(int32_t camp, int32_t star) {
  return OwnedWhere([&](const auto& hero) { return hero->heroTmpl->star >= star && IsOfCamp(*hero, camp); });
}

bool HeroQueries::HasLegendaryHeroFromStar(int32_t star) {
  return std::ranges::any_of(GetAllHero(), [&](const auto& hero) {
    return hero->heroTmpl->star >= star && hero->heroTmpl->heroQuality == kLegendaryQuality;
  });
}

Shared<HeroData> HeroQueries::GetContractHeroData() {
  return FirstWhere(GetAllHero(), [](const auto& hero) { return hero->IsTrial(); });
}

HeroList HeroQueries::GetPvPHeroData() {
  return OwnedWhere([](const auto& hero) { return HeroDots::IsOnPvpFormation(*hero); });
}

ItemInfo::HeroType HeroQueries::LockOf(const Shared<HeroData>& hero) {
  // A lockHero other than 1 counts as unlocked, and so does a null hero.
  return hero && hero->heroServerData->lockHero == 1 ? ItemInfo::HeroType::Locked : ItemInfo::HeroType::None;
}

int32_t HeroQueries::GetHeroStarByHeroId(int32_t heroId) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  return row ? row->star : 0;
}

Ptr<const HeroTemplateVO> HeroQueries::GetHeroTemplateWhileStarIs(int32_t curryHeroId, int32_t targetStar) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(curryHeroId, true);
  // Going through the base id lets any form of the hero serve as the start, whether its star is
  // above or below the target.
  return row ? FormAtStar(row->baseheroID, targetStar) : nullptr;
}

std::vector<int32_t> HeroQueries::GetReincarnationList(int32_t heroID) {
  if (!HeroTemplateVODataCenter::GetTemplateVO(heroID, true)) return {};
  return AwakeningList(heroID);
}

bool HeroQueries::IsHeroOwned_Reincarnation(int32_t heroID) {
  // Compares exact template ids from the awakening list, while IsOwnedInAnyForm accepts every
  // owned hero with the same base id.
  return std::ranges::any_of(GetReincarnationList(heroID),
                             [](int32_t id) { return GetHeroDataByHeroId(id) != nullptr; });
}

bool HeroQueries::IsOwnedInAnyForm(int32_t heroID) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroID, true);
  return row && !GetHerosByBaseHeroId(row->baseheroID).empty();
}

Ptr<const HeroFragmentTemplateVO> HeroQueries::GetHeroFragmentID_Reincarnation(int32_t heroID) {
  if (!HeroTemplateVODataCenter::GetTemplateVO(heroID, true)) return nullptr;
  const int32_t fragment = FragmentOfLine(heroID);
  return fragment == 0 ? nullptr : HeroFragmentTemplateVODataCenter::GetTemplateVO(fragment, false);
}

const std::vector<Shared<HeroHelpInfo>>& HeroQueries::GetHeroHelpList() { return State().heroHelpList; }

// This is the store's own list, not a copy: a loop over it must not add or remove heroes.
const HeroList& HeroQueries::GetAllHero() { return State().heroDataList; }

}  // namespace game
