#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"

namespace game {
struct BattleNormalSetVO;
}  // namespace game

namespace game::campaign {

// The selected stage at the foot of the map: what it gives and costs, and its sweep and reset buttons. The
// piece is `StageSheet`; its fight button calls the panel's OnBtnFightClicked.
class StageSheet : public Component {
 public:
  void Show(const BattleNormalSetVO& wave);
  Ptr<const BattleNormalSetVO> Wave() const { return wave_; }
  void OnBtnSaoDangClicked();
  void OnBtnSaoDang5TimesClicked();
  void OnResetBtnClicked();

 private:
  void ShowRewards();
  void ShowButtons();

  Field<UILabel> stageName{"stageName"};
  Field<Node> stars{"stars"};
  Field<UILabel> lblCanFightTimes{"lblCanFightTimes"};
  Field<Node> objPTPVP{"objPTPVP"};  // marks a stage where a team waits for a duel
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<Node> sweeps{"sweeps"};
  Field<Node> btnSaoDang5Times{"btnSaoDang5Times"};
  Field<UILabel> lblBtnSaoDangTimes{"lblBtnSaoDangTimes"};
  Field<Node> resetBtn{"resetBtn"};
  Field<UIButton3> enterBattleBtn{"enterBattleBtn"};
  Field<UILabel> fightText{"fightText"};
  Field<UILabel> lblResumeTili{"lblResumeTili"};
  Ptr<const BattleNormalSetVO> wave_;
};

// Whether a robot team guards the wave and has not been beaten.
bool AwaitsPvpCheck(int32_t waveID);

}  // namespace game::campaign
