#pragma once

#include <vector>

#include "engine/ui/sprite.h"
#include "widgets/live_values.h"

namespace game {

// Lamps on the border of the widget beside it. A light runs round them, or all of them blink once. The piece
// is `LampRing`.
class NeonLampAnimation : public Component {
 public:
  Field<int> count{"count", 24};
  Field<bool> isRound{"isRound", false};  // on an ellipse rather than a rectangle
  // Seconds from lamp to lamp, and those in which one speed becomes the other.
  Field<float> lightPointMoveSlowSpeed{"lightPointMoveSlowSpeed", 0.25f};
  Field<float> lightPointMoveFastSpeed{"lightPointMoveFastSpeed", 0.05f};
  Field<float> speedUpTime{"speedUpTime", 2};
  Field<float> slowDownTime{"slowDownTime", 5};
  // Of the blink.
  Field<float> twinkleLightTime{"twinkleLightTime", 1.5f};
  Field<float> twinkleDarkTime{"twinkleDarkTime", 0.5f};
  Field<float> fadeTime{"fadeTime", 0.1f};  // of one lamp

  void PlayLightPointMove();  // from the first lamp on
  void LightPointMoveSpeedUp() { ChangeSpeed(lightPointMoveFastSpeed, speedUpTime); }
  void LightPointMoveSlowDown() { ChangeSpeed(lightPointMoveSlowSpeed, slowDownTime); }
  void PlayTwinkle(Callback<> onFinished = {});
  void Reset();  // all dark

  void OnUpdate() override;

 private:
  enum class Status { Idle, MoveLightPoint, Lit, Dark, LightsUp };
  struct Lamp {
    float light = 0, goal = 0;
  };

  void Make();
  void SetAll(float goal, bool at_once);
  void ChangeSpeed(float speed, float time);
  void Begin(Status status);
  bool Fade(float seconds);  // whether any still changes
  void MoveOn(float seconds);

  Field<UIWidget> sample_{"lamp"};
  Copies<UIWidget> nodes_;
  std::vector<Ref<UIWidget>> lights_;
  std::vector<Lamp> lamps_;
  Callback<> finished_;
  Status status_ = Status::Idle;
  size_t lit_ = 0;
  float time_ = 0, since_step_ = 0;
  float speed_ = 1, old_speed_ = 1, new_speed_ = 1, change_time_ = 0;
};

}  // namespace game
