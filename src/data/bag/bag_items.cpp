/*
 * Enters the bag in three registries: how much of an item is held, which card opens for equipment,
 * and how a hero's worn equipment is judged. The registered functions keep no state and ask
 * BagDataCenter at each call. A counter is chosen by item type and by the way the item is shown,
 * so one type can have two.
 */
#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_data.h"
#include "data/items/holding.h"
#include "data/items/item_card.h"
#include "enums/items.h"
#include "panels/UIEquipDetailPanel.h"

// What the bag tells of its things: how many there are, their cards, and what heroes wear of them.
namespace game {
namespace {

constexpr int32_t kHeroExpItem = 1001, kHeroAdvanceItem = 1002, kDiceItem = 1014;

int64_t InBag(int32_t id) { return id == 0 ? 0 : BagDataCenter::GetItemNumLongByID(id); }
template <int32_t kItemId>
int64_t FixedItem(int32_t) {
  // The id asked for is ignored: HeroExp counts item 1001 whatever id comes in.
  return InBag(kItemId);
}
int64_t EquipmentOrFragments(int32_t id) {
  const int32_t pieces = BagDataCenter::GetEquipNumById(id);
  // Whole pieces win over fragments: 2 pieces and 30 fragments give 2, no piece and 30 fragments
  // give 30.
  return pieces > 0 ? pieces : BagDataCenter::GetFragmentDataCountByID(id);
}

const Registered<Holding> kBagHoldings{
    {EItemType::NormalItem, kAsAny, InBag},
    {EItemType::HeroExp, kAsCell, FixedItem<kHeroExpItem>},
    {EItemType::EquipmentAndDebris, kAsGoods | kAsCell, EquipmentOrFragments},
    {EItemType::GoodieBag, kAsGoods | kAsCell, InBag},
    {EItemType::ExpItem, kAsGoods | kAsCell, InBag},
    {EItemType::ExpItem, kAsMoney, FixedItem<kHeroExpItem>},
    {EItemType::HeroGiftBag, kAsCell, InBag},
    {EItemType::InstanceMaterial, kAsCell, InBag},
    {EItemType::HeroAdvanceItem, kAsMoney, FixedItem<kHeroAdvanceItem>},
    {EItemType::TimeItem, kAsGoods | kAsCell, InBag},
    {EItemType::LimitHeadFrame, kAsCell, InBag},
    {EItemType::Dice, kAsMoney, FixedItem<kDiceItem>},
    {EItemType::LimitHeadIcon, kAsCell, InBag},
    {EItemType::YuhunGift, kAsCell, InBag},
    {EItemType::ChangeColor, kAsCell, InBag},
    {EItemType::LAMP_COLLECT, kAsCell, InBag},
    {EItemType::EquipGiftsSpeedItem, kAsMoney | kAsCell, InBag},
};

bool OpenEquipmentCard(int32_t id, std::string_view, const Ref<Node>&) {
  Shared<EquipDataInfo> piece = BagDataCenter::GetEquipById(id);
  if (!piece) {
    // A piece that the bag lacks is shown from its table row alone, with equipBagInfo left null;
    // without a row nothing opens.
    piece = MakeShared<EquipDataInfo>();
    piece->equipTemplateVO = EquipTemplateVODataCenter::GetTemplateVO(id, true);
  }
  if (piece->equipTemplateVO) Open(panels::UIEquipDetailPanel, piece);
  return true;
}
const Registered<ItemCard> kEquipmentCard{{EItemType::EquipmentAndDebris, OpenEquipmentCard}};

bool WearsEquipment(const HeroData& hero) {
  // Places can be empty and hold null, so a list with entries does not yet mean that something is
  // worn.
  return std::ranges::any_of(BagDataCenter::GetEquipsOnHero(hero.Key()),
                             [](const auto& piece) { return bool(piece); });
}
int64_t LeadOfEquipment(int32_t place, int64_t hero) {
  return place <= BagDataCenter::kEquipPositions ? BagDataCenter::LeadOfStrongEquip(place, hero) : 0;
}
const Registered<GearKind> kBagGear{{.is_worn = WearsEquipment, .lead_at = LeadOfEquipment}};

}  // namespace
}  // namespace game
