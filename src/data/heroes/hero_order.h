#pragma once

#include <cstdint>

#include "data/heroes/hero_data.h"
#include "data/heroes/hero_store.h"

namespace game {

enum class HeroListSortType : int32_t;

// The orders that all hero lists share. They are stable, and heroes without a row come last.
namespace MUtils {

HeroList SortHeroList(HeroList list);                   // trial heroes first, then by star, power and id
HeroList& SortHeroListTrait(HeroList& list);            // moves trial heroes to the front
HeroList& SortHeroListEliteTranscript(HeroList& list);  // moves the heroes of the labyrinth to the front

}  // namespace MUtils

// As the player has chosen: trial heroes first, then by the order's keys, each descending.
void SortForList(HeroList& heroes, HeroListSortType order);

// The orders of the owned heroes.
class HeroOrder : public HeroStore {
 public:
  // Comparisons return below 0 if the first hero comes first: in the order the player has chosen, by
  // `sortValue` (the reincarnated ones, then by power), by power alone, or by star, power and smaller id.
  static int32_t Compare(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t HeroSortFunc(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t SortHeroByPower(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t StortHeroByHeroList(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static void SortHeroList();  // by `sortValue`
  static int64_t CalculateHeroSortValue(const HeroData& data);
  static int32_t GetSortedHeroIndexByHeroKey(int64_t heroKey, HeroListSortType sortType);
  // The key before (true) or after (false) this one; 0 at either end.
  static int64_t GetSortedPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey, HeroListSortType sortType);
  static int64_t GetPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey);

  // The eight heroes of the highest levels.
  static void UpdateTopEight();
  static Shared<HeroData> GetMaxLevelHero();
  static int32_t LowestLevelOfTopEight();
  static int32_t PlaceInTopEight(const Shared<HeroData>& hero);  // the position, or -1
  static bool IsInTopEight(int64_t key);
  static bool HeroIsUpgrade(int32_t heroLv);  // whether those eight allow the level after this one
  static int32_t CalculateHeroAttackAddition(const HeroAttributeBean& hero);
  static HeroList GetMemberHeroList();  // those eight without the first of them
  static HeroList GetMemberHeroList(const Shared<HeroData>& left_out);
  static int32_t CountMembersAtLevel(int32_t levelLimit);  // or above it, without the first
};

}  // namespace game
