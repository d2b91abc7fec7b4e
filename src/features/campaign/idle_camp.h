#pragma once

#include <vector>

#include "data/items/rewards.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "framework/anim/entrance.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game {
struct IdleearnTemplateVO;
}  // namespace game

// The player's idle team camps at a stage of the campaign and gathers resources there, also while he is away.
// Names call that "hang up".
namespace game::campaign {

Rewards HourlyYieldOf(const IdleearnTemplateVO& earnings);

// What the idle team has gathered, and the list of stages that it can move to. The piece is `IdleCamp`.
class IdleCamp : public Component {
 public:
  void RefreshHangUp();
  void CloseWaveList() { waveList->SetActive(false); }
  void PlayResGainEffect();

  void OnGetHangAward();
  void OnFormationClicked();
  void OnItemAward();
  void OnMoveClick();

 private:
  Field<UISprite> statue{"statue"};
  Field<UILabel> campName{"campName"};
  Field<std::vector<Ref<UIIconCtrl>>> awardCtrlArray{"awardCtrlArray"};
  Field<UIButton3> collect{"collect"};
  Field<Node> hasResRedpoint{"hasResRedpoint"}, mayCamp{"mayCamp"};
  Field<UILabel> move{"move"};
  Field<UIEntrance> awardEffect{"awardEffect"};
  Field<Node> waveList{"waveList"};
  Field<UISuperGrid> waveListGrid{"waveListGrid"};
  Field<Node> waveItem{"waveItem"};
};

// Lets raised hourly yields float up from the map, one after the other.
class HangUpAdvMgr : public Component {
 public:
  // Each entry has the new yield as its count and the old one in `data`.
  void Show(const Shared<List<Shared<RewardData>>>& showList);
  void Clear();

 private:
  Routine Launch(List<Shared<RewardData>> yields);
  Field<Node> hangUpAdvCtrl{"hangUpAdvCtrl"};  // the sample of an item
  std::vector<Ref<Node>> items_;
};

}  // namespace game::campaign
