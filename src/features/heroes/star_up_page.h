#pragma once

#include <array>

#include "features/heroes/material_choice.h"
#include "protocol/heronew.h"
#include "protocol/system.h"
#include "tables/rows/heroes_growth.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::heroes {

// What a star unlocks: the high-star skill or a grade of the hero's artifact. The piece is `StarUnlock`.
class StarUnlock : public Component {
 public:
  void Show(const HeroTemplateVO& hero, int32_t star);  // hides itself if the star unlocks nothing
  void OnClickArtifact();

 private:
  bool ShowSkill(const HeroTemplateVO& hero);
  bool ShowArtifact(const HeroTemplateVO& hero, int32_t grade);

  Field<UIHeroSkillShowItem> skillCtrl{"skillCtrl"};
  Field<Node> unLockArtFaceShowObj{"unLockArtFaceShowObj"};
  Field<UIIconCtrl> artifaceShowCtrl{"artifaceShowCtrl"};
  Field<UILabel> artifactName{"artifactName"};
  int32_t artifact_id_ = 0, artifact_grade_ = 0;
};

// Gives a hero his next star, for which other heroes and items are used up.
class HeroInfoPanelUpgradePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override;
  void Reset();
  void OnHeroStarUped(const Bean& before, const Bean& after);
  void OnComposeRebackMsg(const Shared<GC_Sys_Reward_Msg>& notice) { refund_ = notice; }

  void OnClickMateraialItem(int32_t slot);
  void OnUpgradeBtnClicked();
  void OnWorkshopClick();
  void OnDisable() override;

 private:
  static constexpr size_t kSlots = 3;  // the formula's slots 2 to 4

  MaterialNeed NeedOf(size_t slot) const;
  bool IsFilled() const;                     // as many materials are chosen as the star needs
  Materials TakenBeside(size_t slot) const;  // the hero who rises, and what the other slots hold
  std::vector<Amount> ItemCosts() const;
  void ShowPreview();
  void ShowMaterials();
  std::string RareHeroNames() const;
  std::string_view Warning() const;
  std::vector<int64_t> ChosenHeroes() const;
  Routine ConfirmOnceAgreed(std::string question);  // empty: nothing to ask
  void Confirm();
  Routine SendStarUp(Shared<HeroUpStarBean> request);
  void OnShowHeroClose();

  Field<HeroStarQualityCtrl> starsNow{"starsNow"};
  Field<Node> nextStarObj{"nextStarObj"};
  Field<HeroStarQualityCtrl> starsNext{"starsNext"};
  Field<UILabel> levelGradeLbl{"levelGradeLbl"};
  Field<UILabel> upgradeMaskCondition{"upgradeMaskCondition"};
  Field<UILabel> starTips{"starTips"};
  Field<Node> workshopBtn{"workshopBtn"}, workshopDot{"workshopDot"};
  Field<StarUnlock> unlock{"unlock"};
  Field<Node> needMaterialObj{"needMaterialObj"}, rehearsal{"rehearsal"};
  Field<UILabel> materialHint{"materialHint"};
  Field<Node> materialItemGrid{"materialItemGrid"};
  Field<Node> costObj{"costObj"};
  Field<UIButton3> upStarBtnObj{"upStarBtnObj"};
  Field<UIParticleEffect> upStarEffect{"upStarEffect"};

  Shared<HeroData> hero_;
  Ptr<const formulaTemplateVO> formula_;
  std::array<Materials, kSlots> chosen_;
  Shared<GC_Sys_Reward_Msg> refund_;
};

}  // namespace game::heroes
