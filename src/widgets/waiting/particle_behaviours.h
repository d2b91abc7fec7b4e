#pragma once

#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/draw/particle_system.h"
#include "widgets/effects/particle_clip.h"

// What effects may carry.
namespace game {

// Shrinks the particles below it on a screen that is narrower than 16:9.
class ParticleAdaption : public Component {
 public:
  void OnStart() override;
};

// Notes for the artist; the game ignores them.
class ParticleDelayAdd : public Component {
 public:
  Field<float> TimeDelay{"TimeDelay", 0};
  Field<float> preDelay{"preDelay", 0};
};

// Turns the particles of the system beside it. The first call only notes their own angle.
class ParticleRotate : public Component {
 public:
  Field<float> angle{"angle", 0};  // degrees
  void Rotate(float degrees);
  void OnEnable() override { Rotate(angle); }

 private:
  Ref<ParticleSystem> ps_;
  Vec2 own_angles_;
};

// Scales a whole effect, always from the sizes that it had at first.
class ParticleSize : public Component {
 public:
  Field<float> particlesSize{"particlesSize", 1};
  void Resize(float size, bool init);  // `init` begins the particles anew

 private:
  struct Part {
    Ref<Node> node;
    Ref<ParticleSystem> system;
    Vec3 position, scale;
    float size = 0;
    Vec2 speed = {};
  };
  void Remember(Node& part);

  std::vector<Part> parts_;
};

class RotateThis : public Component {
 public:
  Field<Vec3> rotation{"rotation"};  // degrees a second
  void OnUpdate() override;
};

// Scrolls the texture of the renderer beside it, and of all that share its material.
class test_uv : public Component {
 public:
  Field<bool> play{"play", false};
  Field<float> x1speed{"x1speed", 0};  // textures a second
  Field<float> y1speed{"y1speed", 0};

  void OnEnable() override { offset_ = {}; }
  void OnUpdate() override;

 private:
  Vec2 offset_;
};

// Gives the renderers a fixed place in the drawing order.
class ControlParticle : public Component {
 public:
  Field<int> renderQueue{"renderQueue", 3000};
  Field<bool> runOnlyOnce{"runOnlyOnce", false};
  Field<bool> isSupportChild{"isSupportChild", false};

  void SetRenderQueue();
  void OnStart() override { SetRenderQueue(); }
};

// Starts a clip and its particles together, again and again.
class UIAnimEffectSyn : public Component {
 public:
  Field<ClipPlayer> anim{"anim"};
  Field<ParticleSystem> particle{"particle"};

  void OnUpdate() override;
};

// Both keep particles moving while the game's time stands still; the first also the clips below it.
class ParticleAnimation : public Component {
 public:
  void OnUpdate() override;
};
class RealTimeParticle : public Component {
 public:
  void OnUpdate() override;
};

// Clips figures, which may arrive at any time.
class SkeletonClip : public ParticleClip {
 protected:
  int Searches() const override { return std::numeric_limits<int>::max(); }
};

}  // namespace game
