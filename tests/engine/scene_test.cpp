/*
 * Runs a World frame by frame and checks in which order its nodes and components are called. Diary
 * components write each callback into one shared log, which the tests take and compare. Time
 * passes only through the seconds given to world.Frame, so waits, delayed calls and fixed steps
 * end in exactly known frames. Other tests cover what happens when something ends in the middle of
 * a walk or a wait, how clones and templates bind their references, and how poses follow the
 * parents.
 */
#include <gmock/gmock.h>

#include "engine/scene/action.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Log = std::vector<std::string>;

// Shared by all tests and all components, so the fixture empties it before each test.
Log events;

// Returns the log and leaves it empty. It is also called for that alone, to drop the events of the
// set-up.
Log Take() { return std::exchange(events, {}); }

// Writes its life into the log.
class Diary : public Component {
 public:
  void OnWake() override { Write("wake"); }
  void OnEnable() override { Write("enable"); }
  void OnStart() override { Write("start"); }
  void OnUpdate() override { Write("update"); }
  void OnLateUpdate() override { Write("late"); }
  void OnDisable() override { Write("disable"); }
  void OnDestroy() override { Write("destroy"); }
  void F() { Write("f"); }
  void G() { Write("g"); }
  void Ping() { Write("ping " + node().Name()); }
  void Add(int32_t a, std::string b) { Write(b + std::to_string(a)); }

  // Runs after the event is in the log, still inside the callback, so a test can throw, destroy or
  // start something from there.
  std::function<void(const std::string&)> also;

 private:
  void Write(const std::string& event) {
    events.push_back(event);
    if (also) also(event);
  }
};
// Makes the class known by name to templates, and the listed methods to calls by name. G is left
// out and can only be reached through its pointer.
const ComponentClass<Diary, &Diary::F, &Diary::Ping, &Diary::Add> kDiary;

class SceneTest : public testing::Test {
 protected:
  SceneTest() { events.clear(); }
  // A 32nd of a second is exact in binary, so sums of frames carry no rounding: 8 of them are 0.25
  // seconds and 16 are 0.5.
  void Frames(int count, double seconds = 1.0 / 32) {
    for (int i = 0; i < count; ++i) world.Frame(seconds);
  }
  World world;
};

// B throws in its first update. The error is logged between B and C, C still has its turn, and in
// the next frame B is called again as if nothing had happened.
TEST_F(SceneTest, AnErrorEndsOneCallbackOnly) {
  Log order;
  for (const char* name : {"A", "B", "C"}) {
    auto& diary = world.NewNode(name).AddComponent<Diary>();
    diary.also = [&order, name, first = true](const std::string& event) mutable {
      if (event != "update") return;
      order.push_back(name);
      // The name is tested first, so only B uses up its flag and throws a single time.
      if (*name == 'B' && std::exchange(first, false)) throw GameError("on purpose");
    };
  }
  SetLogListener([&](LogKind kind, std::string_view) {
    order.push_back(kind == LogKind::Exception ? "Exception" : "?");
  });
  Frames(2);
  // The listener refers to the local log, so it must be gone before the test ends.
  SetLogListener(nullptr);
  EXPECT_THAT(order, ElementsAre("A", "B", "Exception", "C", "A", "B", "C"));
}

// One frame holds a whole life: the posted call makes the component, which wakes and is enabled at
// once, starts before the pointer is handled, is updated, and ends together with its node after
// the routines of the end of the frame.
TEST_F(SceneTest, OneFrameRunsInItsFixedOrder) {
  Ref<Node> node = &world.NewNode("pressed");
  world.Post([&] {
    events.push_back("answer");
    auto& diary = node->AddComponent<Diary>();
    diary.also = [&](const std::string& event) {
      // The node comes as a parameter, which the routine keeps. A capture would belong to the
      // lambda, which is gone by the time the routine goes on.
      const auto end = [](Ref<Node> node) -> Routine {
        co_await EndOfFrame();
        events.push_back("end of frame");
        node->Destroy();
      };
      if (event == "start") diary.StartRoutine(end(node));
    };
  });
  struct Pointer : Object {
    void Press() { events.push_back("press"); }
  } pointer;
  world.At(Phase::Pointer).Add(&pointer, &Pointer::Press);
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("answer", "wake", "enable", "start", "press", "update", "late",
                                  "end of frame", "disable", "destroy"));
  EXPECT_EQ(node, nullptr);
}

