#pragma once

#include <array>
#include <vector>

#include "data/bag/bag_entries.h"
#include "engine/base/signal.h"

namespace game {

// The items, equipment and equipment fragments that the player holds. A miss is null, 0 or an empty list.
class BagDataCenter {
 public:
  // Bag types, as requests name them too.
  static constexpr int32_t Equip = 0, Fragment = 1, Item = 2;
  static constexpr int32_t UpdateDelete = 0, UpdateAdd = 1, UpdateModify = 2;
  static constexpr int32_t kEquipPositions = 4;

  using Items = std::vector<Shared<ItemDataInfo>>;
  using Fragments = std::vector<Shared<FragmentDataInfo>>;
  using Equips = std::vector<Shared<EquipDataInfo>>;

  // Set with a request and used up by its answer.
  struct Marks {
    int64_t equipmentChangedKey = 0;
    bool isHeroGiftBagUsed = false;
  };
  static Marks& State();
  // Each sets a mark and returns what removes it again if the request fails.
  static RequestEnded ExpectEnhancement(int64_t equipment);
  static RequestEnded ExpectHeroGift();
  // The piece under `equipmentChangedKey` has changed: its old and its new record.
  // Outlives the login: listeners only.
  static inline Signal<const Shared<EquipBagInfo>&, const Shared<EquipBagInfo>&>
      OnEquipmentEnhanceValueChanged;

  static void ReceiveItemOrFragmentInBag(const GC_Show_ItemBagInfo_List_Msg& msg);
  static void ReceiveEquipInBag(const GC_Show_EquipBagInfo_List_Msg& msg);
  static void UpdateItemOrFragmentInBag(const GC_UpDate_ItemBagInfo_List_Msg& msg);
  static void UpdateEquipInBag(const GC_UpDate_EquipBagInfo_List_Msg& msg);

  static Shared<ItemDataInfo> MakeItemEntry(const Shared<ItemBagInfo>& info);
  static Shared<FragmentDataInfo> MakeFragmentEntry(const Shared<ItemBagInfo>& info);
  static Shared<EquipDataInfo> MakeEquipEntry(const Shared<EquipBagInfo>& info);  // null without a row

  // The stored lists, valid until the next answer.
  static const Items& GetItemsInBag();
  static const Fragments& GetFragmentInBag();
  static const Equips& GetEquipsInBag();

  static Shared<ItemDataInfo> GetItemByID(int32_t id);
  static int64_t GetItemNumLongByID(int32_t id);
  static Items GetEquipmentEXPItems();  // those that give equipment experience

  static Shared<FragmentDataInfo> GetFragmentDataByID(int32_t id);
  static int32_t GetFragmentDataCountByID(int32_t id);

  static Equips GetEquipsNotInHero();
  static Equips GetEquipsInBag(int32_t pos);  // worn or not
  static Equips GetUnwornEquips(int32_t pos);
  static bool HasEquipmentInBagByType(int32_t type);
  static Shared<EquipDataInfo> GetEquipByKey(int64_t key);
  static Shared<EquipDataInfo> GetEquipById(int32_t equipID);
  static int32_t GetEquipNumById(int32_t id);  // pieces

  using Outfit = std::array<Shared<EquipDataInfo>, kEquipPositions>;  // by position - 1
  static Outfit GetEquipsOnHero(int64_t heroKey);
  // What its levels make better against monsters, too. Those of a weapon count only in duels.
  static bool HasArmourOnHero(int64_t heroKey);
  static Shared<EquipDataInfo> GetEquipsInHeroPosition(int32_t pos, int64_t herokey);
  // The unworn pieces that beat the hero's by grade, level and power.
  static Equips GetStrongEquipsInHeroPosition(int32_t pos, int64_t herokey);
  // By how much the best of them outranks it, in constant time: for dots that ask about every hero.
  static int64_t LeadOfStrongEquip(int32_t pos, int64_t herokey);
};

}  // namespace game
