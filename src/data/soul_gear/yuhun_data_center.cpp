/*
 * Keeps the player's soul gear in step with the server and answers queries on it. Server messages
 * change two stores, one for normal pieces and one for experience stones, and are then published
 * for the panels, so a listener already reads the new state. Filters, the sale list and the worn
 * gear of a hero are computed from these stores. The selection holds keys instead of pieces, so a
 * key can outlive its piece and is looked up again at each sum. All of this lives in one state per
 * login.
 */
#include "data/soul_gear/yuhun_data_center.h"

#include <unordered_set>

#include "core/lifetime.h"
#include "data/items/item_card.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/GC_Show_YuhunDetail_AllInfo.h"
#include "data_types/GC_Show_YuhunDetail_Delete.h"
#include "data_types/GC_Show_YuhunDetail_Exchange.h"
#include "data_types/GC_Show_YuhunDetail_Strengthen.h"
#include "data_types/YuhunStrengthen_ListUpdate.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "enums/items.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunShareShowPanel.h"
#include "protocol/answers.h"
#include "protocol/yuhun.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// The numbers are those of the server's status field. They must stay consecutive, as
// OnReceiveYuHunMsg tests a range of them and computes the published data type from the distance
// to the first.
enum class YuHunMessageStatus { AllInfos = 1, AddNew, Delete, PutOn, TakeOff, Lock, Strengthen };
// These are the values of a lock request, 1 and 2. They are not those of isLock in a record, where
// only 1 is compared.
enum YuHunLockStausType { kLockSoulGear = 1, kUnlockSoulGear };

using SoulGearStore = Mirror<YuHunData, &YuHunData::Key>;
struct SoulGearState {
  SoulGearStore normal, stones;
  // Cached by the version of the normal store, see GetAllCanSellYuHunList.
  Derived<YuHunList> sellable;
  // Keys in the order in which they were selected.
  std::vector<int64_t> selection;
  bool function_open = false;
};
PerLogin<SoulGearState> soul_gear;

void RemoveSoulGear(SoulGearStore& store, const std::vector<int64_t>& keys) {
  const std::unordered_set<int64_t> gone(keys.begin(), keys.end());
  // The survivors replace the whole content in one step. Keys that the store does not hold are
  // ignored.
  store.Replace(store.Where([&](const YuHunData& gear) { return !gone.contains(gear.Key()); }));
}

void ConsumeSoulGear(const std::vector<Shared<YuhunInfoBean>>& records) {
  std::vector<int64_t> keys;
  for (const auto& record : records) keys.push_back(record->yuhunKey);
  // The keys go to both stores, because normal pieces and experience stones can both be consumed
  // and a key does not tell which it is.
  RemoveSoulGear(soul_gear->normal, keys);
  RemoveSoulGear(soul_gear->stones, keys);
}

// Returns whether there was an experience stone.
bool StoreSoulGear(std::span<const Shared<YuhunInfoBean>> records) {
  bool stone = false;
  for (const auto& record : records) {
    const auto gear = MakeYuHunData(record);
    // A record whose row is lacking is skipped, and the others are still stored.
    if (!gear) continue;
    stone |= gear->IsExpStone();
    (gear->IsExpStone() ? soul_gear->stones : soul_gear->normal).Upsert(gear);
  }
  return stone;
}

// The first record has grown by the others.
void StrengthenSoulGear(const Shared<GC_Show_YuhunDetail_Msg>& msg) {
  const auto& records = ItemsOf(msg->yuhunInfoBean);
  // Without a first record there is nothing that has grown, and the range from begin() + 1 below
  // would be invalid.
  if (records.empty()) return;
  // Listeners for deletion must not see the piece that survives, so they get a message of their
  // own. Of the records A, B and C, A is stored with its new values, while B and C are removed and
  // make up this message.
  const auto consumed = MakeShared<GC_Show_YuhunDetail_Msg>();
  consumed->yuhunInfoBean = MakeShared<List<Shared<YuhunInfoBean>>>(records.begin() + 1, records.end());
  // Both stores are brought up to date before the first Publish, so that no listener finds the
  // grown piece beside the ones it consumed.
  StoreSoulGear({records.data(), 1});
  ConsumeSoulGear(*consumed->yuhunInfoBean);
  Publish(EmDataType::GC_Show_YuhunDetail_Strengthen, {msg});
  Publish(EmDataType::GC_Show_YuhunDetail_Delete, {consumed});
}

