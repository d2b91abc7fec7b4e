#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "framework/panels/subscriptions.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::recruit {

// The heroes that a beginner has chosen to be favoured, and how far the next promise is.
class UINewbieUpView : public Component {
 public:
  void OnOpen(const Ref<Node>& closeObj);  // which the view replaces while the event runs
  void OnClose() { subscriptions_.End(); }
  void HandleNewbieUp();
  void OnClickChangeHero();
  void OnClickEmpty() { OnClickChangeHero(); }
  void OnClickHelp();

 private:
  bool ShowGroup();  // false if the chosen group is unknown
  void StartCountdown();
  void ShowTitle();

  Field<Node> parentGo{"parentGo"};
  Field<Node> scrollView{"groupList"};
  Field<UISuperGrid> superGrid{"listGrid"};
  Field<Node> gridItem{"gridItem"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<Node> emptyGo{"emptyGo"};
  Field<UIImageCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> remainSummonLabel{"remainSummonLabel"};
  Field<Node> titlebg_Gold{"titlebg_Gold"};
  Field<Node> titlebg_Purple{"titlebg_Purple"};
  Field<UILabel> title_front{"title_front"};
  Field<UILabel> title_TotalCount{"title_TotalCount"};
  Field<UILabel> changeBtn{"changeBtn"};
  Ref<Node> closeObj_;
  Subscriptions subscriptions_;
};

}  // namespace game::recruit
