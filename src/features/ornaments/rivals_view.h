#pragma once

#include "data/ornaments/ornament_rules.h"
#include "data/ornaments/ornament_screens.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/price.h"
#include "widgets/players/beast_icon.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"

// The names that layouts know are partly Chinese: qiangduo is a raid, wuci five times, jingli the energy that
// it costs.
namespace game::ornaments {

// Without the energy for a raid it offers refreshments.
bool CheckRaidEnergy();

// One player or automaton who may have the piece.
struct OrnamentRoleInfoItemData : Record {
  bool IsPlayer() const { return data->type == 1; }
  std::pair<int32_t, int32_t> Order() const { return {data->type, -data->lv}; }  // smallest first

  Shared<RoleInfo> data;
  Ptr<const OrnamentsTemplateVO> ornamentChipsTemVO;
};

// Shows such a rival with his team, and how likely a raid brings the piece.
class UIOrnamentPlayerItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnHeroPortraitCtrl(HeroPortraitCtrl* portrait);
  void OnBeastIconClicked();
  void OnBtnQiangDuoClicked();
  void OnBtnQiangWuCiClicked();

 private:
  void ShowHeroes(const List<Shared<ArenaHeroInfo>>& heroes);
  void ShowLineUp();

  Field<PlayerTag> player{"player"};
  Field<UILabel> lblProbely{"lblProbely"};
  Field<Node> btnQiangWuCi{"btnQiangWuCi"};
  Field<Node> heroes{"heroes"};
  Field<BeastIconCtrl> beastIcon{"beastIcon"};
};

// Who has the piece that the player is after.
class UIOrnamentPickChoosePlayerPanel : public Component, public OrnamentRivalsScreen {
 public:
  void Open(const OrnamentsTemplateVO& piece);
  void ShowEnergy();
  void UpdateGridUI(const Shared<GC_Grab_RoleInfoList_Msg>& msg) override;
  void OnBtnHuanYiPiClicked();  // other rivals

 private:
  Field<UISuperGrid> grid{"grid"};
  Field<UIOrnamentPlayerItemCtrl> playerItem{"playerItem"};
  Field<UILabel> pieceName{"pieceName"};
  Field<UILabel> energyLeft{"energyLeft"};
  Field<PriceCtrl> lblConsumeJingLi{"lblConsumeJingLi"};
  Field<UICountDownTimer> lblChangeCD{"lblChangeCD"};
  Ptr<const OrnamentsTemplateVO> piece_;
  double next_batch_ = 0;  // real time
};

}  // namespace game::ornaments
