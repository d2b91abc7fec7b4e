#pragma once

#include <vector>

#include "engine/ui/sprite.h"

namespace game {

struct HeroAttributeBean;

constexpr int32_t kOneStar = 10000;  // star numbers count in ten-thousandths

// The paper of a hero with this star number: the name of its colour, and the sprites of its card.
struct HeroPaper {
  std::string_view color, frame, foot;
};
const HeroPaper& HeroPaperOf(int32_t starNum);

// A row of stars: gold up to ten, violet beyond. The piece is `HeroStars`.
class HeroStarQualityCtrl : public Component {
 public:
  Field<UISprite> stars{"stars"};                     // tiled; its width shows how many there are
  Field<Node> effectCtrl{"effectCtrl"};               // shown from eleven stars on
  Field<bool> needEmptyStar{"needEmptyStar", false};  // unlit stars, for those beyond the fifth

  // The row is as high as the widget beside it, and shrinks if it would be wider.
  void SetStar(int32_t starNum);
};

// The steps that a hero has advanced, over the slots of those that it can reach.
class HeroStepsQualityCtrl : public Component {
 public:
  Field<std::vector<Ref<Node>>> stars{"stars"};
  Field<std::vector<Ref<Node>>> emptyStars{"emptyStars"};

  void SetStar(int32_t heroId, int32_t heroStep);
  void SetStar(const HeroAttributeBean& heroData);
};

}  // namespace game
