/*
 * Hides a map change behind two banks of clouds. The routine closes them, runs the stored change,
 * holds for a moment and parts them. The change and the touch block are members, so that a new
 * wipe or Stop can take them over when it cuts the routine short.
 */
#include "features/campaign/cloud_wipe.h"

#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

namespace game::campaign {
namespace {

constexpr float kWipeTime = 0.45f, kWipeClosedTime = 0.4f;
constexpr float kCloudFringe = 300;  // of a bank's width, does not stretch

const ComponentClass<FbLevelChangeAnimation> kCloudWipeClass;

}  // namespace

void FbLevelChangeAnimation::PlayCloseAnimation(Callback<> change) {
  StopRoutines();
  // The new change is stored before the earlier one runs.
  if (const Callback<> earlier = std::exchange(change_, std::move(change))) earlier();
  blocked_ = BlockTouches();
  StartRoutine(Wipe());
}

void FbLevelChangeAnimation::Stop() {
  StopRoutines();
  change_ = {};
  blocked_ = nullptr;
  Cover(0);
}

void FbLevelChangeAnimation::Cover(float part) {
  const Vec2 screen = node().GetComponent<UIWidget>()->Size();
  float side = -1;
  for (UIWidget* bank : {&*objYunLeft, &*objYunRight}) {
    bank->node().SetActive(part > 0);
    bank->SetSize({screen.x / 2 + kCloudFringe, screen.y});
    // On a screen 1000 wide a bank measures 800. At part 0 the left one is centred at -900 and
    // ends at the screen's edge, -500; at part 1 it is centred at -100 and reaches 300 past the
    // middle.
    bank->node().SetPosition({side * (screen.x / 2 + bank->Width() * (0.5f - part)), 0, 0});
    side = -side;
  }
}

Routine FbLevelChangeAnimation::Wipe() {
  Routine closing = Over(kWipeTime, [this](float done) { Cover(done); });
  co_await std::move(closing);
  // A change that throws must not leave the touches blocked.
  const BlockToken blocked = std::move(blocked_);
  // The member is emptied before the call, so a change that starts another wipe does not run
  // twice.
  if (const Callback<> change = std::exchange(change_, {})) change();
  co_await CappedSeconds(kWipeClosedTime);
  Routine parting = Over(kWipeTime, [this](float done) { Cover(1 - done); });
  co_await std::move(parting);
}

}  // namespace game::campaign
