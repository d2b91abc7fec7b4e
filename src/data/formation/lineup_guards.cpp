/*
 * Judges what giving up the chosen heroes would do to the saved teams, and puts it into words for
 * the player. LineUpsSurvive finds teams that would lose their last hero; the Tell functions name
 * the chosen heroes who are in a team and add the fates that would end. The remaining helpers
 * gather the keys of a choice, look for trial heroes and fit a saved team to a number of slots.
 */
#include "data/formation/lineup_guards.h"

#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_entry.h"
#include "data/lists.h"
#include "shell/texts.h"

namespace game {
namespace {

// The range of types includes both ends. A trial hero keeps a team alive only where
// trial_heroes_count is set.
struct LineUpGuard {
  GuardedMode mode;
  int32_t first_type, last_type;  // the formations' battle types
  bool trial_heroes_count;
};
constexpr LineUpGuard kLineUpGuards[] = {
    {GuardedMode::CrossAlliance, 117, 119, true},
    {GuardedMode::CrossArena, 111, 116, false},
    {GuardedMode::PlaneWar, 121, 121, false},
};
constexpr int32_t kMainMaterialSlot = 0;

bool IsTrialKey(int64_t key) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
  return hero && hero->IsTrial();
}

}  // namespace

bool LineUpsSurvive(GuardedMode mode, std::span<const int64_t> chosen) {
  const LineUpGuard guard =
      FirstWhere(kLineUpGuards, [&](const LineUpGuard& row) { return row.mode == mode; });
  const auto counts = [&](int64_t key) {
    return key != CommonFormation::kEmptySlot && (guard.trial_heroes_count || !IsTrialKey(key));
  };
  const auto goes = [&](int64_t key) { return counts(key) && Contains(chosen, key); };
  const auto stays = [&](int64_t key) { return counts(key) && !Contains(chosen, key); };
  for (int32_t type = guard.first_type; type <= guard.last_type; ++type) {
    // Each load overwrites totalPower() and highestPower() as a side effect.
    const auto saved = CommonFormation::LoadFormation(CommonFormation::ConvertType(type));
    // Fails a team only if it loses a hero and nobody who counts stays. For {7, 8}, choosing 7
    // passes while 8 counts, but not if 8 is an uncounted trial hero. A team that had nobody to
    // count passes.
    if (saved && std::ranges::any_of(*saved, goes) && std::ranges::none_of(*saved, stays)) return false;
  }
  return true;
}

std::string_view WhyLineUpsNeed(std::span<const int64_t> chosen) {
  if (!LineUpsSurvive(GuardedMode::PlaneWar, chosen)) return "airShip49";
  return LineUpsSurvive(GuardedMode::CrossArena, chosen) ? "" : "crossArena106";
}

std::string TellWhoFights(std::span<const int64_t> chosen) {
  std::string names;
  for (const int64_t key : chosen) {
    const auto hero = CommonFormation::IsInAnyTeam(key) ? HeroQueries::GetHeroDataByKey(key) : nullptr;
    if (hero && hero->heroTmpl) names += (names.empty() ? "" : ", ") + TextOf(hero->heroTmpl->nameType);
  }
  return names.empty() ? "" : TextOf("Team_FightsThere", names);
}

std::string TellWhoFights(std::span<const int64_t> chosen, std::string_view question) {
  const std::string names = TellWhoFights(chosen);
  return Join(names, names.empty() ? "" : "\n", question);
}

std::string TellLosses(std::span<const int64_t> chosen) {
  const std::string fighters = TellWhoFights(chosen), fates = HeroFates::TellEndingFates(chosen);
  return Join(fighters, fighters.empty() || fates.empty() ? "" : "\n", fates);
}

std::string TellLosses(std::span<const int64_t> chosen, std::string_view question) {
  const std::string losses = TellLosses(chosen);
  return Join(losses, losses.empty() ? "" : "\n", question);
}

std::vector<int64_t> ChosenHeroKeys(const std::map<int32_t, std::vector<int64_t>>& materials,
                                    bool removeMainMat) {
  std::vector<int64_t> keys;
  for (const auto& [slot, heroes] : materials) {
    if (slot != kMainMaterialSlot || !removeMainMat) keys.insert(keys.end(), heroes.begin(), heroes.end());
  }
  return keys;
}

std::vector<int64_t> ChosenHeroKeys(std::span<const Shared<ItemInfo>> items) {
  std::vector<int64_t> keys;
  for (const auto& item : items) keys.push_back(item->key);
  return keys;
}

bool HasOnlyTrialHeroes(std::span<const int64_t> heroKeys) {
  const auto trial_heroes = std::ranges::count_if(heroKeys, IsTrialKey);
  // The first test keeps a team without heroes from passing as 0 of 0.
  return trial_heroes > 0 && trial_heroes == CommonFormation::FormationHaveHeroNum(heroKeys);
}

std::vector<int64_t> FitLineUp(std::span<const int64_t> saved, int32_t usable, int32_t size) {
  std::vector<int64_t> keys(saved.begin(), saved.end());
  // The first resize drops heroes beyond the usable slots, the second sets the length: {1, 2, 3}
  // with 2 usable of 5 becomes 1, 2 and three empty slots. Negative counts are raised to 0 because
  // resize takes an unsigned size.
  keys.resize(std::max(usable, 0), CommonFormation::kEmptySlot);
  keys.resize(std::max(size, 0), CommonFormation::kEmptySlot);
  return keys;
}

}  // namespace game
