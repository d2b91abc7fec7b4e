/*
 * Plays particle effects, skeletons, countdowns, fades, wiggles and progress bars in a test scene
 * and checks what is shown and how often callbacks run. FakeAssets stands behind the effects: it
 * answers a request at once or when Arrive is called, and lists requests and releases, so loading
 * and giving back can be compared. Counter supplies the callback that adds to calls, which most
 * tests of timing read.
 */
#include <gmock/gmock.h>

#include "engine/draw/particle_system.h"
#include "engine/draw/text_direction.h"
#include "engine/ui/sprite.h"
#include "support/fake_assets.h"
#include "support/interface.h"
#include "support/log.h"
#include "widgets/effects/auto_fade.h"
#include "widgets/effects/particle_behaviours.h"
#include "widgets/effects/particle_clip.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/motion/shake.h"
#include "widgets/motion/slider_effects.h"
#include "widgets/stage/model.h"
#include "widgets/waiting/particle_behaviours.h"
#include "widgets/waiting/timed_behaviours.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct EffectAssets {
  FakeAssets content;  // outlives the scene, which gives its assets back
};

// Bases are destroyed in reverse order, so EffectAssets must stand before Interface for content to
// outlive the scene.
struct EffectsTest : testing::Test, EffectAssets, Interface {
  EffectsTest() {
    sparks.Prototype().AddComponent<ParticleSystem>().rate = 100;
    dancer.Prototype().AddComponent<UIModel>();
    dancer.Prototype().AddComponent<SkeletonAnimation>();
    content.assets = {{"Sparks", &sparks}, {"FxSparkle", &sparks}, {"Dancer", &dancer}};
  }
  UIParticleEffect& Effect(std::string name = "Sparks", Node* parent = nullptr) {
    auto& effect = Add<UIParticleEffect>("effect", parent);
    effect.uiEffectName = std::move(name);
    return effect;
  }
  // Gives an empty reference when no particle system hangs below the effect, which the tests read
  // as nothing being shown.
  static Ref<ParticleSystem> Shown(const Component& effect) {
    return effect.node().GetComponentInChildren<ParticleSystem>();
  }
  Callback<> Counter() {
    return [this] { ++calls; };
  }

  Template sparks{world.NewNode("Sparks", &world.Dormant())};
  Template dancer{world.NewNode("Dancer", &world.Dormant())};
  int calls = 0;
};

TEST_F(EffectsTest, ATimedPlayWaitsEndsAndCallsBackOnce) {
  content.at_once = true;
  auto& effect = Effect();
  // A default frame lasts 1/32 second. The 15 frames end at 0.47, before the delay of 0.5 is over;
  // 75 end at 2.34, and 81 at 2.53, just past 0.5 + 2.
  effect.Play(2, Counter(), 0.5f);
  Frames(15);
  EXPECT_FALSE(Shown(effect));
  Frames(60);
  EXPECT_GT(Shown(effect)->Count(), 0);
  Frames(6);
  EXPECT_FALSE(Shown(effect));
  EXPECT_EQ(calls, 1);

  effect.Play();
  Frames(100, 1);
  EXPECT_TRUE(effect.IsPlaying());
  // Stopping drops the callback of this play, whichever flag Stop gets, so calls stays at 1. The
  // asset was requested once for all three plays.
  effect.Play(1, Counter());
  effect.Stop(false);
  effect.Stop(true);
  EXPECT_EQ(calls, 1);
  EXPECT_THAT(content.requests, ElementsAre("Sparks"));
}

TEST_F(EffectsTest, AnOffsetLiesTheOtherWayWhereOneReadsFromTheRight) {
  content.at_once = true;
  for (const bool from_right : {false, true}) {
    SetReadsFromRight(from_right);
    auto& effect = Effect();
    effect.effectOffset = {-26, 5, 0};
    effect.Play();
    // Just x is mirrored; y and z stay as they were given.
    EXPECT_EQ(effect.particleGO()->Position(), Vec3(from_right ? 26 : -26, 5, 0));
  }
  SetReadsFromRight(false);
}

TEST_F(EffectsTest, ALateArrivalFollowsWhatHappenedMeanwhile) {
  auto &playing = Effect(), &stopped = Effect(), &destroyed = Effect();
  for (auto* effect : {&playing, &stopped, &destroyed}) effect->Play();
  stopped.Stop();
  destroyed.node().DestroyNow();
  // All three requests are answered, though one effect has been stopped and another destroyed in
  // the meantime. One asset is given back at this point.
  for (int i = 0; i < 3; ++i) content.Arrive("Sparks");
  EXPECT_TRUE(Shown(playing));
  EXPECT_FALSE(Shown(stopped));
  EXPECT_EQ(content.released.size(), 1u);
  playing.Clear();
  // Finds nothing left to give back, so the count rises by one and not by two.
  playing.Clear();
  EXPECT_EQ(content.released.size(), 2u);
}

