/*
 * Lets scripts stand in for the virtual methods of grids and cells, and gives them calls into any
 * grid or cell. The script classes add Carrier as a second base; an override offers the call to
 * the script by name through Forward, and where that yields nothing, most fall back on the C++
 * base. The bound tables lead the other way, from script to widget. They call the same virtual
 * methods, so a script's call on a ScriptGrid or ScriptCell also passes through the override and
 * Forward.
 */
#include "engine/ui/box_trigger.h"
#include "scripting/binding.h"
#include "scripting/carrier.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"

// Grids, their cells and awards whose classes are a script's, and what scripts may do with any grid.
namespace game::scripting {
namespace {

// Bases that only lend their members.
class ScriptBehaviour : public Component, public Carrier {};
// Overrides nothing: awards keep the behaviour of AwardCtrl, and the script's side is reached
// through what Carrier adds.
class ScriptAward : public AwardCtrl, public Carrier {};

// A script's method replaces the C++ one instead of adding to it: the base version runs when
// Forward reports that nothing was called.
class ScriptGrid : public UISuperGrid, public Carrier {
 public:
  void SetEventScrollview() override {
    if (!Forward("SetEventScrollview")) UISuperGrid::SetEventScrollview();
  }
  void ClearEventScrollview() override {
    if (!Forward("ClearEventScrollview")) UISuperGrid::ClearEventScrollview();
  }
  int SpringbackItemIndex() override {
    // The test asks whether there is an answer at all; then it is unpacked and converted to int.
    // Without one the grid works out the index itself.
    const auto index = Forward("SpringbackItemIndex");
    return index ? FromScript<int>::Get(*index) : UISuperGrid::SpringbackItemIndex();
  }
  void SpringbackItem(int index, bool effectOn) override {
    if (!Forward("SpringbackItem", {index, effectOn})) UISuperGrid::SpringbackItem(index, effectOn);
  }
};

// Besides the cell's own events it passes on the life cycle of a component and, as a
// TriggerTarget, the contacts of its box.
class ScriptCell : public UISuperGridItemCtrl, public Carrier, public TriggerTarget {
 public:
  void SetInfo() override {
    // `info` must be set before this runs, since its data is read to build the arguments, even if
    // the script turns out to have no SetInfo. The script gets the item first and its index
    // second.
    if (!Forward("SetInfo", {ScriptItem(info->mDataBase), nDataIndex})) UISuperGridItemCtrl::SetInfo();
  }
  // Unlike the clicks and presses below, this has no fallback: the result of Forward is dropped
  // and the base version is not run, so showing the selection is up to the script.
  void SetSelectedState(bool selected) override { Forward("SetSelectedState", {selected}); }
  void OnClick() override {
    if (!Forward("OnClick")) UISuperGridItemCtrl::OnClick();
  }
  void OnPress(bool pressed) override {
    if (!Forward("OnPress", {pressed})) UISuperGridItemCtrl::OnPress(pressed);
  }
  void OnLongPress() override {
    if (!Forward("OnLongPress")) UISuperGridItemCtrl::OnLongPress();
  }

  void OnWake() override { Forward("OnWake"); }
  void OnStart() override { Forward("OnStart"); }
  // Messages that may come in each frame go through ForwardEachFrame, which also gets the flag
  // kept for that message.
  void OnFixedUpdate() override { ForwardEachFrame("OnFixedUpdate", fixed_updates_); }
  void OnUpdate() override { ForwardEachFrame("OnUpdate", updates_); }
  void OnLateUpdate() override { ForwardEachFrame("OnLateUpdate", late_updates_); }

  void OnTriggerEnter(BoxCollider& other) override { Forward("OnTriggerEnter", {&other}); }
  // Stay repeats for as long as a contact lasts, so it goes the way of the frame updates, while
  // Enter and Exit are forwarded singly.
  void OnTriggerStay(BoxCollider& other) override { ForwardEachFrame("OnTriggerStay", stays_, {&other}); }
  void OnTriggerExit(BoxCollider& other) override { Forward("OnTriggerExit", {&other}); }