void OnReceiveYuHunMsg(const Shared<GC_Show_YuhunDetail_Msg>& msg) {
  const YuHunMessageStatus status{msg->status};
  if (status == YuHunMessageStatus::Strengthen) {
    StrengthenSoulGear(msg);
  } else if (status >= YuHunMessageStatus::AllInfos && status <= YuHunMessageStatus::Lock) {
    if (status == YuHunMessageStatus::Delete) {
      // Every other status in this range carries records to store, so putting on, taking off and
      // locking just replace the piece by its new record.
      ConsumeSoulGear(ItemsOf(msg->yuhunInfoBean));
    } else if (StoreSoulGear(ItemsOf(msg->yuhunInfoBean)) && status == YuHunMessageStatus::AddNew) {
      YuHunDataCenter::WarnOfFullStones();
    }
    // The data types follow each other as the statuses do.
    Publish(DataType{static_cast<int32_t>(EmDataType::GC_Show_YuhunDetail_AllInfo) + msg->status - 1}, {msg});
  }
  // Sent for any status, even one outside the known range or a strengthening without records.
  Publish(EmDataType::YuhunStrengthen_ListUpdate);
}

void OnReceiveYuHunDeleteData(const Shared<GC_Sell_Yuhun_Msg>& msg) {
  RemoveSoulGear(soul_gear->normal, ItemsOf(msg->yuHunIdList));
  // The selection also serves selling, so its keys may have just been sold. It is emptied before
  // listeners hear of the deletion and read it.
  YuHunDataCenter::ClearSelection();
  Publish(EmDataType::GC_Show_YuhunDetail_Delete, {msg});
}

void OnReceiveYuHunExchangeData(const Shared<GC_Yuhun_Exchange_Msg>& msg) {
  RemoveSoulGear(soul_gear->normal, ItemsOf(msg->yuHunIdList));
  Publish(EmDataType::GC_Show_YuhunDetail_Delete, {msg});
  Publish(EmDataType::GC_Show_YuhunDetail_Exchange, {msg});
}

void GC_Draw_Yuhun(const Shared<GC_Draw_Yuhun_Msg>& msg) {
  const auto& records = ItemsOf(msg->yuhunInfoBean);
  // Only the first of the drawn pieces is shown.
  const auto gear = records.empty() ? nullptr : MakeYuHunData(records.front());
  if (!gear) return;
  // The draw can belong to another player, in which case the panel opens without the title for a
  // gain.
  const bool own = msg->roleId == RoleDataCenter::Info().roleKey;
  Open(panels::YuHunShareShowPanel, gear, own ? TextOf("YuhunGainTitle") : "");
}

void GC_YuhunBag_Status(const Shared<GC_YuhunBag_Status_Msg>& msg) {
  soul_gear->function_open = msg->yuhunBagStatus == 1;
}

const AnswerHandlers kSoulGearHandlers{OnReceiveYuHunMsg, OnReceiveYuHunDeleteData,
                                       OnReceiveYuHunExchangeData, GC_Draw_Yuhun, GC_YuhunBag_Status};

int64_t GoldFor(const YuHunData& gear) {
  const auto row =
      GetSecStoneLvTmpl(gear.templateData->starLv, gear.serverData->yuhunLv, gear.templateData->wareHouseId);
  // A star, level and group without a row count as no gold.
  return row ? row->goldCoinsNum : 0;
}

int64_t SumOfSelection(int64_t (*value)(const YuHunData&)) {
  int64_t sum = 0;
  for (const int64_t key : soul_gear->selection) {
    // A selected key whose piece is gone adds nothing. The lookup covers both stores, so
    // experience stones count too.
    if (const auto gear = YuHunDataCenter::GetYuHunByKey(key)) sum += value(*gear);
  }
  return sum;
}

bool OpenSoulGearCard(int32_t, std::string_view key, const Ref<Node>& at) {
  // Text that is no number becomes key 0, and the card then opens only if a piece has that key.
  const auto gear = YuHunDataCenter::GetYuHunByKey(ParseNumber<int64_t>(key).value_or(0));
  if (!gear) return false;  // it is only promised
  constexpr int64_t kNoHero = 0;
  constexpr bool kOnlyInforms = true;
  Open(panels::YuHunDetailPanel, gear, kNoHero, at, kOnlyInforms);
  return true;
}
const Registered<ItemCard> kSoulGearCard{{EItemType::Yuhun, OpenSoulGearCard}};

}  // namespace

void YuHunDataCenter::WarnOfFullStones() {
  const auto constants = StaticDataCenter::GetConstVO();
  // With room for 200, 195 stones and a threshold of 10, the 5 places left are few enough for the
  // toast. A full or overfull bag gives 0 or less and warns as well.
  if (constants->expBagMaximumNum - GetExpYuHunCount() <= constants->triggerExpTipsNum)
    Toast("secStoneInterface97");
}

bool YuHunDataCenter::functionOpen() { return soul_gear->function_open; }
const YuHunList& YuHunDataCenter::GetNormalYuhunDatas() { return soul_gear->normal.All(); }
const YuHunList& YuHunDataCenter::GetAllExpYuhun() { return soul_gear->stones.All(); }

