#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {
struct DailyInstanceTemplateVO;
}  // namespace game

namespace game::battle {
class BattleWorld;
}

namespace game::battle_hud {

// Null outside daily battles.
Ptr<const DailyInstanceTemplateVO> DailyInstanceOf(const battle::BattleWorld& world);

// `progress` is the share of the time limit that is left; the marks are ten-thousandths of it.
int32_t LitStars(float progress, int32_t star2, int32_t star3);

// A boss's hit points as a stack of bars, with a paler bar that trails each loss.
class BossHpStack {
 public:
  static constexpr float BOSS_HP_INIT_DURATION = 3;
  static constexpr float SHALLOW_SPEED = 0.2f;  // of all hit points, a second

  struct Bar {
    int32_t index = 0;  // from the bottom
    float fill = 0;
    bool operator==(const Bar&) const = default;
  };

  explicit BossHpStack(int32_t bars = 1) : bars_(bars > 1 ? bars : 1) {}
  void Update(float health, float seconds);  // health from 0 to 1

  Bar Top() const { return BarAt(shown_); }
  float Trail() const;  // on the top bar
  bool IsFilling() const { return filling_; }
  bool IsDrained() const { return !filling_ && trail_ <= 0; }

 private:
  Bar BarAt(float share) const;

  int32_t bars_;
  float shown_ = 0, trail_ = 0;
  bool filling_ = true;
};

}  // namespace game::battle_hud
