/*
 * Spends the real time of each frame on letters and on the rests between them, and tells the label
 * how many to show. The count of letters written has a fraction and runs on past the end of the
 * text until the last letter has faded in; then Finish shows everything and calls the listeners.
 */
#include "engine/ui/typewriter.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/world.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"

namespace game {
namespace {

const ComponentClass<TypewriterEffect, &TypewriterEffect::ResetToBeginning, &TypewriterEffect::Finish>
    kTypewriterClass;

}  // namespace

void TypewriterEffect::OnEnable() {
  if (!begun_ || restartOnEnable) ResetToBeginning();
}

void TypewriterEffect::ResetToBeginning() {
  begun_ = active_ = true;
  written_ = wait_ = 0;
  if (const auto label = node().GetComponent<UILabel>()) label->ShowLetters(0);
}

void TypewriterEffect::Finish() {
  // A second call does nothing, and a listener may begin the text again, since the flag is cleared
  // before it runs.
  if (!std::exchange(active_, false)) return;
  if (const auto label = node().GetComponent<UILabel>()) label->ShowLetters(-1);
  onFinished.Run();
}

void TypewriterEffect::OnUpdate() {
  const Ref<UILabel> label = node().GetComponent<UILabel>();
  if (!active_ || !label) return;
  text_ = ToUtf16(WithoutMarkup(label->Text()));
  const double speed = std::max<int>(charsPerSecond, 1);
  // The fade measured in letters: 0.5 s at 20 letters a second spans 10.
  const double fading = fadeInTime * speed;
  double seconds = world().Clock().real_delta;
  // One frame may hold several letters and rests. At 20 letters a second, a frame of 0.1 s that
  // writes a full stop with a rest of 0.3 s spends 0.05 s on it and 0.05 s resting, which leaves
  // 0.25 s for later frames.
  while (seconds > 0 && written_ < static_cast<double>(text_.size()) + fading) {
    const double waited = std::min(wait_, seconds);
    wait_ -= waited;
    seconds -= waited;
    // To the end of the letter at hand, since some are followed by a rest.
    const double letter = std::floor(written_) + 1;
    const double part = std::min(letter - written_, seconds * speed);
    seconds -= part / speed;
    // Set to the whole number rather than summed up, so that rounding can't spoil the comparison
    // below.
    written_ = part < letter - written_ ? written_ + part : letter;
    if (written_ != letter || letter > static_cast<double>(text_.size())) continue;
    const char16_t last = text_[static_cast<size_t>(letter) - 1];
    if (last == u'\n') wait_ += delayOnNewLine;
    if (last == u'.' || last == u'!' || last == u'?') wait_ += delayOnPeriod;
  }
  if (written_ >= static_cast<double>(text_.size()) + fading) {
    Finish();
  } else {
    label->ShowLetters(static_cast<float>(fading > 0 ? written_ : std::floor(written_)),
                       static_cast<float>(fading));
  }
}

}  // namespace game
