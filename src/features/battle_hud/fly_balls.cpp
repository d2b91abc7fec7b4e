/*
 * Animates balls from the field to a counter and reports the values that arrive. ShowFlyBall puts
 * a gain into one of a fixed number of flights, and UpdateStep moves them all and returns the
 * highest value landed. Clear has to run before the first ball, because it creates the flights
 * that ShowFlyBall chooses from.
 */
#include "features/battle_hud/fly_balls.h"

#include "engine/scene/world.h"

namespace game::battle_hud {
namespace {

constexpr size_t kMostBalls = 24;  // more would only hide the field
constexpr float kHopHeight = 34;

const ComponentClass<FlyBallManager> kFlyBallClass;

}  // namespace

Vec2 BallPosition(Vec2 from, Vec2 to, float seconds) {
  constexpr float kBounce = FlyBallManager::BOUNCE_DURATION;
  // The sine is 34 high at 0.25 seconds and back to 0 at 0.5, where the flight takes over without
  // a jump.
  if (seconds < kBounce) return from + Vec2{0, kHopHeight * std::sin(kPi * seconds / kBounce)};
  const float flown = Ratio(seconds - kBounce, FlyBallManager::kFlightSeconds - kBounce);
  // Squared for the speeding up: at half the flight time a quarter of the way is done.
  return Lerp(from, to, flown * flown);
}

void FlyBallManager::Clear() {
  // A default flight is already over, so every slot starts free.
  flights_.assign(kMostBalls, {});
  displaced_.reset();
  balls_.At(kMostBalls - 1, sample_);
  balls_.HideFrom(0);
}

void FlyBallManager::ShowFlyBall(Vec3 posFrom, int32_t value) {
  // A free ball, or else the one that is closest to landing.
  const auto flight =
      std::max_element(flights_.begin(), flights_.end(),
                       [](const Flight& a, const Flight& b) { return a.seconds < b.seconds; });
  // A ball still in the air passes its value on to the next UpdateStep; one that is over was
  // reported already.
  if (!flight->IsOver()) displaced_ = std::max(displaced_.value_or(flight->value), flight->value);
  *flight = {Fight().ToScreen(posFrom), value, Fight().Sim().Ticks(), 0};
}

std::optional<int32_t> FlyBallManager::UpdateStep() {
  std::optional<int32_t> landed = std::exchange(displaced_, std::nullopt);
  // Measured on each call, so balls follow a counter that moves.
  const Vec2 target = ScreenBoxOf(*target_).Centre();
  for (size_t i = 0; i < flights_.size(); ++i) {
    Flight& flight = flights_[i];
    if (flight.IsOver()) continue;
    // Smooth between the ticks, but never ahead of them: slow motion holds back only the ticks.
    const float stepped = static_cast<float>(Fight().Sim().Ticks() - flight.tick) * battle::kTickSeconds;
    flight.seconds =
        std::clamp(flight.seconds + world().Clock().delta, stepped, stepped + battle::kTickSeconds);
    Node& ball = balls_.At(i, sample_).node();
    ball.SetActive(!flight.IsOver());
    MoveToScreen(ball, BallPosition(flight.from, target, flight.seconds));
    if (!flight.IsOver()) continue;
    // The highest counts, not the sum: 30 and 50 landing together return 50.
    landed = std::max(landed.value_or(flight.value), flight.value);
    hit_.Start();
  }
  hit_.Apply(target_->node());
  return landed;
}

}  // namespace game::battle_hud
