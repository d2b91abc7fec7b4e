#pragma once

#include <string>
#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/base/signal.h"
#include "engine/pointer.h"
#include "engine/scene/component.h"

namespace game {

enum class EmTabIndices : int32_t;
class UITabCtrl;

// One tab: the looks that it has when it is selected and when it is not, and the page that belongs to it.
class UITabCellCtrl : public Component, public PointerTarget {
 public:
  Field<EmTabIndices> cellIndex{"cellIndex", EmTabIndices{}};
  Field<Node> imgNormal{"imgNormal"};
  Field<Node> imgSelected{"imgSelected"};
  Field<Node> attachedPage{"attachedPage"};

  virtual void Select(bool selected);
  // Grey, but still to be pressed. What is pinned on it, such as a padlock, keeps its colours.
  void SetGray(bool gray);

  void OnClick() override;

  int index = 0;  // its place in the bar
  Ref<UITabCtrl> bar;
};

// A row of tabs, of which one is selected. It shows the page of that tab and notifies the screen:
//
//   tabs->OnTabSelected = {this, &HeroPanel::OnTabSelected};
class UITabCtrl : public Component {
 public:
  Field<std::vector<Ref<UITabCellCtrl>>> cellList{"cellList"};  // empty: its own below
  Field<bool> InitSelected{"InitSelected", true};               // begins with the first one selected
  // A click only asks the screen, which then selects the tab by itself.
  Field<bool> bConditionTab{"bConditionTab", false};
  // Methods of a node that are called with the index, if it has them.
  Field<Node> handleObj{"handleObj"};
  Field<std::string> handleFunName{"handleFunName", "OnTabSelected"};
  Field<std::string> checkFunName{"checkFunName", "CheckTabCanSelected"};
  Field<bool> isInterceptEvent{"isInterceptEvent", false};  // `handleFunName` is not called

  Callback<int> OnTabSelected;
  Callback<int> CheckTabCanSelected;

  // Notifies again when the tab is selected already. An index beside the list changes nothing. What is
  // selected before the bar is first seen stays so.
  void SelectTab(int index);
  void ReSelect() { SelectTab(curSelect_); }
  void CancleAllCheck();                        // then none is selected
  int curSelect() const { return curSelect_; }  // -1 for none
  int GetCellStringIndex(int index);            // the `cellIndex` of a tab as a number
  // The name of a tab's node, empty for none.
  std::string GetCellName(int index);
  void SetCellName(int index, std::string_view name);
  void EnableTabCtrl(int index, bool enable);  // only its looks: a grey tab can still be pressed
  void RepostionCell();                        // after tabs came or went; a UIBox does so by itself

  void OnCellClicked(int index);
  void OnWake() override;

 protected:
  virtual void ShowSelection(int /*index*/) {}
  bool HasCell(int index) const { return index >= 0 && static_cast<size_t>(index) < cellList.size(); }

 private:
  void FindCells();

  int curSelect_ = -1;
  bool found_ = false;
};

}  // namespace game
