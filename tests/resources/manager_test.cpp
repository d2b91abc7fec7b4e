/*
 * Runs requests for assets, instances, packages and scenes through the manager and checks when
 * they complete, how many references they take and what stays open. A test registers packages,
 * calls Open, makes its requests and then steps frames with Wait or Frame, since nothing that
 * needs loading completes before that. Reference counts are read back from the cache, so they show
 * what a request or release really changed. Later tests leave scenes at awkward moments, even from
 * inside completions, and check that dropped requests are not told and that the next ones still
 * work.
 */
#include "resources/manager.h"

#include <gmock/gmock.h>

#include "engine/scene/template.h"
#include "stepped_content.h"
#include "support/log.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

class ManagerTest : public testing::Test, protected ContentFixture {
 protected:
  ManagerTest() {
    AddPackage("texts", {{"a.txt", "A"}, {"b.txt", "B"}});
    AddPackage("panels", {{"Cell.prefab", R"({"name": "cell"})"}, {"Bar.prefab", R"({"name": "bar"})"}});
  }
  // Gives -1 when the package is not cached or the asset is not loaded in it, so an expected 0
  // also proves that the asset is still there. The name must be in the map, because the bundle
  // info is dereferenced unchecked.
  int32_t References(const std::string& name) {
    const BundleResource* bundle = manager.Cache().Find(manager.GetBundleInfo(name)->Name());
    const LoadedAsset* asset = bundle ? bundle->Find(name) : nullptr;
    return asset ? asset->Reference() : -1;
  }
  // Four steps are enough here for a package to open and its instance to be built. The caller owes
  // a ReleaseInstance for what it gets.
  Ref<Node> Take(const std::string& name) {
    const auto task = manager.Instantiate(name);
    Wait(4);
    return task.GetResult();
  }
};

TEST_F(ManagerTest, RequestsOfOneAssetShareItsLoadAndTakeOneReferenceEach) {
  Open();
  Names order;
  // The name is copied into the callback because the argument is gone when the callback runs; only
  // the list is shared.
  const auto note = [&](const std::string& who) { return [&, who] { order.push_back(who); }; };
  manager.GetAsset<TextAsset>("a.txt").OnCompleted(note("first"));
  manager.PreloadAsset("a.txt").OnCompleted(note("preload"));
  const auto last = manager.GetAsset<TextAsset>("a.txt");
  last.OnCompleted(note("last"));
  EXPECT_THAT(order, IsEmpty());
  Wait();
  EXPECT_THAT(order, ElementsAre("first", "preload", "last"));
  EXPECT_EQ(last.GetResult()->Bytes(), "A");
  // Two GetAsset calls count one each and the preload counts nothing, so three requests make 2.
  EXPECT_EQ(References("a.txt"), 2);
  EXPECT_THAT(content.opened, ElementsAre("texts"));

  // What is already loaded completes inside the call, with no frame between, and still takes its
  // own reference.
  EXPECT_TRUE(manager.GetAsset<TextAsset>("a.txt").IsCompleted());
  EXPECT_EQ(References("a.txt"), 3);
  // Five releases meet three references: the count stops at 0 and does not go negative.
  for (int i = 0; i < 5; ++i) manager.ReleaseAsset("a.txt");
  EXPECT_EQ(References("a.txt"), 0);
}

TEST_F(ManagerTest, UnknownNamesAndWrongClassesFail) {
  Open();
  LoggedLines log;
  EXPECT_THROW(manager.GetAsset<TextAsset>("x.txt"), GameError);
  EXPECT_THROW(manager.ReleaseAsset("x.txt"), GameError);
  EXPECT_THROW(manager.PreloadAsset("x.txt").GetResult(), GameError);
  EXPECT_THROW(manager.Instantiate("x.txt").GetResult(), GameError);
  EXPECT_THROW(manager.PreloadAssetBundle("x").GetResult(), GameError);
  EXPECT_THAT(log.Take(), IsEmpty());
  // The callback form does not throw. It logs the unknown name and leaves the callback uncalled,
  // whereas the forms above throw and log nothing.
  manager.GetAsset<TextAsset>("x.txt", [](const std::string&, Ref<TextAsset>) { ADD_FAILURE(); });
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("There is no asset x.txt")));

  // The class can only be compared once the asset is loaded, so the first request fails through
  // its task. By the second the asset is there and the call itself throws. Neither keeps a
  // reference.
  const auto wrong = manager.GetAsset<Template>("a.txt");
  Wait();
  EXPECT_THROW(wrong.GetResult(), GameError);
  EXPECT_THROW(manager.GetAsset<Template>("a.txt"), GameError);
  EXPECT_EQ(References("a.txt"), 0);
}