TEST_F(EffectsTest, OnlyWhatLoopsGoesOnWhenItsPanelComesBack) {
  content.at_once = true;
  for (const bool loops : {true, false}) {
    // Set on the prototype before the effect plays, so the copy that is shown carries it.
    // Switching the node off and on ends a play that does not loop, but Play can start it again.
    sparks.Prototype().GetComponent<ParticleSystem>()->loop = loops;
    auto& effect = Effect();
    effect.Play();
    effect.node().SetActive(false);
    effect.node().SetActive(true);
    EXPECT_EQ(Shown(effect) != nullptr, loops);
    effect.Play();
    EXPECT_TRUE(Shown(effect));
  }
}

TEST_F(EffectsTest, AnUnknownEffectSparklesAndIsLoggedOnce) {
  content.at_once = true;
  LoggedLines log;
  for (int i = 0; i < 2; ++i) {
    auto& effect = Effect("Nobody");
    effect.Play();
    // content holds nothing called Nobody, so another effect is shown in its place.
    EXPECT_TRUE(Shown(effect));
  }
  EXPECT_THAT(log.Take(), ElementsAre("there is no effect Nobody"));
}

TEST_F(EffectsTest, AnEffectFollowsItsWidgetsOrderAndAlpha) {
  content.at_once = true;
  // The second panel gives own something to be drawn after: raising the depth of own moves its
  // picture to a later queue, and the effect must follow at renderQue behind it.
  auto &own = Add<UIPanel>("own"), &other = Add<UIPanel>("other");
  Add<UITexture>("picture", &other.node()).SetTexture(&letter);
  auto& picture = Add<UITexture>("picture", &own.node());
  picture.SetTexture(&letter);
  auto& effect = Effect("Sparks", &own.node());
  effect.layerWidget = &picture;
  effect.renderQue = 1;
  effect.Play();
  Frame();
  const int before = Shown(effect)->RenderQueue();
  own.SetDepth(5);
  own.SetAlpha(0.5f);
  Frame();
  EXPECT_GT(Shown(effect)->RenderQueue(), before);
  EXPECT_EQ(Shown(effect)->RenderQueue(), picture.GetDrawCall()->render_queue + 1);
  EXPECT_EQ(Shown(effect)->opacity, 0.5f);
}

TEST_F(EffectsTest, AListOfEffectsShowsOneAtATime) {
  auto& list = Add<UIParticleEffectList>("list");
  list.effects = {&dancer, &sparks};
  list.Init(1);
  const auto first = Shown(list);
  list.Init(1);
  Frame();
  // Two empty references would compare equal as well, so first is tested too.
  EXPECT_TRUE(first && Shown(list) == first);
  list.Init(-1);
  EXPECT_THAT(list.node().Children(), IsEmpty());
}

TEST_F(EffectsTest, ASkeletonIsHandedOverOnceAPlayAndReleasedOnce) {
  auto& ctrl = Add<SkeletonAnimationCtrl>("ctrl");
  auto& layer = Add<UIWidget>("layer");
  ctrl.skeletonName = "Dancer";
  ctrl.layerWidget = &layer;
  ctrl.Play([&](SkeletonAnimation& figure) {
    figure.loop = false;
    figure.Complete.Add(Counter());
  });
  Frame();
  content.Arrive("Dancer");
  layer.SetDepth(7);
  Frames(100, 0.1);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(ctrl.node().GetComponentInChildren<UIModel>()->Depth(), 7);
  // The figure is already there, so it is handed over within this call, without another request.
  ctrl.Play([&](SkeletonAnimation&) { ++calls; });
  EXPECT_EQ(calls, 2);
  ctrl.Clear();
  ctrl.node().DestroyNow();
  EXPECT_THAT(content.requests, ElementsAre("Dancer"));
  EXPECT_THAT(content.released, ElementsAre("Dancer"));
}

TEST_F(EffectsTest, OnlyASoftPanelClipsFreeParticles) {
  for (const Clipping clipping : {Clipping::Soft, Clipping::Keep}) {
    auto& panel = Add<UIPanel>("panel");
    panel.clipping = clipping;
    panel.clipSize = Vec2{200, 100};
    panel.node().AddComponent<ParticleClip>();
    Frames(30, 0.1);
    // Added after the clip has been running for 3 seconds, so the clip has to find systems that
    // join later, here within 0.7 seconds.
    auto& late = Add<ParticleSystem>("late", &panel.node());
    Frames(7, 0.1);
    EXPECT_EQ(late.clip.region.width, clipping == Clipping::Soft ? 200 : 0);
  }
}

