#include "data/heroes/hero_order.h"
#include "features/heroes/awakening_rules.h"
#include "features/heroes/rules.h"
#include "support/game_test.h"
#include "tables/rows/skills.h"
#include "widgets/heroes/skill_show_item.h"

namespace game::heroes {
namespace {

class HeroRulesTest : public GameTest {
 protected:
  static Shared<HeroData> Hero(int64_t key, int32_t id, int32_t level, int64_t power = 0,
                               bool trial = false) {
    const auto record = MakeShared<HeroAttributeBean>();
    record->key = record->getTime = key;
    record->heroId = id;
    record->lv = level;
    record->fightPower = power;
    record->isTrial = trial;
    return MakeShared<HeroData>(record);
  }
};

TEST_F(HeroRulesTest, TrialHeroesLeadEveryOrder) {
  using enum HeroListSortType;
  const std::pair<HeroListSortType, std::vector<int64_t>> cases[] = {{SortByPower, {1, 3, 2, 4}},
                                                                     {SortByLevel, {1, 2, 4, 3}},
                                                                     {SortByStar, {1, 4, 3, 2}},
                                                                     {SortByTime, {1, 4, 3, 2}}};
  for (const auto& [order, expected] : cases) {
    HeroList heroes = {Hero(2, 10061, 9, 50), Hero(1, 10061, 1, 1, true), Hero(3, 10023, 2, 50),
                       Hero(4, 10015, 5, 20)};
    SortForList(heroes, order);
    std::vector<int64_t> keys;
    for (const auto& hero : heroes) keys.push_back(hero->Key());
    EXPECT_EQ(keys, expected);
  }
}

TEST_F(HeroRulesTest, OnlyTheCapOfItsOwnStarStopsAHero) {
  const std::tuple<int32_t, int32_t, LevelStep::Kind> cases[] = {{10024, 19, LevelStep::kPlain},
                                                                 {10024, 20, LevelStep::kAdvance},
                                                                 {10024, 30, LevelStep::kPlain},
                                                                 {10024, 60, LevelStep::kAtCap},
                                                                 {10061, 20, LevelStep::kAtCap}};
  for (const auto& [id, level, kind] : cases)
    EXPECT_EQ(NextLevelStep(*Hero(1, id, level)).kind, kind) << level;
}

TEST_F(HeroRulesTest, TheFirstLockedLevelOfASkillHasTheHint) {
  const SkillUpTemplateVO row = {.SkillUpLevel = "10,20,30",
                                 .LevelDescribeLock = 3,
                                 .LevelDescribe2 = "a",
                                 .LevelDescribe3 = "b",
                                 .LevelDescribe4 = "c",
                                 .LevelDescribe5 = "d"};
  using Lines = std::vector<SkillLevelLine>;
  EXPECT_EQ(SkillLevelLines(row, 1, true, 21), (Lines{{2, "a", true}, {3, "b", false, 21}, {4, "c"}}));
  EXPECT_EQ(SkillLevelLines(row, 1, true, 20), (Lines{{2, "a", false, 21}, {3, "b"}, {4, "c"}}));
  EXPECT_EQ(SkillLevelLines(row, 1, false, 99), (Lines{{2, "a"}, {3, "b"}, {4, "c"}}));
  EXPECT_EQ(WithoutBrackets("[ff0000]Burns[-] for [two] turns ["), "Burns for  turns [");
}

TEST_F(HeroRulesTest, AnAwakeningTakesEachHeroOnce) {
  const int32_t forbidden[] = {10093};
  const std::tuple<int32_t, int32_t, std::string_view, size_t> taps[] = {
      {11, 10093, "hero_Awakening_ConfigHeroHave", 0},
      {11, 10023, "", 1},
      {10, 1002300, "hero_Awakening_ConfigHeroHave", 1},
      {10, 1001500, "hero_Awakening_DebrisNotEnough", 1},
      {8, 114, "", 2},
      {11, 10153, "hero_Awakening_ChooseFullTip", 2},
      {11, 10023, "", 1}};
  AwakenChoices chosen;
  for (const auto& [kind, id, refusal, count] : taps) {
    EXPECT_EQ(ToggleAwakenChoice(chosen, *MakeEntry(kind, id), 2, forbidden), refusal) << id;
    EXPECT_EQ(chosen.size(), count) << id;
  }
}

}  // namespace
}  // namespace game::heroes
