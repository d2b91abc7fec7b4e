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

}  // namespace game::recruit
