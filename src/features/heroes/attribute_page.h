#pragma once

#include <optional>

#include "features/heroes/growth_lines.h"
#include "features/heroes/rules.h"
#include "framework/screen_relays.h"
#include "protocol/heronew.h"
#include "shell/tokens.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_class_word.h"
#include "widgets/heroes/hero_quality_badge.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/price.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/count_down_timer.h"

namespace game::heroes {

// The buttons that take a hero to its next level: by a tap, by holding, or through an advance.
class LevelUpArea : public Component {
 public:
  void SetData(const Shared<HeroData>& hero);
  void StopRepeating();
  void Reset();  // when the panel closes

  void OnClickUpLevelBtn();
  void OnAdvanceBtnClicked();
  void OnUpStarBtnClicked();
  Callback<> onStarUp;

  void OnWake() override;
  void OnUpdate() override;
  void OnDisable() override { StopRepeating(); }

 private:
  void OnPressUpLevelBtn(Node&, bool pressed);
  void ShowCosts(const heroExpTemplateVO& row);
  void ShowCap();
  bool StartGuidedRun();
  void Repeat();
  bool SendLevelUp();  // false if something stands in the way
  bool CanPayLevel(const heroExpTemplateVO& row) const;
  // No hero may run too far ahead of the eight strongest. If this one has, offers the screen that tells more.
  bool PassesAverageLevel();
  bool RefusesLentLevel() const;  // tells the player
  void AdvanceForPlayer();
  Routine AskToCompound();
  Routine PreviewAdvance(Shared<HeroData> hero, Ptr<const heroExpTemplateVO> row);

  Field<Node> lvupObj{"lvupObj"};
  Field<UIButton3> lvupBtnObj{"lvupBtnObj"};
  Field<UIButton3> specialLvupBtnObj{"specialLvupBtnObj"};
  Field<Node> advanceBtnRPObj{"advanceBtnRPObj"};
  Field<PriceCtrl> lvSpendItem{"lvSpendItem"};
  Field<PriceCtrl> lvSpendItem2{"lvSpendItem2"};
  Field<PriceCtrl> lvSpendMoney{"lvSpendMoney"};
  Field<Node> maxLvObj{"maxLvObj"};
  Field<UIButton3> maxLvUpStarBtn{"maxLvUpStarBtn"};
  Field<Node> maxLvRedpoint{"maxLvRedpoint"};
  Field<UILabel> maxLvUpStarDes{"maxLvUpStarDes"};

  Shared<HeroData> hero_;
  std::optional<double> next_repeat_;  // real time; set while the button is held or the guide levels
  int32_t guided_to_ = 0;              // the level at which the guided run ends
  bool repeated_ = false;              // in this press, so that its release is no tap
  bool under_way_ = false;
  int32_t taps_ahead_ = 0;  // made while the request before them was under way
};

// The hero on its stage, which stays on every tab, and the first tab's page beside it.
class HeroInfoPanelAttributePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override;
  void Reset();

  // These come while the hero still has its old record.
  void OnHeroLevelUp(const Bean& before, const Bean& after);
  void OnEquimentChanged(const Bean& before, const Bean& after, float oldKXAtk);
  void OnHeroAdvanced(const Bean& before, const Bean& after);

  // The success panel of an advance keeps a new skill locked here until it closes.
  void OnAdvancePanelOpenLockSkill(int32_t index, int32_t family, bool locked);
  void OnAdvancePanelClose(int32_t index, int32_t family);

  void OnBeforeEightButtonClick();
  void OnCampClick();
  void OnClickSwitchAttribute();
  void WillOpenSkillClicked();
  void OnSlide(EmSlideDirection direction);
  Callback<int> onSlide;  // 1 for the next hero, -1 for the one before

  Field<Node> rightGroup{"rightGroup"};
  Field<LevelUpArea> levelUpArea{"levelUpArea"};

 private:
  bool Shows(const HeroAttributeBean& record) const { return hero_ && hero_->Key() == record.key; }
  void ShowLeftHalf(bool same_hero);
  void ShowRightHalf();
  void ShowLevel();
  void PlayEntrance();
  void ApplySkillLock(bool locked);
  Routine UnlockSkill(Ref<UIHeroSkillShowItem> cell);

  Field<HeroTheatre> theatre{"theatre"};
  Field<UISprite> campIcon{"campIcon"};
  Field<Node> trialHeroTime{"trialHeroTime"};
  Field<UICountDownTimer> trialHeroCountdown{"trialHeroCountdown"};
  Field<UIButton3> shareBtn{"shareBtn"};
  Field<UIButton3> lockBtn{"lockBtn"};
  // The hero's place among the player's eight strongest.
  Field<Node> beforeEightButtonGo{"beforeEightButtonGo"};
  Field<UIImageCtrl> beforeEightUISprite{"beforeEightUISprite"};
  Field<UILabel> beforeEightPlace{"beforeEightPlace"};
  Field<HeroAttributeChangingAnimation> attributeChangeAnima{"attributeChangeAnima"};
  Field<UIParticleEffect> powerChangeEffect{"powerChangeEffect"};
  Field<UIParticleEffect> levelUpEffect{"levelUpEffect"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<HeroClassWord> occuptionLabel{"occuptionLabel"};
  Field<UISprite> spriteAttackType{"spriteAttackType"};
  Field<UILabel> attackTypeLabel{"attackTypeLabel"};
  Field<HeroQualityBadge> pinzhiTImg{"pinzhiTImg"};
  Field<HeroAttributeCtrl> heroAttributes{"heroAttributes"};
  Field<HeroAttributeCtrl> allAttributes{"allAttributes"};
  Field<Node> attributeGo1{"attributeGo1"};
  Field<Node> attributeGo2{"attributeGo2"};
  Field<HeroSkillCells> skillCells{"skillCells"};

  Shared<HeroData> hero_;
  int64_t shown_power_ = 0;
  int32_t locked_slot_ = 0;
};

}  // namespace game::heroes
