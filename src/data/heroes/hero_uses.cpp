/*
 * Decides whether a hero can be given up for some use, and if not, gives the key of the text that
 * says why. The reasons stand in one table, each with a test on the hero's record and the mildest
 * use it forbids. WhyHeroStays() goes through it for one hero, WhyHeroesStay() for several and
 * then for the line-ups, and IsSpare() adds conditions that have no text.
 */
#include "data/heroes/hero_uses.h"

#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_follower.h"
#include "data/heroes/hero_queries.h"

namespace game {
namespace {

struct Obstacle {
  bool (*applies)(const HeroAttributeBean& hero);
  // Compared with >=, so an obstacle also forbids the harsher uses; this relies on HeroUse being
  // ordered from mild to harsh.
  HeroUse mildest;  // that it forbids
  std::string_view why;
};

// The team is a template argument because a plain function pointer, as the table holds, cannot
// carry one along.
template <const CommonFormation::Tag& kTeam>
bool StandsIn(const HeroAttributeBean& hero) {
  return CommonFormation::IsInDefFormationByTarget(kTeam, hero.key);
}

constexpr int32_t kLent = 1, kContractPartner = 2;  // HeroAttributeBean::isTrial
using Hero = HeroAttributeBean;
using F = CommonFormation;
// The order counts, as the first match gives the reason: a locked hero in the arena defence is
// reported as locked.
constexpr Obstacle kObstacles[] = {
    {[](const Hero& hero) { return hero.lockHero > 0; }, HeroUse::Replaced, "HeroSystem_HeroLocked"},
    {[](const Hero& hero) { return hero.isTrial == kLent; }, HeroUse::Replaced, "heroTryOut31"},
    {[](const Hero& hero) { return hero.isTrial == kContractPartner; }, HeroUse::Replaced, "heroTryOut34"},
    {[](const Hero& hero) { return hero.tavernQuestId > 0; }, HeroUse::Replaced,
     "HeroCompoundPanel_taverning"},
    {[](const Hero& hero) { return hero.stationedWaveId > 0; }, HeroUse::Weakened,
     "Retreve_pvestation_prompt_reborn"},
    {[](const Hero& hero) { return hero.elegyAutoId > 0; }, HeroUse::UsedUp, "elegy_auto_error"},
    {StandsIn<F::PVPFormationTag_ArenaNewDefense>, HeroUse::Weakened, "HeroCompoundPanel_arenaDefending"},
    {StandsIn<F::PVPFormationTag_MineralDefense>, HeroUse::Weakened, "HeroCompoundPanel_mineralDefending"},
    {StandsIn<F::AllStarFormationTag>, HeroUse::Weakened, "RetrieveHeroPanel_allStarFormation"}};

}  // namespace

std::string_view WhyHeroStays(const HeroData& hero, HeroUse use) {
  for (const Obstacle& obstacle : kObstacles) {
    if (use >= obstacle.mildest && obstacle.applies(*hero.heroServerData)) return obstacle.why;
  }
  // An empty text means that nothing holds the hero back.
  return {};
}

std::string_view WhyHeroesStay(std::span<const int64_t> keys) {
  for (const int64_t key : keys) {
    const auto hero = HeroQueries::GetHeroDataByKey(key);
    // A key without an owned hero is no obstacle here.
    if (!hero) continue;
    if (const std::string_view why = WhyHeroStays(*hero); !why.empty()) return why;
  }
  // Asked last and with all the keys together, after no single hero was held back.
  return WhyLineUpsNeed(keys);
}

bool HasLentLevel(int64_t heroKey) {
  return Registered<HeroFollower>::Any(&HeroFollower::lends_level, heroKey);
}

// Stricter than WhyHeroStays(): a hero who lends his level or stands in a team is not spare, even
// if no obstacle applies.
bool IsSpare(const HeroData& hero) {
  return WhyHeroStays(hero).empty() && !HasLentLevel(hero.Key()) && !F::IsInAnyTeam(hero.Key()) &&
         !F::IsInDefFormationByTarget(F::HangUpFormationTag, hero.Key());
}

}  // namespace game
