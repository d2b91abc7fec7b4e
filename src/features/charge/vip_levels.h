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

// A page about one VIP level at a time, up to the highest that the player may preview. It begins with his
// own.
class VipLevelPage : public ScreenPart {
 public:
  Field<int> lowestLevel{"lowestLevel", 1};

  void BeginWith(int32_t level) { level_ = level; }
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Show(const VipPrivilegeTemplateVO& row) = 0;
  void Redraw() { ShowLevel(level_); }

 private:
  static constexpr int32_t kOwn = -1;

  void ShowLevel(int32_t level);

  Field<Pager> pager{"pager"};
  Field<UILabel> levelTitle{"levelTitle"};
  int32_t level_ = kOwn;
};

}  // namespace game::charge
