#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "data/heroes/hero_data.h"

namespace game {

struct ArenaEmbattleInfo;

// The dots of heroes and formations. Stores pass these checks to TouchDots. Heroes travel in a payload as
// Shared<List<Value>>, slots as Shared<List<int32_t>>.
namespace HeroDots {

// Whether the player has something better for the hero to wear, of any kind that one tap puts on.
bool HasBetterGear(const HeroData& hero);
// What is finer but would make the hero weaker counts no more until it is improved, or his own gear gets
// worse.
void LeaveInBag(const HeroData& hero);
// For each position 1 to 6: [1, heroes for whom the bag holds something better, position], or empty. Also
// checks FormationHeroHasBetterEquip, which is published as those below.
void HeroHasStrongEquip();

// For each slot of the arena formation [0/1], and under the plain key [any, slots].
void FormationHeroCouldStrength();
void FormationHeroCouldUpGrade();
void FormationHeroCouldAdvance();
void FormationHeroCouldAwaken();
void FormationCouldSendHero();

void CheckPveHeroCanLevelUp();
void CheckPveHeroCanStepUp();
void PvpHaveStrongHero();  // [0/1, the strongest heroes]

// Whether this hero has dots at all: only those who fight or defend do.
bool HasDots(const HeroData& hero);
// What could be done for the hero now, by the tabs of his page.
struct TabDots {
  bool level = false, gear = false, star = false;
  bool Any() const { return level || gear || star; }
};
TabDots DotsOf(const Shared<HeroData>& hero);
void CheckMainCityHeroRP();  // the city's heroes button, while any hero has a dot

// Whether he is one of those whom the server sends into the campaign's fights, or into duels.
bool IsOnPveFormation(const HeroData& hero);
bool IsOnPvpFormation(const HeroData& hero);

// Slots count from 1; entry 0 is unused.
enum SlotState : int32_t { kSlotEmpty, kSlotCanTakeHero, kSlotOccupied, kSlotLocked };
std::vector<int32_t> SlotStates(std::span<const Shared<ArenaEmbattleInfo>> formation, int32_t slots,
                                int32_t unlocked, int32_t heroes);

}  // namespace HeroDots
}  // namespace game
