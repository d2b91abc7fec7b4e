#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "core/deadline.h"
#include "data/under_way.h"
#include "protocol/arena.h"

namespace game {

struct ArenaRewardTemplateVO;
struct HeroData;

// The arena's list, through its ScreenSlot.
class ArenaScreen {
 public:
  virtual ~ArenaScreen() = default;
  virtual void SetData() {}
  virtual void SetPlayerList() {}
  virtual void ShowRankUp() {}
  virtual void ShowRecord() {}
};

// What lasts for one login.
struct ArenaState {
  using LineUp = std::vector<Shared<ArenaEmbattleInfo>>;

  int32_t arenaLv = 0;          // of several arenas, by which the player rises
  int32_t arenaRank = 0;        // his place there
  int32_t isNewEnter = 0;       // 1: he has risen, and the screen has yet to greet him there
  int32_t applyStatus = 0;      // of his wish to rise, as features/arena/higher_arena.h names them
  int32_t timesWorshipped = 0;  // he, by others
  Deadline loseCdTime;          // of the wait after a lost challenge
  Deadline refreshCdTime;       // of the list's refresh button
  std::vector<int32_t> worshipped;
  std::vector<Shared<ArenaInfo>> arenaInfoList;  // by rank
  Shared<ArenaInfo> myArenaInfo;

  // Until they are taken.
  Shared<GC_Arena_History_Msg> breakRecordAward;
  Shared<GC_Arena_History_Msg> toldRecord;  // whose window has closed
  int32_t rankUp = 0;

  UnderWay opening;  // the request whose list opens the arena's panel
};

// The ranked arena, and the line-up that the whole client treats as the player's main one.
class ArenaDataCenter {
 public:
  using LineUp = ArenaState::LineUp;
  static constexpr int64_t RefreshCDTime = 5000;

  static ArenaState& State();

  static void RequestArenaList(bool wait);
  static void RequestArenaEmbattle(bool wait, RequestEnded ended = {});  // until the line-up has come
  static void Challenge(int64_t roleKey);
  static void ChallengeFiveTimes(int64_t roleKey);
  static void RefreshList();          // not again for a moment
  static void Worship(int32_t rank);  // one of the best ten; 0: all who are left

  // News that the screen tells once.
  static int32_t TakeRankUp() { return std::exchange(State().rankUp, 0); }
  static bool TakeNewArena() { return std::exchange(State().isNewEnter, 0) == 1; }
  static Shared<GC_Arena_History_Msg> TakeRecord() {
    return std::exchange(State().breakRecordAward, nullptr);
  }
  static void KeepToldRecord(const Shared<GC_Arena_History_Msg>& record) { State().toldRecord = record; }
  static Shared<GC_Arena_History_Msg> TakeToldRecord() { return std::exchange(State().toldRecord, nullptr); }

  static void OnArenaDataReceived(const GC_Show_Arena_Msg& msg);
  static void OnMyFormationDataReceived(const GC_Arena_Embattle_Hero_Msg& msg);
  static void OnRecordBroken(const Shared<GC_Arena_History_Msg>& msg) { State().breakRecordAward = msg; }
  static void OnMyFormationUpdated();
  static void SetMyFormation(std::span<const int64_t> heroes);  // by their places
  static void UpdateMyArenaInfo(bool updatePlayerList);

  static bool HasArenaInfo() { return State().myArenaInfo != nullptr; }
  static int32_t GetMyRank() { return HasArenaInfo() ? State().myArenaInfo->rank : 0; }
  static bool IsCoolingAfterDefeat() { return !State().loseCdTime.Passed(); }
  static Ptr<const ArenaRewardTemplateVO> GetArenaAwardTemplateByRank(int32_t rank);
  static bool IsAllWorshipped();
  static bool HasWorshipped(int32_t rank);

  // During a fight with a team of its own, the next two speak of that.
  static const LineUp& GetMyFormation();
  static Shared<ArenaEmbattleInfo> SlotInFormation(int64_t heroKey);
  static bool HasHeroInFormation();
  static bool IsHeroInPvp_Reincarnation(int32_t heroID);  // in any of the forms that it can be reborn as
};

}  // namespace game