// A node made during an update misses the updates of that frame but is started in it, so nothing
// is drawn that has not been set up. The prototype under Dormant writes nothing itself, hence the
// single set of events.
TEST_F(SceneTest, WhatIsBornDuringUpdatesStartsBeforeItIsDrawn) {
  Node& prototype = world.NewNode("late", &world.Dormant());
  prototype.AddComponent<Diary>();
  const Template late(prototype);
  struct Maker : Component {
    void OnUpdate() override {
      // Clears the pointer as it is used, so only the first update makes a copy.
      if (make) std::exchange(make, nullptr)->Instantiate();
    }
    const Template* make = nullptr;
  };
  world.NewNode().AddComponent<Maker>().make = &late;
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("wake", "enable", "start"));
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("update", "late"));
}

TEST_F(SceneTest, AnInactiveNodeEndsRoutinesButKeepsDelayedCalls) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  const auto routine = []() -> Routine {
    co_await Seconds(0.25);
    events.push_back("resumed");
  };
  diary.StartRoutine(routine());
  diary.CallLater(&Diary::F, 0.5);
  diary.CallLater("F", 0.5);
  diary.CallLater(&Diary::G, 0.5);
  EXPECT_TRUE(diary.IsScheduled(&Diary::G));
  diary.CancelCall(&Diary::G);
  EXPECT_FALSE(diary.IsScheduled(&Diary::G));
  Take();
  diary.node().SetActive(false);
  diary.node().SetActive(true);
  diary.node().SetActive(false);
  EXPECT_THAT(Take(), ElementsAre("disable", "enable", "disable"));
  Frames(15);
  EXPECT_THAT(Take(), IsEmpty());
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("f", "f"));
  // Shows that neither call repeats and that the wait of 0.25 seconds was really dropped.
  Frames(40);
  EXPECT_THAT(Take(), IsEmpty());
}

// Three things are pending when the component ends: a timed wait, a wait for a task and a delayed
// call. The task is completed only afterwards, which must not wake the routine of an owner that is
// gone.
TEST_F(SceneTest, ADestroyedComponentEndsItsRoutinesAndCalls) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  const auto source = MakeShared<KXTaskCompletionSource<>>();
  const auto wait = []() -> Routine {
    co_await Seconds(0.25);
    events.push_back("resumed");
  };
  const auto await = [](KXTask<> task) -> Routine {
    co_await task;
    events.push_back("resumed");
  };
  diary.StartRoutine(wait());
  diary.StartRoutine(await(source->Task()));
  diary.CallLater(&Diary::F, 0.25);
  Frames(1);
  Take();
  diary.Destroy();
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("disable", "destroy"));
  source->SetResult();
  Frames(16);
  EXPECT_THAT(Take(), IsEmpty());
}

// Only the outer routine has a name, but the inner one exists for its sake and has to stop with
// it.
TEST_F(SceneTest, AStoppedRoutineEndsTheOneThatItWaitsFor) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  const auto wait = []() -> Routine {
    co_await Seconds(0.25);
    events.push_back("resumed");
  };
  const auto await = [&wait]() -> Routine { co_await wait(); };
  diary.StartRoutine(await(), "await");
  diary.StopRoutine("await");
  Frames(16);
  EXPECT_THAT(Take(), Not(Contains("resumed")));
}

