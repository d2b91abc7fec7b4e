#include <gmock/gmock.h>

#include "features/city/button_rules.h"
#include "features/city/item_sources.h"
#include "features/city/settings_rules.h"

namespace game::city {
namespace {

TEST(CityRules, ButtonsFillTheirRowsAndTheLastCountRepeats) {
  constexpr int kRows[] = {1, 2};
  const std::tuple<int, int, Vec2> cases[] = {{LeftRightAndTopBottom, 0, {5, -10}},
                                              {LeftRightAndTopBottom, 2, {17, -34}},
                                              {LeftRightAndBottomTop, 3, {5, 58}},
                                              {RightLeftAndTopBottom, 4, {-17, -58}},
                                              {RightLeftAndBottomTop, 1, {-5, 34}}};
  for (const auto& [method, index, place] : cases) {
    EXPECT_EQ(PlaceOf({method, {}, {10, 20}, {2, 4}, kRows}, index), place) << method << ' ' << index;
  }
}

TEST(CityRules, HelpIsOrderedByFallingIndexAndSkipsBrokenEntries) {
  std::vector<std::string> texts;
  for (const auto& entry : ReadHelp("&a&5|&b&9|alone|&c&5|&d&x|&e")) texts.push_back(entry->info);
  EXPECT_THAT(texts, testing::ElementsAre("b", "c", "a", "e"));
}

TEST(CityRules, ANewNameIsChecked) {
  const std::tuple<std::string_view, bool, NameFault> cases[] = {
      {"   ", false, NameFault::Blank},
      {"一二三四五六", false, NameFault::None},
      {"一二三四五六七", false, NameFault::TooLong},
      {"Alice", true, NameFault::Unchanged},
      {"Alice", false, NameFault::None}};
  for (const auto& [name, merged, fault] : cases) {
    EXPECT_EQ(CheckNewName(name, "S12.Alice", 12, merged), fault) << name;
  }
}

TEST(CityRules, AThingHasItsKeyInTheTableOfSources) {
  EXPECT_EQ(ObtainKey(EItemType::LimitHeadFrame, 123456), 123446);
  EXPECT_EQ(ObtainKey(EItemType::HeroDebris, 77), 77);
  EXPECT_EQ(ObtainKey(EItemType::ExpItem, 2'000'000'000), 200'000'000'013);
}

}  // namespace
}  // namespace game::city
