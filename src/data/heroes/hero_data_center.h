#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_gear.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_skills.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_values.h"
#include "data/items/item_entry.h"
#include "enums/heroes.h"
#include "net/request_sink.h"
#include "tables/rules/heroes.h"

namespace game {

struct HeroHelpInfo;

struct HeroState {
  HeroList heroDataList;
  std::unordered_map<int64_t, Shared<HeroData>> by_key;
  HeroList beforeEightHeroDataLists;
  HeroListSortType CurrySortType = HeroListSortType::SortByNone;
  bool order_stale = false;  // heroes came or changed since the list was sorted by CurrySortType
  HeroDebrisList heroDebrisDataList;
  std::vector<Shared<HeroHelpInfo>> heroHelpList;

  // Marks: set with a request, and used up by the hero list that follows it.
  bool isPlayerStrenthedHero = false;
  int32_t compoundedHeroId = 0;
  int32_t compoundedHeroCount = 0;  // while above 0, new heroes come without a reveal
  int64_t equipmentChangedHeroKey = 0;
  int64_t equipmentChangedHeroKXAtk = 0;
  int64_t advancedHeroHeorKey = 0;
  int64_t awakenHeroKey = 0;
  bool isUpdateWearSkin = false;

  std::vector<int32_t> newGetHeroList;  // while it is not empty, rewards wait in rewardCacheList
  Shared<RewardDataList> rewardCacheList;
  std::vector<Shared<HeroAttributeBean>> newHeroFromBattle;
  std::deque<Shared<HeroAttributeBean>> reveals;  // the first one is on screen, or about to be
  bool reveal_shown = false;

  Shared<FateList> newEnabledFateList;
  std::vector<Shared<HeroSkinInfo>> heroSkinInfolist;
  std::unordered_set<int64_t> waitForPlayHeroArtifact;
  std::optional<std::vector<int64_t>> playedHeroArtifact;  // read from the preferences on first use
};

// The player's heroes and hero fragments, and the rules about them. Queries return null, 0, false or an empty
// list for whatever is missing.
class HeroDataCenter : public HeroQueries,
                       public HeroReveal,
                       public HeroOrder,
                       public HeroFragments,
                       public HeroGrowth,
                       public HeroValues,
                       public HeroSkills,
                       public HeroSkins,
                       public HeroFates,
                       public HeroGear {
 public:
  static void Clear();
  static Shared<FateList> TakeNewFates() { return std::exchange(State().newEnabledFateList, nullptr); }

  // Answers and requests (hero_list.cpp)
  static void OnHeroDetailedListReceived(const GC_HeroDetailedList_Show_Msg& msg);
  static void OnHeroDecomposeListReceived(const GC_HeroDecomposeList_Msg& msg);
  static void OnHeroResetListReceived(const GC_Hero_reset_Msg& msg);
  static void OnHeroSkillDataReceived(const GC_HeroSkill_Show_Msg& msg);
  static void CompoundHero(int32_t debrisId, int64_t debrisKey, int32_t compoundNum);
  static void EatDrug(int64_t key, bool isAutomatic);
  static void OnKeyPutOn(int64_t key);
  static void AddVanceHero(int64_t) {}
  static void OnHeroLock(bool) {}

  // Each sets a mark and returns what removes it again if the request fails:
  //   CG_UpStep_HeroInfo(key, true, HeroDataCenter::ExpectAdvance(key));
  static RequestEnded ExpectEquipmentChange(int64_t heroKey);
  static RequestEnded ExpectHeroes(int32_t count);  // which come without a reveal
  static RequestEnded ExpectAdvance(int64_t heroKey);
  static RequestEnded ExpectAwakening(int64_t heroKey);
  static void OnPanelOpened();
  static void FlushStrenthedHero();

  static void HeroStrengthed();
  static void HeroLevelUped(const Bean& before, const Bean& after);
  static void HeroStarUped(const Bean& before, const Bean& after);
  static void OnHeroAdvanced(const Bean& before, const Bean& after);
  static void OnHeroEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk);
  static void OnHeroAwakened(const Bean& before, const Bean& after);

  // The effect that unlocks a hero's artifact slot plays once.
  static void CheckIsNewGain(int64_t heroKey);
  static bool IsWaitForPlayArtifactSlotEffect(int64_t heroKey);
  static void AritfactSlotEffectPlayed(int64_t heroKey);
};

}  // namespace game
