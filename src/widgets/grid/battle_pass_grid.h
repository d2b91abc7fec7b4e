#pragma once

#include "widgets/grid/super_grid.h"

namespace game {

// The strip of levels of a battle pass: once it stands still, a level snaps to the mark.
class UISuperGridForBattlePass : public UISuperGrid {
 public:
  Field<Node> tarPos{"tarPos"};
  void SpringbackItem(int index, bool effectOn) override;

 protected:
  Vec3 RestPoint() const override { return tarPos ? tarPos->WorldPosition() : UISuperGrid::RestPoint(); }
  Signal<>& DragEnd(UIScrollView& view) const override { return view.onStoppedMoving; }
};

}  // namespace game
