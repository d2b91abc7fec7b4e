#pragma once

#include "features/hero/hero_cell.h"
#include "features/hero/public/hero_card.h"
#include "ui/widgets/stage/model.h"

namespace game {

// A little theatre with one hero on it.
class HeroStage : public Component {
 public:
  void Show(const HeroCard& hero);

 private:
  Field<UISprite> frame{"frame"};
  Field<UISprite> base{"base"};
  Field<UIModel> doll{"doll"};
  Field<UILabel> caption{"caption"};
  Field<UISprite> stars{"stars"};
  Field<UILabel> power{"power"};
};

}  // namespace game
