#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/view/batch_order.h"
#include "battle/view/level_info.h"
#include "battle/view/stage_pen.h"

namespace game::battle {

// What the view keeps of an actor between frames.
struct Figure {
  ActorRef actor;
  Vec3 before, now;  // at the last two ticks
  float facing = 1;  // -1: left; in between while it turns
  float hitAt = -1;
  float trailingHp = 1;  // the health bar's pale part

  // Set for each frame by Figures::Place.
  Model model{};
  Vec3 position{};
  float height = 0;
  Rect box{};  // on the stage
};

// The actors as paper figures, and the decorations among which they stand.
class Figures {
 public:
  Figures();

  void Clear() { figures_.clear(); }
  void Add(ActorAIBase& actor);
  void Hit(ActorId actor, float time);
  void Follow();  // after each tick
  // `between` is how far the frame is from the previous tick to the last one.
  void Place(StageArt& art, const TableView& table, float between);

  std::span<const Figure> All() const { return figures_; }
  const Figure* Find(ActorId actor) const;

  void DrawBases(StagePen& pen) const;
  void DrawStanding(StagePen& pen, std::span<const DecorationMark> decorations);
  void DrawAlone(StagePen& pen, ActorId actor) const;

 private:
  void Draw(StagePen& pen, const Figure& figure) const;

  std::vector<Figure> figures_;  // by id
  BatchOrder order_;
  Material paper_{"Battle/Paper"};
};

}  // namespace game::battle