// Destroy takes the child out of its parent's list at once, but its callbacks come with the next
// frame. Until then it still knows its path and follows its parent, as OnDestroy may need the
// place. Changing its order among the siblings must not put it back into the list.
TEST_F(SceneTest, ADyingNodeStillKnowsItsPlace) {
  Node& parent = world.NewNode("parent");
  Node& child = world.NewNode("child", &parent);
  auto& diary = child.AddComponent<Diary>();
  Vec3 last;
  diary.also = [&](const std::string& event) {
    if (event == "destroy") last = child.WorldPosition();
  };
  Frames(1);
  parent.SetPosition({10, 0, 0});
  child.Destroy();
  child.SetSiblingIndex(0);
  EXPECT_THAT(parent.Children(), IsEmpty());
  EXPECT_EQ(child.Path(), "parent/child");
  Take();
  Frames(1);
  EXPECT_THAT(Take(), ElementsAre("disable", "destroy"));
  EXPECT_EQ(last, Vec3(10, 0, 0));
}

// The callbacks of one child take others out of the list that is being walked.
TEST_F(SceneTest, ChildrenThatLeaveDuringAWalkHideNobody) {
  const std::pair<const char*, void (*)(Node&)> ways[] = {
      {"destroyed", [](Node& node) { node.Destroy(); }},
      {"destroyed at once", [](Node& node) { node.DestroyNow(); }},
      {"moved away", [](Node& node) { node.SetParent(nullptr); }},
  };
  for (const auto& [name, leave] : ways) {
    for (const bool whole : {false, true}) {
      SCOPED_TRACE(testing::Message() << name << (whole ? ", the parent ends" : ", the parent is hidden"));
      Node& parent = world.NewNode("parent");
      std::vector<Node*> children;
      std::vector<Diary*> diaries;
      for (int i = 0; i < 5; ++i) {
        children.push_back(&world.NewNode(std::to_string(i), &parent));
        diaries.push_back(&children.back()->AddComponent<Diary>());
      }
      // While child 2 is being switched off, children 0, 1 and 2 leave. A walk by index would then
      // find 3 and 4 at places it has already passed and skip them. The flag lets this happen only
      // once, since a node that was moved away lives on and can be disabled again.
      diaries[2]->also = [&, leave = leave, first = true](const std::string& event) mutable {
        if (event != "disable" || !std::exchange(first, false)) return;
        for (const int i : {0, 1, 2}) leave(*children[i]);
      };
      Frames(1);
      whole ? parent.DestroyNow() : parent.SetActive(false);
      for (const int i : {3, 4}) EXPECT_FALSE(diaries[i]->Running()) << i;
      Frames(1);
      // Removes what was moved out of the parent, so that each round begins with an empty world.
      world.ClearScene();
    }
  }
}

// A component may end its node, and so itself, while it is being ended.
TEST_F(SceneTest, NobodyEndsTwice) {
  struct Ending : Component {
    void OnDisable() override { node().DestroyNow(); }
    // Counts destructors and not callbacks, so a component that was freed twice or never would
    // change the sum.
    ~Ending() override { ++*ended; }
    int* ended = nullptr;
  };
  int ended = 0;
  const auto make = [&]() -> Ending& {
    auto& ending = world.NewNode().AddComponent<Ending>();
    ending.ended = &ended;
    return ending;
  };
  // Four ways to end or hide a component, and each leads into OnDisable, which ends the node from
  // within. Two frames are enough for the ends that were put off, and the count has to be one for
  // each.
  make().node().Destroy();
  make().node().DestroyNow();
  make().node().SetActive(false);
  make().Destroy();
  Frames(2);
  EXPECT_EQ(ended, 4);
}

