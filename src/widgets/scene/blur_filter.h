#pragma once

#include "engine/draw/renderer.h"

namespace game {

// Blurs what the camera beside it has drawn, while it is enabled.
class BlurOptimizedMore : public CameraFilter {
 public:
  Field<int> downsample{"downsample", 1};  // how often the size is halved first
  Field<float> blurSize{"blurSize", 3};    // pixels, at the start of a fade
  Field<float> curBlurSize{"curBlurSize", 3};
  Field<int> blurIterations{"blurIterations", 2};
  Field<float> blurAnimaDuration{"blurAnimaDuration", 1};

  // Fades the blur out, switches itself off, and calls back.
  void PlayBlurAnimation(Callback<> callback);

  void OnUpdate() override;
  void Apply(Renderer& renderer, RenderTarget& from, RenderTarget& to) override;

 private:
  Callback<> playEndCallback_;
  float blurAnimaTimer_ = 0;
  bool isPlayBlurAnima_ = false;
};

}  // namespace game
