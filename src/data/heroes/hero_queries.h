/*
 * Declares static lookups over the heroes that HeroStore keeps, the list of help heroes, and a few
 * lookups on template rows that need no owned hero. The class adds no data of its own, so each
 * call reads the state as it is at that moment.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "data/heroes/hero_store.h"
#include "data/items/item_entry.h"

namespace game {

struct HeroHelpInfo;

// Which heroes the player has.
class HeroQueries : public HeroStore {
 public:
  // Both setters replace the whole list, so the later call wins.
  static void SetHeroHelpList(const Shared<List<Shared<HeroHelpInfo>>>& list);
  static void SetHeroHelpListInWarhighest(const Shared<List<Bean>>& list);
  static const std::vector<Shared<HeroHelpInfo>>& GetHeroHelpList();

  // Owned heroes, in list order
  static const HeroList& GetAllHero();
  static HeroList GetHeroData(int32_t Camp = 0, bool includeElite = false);
  static int32_t GetHeroDataCount() { return static_cast<int32_t>(GetAllHero().size()); }
  // Null if no owned hero has the key.
  static Shared<HeroData> GetHeroDataByKey(int64_t heroKey);
  static Shared<HeroData> GetHeroDataByHeroKey(int64_t heroKey);  // also the heroes of the labyrinth
  static int32_t GetHeroIndexByHeroKey(int64_t heroKey);
  static Shared<HeroData> GetHeroDataByIndex(int32_t index);
  // Several owned heroes can share a template id; this gives the first in list order.
  static Shared<HeroData> GetHeroDataByHeroId(int32_t heroId);
  static HeroList GetHerosByHeroId(int32_t heroId);
  static int32_t GetHeroCountByHeroId(int32_t heroId);
  static HeroList GetHerosByBaseHeroId(int32_t baseHeroId);
  // 0 if no form of the hero is owned.
  static int32_t GetHeroHeighestStarByHeroBaseID(int32_t baseHeroId);
  static Shared<HeroData> GetHighestStarHeroDataByBaseID(int32_t baseHeroID);
  // Exactly this star, unlike the lookups named "from star".
  static HeroList GetHerosByStar(int32_t star);
  // Camp 0 is any camp. "From star" is that star or more.
  static HeroList GetHerosByCampFromStar(int32_t camp, int32_t star);
  static bool HasLegendaryHeroFromStar(int32_t star);
  static Shared<HeroData> GetContractHeroData();
  static HeroList GetPvPHeroData();
  static ItemInfo::HeroType LockOf(const Shared<HeroData>& hero);

  // Read from the template row, so the hero need not be owned; 0 without a row.
  static int32_t GetHeroStarByHeroId(int32_t heroId);
  static Ptr<const HeroTemplateVO> GetHeroTemplateWhileStarIs(int32_t curryHeroId, int32_t targetStar);
  static std::vector<int32_t> GetReincarnationList(int32_t heroID);
  static bool IsHeroOwned_Reincarnation(int32_t heroID);
  static bool IsOwnedInAnyForm(int32_t heroID);  // with more or fewer stars, too
  static Ptr<const HeroFragmentTemplateVO> GetHeroFragmentID_Reincarnation(int32_t heroID);
};

}  // namespace game
