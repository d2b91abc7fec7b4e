/*
 * Drives a particle system through a world in fixed time steps and counts the living particles at
 * chosen moments. Births come from a steady rate and from bursts given as time and amount, deaths
 * from the life range, and the total is capped by most. The tests rely on exact times, so counts
 * can be worked out by hand.
 */
#include "engine/draw/particle_system.h"

#include <gtest/gtest.h>

#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace game {
namespace {

class ParticleSystemTest : public testing::Test {
 protected:
  void Frames(int count) {
    // 1/32 is exact in binary, so 32 frames add up to exactly one second.
    for (int i = 0; i < count; ++i) world.Frame(1.0 / 32);
  }
  World world;
  Node& node = world.NewNode("effect");
  ParticleSystem& system = node.AddComponent<ParticleSystem>();
};

TEST_F(ParticleSystemTest, BirthsFollowRateBurstsAndDelay) {
  system.rate = 8;
  system.startDelay = 0.5f;
  system.bursts = std::vector<Vec2>{{0.3f, 10}};
  system.life = Vec2{100, 100};
  Frames(16);
  EXPECT_EQ(system.Count(), 0);
  Frames(8);
  EXPECT_EQ(system.Count(), 2);
  Frames(4);
  // 0.375 s after the delay, the rate has given 3 and the burst at 0.3 s another 10.
  EXPECT_EQ(system.Count(), 13);
  system.duration = 1;  // loops: the burst comes again
  Frames(32);
  // At 1.375 s the rate has given 11, and two rounds of the burst 20.
  EXPECT_EQ(system.Count(), 31);
  system.most = 33;
  Frames(32);
  // Another second would add 18 and reach 49, but the cap holds at 33.
  EXPECT_EQ(system.Count(), 33);
}

TEST_F(ParticleSystemTest, AbsurdNumbersDoNotHangAFrame) {
  // About 31 million births would fall into each frame, so the cap must limit the work as well as
  // the count.
  system.speed = system.rate = 1e9f;
  system.most = 10;
  system.life = Vec2{1e6f, 1e6f};
  Frames(2);
  EXPECT_EQ(system.Count(), 10);
}

TEST_F(ParticleSystemTest, EndsByItself) {
  system.rate = 0;
  system.loop = false;
  system.duration = 0.5f;
  system.bursts = std::vector<Vec2>{{0, 5}};
  system.life = Vec2{1, 1};
  Frames(28);
  EXPECT_EQ(system.Count(), 5);
  // Births ended at 0.5 s, but the system plays on until its last particle dies at 1 s.
  EXPECT_TRUE(system.IsPlaying());
  Frames(8);
  EXPECT_EQ(system.Count(), 0);
  EXPECT_FALSE(system.IsPlaying());
  node.SetActive(false);
  node.SetActive(true);  // begins anew
  Frames(4);
  EXPECT_EQ(system.Count(), 5);
}

TEST_F(ParticleSystemTest, StopsAndClearsWithItsChildren) {
  auto& child = world.NewNode("child", &node).AddComponent<ParticleSystem>();
  child.life = Vec2{100, 100};
  Frames(32);
  system.Stop(false);
  const int count = system.Count();
  const int childs = child.Count();
  Frames(16);
  // No more are born, but those alive may still die, so the count can only stay or fall.
  EXPECT_LE(system.Count(), count);
  EXPECT_GT(child.Count(), childs);
  // Without an argument the children are included, unlike Stop(false) above.
  system.Clear();
  EXPECT_EQ(child.Count(), 0);
  system.Play();
  Frames(8);
  EXPECT_GT(system.Count(), 0);
}

TEST_F(ParticleSystemTest, IsWrittenInTemplates) {
  std::vector<std::string> errors;
  const auto confetti = Template::Parse(R"({"components": [{"type": "ParticleSystem", "shape": "box",
      "rate": 0, "bursts": [[0, 7], [1, 3]], "life": [5, 5], "colors": ["CB4630", "2F7F7A"]}]})",
                                        "confetti", {}, errors);
  EXPECT_EQ(errors, std::vector<std::string>());
  const auto copy = confetti->Instantiate().GetComponent<ParticleSystem>();
  EXPECT_EQ(copy->colors[1], Color::Hex(0x2F7F7A));
  Frames(1);
  // One frame reaches the burst at 0 but not the one at 1 s.
  EXPECT_EQ(copy->Count(), 7);
}

TEST_F(ParticleSystemTest, StandsStillWithTheGame) {
  Frames(16);
  const int count = system.Count();
  world.SetTimeScale(0);
  Frames(32);
  EXPECT_EQ(system.Count(), count);
  system.Step(0.5f);  // but can be moved by hand
  EXPECT_GT(system.Count(), count);
}

}  // namespace
}  // namespace game
