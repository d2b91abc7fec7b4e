#pragma once

#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_ctrl.h"

namespace game {

// The page on which a hero's equipment is chosen fills its ScreenSlot.
class EquipChoiceScreen {
 public:
  virtual ~EquipChoiceScreen() = default;
  virtual int32_t HeroId() = 0;
};

// Fragments of equipment, from a list of FragmentDataInfo. The piece is `EquipFragmentItem`.
class EquipFragmentListItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> progressLabel{"progressLabel"};
  Field<AwardCtrl> awardCtrl{"awardCtrl"};
  Field<Node> objComposeBtn{"objComposeBtn"};
  Field<Node> objCanNotComposeBtn{"objCanNotComposeBtn"};

  void SetInfo() override;
  void OnComposeClick();
  void OnGoTraceClick();

 private:
  Shared<FragmentDataInfo> equipFragmentData_;
};

// A piece with its two main attributes, from a list of EquipDataInfo. The piece is `EquipItem`.
class EquipListItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblEquipHeroDes{"lblEquipHeroDes"};
  Field<Node> attributes{"attributes"};
  Field<UILabel> lblLevel{"lblLevel"};
  Field<UILabel> lblStarLev{"lblStarLev"};
  Field<AwardCtrl> awardctrl{"awardctrl"};
  Field<Node> objRefineBtn{"objRefineBtn"};
  Field<Node> objStrengthenBtn{"objStrengthenBtn"};

  void SetInfo() override;
  void RefreshProperty(const EquipDataInfo& equip);
  void SetRefineAttInfo(int64_t key);
  void OnBtnStrengthClicked();
  void OnBtnRefineClicked();

 private:
  void OnIconClick();
};

// A piece that a hero may put on, from a list of EquipDataInfo. The piece is `EquipChoiceItem`.
class EquipmentDetailedItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblEnhanceLev{"lblEnhanceLev"};
  Field<UILabel> lblStarLev{"lblStarLev"};
  Field<UILabel> lblEquipHeroDes{"lblEquipHeroDes"};
  Field<Node> objAlreadyEquip{"objAlreadyEquip"};
  Field<Node> selectedBg{"selectedBg"};
  Field<Node> qingYuanMark{"qingYuanMark"};  // the piece and the hero have a bond
  Field<UIIconCtrl> iconctrl{"iconctrl"};

  void SetInfo() override;
  void SetSelectedState(bool selected) override;
};

}  // namespace game
