/*
 * Keeps the rooms of one login in two forms that must agree: a mirror of the server's records for
 * the busy rooms, and a view per table row that points at its record. The init answer fills the
 * mirror, builds the views from it and then notes the last unlocked room; the start and reward
 * answers change mirror and view together. Sorting and look-ups by id read the views, while the
 * count of free rooms reads the mirror's size. Whether an empty room is unlocked is worked out on
 * demand from the current outpost, so it can change without an answer here.
 */
#include "data/battle_hymn/on_hook_rooms.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/battle_hymn/lost_battle_hymn_data_center.h"
#include "data/dots/dots.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/missing_rows.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/system/server_day.h"
#include "data_types/VuvazavOnHookAwardData.h"
#include "data_types/VuvazavOnHookInitData.h"
#include "data_types/VuvazavOnHookOrUseItemData.h"
#include "enums/red_points.h"
#include "panels/UIVuvazavOnHookFormationPanel.h"
#include "protocol/answers.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/battle_hymn.h"

namespace game {
namespace {

using OnHook = VuvazavOnHookDataCenter;

constexpr char kRoomTimer[] = "WassongOnHook";
constexpr int32_t kRoomCancelled = 3;  // the reward answer's type

PerLogin<OnHookRoomsState> on_hook_rooms;

int32_t ReachedOutpost() { return LostBattleHymnDataCenter::State().CurrentLevelID; }

// Smallest first.
std::pair<int32_t, int64_t> RoomOrder(const OneRoomData& room) {
  // A record puts the room in group 0, whether its heroes are still out or done. Negating the id
  // turns the order round among free rooms: 6 and 7 give (1, -6) and (1, -7), so 7 comes first,
  // while locked rooms 8 and 9 keep 8 in front.
  if (room.roomDataByServer) return {0, room.roomDataByServer->startTime};
  const int64_t id = room.roomTemplateData->ID;
  return room.State() == RoomState::Free ? std::pair(1, -id) : std::pair(2, id);
}

// Sorts its own copy of the vector, so AllRoomData keeps the table order on which
// FindCurrentOpenRoom relies. The rooms themselves are shared with it.
OnHook::Rooms SortedRooms(OnHook::Rooms rooms) {
  std::ranges::stable_sort(rooms, {}, [](const auto& room) { return RoomOrder(*room); });
  return rooms;
}

// From two parallel columns; an id without a kind is left out.
Shared<List<Shared<RewardData>>> RoomOutput(std::span<const int32_t> kinds, std::span<const int32_t> ids) {
  Rewards things;
  // Stops at the shorter column: three kinds with two ids give two entries.
  for (size_t index = 0; index < std::min(kinds.size(), ids.size()); ++index)
    things.emplace_back(kinds[index], ids[index], 0);
  return things.ToRewardData();
}

// Before BuildAllRooms has run there is no view to find and nothing happens here; GetOneRoomData
// later takes the record from the mirror.
void SetRoomRecord(int32_t houseId, Shared<ElegyAutoBean> record) {
  if (const auto room = OnHook::GetRoomDataByID(houseId)) room->roomDataByServer = std::move(record);
}

const AnswerHandlers kRoomHandlers{OnHook::ReceiveRedPointData, OnHook::ReceiveInitData,
                                   OnHook::ReceiveOnHookOrUseItemData, OnHook::ReceiveRewardData};

}  // namespace

// A record outranks the outpost check, so a busy room is never Locked. Without one, the outpost
// must be passed and not just reached: with outpostID 4 the room is Locked at level 4 and Free at
// 5.
RoomState OneRoomData::State() const {
  if (roomDataByServer) return End().Passed() ? RoomState::Done : RoomState::Working;
  return ReachedOutpost() > roomTemplateData->outpostID ? RoomState::Free : RoomState::Locked;
}

Deadline OneRoomData::End() const { return roomDataByServer ? roomDataByServer->cdTime : Deadline(); }

Shared<List<Shared<RewardData>>> OneRoomData::GetMainOutputItem() const {
  return RoomOutput(roomTemplateData->mainItemType, roomTemplateData->mainItemID);
}

std::vector<int32_t> OneRoomData::GetHeroStar() const {
  return {roomTemplateData->heroStarNum.begin(), roomTemplateData->heroStarNum.end()};
}

std::string OneRoomData::GetOnHookTotalTime() const { return TimeLeftText(roomTemplateData->totalTime); }

OnHookRoomsState& VuvazavOnHookDataCenter::State() { return *on_hook_rooms; }

void VuvazavOnHookDataCenter::RemoveAllData() {
  State() = {};
  // The timer is not part of the state; left running, it would light the dot for rooms that have
  // been dropped.
  StopLoginTimer(kRoomTimer);
}

void VuvazavOnHookDataCenter::ReceiveRedPointData(const Shared<GC_Elegy_Auto_Red_Cd_Msg>& msg) {
  // Stopped even if the new time has already passed and no timer follows, so that an outdated end
  // can't light the dot.
  StopLoginTimer(kRoomTimer);
  if (!msg->cdTime.Passed())
    StartLoginTimer(kRoomTimer, msg->cdTime, [] { SetDot(EmRedPointType::VuvazavOnHook, 1); });
}

void VuvazavOnHookDataCenter::ReceiveInitData(const Shared<GC_Elegy_Auto_Init_Msg>& msg) {
  // The mirror comes first because BuildAllRooms looks up each room's record in it, and
  // FindCurrentOpenRoom needs the finished views. Listeners are told last and find all of it up to
  // date.
  State().AllRoomDataByServer.Replace(ItemsOf(msg->elegyAutoBeanList));
  BuildAllRooms();
  FindCurrentOpenRoom();
  Publish(EmDataType::VuvazavOnHookInitData, {msg});
}

void VuvazavOnHookDataCenter::ReceiveOnHookOrUseItemData(const Shared<GC_Elegy_Auto_Start_Msg>& msg) {
  CloseLocalPanel(panels::UIVuvazavOnHookFormationPanel);
  if (const auto house = RowLoggedOnce<elegyAutoHouseTemplateVO>(msg->elegyAutoBean->houseId))
    Toast("elegyAutoTipsClient9", TextOf(house->houseName));
  // Done before Publish so that listeners already find the room busy. A houseId below 1 stores
  // nothing, yet they are still told.
  UpdateRoomData(msg->elegyAutoBean);
  Publish(EmDataType::VuvazavOnHookOrUseItemData, {msg});
}

// The type decides about the toast alone; whatever it is, the room is emptied.
void VuvazavOnHookDataCenter::ReceiveRewardData(const Shared<GC_Elegy_Auto_Receieve_Reward_Msg>& msg) {
  if (msg->type == kRoomCancelled) Toast("elegyAutoTipsClient20");
  RemoveData(*msg);
  Publish(EmDataType::VuvazavOnHookAwardData, {msg});
}

// Makes new views, so a room pointer taken before this call no longer follows the server's
// changes.
void VuvazavOnHookDataCenter::BuildAllRooms() {
  Rooms& rooms = State().AllRoomData;
  rooms.clear();
  for (const auto& row : elegyAutoHouseTemplateVODataCenter::All()) rooms.push_back(GetOneRoomData(row));
  if (rooms.empty())
    LogInfo(
        "elegyAutoHouseTemplateVODataCenter.instance.array is null  "
        ">>>>VuvazavOnHookDataCenter.GetAllRoomData()");
}

// The last match in table order wins, which is the highest ID as long as the rows ascend. Busy
// rooms count as well, and if all are locked the previous value stays.
void VuvazavOnHookDataCenter::FindCurrentOpenRoom() {
  for (const auto& room : State().AllRoomData) {
    if (room->State() != RoomState::Locked) State().CurrentOpenRoomID = room->roomTemplateData->ID;
  }
}

// Mirror and view have to change together: CountFreeRooms goes by the first, OneRoomData::State by
// the second.
void VuvazavOnHookDataCenter::UpdateRoomData(const Shared<ElegyAutoBean>& bean) {
  if (bean->houseId < 1) return;
  State().AllRoomDataByServer.Upsert(bean);
  SetRoomRecord(bean->houseId, bean);
}

void VuvazavOnHookDataCenter::RemoveData(const GC_Elegy_Auto_Receieve_Reward_Msg& msg) {
  State().AllRoomDataByServer.Remove(msg.houseId, Match::First);
  SetRoomRecord(msg.houseId, nullptr);
}

int32_t VuvazavOnHookDataCenter::GetCanOnHookRoomTotalNum() {
  const auto outpost = RowLoggedOnce<elegyOutpostTemplateVO>(ReachedOutpost());
  return outpost ? outpost->houseNum : 0;
}

// With houseNum 5 and two records it gives 3. A room whose heroes are done still counts as busy
// until RemoveData drops its record.
int32_t VuvazavOnHookDataCenter::CountFreeRooms() {
  return GetCanOnHookRoomTotalNum() - static_cast<int32_t>(State().AllRoomDataByServer.size());
}

int32_t VuvazavOnHookDataCenter::GetNewOpenRoomID() {
  const auto outpost = RowLoggedOnce<elegyOutpostTemplateVO>(ReachedOutpost());
  return outpost ? outpost->unlockNewRoom : 0;
}

// Noting the id makes a second call for the same room false until EndAnnouncements empties the
// list. With CurrentOpenRoomID 4, room 4 is refused and room 5 accepted once.
bool VuvazavOnHookDataCenter::AnnounceRoom(int32_t room) {
  auto& announced = State().NewOpenRoomList;
  if (room <= State().CurrentOpenRoomID || Contains(announced, room)) return false;
  announced.push_back(room);
  return true;
}

// Looks at row 1 alone, with the same strict comparison as OneRoomData::State.
bool VuvazavOnHookDataCenter::AreRoomsOpen() {
  const auto first = RowLoggedOnce<elegyAutoHouseTemplateVO>(1);
  return first && first->outpostID < ReachedOutpost();
}

Shared<OneRoomData> VuvazavOnHookDataCenter::GetOneRoomData(const elegyAutoHouseTemplateVO& row) {
  auto room = MakeShared<OneRoomData>(row);
  room->roomDataByServer = GetRoomServerData(row.ID);
  return room;
}

Shared<OneRoomData> VuvazavOnHookDataCenter::GetRoomDataByID(int32_t roomId) {
  return FirstWhere(State().AllRoomData,
                    [&](const auto& room) { return room->roomTemplateData->ID == roomId; });
}

OnHook::Rooms VuvazavOnHookDataCenter::SortAllRoom() { return SortedRooms(State().AllRoomData); }

OnHook::Rooms VuvazavOnHookDataCenter::GetRoomDataBySortCondition(int32_t condition) {
  return SortedRooms(Where(State().AllRoomData, [&](const auto& room) {
    return ContainMainOutputItem(room->roomTemplateData->mainTypeID, condition);
  }));
}

// Comparing both ways yields a sign without subtracting 64-bit keys: 0 - 1 = -1 if a leads, 1 - 0
// = 1 if b does, and 0 for equal keys.
int32_t VuvazavOnHookDataCenter::SortRoomData(const OneRoomData& a, const OneRoomData& b) {
  return (RoomOrder(a) > RoomOrder(b)) - (RoomOrder(a) < RoomOrder(b));
}

bool VuvazavOnHookDataCenter::ContainMainOutputItem(std::span<const int32_t> array, int32_t id) {
  return Contains(array, id);
}

int32_t VuvazavOnHookDataCenter::GetRoomItemStar(const Shared<OneRoomData>& room, int32_t condition) {
  if (!room) return -1;
  const elegyAutoHouseTemplateVO& row = *room->roomTemplateData;
  // The place in mainTypeID is also the place in mainStar: types {3, 5} with stars {2, 4} give 4
  // for condition 5. A star column that is too short gives -1, like a type that isn't there.
  const int32_t index = IndexWhere(row.mainTypeID, [&](int32_t type) { return type == condition; });
  return index >= 0 && index < std::ssize(row.mainStar) ? EntryAt(row.mainStar, index) : -1;
}

int32_t VuvazavOnHookDataCenter::GetDayOfWeek() { return ServerWeekday(); }

std::string VuvazavOnHookDataCenter::DescribeTodaysBonus() {
  const int32_t day = GetDayOfWeek();
  const auto row = RowLoggedOnce<elegyAutoWeekTemplateVO>(day);
  if (!row) return "0";
  // Divided as a float to keep the fraction: 150 becomes 1.5.
  const float percent = static_cast<float>(row->mainSpeedUp) / 100;
  return TextOf(day >= kSaturday ? "elegyAutoTips4" : "elegyAutoTips3", percent);
}

Shared<List<Shared<RewardData>>> VuvazavOnHookDataCenter::GetTodaySecretStoneOutput() {
  const auto row = RowLoggedOnce<elegyAutoWeekTemplateVO>(GetDayOfWeek());
  return row ? RoomOutput(row->ShowType, row->ShowIcon) : Rewards().ToRewardData();
}

Shared<List<Shared<RewardData>>> VuvazavOnHookDataCenter::GetRoomMainOrAttachedOuputItem(int32_t roomId,
                                                                                         int32_t outputType) {
  using Preview = elegyAutoPreviewTemplateVO;
  Rewards things;
  for (const Preview* row : AllBy<&Preview::houseID, &Preview::main>(roomId, outputType))
    things.emplace_back(row->itemType, row->itemID, 0);
  return things.ToRewardData();
}

}  // namespace game
