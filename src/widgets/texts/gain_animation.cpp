/*
 * Animates changes in three stages within one routine: gains fade in beside their values, fly to
 * them while fading out, and then the values count to the new amount. Play sets the labels to the
 * old state and starts Run, which works on lines_ until it clears them. Stop cuts this off at
 * once, and Play calls it first, so that two runs don't share the lines.
 */
#include "widgets/texts/gain_animation.h"

#include <cmath>

#include "engine/format.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "framework/anim/capped_time.h"

namespace game {

std::string GainAnimation::TextOfValue(double value) const {
  // Truncation keeps a count from running ahead: 10 growing by 5 shows 12 at the halfway 12.5.
  return percent ? Format("{0:0.##}%", value) : Format("{0:N0}", std::trunc(value));
}

void GainAnimation::Stop() {
  StopRoutines();
  playing_ = false;
  for (const Line& line : lines_) {
    if (line.gain) line.gain->node().SetActive(false);
  }
  lines_.clear();
}

void GainAnimation::Play(std::vector<Line> lines, Callback<> ended) {
  Stop();
  lines_ = std::move(lines);
  std::erase_if(lines_, [](const Line& line) { return line.change == 0; });
  for (const Line& line : lines_) {
    const bool grows = line.change > 0;
    line.value->SetText(TextOfValue(line.before) + line.after_value);
    line.gain->SetText(Join(grows ? "+ " : "- ", TextOfValue(std::abs(line.change))));
    line.gain->SetColor((grows ? palette::kGain : palette::kLack).WithAlpha(0));
    // An earlier flight may have moved the label away from its place.
    line.gain->node().SetPosition({});
    line.gain->node().SetActive(true);
  }
  playing_ = true;
  StartRoutine(Run(std::move(ended)));
}

Routine GainAnimation::Run(Callback<> ended) {
  constexpr float kAppear = 0.3f, kHold = 0.5f, kFly = 1.0f, kCount = 0.4f;
  constexpr float kArrived = kAppear + kHold + kFly;
  std::vector<Vec3> starts;
  for (const Line& line : lines_) starts.push_back(line.gain->node().WorldPosition());
  Routine running = Over(kArrived + kCount, [&](float done) {
    const float time = done * (kArrived + kCount);
    const float flown = std::clamp((time - kAppear - kHold) / kFly, 0.0f, 1.0f);
    const float counted = std::clamp((time - kArrived) / kCount, 0.0f, 1.0f);
    for (size_t i = 0; i < lines_.size(); ++i) {
      const Line& line = lines_[i];
      const Vec3 way = line.value->node().WorldPosition() - starts[i];
      // At 1.3 s the flight is half done, (1.3 - 0.8) / 1, so alpha is 0.5; the fade-in was over
      // at 0.3 s.
      line.gain->SetAlpha(std::min(time / kAppear, 1 - flown));
      line.gain->node().SetWorldPosition(starts[i] + way * flown);
      if (counted > 0)
        line.value->SetText(TextOfValue(line.before + line.change * counted) + line.after_value);
    }
  });
  co_await std::move(running);
  for (const Line& line : lines_) {
    line.value->SetText(TextOfValue(line.before + line.change) + line.after_value);
    line.gain->node().SetActive(false);
  }
  // Lines and flag are reset before `ended`, which thus finds IsPlaying false.
  lines_.clear();
  playing_ = false;
  ended();
}

}  // namespace game
