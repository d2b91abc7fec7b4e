#pragma once

#include "data/heroes/hero_data.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/lists/dynamic_list.h"
#include "widgets/stage/model.h"

namespace game {

struct GrowupStarTemplateVO;

// A place of a line-up, from a list of ItemInfo, with room for the hero's model. The piece is `HeroPlace`.
class UIHeroRendererCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> TxtLevel{"TxtLevel"};
  Field<UILabel> TxtNumber{"TxtNumber"};  // its parent is its badge
  Field<UISprite> heroCamp{"heroCamp"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
  Field<UIImageCtrl> pinzhikuang{"pinzhikuang"};
  Field<UIImageCtrl> heroIcon{"heroIcon"};
  Field<UIModel> ModelPanel{"ModelPanel"};
  Field<Node> EmptyPanel{"EmptyPanel"};

  void SetInfo() override;
  void InitActive(bool isEmpty);
  void Load(int32_t modelID);
};

// A hero or a hero fragment as it would be at level 1. It fits the piece `HeroListFace`.
class HeroListItemTmpCtrl : public UISuperGridItemCtrl {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> powerValue{"powerValue"};

  void SetInfo() override;
};

// A stack of fragments, from a list of HeroDebrisData. The piece is `HeroDebrisItem`.
class HeroDebrisListItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> labelProgress{"labelProgress"};
  Field<Node> goSynthesisEnableBtn{"goSynthesisEnableBtn"};
  Field<Node> goAcquireBtn{"goAcquireBtn"};
  Field<Node> goIsPvp{"goIsPvp"};

  void SetInfo() override;
  void OnSynthesisBtnClicked();
  void OnAcquireBtnClicked();
};

// A bond's name in one line of a UIDynamicListCtrl, whose data is a Shared<FateList>. The piece is
// `FateName`.
class FateSimpleItemCtrl : public UIDynamicListItemCtrlBase {
 public:
  Field<UILabel> textLabel{"textLabel"};
  Field<std::string> fateNameDarkColor{"fateNameDarkColor", "6E5648"};
  Field<std::string> fateNameLightColor{"fateNameLightColor", "35692C"};

  void SetData(int dataIndex, const CellData& dataList) override;
};

// What one star-up brings.
struct HeroUpgradeInstruction : Record {
  enum Status : int32_t { kLocked, kNext, kUnlocked };

  int32_t skillId = 0;
  std::string text;
  Ptr<const HeroTemplateVO> heroTmpl;
  Ptr<const GrowupStarTemplateVO> growupTmpl;
  int32_t status = kLocked;
};

// Shows one, from a list with `varyH`. The piece is `StarUpText`.
class HeroUpgradeInstructionCtrl : public UISuperGridItemCtrl {
 public:
  Field<Node> lockedGrup{"lockedGrup"};  // the mark of each status
  Field<Node> unlockingGrup{"unlockingGrup"};
  Field<Node> unlockedGroup{"unlockedGroup"};
  Field<UILabel> labelTitle1{"labelTitle1"};
  Field<UILabel> labelTitle2{"labelTitle2"};
  Field<UILabel> labelDesc{"labelDesc"};

  void SetInfo() override;
  // By `unlockSkill` of the table of star-ups: 1 to 5 are the skills of battles, 11 to 13 those of the arena.
  static int32_t GetSkillId(const HeroTemplateVO& heroTemp, int32_t skillOpenSign);
};

}  // namespace game
