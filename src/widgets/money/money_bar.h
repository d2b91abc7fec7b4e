#pragma once

#include <vector>

#include "engine/ui/tween.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/money/money_ctrl.h"

namespace game {

class UIPanel;
class UIPanelCtrlBase;

// The counters at the top of the screen. There is one bar; without it nothing happens. A panel gets it with
// `showMoney` and `moneyType`; with `manualShowMoney` too, it calls ShowMoney() itself in OnResume().
class UIMoneyPanel : public Component {
 public:
  static constexpr int DEPTH_BEYOND = 8;

  // Silver, diamonds and one more.
  static void ShowMoney(UIPanelCtrlBase& targetPanel, EItemType thirdType = {}, int32_t itemId = 0);
  static void ShowMoneyCustom(UIPanelCtrlBase& targetPanel, EItemType firstType, int32_t firstItemId,
                              EItemType secondType = {}, int32_t secondItemId = 0, EItemType thirdType = {},
                              int32_t thirdItemId = 0);
  static void HideMoney();
  static void RestoreDepth();
  static void SetMoneyActive(bool isShow);

  static void PlayYuanBaoEffect();   // diamonds fly to their counter
  static void PlayYinLiangEffect();  // and silver to its own
  static void PlayDiamondEffect();   // the counter lights up
  static void PlayCoinEffect();
  static void HideAllEffect();

  void OnWake() override;
  void OnStart() override;

 private:
  using Icons = std::vector<Ref<Node>>;

  void RaiseAbove(UIPanelCtrlBase& target);
  // Icons come up from the lower edge, each from a place between `left` and `right`.
  Routine Gain(Ref<UIParticleEffect> flash, Icons icons, int32_t left, int32_t right);

  Field<UIMoneyCtrl> silverCtrl{"silverCtrl"};
  Field<UIMoneyCtrl> diamondCtrl{"diamondCtrl"};
  Field<UIMoneyCtrl> firstCtrl{"firstCtrl"};
  Field<UIMoneyCtrl> secondCtrl{"secondCtrl"};
  Field<UIMoneyCtrl> thirdCtrl{"thirdCtrl"};
  Field<UIMoneyCtrl> heroExp{"heroExp"};
  Field<UIMoneyCtrl> diceCtrl{"diceCtrl"};
  Field<UIParticleEffect> yuanBaoEffect{"yuanBaoEffect"};
  Field<UIParticleEffect> yinLiangEffect{"yinLiangEffect"};
  Field<UIParticleEffect> diamondGainEffect{"diamondGainEffect"};
  Field<UIParticleEffect> coinGainEffect{"coinGainEffect"};
  Field<Icons> yuanbaoMoveGo{"yuanbaoMoveGo"};  // these fly to their parent's origin
  Field<Icons> yinliangMoveGo{"yinliangMoveGo"};
  Field<UITweener> panelAnimation{"panelAnimation"};

  Ref<UIPanel> panel_;
  int SourceDepth_ = 0;
  Shared<Record> slot_;
};

}  // namespace game
