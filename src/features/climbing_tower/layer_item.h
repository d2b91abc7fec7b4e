#pragma once

#include "core/deadline.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "widgets/lists/circle_scroll_loop.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::climbing_tower {

// The climbing tower has layers, each with a guard who is beaten before the next one opens.
enum class LayerState { ComingSoon, Beaten, Open, Locked };
LayerState StateOf(const OneLayerTowerData& layer);
// When the current layer's guard is ready.
Deadline ReadyAt(const OneLayerTowerData& layer);

// A layer of the tower, as an item of its carousel.
class ClimbTowerOneLayerItem : public UICircleScrollLoopItemBase {
 public:
  void SetInfo(const UICircleGridItemInfo& info) override;
  void OnClick() override;

 private:
  void TimeOut();

  Field<UILabel> layerName{"layerName"};
  Field<UIImageCtrl> headIconCtrl{"headIconCtrl"};
  Field<UICountDownTimer> timer{"timer"};
  Field<Node> lockGo{"lockGo"}, openStateGo{"openStateGo"}, victoryStateGo{"victoryStateGo"},
      comingSoonGo{"comingSoonGo"};
  Shared<OneLayerTowerData> layer_;
};

}  // namespace game::climbing_tower
