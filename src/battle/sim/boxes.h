#pragma once

#include <cstdint>
#include <vector>

#include "battle/sim/handle.h"

namespace game {
struct BattleBoxVO;
}

namespace game::battle {

class BattleWorld;

// Puts the boxes that the player taps for points on the level's free box marks.
class BoxManager {
 public:
  explicit BoxManager(BattleWorld& world);
  bool HasBoxes() const { return static_cast<bool>(settings_); }
  void UpdateBoxGeneration(float battleTime);

 private:
  void GenerateBox();

  BattleWorld& world_;
  Ptr<const BattleBoxVO> settings_;
  std::vector<ActorRef> boxes_;  // for each mark
  float timer_ = 0;
};

}  // namespace game::battle