int32_t YuHunDataCenter::GetYuHunBagSize() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  // A role without a privilege row has the base size alone.
  return StaticDataCenter::GetConstVO()->bagMaximumNum + (vip ? vip->secStoneBagNum : 0);
}

Shared<YuHunData> YuHunDataCenter::GetYuHunByKey(int64_t yuHunKey) {
  const auto gear = soul_gear->normal.Find(yuHunKey);
  return gear ? gear : soul_gear->stones.Find(yuHunKey);
}

YuHunList YuHunDataCenter::GetHeroYuHun(int64_t heroKey) {
  return soul_gear->normal.Where(
      [heroKey](const YuHunData& gear) { return gear.serverData->heroKey == heroKey; });
}

WornYuHun YuHunDataCenter::GetHeroYuHunDic(int64_t heroKey) {
  WornYuHun worn;
  // Unworn pieces carry hero key 0, so without this check a key of 0 would gather gear that nobody
  // wears.
  if (heroKey < 1) return worn;
  // If two pieces claimed the same position, the first in the store would stay, since emplace does
  // not overwrite.
  for (const auto& gear : GetHeroYuHun(heroKey)) worn.emplace(gear->templateData->position, gear);
  return worn;
}

YuHunList YuHunDataCenter::GetAllYuHunByFilterConditions(const YuHunFilter& filter) {
  const auto fits = [](int32_t wanted, int32_t own) { return wanted == 0 || wanted == own; };
  YuHunList list = soul_gear->normal.Where([&](const YuHunData& gear) {
    const SecStoneConfigureTemplateVO& row = *gear.templateData;
    return fits(filter.position, row.position) && fits(filter.typeID, row.typeID) &&
           fits(filter.star, row.starLv) && !(filter.ignoreOnHeros && gear.serverData->heroKey != 0) &&
           gear.Key() != filter.ignoreYuhunKey && !(filter.ignoreLocked && gear.IsLocked());
  });
  // Stones are appended after the filtered pieces. The test looks at the whole store, so they also
  // follow when the filter itself matched nothing.
  if (!filter.ignoreExpStone && !soul_gear->normal.empty())
    list.insert(list.end(), soul_gear->stones.begin(), soul_gear->stones.end());
  return list;
}

YuHunList YuHunDataCenter::FilterAndSort(const YuHunFilter& filter, YuhunSortType sortType) {
  return SortedYuHun(GetAllYuHunByFilterConditions(filter), sortType);
}

const YuHunList& YuHunDataCenter::GetAllCanSellYuHunList() {
  // The list is built anew only after the version of the normal store has moved on. Changes to the
  // stones need no rebuild, as this filter leaves them out by default.
  return soul_gear->sellable.Get(
      [] { return GetAllYuHunByFilterConditions({.ignoreOnHeros = true, .ignoreLocked = true}); },
      soul_gear->normal.version());
}

void YuHunDataCenter::SendMsgChangeCG_Lock_Yuhun(const YuHunData& gear) {
  // Asks for the opposite of the present state and leaves the piece as it is. The stored record
  // changes only when a message with the new one arrives.
  YuhunCGMessage::CG_Lock_Yuhun(gear.Key(), gear.IsLocked() ? kUnlockSoulGear : kLockSoulGear);
}

const std::vector<int64_t>& YuHunDataCenter::GetSelection() { return soul_gear->selection; }

bool YuHunDataCenter::AddSelection(int64_t yuhunKey) {
  // Keeps each key in the selection once, so no piece is counted twice in the sums.
  if (IsSelected(yuhunKey)) return false;
  soul_gear->selection.push_back(yuhunKey);
  return true;
}

bool YuHunDataCenter::RemoveSelection(int64_t yuhunKey) {
  return std::erase(soul_gear->selection, yuhunKey) > 0;
}
bool YuHunDataCenter::IsSelected(int64_t yuhunKey) {
  return std::ranges::count(soul_gear->selection, yuhunKey) > 0;
}
void YuHunDataCenter::ClearSelection() { soul_gear->selection.clear(); }
// The list is taken by value because a caller may pass GetSelection() itself, which shrinks while
// this loop runs.
void YuHunDataCenter::ClearSelection(std::vector<int64_t> clearKeys) {
  std::ranges::for_each(clearKeys, RemoveSelection);
}

std::vector<int64_t> YuHunDataCenter::GetSelectionFixationnums(int32_t num) {
  const std::vector<int64_t>& keys = soul_gear->selection;
  // The clamp keeps the range inside the selection: of 3 keys, a num of 10 gives all 3 and a num
  // of -1 gives none.
  return {keys.begin(), keys.begin() + std::clamp<ptrdiff_t>(num, 0, std::ssize(keys))};
}

int64_t YuHunDataCenter::GetSelectionExp() { return SumOfSelection(ExperienceFrom); }
int64_t YuHunDataCenter::GetSelectionNeedGold() { return SumOfSelection(GoldFor); }

}  // namespace game