TEST_F(ManagerTest, ARequestFromWithinACompletionIsServed) {
  Open();
  Names got;
  manager.PreloadAssetBundle("texts").OnCompleted([&] {
    // The package is there, and is about to deliver what others asked of it.
    manager.GetAsset<TextAsset>("a.txt",
                                [&](const std::string& name, Ref<TextAsset>) { got.push_back(name); });
  });
  manager.GetAsset<TextAsset>("a.txt", [&](const std::string& name, Ref<TextAsset>) {
    got.push_back(name);
    manager.GetAsset<TextAsset>("b.txt", [&](const std::string& b, Ref<TextAsset>) { got.push_back(b); });
  });
  Wait();
  // Both requests for a.txt are served before b.txt, which is asked for only from inside one of
  // those deliveries.
  EXPECT_THAT(got, ElementsAre("a.txt", "a.txt", "b.txt"));
  EXPECT_EQ(References("a.txt"), 2);
}

TEST_F(ManagerTest, ABrokenPackageEndsItsRequestsAndIsTriedAnewNextTime) {
  Open();
  // Written after Open, so the map still lists the package and the failure shows only when it is
  // opened.
  folder.Write("panels", "no package");
  LoggedLines log;
  const auto asset = manager.GetAsset<Template>("Cell.prefab");
  const auto instance = manager.Instantiate("Bar.prefab");
  Wait();
  // A package that cannot be opened ends its requests with an empty result, not with an exception.
  EXPECT_FALSE(asset.GetResult());
  EXPECT_FALSE(instance.GetResult());
  // Two requests failed, but the package is reported once.
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("panels")));
  EXPECT_FALSE(manager.HasLoading());

  // The same path now holds a good package. The earlier failure must not be remembered, or this
  // request would come back empty.
  WritePackage(folder.Path("panels"), {{"Bar.prefab", R"({"name": "bar"})"}});
  EXPECT_EQ(Take("Bar.prefab")->Name(), "bar");
}

TEST_F(ManagerTest, InstancesComeInTheOrderOfRequestsAFewInAFrame) {
  Open();
  std::vector<KXTask<Ref<Node>>> tasks;
  // The most urgent priority comes last on purpose: the instances must still follow the order of
  // the requests.
  for (const auto priority : {LoadPriority::LowLoad, LoadPriority::Default, LoadPriority::HighestPrior})
    tasks.push_back(manager.Instantiate("Cell.prefab", priority));
  const auto done = [&] {
    return std::count_if(tasks.begin(), tasks.end(), [](auto& t) { return t.IsCompleted(); });
  };
  // Steps until the first instance appears. Two are finished in that same frame and the third
  // needs another, so the count goes 0, 2, 3.
  while (done() == 0) {
    content.Finish();
    Frame();
  }
  EXPECT_EQ(done(), 2);
  EXPECT_FALSE(tasks[2].IsCompleted());
  Frame();
  EXPECT_EQ(done(), 3);
  EXPECT_NE(tasks[0].GetResult(), tasks[1].GetResult());
  EXPECT_EQ(References("Cell.prefab"), 3);
}

TEST_F(ManagerTest, AReturnedInstanceServesTheNextUserOnce) {
  Open();
  const Ref<Node> cell = Take("Cell.prefab");
  manager.ReleaseInstance("Cell.prefab", cell);
  // The second return of the same node must change nothing. Otherwise the pool would hold it twice
  // and hand it to two users below.
  manager.ReleaseInstance("Cell.prefab", cell);
  EXPECT_EQ(References("Cell.prefab"), 0);
  EXPECT_FALSE(cell->IsActive());
  // The pool holds one node, so the first request completes at once with it and the second has to
  // wait for a new one.
  const auto again = manager.Instantiate("Cell.prefab"), other = manager.Instantiate("Cell.prefab");
  EXPECT_EQ(again.GetResult(), cell);
  EXPECT_FALSE(other.IsCompleted());
  Wait(2);
  EXPECT_NE(other.GetResult(), cell);

  manager.ReleaseInstance("Cell.prefab", cell);
  // Destroys a node while it lies in the pool. The next request has to pass over it and deliver a
  // living one.
  cell->DestroyNow();
  EXPECT_TRUE(Take("Cell.prefab"));
}

