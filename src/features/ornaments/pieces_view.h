#pragma once

#include "engine/scene/routine.h"
#include "features/ornaments/auto_raid.h"
#include "features/ornaments/ornament_head.h"
#include "framework/anim/part_motions.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"

// The names that layouts know are partly Chinese: suipian is a piece of an ornament, hecheng to compose one,
// qiangduo to raid others for it.
namespace game::ornaments {

// Where the raids are shown from: the pieces of one ornament, or who has one of them.
class RaidScreen {
 public:
  virtual ~RaidScreen() = default;
  virtual void OpenOrnamentSuiPianPanel() = 0;
  virtual void OpenChoosePlayerPanel(const OrnamentsTemplateVO& piece) = 0;
};

// An ornament that can be composed.
class OrnamentPackItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override { selectedBg->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconctrl{"iconctrl"};
  Field<UILabel> lblName{"lblName"};
  Field<Node> selectedBg{"selectedBg"};
  Field<Node> dot{"dot"};
};

// One of the pieces around it. A missing one leads to its owners.
class UIOrnamentSuiPianItem : public Component {
 public:
  void SetData(Ptr<const OrnamentsTemplateVO> piece);
  void PlayItemComposeEffect();
  void PlayItemComposeAnimation(Vec3 target);
  void OnClicked();

 private:
  Field<UIIconCtrl> suipianImg{"suipianImg"};
  Field<Node> qiangDuoImg{"qiangDuoImg"};
  Field<UIParticleEffect> composeEffect{"composeEffect"};
  Field<MoveToTargetAnimation> moveToTargetAni{"moveToTargetAni"};
  Field<UIImageCtrl> moveImg{"moveImg"};  // the copy of the icon that flies
  Ptr<const OrnamentsTemplateVO> piece_;
};

// The pieces of an ornament in a ring, as many as it has.
class UIOrnamentSuiPianCollection : public Component {
 public:
  Field<float> radiusX{"radiusX", 0};
  Field<float> radiusY{"radiusY", 0};

  void SetData(const OrnamentsTemplateVO& ornament);
  void PlayEffect();
  void PlayAnimation();  // the pieces fly together

 private:
  std::vector<UIOrnamentSuiPianItem*> Places() const {
    return node().GetComponentsInChildren<UIOrnamentSuiPianItem>(Inactive::Include);
  }
};

// The page that composes ornaments. For a developer its button composes all at once, or raids for what is
// missing.
class UIOrnamentPickSuiPianPanel : public Component {
 public:
  void UpdateGridUI();
  Ptr<const OrnamentsTemplateVO> Chosen() const;
  AutoRaid& Raids() { return raids_; }

  void OnBtnHeChengClicked();
  void OpenOrnamentDetailInfoPanel();

  void OnWake() override;
  void OnUpdate() override { raids_.Update(); }
  void OnDisable() override { raids_.Stop(); }

 private:
  void Select(int index);
  void OnBtnAutoClicked();
  void StartAutoCompose();
  Routine Compose(int32_t ornament);

  Field<UISuperGrid> grid{"grid"};
  Field<OrnamentPackItemCtrl> packItem{"packItem"};
  Field<Node> suiPianObj{"suiPianObj"};
  Field<UIOrnamentSuiPianCollection> suipianItems{"suipianItems"};
  Field<OrnamentHead> iconTargetOrnament{"iconTargetOrnament"};
  Field<Node> btnHeCheng{"btnHeCheng"};
  Field<UILabel> labelHeCheng{"labelHeCheng"};
  Field<Node> btnOneKeyPick{"btnOneKeyPick"};
  Field<UIParticleEffect> composeEffect{"composeCentre"};
  OrnamentList ornaments_;
  AutoRaid raids_;
};

}  // namespace game::ornaments