TEST_F(EffectsTest, CountDownsCallBackOnce) {
  const Ref<Node> gone = &NewNode("gone");
  gone->AddComponent<AutoDestroy>().SetDestroy(0, Counter(), true);
  auto &idle = Add<AutoDisable>("idle"), &kept = Add<AutoDisable>("kept");
  auto& hidden = Add<AutoDestroy>("hidden");
  idle.SetDisable(0, Counter(), true);
  kept.SetDisable(0.1f, Counter(), false);
  // With false the node is just switched off when the time is up. With true, as for gone, it is
  // destroyed and the reference becomes empty.
  hidden.SetDestroy(0.1f, Counter(), false);
  Frames(10);
  EXPECT_FALSE(gone);
  EXPECT_FALSE(hidden.node().IsActive());
  hidden.node().SetActive(true);
  Frames(10);
  EXPECT_TRUE(idle.Running() && kept.Running() && hidden.Running());
  // Four countdowns were set and three call back; switching hidden on again does not bring a
  // second call.
  EXPECT_EQ(calls, 3);
}

TEST_F(EffectsTest, DelaysShowHideAndStartLate) {
  auto& late = Add<Delay>("late");
  Node& child = NewNode("child", &late.node());
  child.SetActive(false);
  auto& brief = Add<DelayInactive>("brief");
  brief.lifetime = 1;
  // Called by hand so that the count starts with the lifetime just set.
  brief.OnEnable();
  auto& particles = Add<ParticleSystem>("particles");
  particles.node().AddComponent<Delay_Add>().TimeDelay = 1;
  // The checks at 0.9 and 1.4 seconds lie on either side of the 1 second that brief and particles
  // are given.
  Frames(9, 0.1);
  EXPECT_TRUE(!late.Running() && brief.Running() && particles.Count() == 0);
  Frames(5, 0.1);
  EXPECT_TRUE(child.IsActiveInScene() && !brief.Running() && particles.Count() > 0);
}

TEST_F(EffectsTest, EffectsAreFittedWithoutAddingUp) {
  auto& size = Add<ParticleSize>("effect");
  auto& part = Add<ParticleSystem>("part", &size.node(), {10, 0});
  // Each factor applies to the original values: x goes from 10 to 30, not to 10 * 2 * 3 = 60.
  for (const float factor : {2.0f, 3.0f}) size.Resize(factor, true);
  EXPECT_EQ(part.node().Position().x, 30);
  EXPECT_EQ(part.startSpeed.x, 150);

  MainScreen().pixel_width = 960;
  size.node().AddComponent<ParticleAdaption>();
  Frame();
  EXPECT_FLOAT_EQ(part.sizeMultiplier, 3 * 0.75f);

  part.node().AddComponent<ParticleQuality>().emQuality = EmParticleQuality::High;
  size.node().AddComponent<ParticleQuality>().emQuality = EmParticleQuality::Middle;
  ParticleQualityManager::ChangeDeviceLevel(EmDeviceLevel::Middle);
  ParticleQualityManager::ChangeParticleQuality(size.node());
  // The level is static and is put back for later tests. The nodes keep the state that
  // ChangeParticleQuality gave them at the middle level.
  ParticleQualityManager::ChangeDeviceLevel(EmDeviceLevel::High);
  EXPECT_TRUE(size.Running() && !part.Running());
}

TEST_F(EffectsTest, ATemplatesBehavioursTurnScrollSortAndEndIt) {
  auto& part = Add<ParticleSystem>("part");
  const Ref<Node> node = &part.node();
  node->AddComponent<RotateThis>().rotation = Vec3(0, 0, 90);
  node->AddComponent<ControlParticle>().renderQueue = 3100;
  node->AddComponent<ParticleRotate>().Rotate(30);
  node->AddComponent<DestroyAfterLifetime>();
  auto& scroll = node->AddComponent<test_uv>();
  scroll.play = true;
  scroll.x1speed = 0.5f;
  // These frames make one second, so a speed of 0.5 moves the texture by 0.5 and 90 degrees a
  // second turn the node by 90. The lifetime ends during the 34 frames that follow.
  Frames(32);
  EXPECT_NEAR(node->Rotation().Angles().z, 90, 0.1);
  EXPECT_EQ(part.startAngle, Vec2(30, 30));
  EXPECT_EQ(part.OwnMaterial().TextureOffset(), Vec2(0.5f, 0));
  EXPECT_EQ(part.RenderQueue(), 3100);
  EXPECT_EQ(Material::Plain().RenderQueue(), 3000) << "everything else is drawn with that one";
  Frames(34);
  EXPECT_FALSE(node);
}

