/*
 * Turns the reason why a command was refused into the key of the text shown to the player.
 */
#include "battle/sim/commands.h"

namespace game::battle {

std::string_view TextKeyOf(Refusal refusal) {
  using enum Refusal;
  // Has no default on purpose of the check it allows: compilers can warn when an enumerator is
  // added without a key. The keys follow no common pattern, so each has to be written out.
  switch (refusal) {
    case None: return "";
    case NotBegun: return "Battle_NotBegun";
    case Over: return "Battle_Over";
    case ScreenEffect: return "Battle_OtherCasts";
    // Shares its text with a locked post; the player is not told the two apart.
    case NoSuchPost:
    case PostLocked: return "Battle_PostLocked";
    case NoSuchHero: return "Battle_NoSuchHero";
    case HeroOnPost: return "battle_hero_already_sendin";
    case HeroLimit: return "hero_battle_limit01";
    case HeroCoolingDown: return "heroCDtips";
    case NotEnoughRes: return "hero_no_enough_resource";
    case PostEmpty: return "Battle_PostEmpty";
    case NoHeroOnPosts: return "NoneHeroONTower";
    case AlreadyLevelledUp: return "battle_cannot_levelup_tip";
    case LevelUpBanned: return "Battle_LevelUpBanned";
    case HeroDead: return "ManAlreadyDead";
    case NotMelee: return "Battle_NotMelee";
    case OutOfReach: return "Battle_Error3";
    case NoPath: return "Battle_Error2";
    case NoSkill: return "Battle_NoSkill";
    case SkillCoolingDown: return "Battle_SkillCoolingDown";
    case NotEnoughMana: return "Battle_NotEnoughMana";
    case CannotCast: return "Battle_CannotCast";
    case NoTarget: return "Battle_NoTarget";
    case SummonOffRoad: return "Battle_Error1";
    case NoWaveWaiting: return "Battle_NoWaveWaiting";
    case NotReady: return "LevelObjClickTips";
  }
  // Reached only by a number that is no enumerator, which gets the same empty key as None.
  return "";
}

}  // namespace game::battle
