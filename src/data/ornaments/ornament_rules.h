#pragma once

#include <string>
#include <vector>

#include "data/ornaments/ornament.h"

namespace game {
struct RefineTemplateVO;
}

// What the numbers of ornaments mean to the player.
namespace game::ornaments {

inline constexpr size_t kMaxMaterials = 5;

// An attribute as a screen shows it.
struct AttributeText {
  std::string_view key;
  std::string now;
  std::string next;  // empty without a change

  bool operator==(const AttributeText&) const = default;
};
using AttributeTexts = std::vector<AttributeText>;  // three at most

// The values at a level, and what some levels more add to them.
AttributeTexts ValuesAt(const OrnamentsTemplateVO& row, int32_t level, int32_t gained_levels = 0);
AttributeTexts GrowthOf(const OrnamentsTemplateVO& row);
AttributeTexts RefinedAt(const OrnamentsTemplateVO& row, int32_t refined);
// With the values of the next level, as long as there is one.
AttributeTexts RefiningFrom(const OrnamentsTemplateVO& row, int32_t refined);

int32_t ReachableLevel(int32_t grade, int32_t role_level);

// What becomes of an ornament that gets so much experience. Beyond the level that is reachable it keeps the
// rest for later.
struct Growth {
  int32_t level = 0;
  int64_t experience = 0;  // what it has and gets, towards the level after its present one
  int32_t needed = 0;      // for that level; 0 at the end
};
Growth GrowthAfter(const OrnamentsInfo& ornament, int32_t grade, int64_t gained, int32_t reachable);

// Whether it is only fed to another after a question.
bool IsPrecious(const OrnamentDataInfo& ornament);
// The materials that are chosen without the player: experience ornaments before the others.
OrnamentList MaterialsFor(int64_t key);

int32_t RefineCap(int32_t grade);
struct Refining {
  int32_t unlocked = 0;              // the highest level that the role's level allows now
  int32_t role_level = 0;            // which the next level needs, if that is what is missing
  Ptr<const RefineTemplateVO> step;  // null at the cap
};
Refining RefiningOf(int32_t grade, int32_t refined, int32_t role_level);
// As how many experience ornaments its levels come back when it is renewed. What makes no whole one stays in
// it.
int64_t PearlsIn(const OrnamentDataInfo& ornament);
// The copies that refining may use up.
int32_t SpareCopies(const OrnamentDataInfo& ornament);

std::vector<int32_t> PiecesOf(const OrnamentsTemplateVO& ornament);  // the ids of those that make one
// How many ornaments the pieces suffice for.
int32_t CompleteSets(const OrnamentsTemplateVO& ornament);
std::string_view ChanceKey(int32_t chance);  // of winning a piece, out of 10000

}  // namespace game::ornaments
