#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/view/paper_figure.h"

namespace game::battle {

// What the view keeps of an actor between frames. Figures::Place sets the rest for each of them.
struct Figure : PaperFigure {
  ActorRef actor;
  Vec3 before, now;  // at the last two ticks
  int32_t heldModel = 0;
  float hitAt = -1;
  float trailingHp = 1;  // the health bar's pale part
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
  // Heroes shine through whoever stands before them, so that none is lost in a crowd.
  void DrawHiddenHeroes(StagePen& pen) const;
  void DrawAlone(StagePen& pen, ActorId actor) const;

 private:
  void Draw(StagePen& pen, const Figure& figure, float alpha = 1) const;

  std::vector<Figure> figures_;  // by id
  BatchOrder order_;
  Material paper_ = PaperMaterial();
};

}  // namespace game::battle
