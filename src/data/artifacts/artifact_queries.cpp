/*
 * Answers questions about the player's artifacts and artifact fragments from the lists in
 * `ArtifactDataCenter::State()`, without changing them. Lookups filter or search those lists, and
 * static data comes from the row kept with each entry or is fetched by id. One helper turns a
 * grade into an icon or model. The load query tries the player's own heroes first and then those
 * of an inspected player. Three registered objects offer the counts, gear checks and fragment
 * checks to code that does not name this class.
 */
#include <algorithm>
#include <array>

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/fragments.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_queries.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/profiles/other_player_data_center.h"
#include "enums/items.h"
#include "shell/screen_slot.h"
#include "tables/by_column.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

const auto& OwnedArtifacts() { return ArtifactDataCenter::State().artifactInBag; }

// An entry without a table row is made for nobody, so the filters built on this drop it.
bool IsMadeFor(const ArtifactDataInfo& artifact, int32_t baseHeroID) {
  return artifact.artifactTempVO && artifact.artifactTempVO->ownHero == baseHeroID;
}

// The last step also serves every grade outside the others, even a lower one.
int32_t StepOfGrade(int32_t grade, const ArtifactTemplateVO& row, const std::array<int32_t, 5>& steps) {
  // Steps count from the row's basicgrade: if that is 3, grade 3 reads index 0, grade 5 index 2,
  // and grade 9 is held at 4. Grade 2 gives -1, which becomes a huge size_t and lands on 4 too.
  // Widening to int64_t keeps the subtraction from overflowing.
  const auto above = static_cast<size_t>(int64_t{grade} - row.basicgrade);
  return steps[std::min(above, steps.size() - 1)];
}

struct OthersArtifact {
  int32_t id = -1, grade = -1;  // -1: no such hero
};
// What a hero of the player who is looked at holds.
OthersArtifact ArtifactOfOther(int64_t heroKey) {
  const auto held_in = [=](const auto& heroes) {
    const auto hero = FirstWhere(ItemsOf(heroes), [=](const auto& each) { return each->key == heroKey; });
    return hero ? OthersArtifact{hero->artifactcode, hero->artifactquality} : OthersArtifact();
  };
  const InspectedPlayer& player = OtherPlayerDataCenter::Inspected();
  if (player.isLadderMatch()) return held_in(player.lmOthersInfo ? player.lmOthersInfo->heroList : nullptr);
  return held_in(player.othersInfo ? player.othersInfo->arenaHeroList : nullptr);
}

int64_t CountArtifacts(int32_t id) { return ArtifactDataCenter::GetArtifactCountByID(id); }
int64_t CountArtifactFragments(int32_t id) { return ArtifactDataCenter::GetArtifactDebrisCountByID(id); }
// Nothing refers to this object by name: constructing it is what registers the two counters under
// their item types, so it must stay at namespace scope.
const Registered<Holding> kArtifactHoldings{{EItemType::Artifact, kAsCell, CountArtifacts},
                                            {EItemType::ArtifactDebris, kAsCell, CountArtifactFragments}};

bool CarriesArtifact(const HeroData& hero) {
  return ArtifactDataCenter::GetArtifactOnHero(hero.Key()) != nullptr;
}
// A lent hero carries none.
int64_t LeadOfArtifact(const HeroData& hero) {
  return hero.IsTrial() ? 0 : ArtifactDataCenter::LeadOfStrongArtifact(hero.Key());
}
const Registered<GearKind> kArtifactGear{{.is_worn = CarriesArtifact, .lead = LeadOfArtifact}};

// Gives nothing for a record of another type or a stack without a row, since the number needed for
// a synthesis comes from that row.
std::optional<FragmentCount> CountInArtifactStack(const Record& entry) {
  const auto* stack = dynamic_cast<const ArtifactDebrisData*>(&entry);
  if (!stack || !stack->debrisTemplate) return std::nullopt;
  return FragmentCount{stack->stackRecord->count, stack->debrisTemplate->synthesis};
}
const Registered<FragmentKind> kArtifactFragments{
    {CountInArtifactStack, [] { return AnyEnough(ArtifactDataCenter::GetArtifactDebrisData()); }}};

}  // namespace

