/*
 * Lets up to three gains appear, fly onto their values and count the values up. Play prepares the
 * labels and starts Run, which moves them frame by frame; a new Play or a Stop ends a running one,
 * whose callback is then not called.
 */
#include <cmath>

#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "features/equipment/workshop.h"
#include "shell/texts.h"

namespace game::equipment {

using GainAnimation = EquipEnhanceAttributeChangingAnimation;
static const ComponentClass<GainAnimation> kGainAnimationClass("EquipEnhanceAttributeChangingAnimation");

std::string GainAnimation::TextOfValue(double value) const {
  // Whole numbers are cut, not rounded: a count from 12 to 13 reads 12 until it arrives.
  return percent ? Format("{0:0.##}%", value) : Format("{0:N0}", std::trunc(value));
}

void GainAnimation::Stop() {
  StopRoutines();
  playing_ = false;
  for (const Ref<UILabel>& label : {Ref(LvLabel), Ref(Att1Label), Ref(Att2Label)}) {
    if (label) label->node().SetActive(false);
  }
}

void GainAnimation::Play(const std::array<Change, 3>& changes, Callback<> ended) {
  Stop();
  std::vector<Line> lines = {{LvLabel, LvCurValueLabel, changes[0]},
                             {Att1Label, Att1CurValueLabel, changes[1]},
                             {Att2Label, Att2CurValueLabel, changes[2]}};
  // Dropped before the loop, so an unchanged value keeps its text and its gain label stays hidden
  // from Stop.
  std::erase_if(lines, [](const Line& line) { return line.change.gain == 0; });
  for (Line& line : lines) {
    const bool grows = line.change.gain > 0;
    line.value->SetText(TextOfValue(line.change.before));
    line.gain->SetText(Join(grows ? "+ " : "- ", TextOfValue(std::abs(line.change.gain))));
    line.gain->SetColor((grows ? palette::kGain : palette::kLack).WithAlpha(0));
    // Back to its own place first, since an earlier flight may have left it on the value; start is
    // measured from here.
    line.gain->node().SetPosition({});
    line.gain->node().SetActive(true);
    line.start = line.gain->node().WorldPosition();
    line.way = line.value->node().WorldPosition() - line.start;
  }
  playing_ = true;
  StartRoutine(Run(std::move(lines), std::move(ended)));
}

Routine GainAnimation::Run(std::vector<Line> lines, Callback<> ended) {
  constexpr float kAppear = 0.3f, kHold = 0.5f, kFly = 1.0f, kCount = 0.4f;
  constexpr float kArrived = kAppear + kHold + kFly;
  for (float time = 0; time < kArrived + kCount; time += world().Clock().delta) {
    // The flight runs from 0.8 s to 1.8 s, the count up to 2.2 s. At 1.3 s flown is 0.5 and the
    // label is half faded; at 2.0 s a value of 100 with a gain of 50 reads 125.
    const float flown = std::clamp((time - kAppear - kHold) / kFly, 0.0f, 1.0f);
    const float counted = std::clamp((time - kArrived) / kCount, 0.0f, 1.0f);
    for (const Line& line : lines) {
      line.gain->SetAlpha(std::min(time / kAppear, 1 - flown));
      line.gain->node().SetWorldPosition(line.start + line.way * flown);
      if (counted > 0) line.value->SetText(TextOfValue(line.change.before + line.change.gain * counted));
    }
    co_await NextFrame();
  }
  for (const Line& line : lines) line.gain->node().SetActive(false);
  // Cleared before the callback, which may ask for it or play again.
  playing_ = false;
  ended();
}

}  // namespace game::equipment
