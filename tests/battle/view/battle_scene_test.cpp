/*
 * Runs fights through their drawn scene and checks that pace, taps and panels act on the
 * simulation as they should, and that painting keeps to its limits. The tests on DrawnFightTest
 * need no renderer: they pass frames, tap points of the scene and read the world beneath.
 * PaintedFightTest adds a small window and a renderer to count draw calls, covered area, pixels
 * and allocations. The scene exists only after Begin, so special table rows are added before it
 * and everything else comes after.
 */
#include <GLES3/gl3.h>
#include <SDL.h>

#include <set>

#include "battle/sim/auto_player.h"
#include "battle/view/drawn_fight.h"
#include "engine/draw/image.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "enums/battle.h"
#include "panels/BattlePanel.h"
#include "shell/main_root.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"
#include "support/allocations.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kRangedHero = 0, kMeleeHero = 1;  // of the first level's sample team

TEST_F(DrawnFightTest, RunsLikeTheHeadlessFightAtAnyPace) {
  ASSERT_TRUE(Begin(10110, 7));
  Battle headless(Fight().setup);
  PlayOut(headless);

  std::string summary;
  scene->happened.Add([&](const Event& event) {
    if (event.kind == EventKind::BattleEnded) summary = Summary(scene->Sim());
  });
  scene->PlayAutomatically();
  // An empty summary means that the fight goes on. If it hasn't ended after 2000 rounds, the
  // summary stays empty and the comparison fails.
  for (int round = 0; summary.empty() && round < 2000; ++round) {
    Main::SetGameSpeed(static_cast<float>(1 + round % 2));
    // Slow motion lasts as long as this handle, here one round in three. It mixes with speeds 1
    // and 2 and with frame lengths from 0.011 to 0.077, and none of them may change the outcome.
    const auto slow = round % 3 == 0 ? scene->SlowDown(0.3f) : nullptr;
    Frames(10, 0.011 * (1 + round % 7));
  }
  EXPECT_EQ(summary, Summary(headless));
}

TEST_F(DrawnFightTest, SpeedSlowMotionAndPauseSetTheTicksOfASecond) {
  ASSERT_TRUE(Begin(10103));
  const auto ticks_of_a_second = [&] {
    // One frame goes by uncounted so that a speed set just before is in force. The 30 after it
    // make a second.
    Frames(1);
    const int32_t before = scene->Sim().Ticks();
    Frames(30);
    return scene->Sim().Ticks() - before;
  };
  EXPECT_EQ(ticks_of_a_second(), 30);
  Main::SetGameSpeed(2);
  EXPECT_EQ(ticks_of_a_second(), 60);
  auto slow = scene->SlowDown(0.25f);
  // The factors multiply: 30 ticks times 2 times 0.25 is 15.
  EXPECT_EQ(ticks_of_a_second(), 15);
  slow = nullptr;
  {
    const auto pause = PauseGame();
    EXPECT_EQ(ticks_of_a_second(), 0);
  }
  EXPECT_EQ(ticks_of_a_second(), 60);
  // A restart also sets the speed back to 1, hence 30 ticks and not 60.
  scene->Do({CommandKind::Restart});
  EXPECT_EQ(ticks_of_a_second(), 30);
}

TEST_F(DrawnFightTest, TapsSelectPostsAndHeroesAndMoveAGuard) {
  ASSERT_TRUE(Begin(10103));
  const Vec3 meadow = {1250, 0, 750};
  TapScene(Post(2).position);
  EXPECT_EQ(scene->SelectedPost(), 2);
  TapScene(meadow);
  EXPECT_EQ(scene->SelectedPost(), std::nullopt);

  scene->Do({.kind = CommandKind::SendHero, .post = 2, .hero = kMeleeHero});
  Frames(90);
  const HeroAI& hero = *Post(2).myHero;
  TapScene(hero.Center());
  ASSERT_EQ(scene->SelectedPost(), 2);

  // The wanted place lies about 194 from the post, within the hero's reach, while the meadow is
  // beyond it. The old position is copied because hero refers to the live actor.
  const Vec3 guard = hero.guardPosition, wanted = Post(2).position + Vec3(-160, 0, 110);
  scene->PickGuardPosition(true);
  TapScene(meadow);
  EXPECT_EQ(hero.guardPosition, guard) << "out of reach";
  scene->SelectPost(2);
  scene->PickGuardPosition(true);
  TapScene(wanted);
  EXPECT_LT(Distance(hero.guardPosition, wanted), 1);

  const auto pause = PauseGame();
  Frames(1);
  TapScene(Post(3).position);
  EXPECT_EQ(scene->SelectedPost(), std::nullopt);
}