ArtifactList ArtifactDataCenter::GetServerArtifactList(bool isContainsContractHero) {
  return OwnedArtifacts().Where([=](const auto& each) { return isContainsContractHero || !each.IsTrial(); });
}

// The index is a place in the filtered list, so the flag must be the one that list was fetched
// with. If the first artifact is a trial one, the second has index 1 with the flag set and 0
// without it.
int32_t ArtifactDataCenter::GetServerArtifactIndex(const ArtifactData& data, bool isContainsContractHero) {
  return IndexWhere(GetServerArtifactList(isContainsContractHero),
                    [&](const Info& each) { return each->Key() == data.artifactKey; });
}

int32_t ArtifactDataCenter::GetServerArtifactIndex(const ArtifactDataInfo& data,
                                                   bool isContainsContractHero) {
  return data.artifactBagInfo ? GetServerArtifactIndex(*data.artifactBagInfo, isContainsContractHero) : -1;
}

const List<Shared<ArtifactDebrisData>>& ArtifactDataCenter::GetArtifactDebrisData() {
  return State().artifactDebrisList.All();
}

Shared<ArtifactDataInfo> ArtifactDataCenter::GetArtifactByKey(int64_t key) {
  return OwnedArtifacts().Find(key);
}

Shared<ArtifactDataInfo> ArtifactDataCenter::GetArtifactOnHero(int64_t herokey) {
  return OwnedArtifacts().FindIf([=](const auto& each) { return each.artifactBagInfo->heroKey == herokey; });
}

bool ArtifactDataCenter::HasArtifactInBagByHeroID(int32_t baseHeroID) {
  return OwnedArtifacts().FindIf([=](const auto& each) { return IsMadeFor(each, baseHeroID); }) != nullptr;
}

ArtifactList ArtifactDataCenter::GetArtifactListByHeroID(int32_t baseHeroID) {
  return OwnedArtifacts().Where(
      [=](const auto& each) { return IsMadeFor(each, baseHeroID) && !each.IsTrial(); });
}

// Compares no grades. The list is empty once the hero wears a non-trial artifact of its line;
// otherwise it holds every non-trial one of that line, even those on other heroes.
ArtifactList ArtifactDataCenter::GetStrongArtifactListByHero(const HeroData& hero) {
  if (!hero.heroTmpl) return {};
  const ArtifactList artifacts = GetArtifactListByHeroID(hero.heroTmpl->baseheroID);
  const auto is_worn = [&](const Info& each) { return each->artifactBagInfo->heroKey == hero.Key(); };
  return std::ranges::any_of(artifacts, is_worn) ? ArtifactList() : artifacts;
}

Ptr<const ArtifactTemplateVO> ArtifactDataCenter::GetArtifactVO(int32_t baseHeroID) {
  return FirstBy<&ArtifactTemplateVO::ownHero>(baseHeroID);
}

// Each copy is an entry of its own, so entries are counted, worn and trial ones included.
// Fragments lie in a stack with its own count.
int32_t ArtifactDataCenter::GetArtifactCountByID(int32_t ID) {
  return static_cast<int32_t>(std::ranges::count_if(OwnedArtifacts(), [=](const Info& each) {
    return each->artifactTempVO && each->artifactTempVO->artifactID == ID;
  }));
}

int32_t ArtifactDataCenter::GetArtifactDebrisCountByID(int32_t id) {
  const auto stack = State().artifactDebrisList.FindIf(
      [=](const auto& each) { return each.stackRecord->artifactFragmentId == id; });
  return stack ? stack->stackRecord->count : 0;
}

// The quality must match exactly, while the star may exceed the limit. True also means that the
// hero and its row exist, which LeadOfStrongArtifact relies on when it reads both unchecked.
bool ArtifactDataCenter::IsFunctionOpenByHero(int64_t heroKey) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  return hero && hero->heroTmpl && hero->heroTmpl->heroQuality == kLegendaryQuality &&
         hero->heroTmpl->star >= StaticDataCenter::GetConstVO()->artifact_Unlock_Star;
}

