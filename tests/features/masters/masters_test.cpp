#include <gmock/gmock.h>

#include "features/masters/master_levels.h"
#include "support/tables.h"

namespace game::masters {
namespace {

TEST(MasterLevels, PiecesAreMeasuredAgainstTheNextLevelOrTheLast) {
  LoadTables({{"EquipMasterTemplateVO", "ID,equipMasterType,parameter\n101,1,10\n102,1,20\n201,2,2\n"}});
  const struct { int32_t reached, next, piece_level; } cases[] = {{0, 101, 10}, {101, 102, 20}, {102, 0, 20}};
  for (const auto& each : cases) {
    const MasterLevels levels = LevelsOf(MasterKind::EquipmentStrengthening, each.reached);
    EXPECT_EQ(levels.reached ? levels.reached->ID : 0, each.reached);
    EXPECT_EQ(levels.next ? levels.next->ID : 0, each.next);
    EXPECT_EQ(levels.PieceLevel(), each.piece_level);
  }
}

}  // namespace
}  // namespace game::masters
