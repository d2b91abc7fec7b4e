#pragma once

#include "engine/ui/label.h"
#include "framework/panels/screen_part.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::city {

// A button of the city that shows the player's next VIP level. Without one it goes. The piece is `VipButton`.
class VipButtonCtrl : public ScreenPart {
 public:
  void OnEnable() override;
  bool SetIcon();  // whether there is a next level

 private:
  void Redraw() { SetIcon(); }

  Field<UILabel> btnName{"btnName"};
  Field<UIImageCtrl> btnIcon{"btnIcon"};
};

}  // namespace game::city
