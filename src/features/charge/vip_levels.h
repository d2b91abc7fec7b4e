#pragma once

#include "data/items/rewards.h"
#include "engine/ui/label.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/pager.h"

namespace game {
struct VipPrivilegeTemplateVO;
}

namespace game::charge {

// What the player gets once for reaching a VIP level.
Rewards RewardsForReaching(int32_t vip);

// A page about one VIP level at a time, up to the highest that the player may preview: his own one, until he
// turns to another.
class VipLevelPage : public ScreenPart {
 public:
  Field<int> lowestLevel{"lowestLevel", 1};

  void BeginWith(int32_t level) { level_ = level; }
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Show(const VipPrivilegeTemplateVO& row) = 0;
  void Redraw();

 private:
  static constexpr int32_t kOwn = -1;

  Field<Pager> pager{"pager"};
  Field<UILabel> levelTitle{"levelTitle"};
  int32_t level_ = kOwn;
};

}  // namespace game::charge
