/*
 * Answers whether certain red dots are showing, by asking the open screens rather than the dot
 * data, and sets or clears the dot for a newly opened function.
 */
#include "data/role/city_dots.h"

#include "data/dots/dots.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

bool IsCityDotShown(MainCityScreen::Dot dot) {
  return ScreenSlot<MainCityScreen>::Call(&MainCityScreen::IsDotShown, dot);
}

}  // namespace

bool IsShowRedPoint() { return RoleDataCenter::IsFunctionOpened(EmFunctionID::RedPoint); }

void NewFunctionOpen(bool isHave) {
  // Without a new function the dot is cleared, not set to 0.
  isHave ? SetDot(EmRedPointType::NewFunctionOpen, 1) : ClearDot(EmRedPointType::NewFunctionOpen);
}

bool IsMainUIPanelRedPointActive_Instance() {
  // Counts as active while the main city is not open, so callers can't take true as proof that a
  // dot is on the screen. With the city open, the dot itself decides.
  return !ScreenSlot<MainCityScreen>::Get() || IsCityDotShown(MainCityScreen::Dot::Instance);
}
bool IsMainUIPanelRedPointActive_Activity() { return IsCityDotShown(MainCityScreen::Dot::Activity); }
bool IsMainUIPanelRedPointActive_OperationActivity() {
  return IsCityDotShown(MainCityScreen::Dot::OperationActivity);
}
bool IsMainUIPanelRedPointActive_Formation() { return IsCityDotShown(MainCityScreen::Dot::Formation); }
bool IsSceneUIPanelRedPointActive_OrnamentGrab() {
  return ScreenSlot<CitySceneScreen>::Call(&CitySceneScreen::IsOrnamentDotShown);
}

}  // namespace game
