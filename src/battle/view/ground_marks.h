#pragma once

#include "battle/view/aim_mark.h"
#include "battle/view/stage_pen.h"

namespace game::battle {

class BattleWorld;
struct TowerCtrl;

// The area of a skill that is being aimed, or how far a hero reaches.
void DrawAimMark(StagePen& pen, const AimMark& mark);
// The ground that a skill has just reached.
void DrawStruckArea(StagePen& pen, const AimMark& area, bool helps, float alpha);
// How far the post's hero shoots, or may walk.
AimMark RangeMarkOf(const TowerCtrl& post);
void DrawPosts(StagePen& pen, const BattleWorld& world);
// A ring around each post that a hero could go to, which widens and fades when it leaves, and the highlight
// of the selected one.
class PostRings {
 public:
  void Update(const BattleWorld& world, float seconds);
  void Draw(StagePen& pen, const BattleWorld& world, std::optional<int32_t> selected) const;

 private:
  std::vector<float> gone_;  // by post, for how many seconds
};
// Arrows that run along the roads while the player places heroes.
void DrawTrails(StagePen& pen, const BattleWorld& world);
// Where monsters vanish from a road, and where they return.
void DrawPortals(StagePen& pen, const BattleWorld& world);
// The lock on a closed post, and the class pin of a post's hero.
void DrawPostSigns(StagePen& pen, const BattleWorld& world);

}  // namespace game::battle
