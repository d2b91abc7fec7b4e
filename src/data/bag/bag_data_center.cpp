/*
 * Keeps the player's items, equipment and fragments for one login and answers lookups about them.
 * A full list replaces the stored one, an update changes single entries, and both end by sorting
 * the list and publishing its data type. Questions about what a hero wears go through an index of
 * the equipment, and item totals through a cache. Both depend on the version of their list, so a
 * change that does not move the version leaves them stale. A mark set with an enhancement request
 * lets the later update tell listeners which piece has changed.
 */
#include "data/bag/bag_data_center.h"

#include "core/lifetime.h"
#include "data/heroes/gear_kind.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "tables/by_column.h"

namespace game {
namespace {

using Bag = BagDataCenter;

// Dots ask about every position of every hero.
struct EquipIndex {
  std::unordered_map<int64_t, Bag::Equips> by_wearer;  // 0: not worn
  std::unordered_map<int32_t, int64_t> best_unworn;    // by position
};

struct BagState {
  Mirror<ItemDataInfo, &ItemDataInfo::Key> items;
  Mirror<FragmentDataInfo, &FragmentDataInfo::Key> fragments;
  Mirror<EquipDataInfo, &EquipDataInfo::Key> equips;
  std::unordered_map<int32_t, int64_t> item_counts;  // by id, at the version `counted_at`
  uint64_t counted_at = 0;
  Derived<EquipIndex> equip_index;
  Bag::Marks marks;
};
PerLogin<BagState> bag;

ItemBagInfo& StackOf(ItemDataInfo& entry) { return *entry.itemBagInfo; }
ItemBagInfo& StackOf(FragmentDataInfo& entry) { return *entry.fragmentBagInfo; }

template <class Entry, auto kKey>
void SortAndPublish(Mirror<Entry, kKey>& list, DataType type) {
  list.SortBy(&Entry::Order);
  Publish(type);
}

template <class Entry, auto kKey, class Turn>
void ReplaceStacks(Mirror<Entry, kKey>& list, const GC_Show_ItemBagInfo_List_Msg& msg, Turn turn,
                   DataType type) {
  std::vector<Shared<Entry>> entries;
  for (const auto& info : ItemsOf(msg.showItemBagList)) entries.push_back(turn(info));
  list.Replace(std::move(entries));
  SortAndPublish(list, type);
}

// A failed answer changes no entry, but the list is still sorted and published, so listeners hear
// of it as well.
template <class Entry, auto kKey, class Turn>
void ChangeStacks(Mirror<Entry, kKey>& list, const GC_UpDate_ItemBagInfo_List_Msg& msg, Turn turn,
                  DataType type) {
  for (const auto& info : ItemsOf(msg.updateItemBagList)) {
    if (msg.feedback != kSuccess) break;
    if (info->statusType == Bag::UpdateDelete) list.Remove(info->key);
    if (info->statusType == Bag::UpdateAdd) list.Append(turn(info));
    if (info->statusType != Bag::UpdateModify) continue;
    list.Patch(info->key, [&](Entry& entry) {
      StackOf(entry).itemId = info->itemId;
      StackOf(entry).count = info->count;
      if (info->getTime != 0) StackOf(entry).getTime = info->getTime;  // what is added keeps the rest fresh
    });
  }
  SortAndPublish(list, type);
}

// Records with a count under 1 or without a table row are left out. Each stored piece therefore
// has a row, which PositionOf and RankOf read unchecked.
void AppendEquip(const Shared<EquipBagInfo>& info) {
  if (info->count < 1) return;
  if (auto entry = Bag::MakeEquipEntry(info)) bag->equips.Append(std::move(entry));
}

// An entry is one key on one wearer, so the same key under another heroKey is a different entry. A
// delete takes the last match. An add to a held entry sets its count to the number sent, not to
// the sum, and a modify swaps the record of the first match. Either of these appends the piece if
// it is not held yet.
void ChangeEquip(int32_t status, const Shared<EquipBagInfo>& info) {
  auto& equips = bag->equips;
  const auto same = [&](const EquipDataInfo& entry) {
    return entry.Key() == info->key && entry.equipBagInfo->heroKey == info->heroKey;
  };
  if (status == Bag::UpdateDelete) equips.RemoveIf(same, Match::Last);
  if (status != Bag::UpdateAdd && status != Bag::UpdateModify) return;

  const Bag::Equips held = equips.Where(same);
  if (held.empty()) return AppendEquip(info);
  if (status == Bag::UpdateAdd) {
    held.back()->equipBagInfo->count = info->count;
  } else {
    // The mark is cleared before the listeners run, so a new mark that one of them sets survives.
    // They run before the record is swapped, because the entry must still hold the old one to pass
    // it on.
    if (info->key == bag->marks.equipmentChangedKey) {
      bag->marks.equipmentChangedKey = 0;
      Bag::OnEquipmentEnhanceValueChanged(held.front()->equipBagInfo, info);
    }
    held.front()->equipBagInfo = info;
    if (info->count < 1) equips.RemoveIf(same, Match::First);
  }
  // The branches above write through shared entries, past the list itself. The equip index is
  // cached by version, so without this step it could keep an outdated best rank.
  equips.Touch();
}

int32_t PositionOf(const EquipDataInfo& piece) { return piece.equipTemplateVO->equipType; }
int64_t RankOf(const EquipDataInfo& piece) {
  return GearRank(piece.equipTemplateVO->grade, piece.equipBagInfo->lv, piece.GetEquipPower());
}

// `by_wearer[0]` creates an empty group if every piece is worn, so the second loop needs no check
// and a position without an unworn piece gets no best rank.
const EquipIndex& IndexOfEquips() {
  const auto build = [] {
    EquipIndex index;
    for (const auto& piece : bag->equips) index.by_wearer[piece->equipBagInfo->heroKey].push_back(piece);
    for (const auto& piece : index.by_wearer[0]) {
      auto& best = index.best_unworn[PositionOf(*piece)];
      best = std::max(best, RankOf(*piece));
    }
    return index;
  };
  return bag->equip_index.Get(build, bag->equips.version());
}

// The reference points into the index and is good only until the equipment changes. Hero 0 stands
// for the unworn pieces. `kNothing` is static so that a hero without equipment can be answered by
// reference too.
const Bag::Equips& WornBy(int64_t hero) {
  static const Bag::Equips kNothing;
  const auto& by_wearer = IndexOfEquips().by_wearer;
  const auto found = by_wearer.find(hero);
  return found == by_wearer.end() ? kNothing : found->second;
}

int64_t WornRank(int32_t pos, int64_t hero) {
  int64_t rank = 0;
  // Without this, WornBy(0) would hand over the unworn pieces and one of them would be ranked as
  // worn.
  if (hero == 0) return rank;
  for (const auto& piece : WornBy(hero)) {
    if (PositionOf(*piece) == pos) rank = RankOf(*piece);
  }
  return rank;
}

int32_t CountEquips(const Bag::Equips& pieces, int32_t id) {
  int32_t copies = 0;
  for (const auto& piece : pieces) {
    if (piece->equipBagInfo->equipId == id) copies += piece->equipBagInfo->count;
  }
  return copies;
}

}  // namespace

Bag::Marks& BagDataCenter::State() { return bag->marks; }

RequestEnded BagDataCenter::ExpectEnhancement(int64_t equipment) {
  State().equipmentChangedKey = equipment;
  // After a success the mark stays for ChangeEquip to use up. After a failure it goes only if it
  // still holds this key, so a late failure does not wipe the mark of a newer request.
  return [equipment](const RequestEnd& end) {
    if (end != RequestEnd::Done && State().equipmentChangedKey == equipment) State().equipmentChangedKey = 0;
  };
}

RequestEnded BagDataCenter::ExpectHeroGift() {
  State().isHeroGiftBagUsed = true;
  return [](const RequestEnd&) { State().isHeroGiftBagUsed = false; };
}

// The entry is kept even if its row is missing, so readers of `itemTemplateVO` must check it.
Shared<ItemDataInfo> BagDataCenter::MakeItemEntry(const Shared<ItemBagInfo>& info) {
  auto entry = MakeShared<ItemDataInfo>();
  entry->itemBagInfo = info;
  entry->itemTemplateVO = ItemTemplateVODataCenter::GetTemplateVO(info->itemId, true);
  return entry;
}

Shared<FragmentDataInfo> BagDataCenter::MakeFragmentEntry(const Shared<ItemBagInfo>& info) {
  auto entry = MakeShared<FragmentDataInfo>();
  entry->fragmentBagInfo = info;
  entry->fragmentTemplateVO = EquipTemplateVODataCenter::GetTemplateVO(info->itemId, true);
  return entry;
}

Shared<EquipDataInfo> BagDataCenter::MakeEquipEntry(const Shared<EquipBagInfo>& info) {
  const auto row = EquipTemplateVODataCenter::GetTemplateVO(info->equipId, true);
  if (!row) return nullptr;
  auto entry = MakeShared<EquipDataInfo>();
  entry->equipBagInfo = info;
  entry->equipTemplateVO = row;
  return entry;
}

void BagDataCenter::ReceiveItemOrFragmentInBag(const GC_Show_ItemBagInfo_List_Msg& msg) {
  if (msg.bagType == Item) ReplaceStacks(bag->items, msg, MakeItemEntry, EmDataType::ITEM_IN_SLOT);
  if (msg.bagType == Fragment)
    ReplaceStacks(bag->fragments, msg, MakeFragmentEntry, EmDataType::FRAGMENT_IN_SLOT);
}

void BagDataCenter::UpdateItemOrFragmentInBag(const GC_UpDate_ItemBagInfo_List_Msg& msg) {
  if (msg.bagType == Item) ChangeStacks(bag->items, msg, MakeItemEntry, EmDataType::ITEM_IN_SLOT);
  if (msg.bagType == Fragment)
    ChangeStacks(bag->fragments, msg, MakeFragmentEntry, EmDataType::FRAGMENT_IN_SLOT);
}

void BagDataCenter::ReceiveEquipInBag(const GC_Show_EquipBagInfo_List_Msg& msg) {
  bag->equips.Replace({});
  for (const auto& info : ItemsOf(msg.showEquipBagList)) AppendEquip(info);
  SortAndPublish(bag->equips, EmDataType::EQUIP_IN_SLOT);
}

// Here one statusType holds for the whole message, while items and fragments carry one in each
// record.
void BagDataCenter::UpdateEquipInBag(const GC_UpDate_EquipBagInfo_List_Msg& msg) {
  if (msg.feedback == kSuccess && msg.bagType == Equip) {
    for (const auto& info : ItemsOf(msg.updateEquipBagList)) ChangeEquip(msg.statusType, info);
  }
  SortAndPublish(bag->equips, EmDataType::EQUIP_IN_SLOT);
}

const Bag::Items& BagDataCenter::GetItemsInBag() { return bag->items.All(); }
const Bag::Fragments& BagDataCenter::GetFragmentInBag() { return bag->fragments.All(); }
const Bag::Equips& BagDataCenter::GetEquipsInBag() { return bag->equips.All(); }

Shared<ItemDataInfo> BagDataCenter::GetItemByID(int32_t id) {
  return bag->items.FindIf([=](auto& item) { return item.itemBagInfo->itemId == id; });
}

// Only the ids that are asked for are summed: a change is followed by many questions about few of them.
int64_t BagDataCenter::GetItemNumLongByID(int32_t id) {
  BagState& state = *bag;
  // The exchange stores the current version and returns the one the sums belong to; if they
  // differ, the sums are dropped. An id is then summed once over its stacks: 99 and 20 give 119,
  // and an id that is not held is remembered as 0.
  if (std::exchange(state.counted_at, state.items.version().Value()) != state.items.version().Value()) {
    state.item_counts.clear();
  }
  const auto [count, is_new] = state.item_counts.try_emplace(id, 0);
  if (!is_new) return count->second;
  for (const auto& item : state.items) {
    if (item->itemBagInfo->itemId == id) count->second += item->itemBagInfo->count;
  }
  return count->second;
}

Bag::Items BagDataCenter::GetEquipmentEXPItems() {
  return bag->items.Where([](auto& item) {
    return item.itemTemplateVO && FirstBy<&ItemExeTemplateVO::ItemId>(item.itemTemplateVO->itmeID);
  });
}

// Compares the id in the table row, not the one in the record, so a stack without a row is not
// found and GetFragmentDataCountByID gives 0 for it.
Shared<FragmentDataInfo> BagDataCenter::GetFragmentDataByID(int32_t id) {
  return bag->fragments.FindIf(
      [=](auto& stack) { return stack.fragmentTemplateVO && stack.fragmentTemplateVO->equipID == id; });
}

int32_t BagDataCenter::GetFragmentDataCountByID(int32_t id) {
  const auto stack = GetFragmentDataByID(id);
  return stack ? stack->fragmentBagInfo->count : 0;
}

Bag::Equips BagDataCenter::GetEquipsNotInHero() { return WornBy(0); }

Bag::Equips BagDataCenter::GetEquipsInBag(int32_t pos) {
  return bag->equips.Where([=](auto& piece) { return PositionOf(piece) == pos; });
}

Bag::Equips BagDataCenter::GetUnwornEquips(int32_t pos) {
  return bag->equips.Where(
      [=](auto& piece) { return PositionOf(piece) == pos && piece.equipBagInfo->heroKey == 0; });
}

bool BagDataCenter::HasEquipmentInBagByType(int32_t type) { return !GetEquipsInBag(type).empty(); }
Shared<EquipDataInfo> BagDataCenter::GetEquipByKey(int64_t key) { return bag->equips.Find(key); }

Shared<EquipDataInfo> BagDataCenter::GetEquipById(int32_t equipID) {
  return bag->equips.FindIf([=](auto& piece) { return piece.equipBagInfo->equipId == equipID; });
}

int32_t BagDataCenter::GetEquipNumById(int32_t id) { return CountEquips(GetEquipsInBag(), id); }

Bag::Outfit BagDataCenter::GetEquipsOnHero(int64_t heroKey) {
  Outfit outfit;
  for (const auto& piece : WornBy(heroKey)) {
    const int32_t pos = PositionOf(*piece);
    // Positions start at 1 and slots at 0, so position 4 goes to slot 3. A piece outside 1 to 4 is
    // skipped, as it would be written past the array.
    if (pos >= 1 && pos <= kEquipPositions) outfit[pos - 1] = piece;
  }
  return outfit;
}

bool BagDataCenter::HasArmourOnHero(int64_t heroKey) {
  constexpr int32_t kWeapon = 1;
  return std::ranges::any_of(WornBy(heroKey), [](const auto& piece) { return PositionOf(*piece) > kWeapon; });
}

Shared<EquipDataInfo> BagDataCenter::GetEquipsInHeroPosition(int32_t pos, int64_t herokey) {
  for (const auto& piece : WornBy(herokey)) {
    if (PositionOf(*piece) == pos) return piece;
  }
  return nullptr;
}

Bag::Equips BagDataCenter::GetStrongEquipsInHeroPosition(int32_t pos, int64_t herokey) {
  // An empty position ranks 0, so then every unworn piece for it with a rank above 0 is listed.
  const int64_t worn = WornRank(pos, herokey);
  Equips stronger;
  for (const auto& piece : WornBy(0)) {
    if (PositionOf(*piece) == pos && RankOf(*piece) > worn) stronger.push_back(piece);
  }
  return stronger;
}

// Needs only the best unworn rank: 900 against a worn 700 gives 200, and against a worn 950 it
// gives 0. The answer is also 0 if no unworn piece fits the position.
int64_t BagDataCenter::LeadOfStrongEquip(int32_t pos, int64_t herokey) {
  const auto& best = IndexOfEquips().best_unworn;
  const auto found = best.find(pos);
  return found == best.end() ? 0 : std::max<int64_t>(found->second - WornRank(pos, herokey), 0);
}

}  // namespace game