 private:
  // One flag for each repeating message, true at first. They are separate so that what is noted
  // about one, such as OnUpdate, does not affect another, such as OnLateUpdate.
  bool fixed_updates_ = true, updates_ = true, late_updates_ = true, stays_ = true;
};

const ComponentClass<ScriptBehaviour> kScriptBehaviourClass;
const ComponentClass<ScriptAward> kScriptAwardClass;
const ComponentClass<ScriptGrid> kScriptGridClass;
const ComponentClass<ScriptCell> kScriptCellClass;

// Bound to the base class, so it serves C++ cells as well as ScriptCell.
const BoundClass kBoundCell(IsA<UISuperGridItemCtrl>,
                            {{"OnClick", [](UISuperGridItemCtrl& cell) { cell.OnClick(); }},
                             {"OnPress",
                              [](UISuperGridItemCtrl& cell, bool pressed) { cell.OnPress(pressed); }},
                             {"OnLongPress", [](UISuperGridItemCtrl& cell) { cell.OnLongPress(); }},
                             {"SetCellSize",
                              [](UISuperGridItemCtrl& cell, float width, float height) {
                                // Stores the two sizes and nothing more; the grid is not laid out
                                // again by this call.
                                cell.cellWidth = width;
                                cell.cellHeight = height;
                              }}},
                            {{"nDataIndex", [](UISuperGridItemCtrl& cell) { return cell.nDataIndex; }},
                             {"rootGrid", [](UISuperGridItemCtrl& cell) { return cell.rootGrid; }}});

// Getters alone: a script reads the selected state here but changes it through the grid, with
// SelectItem or ClearSelectState.
const BoundClass kBoundItemInfo(IsA<ScriptItemInfo>, {},
                                {{"mDataBase", [](ScriptItemInfo& info) { return info.mDataBase; }},
                                 {"mDataIndex", [](ScriptItemInfo& info) { return info.mDataIndex; }},
                                 {"bSelectedState",
                                  [](ScriptItemInfo& info) { return info.bSelectedState; }}});

const BoundClass kBoundGrid(
    IsA<UISuperGrid>,
    {{"SetInfoList",
      [](UISuperGrid& grid, Args items, Ref<Node> cell, bool varyH, bool reset) {
        // The two flags are packed by position. Both are bool, so swapping them would still
        // compile and quietly change what the grid does.
        grid.SetInfoList(items, cell, {varyH, reset});
      }},
     {"SetItemCallbackAction",
      [](UISuperGrid& grid, Callback<UISuperGridItemCtrl&> click) { grid.SetItemCallbackAction(click); }},
     {"SelectItem",
      [](UISuperGrid& grid, int index, bool center, bool reposition, bool select, float time) {
        // Three bools and a time, again by position; the order has to match the fields of the
        // options that SelectItem takes.
        grid.SelectItem(index, {center, reposition, select, time});
      }},
     {"NotifySelect", [](UISuperGrid& grid, int index) { grid.NotifySelect(index); }},
     {"ClearSelectState", [](UISuperGrid& grid) { grid.ClearSelectState(); }},
     {"ClearObjList", [](UISuperGrid& grid, bool destroy) { grid.ClearObjList(destroy); }},
     {"Reposition", [](UISuperGrid& grid, bool reset) { grid.Reposition(reset); }},
     {"ResetPosition", [](UISuperGrid& grid) { grid.ResetPosition(); }},
     {"SetItemX", [](UISuperGrid& grid, int index, float x) { grid.SetItemX(index, x); }},
     {"GetCurrentOffset", [](UISuperGrid& grid) { return grid.GetCurrentOffset(); }},
     {"SetGridOffset",
      [](UISuperGrid& grid, Vec3 way, float time) { grid.scrollview()->MoveRelative(way, time); }},
     {"resetScrollBar",
      [](UISuperGrid& grid, float value) {
        // A grid without a scroll view is left alone.
        const auto view = grid.scrollview();
        if (!view) return;
        // Either bar may be missing, so each is tested by itself: with a vertical bar alone, a
        // value of 0 sets that one bar. Both are read before the first SetValue runs.
        for (const Ref<UIProgressBar>& bar : {Ref(view->horizontalScrollBar), Ref(view->verticalScrollBar)}) {
          if (bar) bar->SetValue(value);
        }
      }},
     {"GetItemObjectByDataIndex",
      [](UISuperGrid& grid, int index) { return grid.GetItemObjectByDataIndex(index); }},
     {"SetMoveingCallback", [](UISuperGrid& grid, UISuperGrid::MoveingCallbackType moved,
                               Vec3 point) { grid.SetMoveingCallback(moved, point); }},
     {"ClearMoveingCallback", [](UISuperGrid& grid) { grid.ClearMoveingCallback(); }},
     {"SetEventScrollview", [](UISuperGrid& grid) { grid.SetEventScrollview(); }},
     {"ClearEventScrollview", [](UISuperGrid& grid) { grid.ClearEventScrollview(); }},
     {"SpringbackItemIndex", [](UISuperGrid& grid) { return grid.SpringbackItemIndex(); }},
     {"SpringbackItem",
      [](UISuperGrid& grid, int index, bool effect) { grid.SpringbackItem(index, effect); }}},
    {{"itemInfoCount", [](UISuperGrid& grid) { return grid.itemInfoCount(); }},
     {"itemObjList", [](UISuperGrid& grid) { return grid.itemObjList(); }},
     {"selectedIndex", [](UISuperGrid& grid) { return grid.selectedIndex(); }}});

}  // namespace
}  // namespace game::scripting
