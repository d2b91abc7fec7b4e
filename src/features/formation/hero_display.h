#pragma once

#include "data/equipment/props.h"
#include "data/heroes/hero_data.h"
#include "features/formation/worn_slots.h"
#include "framework/anim/number_effect.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/attribute_line.h"

namespace game::formation {

bool CouldGrow(const Shared<HeroData>& hero);
int32_t InspectedLevel();  // of the player who is looked at

using MainAttributes = std::array<int64_t, 4>;  // health, attack, armour, magic resistance
// `lines` has an AttributeLine for each.
void ShowMainAttributes(const Node& lines, const MainAttributes& now, const MainAttributes& next);

// The selected hero of a line-up: doll, power, attributes, equipment and bonds. The piece is `LineUpHero`.
class FormationPanelHeroAttributeCtrl : public Component {
 public:
  Field<bool> isShowOthers{"isShowOthers", false};  // another player's hero, who can only be looked at

  void SetData(const Shared<HeroData>& data);  // null: an empty position
  void ReFresh() { SetData(herodata_); }
  const Shared<HeroData>& GetHeroData() const { return herodata_; }
  // Shows the old values beside the new ones, until the next redraw after a moment.
  void OnEquimentChanged(const HeroAttributeBean& oldData, const HeroAttributeBean& newData,
                         int32_t oldKXAtk);

  void OnEquipSlotClicked(int32_t slot);
  void OnOneKeyPutOnBtnClicked();
  void OnOneKeyTakeOffBtnClicked();
  void OnCardClicked();
  void OnClickEquipmentMaster();
  void OnHeroSkinClicked();

 private:
  void ShowHero(bool is_another);
  void ShowModel();
  void ShowAttributes(const HeroAttributeBean& now, const HeroAttributeBean& next);
  void ShowEquipment();
  // What a hero of the player wears there of the gear for his class, where he has none of the bag's on.
  Shared<EquipmentInfo> ClassGearAt(const WornPiece& place) const;
  void EndComparison();

  Field<Node> heroInfoGroup{"heroInfoGroup"};
  Field<Node> addHeroTip{"addHeroTip"};
  Field<DisplayModelManager> modelTexture{"modelTexture"};
  Field<UISprite> base{"base"};
  Field<HeroPortraitCtrl> bigPortraitCtrl{"bigPortraitCtrl"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UISprite> spriteAttackType{"spriteAttackType"};
  Field<UILabel> attackTypeLabel{"attackTypeLabel"};
  Field<NumberEffect> powerValue{"powerValue"};
  Field<AttributeLine> monsterAttack{"monsterAttack"};
  Field<Node> attributes{"attributes"};
  Field<Node> equipSlotInHero{"equipSlotInHero"};  // its children, by position
  Field<UILabel> fateList{"fateList"};
  Field<Node> btnSkin{"btnSkin"};
  Field<Node> masteryReady{"masteryReady"};
  Field<Node> ownButtons{"ownButtons"};
  Field<Node> btnOneKeyTakeOff{"btnOneKeyTakeOff"};
  Field<UISprite> equipmentMasterBtn{"equipmentMasterBtn"};
  Field<Node> feedUpBtnRedPoint{"feedUpBtnRedPoint"};
  Field<Node> equipBtnRedPoint{"equipBtnRedPoint"};

  Shared<HeroData> herodata_;
  WornPieces worn_;
  int32_t shown_model_ = 0;
};

}  // namespace game::formation
