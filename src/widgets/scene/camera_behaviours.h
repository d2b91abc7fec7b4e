#pragma once

#include "engine/draw/renderer.h"

namespace game {

// Makes the camera beside it see what the main camera sees.
class CameraFollowCamera : public Component {
 public:
  void OnWake() override;

 private:
  void Follow();
};

// One finger drags a camera, two zoom it.
class CameraChange : public Component {
 public:
  Field<Camera> MyCamera{"MyCamera"};

  // Travels for a second by the target's position, and the same way back after `backtime` seconds.
  void ChangCameraPosition(const Ref<Node>& trans, float backtime);
  // Whether two fingers have moved apart.
  static bool IsEnLarge(Vec2 old_first, Vec2 old_second, Vec2 new_first, Vec2 new_second);

  void OnUpdate() override;

 private:
  bool Travel(float direction);  // false once the second is over
  void FollowFingers();

  Ref<Node> objTrans_;
  Vec2 vecOnePoint_, vecTwoPoint_;
  float backTime_ = 0, time_ = 0;
  bool moveTo_ = false, moveBack_ = false;
};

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