TEST_F(DrawnFightTest, BetweenTwoPostsTheNearerIsMeant) {
  ASSERT_TRUE(Begin(10204));
  int close_pairs = 0;
  for (const TowerCtrl& post : Fight().posts->Towers()) {
    for (const TowerCtrl& other : Fight().posts->Towers()) {
      const Vec3 way = other.position - post.position;
      if (post.towerID == other.towerID || way.Length() > 140) continue;
      ++close_pairs;
      // The point lies at 45 percent of the way, so post is nearer than other: 45 against 55 for
      // posts 100 apart. Each pair comes up in both orders.
      EXPECT_EQ(scene->PostAt(scene->ToScreen(post.position + way * 0.45f)), post.towerID);
    }
  }
  EXPECT_GT(close_pairs, 0);

  scene->Do({.kind = CommandKind::SendHero, .post = 2, .hero = kRangedHero});
  Frames(60);
  // One point on the screen has two meanings here. PostAt goes by the ground and finds post 1
  // behind the hero, while a tap hits the hero himself and selects his post 2.
  const Vec3 face = Post(2).position + Vec3(0, Post(2).myHero->actorHeight * 0.7f, 0);
  EXPECT_EQ(scene->PostAt(scene->ToScreen(face)), 1) << "the ground behind, for a card";
  TapScene(face);
  EXPECT_EQ(scene->SelectedPost(), 2);
}

TEST_F(DrawnFightTest, ABoxWaveIsWonByTapsEvenWithoutMonstersOrAModel) {
  constexpr int32_t kBoxWave = 10199, kMinionModel = 2001, kNoModel = 0, kScoreToReach = 32;
  BattleNormalSetVO wave = *StaticDataCenter::GetBattleNormalTemplate(10103);
  wave.isXtreme = static_cast<int32_t>(BattleXtreme::BOX);
  // For this wave the field holds the score to reach. A sum of fives, the value of each box below,
  // would step over 32, so the exact score expected at the end also checks that the surplus is cut
  // off.
  wave.npcLv = kScoreToReach;
  wave.monster = "";
  BattleNormalSetVODataCenter::AddTemplateVO(wave.waveID = kBoxWave, wave);
  for (const char* name : {"BattleBoxVO", "SceneBoxTemplateVO"}) FindTable(name)->Init({});
  BattleBoxVO boxes{};
  boxes.interval1 = boxes.interval2 = 1000;
  boxes.weight1 = boxes.weight2 = 5000;
  BattleBoxVODataCenter::AddTemplateVO(kBoxWave, boxes);
  for (const auto& [kind, model] : {std::pair(1, kMinionModel), {2, kNoModel}}) {
    SceneBoxTemplateVO box{};
    box.boxID = kind;
    box.resID = model;
    box.value = 5;
    box.lifetime = 5000;
    SceneBoxTemplateVODataCenter::AddTemplateVO(kind, box);
  }
  ASSERT_TRUE(Begin(kBoxWave, 1, {{1250, 0, 750}, {700, 0, 750}}));
  scene->Do({.kind = CommandKind::SendHero, .post = 1, .hero = kRangedHero});
  scene->Do({CommandKind::StartFight});
  std::set<int32_t> opened;
  for (int i = 0; i < 400 && !Fight().IsEnd(); ++i) {
    Frames(3);
    if (Fight().objectList.empty()) continue;
    const ActorAIBase& box = *Fight().objectList.front();
    // Noted before the tap, which may open the box. myId is the kind of the box, so the set holds
    // both 1 and 2 only if the kind without a model can be clicked as well.
    if (box.AcceptsClick()) opened.insert(box.actorInfo.myId);
    TapScene(box.Center());
  }
  EXPECT_TRUE(Fight().outcome.isWin);
  EXPECT_EQ(Fight().boxScore, kScoreToReach);
  EXPECT_THAT(opened, testing::ElementsAre(1, 2));
}

TEST_F(DrawnFightTest, APanelMayRestartTheFightFromInsideAnEvent) {
  struct RestartingHud final : BattleHud {
    void OnBattleEvent(const Event& event) override {
      heard.push_back(event.kind);
      // std::exchange disarms the panel before the restart, so actors added afterwards don't set
      // off another one.
      if (event.kind == EventKind::ActorAdded && std::exchange(armed, false)) {
        RunningBattle::Get()->Do({CommandKind::Restart});
      }
    }
    std::vector<EventKind> heard;
    bool armed = true;
  } hud;
  ASSERT_TRUE(Begin(10103));
  const auto slot = ScreenSlot<BattleHud>::Fill(hud);
  scene->Do({.kind = CommandKind::SendHero, .post = 1, .hero = kRangedHero});
  Frames(3);
  EXPECT_THAT(hud.heard, testing::Contains(EventKind::Restarted));
  EXPECT_THAT(hud.heard, testing::Not(testing::Contains(EventKind::HeroSent))) << "an event of the old fight";
  EXPECT_EQ(Fight().posts->HeroNumOnTower(), 0);
}

TEST_F(DrawnFightTest, AMissingWaveIsOneErrorAndNoFight) {
  EXPECT_FALSE(Begin(77));
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_FALSE(RunningBattle::Get());
}

