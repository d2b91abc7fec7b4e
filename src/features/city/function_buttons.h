#pragma once

#include <string>
#include <vector>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/event_list.h"
#include "framework/dots/dot_widgets.h"

namespace game::city {

// A button of the main screen that belongs to one function.
class FunctionBtnCtrl : public Component, public PointerTarget {
 public:
  Field<int> functionID{"functionID", 0};
  Field<bool> isAlwaysShow{"isAlwaysShow", false};
  Field<std::string> opens{"opens"};            // where a tap leads, as GoTo takes it
  Field<EventList> clickHandle{"clickHandle"};  // what it does instead; without both the scripts decide

  bool isFunctionEnabled = false;  // it takes a place in its group
  bool isShowed = false;           // and is seen there

  bool IsEnabled() const;
  bool HasDot() const;  // also while its group is folded
  void FlyTo(Vec3 position, bool bvisible);
  void PutAt(Vec3 position);  // ends a flight

  void OnWake() override;
  void OnPress(bool pressed) override;
  void OnClick() override;
  void OnUpdate() override;

 private:
  std::vector<Ref<DotMark>> dots_;
  Vec3 fly_from_, fly_target_;
  double fly_start_ = 0;
  bool flying_ = false;
  bool visible_at_end_ = false;
};

// Decides which of the buttons below it are shown, and lays these out in rows.
class FunctionBtnGroupCtrl : public Component {
 public:
  Field<int> arrangeMethod{"arrangeMethod", 0};  // an EmFuncionBtnArrangeMethod
  Field<float> btnGap{"btnGap", 0};
  Field<float> lineGap{"lineGap", 0};
  Field<float> btnWidth{"btnWidth", 0};
  Field<float> btnHeight{"btnHeight", 0};
  Field<Vec2> startPos{"startPos"};
  Field<std::vector<int>> arrangementDesign{"arrangementDesign"};  // places in each row
  Field<bool> turns{"turns", false};     // the rows are all there is room for; ShowNext brings the others
  Field<Vec3> flodTarget{"flodTarget"};  // where the buttons fly when the group is folded
  bool isFloded = false;                 // until Flod(false), also when its buttons change

  void Reevaluate();  // after functions have opened or events have changed
  void Reevaluate(int32_t functionID);
  bool EnableBtn(int32_t functionID, bool bEnable, bool bShow);  // whether the group has such a button
  Ref<FunctionBtnCtrl> GetFunctionBtn(int32_t functionID) const;
  bool HasShownButton() const { return ShownButtons() > 0; }
  bool HasHiddenDots() const;  // on buttons that are folded or wait for their turn
  float ShownWidth() const;    // of the shown buttons in one row
  void Reposition(bool unFloding);
  void Flod(bool bFlod);
  bool ShowNext();   // the buttons that the rows had no room for; false if there are no more
  void ShowFirst();  // at the next Reevaluate

  void OnWake() override;

 private:
  int ShownButtons() const;
  int TakenPlaces() const;
  int PlacesAtOnce() const;
  float GapThatFits() const;  // a nearly square screen with a cut-out lacks room for all buttons of the bar

  std::vector<Ref<FunctionBtnCtrl>> buttons_;
  int turn_ = 0;  // how many times the rows were filled before
};

}  // namespace game::city
