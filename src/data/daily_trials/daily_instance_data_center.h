#pragma once

#include <cstdint>
#include <vector>

#include "protocol/war_daily.h"

namespace game {

struct DailyInstanceTemplateVO;

// What lasts for one login.
struct DailyInstanceState {
  Shared<GC_WarDaily_Info_Msg> openStatus;
  std::vector<Shared<SubCustomsCountData>> SubCustomsList;  // challenges and purchases left, by type
  Shared<GC_WarDaily_Show_Hero_Msg> warDailyShowHeroMsg;    // the placement that the server knows
  std::vector<Shared<WarDailyPvp>> warDailyWaveInfoList;    // whether a wave's duel is won
  std::vector<Shared<WarDailyEnd>> warDailyEndList;         // the best result in each dungeon

  Ptr<const DailyInstanceTemplateVO> curInstance;  // chosen by the player
};

// The dungeons that open on some weekdays.
class DailyInstanceDataCenter {
 public:
  static DailyInstanceState& State();

  static void ReceiveChallegeTimes(const Shared<GC_WarDaily_ChallengeTimes_Msg>& msg);
  static void ReceiveWarDailyWaveInfoList(const Shared<GC_WarDaily_ChallengeTimes_Msg>& msg);
  static void UpdateWarDailyWaveInfoList(const Shared<GC_Update_WarDailyPvp_Msg>& msg);
  static void ReceiveShowHero(const Shared<GC_WarDaily_Show_Hero_Msg>& msg);
  static void ReceiveOpenStatus(const Shared<GC_WarDaily_Info_Msg>& msg);

  static int32_t GetCurrentInstanceType();  // today's, where a day begins at 05:00; 0 if none is open
  static void RequestTodaysChallengeTimes();
  static void SetInstance(Ptr<const DailyInstanceTemplateVO> instanceVO) { State().curInstance = instanceVO; }
  static Shared<SubCustomsCountData> GetSubCustomsCountData(int32_t customsId);
  static int32_t DailyInstanceAllTimes(int32_t customsId);  // the day's challenges, with those bought
  static bool CheckDailyIsOpen(int32_t dailyType);
  static Shared<WarDailyPvp> GetWarDailyWaveInfo(int32_t waveid);
  static void SendSavedTeam(int32_t warDailyType);  // with the posts that the server knows
};

}  // namespace game