class PaintedFightTest : public DrawnFightTest, public testing::WithParamInterface<int32_t> {
 protected:
  PaintedFightTest() {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, 128, 72, Renderer::PrepareWindow());
    renderer.emplace(window_);
  }
  ~PaintedFightTest() override {
    // The renderer goes before the window it draws in, and the base destructor destroys the scene
    // after both. The shared screen is reset for the tests that follow.
    renderer.reset();
    SDL_DestroyWindow(window_);
    MainScreen() = {};
  }

  std::span<const Vertex> SceneQuads() {
    painter_.Begin({}, {}, MainScreen().Size());
    scene->Draw(painter_);
    return painter_.AddQuads(Material::Plain(), block_, texture_);
  }
  // How often the scene's quads cover the screen.
  float Overdraw() {
    const Vec2 half = MainScreen().Size() / 2;
    const auto quads = SceneQuads();
    const auto corner = [&](size_t i) {
      return Vec3(std::clamp(quads[i].position.x, -half.x, half.x),
                  std::clamp(quads[i].position.y, -half.y, half.y));
    };
    float area = 0;
    for (size_t i = 0; i < quads.size(); i += 4) {
      // Half the cross product of the diagonals is the area of a quad: for 2 by 1 it is (2 * 1 + 1
      // * 2) / 2 = 2. A quad wholly beyond one edge is clamped flat and counts as 0.
      area += Cross(corner(i + 2) - corner(i), corner(i + 3) - corner(i + 1)).Length() / 2;
    }
    return area / (4 * half.x * half.y);
  }

  std::optional<Renderer> renderer;

 private:
  SDL_Window* window_;
  Painter painter_;
  PropertyBlock block_;
  Texture texture_{Image(1, 1, {})};
};

// The panel and the paper grain need the rest of 60 draw calls and 6 screens. Where several skills happen to
// meet, a picture may take more.
TEST_P(PaintedFightTest, StaysWithinItsDrawingBudget) {
  ASSERT_TRUE(Begin(GetParam()));
  scene->PlayAutomatically();
  int calls = 0;
  std::vector<float> overdraw;
  while (!scene->Sim().IsOver()) {
    Frames(15);
    renderer->ShowAnew();
    renderer->Draw();
    calls = std::max(calls, renderer->DrawCallsOfLastFrame());
    overdraw.push_back(Overdraw());
  }
  std::ranges::sort(overdraw);
  // Leaves out the top hundredth: of 200 sorted pictures it takes index 198, the second highest.
  const float usual_most = overdraw.at(overdraw.size() * 99 / 100);
  EXPECT_THAT(calls, testing::AllOf(testing::Gt(10), testing::Le(40)));
  EXPECT_THAT(usual_most, testing::AllOf(testing::Gt(1), testing::Lt(4.8f)));
}

TEST_P(PaintedFightTest, WhatIsDrawnPieceByPieceIsTheWholePicture) {
  const auto shows_all = [&] {
    renderer->Draw();
    Image shown(MainScreen().pixel_width, MainScreen().pixel_height);
    glReadPixels(0, 0, shown.width, shown.height, GL_RGBA, GL_UNSIGNED_BYTE, shown.pixels.data());
    // Where a part begins, a pixel may round another way.
    const auto is_near = [](Rgba a, Rgba b) {
      return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) <= 4;
    };
    return std::ranges::equal(shown.pixels, renderer->ReadScreen().pixels, is_near);
  };
  ASSERT_TRUE(Begin(GetParam()));
  Open(panels::BattlePanel, {});
  scene->PlayAutomatically();
  for (int frame = 0; frame < 1500 && !scene->Sim().IsOver(); ++frame) {
    Frames(1);
    renderer->Draw();
    // Every frame is drawn, so that pieces build up on one another, but only each 25th is
    // compared.
    if (frame % 25 != 0) continue;
    // Textures may still arrive between the two pictures.
    bool all = shows_all();
    for (int tries = 0; tries < 20 && !all; ++tries) all = shows_all();
    ASSERT_TRUE(all) << "frame " << frame;
  }
  Close(panels::BattlePanel);
}

TEST_P(PaintedFightTest, AllocatesNothingInASteadyFrame) {
  ASSERT_TRUE(Begin(GetParam()));
  scene->PlayAutomatically();
  int frames = 0, allocating = 0;
  for (; !scene->Sim().IsOver(); ++frames) {
    Frames(1);
    // Read after Frames, so that painting alone is measured and not the simulation.
    const size_t before = Allocations();
    SceneQuads();
    allocating += Allocations() != before;
  }
  // The division drops the remainder: 6000 frames allow 19 that allocate, 300 to 599 allow none.
  EXPECT_LT(allocating, frames / 300) << "only a growing buffer may allocate";
}

INSTANTIATE_TEST_SUITE_P(LastWaves, PaintedFightTest, testing::Values(10110, 10210, 10310));

}  // namespace
}  // namespace game::battle
