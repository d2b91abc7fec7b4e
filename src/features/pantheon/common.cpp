/*
 * Builds the texts and fills the widgets that several pantheon screens use alike. The list
 * builders put each entry through one line format, grey while it is not in force, and take off the
 * final line break at the end. The widget helpers fit a list of any length to a fixed set of
 * widgets, hiding those left over.
 */
#include "features/pantheon/common.h"

#include <algorithm>

#include "data/items/quality.h"
#include "engine/scene/node.h"
#include "widgets/effects/named_effect.h"
#include "widgets/items/item_marks.h"

// What the screens of the pantheon share.
namespace game::pantheon {
namespace {

// Opens a colour that Line closes again with "[-]", so the grey does not run into the next line.
constexpr std::string_view kLocked = "[8F7D6F]";

std::string Line(std::string_view text, bool in_force) {
  return Join(in_force ? "" : kLocked, "• ", text, in_force ? "" : "[-]", "\n");
}

// Each Line ends in a break, which would leave an empty row below the list. With no lines there is
// nothing to take off, and pop_back on an empty string is undefined.
std::string WithoutLastBreak(std::string lines) {
  if (!lines.empty()) lines.pop_back();
  return lines;
}

}  // namespace

std::string EffectLines(const std::vector<std::string>& keys, const statueTemplateVO& statue) {
  std::string lines;
  for (std::string_view key : keys) {
    const bool locked = key.starts_with(PantheonStatue::kLockedSkill);
    // The mark must go before the key is used: both the search in extraSkillKey and the text
    // lookup need the bare key.
    if (locked) key.remove_prefix(PantheonStatue::kLockedSkill.size());
    const auto place =
        static_cast<size_t>(std::ranges::find(statue.extraSkillKey, key) - statue.extraSkillKey.begin());
    // A key that is not found gives a place equal to the size of extraSkillKey, which this check
    // turns away. The smaller size counts because the two lists are read side by side: with three
    // keys and two levels, the third key is shown without a level.
    const bool has_level = locked && place < std::min(statue.extraSkillKey.size(), statue.extraLv.size());
    const std::string effect = TextOf(key);
    lines += Line(has_level ? TextOf("statueTips58", effect, statue.extraLv[place]) : effect, !locked);
  }
  return WithoutLastBreak(std::move(lines));
}

std::string FurtherEffectLines(const PantheonStatue& statue) {
  auto keys = statue.wholeSkillEffs();
  // The first key belongs to the skill itself, which the screen describes elsewhere, so it is
  // dropped only when the statue has a skill at this level.
  if (SkillAt(statue.Id(), statue.servStatueData()->statueLv)) keys.erase(keys.begin());
  return EffectLines(keys, *statue.statueTmpl);
}

std::string ExtraLines(const std::vector<PartUpLvAppendAttrBlock>& blocks) {
  std::string lines;
  for (const PartUpLvAppendAttrBlock& block : blocks) {
    const std::string gain = block.ToString("{1} +{2}");
    lines += Line(block.isOpen ? gain : TextOf("statueTips58", gain, block.openLv), block.isOpen);
  }
  return WithoutLastBreak(std::move(lines));
}

void ShowChanges(const Node& lines, const std::vector<PartUpLvBaseAttrBlock>& changes) {
  size_t i = 0;
  for (AttributeLine* line : lines.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    line->SetShown(i < changes.size());
    // Here i stops at the number of changes, so the remaining lines are hidden and left unfilled.
    // With 2 changes and 4 lines, the first two are filled; changes beyond the number of lines are
    // not shown.
    if (i == changes.size()) continue;
    const PartUpLvBaseAttrBlock& change = changes[i++];
    line->Show(change.Name(), change.ValueText(change.propertyValue),
               change.nextLvValue == -1 ? "" : change.ValueText(change.nextLvValue),
               MUtils::GetAttrIconID(EmHeroAttributes{change.propertyType}));
  }
}

void ShowCosts(const std::vector<Amount>& costs, PriceCtrl& first, PriceCtrl& second) {
  first.SetShown(!costs.empty());
  second.SetShown(costs.size() > 1);
  // The sizes are checked again because hiding a price does not make costs[0] or costs[1] exist. A
  // third cost is ignored.
  if (!costs.empty()) first.Show(costs[0]);
  if (costs.size() > 1) second.Show(costs[1]);
}

void ShowSource(const std::vector<Amount>& costs, size_t index) {
  if (index < costs.size()) Cost(costs[index]).ShowOrigin();
}

Routine PlayUndisturbed(Ref<UIParticleEffect> effect, float seconds) {
  // Held until the routine ends, which is after the wait; touches count again from then on.
  const BlockToken block = BlockTouches();
  effect->Play(seconds, {});
  co_await RealSeconds(seconds);
}

std::string PartTitle(const statuePartsTemplateVO& part, int32_t level) {
  return MUtils::Colored(MUtils::GetItemQualityColor(part.quality),
                         Join(TextOf(part.nameKey), "  ", TextOf("Level_Short", level)));
}

}  // namespace game::pantheon
