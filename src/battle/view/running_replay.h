#pragma once

#include "battle/replay/replay.h"
#include "engine/base/signal.h"

namespace game {
enum class EmHitPlannnerPopType : int32_t;
}

namespace game::replay {

// The overlay of a replay, as the scene sees it. The panel keeps ScreenSlot<ReplayHud>::Fill(*this) while it
// is open.
class ReplayHud {
 public:
  // Every event of the replay, in order, after each tick.
  virtual void OnReplayEvent(const Event&) {}
  virtual void OnRestart() {}  // the same record from its start; every place in it is as at the opening
  // The anniversary boss says something.
  virtual void ShowPlannnerTalk(EmHitPlannnerPopType) {}
  // Plays the end effect and then calls `ended`. Returns false if there is none.
  virtual bool PlayEndEffect(bool /*isWin*/, Callback<> /*ended*/) { return false; }

 protected:
  ~ReplayHud() = default;
};

// The replay on screen. Screen points are units of the logical screen from its lower left corner.
class RunningReplay {
 public:
  static Ptr<RunningReplay> Get();  // null outside a replay

  virtual const Replay& Show() const = 0;
  virtual void SkipBattle() = 0;  // to the result
  virtual Vec2 ToScreen(Vec3 point) const = 0;
  // Above a hero's head and bars, between two ticks as he is drawn.
  virtual Vec2 HeadOf(Place hero) const = 0;

 protected:
  ~RunningReplay() = default;
};

}  // namespace game::replay
