#pragma once

#include "data/bag/bag_entries.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/texts/attribute_line.h"

namespace game {

// An item, a piece of equipment or its fragments, with what the whole stack sells for. The piece is
// `BagSellItem`.
class UIBagSellItemDetail : public UISuperGridItemCtrl {
 public:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> level{"level"};
  Field<UILabel> money{"money"};

  void SetInfo() override;
};

// A stack of equipment fragments with its first attribute, and a button to compose them. The piece is
// `FragmentDetail`.
class FragmentDetailTab : public Component {
 public:
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> description{"description"};
  Field<AttributeLine> property{"property"};
  Field<UILabel> synthesisLabel{"synthesisLabel"};
  Field<UIButton3> button{"button"};

  void RefreshDetail(const Shared<FragmentDataInfo>& stack);
  void onSynthesisClick();

 private:
  Shared<FragmentDataInfo> stack_;
};

// A hero to whom a piece or an ornament is fated: he grows stronger by wearing it.
struct EuipmentsFatedHeroData : Record {
  // Owned heroes come first.
  static bool CompaireFunc(const Shared<EuipmentsFatedHeroData>& a, const Shared<EuipmentsFatedHeroData>& b) {
    return a->isOwned > b->isOwned;
  }

  int32_t heroID = 0;
  int64_t heroKey = 0;
  bool isOwned = false;
};

// One of those, dim unless the player owns it. A tap shows the hero, or where to get it. The piece is
// `FatedHero`.
class EquipmentFatedHeroCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnHeroPortraitCtrl();

 private:
  Field<HeroPortraitCtrl> heroIcon{"heroIcon"};
};

// The parts of the badge of another player's piece, which its screen fills.
class UIOtherEquipCtrl : public Component {
 public:
  Field<UIImageCtrl> iconImg{"iconImg"};
  Field<Node> star{"star"};
  Field<UILabel> level{"level"};
  Field<UILabel> lv{"lv"};
  Field<UILabel> ename{"ename"};
  Field<UISprite> qualitySprite{"qualitySprite"};
};

}  // namespace game
