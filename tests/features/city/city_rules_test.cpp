/*
 * Tests the city's rules as plain functions, without a running game: where buttons stand, how help
 * texts are read, which news of a championship is told, which names are allowed and where things
 * can be found. Nearly all of them get their input as arguments. The championship is the
 * exception, as its notice reads shared state that the test fills and has to empty again.
 */
#include <gmock/gmock.h>

#include "data/all_star/cross_all_star_data_center.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/city/button_rules.h"
#include "features/city/championship_notice.h"
#include "features/city/item_sources.h"
#include "features/city/settings_rules.h"
#include "features/login/public/announcement.h"
#include "tables/rows/city.h"

namespace game::city {
namespace {

TEST(CityRules, ButtonsFillTheirRowsAndTheLastCountRepeats) {
  // One button in the first row, two in each row after it. A cell of 10 by 20 with a gap of 2 by 4
  // makes steps of 12 and 24, and the first centre lies at 5, -10. Index 2 is the second button of
  // the second row: 5 + 12 = 17 and -10 - 24 = -34. Index 3 begins the third row: 10 + 2 * 24 =
  // 58. The other directions only change the signs.
  constexpr int kRows[] = {1, 2};
  const std::tuple<int, int, Vec2> cases[] = {{LeftRightAndTopBottom, 0, {5, -10}},
                                              {LeftRightAndTopBottom, 2, {17, -34}},
                                              {LeftRightAndBottomTop, 3, {5, 58}},
                                              {RightLeftAndTopBottom, 4, {-17, -58}},
                                              {RightLeftAndBottomTop, 1, {-5, 34}}};
  for (const auto& [method, index, place] : cases) {
    EXPECT_EQ(PlaceOf({.method = method, .start = {}, .size = {10, 20}, .gap = {2, 4}, .rows = kRows}, index),
              place)
        << method << ' ' << index;
  }
}

TEST(CityRules, HelpIsOrderedByFallingIndexAndSkipsBrokenEntries) {
  std::vector<std::string> texts;
  // An entry is a text and an index, each after its "&". "alone" has no mark and "x" is no number,
  // so both are skipped; "e" has no index and goes last. Of two equal indexes the later entry
  // comes first, hence "c" before "a".
  for (const auto& entry : ReadHelp("&a&5|&b&9|alone|&c&5|&d&x|&e")) texts.push_back(entry->info);
  EXPECT_THAT(texts, testing::ElementsAre("b", "c", "a", "e"));
  // A third field gives the type of the notice; here 2 stands for NEW.
  EXPECT_EQ(ReadHelp("&a&5&2").front()->type, login::NoticeType::NEW);
}

TEST(CityRules, AChampionshipStageIsAnnouncedByItsOwnCondition) {
  CrossAllStarState& championship = CrossServAllStarDataCenter::State();
  const auto entrance = MakeShared<GC_Cross_AllStar_Entrance_Msg>();
  // The state shares this object, so changing isOpen in the loop below also changes what the
  // notice reads.
  championship.StatusData[EmCrossServAllStarStatus::CSASS_Preheat] = entrance;
  using enum EmCrossServAllStarStatus;
  // The preheating is told of while it is not open, whatever the day. The prebattle needs a new
  // day, its end does not, and the team battle is not announced even on a new day.
  const struct {
    EmCrossServAllStarStatus stage;
    int32_t is_open;
    bool new_day, announced;
  } cases[] = {{CSASS_Preheat, 0, false, true},        {CSASS_Preheat, 1, true, false},
               {CSASS_Prebattle, 0, false, false},     {CSASS_Prebattle, 0, true, true},
               {CSASS_Prebattle_Over, 0, false, true}, {CSASS_Teambattle, 0, true, false}};
  for (const auto& [stage, is_open, new_day, announced] : cases) {
    championship.crtStatus = stage;
    entrance->isOpen = is_open;
    EXPECT_EQ(!ChampionshipNotice(new_day).empty(), announced) << static_cast<int32_t>(stage);
  }
  // The state is static and would otherwise be carried into the tests that run after this one.
  CrossServAllStarDataCenter::RemoveAllData();
}

TEST(CityRules, ANewNameIsChecked) {
  // The limit is 12 and a Chinese character counts as two: six fill it exactly, seven make 14. On
  // a merged server the "S12." before the old name is not compared, so "Alice" is unchanged;
  // otherwise the whole "S12.Alice" is compared and differs.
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
  // The id that the thing is shown by, and two digits for its kind. A hero's fragments go by their id alone.
  EXPECT_EQ(ObtainKey(EItemType::LimitHeadFrame, 123456), 123446);
  EXPECT_EQ(ObtainKey(EItemType::HeroDebris, 77), 77);
  // 2,000,000,000 * 100 + 13 does not fit into 32 bits, so the key must be computed in 64.
  EXPECT_EQ(ObtainKey(EItemType::ExpItem, 2'000'000'000), 200'000'000'013);
}

TEST(CityRules, ASourceNeedsAWayAndAText) {
  obtainTemplateVO row;
  // Only the first way has both a target and a text. The second lacks the text and the third the
  // target, so neither is listed. The number after the comma becomes the page.
  std::tie(row.goTo1, row.obtainType1) = std::tuple("City/UIBagPanel,1", "in the bag");
  row.goTo2 = "City/UIBagPanel";
  row.obtainType3 = "nowhere";
  const auto sources = SourcesOf(row);
  ASSERT_EQ(sources.size(), 1);
  EXPECT_EQ(sources[0].panelName, "City/UIBagPanel");
  EXPECT_EQ(sources[0].pageId, 1);
}

}  // namespace
}  // namespace game::city
