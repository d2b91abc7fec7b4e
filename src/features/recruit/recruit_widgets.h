#pragma once

#include "data/heroes/hero_data.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::recruit {

// An owned hero in a list of HeroData.
class HeroIconCtr : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool tf) override { selected->SetActive(tf); }

  Shared<HeroData> hero;

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> heroName{"heroName"};
  Field<Node> suo{"suo"};  // the lock
  Field<Node> selected{"selected"};
};

// A hero of a pool, in a list of rows.
class UIRecruitResultItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;

 private:
  Field<HeroPortraitCtrl> heroPortrait{"portrait"};
  Field<UILabel> nameLabel{"nameLabel"};
};

// A hero's picture with his class and stars.
class UIRecruitResultHero : public Component {
 public:
  void SetData(Ptr<const HeroTemplateVO> row);

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UISprite> bg{"bg"};
  Field<UISprite> type{"class"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<UILabel> namelabel{"namelabel"};
};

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