// The templates belong to a component, so they are deleted while the world is busy ending that
// component. Each takes its prototype along, which changes the world's nodes in the middle of that
// work. The references must read as null afterwards.
TEST_F(SceneTest, TheLastOwnerOfATemplateTakesItAlong) {
  struct Owner : Component {
    std::vector<std::unique_ptr<Template>> templates;
  };
  auto& owner = world.NewNode().AddComponent<Owner>();
  std::vector<Ref<Node>> prototypes;
  for (int i = 0; i < 10; ++i) {
    prototypes.push_back(&world.NewNode("", &world.Dormant()));
    owner.templates.push_back(std::make_unique<Template>(*prototypes.back()));
  }
  owner.node().Destroy();
  Frames(1);
  EXPECT_THAT(prototypes, testing::Each(Ref<Node>()));
}

TEST_F(SceneTest, FixedStepsFollowGameTime) {
  struct Steps : Component {
    void OnFixedUpdate() override { ++count; }
    int count = 0;
  };
  auto& steps = world.NewNode().AddComponent<Steps>();
  Frames(64);
  // 64 frames are two seconds, and a step lasts 0.02 seconds, so some frames hold one step and
  // others none.
  EXPECT_EQ(steps.count, 100) << "fifty in each of two seconds";
  world.SetTimeScale(0);
  Frames(64);
  EXPECT_EQ(steps.count, 100);
}

// A wait of zero seconds still takes until the next frame. Started in frame 10, the routine goes
// on in 11, and one second or 32 frames later in 43. At half speed the same second takes 64
// frames, from 51 to 115.
TEST_F(SceneTest, ScaledWaitsFollowTheTimeScale) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  std::vector<int64_t> resumed;
  const auto routine = [&]() -> Routine {
    co_await Seconds(0);
    resumed.push_back(world.Clock().frame);
    co_await Seconds(1);
    resumed.push_back(world.Clock().frame);
  };
  Frames(10);
  diary.StartRoutine(routine());
  Frames(40);
  EXPECT_THAT(resumed, ElementsAre(11, 43));
  resumed.clear();
  diary.StartRoutine(routine());  // in frame 50
  world.SetTimeScale(0.5);
  Frames(70);
  EXPECT_THAT(resumed, ElementsAre(51, 115));
}

// Updates continue with a delta of zero, and RealSeconds runs on, but the delayed call counts game
// time and never comes.
TEST_F(SceneTest, AtTimeScaleZeroOnlyRealTimeGoesOn) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  diary.CallLater(&Diary::F, 0.1);
  const auto routine = []() -> Routine {
    co_await RealSeconds(0.5);
    events.push_back("real wait over");
  };
  diary.StartRoutine(routine());
  world.SetTimeScale(0);
  Frames(8, 0.125);
  EXPECT_EQ(std::count(events.begin(), events.end(), "update"), 8);
  EXPECT_THAT(events, testing::Contains("real wait over"));
  EXPECT_THAT(events, testing::Not(testing::Contains("f")));
  EXPECT_EQ(world.Clock().delta, 0);
  // Real time takes even an hour in one frame in full: 1 + 3600 seconds.
  Frames(1, 3600);
  EXPECT_DOUBLE_EQ(world.Clock().real_time, 3601);
}

// The routine runs inside TrySetResult, so its lines stand between "before" and "after". Waiting
// again for a completed task goes straight on with the same result, and a second result is
// refused.
TEST_F(SceneTest, ATaskResumesInsideTheCompletingCall) {
  auto& diary = world.NewNode().AddComponent<Diary>();
  const auto source = MakeShared<KXTaskCompletionSource<int>>();
  const auto routine = [](KXTask<int> task) -> Routine {
    events.push_back("got " + std::to_string(co_await task));
    events.push_back("again " + std::to_string(co_await task));
  };
  diary.StartRoutine(routine(source->Task()));
  Take();
  events.push_back("before");
  source->TrySetResult(7);
  events.push_back("after");
  EXPECT_THAT(Take(), ElementsAre("before", "got 7", "again 7", "after"));
  EXPECT_FALSE(source->TrySetResult(8));
}

// A coroutine of a component that is gone when its task completes must not touch it.
class Patient : public Component {
 public:
  // A coroutine that is a member function belongs to its component, which is how the task can tell
  // that the owner is gone.
  KXTask<int> Wait(KXTask<int> task) {
    const int result = co_await task;
    events.push_back("resumed");
    co_return result + 1;
  }
};

