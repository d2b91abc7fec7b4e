#pragma once

#include <array>

#include "data/equipment/props.h"
#include "engine/base/signal.h"

namespace game {

// The player's pieces of equipment, who wears them, and what a hero should wear.
class EquipmentDataCenter {
 public:
  static constexpr std::array kSlots = {EquipmentPartType::Head, EquipmentPartType::Jacket,
                                        EquipmentPartType::Shoes, EquipmentPartType::Weapon,
                                        EquipmentPartType::SuperWeapon};
  struct Events {
    Signal<> RefreshHeroEquipments;  // what is worn may have changed
    Signal<> RefreshStrengthenData;  // after strengthening or recasting
    Signal<> ReceiveRecast;
    Signal<> RefreshRecast;  // a recast was kept or dropped
  };
  static Events& Instance();

  static const EquipmentList& GetDataList();  // in the order of arrival
  static Shared<EquipmentInfo> GetDataByID(int64_t id);
  static EquipmentList GetDataListByConfID(int32_t confID);
  static EquipmentList GetEquipmentsByHero(int64_t heroKey);
  static Shared<EquipmentInfo> GetEquipmentByHeroPart(int64_t heroKey, EquipmentPartType partType);
  static EquipmentList GetNoWearEquipments();  // best first
  static EquipmentList GetBagEquipments();     // the same, alike pieces as one with their Count
  // The unworn pieces that are alike in id, level, experience and camp, in the order of each kind's first.
  static std::vector<EquipmentList> GroupByEqualEquipment();

  // For the hero's career, without his own piece: those that others wear first, then the best.
  static EquipmentList GetDataListByPart(const HeroData& hero, EquipmentPartType part);
  static bool IsThereAnyWearableEquipment(const HeroData& hero);  // of his camp, too
  // Dots go by quality and level, in constant time; the best pieces are found by their worth for the hero.
  static int64_t LeadOfUnworn(const HeroData& hero, EquipmentPartType part);
  static int64_t LeadOfUnworn(const HeroData& hero);  // in all slots
  static void PutOnBest(const HeroData& hero);  // and tells if nothing better or something finer is there
  static void RefreshOneKeyWearRedPoint(const HeroData& hero);
  static Shared<EquipmentInfo> FindBestSuitablePartEquipment(const HeroData& hero, EquipmentPartType part);
  static EquipmentList FindBestSuitableEquipments(const HeroData& hero);
};

// The slots of a hero: from the store, or another player's from the records that came with him.
class EquipmentParts {
 public:
  explicit EquipmentParts(const HeroData& hero);
  Shared<EquipmentInfo> GetPart(EquipmentPartType partType) const;
  EquipmentList GetHeroWearsEquipments() const;  // in the order of the slots
  bool IsEmpty() const { return GetHeroWearsEquipments().empty(); }
  static std::string_view GetEmptyIcon(EquipmentPartType partType);

 private:
  int64_t hero_key_;
  EquipmentList shown_;
};

}  // namespace game
