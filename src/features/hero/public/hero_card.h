#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/shared.h"

namespace game {

enum class HeroClass { Might, Arcane, Hunt, Ward, Care };
enum class HeroQuality { White, Green, Blue, Purple, Orange, Red };

// The ends of images' names, as in "marks/class_might" and "ui/quality_orange".
std::string_view NameOf(HeroClass kind);
std::string_view NameOf(HeroQuality quality);

// What grows with the level.
struct HeroStrength {
  int64_t attack, health, defence;
};
// What comes with the class.
struct HeroHabits {
  float speed;       // blows a second
  int32_t critical;  // percent
  int32_t reach;
};

// One hero of the player, as the screens show it.
struct HeroCard : Record {
  std::string name;
  std::string figure;  // the doll, such as "wizard"
  HeroClass kind = HeroClass::Might;
  HeroQuality quality = HeroQuality::White;
  int32_t level = 1;
  int32_t stars = 1;
  bool news = false;  // there is something to do for it

  static constexpr int32_t kMaxStars = 6;
  int32_t MostLevel() const { return 10 * (stars + 1); }
  HeroStrength StrengthAt(int32_t at_level) const;
  const HeroHabits& Habits() const;
  int64_t Power() const;

  int64_t UpgradeGold() const { return 250 * level + 650; }
  int64_t UpgradeBooks() const { return level / 4 + 1; }
};

}  // namespace game
