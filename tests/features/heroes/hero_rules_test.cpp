/*
 * Tries the rules about heroes directly on small records and table rows made up for the purpose,
 * without a panel. Most tests run through a table of cases, with the input and the expected
 * outcome side by side. They cover the order of lists, the next step of a level, the lines of a
 * skill and the choice of materials for an awakening.
 */
#include "data/heroes/hero_order.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/heroes/awakening_rules.h"
#include "features/heroes/rules.h"
#include "support/game_test.h"
#include "tables/rows/skills.h"
#include "widgets/heroes/skill_show_item.h"

namespace game::heroes {
namespace {

// Heroes of the content; the name ends with their stars.
constexpr int32_t kPip1 = 10061, kBjarni3 = 10023, kBjarni4 = 10024, kAldous5 = 10015;

class HeroRulesTest : public GameTest {
 protected:
  // The time of getting is set to the key, so that sorting by time can be read off the keys.
  // Parameters left out make a hero without power who is not on trial.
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
  // Hero 1 is on trial and comes first although his level and power are the lowest. By power, 2
  // and 3 are equal at 50, and 3 leads with more stars in spite of the lower level. By level the
  // rest go 9, 5, 2, by stars 5, 3, 1, and by time the latest comes first.
  const std::pair<HeroListSortType, std::vector<int64_t>> cases[] = {{SortByPower, {1, 3, 2, 4}},
                                                                     {SortByLevel, {1, 2, 4, 3}},
                                                                     {SortByStar, {1, 4, 3, 2}},
                                                                     {SortByTime, {1, 4, 3, 2}}};
  for (const auto& [order, expected] : cases) {
    HeroList heroes = {Hero(2, kPip1, 9, 50), Hero(1, kPip1, 1, 1, true), Hero(3, kBjarni3, 2, 50),
                       Hero(4, kAldous5, 5, 20)};
    SortForList(heroes, order);
    std::vector<int64_t> keys;
    for (const auto& hero : heroes) keys.push_back(hero->Key());
    EXPECT_EQ(keys, expected);
  }
}

TEST_F(HeroRulesTest, OnlyTheCapOfItsOwnStarStopsAHero) {
  // Level 20 means two things: with four stars it asks for an advance, while with one star it is
  // the end. At 30 the hero of four stars goes on as usual, and only 60 stops him.
  const std::tuple<int32_t, int32_t, LevelStep::Kind> cases[] = {{kBjarni4, 19, LevelStep::kPlain},
                                                                 {kBjarni4, 20, LevelStep::kAdvance},
                                                                 {kBjarni4, 30, LevelStep::kPlain},
                                                                 {kBjarni4, 60, LevelStep::kAtCap},
                                                                 {kPip1, 20, LevelStep::kAtCap}};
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
  // The base is added to the levels of the row: the second skill level opens at 20 + 1 = 21 and
  // the third at 30 + 1 = 31. At level 21 the second is open and the third carries the hint 31; at
  // 20 the hint 21 is on the second and the others have none.
  constexpr int32_t kBase = 1;
  constexpr bool kOpen = true, kClosed = false;
  EXPECT_EQ(SkillLevelLines(row, kBase, kOpen, 21), (Lines{{2, "a", true}, {3, "b", false, 31}, {4, "c"}}));
  EXPECT_EQ(SkillLevelLines(row, kBase, kOpen, 20), (Lines{{2, "a", false, 21}, {3, "b"}, {4, "c"}}));
  // A skill that is itself closed shows neither open lines nor hints, even at level 99.
  EXPECT_EQ(SkillLevelLines(row, kBase, kClosed, 99), (Lines{{2, "a"}, {3, "b"}, {4, "c"}}));
  // What stands between a pair of brackets goes with them, which leaves two spaces where [two]
  // was. A bracket that never closes stays.
  EXPECT_EQ(WithoutBrackets("[ff0000]Burns[-] for [two] turns ["), "Burns for  turns [");
}

TEST_F(HeroRulesTest, AnAwakeningTakesEachHeroOnce) {
  using enum EItemType;
  constexpr int32_t kGerwin3 = 10093, kHesper3 = 10153, kUnderstudy = 114;
  constexpr int32_t kBjarnisFragments = 1002300, kAldousFragments = 1001500;
  constexpr size_t kRoom = 2;
  const int32_t forbidden[] = {kGerwin3};
  // The cases share one choice and build on each other, so their order matters; the last number is
  // its size after the tap. Bjarni's fragments are refused because he is already chosen as a hero,
  // and the card then fills the second place. Hesper finds no room, but a second tap on Bjarni
  // still takes him out and leaves 1.
  const std::tuple<EItemType, int32_t, std::string_view, size_t> taps[] = {
      {Hero, kGerwin3, "hero_Awakening_ConfigHeroHave", 0},
      {Hero, kBjarni3, "", 1},
      {HeroDebris, kBjarnisFragments, "hero_Awakening_ConfigHeroHave", 1},
      {HeroDebris, kAldousFragments, "hero_Awakening_DebrisNotEnough", 1},
      {NormalItem, kUnderstudy, "", 2},
      {Hero, kHesper3, "hero_Awakening_ChooseFullTip", 2},
      {Hero, kBjarni3, "", 1}};
  AwakenChoices chosen;
  for (const auto& [kind, id, refusal, count] : taps) {
    const auto entry = MakeEntry(static_cast<int32_t>(kind), id);
    EXPECT_EQ(ToggleAwakenChoice(chosen, *entry, kRoom, forbidden), refusal) << id;
    EXPECT_EQ(chosen.size(), count) << id;
  }
}

}  // namespace
}  // namespace game::heroes
