#pragma once

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "protocol/recruit.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {
struct HeroTemplateVO;
}  // namespace game

namespace game::recruit {

// One entry of a draw: a hero, fragments or an egg. A tap tells what it is.
class RecruitCard : public Component {
 public:
  void OnClick();

 protected:
  void Fill(const Shared<RecruitHeroInfo>& info, int32_t HeroTemplateVO::*picture);
  bool IsHero() const;
  bool IsEgg() const;

  Field<UIParticleEffect> backEffect{"backEffect"};
  Ptr<const HeroTemplateVO> heroTmpl_;
  Shared<RecruitHeroInfo> myInfo_;
  int32_t heroStar_ = 0;

 private:
  void ShowHero(int32_t stars, int32_t picture, int32_t camp);

  Field<UIImageCtrl> icon{"icon"};
  Field<UISprite> bg{"bg"};
  Field<UISprite> foot{"foot"};
  Field<UISprite> type{"camp"};
  Field<UILabel> namelabel{"namelabel"};  // the number of fragments
  Field<UISprite> fragmentBg{"fragmentBg"};
  Field<HeroStarQualityCtrl> star{"heroStar"};
};

// A small card, one of many.
class UIRecruitPreviewItem : public RecruitCard {
 public:
  void SetData(const Shared<RecruitHeroInfo>& info);
  void PlayBackEffect();
  void PlaySpacial(bool state);

 private:
  Field<UIParticleEffect> spacialEffect{"spacialEffect"};
};

// A large card with the hero's full portrait.
class UIRecruitPreviewLargeItem : public RecruitCard {
 public:
  void SetData(const Shared<RecruitHeroInfo>& info);

 private:
  Field<UIParticleEffect> forwardEffect{"forwardEffect"};
  Field<UISprite> specialBg{"specialBg"};
  Field<UILabel> title{"title"};
  Field<Node> newMark{"newMark"};
};

// A draw for the samples of the panels that show one.
Shared<GC_Hero_Recruit_Msg> SampleDraw();

}  // namespace game::recruit
