#pragma once

#include "features/pantheon/rules.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"
#include "widgets/texts/attribute_line.h"

// What the pantheon's screens share. The pantheon holds statues, which are put together from parts and
// strengthen the player's heroes.
namespace game::pantheon {

// Skill effects of a statue as a list of lines. Those that are not in force are grey and tell which level
// brings them.
std::string EffectLines(const std::vector<std::string>& keys, const statueTemplateVO& statue);
std::string FurtherEffectLines(const PantheonStatue& statue);  // without its skill's own description
// Attributes as such a list, with the levels that open them.
std::string ExtraLines(const std::vector<PartUpLvAppendAttrBlock>& blocks);

// Fills the attribute lines below a node; a next value of -1 is left out, as are the lines that are too many.
void ShowChanges(const Node& lines, const std::vector<PartUpLvBaseAttrBlock>& changes);

// What the next level takes: one thing or two.
void ShowCosts(const std::vector<Amount>& costs, PriceCtrl& first, PriceCtrl& second);
void ShowSource(const std::vector<Amount>& costs, size_t index);

// Plays an effect for so many seconds, in which no touch counts.
Routine PlayUndisturbed(Ref<UIParticleEffect> effect, float seconds);

std::string PartTitle(const statuePartsTemplateVO& part, int32_t level);

}  // namespace game::pantheon
