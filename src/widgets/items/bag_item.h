#pragma once

#include "engine/ui/progress_bar.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"

namespace game {

struct ArtifactDataInfo;

// Shows any entry of the bag, without its name. An entry without its row is shown as nothing, and gives
// false.
bool ShowBagEntry(UIIconCtrl& icon, const Record& entry);

// Whether a hero wears it, and the player has what makes it stronger.
bool CanGrow(const ArtifactDataInfo& artifact);

// An artifact of the player with its level, by which two of a kind differ.
void ShowOwnArtifact(UIIconCtrl& icon, const Shared<ArtifactDataInfo>& artifact);

// An entry of the bag, of whatever kind, from a list of Record. The piece is `BagItem`; `BagFragment` also
// shows how many fragments make the whole.
class UIBagItemDetail : public UISuperGridItemCtrl {
 public:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> selectSpr{"selectSpr"};
  Field<UIProgressBar> heroFragProgress{"heroFragProgress"};
  Field<UILabel> heroFragProgressLbl{"heroFragProgressLbl"};
  Field<UILabel> artifactLv{"artifactLv"};
  Field<Node> redPointObj{"redPointObj"};

  void SetInfo() override;
  void SetSelectedState(bool selected) override;
};

}  // namespace game