TEST_F(SceneTest, ATaskOfADestroyedOwnerIsDropped) {
  for (const bool destroy : {false, true}) {
    auto& patient = world.NewNode().AddComponent<Patient>();
    const auto source = MakeShared<KXTaskCompletionSource<int>>();
    const KXTask<int> outer = patient.Wait(source->Task());
    // The task that is waited for still completes. Only the outer one is cancelled, and its body
    // does not go on.
    if (destroy) patient.node().DestroyNow();
    source->TrySetResult(1);
    EXPECT_EQ(Take().size(), destroy ? 0u : 1u);
    EXPECT_EQ(outer.Status(), destroy ? AwaiterStatus::Canceled : AwaiterStatus::Succeeded);
  }
}

// A disabled component still gets messages, while an inactive node is passed over. Y has no
// component itself, but the walk goes on to Z below it.
TEST_F(SceneTest, MessagesReachDisabledComponentsButNoInactiveNodes) {
  Node& root = world.NewNode("root");
  root.AddComponent<Diary>().SetEnabled(false);
  Node& x = world.NewNode("X", &root);
  x.AddComponent<Diary>();
  x.SetActive(false);
  Node& y = world.NewNode("Y", &root);
  world.NewNode("Z", &y).AddComponent<Diary>();
  Take();
  root.Broadcast("Ping");
  EXPECT_THAT(Take(), ElementsAre("ping root", "ping Z"));
  int errors = 0;
  SetLogListener([&](LogKind kind, std::string_view) { errors += kind == LogKind::Error; });
  // Send asks the node itself and not its children, so nobody answers here although Z would. That
  // is an error only if a receiver is required.
  y.Send("Ping", {}, Receiver::Required);
  y.Send("Ping");
  SetLogListener(nullptr);
  EXPECT_EQ(errors, 1);
}

// Has one field of each kind that a clone or a template must handle. A Field carries the name it
// has in a template, while queue is a plain member and belongs to the running object alone.
class Links : public Component {
 public:
  Field<Links> inside{"inside"};
  Field<Node> outside{"outside"};
  Field<Node> title{"title"};
  Field<float> width{"width", 1.5f};
  Field<std::vector<Action>> onClick{"onClick"};
  std::vector<int> queue;
};
const ComponentClass<Links> kLinks;

// X leaves the list of children while the message is on its way, and Y and Z must still get it.
TEST_F(SceneTest, AMessageReachesAllThoughOneEndsItself) {
  Node& root = world.NewNode("root");
  for (const char* name : {"X", "Y", "Z"}) {
    auto& diary = world.NewNode(name, &root).AddComponent<Diary>();
    diary.also = [&diary](const std::string& event) {
      if (event == "ping X") diary.node().Destroy();
    };
  }
  Take();
  root.Broadcast("Ping");
  EXPECT_THAT(Take(), ElementsAre("ping X", "ping Y", "ping Z"));
}

// References to something within the cloned tree turn to the copy, while those that lead outside
// stay as they are. Fields keep their values, but the plain queue starts out empty.
TEST_F(SceneTest, ACloneTurnsItsInnerReferencesToItself) {
  Node& outside = world.NewNode("o");
  Node& live = world.NewNode("live");
  auto& a = world.NewNode("a", &live).AddComponent<Links>();
  auto& b = world.NewNode("b", &live).AddComponent<Links>();
  a.inside = &b;
  a.outside = &outside;
  a.width = 4;
  a.queue = {1, 2, 3};
  const auto copy = live.Clone().Find("a")->GetComponent<Links>();
  EXPECT_EQ(copy->inside->node().Path(), "live/b");
  // The path is the same in the original and in the copy, so only this line shows that the
  // reference has really turned.
  EXPECT_NE(copy->inside, &b);
  EXPECT_EQ(copy->outside, &outside);
  EXPECT_EQ(copy->width, 4);
  EXPECT_TRUE(copy->queue.empty());
  EXPECT_EQ(a.queue.size(), 3u);
  EXPECT_EQ(a.inside, &b);
}

