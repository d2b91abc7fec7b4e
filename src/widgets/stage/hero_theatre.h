#pragma once

#include "engine/ui/label.h"
#include "framework/anim/number_effect.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/stage/display_model_manager.h"

namespace game {

struct HeroData;

// A hero with his artifact on a little stage in the colour of its stars, with name and power, which counts on
// when the same hero grows. The piece is `HeroTheatre`.
//
//   theatre->Show(*hero);
class HeroTheatre : public Component {
 public:
  Field<DisplayModelManager> stage{"stage"};

  void Show(const HeroData& hero, EmModelDisplayType type = EmModelDisplayType::HeroPanelHeroDisplayInfo);
  // A hero that the player may not own. Model 0 is the row's; power 0 is left out.
  void Show(const HeroTemplateVO& row, EmModelDisplayType type = EmModelDisplayType::HeroPanelHeroDisplayInfo,
            int32_t model = 0, int64_t power = 0);

 private:
  void Draw(const HeroTemplateVO& row, std::string_view name, EmModelDisplayType type, int32_t model,
            int64_t power, int64_t wearer);

  Field<UISprite> frame{"frame"};
  Field<UISprite> base{"base"};
  Field<UILabel> heroName{"heroName"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<Node> powerLine{"powerLine"};
  Field<NumberEffect> heroPower{"heroPower"};
  int64_t key_ = 0;
};

}  // namespace game
