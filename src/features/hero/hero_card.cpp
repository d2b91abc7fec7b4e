/*
 * Works out a hero's names, strength, habits and power from its class, quality, level and stars.
 * The tables are indexed by the enum values, so their rows must keep the order of HeroClass and
 * HeroQuality.
 */
#include "features/hero/public/hero_card.h"

#include "engine/base/math.h"

namespace game {
namespace {

constexpr std::string_view kClasses[] = {"might", "arcane", "hunt", "ward", "care"};
constexpr std::string_view kQualities[] = {"white", "green", "blue", "purple", "orange", "red"};
constexpr double kWorth[] = {0.55, 0.65, 0.75, 0.87, 1, 1.15};  // of a quality
constexpr HeroHabits kHabits[] = {
    {1.1f, 12, 60}, {1.25f, 18, 240}, {1.6f, 25, 300}, {0.9f, 8, 60}, {1.2f, 10, 220}};

// At first, for each level, and for each of its squares.
struct Growth {
  double start, level, square;
  int64_t At(double at_level, double worth) const {
    // Worth scales the start as well as the growth. Attack at level 10 with a worth of 1 is 50 +
    // 10 * (14.76 + 2.447) = 222.07, stored as 222.
    return TruncTo<int64_t>((start + at_level * (level + at_level * square)) * worth);
  }
};
constexpr Growth kAttack = {50, 14.76, 0.2447};
constexpr Growth kHealth = {600, 249.66, 2.846};
constexpr Growth kDefence = {20, 5.75, 0.0554};

}  // namespace

std::string_view NameOf(HeroClass kind) { return kClasses[static_cast<size_t>(kind)]; }
std::string_view NameOf(HeroQuality quality) { return kQualities[static_cast<size_t>(quality)]; }

HeroStrength HeroCard::StrengthAt(int32_t at_level) const {
  const double worth = kWorth[static_cast<size_t>(quality)];
  return {kAttack.At(at_level, worth), kHealth.At(at_level, worth), kDefence.At(at_level, worth)};
}

const HeroHabits& HeroCard::Habits() const { return kHabits[static_cast<size_t>(kind)]; }

int64_t HeroCard::Power() const {
  const HeroStrength now = StrengthAt(level);
  // Health is multiplied before it is divided, so less is lost to rounding: 605 adds 181, not 180.
  return 4 * now.attack + now.health * 3 / 10 + 5 * now.defence + 13 * stars;
}

}  // namespace game
