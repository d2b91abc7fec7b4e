#pragma once

#include <cstdint>
#include <string>

#include "protocol/activity.h"

namespace game {

struct LimitGodHeroState {
  Shared<GC_Show_NewLimitRecruitDetail_Msg> limitGodHeroMsg;
};

// The timed recruit that offers a set of heroes, each with a gift. Before its answer all is 0, empty or null.
class LimitGodHeroDataCenter {
 public:
  static LimitGodHeroState& State();
  static void RecievemsgData(const Shared<GC_Show_NewLimitRecruitDetail_Msg>& msg);

  static int64_t GetCountDownTime();  // milliseconds, negative after the end
  static std::string GetActivityDes();
  static Shared<RewardData> GetLuckGiftReward();
  static const List<Shared<NewLimitRecruitHeroBean>>& GetNewLimitHeroList();
  static Shared<NewLimitRecruitHeroBean> GetRecruitHeroBeanByIndex(int32_t tempIndex);
  static int32_t GetHeroBeanIndexByHeroId(int32_t tempHeroId);  // the first hero's if it is not offered
};

}  // namespace game
