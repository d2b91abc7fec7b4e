#pragma once

#include "battle/replay/record.h"
#include "battle/sim/effects/effect_types.h"

namespace game::replay {

inline constexpr int32_t kPet = -1;  // as the index of a place: the side's pet

// What there is to show or hear. The comments name the fields of Event that a kind fills; `who` is a hero.
enum class EventKind : uint8_t {
  // The course of the replay.
  LineUpsShown,  // every hero of the first teams has appeared
  FightBegan,    // the entrance is over
  DuelBegan,     // id: from 0
  RoundBegan,    // who: acts, id: the round's number
  KillCombo,     // who: the duel's winner, value: the duels that he has won
  Ended,

  // What happens to the heroes.
  Damage,         // who, other: dealt it, id: AttackType bits, value: lost hit points, shield: lost shield
  Cure,           // who, value
  Dodge,          // who
  SkillCast,      // who, id: skill, value: 1 when it fails, shield: 1 when its name stays hidden
  StatueSkill,    // who, id: skill, value: the effect row's screenType, shield: milliseconds that it shows
  SkillTotal,     // who: the caster, value: the damage of all its hits
  BuffAdded,      // who, id: buff, value: its stacks
  BuffChanged,    // the same
  BuffRemoved,    // who, id: buff
  BuffTriggered,  // who, id: buff; a protection takes effect
  Fallen,         // who
  Reborn,         // who
  HpCorrected,    // who, value: our count, shield: the server's

  // Looks and sounds.
  Effect,       // who, id: effect row, value: EffectPlayType
  Shot,         // who, other: the target, id: effect row, value: milliseconds of its flight
  Sound,        // id
  CameraShake,  // id: the PvpShowTemplateVO that describes it; 0: the short one of a plain skill hit
  SceneEffect,  // who.side, id: effect row; the weather of a statue
};

struct Event {
  EventKind kind{};
  Place who{}, other{};
  int32_t id = 0;
  int64_t value = 0, shield = 0;
};

inline Event EffectOn(Place who, int32_t effect,
                      battle::EffectPlayType role = battle::EffectPlayType::RELEASE) {
  return {EventKind::Effect, who, who, effect, static_cast<int64_t>(role)};
}

}  // namespace game::replay
