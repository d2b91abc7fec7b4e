#pragma once

#include "framework/dots/dot_widgets.h"

// Dots of city buttons. They wait for a layout that names them; the buttons there have the usual dot.
namespace game {

// The activity button of the city, lit by two kinds of news.
class UIRedPointActivity : public RedPointOf<dots::kActivity> {
 public:
  void OnWake() override;
};

// The button of a new function: until it was used, the dot takes the place of the task.
class UIRedPointNewFunction : public RedPointOf<dots::kNewFunction> {
 public:
  Field<Node> taskGo{"taskGo"};
  Field<UIButton> button{"button"};
  void Show(bool lit) override;
};

class UIRedPointTask : public RedPointOf<dots::kTask> {
 public:
  void OnBtnClick();  // opens the tasks
};

}  // namespace game
