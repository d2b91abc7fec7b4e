#pragma once

#include <vector>

#include "battle/replay/record.h"
#include "battle/sim/effects/animation.h"
#include "engine/base/math.h"

namespace game {
struct HeroTemplateVO;
}

namespace game::replay {

// A buff that is in force.
struct Buff {
  int32_t id = 0, stacks = 0;
};

// A hero of a line-up: how he fares, and how he stands on the stage.
struct Fighter {
  Fighter(Place place, const HeroEntry& entry);

  enum class Stance : uint8_t {
    Hidden,    // has not entered, or belongs to the second team
    Bench,     // waits on his post
    Duelling,  // his side's hero of the duel
    Helping,   // steps in for a round
    Gone       // his duels are over
  };

  Place place;
  HeroEntry entry;
  Ptr<const HeroTemplateVO> row;  // null for an unknown hero, who fights unseen

  int64_t hp = 0, maxHp = 0, originHp = 0;  // originHp: the most at the duel's start
  int64_t shield = 0, maxShield = 0;
  int32_t mp = 0;           // of the constant mpMax
  std::vector<Buff> buffs;  // in the order in which they came; a buff may be there twice
  bool isInvincible = false, isFallen = false;
  int32_t kills = 0;        // duels won in a row
  int32_t attackIndex = 0;  // the next of his attacks

  Stance stance = Stance::Hidden;
  Vec3 home, position;
  int32_t model = 0;
  float height = 0;
  int32_t idle_effect = 0;  // surrounds him for as long as he stands
  battle::AnimationController anim;

  bool IsShown() const { return stance != Stance::Hidden && stance != Stance::Gone; }
  Ptr<Buff> FindBuff(int32_t id);

  // Applies a part of an outcome, whose whole loss the shield absorbs first. Hit points stay within 0, or 1
  // while invincible, and their maximum.
  struct Loss {
    int64_t hp = 0, shield = 0;  // negative
  };
  Loss Take(int64_t damage, int64_t cure, int64_t shieldDamage);
};

// A pet belongs to its side, not to a hero. It opens the fight and is never hit.
struct Pet {
  int32_t id = 0, model = 0;  // 0: none
  Vec3 position{};
  bool isShown = false;
  battle::AnimationController anim{};
};

}  // namespace game::replay
