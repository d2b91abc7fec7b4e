#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "data/labyrinth/grid_data.h"
#include "protocol/search_treasure_activity.h"

namespace game {

struct ShopData;

enum class SearchTreasureGridType : int32_t {
  None,
  REWARDBOX,
  SHOP,
  FIGHT,
  RUBBISHBIN,
  STATUE,
  VESSEL,
  RUBBLE,
  FINISHBOX,
  STARTPOINT,
};

// The event's panel, through its ScreenSlot.
class SearchTreasureScreen {
 public:
  virtual ~SearchTreasureScreen() = default;
  virtual void endTaskTimer() = 0;  // the player has read that the tasks are over
};

struct HelpMallDataTemp {
  int64_t endTime = 0;  // the next refresh
  std::vector<Shared<HelpMallData>> giftShopDatas;
};

struct BraveMallDataTemp {
  int64_t endTime = 0;
  int32_t cashNum = 0;  // the score owned
  std::vector<Shared<BraveMallData>> exchangeShopDatas;
};

struct MapDataTemp {
  int32_t curPos = 0;
  Shared<List<Shared<RewardData>>> rewardList;
  std::vector<Shared<SecretMapData>> mapData;
  std::map<int32_t, std::vector<Shared<GridData>>> mapDataDic;  // by row
};

struct TreasureSearchProgress : Record {
  int64_t endTime = 0, taskEndTime = 0;
  int32_t serchTreasureStatus = 0;    // 1: the map is open
  int32_t serchTreasureProgress = 0;  // fragments
  std::vector<Shared<TreasureTaskData>> taskItemDatas;
  HelpMallDataTemp giftShopItemDatas;
  BraveMallDataTemp exchangeShopItemDatas;
  MapDataTemp mapAllDatas;
};

struct SearchTreasureState {
  Shared<TreasureSearchProgress> searchTreasureActivityDatas = MakeShared<TreasureSearchProgress>();
};

// The treasure search: tasks that give map fragments, two shops, and the map, which is crossed row by row.
class SearchTreasureActivityDataCenter {
 public:
  using Offers = std::vector<Shared<ShopData>>;
  static constexpr int32_t endPointId = 1301;  // the position at which the map ends

  static SearchTreasureState& State();
  static TreasureSearchProgress& Data() { return *State().searchTreasureActivityDatas; }

  static void UpdateSearchTreasureActivityData(const Shared<GC_Show_Treasure_Msg>& msg);
  static void UpdateSearchTreasureGiftShopData(const Shared<GC_Show_Help_Mall_Msg>& msg);
  static void UpdateSearchTreasureExchangeShopData(const Shared<GC_Show_Brave_Mall_Msg>& msg);
  static void UpdataSearchTreasureMapData(const Shared<GC_Show_Secret_Map_Msg>& msg);
  static void ReceiveReward(int32_t rewardId);  // claims a task's

  // As the common shop cells take them.
  static Offers InitGiftShopData(const HelpMallDataTemp& shop);
  static Offers InitExchangeShopData(const BraveMallDataTemp& shop);
  static int32_t GetGoodNum(const HelpMallData& good);  // what is left of the chain at its shelf position

  // Here x is the row and y the column; a position id counts both from 1.
  static GridIndexVector2 PosToGridIndexVector2(int32_t pos) { return {pos / 100 - 1, pos % 100 - 1}; }
  static int32_t GridIndexVector2ToPos(GridIndexVector2 grid) { return grid.x * 100 + grid.y + 101; }
  // The grids of the next row that can be entered; none if that row is missing or equally long.
  static std::vector<GridIndexVector2> CalculateNextMeetGrid(int32_t curPosX, int32_t curPosY);

  static bool IsEndTaskActivity();
  static bool TellsThatTasksEnded();  // the same, and tells the player
};

}  // namespace game
