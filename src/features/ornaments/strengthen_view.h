#pragma once

#include "engine/scene/routine.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"
#include "features/ornaments/ornament_head.h"
#include "framework/anim/part_motions.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"

namespace game::ornaments {

// One of the places for what is fed to an ornament.
class UIOrnamentStrengthItem : public Component {
 public:
  void Show(const Shared<OrnamentDataInfo>& material);
  void PlayItemStrengthEffect();
  void PlayItemStrengthAnimation(Vec3 target);

 private:
  Field<UIIconCtrl> suipianImg{"suipianImg"};
  Field<UILabel> lblEnhanceLev{"lblEnhanceLev"};
  Field<UILabel> lblStarLev{"lblStarLev"};
  Field<Node> addSuiPianImg{"addSuiPianImg"};
  Field<Node> deleteSuiPianImg{"deleteSuiPianImg"};
  Field<UIParticleEffect> strengthEffect{"strengthEffect"};
  Field<MoveToTargetAnimation> moveToTargetAni{"moveToTargetAni"};
  Field<UIImageCtrl> moveImg{"moveImg"};  // the copy of the icon that flies
  bool filled_ = false;
};

// An ornament that may be fed to another, and its line in the list of them.
struct OrnamentStrengthChooseItemData : Record {
  Shared<OrnamentDataInfo> data;
  bool is_chosen = false;
};

class UIOrnamentStrengthChooseItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override { toggle->SetActive(selected); }

 private:
  Field<OrnamentHead> head{"head"};
  Field<UILabel> lblExp{"lblExp"};
  Field<Node> toggle{"toggle"};
};

// Feeds up to five ornaments to another. The choice holds keys, since any answer may bring new records; what
// is gone or worn leaves it.
class OrnamentStrengthPanel : public Component {
 public:
  void Show(const Shared<OrnamentDataInfo>& target);  // another target empties the choice
  void Reset() { target_ = nullptr; }                 // the next one counts as another
  bool CloseMaterialList();                           // false if it was not open
  void StrengthSuccess();

  void OnOpenOrnamentListClicked();
  void OnDeleteOrnamentClicked(int32_t place);
  void OnAutoAddClicked();
  void OnQiangHuaClicked();  // strengthens
  void OnBtnOKClicked() { ShowMaterialList(false); }
  void OnWake() override;

 private:
  OrnamentList Chosen() const;
  int32_t ReachableLevel() const;
  bool IsAtTop() const;  // tells the player
  void Redraw();
  void ShowPreview(int64_t experience);
  void ShowMaterialList(bool shown);
  void FillMaterialList();
  void Tick(UISuperGridItemCtrl& cell);
  Routine PlayAndSend(int64_t target, std::vector<int64_t> materials);

  Field<UILabel> lbltOrnamentLev{"lbltOrnamentLev"};
  Field<UILabel> lblOrnamentLevTo{"lblOrnamentLevTo"};
  Field<UILabel> lblOrnamentExp{"lblOrnamentExp"};
  Field<UIProgressBar> expSlider{"expSlider"};
  Field<UIProgressBar> expSliderTo{"expSliderTo"};
  Field<Node> attributes{"attributes"};
  Field<Node> useItems{"useItems"};
  Field<UILabel> materialsHint{"materialsHint"};
  Field<Node> targetIcon{"targetIcon"};  // of the ornament that grows
  Field<PriceCtrl> lblConsumeYinLiang{"lblConsumeYinLiang"};
  Field<UIButton3> btnQiangHua{"btnQiangHua"};
  Field<UIButton3> btnOneKeyAddMaterial{"btnOneKeyAddMaterial"};
  Field<UIParticleEffect> strengthEffect{"strengthEffect"};
  Field<Node> growthPage{"growthPage"};
  Field<Node> ornamentListPanel{"ornamentListPanel"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIOrnamentStrengthChooseItem> chooseItem{"chooseItem"};
  Field<UILabel> lblChoosedExp{"lblChoosedExp"};
  Shared<OrnamentDataInfo> target_;
  std::vector<int64_t> chosen_;
};

}  // namespace game::ornaments
