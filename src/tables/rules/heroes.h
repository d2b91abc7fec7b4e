#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/shared.h"
#include "tables/groups.h"

namespace game {

enum class EmGrowUpNewStarOpenType : int32_t;
struct HeroRetrieveTemplateVO;
struct HeroTemplateVO;
struct heroLimitTemplateVO;

// A star code is the number of stars times 10000. The fragment of a hero has a hundred times its id.
constexpr int32_t kStar = 10000;
constexpr int32_t FragmentOf(int32_t hero) { return hero * 100; }
constexpr int32_t HeroOfFragment(int32_t fragment) { return fragment / 100; }

// A hero's type is two digits: the way it fights and, last, its class.
constexpr int32_t HeroClassOf(int32_t hero_type) { return hero_type % 10; }
constexpr bool IsPhysical(int32_t hero_type) { return hero_type / 10 % 2 == 1; }

// `KXattack` counts in the campaign's battles, `attack` in duels.
struct HeroAttributes {
  int32_t hp = 0, KXattack = 0, attack = 0, armor = 0, magicResistance = 0, hit = 0, dodge = 0, crit = 0,
          tenacity = 0, block = 0, rudov = 0, critDamage = 0;
};
// The hero's own values at a level and star; all 0 for an unknown hero.
HeroAttributes AttributesOf(int32_t hero, int32_t star, int32_t level);

// What a star opens, and the value that comes with it (0 where there is none).
bool StarOpens(int32_t star, EmGrowUpNewStarOpenType type);
int32_t ValueOfStar(int32_t star, EmGrowUpNewStarOpenType type);

// How many levels and advances a hero of this star can reach.
int32_t MostLevels(int32_t star);
int32_t MostAdvances(int32_t star);
// The limit that a hero of this level and star is heading for; the order of the rows decides.
Ptr<const heroLimitTemplateVO> NextLimit(int32_t level, int32_t star);

// A line holds the star forms of one hero. Awakening leads from line to line.
Ptr<const HeroTemplateVO> FormAtStar(int32_t first_form, int32_t star);
std::vector<int32_t> AwakeningList(int32_t hero);  // the first forms of the lines
int32_t FragmentOfLine(int32_t hero);              // 0 for none

// What the levels below this one cost: materials and silver, summed by kind and id.
std::vector<Reward> LevelCosts(int32_t level);

// What a hero gives back when it is reborn; null: this one cannot be.
Ptr<const HeroRetrieveTemplateVO> RebirthOf(const HeroTemplateVO& hero);
std::vector<Reward> RebirthReturns(const HeroTemplateVO& hero, const HeroRetrieveTemplateVO& rebirth);

// The purchases of bag space that make up this many places; the next one is priced by the row after it.
int32_t BagPurchases(int32_t places);

}  // namespace game
