#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "data/activities/activity_store.h"
#include "engine/base/math.h"

namespace game {

enum class ActivityType : int32_t;

// What the activity centre lists, under which tab.
class ActivityCentre : public ActivityStore {
 public:
  // Which of the listed activities the centre shows. A negative tab stands for all tabs.
  static Activities GetOperationActivityListShowInPanel(int32_t tabSelectIndex, bool withoutLimitedOffers);
  static bool CheckActivityIsShowInPanel(const Activity& oaData);
  static void AddIOSRateActivity(Activities& activityList);
  static void AddBingdingEmail(Activities& activityList);
  // Whether the player is to be asked to rate the game: by an entry, and by a panel that pops up.
  static bool CanAddIOSRateActivity();
  static bool CanPopIOSRatePanel();
  static Activities FiltrateActivityData(int32_t tabIndex, const Activities& allActivityData);
  static int32_t TabOfType(ActivityType type);
  static bool HasActivityToShow();
  // Activities of the halls that two platforms have for their own players.
  static Activities GetOperationDavevezActivity();
  static Activities GetOperationBlueDiamondActivity();
  static bool IsRechargeActivity(ActivityType type);
  static bool IsShowActivityBtn(int32_t functionID);
  static bool MayHaveOpenSurvey();
  static void UpdateSurveyDot();
  static std::optional<std::array<Color, 2>> GetGradientColor(ActivityType aType);  // bottom, top
  static Color GetEffectColor(ActivityType aType);                                  // white: no outline
};

}  // namespace game
