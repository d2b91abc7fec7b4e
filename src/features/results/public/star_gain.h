#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/progress_bar.h"
#include "framework/anim/part_motions.h"

namespace game::results {

// New stars of a wave pop up, fly to the level's bar and fill it; a box that they earn opens. The piece is
// `StarGain`. Each play needs both preparations, and ends at once without them.
class FbGetMoreStarAnimation : public Component {
 public:
  Field<Node> moveStarGroup{"moveStarGroup"};  // its children are the three stars
  Field<CurvePoints> animationCurve{"animationCurve"};
  Field<float> showStarInterval{"showStarInterval", 0.2f};
  Field<float> moveStarTime{"moveStarTime", 1};
  Field<float> progressGrowTime{"progressGrowTime", 1};
  Field<float> openBoxTime{"openBoxTime", 0.5f};
  Field<float> endDelayTime{"endDelayTime", 0.5f};

  struct Box {
    Callback<> open;    // looks claimable and plays its opening
    Callback<> opened;  // plays its claimable effect
  };
  // `showStars` redraws the wave's own stars, when the new ones leave them.
  void PrepairePlayA(Node& waveStars, int32_t preStar, int32_t curStar, Callback<> showStars = {});
  void PrepairePlayB(UIProgressBar& slider, float startValue, float endValue, Box newOpenBox = {});
  void Play(Callback<> playEndCb);
  void Stop();

 private:
  struct Gain {
    Ref<Node> origin;
    int32_t before = 0, after = 0;
    Callback<> show_stars;
    Ref<UIProgressBar> bar;
    float from = 0, to = 0;
    Box box;
  };

  Routine Run(Gain gain, Callback<> ended);
  Routine FlyStars(Gain gain);
  void ShowSpark(bool shown);  // at the growing end of the bar
  float Eased(float done) const { return Evaluate(animationCurve, done); }

  Gain next_;
  Ref<Node> spark_;
  std::vector<Vec3> rest_positions_;
};

}  // namespace game::results
