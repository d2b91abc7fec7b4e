#pragma once

#include "engine/task.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "protocol/climb.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/stage/model.h"
#include "widgets/texts/attribute_line.h"

// What the tower's panel shows over itself. Each page reads the climb from the data centre.
namespace game::infinite_tower {

// A dialog within the panel. The piece is `TowerPage`.
class TowerPage : public Component {
 public:
  Callback<> closed;  // by the player

  void Open() { node().SetActive(true); }
  void Hide() { node().SetActive(false); }
  bool IsOpen() const { return node().IsActive(); }
  void Close();
};

// A bonus that is offered, with its price in stars.
class ChooseAttributeItemCtrl : public Component {
 public:
  int32_t needStars = 0;

  void SetData(const AddAtt& bonus, bool isFree);

 private:
  Field<UIImageCtrl> attributeIcon{"attributeIcon"};
  Field<UILabel> labelAttributeName{"labelAttributeName"}, labelAttributeValue{"labelAttributeValue"};
  Field<UILabel> labelCost{"labelCost"};
};

// The bonuses that are offered after a floor, for the stars of the run.
class InfiniteTowerPanelChooseAttributePage : public TowerPage {
 public:
  void SetData();
  void OnAttributeClicked(int index);

 private:
  Field<UILabel> availableStars{"availableStars"};
  Field<std::vector<Ref<ChooseAttributeItemCtrl>>> itemCtrlArray{"itemCtrlArray"};
};

// All that the run has gained so far.
class InfiniteTowerPanelAdditionalAttributesPage : public TowerPage {
 public:
  void SetData();

 private:
  Field<std::vector<Ref<AttributeLine>>> lines{"lines"};  // by the tower's number of the attribute, from 1
};

// The bonus with which a run begins.
class InfiniteTowerPanelExtraRewardAttributeTipPage : public TowerPage {
 public:
  void Show();

 private:
  Field<UILabel> extraAttribute{"extraAttribute"};
};

// One more fight, against a boss who shows up now and then.
class InfiniteTowerPanelMysteriousFloorPage : public TowerPage {
 public:
  void SetData();
  void OnChallengeBtnClicked();
  void OnEmbattleBtnClicked();

 private:
  Field<UILabel> bossName{"bossName"}, recommendPower{"recommendPower"};
  Field<UIModel> guest{"guest"};  // the boss
  Field<AwardGridCtrl> awards{"awards"};
};

// One thing at a lower price.
class InfiniteTowerPanelInfiniteTreasurePage : public TowerPage {
 public:
  void SetData();
  void SetBuyStatus();
  void OnBuyBtnClicked() { StartRoutine(Buy()); }

 private:
  Routine Buy();

  Field<UIIconCtrl> itemCtrl{"itemCtrl"};
  Field<UILabel> orgPrice{"orgPrice"}, discount{"discount"};
  Field<PriceCtrl> buyBtn{"buyBtn"};
  Field<Node> purchasedBtn{"purchasedBtn"};
};

// What a guard of the floor has brought.
class TowerSweepRow : public Component {
 public:
  void SetData(int32_t floor, int32_t guard);

 private:
  Field<UILabel> title{"title"};
  Field<PriceCtrl> gold{"gold"}, honour{"honour"};
};

// What a sweep has brought.
class InfiniteTowerPanelSweepResultPage : public TowerPage {
 public:
  void Record();  // how the floor stands before the sweep
  void SetData(int32_t floor);

 private:
  Field<std::vector<Ref<TowerSweepRow>>> awardCtrlArray{"awardCtrlArray"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  int32_t curLevel_ = 1, curStars_ = 0;
};

void ChangeLineUp();

}  // namespace game::infinite_tower
