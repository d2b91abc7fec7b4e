#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "ui/widgets/grid/super_grid_item.h"

namespace game {

// A row of stars is one tiled sprite, whose width shows how many there are.
void ShowStars(UISprite& row, int32_t count);

// A hero in a list: face, level, class and stars on the paper of its quality.
class UIHeroCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override;

 private:
  Field<UISprite> chosen{"chosen"};
  Field<UISprite> frame{"frame"};
  Field<UISprite> portrait{"portrait"};
  Field<UISprite> foot{"foot"};
  Field<UISprite> stars{"stars"};
  Field<UISprite> kind{"kind"};
  Field<UILabel> level{"level"};
  Field<UISprite> news{"news"};
};

}  // namespace game
