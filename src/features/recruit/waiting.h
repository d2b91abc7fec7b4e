#pragma once

#include "data/heroes/hero_data.h"
#include "engine/ui/label.h"
#include "widgets/heroes/hero_stars.h"

// Parts of recruiting screens. They wait for a layout that names them.
namespace game::recruit {

// A hero's name in the colour of his quality, and his stars.
class UIRecruitShowHero : public Component {
 public:
  void SetData(const Shared<HeroData>& data);

 private:
  Field<UILabel> namelabel{"namelabel"};
  Field<HeroStarQualityCtrl> starQuality{"starQuality"};
};

// A rune that lights and dims.
class UIRecruitRune : public Component {
 public:
  void BeSelected(bool state);
  void LightRune(bool state, float delay);  // with a delay it dims by itself
  void OnClick() { BeSelected(!selected_); }
  void PlayEffect();

  void OnEnable() override;
  void OnUpdate() override;

 private:
  Field<Node> normal{"normal"};
  Field<Node> select{"select"};
  Field<Node> effectGo{"effectGo"};
  float lightTime_ = 0;
  bool selected_ = false;
  bool autoClose_ = false;
};

// Turns a card over.
class UIRecruitFlipAnimation : public Component {
 public:
  static constexpr float PerTime = 0.15f, afterTime = 0.4f;
  void StartAnimation(const Ref<Node>& firstGo, const Ref<Node>& secondGo);

 private:
  void OnFlip();

  Ref<Node> firstGo_, secondGo_;
};

}  // namespace game::recruit
