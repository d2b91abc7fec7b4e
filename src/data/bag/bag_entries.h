#pragma once

#include <cstdint>
#include <optional>
#include <tuple>

#include "core/deadline.h"
#include "protocol/bag_info.h"
#include "tables/rows/equipment.h"
#include "tables/rows/items.h"

// What the bag holds: the server's record with its table row. Order() is the place in the bag, smallest
// first; entries without a row come last.
namespace game {

// What the bag's grid shows.
enum class BagItemType : int32_t { None, Normal, Fragment, Yuhun, YuhunExp, SkinFragment, PantheonParts };

struct ItemDataInfo : Record {
  int64_t Key() const { return itemBagInfo->key; }
  int32_t GetSortID() const { return itemTemplateVO ? itemTemplateVO->sort : 0; }
  std::tuple<bool, int32_t, int32_t> Order() const {
    return {!itemTemplateVO, GetSortID(), itemTemplateVO ? itemTemplateVO->itmeID : 0};
  }

  std::optional<Deadline> GoodUntil() const;  // none for what keeps

  Shared<ItemBagInfo> itemBagInfo;
  Ptr<const ItemTemplateVO> itemTemplateVO;
};

// Fragments of equipment.
struct FragmentDataInfo : Record {
  int64_t Key() const { return fragmentBagInfo->key; }
  bool CanCompose() const {
    return fragmentTemplateVO && fragmentBagInfo->count >= fragmentTemplateVO->stack;
  }
  std::tuple<bool, bool, int64_t, int64_t, int64_t> Order() const;

  Shared<ItemBagInfo> fragmentBagInfo;
  Ptr<const EquipTemplateVO> fragmentTemplateVO;
};

// A stack of equipment, or one worn piece. A stack and the pieces worn from it have the same key.
struct EquipDataInfo : Record {
  int64_t Key() const { return equipBagInfo->key; }
  int32_t GetEquipPower() const;  // for comparing pieces, at the piece's level

  // Screens call this before they sort; until then all pieces are equal in Order().
  void UpdateSortValue();
  std::tuple<int64_t, int64_t> Order() const { return {~sortValue, ~ownHeroSortValue}; }
  // Whether `a` comes before `b` in the equipment lists.
  static bool EquipBagListSortFunc(const Shared<EquipDataInfo>& a, const Shared<EquipDataInfo>& b);

  Shared<EquipBagInfo> equipBagInfo;  // null in a preview of a piece that the player does not own
  Ptr<const EquipTemplateVO> equipTemplateVO;
  int64_t sortValue = 0;
  int64_t ownHeroSortValue = 0;
};

}  // namespace game
