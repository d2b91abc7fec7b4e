/*
 * Looks up the buff of a single-entry group; an empty group also gives null.
 */
#include "tables/rules/modifiers.h"

#include "tables/rows/battle.h"

namespace game {

Ptr<const BuffTemplateVO> OnlyEffectOf(std::span<const int32_t> group) {
  return group.size() == 1 ? BuffTemplateVODataCenter::GetTemplateVO(group.front(), true) : nullptr;
}

}  // namespace game
