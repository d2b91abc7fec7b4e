#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "core/deadline.h"
#include "data/mirror.h"
#include "protocol/elegy.h"

namespace game {

struct elegyAutoHouseTemplateVO;

enum class RoomState { Locked, Free, Working, Done };

// A row of the house table with the server's record of it.
struct OneRoomData : Record {
  explicit OneRoomData(const elegyAutoHouseTemplateVO& row) : roomTemplateData(&row) {}

  RoomState State() const;
  Deadline End() const;  // when the heroes are back
  Shared<List<Shared<RewardData>>> GetMainOutputItem() const;
  std::vector<int32_t> GetHeroStar() const;  // that the heroes sent must have
  std::string GetOnHookTotalTime() const;

  Ptr<const elegyAutoHouseTemplateVO> roomTemplateData;
  Shared<ElegyAutoBean> roomDataByServer;  // null while nobody is in the room
};

// What lasts for one login.
struct OnHookRoomsState {
  std::vector<Shared<OneRoomData>> AllRoomData;                        // in table order
  Mirror<ElegyAutoBean, &ElegyAutoBean::houseId> AllRoomDataByServer;  // the busy rooms
  int32_t CurrentOpenRoomID = 0;         // the highest that was not locked when they last came
  std::vector<int32_t> NewOpenRoomList;  // announced, and not looked at yet
};

// The lost battle hymn's rooms, in which heroes idle for rewards.
class VuvazavOnHookDataCenter {
 public:
  using Rooms = std::vector<Shared<OneRoomData>>;

  static OnHookRoomsState& State();
  static void RemoveAllData();

  static void ReceiveRedPointData(const Shared<GC_Elegy_Auto_Red_Cd_Msg>& msg);
  static void ReceiveInitData(const Shared<GC_Elegy_Auto_Init_Msg>& msg);
  static void ReceiveOnHookOrUseItemData(const Shared<GC_Elegy_Auto_Start_Msg>& msg);
  static void ReceiveRewardData(const Shared<GC_Elegy_Auto_Receieve_Reward_Msg>& msg);

  // These change the state.
  static void BuildAllRooms();
  static void FindCurrentOpenRoom();
  static void UpdateRoomData(const Shared<ElegyAutoBean>& bean);
  static void RemoveData(const GC_Elegy_Auto_Receieve_Reward_Msg& msg);

  static int32_t GetCanOnHookRoomTotalNum();
  static int32_t CountFreeRooms();
  static int32_t GetNewOpenRoomID();
  static bool AnnounceRoom(int32_t room);  // whether the player doesn't know of it yet
  static void EndAnnouncements() { State().NewOpenRoomList.clear(); }
  static bool AreRoomsOpen();
  static Shared<OneRoomData> GetOneRoomData(const elegyAutoHouseTemplateVO& row);  // a new view
  static Shared<ElegyAutoBean> GetRoomServerData(int32_t houseId) {
    return State().AllRoomDataByServer.Find(houseId);
  }
  static Shared<OneRoomData> GetRoomDataByID(int32_t roomId);

  // Busy rooms by their start, then unlocked ones from the newest, then locked ones from the nearest.
  static Rooms SortAllRoom();
  static Rooms GetRoomDataBySortCondition(int32_t condition);  // those with that main output; remembers it
  static int32_t SortRoomData(const OneRoomData& a, const OneRoomData& b);  // negative: a comes first
  static bool ContainMainOutputItem(std::span<const int32_t> array, int32_t id);
  static int32_t GetRoomItemStar(const Shared<OneRoomData>& room,
                                 int32_t condition);  // -1 for another output

  static int32_t GetDayOfWeek();
  static std::string DescribeTodaysBonus();
  static Shared<List<Shared<RewardData>>> GetTodaySecretStoneOutput();
  static constexpr int32_t kMainOutput = 1, kAttachedOutput = 0;
  static Shared<List<Shared<RewardData>>> GetRoomMainOrAttachedOuputItem(int32_t roomId, int32_t outputType);
};

}  // namespace game
