/*
 * Checks the level files in the content folder against what the battle view needs from them. One
 * test walks through the battlefields and looks for the picture of each sprite they name, the
 * other compares the posts on the two halves of the PvP stages.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "battle/view/level_info.h"
#include "engine/files.h"
#include "support/folders.h"
#include "support/game_test.h"

namespace game::battle {
namespace {

std::filesystem::path InContent(std::string_view path) { return Join(SourceFolder(), "/content/", path); }

class ShownLevelsTest : public GameTest {};

TEST_F(ShownLevelsTest, EverySpriteOfALevelExists) {
  for (const auto& file : std::filesystem::directory_iterator(InContent("battlefields"))) {
    // A file that can't be read makes value() throw, which fails the test instead of passing over
    // the level.
    const LevelInfo level = LevelInfo::Read(ReadFile(file).value());
    std::vector<std::string> sprites = {level.background.sprite};
    for (const DecorationMark& mark : level.decorationList) {
      sprites.push_back(mark.sprite);
      // A decoration may do without a turning sprite, so an empty name is not looked up.
      if (!mark.turning.empty()) sprites.push_back(mark.turning);
    }
    for (const RoadMapMark& road : level.roadMapMarkList) {
      sprites.push_back(road.texture);
      EXPECT_GT(road.meshvertexList.size(), 50) << file;
    }
    for (const std::string& sprite : sprites)
      EXPECT_TRUE(exists(InContent(Join("art/", sprite, ".png")))) << sprite << " in " << file;
  }
}

// The marks of each side: six places for heroes, those of the statues and the pet, two from which duellists
// strike, and the one where they meet.
TEST(SampleLevelsTest, TheStageOfReplaysHasEachMarkOnBothSides) {
  for (const char* name : {"PVPBattle", "PVPBattle01", "PVPBattle02", "PVPBattle03", "PVPBattle04"}) {
    const Level stage = ReadLevel(ReadFile(InContent(Join("battlefields/", name, ".level"))).value());
    std::vector<int32_t> left, right;
    for (const LevelPost& post : stage.posts) {
      // The right side's ids are negative and are negated here, so that both lists can be
      // compared: -20 is noted as 20. A post exactly in the middle counts as right.
      const bool is_left = post.position.x < stage.screen.width / 2;
      (is_left ? left : right).push_back(is_left ? post.id : -post.id);
    }
    EXPECT_THAT(left, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 14, 20, 50, 51, 999)) << name;
    EXPECT_THAT(right, testing::UnorderedElementsAreArray(left)) << name;
  }
}

}  // namespace
}  // namespace game::battle
