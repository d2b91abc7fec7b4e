#include "features/recruit/recruit_rules.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "tables/rows/heroes.h"

namespace game::recruit {
namespace {

TEST(RecruitRules, ASubstitutionIsPricedByStarsAndCamp) {
  const struct {
    int32_t star, camp;
    bool same;    // the new hero shall be of this camp, too
    int32_t row;  // with the price; 0: there is no such substitution
  } cases[] = {{40000, 2, false, 15}, {50000, 2, false, 16}, {40000, 1, true, 17}, {50000, 2, true, 20},
               {50000, 3, true, 22},  {45000, 1, true, 0},   {40000, 4, true, 0},  {40000, 4, false, 15}};
  for (const auto& each : cases) EXPECT_EQ(SubstitutionRowId(each.star, each.camp, each.same), each.row);
}

TEST(RecruitRules, ThePreviewGoesByClassThenIdWithUnknownClassesLast) {
  std::vector<HeroTemplateVO> rows;
  // The class is the last digit of the type. There are no more than four.
  for (const auto& [id, type] : {std::pair{1009, 45}, {1001, 33}, {1002, 42}, {1005, 22}, {1003, 11}}) {
    rows.emplace_back().heroID = id;
    rows.back().heroType = type;
  }
  std::ranges::sort(rows, ComesFirstInPreview);
  std::vector<int32_t> ids;
  for (const auto& row : rows) ids.push_back(row.heroID);
  EXPECT_EQ(ids, (std::vector{1005, 1002, 1003, 1001, 1009}));
}

// The last draw before the second and the third goal has none.
TEST(RecruitRules, ABeginnersTierHasExactBounds) {
  for (const auto& [recruits, goal] : {std::pair{-1, 0},
                                       {0, 10},
                                       {9, 10},
                                       {10, 40},
                                       {38, 40},
                                       {39, 0},
                                       {40, 1600},
                                       {1598, 1600},
                                       {1599, 0}}) {
    EXPECT_EQ(NewbieTierOf(recruits).goal, goal) << recruits;
  }
}

}  // namespace
}  // namespace game::recruit
