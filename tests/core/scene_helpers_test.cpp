/*
 * Checks the helpers that tie components, singletons, routines and queued calls to a world. Much
 * of this takes effect only when a frame runs, so the tests drive the frames themselves.
 */
#include <gmock/gmock.h>

#include <thread>

#include "core/main_thread.h"
#include "core/nodes.h"
#include "core/singleton.h"
#include "core/singleton_behaviour.h"

namespace game {
namespace {

using testing::ElementsAre;

struct SceneHelpers : testing::Test {
  World world;
};

struct OnlyOne : KXCore::SingletonBehaviour<OnlyOne> {};

TEST_F(SceneHelpers, TheFirstOfAComponentStaysUntilItsEnd) {
  const Ref<OnlyOne> first = &world.NewNode().AddComponent<OnlyOne>();
  const Ref<Node> other = &world.NewNode();
  other->AddComponent<OnlyOne>();
  // The surplus component is gone after this frame. Neither it nor a null instance displaces the
  // first, which stays until its node is destroyed.
  world.Frame(0.1);
  EXPECT_FALSE(other->GetComponent<OnlyOne>());
  OnlyOne::SetInstance(nullptr);
  EXPECT_EQ(OnlyOne::Instance(), first);
  first->node().DestroyNow();
  EXPECT_FALSE(OnlyOne::Instance());
}

TEST_F(SceneHelpers, ASingletonMayUseItselfWhileItIsSetUp) {
  struct Service : KXCore::Singleton<Service> {
    // Asking for the instance during its own setup must return this same object and not start
    // another setup.
    void InitSingleton() override { self = &Instance(); }
    Service* self = nullptr;
  };
  EXPECT_EQ(Service::Instance().self, &Service::Instance());
}

// The count is held by reference across the wait, so it must outlive the routine.
Routine CountTwice(int& count) {
  ++count;
  co_await Seconds(1);
  ++count;
}

TEST_F(SceneHelpers, RoutinesAndQueuedWorkOutliveTheScene) {
  int steps = 0, stopped = 0;
  std::vector<double> times;
  const auto note = [&] { times.push_back(world.Clock().time); };
  CoroutineManager::StartCoroutine(CountTwice(steps));
  // Starting only queues a routine, so one stopped before the next frame does not even make its
  // first step.
  CoroutineManager::StopCoroutine(CoroutineManager::StartCoroutine(CountTwice(stopped)));
  EXPECT_EQ(steps, 0);
  // The calls come from another thread but run in frames. Joining at once makes sure that both are
  // queued before the first frame.
  std::jthread([&] {
    Loom::QueueOnMainThread(note, 2);
    Loom::QueueOnMainThread(note);
  }).join();
  // The scene is cleared after each frame. Ten frames make 2.5 seconds, enough for the routine's
  // second step at about one second and the call delayed by two.
  for (int frame = 0; frame < 10; ++frame, world.ClearScene()) world.Frame(0.25);
  EXPECT_EQ(steps, 2);
  EXPECT_EQ(stopped, 0);
  EXPECT_THAT(times, ElementsAre(0.25, 2));
}

TEST_F(SceneHelpers, AListReusesItsChildren) {
  Node& list = world.NewNode();
  world.NewNode("p", &list);
  // The names run p12x1, p8x1, p4x1, p0x1. Showing three afterwards hides the fourth entry, p0x1,
  // without destroying it.
  UIUtils::ShowChildren(&list, 4, [](Node& entry, int32_t i) { entry.SetName(Join("p", 12 - 4 * i, "x1")); });
  UIUtils::ShowChildren(&list, 3);
  std::vector<Ref<Node>> entries(list.Children().begin(), list.Children().end());
  // Sorting by text would put p12x1 before p4x1; by number it comes last.
  MUtils::SortGoByNumberInName(entries);
  std::string names;
  for (const Ref<Node>& entry : entries) names += Join(entry->Name(), entry->IsActive() ? "+" : "-");
  EXPECT_EQ(names, "p0x1-p4x1+p8x1+p12x1+");
}

}  // namespace
}  // namespace game
