#pragma once

#include <cstdint>

#include "data/activities/activity_store.h"

namespace game {

enum class ActivityType : int32_t;

// What the activity centre lists, under which tab.
class ActivityCentre : public ActivityStore {
 public:
  // Which of the listed activities the centre shows. A negative tab stands for all tabs.
  static Activities GetOperationActivityListShowInPanel(int32_t tabSelectIndex, bool withoutLimitedOffers);
  static bool CheckActivityIsShowInPanel(const Activity& oaData);
  static Activities FiltrateActivityData(int32_t tabIndex, const Activities& allActivityData);
  static int32_t TabOfType(ActivityType type);
  static bool HasActivityToShow();
  // Activities of the halls that two platforms have for their own players.
  static Activities GetOperationDavevezActivity();
  static Activities GetOperationBlueDiamondActivity();
  static bool IsRechargeActivity(ActivityType type);
  static bool IsShowActivityBtn(int32_t functionID);
};

}  // namespace game
