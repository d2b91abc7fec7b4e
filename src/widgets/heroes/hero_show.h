#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {

struct HeroTemplateVO;
struct RecruitHeroInfo;

// How a hero's rarity is celebrated.
struct RarityLook {
  Color light;
  std::string_view lantern;
  int32_t sound;
};
const RarityLook& RarityLookOf(int32_t heroRarity);

// The name, story, stars, camp and rarity of a hero in the limelight.
class UIRecruitResultHeroInfo : public Component {
 public:
  void SetInfo(int32_t heroId);

 private:
  Field<UILabel> heroName{"heroName"};
  Field<UILabel> heroNameDes{"heroNameDes"};
  Field<UILabel> rarity{"rarity"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<UISprite> heroCamp{"heroCamp"};
  Field<UISprite> qualityBg{"qualityBg"};
};

// One hero on the whole screen. The piece is `HeroShow`.
class UIRecruitResultShowHeroCtrl : public Component {
 public:
  static constexpr float minClickGap = 0.3f;

  // Whether this entry of a draw gets a show: a new hero that has a birth action.
  static bool IsWorthShowing(const RecruitHeroInfo& info);

  // A tap calls `endCallback`, the skip button `allEndCallback`. Without one, its hint or button is hidden.
  void Show(const Shared<RecruitHeroInfo>& info, Callback<> endCallback = {}, Callback<> allEndCallback = {});
  void Show(int32_t heroId, Callback<> endCallback = {}, Callback<> allEndCallback = {});
  void Hide();

  void OnClick() { Skip(playEndCallback_); }
  void OnClickAllSkip() { Skip(playAllEndCallback_); }
  void OnShare();
  // Then the player is busy with the chat, and only a tap should end the show.
  bool IsShared() const { return shared_; }

 private:
  void ShowFigure(const HeroTemplateVO& row);
  void Skip(Callback<> next);

  Field<UIRecruitResultHeroInfo> resultHeroInfo{"resultHeroInfo"};
  Field<SkeletonAnimationCtrl> skeletonCtrl{"skeletonCtrl"};
  Field<UISprite> base{"base"};
  Field<UISprite> rays{"rays"};
  Field<UILabel> clickToSkipTip{"clickToSkipTip"};
  Field<Node> shareBtn{"shareBtn"};
  Field<Node> skipAllBtn{"skipAllBtn"};
  Field<UITextureCtrl> verticalCard{"verticalCard"};
  Field<UITextureCtrl> recruitBg{"recruitBg"};
  Field<UIParticleEffect> showEffect{"showEffect"};
  Field<UIParticleEffect> confetti{"confetti"};
  Callback<> playEndCallback_, playAllEndCallback_;
  int32_t hero_id_ = 0;
  double shown_at_ = 0;
  bool shared_ = false;
};

}  // namespace game
