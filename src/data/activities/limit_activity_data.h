#pragma once

#include <cstdint>
#include <string>

#include "protocol/common.h"

namespace game {

struct giftTemplateVO;

enum class EmLimitActivityType : int32_t {
  None,
  FirstCharge,
  LimitActivity,
  SmallMonthCard,
  GiftChain,
  GMGifts
};

// One entry of the panel of limited offers.
struct LimitActivityData : Record {
  int32_t activityId = 0;  // the activity's type; 0 for gift chains and the operators' gifts
  EmLimitActivityType limitActivityType = EmLimitActivityType::None;
  Ptr<const giftTemplateVO> giftBag;  // of the first charge only
  Shared<ActivityItemBean> activityBean;
  int64_t surplusTime = 0;  // the end of the sale, on the server's clock
  int32_t openlevel = 0;
  int32_t buyTimes = 0, limitTimes = 0;
  bool limitBuyTimes = true;
  std::string activityName;
  int32_t activityImageId = 0;
  int32_t sortVal = 0;
};

// A gift that the operators have set up.
struct LimitActivityDataByGm : LimitActivityData {
  int64_t giftId = 0;
};

}  // namespace game
