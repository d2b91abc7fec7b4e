#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/mirror.h"
#include "protocol/tavern.h"

namespace game {

// What lasts for one login.
struct TavernState {
  Mirror<TavernQuestBean, &TavernQuestBean::id> quests;
  bool hasQuestList = false;  // later answers only tell changes
  int64_t newAddQuestID = 0;
  int32_t refreshTimes = 0;  // used
};

// Timed errands on which the player sends heroes.
class TavernQuestDataCenter {
 public:
  // A quest's state, and the operation of a request.
  enum TavernQuestState : int32_t {
    TQS_Ready,
    TQS_Complete,
    TQS_Start,
    TQS_Receive,
    TQS_Delete,
    TQS_SpeedComplete,
    TQS_Update,
    TQS_Lock,
    TQS_Unlock,
    TQS_DayRefresh
  };
  enum TavernQuestFilterType : int32_t {
    TQFT_None,
    TQFT_Star1,
    TQFT_Star2,
    TQFT_Star3,
    TQFT_Star4,
    TQFT_Star5,
    TQFT_Star6,
    TQFT_Star7,
    TQFT_Completed,
    TQFT_Ready
  };

  static TavernState& State();

  static void RequestFinishQuest(int64_t tavernid) { Operate(tavernid, TQS_Complete); }
  static void AcceptQuest(int64_t tavernid, const List<int64_t>& herokeys) {
    Operate(tavernid, TQS_Start, herokeys);
  }
  static void ReveieveQuest(int64_t tavernid) { Operate(tavernid, TQS_Receive); }  // collects the reward
  static void CancelQuest(int64_t tavernid) { Operate(tavernid, TQS_Delete); }
  static void SpeedUpQuest(int64_t tavernid) { Operate(tavernid, TQS_SpeedComplete); }
  static void RefreshQuest() { Operate(0, TQS_Update); }
  static void SetLockQuest(int64_t tavernid, bool bLock) { Operate(tavernid, bLock ? TQS_Lock : TQS_Unlock); }
  static void TimeOverQuest() { Operate(0, TQS_DayRefresh); }

  static void UpdateQuest(const Shared<GC_Tavern_Info_Msg>& msg);
  static void SetQuest(const Shared<TavernQuestBean>& bean);
  static void RemoveQuest(int64_t tavernid) { State().quests.Remove(tavernid, Match::First); }

  static Shared<TavernQuestBean> GetQuest(int64_t tavernid) { return State().quests.Find(tavernid); }
  static std::vector<Shared<TavernQuestBean>> GetTavernQuestData(
      int32_t filter);  // the star filters 1 and 2 give nothing
  static bool CheckTavernQuestRedpoint(int32_t tavernQuestState);

  // Sprite names; empty for a value that has none.
  static std::string_view GetQuestLevelStar(int32_t level);
  static std::string_view GetQuestLevelBg(int32_t level);
  static std::string_view GetCampSp(int32_t camp);
  static std::string_view GetJobSp(int32_t job);
  static std::string_view GetStarSp(int32_t star);  // in ten-thousandths

 private:
  static void Operate(int64_t tavernid, TavernQuestState operation, const List<int64_t>& herokeys = {});
};

// The dot that invites the player to start a quest lights once a day.
void DispatchTavernQuestEvent();

}  // namespace game
