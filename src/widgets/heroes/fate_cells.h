#pragma once

#include "data/heroes/hero_data.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/lists/dynamic_list.h"

namespace game {

enum class EItemType : int32_t;

// Bonds, which the code calls fates: a hero grows stronger once the player has certain other heroes too, or
// once the hero wears certain things.

// One member of a bond: bright while the player has it in place. The piece is `FateMember`.
class FateRequiredStuffCtrl : public Component, public PointerTarget {
 public:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> enabledNameLabel{"enabledNameLabel"};
  Field<UILabel> disableNameLabel{"disableNameLabel"};
  Field<Node> newMark{"newMark"};

  void SetData(EItemType itemType, int32_t itemId, bool hasGot, bool hasEquiped, bool isNew);
  void OnClick() override;

  EItemType stuffType = {};
  int32_t stuffId = 0;
  bool hasGotStuff = false;
};

// A bond with its members, from a list of FateItemData. The piece is `FateItem`.
class FateItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<Node> normalBg{"normalBg"};  // of a bond that is active
  Field<Node> grayBg{"grayBg"};
  Field<UILabel> titleText{"titleText"};
  Field<UILabel> descText{"descText"};
  Field<Node> fateStuffGrid{"fateStuffGrid"};  // holds the five members
  Field<Node> msgHandler{"msgHandler"};
  Field<std::string> msgFunction{"msgFunction"};
  bool isAllFateHeroExited = false;  // heroes count as present even if the player has none of them

  void SetInfo() override;
  void SetInfo(const Shared<FateItemData>& data);
  void OnDetailBtnClicked();
  static std::vector<int32_t> GetFateIdInString(std::string_view ids);
  static bool IsNewGetHero(int32_t heroID);

 private:
  void SetItemIcon(FateRequiredStuffCtrl& slot, const std::vector<int32_t>& heroIdArray,
                   int32_t equipId) const;
};

}  // namespace game
