#pragma once

#include "engine/animation/clip_player.h"
#include "widgets/buttons/tabs.h"

namespace game {

// A tab that plays clips as it is selected and left, or jumps if it has none. It may open a list of its own.
class UIAnimTabCellCtrl : public UITabCellCtrl {
 public:
  Field<Node> table{"table"};
  Field<ClipPlayer> myAnimation{"myAnimation"};  // null: the one beside it
  // Those not named are the first clips of the player, in this order.
  Field<std::string> animNameSel{"animNameSel"};
  Field<std::string> animNameUnSel{"animNameUnSel"};
  void Select(bool selected) override;

 private:
  void FindClips();
  bool knows_clips_ = false;
};

// Tabs with a mark that slides to the selected one. If the bar scrolls, that one comes into sight.
class UIAnimTabCtrl : public UITabCtrl {
 public:
  static constexpr float TAB_ANIM_DURATION = 0.4f;
  Field<Node> tabSelectBg{"tabSelectBg"};
  Field<bool> isPlay{"isPlay", true};  // tabs without clips jump

  void OnStart() override;

 protected:
  void ShowSelection(int index) override;

 private:
  Vec3 MarkPlace(int index) const;
};

}  // namespace game
