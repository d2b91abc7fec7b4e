/*
 * Holds the treasure search as one record for a login; the tasks, the two shops and the map each
 * have a message that overwrites their own part of it. An update then publishes its own topic with
 * the whole record, so a receiver of one topic can read the other parts too. Goods become ShopData
 * on demand, from a table for the gift shop and from the message alone for the exchange shop. Map
 * cells become grids as soon as they arrive and are kept by row, which CalculateNextMeetGrid
 * relies on.
 */
#include "data/treasure_search/search_treasure.h"

#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/items/holding.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/SearchTreasureActivityData.h"
#include "data_types/SearchTreasureActivityExchangeShop.h"
#include "data_types/SearchTreasureActivityGiftShop.h"
#include "data_types/SearchTreasureActivityMapData.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/shop.h"
#include "tables/rows/treasure_search.h"

namespace game {
namespace {

constexpr int32_t kTreasureGiftShop = 1, kTreasureExchangeShop = 2;

PerLogin<SearchTreasureState> treasure_search;

void PublishTreasure(DataType type) { Publish(type, {treasure_search->searchTreasureActivityDatas}); }

// With an event row, its eventType is the grid's type. Without one the eventId itself serves as
// the type, and the grid gets only its place, status and type. A posId of 302 comes out as row 2,
// column 1, both counted from 0.
Shared<GridData> TreasureGrid(const SecretMapData& cell) {
  const auto grid = MakeShared<GridData>();
  grid->pos = SearchTreasureActivityDataCenter::PosToGridIndexVector2(cell.posId);
  grid->status = cell.state;
  const auto event = treasureSecrEventTypeTemplateVODataCenter::GetTemplateVO(cell.eventId, true);
  grid->gridType = event ? event->eventType : cell.eventId;  // the start and the end have no event
  if (!event) return grid;
  grid->gridId = cell.eventId;
  grid->rewardDataList = cell.rewardData;
  grid->gridNameKey = event->rewardTitle;
  grid->parameter1 = event->rewardWord;
  grid->parameter2 = std::to_string(event->eventTex);
  grid->iconName = event->rewardTex;
  return grid;
}

// `left` becomes the offer's num. The discount goes into a mallInfo made for this offer, where 0
// means that there is none.
Shared<ShopData> TreasureOffer(const PvPshopTemplateVO& row, int32_t left) {
  const auto offer = ShopData::WithOwnRow(row);
  offer->num = left;
  offer->mallInfo = MakeShared<MallInfo>();
  offer->mallInfo->discount = row.discount;
  offer->mallInfo->isDiscount = row.discount != 0;
  return offer;
}

const AnswerHandlers kTreasureSearchHandlers{
    SearchTreasureActivityDataCenter::UpdateSearchTreasureActivityData,
    SearchTreasureActivityDataCenter::UpdateSearchTreasureGiftShopData,
    SearchTreasureActivityDataCenter::UpdateSearchTreasureExchangeShopData,
    SearchTreasureActivityDataCenter::UpdataSearchTreasureMapData};

// The score has two sources: as goods it is the cashNum of the last exchange shop message, as a
// cell it is the amount among the role's resources.
int64_t TreasureScoreInShop(int32_t) {
  return SearchTreasureActivityDataCenter::Data().exchangeShopItemDatas.cashNum;
}
int64_t TreasureScore(int32_t) { return RoleDataCenter::Resources().treasure; }
const Registered<Holding> kTreasureScore{{EItemType::SearchTreasureScore, kAsGoods, TreasureScoreInShop},
                                         {EItemType::SearchTreasureScore, kAsCell, TreasureScore}};

const Registered<ServerDot> kTreasureGiftDot{
    {EmRedPointType::SECRET_TREASURE, 1, EmRedPointType::SearchTreasureGiftFree}};

}  // namespace

SearchTreasureState& SearchTreasureActivityDataCenter::State() { return *treasure_search; }

// Writes single fields of the held record, so the shops and the map keep what they have.
void SearchTreasureActivityDataCenter::UpdateSearchTreasureActivityData(
    const Shared<GC_Show_Treasure_Msg>& msg) {
  Data().serchTreasureStatus = msg->isTreasure;
  Data().serchTreasureProgress = msg->fragmentNum;
  Data().endTime = msg->endTime;
  // IsEndTaskActivity goes by this time and not by endTime.
  Data().taskEndTime = msg->buyTime;
  Data().taskItemDatas = ItemsOf(msg->treasureTaskList);
  PublishTreasure(EmDataType::SearchTreasureActivityData);
}

void SearchTreasureActivityDataCenter::UpdateSearchTreasureGiftShopData(
    const Shared<GC_Show_Help_Mall_Msg>& msg) {
  Data().giftShopItemDatas = {msg->refreshTime, ItemsOf(msg->helpMallList)};
  PublishTreasure(EmDataType::SearchTreasureActivityGiftShop);
}

void SearchTreasureActivityDataCenter::UpdateSearchTreasureExchangeShopData(
    const Shared<GC_Show_Brave_Mall_Msg>& msg) {
  Data().exchangeShopItemDatas = {msg->endTime, msg->cashNum, ItemsOf(msg->braveMallList)};
  PublishTreasure(EmDataType::SearchTreasureActivityExchangeShop);
}

void SearchTreasureActivityDataCenter::UpdataSearchTreasureMapData(
    const Shared<GC_Show_Secret_Map_Msg>& msg) {
  MapDataTemp& map = Data().mapAllDatas;
  // Replaces the map as a whole. The empty last member drops the old rows; otherwise the loop
  // would append the new grids behind them.
  map = {msg->currentPos, msg->rewardList, ItemsOf(msg->secretMapList), {}};
  for (const auto& cell : map.mapData) {
    const Shared<GridData> grid = TreasureGrid(*cell);
    // The first cell of a row creates its entry, and the grids of a row stand in the order of the
    // message.
    map.mapDataDic[grid->pos.x].push_back(grid);
  }
  PublishTreasure(EmDataType::SearchTreasureActivityMapData);
}

void SearchTreasureActivityDataCenter::ReceiveReward(int32_t rewardId) {
  SearchTreasureActivityCGMessage::CG_Fetch_Task_Reward(rewardId);
}

SearchTreasureActivityDataCenter::Offers SearchTreasureActivityDataCenter::InitGiftShopData(
    const HelpMallDataTemp& shop) {
  Offers offers;
  for (const auto& good : shop.giftShopDatas) {
    const auto row = treasureShopTemplateVODataCenter::GetTemplateVO(good->goodId, false);
    // Goods without a table row are left out, so the result can be shorter than the shop's list.
    if (!row) continue;
    // The offer's shopType tells which of the two shops it belongs to, while its sellType is
    // filled from the row's own shopType.
    offers.push_back(TreasureOffer({.ID = good->goodId,
                                    .shopType = kTreasureGiftShop,
                                    .itemType = row->itemType,
                                    .itemID = row->itemId,
                                    .theNumber = row->itemCount,
                                    .sellType = row->shopType,
                                    .price = row->payShop,
                                    .discount = row->discount},
                                   GetGoodNum(*good)));
  }
  return offers;
}

// Needs no table, since the message carries the reward, the price and the rebate. What is left is
// the limit less the number bought: 5 and 2 leave 3.
SearchTreasureActivityDataCenter::Offers SearchTreasureActivityDataCenter::InitExchangeShopData(
    const BraveMallDataTemp& shop) {
  Offers offers;
  for (const auto& good : shop.exchangeShopDatas) {
    offers.push_back(TreasureOffer({.ID = good->goodId,
                                    .shopType = kTreasureExchangeShop,
                                    .itemType = good->rewardData->rewardKind,
                                    .itemID = good->rewardData->rewardId,
                                    .theNumber = good->rewardData->rewardCount,
                                    .sellType = static_cast<int32_t>(EItemType::SearchTreasureScore),
                                    .price = good->price,
                                    .discount = good->rebate},
                                   good->limitCount - good->buyCount));
  }
  return offers;
}

// Goods with the same itemPosition form a chain in which itemOrder gives the place. In a chain of
// 3, the good of order 2 leaves 3 - 2 - 0 + 1 = 2, and 1 once isFinish is 1. A good without a row
// has 0 left.
int32_t SearchTreasureActivityDataCenter::GetGoodNum(const HelpMallData& good) {
  const auto row = treasureShopTemplateVODataCenter::GetTemplateVO(good.goodId, false);
  if (!row) return 0;
  const auto chain =
      static_cast<int32_t>(AllBy<&treasureShopTemplateVO::itemPosition>(row->itemPosition).size());
  return chain - row->itemOrder - good.isFinish + 1;
}

// Takes indexes counted from 0, not a position id: for position 302 the rows 2 and 3 are compared.
// Their lengths come from mapDataDic, so the result is empty until a map message has filled it.
std::vector<GridIndexVector2> SearchTreasureActivityDataCenter::CalculateNextMeetGrid(int32_t curPosX,
                                                                                      int32_t curPosY) {
  const auto& rows = Data().mapAllDatas.mapDataDic;
  const auto row = rows.find(curPosX), next = rows.find(curPosX + 1);
  if (row == rows.end() || next == rows.end() || row->second.size() == next->second.size()) return {};
  return CellsAhead({curPosX, curPosY}, std::ssize(row->second), std::ssize(next->second));
}

// The end counts as reached at taskEndTime itself. Before the first activity message that time is
// 0, so the tasks count as over.
bool SearchTreasureActivityDataCenter::IsEndTaskActivity() { return Data().taskEndTime <= ServerNow(); }

bool SearchTreasureActivityDataCenter::TellsThatTasksEnded() {
  using Screen = ScreenSlot<SearchTreasureScreen>;
  if (!IsEndTaskActivity()) return false;
  // The notice needs an open panel, but the result is true with or without one.
  if (Screen::Get()) {
    // The callback asks the slot for the panel when it runs instead of holding on to it, as the
    // panel may have closed while the notice stood.
    MUtils::ShowNoticeWithoutCancel(TextOf("treasureSecret51"),
                                    [] { Screen::Call(&SearchTreasureScreen::endTaskTimer); });
  }
  return true;
}

}  // namespace game
