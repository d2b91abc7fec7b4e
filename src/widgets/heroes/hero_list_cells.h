#pragma once

#include "data/heroes/hero_data.h"
#include "framework/dots/dot_widgets.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"

namespace game {

// The formation's hero picker fills its ScreenSlot while it lists heroes.
class HeroPickerScreen {
 public:
  virtual ~HeroPickerScreen() = default;
  virtual void UpHero(const Shared<HeroData>& hero) = 0;  // into the line-up
};

// An owned hero, from a list of HeroData. The piece is `HeroListItem`.
class HeroListItemCtrl : public UISuperGridItemCtrl, public DotSubject {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> powerValue{"powerValue"};
  Field<UIWidget> hasStrongArtifactOrEquip{"hasStrongArtifactOrEquip"};
  Field<bool> marksWhoCanGrow{"marksWhoCanGrow", false};  // with that dot; only where a tap leads to his page
  Field<UIWidget> chosen{"chosen"};
  Field<Node> teamFlag{"teamFlag"};  // of the line-up that fights the stages
  Shared<HeroData> data;

  void SetInfo() override;
  void SetSelectedState(bool selected) override;
  void RefreshLevelUpAndEquipMark();
  void OnChooseBtnClicked();
  Value Subject() const override { return data; }
};

// A hero for a team fight, from a list of HeroData. The piece is `TeamHeroItem`.
class ChooseHeroItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> powerValue{"powerValue"};
  Field<Node> inPVPMark{"inPVPMark"};
  Field<Node> stationMark{"stationMark"};
  Field<Node> canLevelUpMark{"canLevelUpMark"};
  Field<Node> chooseBtn{"chooseBtn"};

  void SetInfo() override;
  void RefreshLevelUpMark();
  void SetChooseBtn();
  void OnChooseBtnClicked();
};

// A head of the average-level screen: a hero, or the level that the place asks for. The piece is `LevelHead`.
class AverageLevelItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UISprite> iconBgSprite{"iconBgSprite"};
  Field<UILabel> heroLevelLabel{"heroLevelLabel"};
  Field<Node> effect{"effect"};

  void SetData(const Shared<HeroData>& hero, int32_t currentStageLevel, bool isLeader);
};

// "owned/needed", with the first number red or green.
void WriteProgress(const Ref<UILabel>& label, int64_t owned, int64_t needed);

}  // namespace game