// Only artifacts that nobody wears compete with the carried one, and an empty slot ranks 0. A best
// rank of 500 gives 200 against a carried 300, 500 against none, and 0 against a carried 700.
int64_t ArtifactDataCenter::LeadOfStrongArtifact(int64_t heroKey) {
  if (!IsFunctionOpenByHero(heroKey)) return 0;
  const auto rank = [](const ArtifactDataInfo& artifact) {
    return GearRank(artifact.artifactBagInfo->artifactGrade, artifact.GetArtifactStrengLevel());
  };
  const Info carried = GetArtifactOnHero(heroKey);
  const int32_t line = HeroQueries::GetHeroDataByHeroKey(heroKey)->heroTmpl->baseheroID;
  int64_t best = 0;
  for (const Info& other : GetArtifactListByHeroID(line)) {
    if (other->artifactBagInfo->heroKey == 0) best = std::max(best, rank(*other));
  }
  return std::max<int64_t>(best - (carried ? rank(*carried) : 0), 0);
}

int32_t ArtifactDataCenter::GetShowIconByGrade(int32_t artifactGrade, const ArtifactTemplateVO& row) {
  return StepOfGrade(artifactGrade, row, {row.Icon1, row.Icon2, row.Icon3, row.Icon4, row.Icon5});
}

int32_t ArtifactDataCenter::GetModelID(int32_t artifactGrade, const ArtifactTemplateVO& row) {
  return StepOfGrade(
      artifactGrade, row,
      {row.artifactModel1, row.artifactModel2, row.artifactModel3, row.artifactModel4, row.artifactModel5});
}

int32_t ArtifactDataCenter::GetShowOnHeroModelID(int32_t artifactGrade, const ArtifactTemplateVO& row) {
  return StepOfGrade(artifactGrade, row,
                     {row.artifactModelOnHero1, row.artifactModelOnHero2, row.artifactModelOnHero3,
                      row.artifactModelOnHero4, row.artifactModelOnHero5});
}

// The list of GetModelID moved up by one, with the last model doubled as nothing follows it. With
// a basicgrade of 3, grade 3 gives artifactModel2, and grades 6 and 7 both give artifactModel5.
int32_t ArtifactDataCenter::GetNextModelID(int32_t artifactGrade, const ArtifactTemplateVO& row) {
  return StepOfGrade(
      artifactGrade, row,
      {row.artifactModel2, row.artifactModel3, row.artifactModel4, row.artifactModel5, row.artifactModel5});
}

// Counts from 1 at the basicgrade: if that is 3, grade 5 becomes 3. A grade under it is not held
// at 0 as in the overload by id, so grade 1 becomes -1.
int32_t ArtifactDataCenter::GetArtifactGradeInMode(int32_t grade, const ArtifactDataInfo& artifact) {
  return artifact.artifactTempVO ? grade - artifact.artifactTempVO->basicgrade + 1 : 0;
}

int32_t ArtifactDataCenter::GetArtifactGradeInMode(int32_t grade, int32_t artifactId) {
  const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(artifactId, false);
  return row ? std::max(grade - row->basicgrade + 1, 0) : 0;
}

ArtifactDataCenter::HeldModel ArtifactDataCenter::GetLoadArtifactInfo(int64_t heroKey) {
  // Key 0 is nobody, though artifacts in the bag name it as their wearer.
  const Info worn = heroKey != 0 ? GetArtifactOnHero(heroKey) : nullptr;
  if (worn && worn->artifactTempVO) {
    const int32_t grade = worn->artifactBagInfo->artifactGrade;
    return {GetArtifactGradeInMode(grade, *worn), GetShowOnHeroModelID(grade, *worn->artifactTempVO)};
  }
  // Reached for key 0, for a hero on whom no owned artifact is found, and for an artifact without
  // a row. The key is then tried among another player's heroes, but only while their formation
  // screen is in sight.
  const auto others = ScreenSlot<OthersFormationScreen>::Get();
  const OthersArtifact held = others && others->IsInSight() ? ArtifactOfOther(heroKey) : OthersArtifact();
  if (held.id < 1) return {};
  const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(held.id, true);
  const int32_t grade = held.grade - 1;  // answers about others count the grades from one higher
  return {grade, row ? GetShowOnHeroModelID(grade, *row) : 0};
}

}  // namespace game
