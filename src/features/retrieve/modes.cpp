/*
 * Holds the rules behind the pages of the retrieve screen: what each one lists, what keeps a thing
 * back, what the automatic choice may take and what it costs. Heroes, equipment and ornaments are
 * turned into fresh ItemInfo entries, and later questions about a thing go by such an entry and
 * its key. PageOf hands out a page's row, WhyNot adds the checks that depend on what is already
 * chosen, and ChooseForPlayer runs a page's fills rule and WhyNot together. Entries are copies of
 * one moment, so IsAsShown holds them against the live data again before anything is taken.
 * Nothing is remembered here between calls.
 */
#include "features/retrieve/modes.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <tuple>

#include "data/arena/arena_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/refine.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_compound.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_rebirth.h"
#include "data/heroes/hero_uses.h"
#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_rules.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/retrieve.h"
#include "tables/rules/heroes.h"
#include "tables/static_data_center.h"

// The retrieve screen gives back what was put into heroes and gear. Each of its pages has its own rules.
namespace game::retrieve {
namespace {

using F = CommonFormation;
using HeroType = ItemInfo::HeroType;
using SourceType = ItemInfo::HeroSourceType;

// The grade of a hero counts in units of kStar, so this is three whole stars. The bound is
// included.
constexpr int32_t kHighestSpareStar = 3 * kStar;  // of heroes that are renewed without a choice
// Included as well: a piece of grade 3 is still spare, one of grade 4 is not.
constexpr int32_t kHighestSpareGrade = 3;         // of equipment that is split without a choice
// Grade 5 itself already asks for the tick, grade 4 does not.
constexpr int32_t kFirstGuardedGrade = 5;         // of equipment that is split after a further tick

// Stable, so entries with equal keys keep the order in which they came. A key of several parts is
// compared from left to right, and a minus sign turns the order of that part around.
template <class Key>
void SortBy(Entries& entries, Key key) {
  std::ranges::stable_sort(entries, {}, key);
}

// The level that the hero has by itself.
int32_t OwnLevel(const HeroAttributeBean& hero) { return HasLentLevel(hero.key) ? hero.originalLv : hero.lv; }

// Copies the hero into a new entry, so that marks set on the entry later don't touch the hero
// himself. His template has to be there; HeroesWhere sees to that for its own heroes.
Entry EntryOf(const HeroData& hero) {
  const HeroAttributeBean& record = *hero.heroServerData;
  const auto entry = MakeShared<ItemInfo>();
  entry->itemType = static_cast<int32_t>(EItemType::Hero);
  entry->key = entry->heroKey = record.key;
  entry->itemId = hero.heroTmpl->heroID;
  entry->count = 1;
  // With a lent level the hero counts by originalLv. IsAsShown compares with the same OwnLevel, so
  // a change of the lent level alone doesn't make the entry look outdated.
  entry->itemLv = OwnLevel(record);
  entry->grade = hero.heroTmpl->star;
  entry->tavernQuestId = record.tavernQuestId;
  // Only a first value. HeroesToSplit may overwrite it with UnSplit and HeroesToRenew with
  // Formation, and the automatic choice for heroes takes nobody whose mark differs from None.
  entry->heroType = record.lockHero == 1 ? HeroType::Locked : HeroType::None;
  entry->isGoldPurpleHero = hero.heroTmpl->reincarnation == 1;
  // The camp, by which the panel filters. Entries of gear keep their refine level in the same
  // member, so it may be read as a camp on pages of heroes only.
  entry->sortValue = hero.heroTmpl->campType;
  entry->sourceType = SourceType{record.isTrial};
  entry->showLevelChangeColor = false;
  entry->fightsInTeam = F::IsInAnyTeam(record.key);
  return entry;
}

// Trial heroes and heroes without a template drop out before the test is asked, so a test can rely
// on the template.
template <class Test>
Entries HeroesWhere(Test test) {
  Entries entries;
  for (const auto& hero : HeroQueries::GetAllHero()) {
    if (hero->heroTmpl && !hero->IsTrial() && test(*hero)) entries.push_back(EntryOf(*hero));
  }
  return entries;
}

// Everybody is listed, even those who can't be given up. These are marked UnSplit, which
// WhyHeroIsNotRetired turns into a reason and SplitsUnasked into a refusal.
Entries HeroesToSplit() {
  Entries entries = HeroesWhere([](const HeroData&) { return true; });
  for (const Entry& entry : entries) {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(entry->itemId, false);
    if (row && row->canresolve == 1) entry->heroType = HeroType::UnSplit;
  }
  // Lowest level first, and at the same level the higher itemId first: ids 10 and 12, both at
  // level 1, come out as 12, 10.
  SortBy(entries, [](const Entry& e) { return std::pair(e->itemLv, -e->itemId); });
  return entries;
}

// The hero's own level decides: one who shows a high lent level while his originalLv is 1 is left
// out.
Entries HeroesToReset() {
  Entries entries = HeroesWhere([](const HeroData& hero) { return OwnLevel(*hero.heroServerData) > 1; });
  // Highest level first, then by camp, then the higher itemId first.
  SortBy(entries, [](const Entry& e) { return std::tuple(-e->itemLv, e->sortValue, -e->itemId); });
  return entries;
}

// Selection and order are taken as HeroRebirthControl gives them; nothing is filtered or sorted
// here.
Entries HeroesForRebirth() {
  Entries entries;
  for (const auto& hero : HeroRebirthControl::GetHeroRebirthList(0)) entries.push_back(EntryOf(*hero));
  return entries;
}

// A hero at level 1 still belongs here if his stepLv is above 0.
Entries HeroesToRenew() {
  Entries entries = HeroesWhere([](const HeroData& hero) {
    return OwnLevel(*hero.heroServerData) > 1 || hero.heroServerData->stepLv > 0;
  });
  for (const Entry& entry : entries) {
    // The mark works twice: heroType is the first part of the sort key below, and
    // WhyHeroIsNotRenewed refuses whoever carries it.
    if (ArenaDataCenter::SlotInFormation(entry->key)) entry->heroType = HeroType::Formation;
    entry->fightsInTeam = false;  // here only the line-up counts, whose heroes have to stay
  }
  SortBy(entries, [](const Entry& e) {
    return std::tuple(e->heroType, e->grade, e->isGoldPurpleHero, e->itemId, e->itemLv);
  });
  return entries;
}

// Worn pieces stand last.
template <class Piece>
Entry PieceEntry(const Piece& record, EItemType kind, int32_t id, int32_t grade, ItemInfo::EquipType worn) {
  const auto entry = MakeShared<ItemInfo>();
  entry->itemType = static_cast<int32_t>(kind);
  entry->key = record.key;
  entry->itemId = id;
  entry->count = 1;
  entry->itemLv = record.lv;
  entry->grade = grade;
  // Set for a worn piece only. The lists sort by it first, and WhyWornStays takes it as the sign
  // that a hero wears the piece.
  if (record.heroKey != 0) entry->equipType = worn;
  return entry;
}

// Serves two pages: splitting lists each piece, renewing only those that have been improved.
Entries Equipment(bool only_improved) {
  Entries entries;
  for (const auto& piece : BagDataCenter::GetEquipsInBag()) {
    const EquipBagInfo& record = *piece->equipBagInfo;
    // Either kind of improvement is enough. A piece at lv 0 that has been refined stays in, one at
    // lv 0 without refinement is passed over.
    if (only_improved && record.lv < 1 && !EquipRefine::IsEquipRefine(record.key)) continue;
    const EquipTemplateVO& row = *piece->equipTemplateVO;
    // This is a second pointer to the entry just put into the list, so the members set below reach
    // the list too.
    const Entry entry = entries.emplace_back(PieceEntry(record, EItemType::EquipmentAndDebris, row.equipID,
                                                        row.grade, ItemInfo::EquipType::Equip));
    entry->isGoldPurpleHero = row.isGold != 0;
    entry->sortValue = EquipRefine::GetEquipRefineLev(record.key);
  }
  // Low grades come first, then by isGold, refine level and level. ChooseForPlayer walks from the
  // front, so this order also decides what is picked automatically.
  SortBy(entries, [](const Entry& e) {
    return std::tuple(e->equipType, e->grade, e->isGoldPurpleHero, e->sortValue, e->itemLv);
  });
  return entries;
}

// The level alone doesn't bring an ornament in: it takes a refine level or a pearl of at least 1.
Entries OrnamentsToRenew() {
  Entries entries;
  for (const auto& piece : OrnamentDataCenter::GetOrnamentsInBag()) {
    const OrnamentsInfo& record = *piece->OrnamentBagInfo;
    if (record.refinelv < 1 && ornaments::PearlsIn(*piece) < 1) continue;  // it would bring nothing
    const OrnamentsTemplateVO& row = *piece->ornamentsTempVO;
    entries.push_back(
        PieceEntry(record, EItemType::ornaments, row.ornamentsID, row.grade, ItemInfo::EquipType::Ornament));
    entries.back()->sortValue = record.refinelv;
  }
  SortBy(entries, [](const Entry& e) { return std::tuple(e->equipType, e->grade, e->sortValue, e->itemLv); });
  return entries;
}

// For a hero who is gone this gives no reason. Callers that act on the answer therefore have to
// ask IsAsShown as well, as OnDoBtnClick does first.
std::string_view WhyHeroIsNotReset(const ItemInfo& entry) {
  const auto hero = HeroQueries::GetHeroDataByKey(entry.key);
  return hero ? WhyHeroStays(*hero, HeroUse::Weakened) : "";
}

// UnSplit is set by HeroesToSplit, so the entry has to come from that list. WhyHeroesStay is asked
// about this hero alone here; WhyNot asks it again about the whole group.
std::string_view WhyHeroIsNotRetired(const ItemInfo& entry) {
  return entry.heroType == HeroType::UnSplit ? "Retreve_unsplithero_prompt"
                                             : WhyHeroesStay(std::array{entry.key});
}

std::string_view WhyHeroIsNotReborn(const ItemInfo& entry) { return WhyHeroesStay(std::array{entry.key}); }

// Whatever forbids a reset forbids this too and is reported first; a place in the arena line-up is
// the further reason.
std::string_view WhyHeroIsNotRenewed(const ItemInfo& entry) {
  if (const std::string_view why = WhyHeroIsNotReset(entry); !why.empty()) return why;
  return entry.heroType == HeroType::Formation ? "Retreve_pvphero_prompt_reborn" : "";
}

// Page::obstacle is a plain function pointer and can't carry a captured text, so each text key
// makes a function of its own.
template <const char* kWhy>
std::string_view WhyWornStays(const ItemInfo& entry) {
  return entry.equipType == ItemInfo::EquipType::None ? "" : kWhy;
}
// Named arrays, because a template argument of type const char* can't be a string literal.
constexpr char kWornIsNotSplit[] = "BagEquipCanNotSplit";
constexpr char kWornIsNotRenewed[] = "Retreve_equipHasHero_prompt_reborn";
constexpr char kWornOrnamentIsNotRenewed[] = "Retreve_ornamentHasHero_prompt_reborn";

// All conditions must hold, so only a hero who is barely trained and needed nowhere passes. The
// star bound is excluded: a hero exactly at resolveHeroStar is left for the player to choose by
// hand.
bool SplitsUnasked(const ItemInfo& entry) {
  return entry.heroType == HeroType::None && entry.itemLv <= 1 && !entry.fightsInTeam &&
         !HasLentLevel(entry.key) && entry.grade < StaticDataCenter::GetConstVO()->resolveHeroStar;
}

// Whether the player keeps another copy of the hero when he and these are gone.
bool HasDouble(const ItemInfo& entry, std::span<const Entry> gone) {
  // The entry must belong to a hero the player still has, as his template is read at once.
  const auto hero = HeroQueries::GetHeroDataByKey(entry.key);
  // Copies are found by baseheroID, so their heroID may differ. Of three copies A, B and C, A has
  // a double while nobody is gone, B has one in C once A is gone, and C has none once A and B are
  // gone.
  return std::ranges::any_of(
      HeroQueries::GetHerosByBaseHeroId(hero->heroTmpl->baseheroID), [&](const auto& other) {
        return other != hero && !other->IsTrial() &&
               std::ranges::none_of(gone, [&](const Entry& each) { return each->key == other->Key(); });
      });
}

// Those of whom the workshop can make heroes with one more star right now.
std::vector<int64_t> WantedInWorkshop(const Entries& heroes) {
  // A set, so the workshop is asked once for each number of stars, however many heroes share it.
  std::set<int32_t> stars;
  for (const Entry& entry : heroes) stars.insert(entry->grade);
  std::vector<int64_t> keys;
  for (const int32_t star : stars) {
    for (const auto& compound : UIRedPointHeroCompoundManager::GetOneKeyCompounds(star)) {
      for (const auto& each : std::views::join(compound->materials)) {
        // Materials of other kinds are passed over, since the caller compares the result with hero
        // keys.
        if (each.IsHero()) keys.push_back(each.material.key);
      }
    }
  }
  return keys;
}

// Those whom a player misses least, first: of the fewest stars, and doubles before others. Of a hero with
// more than one star the last copy is not among them, nor is anybody who can help another one to a star.
Entries MissedLeastFirst(const Entries& heroes) {
  Entries doubles, others;
  const std::vector<int64_t> wanted = WantedInWorkshop(heroes);
  for (const Entry& entry : heroes) {
    if (!SplitsUnasked(*entry) || Contains(wanted, entry->key)) continue;
    // The doubles found so far count as gone, so each one taken makes it harder for the next copy,
    // and one always stays.
    if (HasDouble(*entry, doubles)) {
      doubles.push_back(entry);
    } else if (entry->grade <= kStar) {
      others.push_back(entry);
    }
  }
  doubles.insert(doubles.end(), others.begin(), others.end());
  // Doubles were put in front and the sort is stable, so they lead within each grade. Doubles of
  // two stars and of one star, with another hero of one star, become: the double of one star, the
  // other hero, the double of two.
  SortBy(doubles, [](const Entry& e) { return e->grade; });
  return doubles;
}
// The last piece of a kind may be the one that a hero is to wear.
bool IsSpareGear(const ItemInfo& entry) {
  // The entry's own count is always 1, so the number in the bag has to be read from the record.
  return entry.grade <= kHighestSpareGrade &&
         BagDataCenter::GetEquipByKey(entry.key)->equipBagInfo->count > 1;
}
// The level is not asked, since trained heroes are just what this page lists. Heroes marked Locked
// or Formation fail by heroType.
bool RenewsUnasked(const ItemInfo& entry) {
  return entry.heroType == HeroType::None && entry.grade <= kHighestSpareStar && !HasLentLevel(entry.key);
}

// The column is a template argument, so that each price makes a function that fits Page::diamonds.
// A grade without a row costs 0.
template <int32_t ResolveTemplateVO::*kPrice>
int32_t PriceByGrade(const ItemInfo& entry) {
  const auto row = ResolveTemplateVODataCenter::GetTemplateVO(entry.grade, true);
  return row ? (*row).*kPrice : 0;
}

constexpr auto kEquip = ERetrieveItemType::Equip;
// Rows stand in the order of RetrieveType, because PageOf uses its value as the index; moving a
// row or an enumerator alone would give a page the rules of another. Members left out keep the
// defaults of Page: one thing at a time, Rebron, heroes, no automatic choice and no price. Reset
// and rebirth carry no question, as they don't open the result dialog.
const Page kPagesByType[kPages] = {
    {.title = "D_Function_Retrieve",
     .hint = "Retrieve_ResetHint",
     .help = "RetrieveHeroResetHelp",
     .action = "Retrieve_Reset",
     .none = "Retrieve_NobodyTrained",
     .choose_first = "RetrieveHeroUseEmpty",
     .candidates = HeroesToReset,
     .obstacle = WhyHeroIsNotReset,
     .diamonds = [](const ItemInfo&) { return StaticDataCenter::GetConstVO()->resetHeroConsume; }},
    {.title = "Id_General_resolve",
     .hint = "Retrieve_SplitHint",
     .help = "RetrieveHeroSplitHelp",
     .action = "Retrieve_Retire",
     .question = "RetrieveHeroSplitShow",
     .none = "Retrieve_NobodyHere",
     .choose_first = "RetrieveHeroUseEmpty",
     .nothing_to_fill = "RetrieveNoPurpleHero",
     .limit = 6,
     .operation = ERetrieveType::Split,
     .candidates = HeroesToSplit,
     .obstacle = WhyHeroIsNotRetired,
     .fills = SplitsUnasked},
    {.title = "heroRebirth1",
     .hint = "heroRebirth2",
     .help = "heroRebirth7",
     .action = "Retrieve_Rebirth",
     .none = "Retrieve_NoLegend",
     .choose_first = "RetrieveHeroUseEmpty",
     .candidates = HeroesForRebirth,
     .obstacle = WhyHeroIsNotReborn},
    {.title = "Retrieve_SplitEquipment",
     .hint = "Retrieve_SplitEquipmentHint",
     .help = "RetrieveEquipSplitHelp",
     .action = "Retrieve_Split",
     .question = "RetrieveEquipSplitShow",
     .none = "Retrieve_NoGear",
     .choose_first = "RetrieveEquipUseEmpty",
     .nothing_to_fill = "RetrieveNoPurpleEquip",
     .limit = 6,
     .operation = ERetrieveType::Split,
     .things = kEquip,
     .candidates = [] { return Equipment(false); },
     .obstacle = WhyWornStays<kWornIsNotSplit>,
     .fills = IsSpareGear},
    {.title = "Retrieve_RenewEquipment",
     .hint = "Retrieve_RenewHint",
     .help = "RetrieveEquipRebronHelp",
     .action = "Retrieve_Renew",
     .question = "RetrieveEquipRebornShow",
     .none = "Retrieve_NoImprovedGear",
     .choose_first = "RetrieveEquipUseEmpty",
     .nothing_to_fill = "RetrieveNoPowerEquip",
     .things = kEquip,
     .candidates = [] { return Equipment(true); },
     .obstacle = WhyWornStays<kWornIsNotRenewed>,
     .fills = [](const ItemInfo&) { return true; },
     .diamonds = PriceByGrade<&ResolveTemplateVO::equipRebirth>},
    {.title = "Retrieve_RenewOrnament",
     .hint = "Retrieve_RenewHint",
     .help = "RetrieveOrnamentRebronHelp",
     .action = "Retrieve_Renew",
     .question = "RetrieveOrnamentRebornShow",
     .none = "Retrieve_NoImprovedOrnament",
     .choose_first = "RetrieveEquipUseEmpty",
     .nothing_to_fill = "RetrieveNoPowerOrnament",
     .things = ERetrieveItemType::Ornament,
     .candidates = OrnamentsToRenew,
     .obstacle = WhyWornStays<kWornOrnamentIsNotRenewed>,
     .fills = [](const ItemInfo&) { return true; },
     .diamonds = PriceByGrade<&ResolveTemplateVO::equipRebirth>},
    {.title = "Retrieve_RenewHero",
     .hint = "Retrieve_RenewHeroHint",
     .help = "RetrieveHeroRebronHelp",
     .action = "Retrieve_Renew",
     .question = "RetrieveHeroRebornShow",
     .none = "Retrieve_NobodyTrained",
     .choose_first = "RetrieveHeroUseEmpty",
     .nothing_to_fill = "RetrieveNoPowerHero",
     .candidates = HeroesToRenew,
     .obstacle = WhyHeroIsNotRenewed,
     .fills = RenewsUnasked,
     .diamonds = PriceByGrade<&ResolveTemplateVO::heroRebirth>}};

}  // namespace

// The type has to be one of the enumerators. The panel's page_ is -1 for a moment while it opens
// and must not be looked up then.
const Page& PageOf(RetrieveType type) { return kPagesByType[static_cast<size_t>(type)]; }

// Goes from the entry alone to the group: its own obstacle, the number of places, the hero who has
// to stay, and last what the group as a whole is needed for. The first reason found is the one the
// player reads.
std::string WhyNot(RetrieveType type, const ItemInfo& entry, std::span<const Entry> chosen,
                   std::span<const Entry> listed) {
  const Page& page = PageOf(type);
  if (const std::string_view why = page.obstacle(entry); !why.empty()) return TextOf(why);
  if (page.limit == 1) return "";  // it takes the place of the other
  // With a limit of 6 and six chosen, the seventh is refused here.
  if (std::ssize(chosen) >= page.limit) return TextOf("Retrieve_max_num", page.limit);
  if (!page.HoldsHeroes()) return "";
  std::vector<int64_t> keys = ChosenHeroKeys(chosen);
  keys.push_back(entry.key);
  // With three heroes listed and two of them chosen, the third would cover the list and is
  // refused. The panel passes only the camp on show, ChooseForPlayer all candidates.
  if (std::ranges::all_of(listed, [&](const Entry& each) { return Contains(keys, each->key); }))
    return TextOf("hero_cannot_all_smelter");
  // The obstacle above looked at one hero; this asks about all of them going together.
  return TextOf(WhyHeroesStay(keys));
}

std::string WordFor(std::string_view obstacle) {
  // Keyed by the reasons that the obstacle rules return. A reason without a row here still blocks
  // the thing, only its card gets no word.
  constexpr std::pair<std::string_view, std::string_view> kWords[] = {
      {"HeroCompoundPanel_mineralDefending", "Retrieve_InMine"},
      {"HeroCompoundPanel_arenaDefending", "Retrieve_InArena"},
      {"RetrieveHeroPanel_allStarFormation", "Retrieve_InAllStarTeam"},
      {"crossArena106", "Retrieve_InArena"},
      {"airShip49", "Retrieve_InAirship"},
      {"heroTryOut34", "Cell_Kept"},
      {"HeroCompoundPanel_taverning", "Cell_Away"},
      {"elegy_auto_error", "Cell_Away"},
      {"Retreve_pvestation_prompt_reborn", "Cell_OnGuard"}};
  const auto word =
      std::ranges::find(kWords, obstacle, &std::pair<std::string_view, std::string_view>::first);
  return word == std::end(kWords) ? "" : TextOf(word->second);
}

// Needs a page with a fills rule, which is called without a test; the panel shows the button on
// such pages only. It starts from nothing, so what was chosen by hand doesn't count.
Entries ChooseForPlayer(RetrieveType type, const Entries& candidates) {
  const Page& page = PageOf(type);
  const bool retires = type == RetrieveType::RT_Retrieve;
  Entries chosen;
  for (const Entry& entry : retires ? MissedLeastFirst(candidates) : candidates) {
    // On a page with a limit of 1 the first entry that fits ends the search.
    if (std::ssize(chosen) == page.limit) break;
    if (!page.fills(*entry) || !WhyNot(type, *entry, chosen, candidates).empty()) continue;
    chosen.push_back(entry);
    // The question is about the whole group, so the hero joins first and is taken out again if
    // trained heroes would suffer. The search then goes on with the next.
    if (retires && HeroFates::WeakensTrained(ChosenHeroKeys(chosen))) chosen.pop_back();
  }
  return chosen;
}

// A key alone is not enough: a hero must still have the same heroId and own level, and gear must
// have the same level and be worn by nobody.
bool IsAsShown(const ItemInfo& entry) {
  switch (EItemType{entry.itemType}) {
    case EItemType::Hero: {
      const auto hero = HeroQueries::GetHeroDataByKey(entry.key);
      return hero && hero->heroServerData->heroId == entry.itemId &&
             OwnLevel(*hero->heroServerData) == entry.itemLv;
    }
    case EItemType::EquipmentAndDebris: {
      const auto piece = BagDataCenter::GetEquipByKey(entry.key);
      return piece && piece->equipBagInfo->heroKey == 0 && piece->equipBagInfo->lv == entry.itemLv;
    }
    case EItemType::ornaments: {
      const auto piece = OrnamentDataCenter::GetOrnamentByKey(entry.key);
      return piece && piece->Wearer() == 0 && piece->OrnamentBagInfo->lv == entry.itemLv;
    }
    // The lists above build no entries of other kinds.
    default: return false;
  }
}

std::string LevelText(const ItemInfo& entry) {
  return entry.itemLv > 0 ? TextOf("Level_Cell", entry.itemLv) : "";
}

// One guarded piece among the chosen is enough. Heroes and ornaments don't count, whatever their
// grade, and the result panel adds the condition that the things are split.
bool NeedsTick(std::span<const Entry> chosen) {
  return std::ranges::any_of(chosen, [](const Entry& entry) {
    return EItemType{entry->itemType} == EItemType::EquipmentAndDebris && entry->grade >= kFirstGuardedGrade;
  });
}

}  // namespace game::retrieve
