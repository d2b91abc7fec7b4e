#pragma once

#include "engine/ui/layout.h"
#include "engine/ui/progress_bar.h"
#include "features/reward/public/gift.h"
#include "ui/framework/anim/entrance.h"
#include "ui/framework/panels/panel.h"

namespace game {

// Shows what the player has received, piece by piece. A tap shows the rest at once; the next one beside the
// card closes it. Opened without a reward it shows the sample of its layout.
class RewardPanel : public UIPanelCtrlBase {
 public:
  RewardPanel() { useBlackBg = true; }
  void OnOpen(const Args& args) override;
  void OnClose() override { entrance->Finish(); }
  void CloseClick() override;
  void OnCardClick() { entrance->Finish(); }
  void OnCollectClick() { ClosePanel(); }

 private:
  void Show(const Gift& reward);

  Field<UIEntrance> entrance{"entrance"};
  Field<UILabel> title{"title"};
  Field<UILabel> place{"place"};
  Field<UIGrid> items{"items"};
  Field<UILabel> level{"level"};
  Field<UIProgressBar> progress{"progress"};
  Field<UILabel> experience{"experience"};
};

}  // namespace game
