#pragma once

#include "features/activities/public/activity_view.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"

namespace game::battle_passes {

struct Pass;
struct Tier;

// A battle pass: its tiers with their rewards, the player's points, and the ways to more of them and to the
// pass itself. Any of the three, as the activity says. The piece is `ActivityPass`.
class PassView : public activities::ActivityView {
 public:
  void OnEnable() override;

  void OnEarn();
  void OnBuyPoints();
  void OnBuyPass();
  void OnShop();
  void OnHelp();
  void Collect();                           // all that can be
  bool LeadsOn(int32_t rewardState) const;  // a tap on a tier's points
  void GoOn(const Tier& tier, int32_t rewardState);

 private:
  void Fill() override;
  void Redraw();
  void ShowPointSale();
  const Pass& pass() const;
  bool IsOver() const;

  Field<UISuperGrid> itemsGrid{"tierGrid"};
  Field<UISuperGridItemCtrl> sample{"tier"};
  Field<UILabel> crtScoreLbl{"points"};
  Field<Node> buyPoints{"buyPoints"};
  Field<Node> shopBtn{"shop"};
  Field<UIButton3> buyBtn{"buyPass"};
};

}  // namespace game::battle_passes
