#pragma once

#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"
#include "framework/anim/part_motions.h"
#include "widgets/effects/particle_effect.h"

// What happens to pictures of the great beast.
namespace game::beasts {

// A new picture takes the place of the old one: the souls vanish and come back one by one, then the lines
// between them, and then the beast.
class BeastActiveAnimation : public Component {
 public:
  enum class EmMyStatus {
    None,
    Prepaire,
    HideSouls,
    HideCurTexture,
    ShowSouls,
    ShowSoulLine,
    ShowBeastActiveEffect,
    ShowNewTexture,
    End
  };

  Field<std::vector<Ref<Node>>> soulArray{"soulArray"};
  Field<std::vector<Ref<Node>>> lineArray{"lineArray"};
  Field<UITexture> curTexutre{"curTexutre"};
  Field<UITexture> newTexutre{"newTexutre"};
  Field<std::vector<Ref<UIParticleEffect>>> soulShowEffect{"soulShowEffect"};
  Field<UIParticleEffect> beastShowEffect{"beastShowEffect"};
  // Seconds.
  Field<float> prepaireTime{"prepaireTime", 0.2f};
  Field<float> hideSoulTime{"hideSoulTime", 0.2f};
  Field<float> curTextureHideTime{"curTextureHideTime", 0.5f};
  Field<float> eachSoulShowTime{"eachSoulShowTime", 0.3f};
  Field<float> soulEffectAdvanceTime{"soulEffectAdvanceTime", 0.1f};  // its effect comes before a soul
  Field<float> soulLineShowTime{"soulLineShowTime", 0.2f};
  Field<float> beastEffectShowTime{"beastEffectShowTime", 0.2f};
  Field<float> newTextureShowTime{"newTextureShowTime", 0.3f};
  Field<float> endTime{"endTime", 0.3f};

  void Play(Callback<> finished);
  void Play(Callback<> finished, const Ref<Texture>& current, const Ref<Texture>& next);
  bool isPlaying() const { return status_ != EmMyStatus::None; }
  EmMyStatus status() const { return status_; }
  void OnUpdate() override { Advance(world().Clock().delta); }
  void Advance(float seconds);

 private:
  void ChangeStatus(EmMyStatus status);
  void ShowNextSoul();
  void ShowAll(const std::vector<Ref<Node>>& nodes, bool shown);

  EmMyStatus status_ = EmMyStatus::None;
  float timer_ = 0;
  size_t shown_souls_ = 0;
  bool effect_played_ = false;  // for the next soul
  Callback<> finished_;
};

// One picture slides out while another slides in.
class BeastChangeAnimation : public Component {
 public:
  Field<float> startTime{"startTime", 0};
  Field<float> animationTime{"animationTime", 0.4f};
  Field<float> endTime{"endTime", 0};
  Field<float> moveDist{"moveDist", 400};
  Field<float> interruptMinimumTime{"interruptMinimumTime", 0.2f};
  Field<CurvePoints> curTexutreAlphaCurve{"curTexutreAlphaCurve", CurvePoints{{0, 1}, {1, 0}}};
  Field<CurvePoints> curTexutrePosCurve{"curTexutrePosCurve"};
  Field<CurvePoints> newTexutreAlphaCurve{"newTexutreAlphaCurve"};
  Field<CurvePoints> newTexutrePosCurve{"newTexutrePosCurve", CurvePoints{{0, 1}, {1, 0}}};
  Field<UITexture> curTexutre{"curTexutre"};
  Field<UITexture> newTexutre{"newTexutre"};

  // The old picture leaves to the right for a direction above 0, and to the left below it.
  void Play(Callback<> finished, int32_t direction);
  void Play(Callback<> finished, const Ref<Texture>& current, const Ref<Texture>& next, int32_t direction);
  bool isPlaying() const { return status_ != Status::Idle; }
  bool CouldInterrupt() const;
  void OnUpdate() override { Advance(world().Clock().delta); }
  void Advance(float seconds);

 private:
  enum class Status { Idle, Waiting, Moving, Finishing };
  void Move();

  Status status_ = Status::Idle;
  float timer_ = 0;
  int32_t direction_ = 1;
  Callback<> finished_;
};

// Runs along a chain of points at an even speed, and begins again at its end.
class GodBeastLineEffect : public Component {
 public:
  Field<std::vector<Ref<Node>>> movePointArray{"movePointArray"};
  Field<float> moveSpeed{"moveSpeed", 200};  // a second
  Field<Node> effectTrans{"effectTrans"};

  void OnStart() override;
  void OnUpdate() override { Advance(world().Clock().delta); }
  void Advance(float seconds);

 private:
  size_t point_ = 0;  // the last one that was reached
};

}  // namespace game::beasts
