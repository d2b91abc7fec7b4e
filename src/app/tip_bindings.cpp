/*
 * Gives scripts a "BattleTipsMgr" module whose functions put numbers and words over points of the
 * fight. Each binding picks a tip type and ends in a call on TipScreen through its ScreenSlot,
 * mostly by way of Show.
 */
#include "battle/view/battle_tips.h"
#include "scripting/binding.h"
#include "shell/screen_slot.h"

// The tips of a fight, for scripts. Points are those of its scene.
namespace game {
namespace {

using Tip = battle::battleTipsType;
using battle::TipScreen;
using scripting::BoundModule;

// The value stays 0 for tips that have no number, such as a dodge.
void Show(Tip type, Vec3 point, int64_t value = 0) {
  ScreenSlot<TipScreen>::Call(&TipScreen::ShowTip, type, point, value);
}

// What a shield has taken stands beside the damage.
template <Tip kType>
constexpr auto kShowHit = [](Vec3 point, int64_t damage, int64_t shield) {
  // A hit of 0 without a shield still shows its 0. Damage 30 with shield 20 shows both tips,
  // damage 0 with shield 20 only the shield's.
  if (damage != 0 || shield == 0) Show(kType, point, damage);
  if (shield != 0) Show(Tip::Shield, point, shield);
};

// HideRebornTime finds its tip by the type Grave and the point, so scripts have to pass the point
// they gave to ShowRebornTime.
const BoundModule kTips(
    "BattleTipsMgr",
    {{"ShowDamage", kShowHit<Tip::Damage>},
     {"ShowDamageSkill", kShowHit<Tip::Damage>},
     {"ShowCrit", kShowHit<Tip::Crit>},
     {"ShowCritSkill", [](Vec3 point, int64_t damage) { Show(Tip::Crit, point, damage); }},
     {"ShowParry", kShowHit<Tip::Block>},
     {"ShowParrySkill", [](Vec3 point, int64_t damage, bool) { Show(Tip::Block, point, damage); }},
     {"ShowCritAndBlock", kShowHit<Tip::BlockedCrit>},
     {"ShowCure", [](Vec3 point, int64_t amount) { Show(Tip::Cure, point, amount); }},
     {"ShowDodge", [](Vec3 point) { Show(Tip::Dodge, point); }},
     {"ShowCastInterrupt", [](Vec3 point) { Show(Tip::CastInterrupt, point); }},
     {"ShowResource", [](Vec3 point, int64_t value) { Show(Tip::Res, point, value); }},
     {"ShowScore", [](Vec3 point, int64_t value) { Show(Tip::Score, point, value); }},
     {"ShowDeadWord", [](Vec3 point) { ScreenSlot<TipScreen>::Call(&TipScreen::ShowDeadWord, point); }},
     {"ShowRebornTime", [](Vec3 point, int64_t seconds) { Show(Tip::Grave, point, seconds); }},
     {"HideRebornTime",
      [](Vec3 point) { ScreenSlot<TipScreen>::Call(&TipScreen::HideTip, Tip::Grave, point); }}});

}  // namespace
}  // namespace game
