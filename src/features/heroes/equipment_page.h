#pragma once

#include "data/equipment/equipment_data_center.h"
#include "features/heroes/common.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"

namespace game::heroes {

// One slot of a hero's equipment. The piece is `HeroPart`.
class UIEquipmentHeroPartItem : public Component {
 public:
  void SetData(const Shared<HeroData>& hero);
  void OnClickAction();
  void OnClickSecondPiece();

 private:
  EquipmentPartType Part() const { return EquipmentPartType{int{partType}}; }
  bool LeadsWithBag() const;
  bool HasClassGear() const;
  void ShowDots();
  void ShowPiece();
  void ShowSecondPiece();
  void ChooseFromBag();
  void ChooseClassGear();

  Field<int> partType{"partType", 1};
  Field<UIIconCtrl> boxItem{"boxItem"};
  Field<UILabel> level{"level"};
  Field<UILabel> refined{"refined"};
  Field<Node> second{"second"};
  Field<UIIconCtrl> secondPiece{"secondPiece"};
  Field<Node> secondActiveCamp{"secondActiveCamp"};
  Field<Node> secondEmpty{"secondEmpty"};
  Field<UILabel> secondKind{"secondKind"};
  Field<Node> secondDot{"secondDot"};
  Field<Node> emptyPanel{"emptyPanel"};
  Field<UILabel> partName{"partName"};
  Field<UILabel> partValues{"partValues"};
  Field<Node> betterDot{"betterDot"};
  Field<Node> EffectActiveCamp{"EffectActiveCamp"};
  Field<UIParticleEffect> WearEffect{"WearEffect"};
  Field<Node> sparkles{"sparkles"};  // of the finest pieces
  Shared<HeroData> hero_;
  // There are two kinds of equipment, and a hero may wear one piece of each in a slot: the bag's, as in the
  // line-up, beside which the one that is made for his class is small. Alone, either is large.
  Shared<EquipmentInfo> worn_;
  Shared<EquipDataInfo> from_bag_;
};

// What a hero wears: his equipment and his artifact.
class HeroInfoPanelEquipmentPage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override;
  void PlayHeroEquipmentChangeEffect(const HeroAttributeBean& before, const HeroAttributeBean& after);

  void OnArtifactClicked();
  void OnOneKeyPutOnBtnClicked();
  void OnOneKeyTakeOffBtnClicked();

 private:
  void ShowArtifact();

  Field<UIIconCtrl> artifactIcon{"artifactIcon"};
  Field<Node> artifactEmpty{"artifactEmpty"};
  Field<Node> artifactLock{"artifactLock"};
  Field<UILabel> artifactCaption{"artifactCaption"};
  Field<Node> artifactRedPoint{"artifactRedPoint"};
  Field<UIParticleEffect> artifactUnlockEffect{"artifactUnlockEffect"};
  Shared<HeroData> hero_;
};

}  // namespace game::heroes
