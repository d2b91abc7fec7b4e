#pragma once

#include "data/heroes/hero_data.h"
#include "ui/framework/anim/number_effect.h"
#include "ui/widgets/heroes/hero_portrait.h"
#include "ui/widgets/items/icon_ctrl.h"
#include "ui/widgets/stage/model.h"
#include "ui/widgets/texts/attribute_line.h"

namespace game::formation {

bool CouldGrow(const Shared<HeroData>& hero);
bool HasBetterEquipment(const Shared<HeroData>& hero);

// The selected hero of the line-up: doll, power, attributes, equipment and bonds.
class FormationPanelHeroAttributeCtrl : public Component {
 public:
  void SetData(const Shared<HeroData>& data);  // null: an empty position
  const Shared<HeroData>& GetHeroData() const { return herodata_; }
  // Shows the old values beside the new ones, until the next redraw after a moment.
  void OnEquimentChanged(const HeroAttributeBean& oldData, const HeroAttributeBean& newData);

  void OnEquipSlotClicked(int32_t position);
  void OnOneKeyPutOnBtnClicked();
  void OnCardClicked();
  void OnClickEquipmentMaster();
  void OnHeroSkinClicked();

 private:
  void ShowHero(bool is_another);
  void ShowAttributes(const HeroAttributeBean& now, const HeroAttributeBean& next);
  void ShowEquipment();
  void EndComparison();

  Field<Node> heroInfoGroup{"heroInfoGroup"};
  Field<Node> addHeroTip{"addHeroTip"};
  Field<UIModel> modelTexture{"modelTexture"};
  Field<HeroPortraitCtrl> bigPortraitCtrl{"bigPortraitCtrl"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UISprite> spriteAttackType{"spriteAttackType"};
  Field<NumberEffect> powerValue{"powerValue"};
  Field<Node> attributes{"attributes"};
  Field<Node> equipSlotInHero{"equipSlotInHero"};  // its children, by position
  Field<UILabel> fateList{"fateList"};
  Field<Node> btnSkin{"btnSkin"};
  Field<UISprite> equipmentMasterBtn{"equipmentMasterBtn"};
  Field<Node> feedUpBtnRedPoint{"feedUpBtnRedPoint"};
  Field<Node> equipBtnRedPoint{"equipBtnRedPoint"};

  Shared<HeroData> herodata_;
  int32_t equipCount_ = 0;
};

}  // namespace game::formation