// Parsing wakes nobody, and only the instance writes into the log. The action of the row is meant
// for its parent, "..", so its call of Add reaches the diary of the cell.
TEST_F(SceneTest, ATemplateBindsItsReferencesAndCalls) {
  Log errors;
  const auto stored = Template::Parse(R"json({
    "name": "cell", "pos": [1, 2], "scale": 2,
    "components": [{"type": "Diary"}, {"type": "Links", "width": 3, "inside": "row"}],
    "children": [{"name": "row", "components": [{"type": "Links", "onClick": "..:Add(5, \"n\")"}]},
                 {"name": "title"}]})json",
                                      "cell.json", nullptr, errors);
  EXPECT_THAT(errors, IsEmpty());
  EXPECT_THAT(Take(), IsEmpty());
  Node& cell = stored->Instantiate();
  const auto links = cell.GetComponent<Links>();
  EXPECT_EQ(links->width, 3);
  // The template never mentions this field of the cell. It is bound to the child that bears the
  // field's own name.
  EXPECT_EQ(links->title->Path(), "cell/title");
  EXPECT_EQ(links->title->WorldPosition(), Vec3(1, 2));
  Take();
  for (const Action& action : links->inside->onClick) action.Run();
  EXPECT_THAT(Take(), ElementsAre("n5"));
}

// All mistakes are gathered in one pass, each with its place, and the template remains usable. The
// width that could not be read keeps its default of 1.5.
TEST_F(SceneTest, ATemplateTellsWhatIsWrongAndWhere) {
  Log errors;
  const auto stored = Template::Parse(R"({"name": "box", "children": [{"name": "button", "components": [
      {"type": "Links", "onClick": "/:OnClik", "widht": 3, "title": "gone", "width": "wide"}, {"type": "Lynx"}]}]})",
                                      "box.json", nullptr, errors);
  EXPECT_THAT(errors,
              ElementsAre(HasSubstr("box/button: unknown component Lynx"),
                          HasSubstr("box.json: box/button Links.onClick: no method OnClik"),
                          HasSubstr("box/button Links.widht: unknown field"),
                          HasSubstr("title: no node gone"), HasSubstr("width: value \"wide\" is no")));
  EXPECT_EQ(stored->Instantiate().Find("button")->GetComponent<Links>()->width, 1.5f);
  errors.clear();
  Template::Parse("{\n\"name\": }", "torn.json", nullptr, errors);
  EXPECT_THAT(errors, ElementsAre(HasSubstr("torn.json: line 2")));
}

// The child's z of 1 is doubled by the scale and turned towards x, which gives 10 + 2 = 12. When
// it leaves its parent with Keep::WorldPose, its own values take over position, scale and angle,
// so it does not jump.
TEST_F(SceneTest, PosesFollowTurnedParents) {
  Node& parent = world.NewNode("parent");
  Node& child = world.NewNode("child", &parent);
  parent.SetPosition({10, 0, 0});
  parent.SetAngles({0, 90, 0});
  parent.SetScale(2);
  child.SetPosition({0, 0, 1});
  EXPECT_EQ(child.WorldPosition(), Vec3(12, 0, 0));  // yaw turns z towards x
  child.SetParent(nullptr, Keep::WorldPose);
  EXPECT_EQ(child.Position(), Vec3(12, 0, 0));
  EXPECT_NEAR(child.Scale().y, 2, 1e-5);
  EXPECT_NEAR(child.Rotation().Angles().y, 90, 1e-3);
  // A node below itself would make every walk through the tree endless, so this is refused.
  EXPECT_THROW(parent.SetParent(&parent), GameError);
}

}  // namespace
}  // namespace game
