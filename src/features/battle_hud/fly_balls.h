#pragma once

#include "engine/ui/sprite.h"
#include "features/battle_hud/hud_part.h"

namespace game::battle_hud {

// Where a ball is, `seconds` after its start: it hops on the spot, then speeds up towards its target.
Vec2 BallPosition(Vec2 from, Vec2 to, float seconds);

// Flies gains from the field to a counter. A ball lands when the simulation books its value.
class FlyBallManager : public Component {
 public:
  static constexpr float BOUNCE_DURATION = 0.5f;
  static constexpr float kFlightSeconds = battle::kBallTicks * battle::kTickSeconds;

  void ShowFlyBall(Vec3 posFrom, int32_t value);
  // Moves the balls, and returns the highest value among those that have landed.
  std::optional<int32_t> UpdateStep();
  void Clear();

 private:
  struct Flight {
    Vec2 from;
    int32_t value = 0, tick = 0;
    float seconds = kFlightSeconds;
    bool IsOver() const { return seconds >= kFlightSeconds; }
  };

  Field<UISprite> sample_{"prefabFlyBall"};
  Field<UIWidget> target_{"target"};
  Copies<UISprite> balls_;
  std::vector<Flight> flights_;
  std::optional<int32_t> displaced_;  // the highest value of balls that made room for others; it counts, too
  Bump hit_;
};

}  // namespace game::battle_hud
