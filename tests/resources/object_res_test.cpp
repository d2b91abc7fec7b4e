/*
 * Drives resource handles through loading, reloading, renaming and destruction, and checks the log
 * of load steps. A handle is given a name and loads only when Load is called; its status moves
 * from None to Wait to Ok as frames pass. Reference and pool counts in the manager's cache show
 * whether each instance was given back, also when the handle ended before its instance arrived.
 */
#include "resources/object_res.h"

#include <gmock/gmock.h>

#include "resources/res_debugger.h"
#include "stepped_content.h"
#include "support/log.h"

namespace game {
namespace {

using testing::ElementsAre;

class ObjectResTest : public testing::Test, protected ContentFixture {
 protected:
  ObjectResTest() {
    AddPackage("fx", {{"Spark.prefab", R"({"name": "spark"})"}, {"Smoke.prefab", R"({"name": "smoke"})"}});
    Open();
    handle.SetName("Spark.prefab");
  }
  // Usable only once the package is cached and the asset loaded, since neither lookup is checked.
  const LoadedAsset& Spark() { return *manager.Cache().Find("fx")->Find("Spark.prefab"); }
  SceneObjectRes handle;
};

TEST_F(ObjectResTest, FollowsItsInstanceThroughItsLife) {
  int loaded = 0;
  handle.OnResLoaded = [&] { ++loaded; };
  handle.Load();
  EXPECT_EQ(handle.Status(), ResStatus::Wait);
  Wait();
  EXPECT_EQ(handle.Status(), ResStatus::Ok);
  const Ref<Node> spark = handle.Instance();
  world.ClearScene();
  EXPECT_EQ(spark->Name(), "spark") << "stays when the scene changes";
  // Loading again, or setting the name it already has, must not start anew: the callback count
  // stays at 1.
  handle.Load();
  handle.SetName("Spark.prefab");
  EXPECT_EQ(loaded, 1);

  handle.Reload();
  EXPECT_EQ(handle.Instance(), spark) << "given back and taken again";
  // From here a release destroys the instance and does not pool it. Changing the name releases the
  // old one, and the node is gone after the next frame.
  handle.DestoryOnRelease = true;
  handle.SetName("Smoke.prefab");
  Frame();
  EXPECT_FALSE(spark);
  EXPECT_EQ(Spark().Reference(), 0);
  // The new name alone loads nothing; Load has to be called again.
  handle.Load();
  Wait();
  EXPECT_EQ(handle.Instance()->Name(), "smoke");
}

TEST_F(ObjectResTest, WhatComesTooLateGoesBack) {
  handle.Load();
  handle.Destroy();
  // While the abandoned load is still under way the handle refuses new work. Once it has arrived
  // and gone to the pool, Load is allowed again, as further down.
  EXPECT_THROW(handle.Load(), GameError);
  EXPECT_THROW(handle.SetName("x"), GameError);
  Wait();
  EXPECT_EQ(handle.Status(), ResStatus::None);
  EXPECT_EQ(Spark().PoolCount(), 1u);

  auto gone = std::make_unique<ObjectRes>();
  gone->SetName("Smoke.prefab");
  gone->Load();
  gone = nullptr;
  Wait();
  EXPECT_EQ(manager.Cache().Find("fx")->Find("Smoke.prefab")->Reference(), 0);

  manager.Cache().ForceReleaseAll();
  handle.Load();
  handle.Destroy();
  manager.DoLeaveScene();
  // Leaving the scene dropped the request, so no arrival will reset the handle. This call brings
  // it back to None.
  handle.OnLeaveScene();
  EXPECT_EQ(handle.Status(), ResStatus::None);
}

TEST_F(ObjectResTest, AnObjectThatWasTakenOverEndsWithItsHandle) {
  const Ref<Node> node = &world.NewNode();
  // The temporary handle dies at the end of this statement and takes the node with it.
  SceneObjectRes().SetSceneObject(node);
  Frame();
  EXPECT_FALSE(node);
}

TEST(ResDebuggerTest, TellsAllStepsOfOneResource) {
  LoggedLines log;
  KXResDebugger::CollectResLoadStep("a", {KXResLoadStep::GetAsset, "1.5"}, false);
  KXResDebugger::CollectResLoadStep("b", {KXResLoadStep::GetAsset, "1.6"}, false);
  KXResDebugger::CollectResLoadStep("a", {KXResLoadStep::LoadOver, "2"}, true);
  // A heading and the two steps of a; the step of b is kept apart. Only the calls that pass true
  // write to the log.
  EXPECT_THAT(log.Take(),
              ElementsAre("The load of a", "a reached GetAsset at 1.5", "a reached LoadOver at 2"));
  KXResDebugger::ClearResLoadMap("a");
  KXResDebugger::CollectResLoadStep("a", {KXResLoadStep::LoadBegin, "3"}, true);
  // The heading and one step. Without the clearing, the two earlier steps would come along.
  EXPECT_EQ(log.Take().size(), 2u);
}

}  // namespace
}  // namespace game