class Screen : public Component {
 public:
  // Waits twice in a row, so a test can destroy the component during either wait. The cell is set
  // between the two, which tells the test that the first wait is over and the text is now pending.
  KXTask<> Open(KXResourceManager& manager) {
    const auto task = manager.Instantiate("Cell.prefab");
    cell = co_await task;
    const auto text = manager.GetAsset<TextAsset>("a.txt");
    co_await text;
  }
  Ref<Node> cell;
};

TEST_F(ManagerTest, WhatArrivesForAClosedScreenIsGivenBack) {
  Open();
  auto& early = world.NewNode().AddComponent<Screen>();
  early.Open(manager);
  auto& late = world.NewNode().AddComponent<Screen>();
  late.Open(manager);
  early.node().DestroyNow();
  // Stops as soon as the second screen has its cell, while its wait for a.txt is still open.
  while (!late.cell) {
    content.Finish();
    Frame();
  }
  // The instance meant for the destroyed screen went back, so only the living screen's reference
  // is left.
  EXPECT_EQ(References("Cell.prefab"), 1);
  // Naming the component next to the callback ties the request to it: once the component is
  // destroyed, the callback is not called.
  manager.GetAsset<TextAsset>("b.txt", {&late, [](const std::string&, Ref<TextAsset>) { ADD_FAILURE(); }});
  manager.Instantiate("Bar.prefab", {&late, [](const std::string&, Ref<Node>) { ADD_FAILURE(); }});
  late.node().DestroyNow();
  Wait();
  // 0 and not -1: the assets did load, and the references taken for the closed screen were
  // returned.
  EXPECT_EQ(References("a.txt"), 0);
  EXPECT_EQ(References("b.txt"), 0);
  EXPECT_EQ(References("Bar.prefab"), 0);
}

TEST_F(ManagerTest, LeavingASceneDropsRequestsAndTheNextOneStartsAfresh) {
  Open();
  bool told = false;
  manager.GetAsset<TextAsset>("a.txt").OnCompleted([&] { told = true; });
  manager.Instantiate("Cell.prefab").OnCompleted([&] { told = true; });
  const auto idle = manager.WaitForLoadCompletion();
  // Everybody who waits for the manager to become idle gets the same task.
  EXPECT_EQ(idle, manager.WaitForLoadCompletion());
  manager.TryDoLeaveScene();
  manager.DoLeaveScene();
  // Leaving the scene drops the requests, but loads already under way still have to end before the
  // manager counts as idle.
  EXPECT_FALSE(idle.IsCompleted());
  Wait();
  EXPECT_FALSE(told);
  EXPECT_TRUE(idle.IsCompleted());
  const auto again = manager.GetAsset<TextAsset>("a.txt");
  Wait();
  EXPECT_EQ(again.GetResult()->Bytes(), "A");
}

