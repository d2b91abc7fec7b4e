#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "protocol/activity.h"

namespace game {

struct anniversaryBossTemplateVO;
struct anniversarySpeakTemplateVO;

enum class EmHitPlannnerPopType : int32_t { TAKEDAMAGE, DODGE };

struct HitPlannnerState {
  // The boss's taunts by their occasion.
  using Libraries = std::map<int32_t, std::vector<Ptr<const anniversarySpeakTemplateVO>>>;

  bool isInitSpeakDic = false;
  Libraries speakDic;      // those not yet said in this cycle
  Libraries speakBackDic;  // all
  Shared<GC_Show_Year_World_Boss_Data_Msg> curPlannnerInfo;
  Shared<GC_Fight_Year_World_Boss_Msg> result;  // of the last fight, while it can be watched again
};

// The year boss, who can be fought between two hours of the server's day. Before its data has come, all is
// null, 0 or empty.
class HitPlannnerDataCenter {
 public:
  static HitPlannnerState& State();

  static void ReceivePlannnerInfo(const Shared<GC_Show_Year_World_Boss_Data_Msg>& info);
  static void ReceivePlannnerBuyInfo(const Shared<GC_Buy_Fight_Boss_Msg>& msg);

  static const Shared<GC_Show_Year_World_Boss_Data_Msg>& GetPlannnerInfo() { return State().curPlannnerInfo; }
  static Ptr<const anniversaryBossTemplateVO> GetPlannnerVOById(int32_t id);
  static Ptr<const anniversaryBossTemplateVO> GetCurPlannnerVO();
  static int32_t GetCanFightCount();
  static void KeepResult(const Shared<GC_Fight_Year_World_Boss_Msg>& result);
  static void ForgetResult() { State().result = nullptr; }
  static bool AsksBeforeFightCost();  // false on the day on which the player has silenced the question

  // From the answer's time, not from now; negative once that hour has passed.
  static int64_t GetCountDownMilliseconds(bool isStartTime);
  static float GetCurBossLastTime();  // seconds since today's opening
  // A share of the full life. Each stage drains a quarter by the clock, its last bit when the window closes.
  static float GetCurBossHp(int32_t curStage);

  // Taunts are drawn by weight, and none repeats before all have been said.
  static void InitSpeakData();
  static std::string GetPopTip(EmHitPlannnerPopType type);
  static void CopyBackSpeakData(int32_t libraryKey);  // begins a new cycle for an occasion
};

}  // namespace game
