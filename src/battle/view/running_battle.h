#pragma once

#include <optional>

#include "battle/sim/commands.h"
#include "battle/sim/events.h"
#include "battle/view/aim_mark.h"
#include "engine/base/shared.h"

namespace game::battle {

class Battle;

// Whether the running mode's result can wait for the battle panel. The other modes show theirs themselves, at
// once.
bool UsesResultPanel();

// The battle panel as the scene sees it. The panel keeps ScreenSlot<BattleHud>::Fill(*this) while it is open.
class BattleHud {
 public:
  // Every event of the simulation, in order: after each tick, and inside RunningBattle::Do.
  virtual void OnBattleEvent(const Event&) {}
  // A post was selected, or none. A tap beside the posts comes here too.
  virtual void OnPostSelected(std::optional<int32_t> /*post*/) {}
  // The server has answered the report. Returns true to call RunningBattle::ShowResult itself, later.
  virtual bool HoldBackResult() { return false; }

 protected:
  ~BattleHud() = default;
};

// The fight on screen. Points of the scene are the simulation's; screen points are units of the logical
// screen from its lower left corner.
class RunningBattle {
 public:
  // Null outside a fight.
  static Ptr<RunningBattle> Get();

  virtual const Battle& Sim() const = 0;
  // Carries a command out at once, with the requests and sounds that belong to it. Restart and Leave too.
  virtual Refusal Do(const Command& command) = 0;

  // Selecting a post shows its hero's range. Taps on posts, heroes and the ground select and clear it as
  // well.
  virtual std::optional<int32_t> SelectedPost() const = 0;
  virtual void SelectPost(std::optional<int32_t> post) = 0;
  // Whether the next tap on the ground moves the guard of the selected melee hero.
  virtual void PickGuardPosition(bool picks) = 0;

  // Pause with PauseGame(), and change the speed with the world's time scale. Slow motion multiplies it by
  // `scale` for as long as the token lives.
  [[nodiscard]] virtual Shared<Record> SlowDown(float scale) = 0;

  virtual Vec2 ToScreen(Vec3 point) const = 0;
  virtual std::optional<Vec3> ToGround(Vec2 screen) const = 0;  // nullopt above the horizon
  virtual std::optional<int32_t> PostAt(Vec2 screen) const = 0;

  virtual void ShowScore(Vec3 point, int32_t value) = 0;  // floats up from there

  // One mark shows at a time; show it again to move it.
  virtual void ShowAim(const AimMark& mark) = 0;
  virtual void HideAim() = 0;

  // Plays the win dialogue, if there is one, and opens the result.
  virtual void ShowResult() = 0;

 protected:
  ~RunningBattle() = default;
};

}  // namespace game::battle
