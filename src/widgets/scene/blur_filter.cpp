#include "widgets/scene/blur_filter.h"

#include "engine/input.h"
#include "framework/anim/capped_time.h"

namespace game {

static const ComponentClass<BlurOptimizedMore> kBlurFilterClass;

void BlurOptimizedMore::PlayBlurAnimation(Callback<> callback) {
  SetEnabled(true);
  isPlayBlurAnima_ = true;
  blurAnimaTimer_ = 0;
  playEndCallback_ = std::move(callback);
}

void BlurOptimizedMore::OnUpdate() {
  constexpr float kRounding = 1e-5f;
  if (!isPlayBlurAnima_) return;
  blurAnimaTimer_ += CappedDelta();
  isPlayBlurAnima_ = blurAnimaTimer_ + kRounding < blurAnimaDuration;
  curBlurSize = isPlayBlurAnima_ ? blurSize * (1 - blurAnimaTimer_ / blurAnimaDuration) : 0;
  if (isPlayBlurAnima_) return;
  SetEnabled(false);
  std::exchange(playEndCallback_, {})();
}

void BlurOptimizedMore::Apply(Renderer& renderer, RenderTarget& from, RenderTarget& to) {
  constexpr float kCurveWidth = 1.64f;  // of one pass whose samples are a pixel apart
  if (curBlurSize <= 0) return renderer.Blit(from, to);
  const int halvings = downsample & 31;
  const Renderer::Temporary work(std::max(1, from.Width() >> halvings),
                                 std::max(1, from.Height() >> halvings));
  renderer.Blit(from, *work);
  const float step = std::ldexp(static_cast<float>(curBlurSize), -halvings);
  // Later passes are wider; they fade with the rest, so that the end of a fade makes no jump.
  const float widening = blurSize > 0 ? std::min(1.0f, curBlurSize / blurSize) : 1;
  for (int i = 0; i < blurIterations; ++i) {
    renderer.Blur(*work, kCurveWidth * (step + static_cast<float>(i) * widening));
  }
  renderer.Blit(*work, to);
}

}  // namespace game
