/*
 * Tells the player which higher VIP level would allow an action more often, and leads to the
 * recharge panel. NextVipGain compares the allowance at the current level with those of the levels
 * above. SetCtrl feeds it the privilege set in the layout and the role's level, while Show also
 * takes a gain worked out elsewhere. Without a gain the tip is hidden.
 */
#include "widgets/players/vip_privilege_tip.h"

#include "data/club/club_boss_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/functions.h"
#include "framework/dots/function_switches.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

const ComponentClass<VipPrivilegeTipCtrl> kVipTipClass;

using VipRow = VipPrivilegeTemplateVO;
// By EmVipPriVilege. The club boss has no column.
constexpr int32_t VipRow::*kAllowances[] = {&VipRow::buyPhysical,
                                            &VipRow::dailyInstance,
                                            &VipRow::buyDailyInstance,
                                            &VipRow::mysticalShop,
                                            &VipRow::replicaReset,
                                            &VipRow::replicaReset3,
                                            &VipRow::replicaReset2,
                                            &VipRow::impress,
                                            &VipRow::hardReset2,
                                            &VipRow::hardReset1,
                                            nullptr,
                                            &VipRow::talkBuyNum,
                                            &VipRow::blackMarket};

}  // namespace

// The enum's value is the index into kAllowances, so a new privilege needs its column at the same
// position. Rows are indexed by VIP level, so the table must start at level 0 and leave no gaps.
std::optional<VipGain> NextVipGain(EmVipPriVilege privilege, int32_t vipLv) {
  const auto index = static_cast<size_t>(privilege), level = static_cast<size_t>(vipLv);
  const auto rows = VipPrivilegeTemplateVODataCenter::All();
  // Cast to size_t, None (-1) and a negative level become huge numbers, so this one check catches
  // them as well.
  if (index >= std::size(kAllowances) || level >= rows.size()) return std::nullopt;
  const auto allowance = [column = kAllowances[index]](const VipRow& row) {
    return column ? row.*column : ClubBossDataCenter::BuyLimitAtVip(row.vipLv);
  };
  // With allowances 2, 2, 5 at levels 0 to 2, a player at level 0 skips level 1, which adds
  // nothing, and gets level 2 with an increase of 3. At the highest level the span is empty and
  // there is no gain.
  for (const VipRow& row : rows.subspan(level + 1)) {
    const int32_t increase = allowance(row) - allowance(rows[level]);
    if (increase > 0) return VipGain{row.vipLv, increase};
  }
  return std::nullopt;
}

void VipPrivilegeTipCtrl::SetCtrl() {
  Show(NextVipGain(EmVipPriVilege{int{vipPrivilege}}, RoleDataCenter::Info().vipLv));
}

// The early return guards the reads of `gain` below. During a store review the tip stays hidden
// even with a gain.
void VipPrivilegeTipCtrl::Show(const std::optional<VipGain>& gain) {
  SetShown(gain && !FunctionOpenMgr::Current().hideInReview);
  if (!gain) return;
  tipTextLabel->SetText(TextOf(tipTextTemplateID, gain->level, gain->increase));
  MakeTouchable(node());
}

// The sound comes first, so a tap is heard even if recharging isn't opened yet and no panel
// follows.
void VipPrivilegeTipCtrl::OnClick() {
  SoundClick(node(), kTapSound);
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Recharge)) {
    Open(panels::UIRechargePanel);
  }
}

}  // namespace game
