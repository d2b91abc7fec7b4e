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

// Whether the bag holds something better to wear. Artifacts don't count.
bool HasBetterGear(const Shared<HeroData>& hero);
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

// Goes out as soon as nothing is left to improve. A player who put it out by looking sees it again after
// ResetShowMainCityRP, or when there is something new after that.
void CheckMainCityHeroRP();
void ResetShowMainCityRP();

// Lights the bag if a stack becomes compoundable. Runs before the new counts are stored.
void CheckNewHeroCanCompositeRP(const GC_Update_HeroFragment_Info_Msg& msg);

bool IsOnPveFormation(const HeroData& hero);

// Slots count from 1; entry 0 is unused.
enum SlotState : int32_t { kSlotEmpty, kSlotCanTakeHero, kSlotOccupied, kSlotLocked };
std::vector<int32_t> SlotStates(std::span<const Shared<ArenaEmbattleInfo>> formation, int32_t slots,
                                int32_t unlocked, int32_t heroes);

}  // namespace HeroDots
}  // namespace game
