#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/heroes/hero_store.h"

namespace game {

enum class HeroListSortType : int32_t;
struct HeroHelpInfo;

// What all parts of the hero store keep, as HeroStore::State().
struct HeroState {
  HeroList heroDataList;
  std::unordered_map<int64_t, Shared<HeroData>> by_key;
  HeroList beforeEightHeroDataLists;  // the eight of the highest levels
  HeroListSortType CurrentSortType{};
  bool order_stale = false;  // heroes came or changed since the list was sorted by CurrentSortType
  HeroDebrisList heroDebrisDataList;
  std::vector<Shared<HeroHelpInfo>> heroHelpList;  // heroes that others lend for one fight

  // Marks: set with a request, and used up by the hero list that follows it.
  bool isPlayerStrenthedHero = false;  // a level was asked for
  int32_t compoundedHeroId = 0;
  int32_t compoundedHeroCount = 0;  // while above 0, new heroes come without a reveal
  int64_t equipmentChangedHeroKey = 0;
  int64_t equipmentChangedHeroKXAtk = 0;  // its attack against monsters before
  int64_t advancedHeroHeorKey = 0;
  int64_t awakenHeroKey = 0;

  std::vector<int32_t> newGetHeroList;     // who has come, until the city has told of new bonds
  Shared<RewardDataList> rewardCacheList;  // they wait for the end of the reveals
  std::vector<Shared<HeroAttributeBean>> newHeroFromBattle;  // the result of the fight shows them
  std::deque<Shared<HeroAttributeBean>> reveals;             // the first one is on screen, or about to be
  bool reveal_shown = false;
  std::vector<void (*)()> after_reveals;

  Shared<FateList> newEnabledFateList;  // bonds that the city is to tell of; null without any
  std::vector<Shared<HeroSkinInfo>> heroSkinInfolist;
  // Heroes, by key, whose place for an artifact opens with an effect, and those whose effect has been seen.
  std::unordered_set<int64_t> waitForPlayHeroArtifact;
  std::optional<std::vector<int64_t>> playedHeroArtifact;  // read from the preferences on first use
};

}  // namespace game
