/*
 * Shows, places and moves the buttons of the main screen. A group collects the buttons below it on
 * waking, sets two flags on each (whether it takes a place and whether it is seen there) and then
 * calls Reposition, which turns the flags, the fold state and the current turn into positions and
 * visibility. A button carries out its own flight frame by frame in OnUpdate. After a change of
 * flags Reposition must run, or the screen keeps the old layout.
 */
#include "features/city/function_buttons.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "data/go_to.h"
#include "data/role/role_data_center.h"
#include "engine/animation/easing.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "features/city/button_rules.h"
#include "framework/dots/function_switches.h"
#include "shell/audio_manager.h"
#include "shell/script_entries.h"

namespace game::city {
namespace {

constexpr double kFlightSeconds = 0.3;
constexpr float kPressedSink = 3;

const ComponentClass<FunctionBtnCtrl> kFunctionButtonClass;
const ComponentClass<FunctionBtnGroupCtrl> kButtonGroupClass;

bool IsSwitchedOff(const FunctionBtnCtrl& button) {
  return FunctionOpenMgr::Current().CheckFunctionOffByGM(button.functionID);
}

// A switched-off function loses both flags. Otherwise both get the same value, which needs the
// button's own rule and the level for showing it. An isAlwaysShow button that is not switched off
// keeps its flags, since the group counts it by isAlwaysShow itself.
void Evaluate(FunctionBtnCtrl& button) {
  if (IsSwitchedOff(button)) {
    button.isFunctionEnabled = button.isShowed = false;
  } else if (!button.isAlwaysShow) {
    button.isFunctionEnabled = button.isShowed = button.IsEnabled() && IsShowLevelReached(button.functionID);
  }
}

}  // namespace

bool FunctionBtnCtrl::IsEnabled() const { return IsButtonEnabled(functionID, Ref<Node>(&node())); }

// A mark may be gone since OnWake collected it, so the reference is tested before it is asked.
bool FunctionBtnCtrl::HasDot() const {
  return std::ranges::any_of(dots_, [](const Ref<DotMark>& dot) { return dot && dot->Running(); });
}

void FunctionBtnCtrl::OnWake() {
  MakeTouchable(node());
  // Inactive marks are collected too, because a dot that is hidden now may start running later.
  // Marks added after this point are not noticed by HasDot.
  const auto dots = node().GetComponentsInChildren<DotMark>(Inactive::Include);
  dots_.assign(dots.begin(), dots.end());
}

void FunctionBtnCtrl::OnPress(bool pressed) {
  const Vec2 sunk = {0, pressed ? -kPressedSink : 0};
  node().GetComponent<UIWidget>()->SetSunk(sunk, sunk);
}

// A button without opens and clickHandle belongs to the scripts, and the check for an opened
// function is left to them. For the others a closed function ends the tap here, before the sound.
// If both fields are set, GoTo runs first and clickHandle after it.
void FunctionBtnCtrl::OnClick() {
  const bool is_script = clickHandle.Empty() && opens.empty();
  if (!is_script && !RoleDataCenter::IsFunctionOpenedAndShowTips(functionID)) return;
  AudioMgr::PlaySound(AudioMgr::AUDIOID_BUTTON);
  if (is_script) ILRContext::CallStaticFunc("ILRFunctionBtnCtrl", "OnClick", {int32_t{functionID}});
  if (!opens.empty()) GoTo(opens);
  clickHandle.Run();
}

// Starts from wherever the button is now, so a new call in mid-flight turns it without a jump.
// bvisible takes effect only on arrival; a button that should be seen flying must be shown
// already.
void FunctionBtnCtrl::FlyTo(Vec3 position, bool bvisible) {
  fly_from_ = node().Position();
  fly_target_ = position;
  fly_start_ = world().Clock().real_time;
  flying_ = true;
  visible_at_end_ = bvisible;
}

void FunctionBtnCtrl::PutAt(Vec3 position) {
  // Dropping the flight also drops its visible_at_end_, so a fold that was interrupted cannot hide
  // the button later.
  flying_ = false;
  node().SetPosition(position);
}

void FunctionBtnCtrl::OnUpdate() {
  if (!flying_) return;
  // The share of the flight that has passed: 0.15 s after the start it is 0.15 / 0.3 = 0.5. From 1
  // on, the button is put exactly on its target, so no rounding from the easing remains.
  const auto part = static_cast<float>((world().Clock().real_time - fly_start_) / kFlightSeconds);
  if (part < 1)
    return node().SetPosition(fly_from_ + (fly_target_ - fly_from_) * Ease(Easing::EaseOut, part));
  PutAt(fly_target_);
  SetShown(visible_at_end_);
}

void FunctionBtnGroupCtrl::OnWake() {
  // Hidden buttons are included, since they must be found again when their function opens. The
  // order of this list is the order in which places are given out.
  const auto buttons = node().GetComponentsInChildren<FunctionBtnCtrl>(Inactive::Include);
  buttons_.assign(buttons.begin(), buttons.end());
}

void FunctionBtnGroupCtrl::Reevaluate() {
  // All flags are set before the single Reposition, because a button's place depends on how many
  // before it take one.
  for (const auto& button : buttons_) Evaluate(*button);
  Reposition(false);
}

void FunctionBtnGroupCtrl::Reevaluate(int32_t functionID) {
  const auto button = GetFunctionBtn(functionID);
  if (!button) return;
  Evaluate(*button);
  Reposition(false);
}

// bShow counts only when bEnable differs from the button's present state; otherwise nothing is
// changed or moved. The result tells whether the button was found, not whether anything changed.
bool FunctionBtnGroupCtrl::EnableBtn(int32_t functionID, bool bEnable, bool bShow) {
  const auto button = GetFunctionBtn(functionID);
  if (!button) return false;
  if (IsSwitchedOff(*button)) {
    button->isShowed = false;
  } else if (bEnable != button->isFunctionEnabled && !button->isAlwaysShow) {
    button->isFunctionEnabled = bEnable;
    button->isShowed = bShow;
  } else {
    return true;
  }
  Reposition(false);
  return true;
}

Ref<FunctionBtnCtrl> FunctionBtnGroupCtrl::GetFunctionBtn(int32_t functionID) const {
  for (const auto& button : buttons_) {
    if (button->functionID == functionID) return button;
  }
  return {};
}

int FunctionBtnGroupCtrl::ShownButtons() const {
  return static_cast<int>(std::ranges::count_if(
      buttons_, [](const auto& button) { return button->isShowed || button->isAlwaysShow; }));
}

// Differs from ShownButtons: a button that is enabled but not showed still takes a place, which
// leaves a gap in the row.
int FunctionBtnGroupCtrl::TakenPlaces() const {
  return static_cast<int>(std::ranges::count_if(
      buttons_, [](const auto& button) { return button->isFunctionEnabled || button->isAlwaysShow; }));
}

// With turns, rows of {4, 3} give 7 places; the minimum of 1 is there because Reposition divides
// by the result. Without turns the number is so large that every button falls into turn 0.
int FunctionBtnGroupCtrl::PlacesAtOnce() const {
  const std::vector<int>& rows = arrangementDesign;
  return turns ? std::max(1, std::accumulate(rows.begin(), rows.end(), 0)) : std::numeric_limits<int>::max();
}

bool FunctionBtnGroupCtrl::HasHiddenDots() const {
  return std::ranges::any_of(buttons_, [](const auto& button) {
    return button->isShowed && !button->IsShown() && button->HasDot();
  });
}

float FunctionBtnGroupCtrl::ShownWidth() const {
  // One gap fewer than buttons: 3 buttons of 80 with a gap of 10 give 3 * 90 - 10 = 260.
  return static_cast<float>(ShownButtons()) * (btnWidth + btnGap) - btnGap;
}

// Narrows the gap only for a bar that grows leftwards and has at least two places. With a parent
// 1000 wide and the bar at x = 450 the room is 950; ten buttons of 90 leave 50 for nine gaps,
// about 5.6, which is used if btnGap is larger. The gap may become negative, and then the buttons
// overlap.
float FunctionBtnGroupCtrl::GapThatFits() const {
  const auto own = node().GetComponent<UIWidget>(), around = node().Parent()->GetComponent<UIWidget>();
  const auto places = static_cast<float>(TakenPlaces());
  const bool leftwards = arrangeMethod == RightLeftAndBottomTop;
  if (!own || !around || !leftwards || places < 2) return btnGap;
  // The position read next depends on the anchors, so they are brought up to date first.
  own->UpdateAnchors();
  const float room = node().Position().x + around->Width() / 2;
  return std::min<float>(btnGap, (room - places * btnWidth) / (places - 1));
}

void FunctionBtnGroupCtrl::Reposition(bool unFloding) {
  if (unFloding) isFloded = false;
  const std::vector<int>& rows = arrangementDesign;
  const Arrangement arrangement = {
      arrangeMethod, startPos, {btnWidth, btnHeight}, {GapThatFits(), lineGap}, rows};
  const int places = PlacesAtOnce();
  // Goes back if buttons have vanished since: with 8 places and 8 buttons left, turn 1 becomes 7 /
  // 8 = 0. The inner max covers a group in which nothing takes a place.
  turn_ = std::min(turn_, std::max(0, TakenPlaces() - 1) / places);
  int taken = 0;
  for (const auto& button : buttons_) {
    const bool takes_place = button->isFunctionEnabled || button->isAlwaysShow;
    const bool folded = isFloded && !button->isAlwaysShow;
    // Here taken is the number of places given out before this button. With 8 places the ninth
    // button has taken = 8, so it belongs to turn 1 and stands at place 0.
    const bool has_turn = taken / places == turn_;
    const bool visible = takes_place && (button->isShowed || button->isAlwaysShow) && has_turn && !folded;
    const Vec3 place = folded ? Vec3(flodTarget) : Vec3(PlaceOf(arrangement, taken % places));
    // Must come before FlyTo, which changes visibility only at its end. PutAt in the other branch
    // stops a flight that is still under way.
    button->SetShown(visible);
    if (visible && unFloding) {
      button->FlyTo(place, true);
    } else {
      button->PutAt(place);
    }
    taken += takes_place;
  }
}

void FunctionBtnGroupCtrl::Flod(bool bFlod) {
  if (std::exchange(isFloded, bFlod) == bFlod) return;
  if (!bFlod) return Reposition(true);
  for (const auto& button : buttons_) {
    if (button->IsShown()) button->FlyTo(flodTarget, false);
  }
  // Only the turn is reset, so the next unfolding begins with the first rows. A Reposition here
  // would end the flights just started.
  ShowFirst();
}

// With 8 places and 20 taken, two calls succeed, and the third finds 3 * 8 >= 20 and returns
// false. The turn then stays at the last one until ShowFirst.
bool FunctionBtnGroupCtrl::ShowNext() {
  if (isFloded || (turn_ + 1) * PlacesAtOnce() >= TakenPlaces()) return false;
  ++turn_;
  Reposition(true);
  return true;
}

void FunctionBtnGroupCtrl::ShowFirst() { turn_ = 0; }

}  // namespace game::city
