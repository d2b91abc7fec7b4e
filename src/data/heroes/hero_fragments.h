/*
 * Declares the calls through which stacks of hero fragments are received, updated, sorted, counted
 * and looked up. The members are static and declare no data here; the list they share is reached
 * through GetHeroDebrisData.
 */
#pragma once

#include <cstdint>
#include <span>

#include "data/heroes/hero_store.h"

namespace game {

// The fragments that heroes are composed from.
class HeroFragments : public HeroStore {
 public:
  static void OnHeroDebrisListReceived(std::span<const Shared<HeroFragmentMsgBean>> beanList);
  static void OnUpdateDebrisList(const GC_Update_HeroFragment_Info_Msg& msg);
  static void UpdateCanCompound(HeroDebrisData& stack);
  static void CalculateHeroDebrisSortValue(HeroDebrisData& stack);
  static void RecalculateDebrisSortValue();
  static void RemoveHeroDebris(int32_t debrisID);
  static void SortHeroDebrisList();
  static int32_t HeroDebrisSortFunc(const Shared<HeroDebrisData>& a, const Shared<HeroDebrisData>& b);
  static const HeroDebrisList& GetHeroDebrisData();
  static bool HasBlankScraps();  // which can stand for those of any hero
  // Counts the stacks in the list, not the fragments in them: one stack of 30 gives 1.
  static int32_t GetHeroDebrisDataCount() { return static_cast<int32_t>(GetHeroDebrisData().size()); }
  static Shared<HeroDebrisData> GetHeroDebrisDataByIndex(int32_t index);
  static Shared<HeroDebrisData> GetHeroDebrisDataByID(int32_t heroId);
  static int32_t GetHeroDebrisCountByID(int32_t id);
  // Returned by value, unlike GetHeroDebrisData, which hands out a reference.
  static HeroDebrisList GetCanComposeDebrisData();
  static int32_t GetFisrtCompoundableFramentIndex();
};

}  // namespace game
