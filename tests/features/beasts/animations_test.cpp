/*
 * Steps the beast animations frame by frame without a running game and records what can be seen.
 * Each test builds the nodes and textures, starts the animation and calls Advance itself, so time
 * is exact and the order of phases can be compared. The first two share the counter finished,
 * which the callback raises and which must end at 1.
 */
#include "features/beasts/waiting.h"

#include <gmock/gmock.h>

#include "support/interface.h"

namespace game::beasts {
namespace {

using testing::ElementsAre;

class BeastAnimationsTest : public testing::Test, protected Interface {
 protected:
  std::vector<Ref<Node>> Row(std::string_view name, int count) {
    std::vector<Ref<Node>> nodes;
    // The nodes stand 10 apart along x, which gives the spark's line its length of 20 for three
    // points.
    for (int i = 0; i < count; ++i) nodes.emplace_back(&NewNode(name, nullptr, {i * 10.0f, 0, 0}));
    return nodes;
  }
  int finished = 0;
};

TEST_F(BeastAnimationsTest, TheSoulsReturnOneByOneBeforeTheNewPicture) {
  auto& animation = Add<BeastActiveAnimation>("activation");
  animation.soulArray = Row("soul", 5);
  animation.lineArray = Row("line", 4);
  animation.curTexutre = &Add<UITexture>("current");
  animation.newTexutre = &Add<UITexture>("next");
  animation.beastShowEffect = &Add<UIParticleEffect>("effect");
  animation.Play([this] { ++finished; });
  // A single step of 5 seconds would otherwise skip phases; the status shows that the animation is
  // still preparing.
  animation.Advance(5);  // counts as a short frame
  EXPECT_EQ(animation.status(), BeastActiveAnimation::EmMyStatus::Prepaire);

  std::vector<long> shown;
  // The limit of 500 frames, 10 seconds in all, lets a stuck animation fail the checks below
  // instead of hanging the test.
  for (int frame = 0; frame < 500 && animation.isPlaying(); ++frame) {
    animation.Advance(0.02f);
    const long count =
        std::ranges::count_if(animation.soulArray, [](const auto& soul) { return soul->IsActive(); });
    // Noting a count just when it changes turns hundreds of frames into the sequence 5, 0, 1 to 5.
    if (shown.empty() || shown.back() != count) shown.push_back(count);
    // While 1 to 4 souls are back, the first line has to be hidden: lines may not show before all
    // the souls have returned.
    EXPECT_TRUE(count == 0 || count == 5 || !animation.lineArray[0]->IsActive());
  }
  EXPECT_THAT(shown, ElementsAre(5, 0, 1, 2, 3, 4, 5));
  EXPECT_TRUE(animation.lineArray[3]->IsActive());
  EXPECT_EQ(std::pair(animation.curTexutre->Alpha(), animation.newTexutre->Alpha()), std::pair(0.0f, 1.0f));
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(animation.Enabled());
}

TEST_F(BeastAnimationsTest, ASlideCanBeInterruptedOnceItIsUnderWay) {
  auto& animation = Add<BeastChangeAnimation>("change");
  animation.curTexutre = &Add<UITexture>("current");
  animation.newTexutre = &Add<UITexture>("next");
  animation.startTime = animation.endTime = 0.1f;
  animation.Play([this] { ++finished; }, -1);
  std::vector<bool> interruptible;
  for (int frame = 0; frame < 100 && animation.isPlaying(); ++frame) {
    // Read before each step, so the list holds the states while it plays. The free state after the
    // end is missing there and is checked on its own below.
    if (interruptible.empty() || interruptible.back() != animation.CouldInterrupt())
      interruptible.push_back(animation.CouldInterrupt());
    animation.Advance(0.02f);
  }
  EXPECT_THAT(interruptible, ElementsAre(false, true, false));
  EXPECT_TRUE(animation.CouldInterrupt());
  EXPECT_EQ(finished, 1);
  // Direction -1 pushes the old picture out to the left, to -400, and leaves the new one in the
  // middle.
  EXPECT_EQ(animation.curTexutre->node().Position().x, -400);
  EXPECT_EQ(animation.newTexutre->node().Position().x, 0);
}

TEST_F(BeastAnimationsTest, TheSparkBeginsAgainAtTheEndOfItsLine) {
  auto& spark = Add<GodBeastLineEffect>("line");
  spark.movePointArray = Row("point", 3);
  spark.effectTrans = &NewNode("spark");
  spark.moveSpeed = 200;
  spark.OnStart();
  std::vector<float> places;
  for (int frame = 0; frame < 6; ++frame) {
    spark.Advance(0.2f);
    places.push_back(spark.effectTrans->Position().x);
  }
  // A step is at most 8 long and is cut short at a point: from 8 the spark goes to 10 and not to
  // 16. From 18 it reaches the end at 20 and is back at 0 in the same frame.
  EXPECT_THAT(places, ElementsAre(8, 10, 18, 0, 8, 10));
}

}  // namespace
}  // namespace game::beasts
