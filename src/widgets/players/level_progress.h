#pragma once

#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "engine/ui/progress_bar.h"
#include "widgets/items/price.h"

namespace game {

bool IsLastLevel(int32_t level);  // of a player

namespace part {
// The way to the next level. At the last one, which leads to no other, the bar is full, and the label says
// so. The layout may lack either.
void ShowExperience(const Ref<UIProgressBar>& bar, const Ref<UILabel>& numbers, const PlayerInfoSnap& role);
}  // namespace part

// The player's level with its experience. The piece is `LevelProgress`.
class LevelProgress : public Component {
 public:
  // As it stood before that much experience came.
  static PlayerInfoSnap Before(int64_t gained);

  // Fills up to the present, level by level, and counts the gems that each new level gives.
  void FillFrom(PlayerInfoSnap before, float delay);
  // With the experience among rewards that have been booked; hidden if there is none.
  void ShowGain(const Rewards& rewards, float delay);

 private:
  static constexpr float ANIM_TIME = 0.3f;

  void Draw(PlayerInfoSnap shown);
  Routine Fill(float delay);

  Field<UILabel> playerLv{"playerLv"};
  Field<UIProgressBar> playerExpBar{"playerExpBar"};
  Field<UILabel> playerExpLbl{"playerExpLbl"};
  Field<Node> levelGift{"levelGift"};
  Field<PriceCtrl> lvUpGain{"lvUpGain"};
  PlayerInfoSnap shown_;
};

}  // namespace game
