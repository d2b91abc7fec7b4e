/*
 * Slides two banks of clouds together and apart, and runs a change while they are closed. Movement
 * goes through Reach, which places both banks for a share from 0 to 1. ChangeBehindClouds stores
 * the change and blocks touches before Wipe starts.
 */
#include "widgets/boards/cloud_wipe.h"

#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

namespace game {
namespace {

constexpr float kWipeTime = 0.45f, kWipeClosedTime = 0.4f;
constexpr float kBeyondMiddle = 170;  // so far a bank reaches when they have closed

const ComponentClass<CloudWipe> kCloudWipeClass;

}  // namespace

void CloudWipe::ChangeBehindClouds(Callback<> change) {
  StopRoutines();
  // The interrupted wipe can no longer run its change, so it runs here, after the new one has
  // taken its place.
  if (const Callback<> earlier = std::exchange(change_, std::move(change))) earlier();
  blocked_ = BlockTouches();
  StartRoutine(Wipe());
}

void CloudWipe::Stop() {
  StopRoutines();
  change_ = {};
  blocked_ = nullptr;
  Cover(false);
}

void CloudWipe::OnLateUpdate() {
  if (part_ > 0 && place_ != node().GetComponent<UIWidget>()->Size()) Reach(part_);
}

void CloudWipe::Reach(float part) {
  part_ = part;
  const Vec2 screen = place_ = node().GetComponent<UIWidget>()->Size();
  float side = -1;
  for (UIWidget* bank : {&*objYunLeft, &*objYunRight}) {
    bank->node().SetActive(part > 0);
    bank->SetSize({screen.x / 2 + kBeyondMiddle, screen.y});
    // On a screen 1000 wide a bank is 670 wide. At part 0 its centre lies 835 out, its inner edge
    // just at the screen's edge; at part 1 it lies 165 out, the inner edge 170 past the middle.
    bank->node().SetPosition({side * (screen.x / 2 + bank->Width() * (0.5f - part)), 0, 0});
    side = -side;
  }
}

Routine CloudWipe::Close() {
  return Over(kWipeTime, [this](float done) { Reach(done); });
}

Routine CloudWipe::Part() {
  return Over(kWipeTime, [this](float done) { Reach(1 - done); });
}

Routine CloudWipe::Wipe() {
  Routine closing = Close();
  co_await std::move(closing);
  // A change that throws must not leave the touches blocked.
  const BlockToken blocked = std::move(blocked_);
  if (const Callback<> change = std::exchange(change_, {})) change();
  co_await CappedSeconds(kWipeClosedTime);
  Routine parting = Part();
  co_await std::move(parting);
}

}  // namespace game
