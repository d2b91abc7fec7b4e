/*
 * Loads small made-up tables and answers, then checks which master level counts as reached, which
 * comes next and what the player is told. The first test needs a table alone; the second signs in
 * with four pieces in the bag, puts them on, looks at the panel and takes one off. The bag's
 * answer has to be set before the sign-in that asks for it, and messages are caught before the
 * pieces go on.
 */
#include <gmock/gmock.h>

#include "data/heroes/hero_queries.h"
#include "data/masters/master_levels.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "panels/EquipmentStrengthenMaster.h"
#include "protocol/equip.h"
#include "support/game_test.h"
#include "support/notices.h"
#include "support/tables.h"

namespace game::masters {
namespace {

using testing::Contains;
using testing::HasSubstr;

TEST(MasterLevels, PiecesAreMeasuredAgainstTheNextLevelOrTheLast) {
  LoadTables({{"EquipMasterTemplateVO", "ID,equipMasterType,parameter\n101,1,10\n102,1,20\n201,2,2\n"}});
  // No row of type 1 follows 102, as 201 belongs to type 2: next is then 0, and pieces are
  // measured against the 20 of 102 itself.
  const struct { int32_t reached, next, piece_level; } cases[] = {{0, 101, 10}, {101, 102, 20}, {102, 0, 20}};
  for (const auto& each : cases) {
    const MasterLevels levels = LevelsOf(MasterKind::EquipmentStrengthening, each.reached);
    EXPECT_EQ(levels.reached ? levels.reached->ID : 0, each.reached);
    EXPECT_EQ(levels.next ? levels.next->ID : 0, each.next);
    EXPECT_EQ(levels.PieceLevel(), each.piece_level);
  }
}

class MastersTest : public GameTest {
 protected:
  MastersTest() : GameTest("keeper") {}
};

TEST_F(MastersTest, WhatAHeroEarnsAndLosesIsTold) {
  WillAnswer("GC_Show_EquipBagInfo_List", R"({"showEquipBagList": [
    {"key": 71, "equipId": 1001, "count": 1, "lv": 10}, {"key": 72, "equipId": 2001, "count": 1, "lv": 10},
    {"key": 73, "equipId": 3001, "count": 1, "lv": 10}, {"key": 74, "equipId": 4001, "count": 1, "lv": 10}]})");
  SignInAgain();
  CaughtMessages messages;
  const int64_t hero = HeroQueries::GetHeroData(0, true).front()->Key();
  EquipCGMessage::CG_QuickDress_Equip(hero);
  Pass(1);
  EXPECT_THAT(messages.Take(), Contains(HasSubstr("Forge Master I earned: Attack +5, Health +80")));
  constexpr int32_t kPieces = 4;
  Open(panels::EquipmentStrengthenMaster, {HeroQueries::GetHeroDataByKey(hero)->heroServerData, kPieces, 0});
  Tap("masterGrid/3/gotoBtn");  // no piece lies below the edge
  EXPECT_TRUE(IsOpen(panels::EquipEnhanceAndRefiningPanel));
  // The three pieces left are still at level 10, but too few to keep the master.
  EquipCGMessage::CG_Unsnatch_Equip(71, hero);
  Pass(1);
  EXPECT_THAT(messages.Take(), Contains(HasSubstr("Forge Master I lost")));
}

}  // namespace
}  // namespace game::masters
