#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "framework/anim/number_effect.h"

// The moving parts of result screens, which layouts name after jiesuan, the settlement after a fight. A
// screen's own routine awaits their `Run`; `Play` is for those who want a call at the end.
namespace game::results {

class ResultAnimation : public Component {
 protected:
  void Restart(Routine steps, Callback<> del);
};

// Lights the earned stars one after the other.
class FbJieSuanStarAnimation : public ResultAnimation {
 public:
  Field<std::vector<Ref<Node>>> yellowStarArray{"yellowStarArray"};
  Field<std::vector<Ref<Node>>> splashEffectArray{"splashEffectArray"};
  Field<std::vector<float>> scaleStartDelayTimeArray{"scaleStartDelayTimeArray"};  // from the start
  Field<float> scaleTime{"scaleTime", 0.2f};

  // A count of 0 is taken for a fault of the sender, and shows all three.
  void Play(int32_t stars, Callback<> del) { Restart(Run(stars), std::move(del)); }
  Routine Run(int32_t stars);
  void ShowDirect(int32_t stars);

 private:
  float DelayOf(size_t star) const;
  void ShowAt(float time, size_t stars);
};

// A button that grows in.
class FbJieSuanWinBtnAnimation : public ResultAnimation {
 public:
  Field<float> startDelay{"startDelay", 0};
  Field<float> scaleTime{"scaleTime", 0.2f};
  Field<float> scaleEndDelayTime{"scaleEndDelayTime", 0.2f};
  Field<float> startScale{"startScale", 0.1f};
  Field<float> endScale{"endScale", 1};
  Field<Component> guideMountCtrl{"guideMountCtrl"};  // enabled once the button can be seen

  void Play(Callback<> del = {});  // switches the node on

 private:
  Routine Run();
};

// The reward cells below the node appear together.
class FbJieSuanWinAwardGridAnimation : public ResultAnimation {
 public:
  Field<float> activeStartDelayTime{"activeStartDelayTime", 0.1f};
  Field<float> activeTime{"activeTime", 0.3f};

  void Play(Callback<> del) { Restart(Run(), std::move(del)); }
  Routine Run();
  void ShowDirect();
};

}  // namespace game::results
