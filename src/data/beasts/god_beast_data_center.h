#pragma once

#include <array>

#include "protocol/flag.h"

namespace game {

struct FlagTemplateVO;

// One owned stack of beast souls.
struct BeastSoulData : Record {
  int32_t Id() const { return svrData->id; }

  Shared<Flag> svrData;
  Ptr<const FlagTemplateVO> tmpl;
};

// Filled by the open screen that combines souls.
class BeastSoulCompoundScreen {
 public:
  virtual ~BeastSoulCompoundScreen() = default;
  // While it combines all: the new list, before the store takes it.
  virtual bool isCompoundAll() const = 0;
  virtual void OnCompoundAllFinished(const Shared<GC_Get_FlagList_Msg>& msg) = 0;
};

// The great beast, and the souls that the player has for its five positions.
class GodBeastDataCenter {
 public:
  static constexpr int32_t MAX_SOUL_LV = 10;
  static constexpr int32_t kSoulsToCompound = 3;

  static const Shared<Pet>& Beast();          // null before it has come
  static std::array<int32_t, 5> WornSouls();  // by position; 0 for an empty one
  static std::array<int32_t, 5> WornSouls(const Pet& beast);
  static bool IsBeastSoulEquiped(int32_t id);

  static const std::vector<Shared<BeastSoulData>>& Souls();
  static Shared<BeastSoulData> GetBeasSoulDataById(int32_t id);
  static int32_t GetSoulCount(int32_t soulID);
  static int32_t GetSoulType(int32_t id);
  static bool ThereIsBeastSoulToCompound();
  static bool IsAnyEquipedSoulTypeCouldCompound();
  // The positions for which there is a better soul, of a kind that no other position has.
  static std::vector<int32_t> HigherSoulsToEquip();

  static void UpdateBeastSoulData(const std::vector<Shared<Flag>>& soulList);
};

}  // namespace game
