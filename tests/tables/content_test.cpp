#include <gmock/gmock.h>

#include "support/folders.h"
#include "support/tables.h"
#include "tables/compiler/marks.h"

namespace game {
namespace {

// The tables that the game comes with: all of them load, and every id in them leads somewhere.
TEST(TableContentTest, IsWhole) {
  LoadOnly(CompileTables(SourceFolder() + "/content/tables"));
  EXPECT_EQ(StaticDataCenter::State(), StaticDataCenter::LoadState::Complete);
  EXPECT_THAT(LostIds(), testing::IsEmpty());
  EXPECT_TRUE(StaticDataCenter::GetConstVO());
  EXPECT_TRUE(StaticDataCenter::GetClubConstVO());
  EXPECT_TRUE(StaticDataCenter::GetAllStarVO());
}

}  // namespace
}  // namespace game
