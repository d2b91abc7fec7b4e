#pragma once

#include <cstdint>
#include <string>

#include "data/activities/activity_store.h"
#include "engine/base/ref.h"

namespace game {

struct ActivityItemBean;
class UILabel;

// How far the player is with an activity's item.
class ProgressTexts : public ActivityStore {
 public:
  // An item's progress is a text key and its values, with "#" between them. Its text has another colour once
  // the item is reached. Bars are not clamped.
  static std::string GetProgressText(const ActivityItemBean& item);
  static std::string GetSpecialProgressText(const ActivityItemBean& item);     // the first value is a camp
  static std::string GetNewSpecialProgressText(const ActivityItemBean& item);  // the same in one colour
  // Where two other values come before those of the text.
  static std::string GetSpecialProgressTextForTaskReach(const ActivityItemBean& item);
  static float GetProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text = {});
  static float GetSpecialProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text = {});
  static int32_t GetLimitNum(const ActivityItemBean& item);  // purchases left
};

}  // namespace game
