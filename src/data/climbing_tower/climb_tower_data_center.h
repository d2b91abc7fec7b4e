#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/items/item_helpers.h"
#include "engine/base/signal.h"
#include "protocol/tower.h"

namespace game {

struct EndlessTowerTemplateVO;

// One layer of the page, or the mark for the end of the tower, which has no row.
struct OneLayerTowerData : Record {
  bool isVictory = false;
  bool isOpen = false;  // the current layer
  bool isLastTowerLayer = false;
  Deadline currentTowerCountDown;
  Ptr<const EndlessTowerTemplateVO> towerTemplate;
};

// What lasts for one login.
struct ClimbTowerState {
  int32_t CurrentTowerLayerID = 0;
  Deadline CurrentTowerCountDown;  // until the player may fight again
  int32_t CurrentTowerBuffID = 0;  // the luck that strengthens the player's team; a dice draws another
  Deadline CurrentBoxStatus;       // when the chest is full
  Shared<MineralMaster> CurrentRobotData;  // who guards the current layer
  std::vector<Shared<OneLayerTowerData>> TowerDataList;
  Shared<OneLayerTowerData> CurrentTowerData = MakeShared<OneLayerTowerData>();
  Signal<const Shared<OneLayerTowerData>&> RefreshTowerDataEvent;
};

// The tower of layers, each guarded by a team that the server makes up, its robot.
class ClimbTowerDataCenter {
 public:
  static ClimbTowerState& State();

  static void ReceiveClimbTowerData(const Shared<GC_Tower_Info_Msg>& msg);
  static void ReceiveClimbTowerDiceData(const Shared<GC_Tower_Dice_Msg>& msg);
  static void ReceiveClimbTowerWinnerData(const Shared<GC_Tower_History_Msg>& msg);
  static void ReceiveClimbTowerBoxStatus(const Shared<GC_Tower_RewardReceive_Msg>& msg);

  static void BuildTowerPage();  // builds the page of five layers that holds the current one
  static Shared<OneLayerTowerData> GetTowerDataByID(int32_t towerId);
  static std::optional<MUtils::ItemInfos> GetEnemyFormation(int32_t robotID);
};

}  // namespace game
