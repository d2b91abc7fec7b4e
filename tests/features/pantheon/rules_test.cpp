/*
 * Checks the rules for pantheon parts on small hand-made inputs and on the game's own tables.
 * Units builds the loose units that the rules take, and Codes turns a result back into part codes,
 * so that expectations are plain numbers. The glow and level-up tests read table rows instead, so
 * a change of those tables can break them.
 */
#include "features/pantheon/rules.h"
#include "support/game_test.h"

namespace game::pantheon {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PantheonRulesTest : public GameTest {
 protected:
  // Units of stacks, each as part code and count. The key of a stack is its code.
  static std::vector<PantheonPackPartsData> Units(std::vector<std::pair<int32_t, int32_t>> stacks) {
    // The second number of a unit runs on across the stacks, from 1: {101, 3} and {201, 1} give 1
    // to 4.
    std::vector<PantheonPackPartsData> units;
    for (const auto& [code, count] : stacks) {
      const auto part = MakeShared<PartNData>();
      part->partKey = part->partCode = code;
      for (int32_t i = 0; i < count; ++i) units.push_back({part, static_cast<int32_t>(units.size()) + 1});
    }
    return units;
  }
  static std::vector<int32_t> Codes(const std::vector<PantheonPackPartsData>& units) {
    std::vector<int32_t> codes;
    for (const auto& unit : units) codes.push_back(unit.partData->partCode);
    return codes;
  }
};

TEST_F(PantheonRulesTest, ChosenUnitsOfAStackAreSentTogether) {
  auto units = Units({{101, 3}, {201, 1}});
  // Two units of 101 remain, which have to become one entry with the number 2.
  units.erase(units.begin() + 1);
  std::vector<std::pair<int64_t, int32_t>> sent;
  const auto list = ResolveList(units);
  for (const auto& entry : *list) sent.emplace_back(entry->partKey, entry->num);
  EXPECT_THAT(sent, ElementsAre(std::pair(101, 2), std::pair(201, 1)));
  EXPECT_THAT(*ResolveList({}), IsEmpty());
}

TEST_F(PantheonRulesTest, AQuickFillTakesPlainPartsWhileThereIsRoom) {
  const auto offered = Units({{101, 1}, {301, 2}, {201, 3}});  // of the qualities 3, 4 and 2
  // The room includes what is already chosen: with 1 chosen and room for 3, two units are added.
  // The quality is an upper bound, so 3 admits 101 and 201 but not 301.
  const struct {
    int32_t quality;
    size_t chosen, room;
    std::vector<int32_t> added;
  } cases[] = {{3, 0, 10, {101, 201, 201, 201}},
               {3, 1, 3, {201, 201}},
               {2, 0, 10, {201, 201, 201}},
               {1, 0, 10, {}},
               {6, 2, 2, {}}};
  for (const auto& [quality, chosen, room, added] : cases) {
    const std::vector taken(offered.begin(), offered.begin() + static_cast<ptrdiff_t>(chosen));
    EXPECT_EQ(Codes(QuickFill(offered, taken, quality, room)), added) << quality << " " << room;
  }
}

TEST_F(PantheonRulesTest, EveryPartGlows) {
  for (const auto& part : statuePartsTemplateVODataCenter::All()) {
    const int32_t glow = GlowOf(part.quality);
    EXPECT_NE(PantheonDataCenter::GetQualityEffectName(glow), "") << part.id;
    EXPECT_NE(PantheonDataCenter::GetDoubleQualityEffectName(glow)[0], "") << part.id;
  }
}

TEST_F(PantheonRulesTest, ALevelUpNamesWhatItHasOpened) {
  const auto statue = statueTemplateVODataCenter::GetTemplateVO(1, true);  // with effects at 3 and 6
  // The old level is excluded and the new one included: 2 to 3 opens one effect, 3 to 4 none, 2 to
  // 6 both.
  const std::tuple<int32_t, int32_t, size_t> cases[] = {
      {1, 2, 0}, {2, 3, 1}, {3, 4, 0}, {2, 6, 2}, {6, 7, 0}};
  for (const auto& [from, to, opened] : cases)
    EXPECT_EQ(OpenedEffects(*statue, from, to).size(), opened) << to;
  EXPECT_EQ(SkillEffectsAt(*statue, 3).size(), 2u);
}

}  // namespace
}  // namespace game::pantheon
