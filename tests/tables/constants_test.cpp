/*
 * Loads the table of constants twice and checks that the stored row, the formation size and the
 * percent base come from the newest load.
 */
#include "tables/rows/constants.h"

#include <gtest/gtest.h>

#include "support/tables.h"

namespace game {
namespace {

TEST(Constants, AreThoseOfTheLastLoad) {
  for (const int value : {4, 8}) {
    LoadTables({{"constantTemplateVO", Join("id,chance,maxFormationSize\n1,", value, ",", value, "\n")}});
    EXPECT_EQ(StaticDataCenter::GetConstVO()->chance, value);
    EXPECT_EQ(StaticDataCenter::maxFormationSize(), value);
    EXPECT_EQ(StaticDataCenter::GetPercent(value), 1);
  }
}

}  // namespace
}  // namespace game
