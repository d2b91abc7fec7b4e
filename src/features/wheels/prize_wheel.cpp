/*
 * Lays prizes out in a ring, turns it frame by frame and calls back once the winner has been
 * shown. Show fills the cells and must come before Spin, which checks its slot against the count
 * Show has stored. Spin only notes the goal; OnUpdate then moves the wheel through TurnAt and
 * hands over to Land when the time is up. The turn ends before the spin does: Spins() stays true
 * through the flash in Land.
 */
#include "features/wheels/prize_wheel.h"

#include <cmath>
#include <numbers>

#include "data/items/rewards.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"

// A wheel of prizes that turns, and stops at the one that was won.
namespace game::wheels {
namespace {

constexpr float kCircle = 360, kRadius = 148;
constexpr int kRounds = 5;

const ComponentClass<PrizeWheel> kWheelClass;

}  // namespace

float TurnAt(float seconds, float from, int slot, int slots) {
  // The slots stand clockwise, so the wheel turns on by what is left of a round.
  const float goal = kCircle - kCircle * static_cast<float>(slot) / static_cast<float>(slots);
  // Adding two rounds keeps fmod's input positive, as `from` is below one round. From 90 to slot 2
  // of 8, goal is 270 and way is 1800 + 180 = 1980, so the wheel rests at 2070, which is 270
  // again.
  const float way = kRounds * kCircle + std::fmod(goal - from + 2 * kCircle, kCircle);
  const float left = 1 - std::clamp(seconds / kSpinSeconds, 0.0f, 1.0f);
  return from + way * (1 - left * left * left);
}

void PrizeWheel::Show(const std::vector<Shared<RewardItemData>>& slots) {
  count_ = slots.size();
  for (size_t i = 0; i < count_; ++i) {
    const RewardItemData& prize = *slots[i];
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count_);
    AwardCtrl& cell = SlotAt(i);
    cell.node().SetActive(true);
    cell.node().SetPosition({kRadius * std::sin(angle), kRadius * std::cos(angle), 0});
    cell.node().SetAngles({0, 0, turned_});
    cell.SetRewardData(MakeRewardData({prize.rewardKind, prize.rewardId, prize.rewardCount}));
  }
  slots_.HideFrom(count_);
  main_.clear();
  for (const auto& prize : slots) main_.push_back(prize->flicker == 1);
  Glow();
}

void PrizeWheel::Glow() {
  for (size_t i = 0; i < count_; ++i)
    stands_ || main_[i] ? SlotAt(i).PlayImportantEffect() : SlotAt(i).ImportantEffect->Stop();
}

void PrizeWheel::Spin(int slot, Callback<> landed) {
  // A slot outside the ring, such as -1, changes no state and skips the turn.
  if (slot < 0 || static_cast<size_t>(slot) >= count_) return landed();
  slot_ = slot;
  landed_ = std::move(landed);
  from_ = std::fmod(turned_, kCircle);
  time_ = 0;
  spins_ = turns_ = true;
  stands_ = false;
  Glow();
}

void PrizeWheel::Stop() {
  spins_ = turns_ = stands_ = false;
  landed_ = {};
}

void PrizeWheel::OnUpdate() {
  if (!turns_) return;
  time_ += world().Clock().delta;
  Turn(TurnAt(time_, from_, slot_, static_cast<int>(count_)));
  if (time_ < kSpinSeconds) return;
  turns_ = false;
  StartRoutine(Land());
}

Routine PrizeWheel::Land() {
  constexpr float kFlash = 0.8f;
  stands_ = true;
  Glow();
  Node& prize = SlotAt(static_cast<size_t>(slot_)).node();
  const Vec3 size = prize.Scale();
  prize.SetScale(size * 1.35f);
  TweenScale::Start(prize, kFlash, size);
  co_await Seconds(kFlash + 0.4);
  spins_ = false;
  // Emptied before the call, so that a callback which starts another spin does not have its own
  // callback wiped.
  const Callback<> landed = std::exchange(landed_, {});
  landed();
}

void PrizeWheel::Turn(float degrees) {
  turned_ = degrees;
  disc_->SetAngles({0, 0, -degrees});
  for (size_t i = 0; i < count_; ++i) SlotAt(i).node().SetAngles({0, 0, degrees});  // to be read anywhere
}

}  // namespace game::wheels
