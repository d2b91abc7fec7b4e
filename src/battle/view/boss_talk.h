#pragma once

#include <array>
#include <cstdint>

#include "data/year_boss/hit_plannner_data_center.h"

namespace game {
class Random;
}

namespace game::replay {

// The anniversary boss remarks on a hit or a dodge now and then. After a remark the next attempt that stays
// silent starts the pause.
class BossTalk {
 public:
  void Start();  // of a replay
  void Advance(float seconds);
  bool Tries(EmHitPlannnerPopType type, Random& random);  // whether it speaks

 private:
  struct Topic {
    int32_t chance = 0;  // of 10000
    float pause = 0, left = 0;
    bool counts = true;
  };
  std::array<Topic, 2> topics_;
};

}  // namespace game::replay
