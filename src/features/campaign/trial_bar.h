#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/texts/count_down_timer.h"

namespace game::campaign {

// The foot of the map while it shows the trials: the challenges left, and the way to the furthest trial.
class TrialBar : public Component {
 public:
  void Redraw();
  void OnClickRecommendBtn();
  void OnClickNightmareChallengeTimesTip();

 private:
  Field<UILabel> nightmareWaveLabel{"nightmareWaveLabel"};
  Field<UILabel> challengeTimesLab{"challengeTimesLab"};
  Field<Node> refill{"refill"};
  Field<UICountDownTimer> challengeTimesTimer{"challengeTimesTimer"};
};

void ShowChallengeTimesTip(Node& at);

}  // namespace game::campaign