TEST_F(EffectsTest, RealTimeParticlesMoveWhileTheGameStandsStill) {
  auto &usual = Add<ParticleSystem>("usual"), &real = Add<ParticleSystem>("real");
  real.node().AddComponent<RealTimeParticle>();
  world.SetTimeScale(0);
  Frames(16);
  EXPECT_EQ(usual.Count(), 0);
  EXPECT_NEAR(real.Count(), 5, 1);
}

TEST_F(EffectsTest, AFadeCoversUncoversAndIgnoresASecondOne) {
  std::vector<int64_t> frames;
  const Callback<> note = [&, start = world.Clock().frame] { frames.push_back(world.Clock().frame - start); };
  // At 0.02 a frame, covering for 0.5 seconds ends at frame 25 and uncovering for 0.1 at frame 30.
  // The second call comes while this one runs, so neither of its callbacks is called.
  AutoFade::DoTrick(note, note, 0.5f, 0.1f, {});
  AutoFade::DoTrick(Counter(), Counter(), 0, 0, {});
  Frames(25, 0.02);
  EXPECT_EQ(AutoFade::Instance().FinalAlpha(), 1);
  Frames(10, 0.02);
  EXPECT_THAT(frames, ElementsAre(25, 30));
  EXPECT_EQ(calls, 0);
  EXPECT_FALSE(AutoFade::Fading());
}

TEST_F(EffectsTest, AWiggleSwingsRestsAndStopsWhereItIs) {
  auto& shake = Add<UIShakeCtrl>("card");
  // Brings the angle into the range around 0, so that 356 reads as -4, and rounds away small
  // errors.
  const auto tilt = [&] { return std::round(std::remainder(shake.node().Rotation().Angles().z, 360.0f)); };
  shake.StartShake({0, 0, -4}, {0, 0, 4}, {}, 0.25f, 0.6f, 0.25f);
  std::vector<float> tilts;
  for (int i = 0; i < 8; ++i, tilts.push_back(tilt())) Frame(0.125);
  // Samples lie 0.125 seconds apart. The card reaches 4 at 0.25 and -4 at 0.5, rests upright from
  // 0.625 to 0.875 and is at 4 again at 1.0, so swing and rest repeat after 0.75 seconds.
  EXPECT_THAT(tilts, ElementsAre(0, 4, 0, -4, 0, 0, 0, 4));
  shake.StopShake();
  Frames(3);
  EXPECT_EQ(tilt(), 4);
}

TEST_F(EffectsTest, WhatWaitsRocksOnThroughRedrawsAndStandsStraightAfterwards) {
  auto& shake = Add<UIShakeCtrl>("chest");
  const auto tilt = [&] { return std::round(std::remainder(shake.node().Rotation().Angles().z, 360.0f)); };
  shake.shakeOnceTime = 0.25f;
  std::vector<float> tilts;
  for (int i = 0; i < 4; ++i, tilts.push_back(tilt())) {
    // Called before each frame, as a redraw would do. If it started the swing anew, each sample
    // would be 0 like the first.
    shake.Rock(true);
    Frame(0.125);
  }
  EXPECT_THAT(tilts, ElementsAre(0, 3, 0, 0));
  shake.Rock(false);
  EXPECT_EQ(tilt(), 0);
  shake.sway = 5;
  Frames(26);
  EXPECT_EQ(tilt(), 5);
}

TEST_F(EffectsTest, GroupsOfBarsFillOneAfterTheOther) {
  auto &first = Add<UIProgressBar>("first"), &second = Add<UIProgressBar>("second");
  second.SetValue(0);
  // The second group waits for the first. The bars take 1 and 3 seconds, or 8 + 24 = 32 steps of
  // 0.125, so one callback has come after 30 steps and both after 34.
  SliderManager::Instance().StartSliderEffect({{{&first, 1, Counter()}}, {{&second, 3, Counter()}}});
  const auto pass = [&](int frames) {
    for (; frames > 0; --frames, Frame(0.125)) SliderManager::Instance().Update();
  };
  pass(4);
  EXPECT_EQ(first.Value(), 0.5f);
  EXPECT_EQ(second.Value(), 0);
  pass(26);
  EXPECT_EQ(calls, 1);
  pass(4);
  EXPECT_EQ(calls, 2);
}

}  // namespace
}  // namespace game
