#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "data/activities/activity_store.h"
#include "engine/base/math.h"

namespace game {

// What the activity centre lists, under which tab.
class ActivityCentre : public ActivityStore {
 public:
  // A negative tab stands for all tabs.
  static Activities GetOperationActivityListShowInPanel(int32_t tabSelectIndex, bool isOperationActivity);
  static bool CheckActivityIsShowInPanel(const Activity& oaData);
  static void AddIOSRateActivity(Activities& activityList);
  static void AddBingdingEmail(Activities& activityList);
  static bool CanAddIOSRateActivity();
  static bool CanPopIOSRatePanel();
  static Activities FiltrateActivityData(int32_t tabIndex, const Activities& allActivityData);
  static int32_t GetTabIndexByActivityId(ActivityType type);
  static bool IsOperationVisiable();
  static Activities GetOperationDavevezActivity();
  static Activities GetOperationBlueDiamondActivity();
  static bool IsRechargeActivity(ActivityType type) { return type == ActivityType::GIFT_ACTIVITY; }
  static bool IsShowActivityBtn(int32_t functionID);
  static bool CheckShowSurvey();
  static void CheckSurveyRed();
  static std::optional<std::array<Color, 2>> GetGradientColor(ActivityType aType);  // bottom, top
  static Color GetEffectColor(ActivityType aType);                                  // white: no outline
};

}  // namespace game
