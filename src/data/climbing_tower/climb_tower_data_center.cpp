/*
 * Keeps the player's standing in the tower and turns it into a page of layers to show. The full
 * answer about the tower stores all its values, rebuilds the page and then tells the listeners.
 * The answers about the dice and the chest update just their own value, and the list of winners is
 * passed on without being stored.
 */
#include "data/climbing_tower/climb_tower_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/items/item_entry.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data/pvp/robot_heroes.h"
#include "data/role/functions.h"
#include "data_types/ClimbTowerBoxStatus.h"
#include "data_types/ClimbTowerBuffID.h"
#include "data_types/ClimbTowerInitData.h"
#include "data_types/ClimbTowerWinnerList.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "protocol/tower.h"
#include "tables/rows/base.h"
#include "tables/rows/climbing_tower.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kLayersPerPage = 5;

PerLogin<ClimbTowerState> climb_tower;

const AnswerHandlers kClimbTowerHandlers{
    ClimbTowerDataCenter::ReceiveClimbTowerData, ClimbTowerDataCenter::ReceiveClimbTowerDiceData,
    ClimbTowerDataCenter::ReceiveClimbTowerWinnerData, ClimbTowerDataCenter::ReceiveClimbTowerBoxStatus};

const Registered<TopicFunction> kClimbTowerFunction{{.id = EmFunctionID::ClimbTower,
                                                     .opened = [] { TowerCGMessage::CG_Tower_Info(false); },
                                                     .has_city_dot = true}};

}  // namespace

ClimbTowerState& ClimbTowerDataCenter::State() { return *climb_tower; }

void ClimbTowerDataCenter::ReceiveClimbTowerData(const Shared<GC_Tower_Info_Msg>& msg) {
  ClimbTowerState& state = State();
  state.CurrentTowerBuffID = msg->buffId;
  state.CurrentBoxStatus = msg->rewardBoxStatus;
  // The red point is tied to the moment the chest is full, so each new chest time has to be
  // announced again.
  AskForDotAt(EmRedPointType::ClimbTower, msg->rewardBoxStatus);
  state.CurrentTowerCountDown = msg->chillTime;
  state.CurrentTowerLayerID = msg->towerId;
  state.CurrentRobotData = msg->mainMineralMaster;
  // The page is built from the layer id and the countdown in the state, so both must be stored
  // before this call. The listeners below then find the new page ready.
  BuildTowerPage();
  Publish(EmDataType::ClimbTowerInitData, {msg});
  state.RefreshTowerDataEvent(state.CurrentTowerData);
}

void ClimbTowerDataCenter::ReceiveClimbTowerDiceData(const Shared<GC_Tower_Dice_Msg>& msg) {
  State().CurrentTowerBuffID = msg->buffId;
  Publish(EmDataType::ClimbTowerBuffID, {msg->buffId});
}

void ClimbTowerDataCenter::ReceiveClimbTowerWinnerData(const Shared<GC_Tower_History_Msg>& msg) {
  Publish(EmDataType::ClimbTowerWinnerList, {msg->towerRankInfo});
}

void ClimbTowerDataCenter::ReceiveClimbTowerBoxStatus(const Shared<GC_Tower_RewardReceive_Msg>& msg) {
  State().CurrentBoxStatus = msg->rewardBoxStatus;
  AskForDotAt(EmRedPointType::ClimbTower, msg->rewardBoxStatus);
  // Listeners get the time left at this moment, while the state keeps the deadline itself.
  Publish(EmDataType::ClimbTowerBoxStatus, {msg->rewardBoxStatus.Left()});
}

void ClimbTowerDataCenter::BuildTowerPage() {
  ClimbTowerState& state = State();
  state.TowerDataList.clear();
  const int32_t current = state.CurrentTowerLayerID;
  const int32_t highest = StaticDataCenter::GetConstVO()->endlessTower_Maxlevel;
  // The number of layers before the page. For layer 7 it is 6 / 5 * 5 = 5, so the page starts at
  // 6; layer 10 gives 9 / 5 * 5 = 5, the same page. With 100 layers, a player at 101 is capped to
  // 100 and gets 95.
  const int32_t base = (std::min(current, highest) - 1) / kLayersPerPage * kLayersPerPage;
  // Whoever has beaten them all sees the last ones below him.
  const int32_t places = kLayersPerPage + (current > highest);
  // In that last case there are six places, 96 to 101, and the sixth is the mark for the end.
  for (int32_t place = 1; place <= places; ++place) {
    const auto layer = state.TowerDataList.emplace_back(MakeShared<OneLayerTowerData>());
    const auto row = EndlessTowerTemplateVODataCenter::GetTemplateVO(base + place, false);
    layer->isLastTowerLayer = !row || row->ID > highest;
    // The mark is the current entry only for a player who has got that far. If the tower ends at
    // 98, the mark stands at 99: a player at 99 gets it, while for one at 97 his own layer, set
    // earlier in the loop, remains.
    if (layer->isLastTowerLayer && base + place <= current) state.CurrentTowerData = layer;
    // Nothing follows the mark, so a page at the end of the tower can be shorter than the others.
    if (layer->isLastTowerLayer) return;
    layer->towerTemplate = row;
    layer->isVictory = row->ID < current;
    if (row->ID != current) continue;
    layer->isOpen = true;
    layer->currentTowerCountDown = state.CurrentTowerCountDown;
    state.CurrentTowerData = layer;
  }
}

// Searches the page as last built, not the whole tower. The mark has no row and is skipped.
Shared<OneLayerTowerData> ClimbTowerDataCenter::GetTowerDataByID(int32_t towerId) {
  return FirstWhere(State().TowerDataList, [&](const auto& layer) {
    return layer->towerTemplate && layer->towerTemplate->ID == towerId;
  });
}

// Empty if the robot has no row. Otherwise its heroes are turned into items in the order of the
// row.
std::optional<MUtils::ItemInfos> ClimbTowerDataCenter::GetEnemyFormation(int32_t robotID) {
  const auto robot = ChallengeBattleRobotTemplateVODataCenter::GetTemplateVO(robotID, true);
  if (!robot) return {};
  List<Shared<OtherHeroBean>> heroes;
  for (const int32_t hero : robot->heroes()) heroes.push_back(RobotHeroBean(hero));
  MUtils::ItemInfos items = MUtils::MakeItemInfo(heroes);
  for (const auto& item : items) item->showType = ItemInfo::ShowType::ST_None;
  return items;
}

}  // namespace game
