#pragma once

#include <string>
#include <vector>

#include "data/heroes/hero_data.h"

namespace game {
enum class EItemType : int32_t;
}

namespace game::heroes {

enum class GearKind { Equipment, Ornament, Artifact };
// Of a place on the hero, from 1: four for equipment, two for ornaments and one for the artifact.
GearKind KindOfPosition(int32_t position);

struct GearLine {
  int32_t attribute = 0;  // an EmHeroAttributes
  std::string value;
};

// A piece of equipment, an ornament or an artifact that a hero may put on, as the chooser shows it.
struct GearChoice : Record {
  Shared<Record> entry;  // its store's record
  int64_t key = 0, wearer = 0;
  EItemType item_type = {};
  int32_t id = 0, grade = 0, level = 0, refine_level = 0;
  std::string_view name, about;  // text keys
  bool in_fate = false;          // one of the bonds that tables call fates needs it on this hero
  std::vector<GearLine> lines, refine_lines;
};

// The hero's own piece first, then those of his bonds, those that others wear, and the best.
std::vector<Shared<GearChoice>> GearChoicesOf(const HeroData& hero, int32_t position);

}  // namespace game::heroes
