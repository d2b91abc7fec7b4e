#pragma once

#include <cstdint>
#include <string_view>

#include "battle/sim/handle.h"
#include "engine/base/math.h"

namespace game::battle {

// The comments name the fields of Command that a kind reads.
enum class CommandKind : uint8_t {
  SendHero,      // post, hero; replaces the hero who stands there
  AutoSendHero,  // the same for a scripted placement: ignores locks and limits, and is not remembered
  SellHero,      // post
  LevelUpHero,   // post
  MoveGuard,     // post, point
  CastSkill,     // post, point, dragged
  CastSkillDir,  // post, point: a direction, dragged
  StartFight,
  CallNextWave,  // point: where the reward is shown
  ClickActor,    // actor: a box, an interactive object or an end point
  AutoStart,     // the tutorial starts its fight without the button
  Restart,
  Leave,
};

// An order of the player, or of a script in his place.
struct Command {
  CommandKind kind{};
  int32_t post = 0;  // its id
  int32_t hero = 0;  // an index of BattleSetup::heroes
  ActorId actor = 0;
  Vec3 point{};
  bool dragged = true;
};

// An order as a replay of the battle needs it.
struct TimedCommand {
  int32_t tick = 0;  // given after this many ticks
  Command command;
};

// Why a command is not carried out.
enum class Refusal : int32_t {
  None,
  NotBegun,
  Over,
  NoSuchPost,
  PostLocked,
  NoSuchHero,
  HeroOnPost,
  HeroLimit,
  HeroCoolingDown,
  NotEnoughRes,
  PostEmpty,
  NoHeroOnPosts,
  AlreadyLevelledUp,
  LevelUpBanned,
  HeroDead,
  NotMelee,
  OutOfReach,
  NoPath,
  NoSkill,
  SkillCoolingDown,
  NotEnoughMana,
  CannotCast,  // silenced, dizzy, confused, tempted or invisible
  ScreenEffect,
  NoTarget,
  SummonOffRoad,
  NoWaveWaiting,
  NotReady,
};

// The key of the text that tells the player.
std::string_view TextKeyOf(Refusal refusal);

}  // namespace game::battle