TEST_F(ManagerTest, WhoeverStillWaitsWhenTheSceneIsLeftIsNotTold) {
  Open();
  Names told;
  for (const std::string name : {"first", "second"}) {
    // Both texts are copied into the inner callback, because the loop variable and the argument no
    // longer exist when it runs.
    const auto tell = [&, name](const std::string& what) {
      return [&, name, what] {
        told.push_back(name + what);
        manager.DoLeaveScene();
      };
    };
    manager.GetAsset<TextAsset>("a.txt").OnCompleted(tell(" asset"));
    manager.PreloadAssetBundle("panels").OnCompleted(tell(" package"));
  }
  Wait();
  // The package completes before any asset, and its first listener leaves the scene. The second
  // listener and both asset requests are dropped with it, so one entry remains of four.
  EXPECT_THAT(told, ElementsAre("first package"));
  // The same for two listeners of one asset: the first leaves, the second must not be told.
  manager.GetAsset<TextAsset>("a.txt").OnCompleted([&] { manager.DoLeaveScene(); });
  manager.GetAsset<TextAsset>("a.txt").OnCompleted([&] { told.push_back("late"); });
  Wait();
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(ManagerTest, ASceneMayBeLeftFromWithinAnyCompletion) {
  Open();
  for (const std::string trigger : {"package", "asset", "instance"}) {
    const auto leave = [&] { manager.DoLeaveScene(); };
    for (int i = 0; i < 3; ++i) {
      // Only the first request of the chosen kind leaves the scene. The others are there to be
      // waiting in the manager's lists at that moment.
      manager.GetAsset<TextAsset>(i ? "b.txt" : "a.txt").OnCompleted([&, i] {
        if (trigger == "asset" && i == 0) leave();
      });
      manager.Instantiate("Cell.prefab").OnCompleted([&, i] {
        if (trigger == "instance" && i == 0) leave();
      });
      manager.PreloadAssetBundle("texts").OnCompleted([&, i] {
        if (trigger == "package" && i == 0) leave();
      });
    }
    Wait();
    EXPECT_FALSE(manager.HasLoading()) << trigger;
    EXPECT_TRUE(Take("Bar.prefab")) << trigger;
    // Empties the cache so that the next trigger again meets packages that have to be opened.
    manager.Cache().ForceReleaseAll();
  }
  // Every package opened during the three rounds has been closed again.
  EXPECT_THAT(content.open_counts, IsEmpty());
}

TEST_F(ManagerTest, ASceneChangeReleasesWhatNobodyHolds) {
  constexpr int32_t kLarge = 10 << 20;
  // Both packages depend on the shared one, and each of the three is given a size of 10 << 20,
  // which is 10485760.
  AddPackage("city", {{"City.prefab", "{}"}}, {"shared"}, kLarge);
  AddPackage("battle", {{"Battle.prefab", "{}"}}, {"shared"}, kLarge);
  AddPackage("shared", {{"Lamp.prefab", "{}"}}, {}, kLarge);
  Open();
  const Ref<Node> city = Take("City.prefab"), battle = Take("Battle.prefab");
  manager.ReleaseInstance("City.prefab", city);
  manager.DoLeaveScene();
  const auto open = [&] {
    Names names;
    // Keeps what follows the last slash. Without a slash, npos + 1 wraps to 0 and the whole path
    // is kept.
    for (const auto& [path, count] : content.open_counts) names.push_back(path.substr(path.rfind('/') + 1));
    return names;
  };
  // The battle instance is still held, which keeps its package and the shared one it depends on.
  // Only the city package goes.
  EXPECT_THAT(open(), UnorderedElementsAre("battle", "shared"));
  Frame();
  EXPECT_FALSE(city) << "pooled instances go with their package";
  EXPECT_TRUE(battle);

  manager.ReleaseInstance("Battle.prefab", battle);
  manager.DoLeaveScene();
  // Nobody holds the shared package any more, yet one package of this size may stay in the cache.
  EXPECT_THAT(open(), ElementsAre("shared")) << "small enough now";

  LoggedLines log;
  // Destroyed without ReleaseInstance, so the count still says 1 when the scene is left, and the
  // log names the asset.
  Take("Battle.prefab")->DestroyNow();
  manager.DoLeaveScene();
  EXPECT_THAT(log.Take(), Contains(HasSubstr("1 instances of Battle.prefab were destroyed, not given back")));
}

TEST_F(ManagerTest, ScenesLoadAfterTheirPackage) {
  AddPackage("arena", {{"Arena.scene", "{}"}});
  Open();
  EXPECT_EQ(manager.GetSceneLoadProgress(), -1);
  const auto scene = manager.LoadScene("Arena.scene", /*additive=*/false);
  // One step opens the package, and only then is the scene itself asked for. The progress is -1
  // before any scene load, 0 while it is pending and 1 at its end.
  Wait(1);
  EXPECT_THAT(content.Pending(), ElementsAre("scene Arena"));
  EXPECT_EQ(manager.GetSceneLoadProgress(), 0);
  // Asks the repository directly, past the manager, for a scene whose load is still pending; this
  // must fail without disturbing the first load.
  EXPECT_THROW(manager.GetBundleInfo("Arena.scene")->Repository->LoadScene("Arena.scene", false).GetResult(),
               GameError);
  Wait(1);
  EXPECT_TRUE(scene.IsCompleted());
  EXPECT_EQ(manager.GetSceneLoadProgress(), 1);
  EXPECT_TRUE(manager.Cache().Find("arena")->IsSceneBundle);
  EXPECT_THROW(manager.LoadScene("Nowhere.scene", false).GetResult(), GameError);
}

TEST_F(ManagerTest, AWholePackageLoadsInStoredOrderOutsideTheCache) {
  AddPackage("tables", {{"HeroTemplateVO.bytes", "2"}, {"AreaTemplateVO.bytes", "1"}});
  Open();
  const auto all = manager.LoadAssetBundleAllAssets("tables");
  // An unknown package gives an empty list here, not an error.
  const auto none = manager.LoadAssetBundleAllAssets("nothing");
  Wait(1);
  Names names;
  for (const auto& asset : all.GetResult()) names.push_back(asset->Name());
  // The order is that of the package, not alphabetical, and the names have lost their extension.
  EXPECT_THAT(names, ElementsAre("HeroTemplateVO", "AreaTemplateVO"));
  EXPECT_THAT(none.GetResult(), IsEmpty());
  EXPECT_FALSE(manager.Cache().Find("tables"));
}

}  // namespace
}  // namespace game
