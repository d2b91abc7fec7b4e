#pragma once

#include <cstdint>
#include <string>

#include "engine/base/shared.h"

namespace game {

// One entry of a list of heroes or items, with everything that its cell shows.
struct ItemInfo : Record {
  enum class ShowType { ST_None, ST_Job, ST_Camp, ST_All };  // which marks a portrait has
  enum class HeroSourceType { Normal, Trial, Target };
  enum class EHideOption { None, Index };  // Index: the cell doesn't number its place
  // Why the hero can't be chosen: he fights in a team, can't be taken apart, guards a stage, is locked by the
  // player; the place isn't open yet; he doesn't fit.
  enum class HeroType { None, Formation, UnSplit, Stationed, Locked, UnOpen, UnUse };
  enum class EquipType { None, Equip, Ornament };  // what a hero who is to be taken apart still wears
  enum class StanceType { None, BossStance, HeroStance, HeroListStance };  // which list he stands in
  static constexpr int32_t kDefaultLockImage = 9001141;

  int64_t key = 0;
  int32_t itemType = 0;  // an EItemType
  int32_t itemId = 0;
  int32_t count = 0;
  int32_t itemLv = 0;
  int32_t heroQuality = 0;
  int64_t sortValue = 0;  // by which a screen sorts its entries
  bool isCheck = false;
  std::string checkMarkSpriteName;  // empty: the default mark
  bool canBeCompoundMaterial = false;
  int32_t compoundMaterialIndex = 0;  // -1: no slot
  int32_t maxCount = 0;
  int32_t grade = 0;
  bool isGrey = false;
  int32_t customIcon = 0;  // replaces the hero's icon if above 0
  int32_t sourceId = 0;
  int32_t whichTeam = 0;        // of two; 0: none
  int32_t lockDifficultID = 0;  // in the twin towers: the number of the team whose place is shut
  ShowType showType = ShowType::ST_Camp;
  HeroSourceType sourceType = HeroSourceType::Normal;
  EHideOption HideOption = EHideOption::Index;
  bool isGoldPurpleHero = false;  // a reborn hero, or a golden piece
  bool isOnFormation = false;
  bool fightsInTeam = false;   // which is marked, and does not keep him from being chosen
  std::string neededFor;       // written on the card of one who has to stay
  std::string customTips;      // why it can't be chosen, told by a tap
  std::string customLockTips;  // the same, on the lock
  bool instantTween = false;   // the check mark doesn't fade in
  bool ignoreLock = false;     // no lock for reasons that lie with the hero
  int64_t tavernQuestId = 0;   // on which the hero is away
  HeroType heroType = HeroType::None;
  EquipType equipType = EquipType::None;
  StanceType stanceType = StanceType::None;
  int64_t heroKey = 0;
  bool showLevelChangeColor = true;  // the level has another colour while a crystal lends it
  std::string comParam;              // whatever one screen adds for its own cells
  int32_t lockImageId = kDefaultLockImage;
  bool isDoubleTowerOnHook = false;  // away in the twin towers
  int32_t skinId = 0;

  int32_t CompareTo(const Shared<ItemInfo>& other) const {
    return other ? (sortValue > other->sortValue) - (sortValue < other->sortValue) : 1;
  }

  // Turns the entry into an empty slot.
  void SetEmpty() {
    compoundMaterialIndex = -1;
    key = heroKey = tavernQuestId = 0;
    itemId = count = itemLv = customIcon = maxCount = grade = skinId = lockDifficultID = 0;
    isCheck = isGoldPurpleHero = isGrey = canBeCompoundMaterial = isDoubleTowerOnHook = false;
    checkMarkSpriteName.clear();
    sourceType = HeroSourceType::Normal;
    instantTween = showLevelChangeColor = true;
    lockImageId = kDefaultLockImage;
  }
};

}  // namespace game
