#pragma once

namespace game {

// The running replay of a fight between players, through its ScreenSlot.
class PvpReplayScene {
 public:
  virtual ~PvpReplayScene() = default;
  virtual void JumpToFight() = 0;  // skips what comes before the first round
  virtual void Replay() {}         // from its start
};

}  // namespace game
