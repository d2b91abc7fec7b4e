/*
 * Checks animation from the curve up to the packaged clip: easing and slopes, the properties a
 * clip can move, wrap modes, events, fades, time scale and what happens when clips or nodes
 * vanish. ClipTest builds a world with one node and its player, parses clips from JSON and steps
 * the world by frames of chosen length. Most tests slide x from 0 to 8 in a second, so a quarter
 * of a second is worth 2. The last test loads clips and a prefab from a package instead.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "engine/animation/clip_player.h"
#include "engine/animation/easing.h"
#include "engine/package.h"
#include "engine/package_writer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"
#include "support/allocations.h"
#include "support/log.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(ReadCurve, DrawsEveryEasingExactly) {
  for (const auto& [name, easing] : EnumNames<Easing>::kAll) {
    // The easing belongs to the key that opens the stretch. It runs from 10 to 30 over two
    // seconds, hence the 2 and the 20 below.
    const AnimationCurve curve = ReadCurve({{1, 10, name}, {3, 30}});
    for (int i = 0; i <= 40; ++i) {
      const float part = static_cast<float>(i) / 40;
      EXPECT_NEAR(curve.Evaluate(1 + 2 * part), 10 + 20 * Ease(easing, part), 1e-3f) << name << " " << part;
    }
  }
}

TEST(ReadCurve, HoldsJumpsAndFollowsSlopes) {
  // The third and fourth numbers are the slopes into and out of a key. Two keys at time 1 make a
  // jump, and the later one holds at exactly 1. Halfway between 2 and 3 the slopes 4 and -4 lift
  // the value by (4 + 4) / 8 = 1, to 6. Outside the keys the end values hold.
  const AnimationCurve curve = ReadCurve({{0, 1, "hold"}, {1, 2}, {1, 5}, {2, 5, 0, 4}, {3, 5, -4, 0}});
  const std::pair<float, float> kValues[] = {{-1, 1}, {0.99f, 1}, {1, 5}, {1.5f, 5}, {2.5f, 6}, {9, 5}};
  for (const auto& [time, value] : kValues) EXPECT_NEAR(curve.Evaluate(time), value, 1e-5f) << time;
  // Keys must not go back in time.
  EXPECT_THROW(ReadCurve({{1, 1}, {0, 1}}), GameError);
}

// Writes down the numbers that events bring, and runs one given action on the first of them.
class Ear : public Component {
 public:
  void Hear(int number) {
    heard += std::to_string(number);
    // The action is moved out before it runs. It therefore runs once, and may destroy this
    // component without destroying itself.
    if (then) std::exchange(then, nullptr)();
  }
  std::string heard;
  std::function<void()> then;
};
// Registers the method under its name, so that the text of an event can find it.
const ComponentClass<Ear, &Ear::Hear> kEar("Test/Ear");

class ClipTest : public testing::Test {
 protected:
  // Only the calls in a test may start a clip.
  ClipTest() { player.autoPlay = false; }

  AnimationClip& Clip(std::string_view name, std::string_view json) {
    std::vector<std::string> errors;
    // The fixture owns the clips and the player gets plain pointers, so clearing this list makes a
    // clip vanish while it is in use.
    made.push_back(AnimationClip::Parse(json, name, errors));
    EXPECT_THAT(errors, IsEmpty());
    return *made.back();
  }
  // Moves x from 0 to 8 within a second.
  ClipState& Slide(std::string_view name, std::string_view wrap = "once") {
    return player.Add(&Clip(name, Join(R"({"wrap": ")", wrap, R"(", "tracks": [
        {"property": "position.x", "keys": [[0, 0], [1, 8]]}]})")));
  }
  float X() const { return node.Position().x; }
  std::vector<float> Path(int frames, double seconds = 0.25) {
    std::vector<float> path;
    // The position is noted after each frame, so the first entry already includes one step.
    while (frames-- > 0) {
      world.Frame(seconds);
      path.push_back(X());
    }
    return path;
  }

  World world;
  // Declared after the world, so the clips are destroyed before the player that refers to them.
  std::vector<std::unique_ptr<AnimationClip>> made;
  Node& node = world.NewNode("lantern");
  ClipPlayer& player = node.AddComponent<ClipPlayer>();
};

TEST_F(ClipTest, MovesWhateverItNames) {
  Node& icon = world.NewNode("icon", &world.NewNode("body", &node));
  auto& sprite = icon.AddComponent<UISprite>();
  // The color keys have no alpha and the position keys no z, so this 0.5 and the z of 3 have to
  // survive.
  sprite.SetAlpha(0.5f);
  icon.SetPosition({1, 2, 3});
  // Keys end at 1 but the clip lasts 2, so at 1.5 the last values hold. A node that is not found
  // is skipped in silence; one without a fill is logged.
  player.Add(&Clip("all", R"({"length": 2, "tracks": [
      {"node": "body/icon", "property": "position", "keys": [[0, [0, 0]], [1, [10, 20]]]},
      {"node": "body/icon", "property": "angles.z", "keys": [[0, 0], [1, -90]]},
      {"node": "body/icon", "property": "scale", "keys": [[0, 1], [1, 3]]},
      {"node": "body/icon", "property": "color", "keys": [[0, "000000"], [1, "FF0000"]]},
      {"node": "body/icon", "property": "fill", "keys": [[0, 1], [1, 0]]},
      {"node": "body/icon", "property": "depth", "keys": [[0, 0], [1, 5]]},
      {"node": "body/icon", "property": "sprite", "keys": [[0, "facade"], [0.5, "door"]]},
      {"node": "body", "property": "active", "keys": [[0, true], [1, false]]},
      {"node": "gone", "property": "position", "keys": [[0, 1]]},
      {"node": "body", "property": "fill", "keys": [[0, 1]]}]})"));
  LoggedLines log;
  EXPECT_TRUE(player.Play("all"));
  // Play shows the first pose at once, before any frame.
  EXPECT_EQ(sprite.SpriteName(), "facade");
  world.Frame(1);
  world.Frame(0.5);
  EXPECT_EQ(icon.Position(), Vec3(10, 20, 3));
  // An angle of -90 is read back as 270.
  EXPECT_NEAR(icon.Rotation().Angles().z, 270, 0.01f);
  EXPECT_EQ(icon.Scale(), Vec3(3, 3, 3));
  EXPECT_EQ(sprite.GetColor(), (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(sprite.FillAmount(), 0);
  EXPECT_EQ(sprite.Depth(), 5);
  EXPECT_EQ(sprite.SpriteName(), "door");
  EXPECT_FALSE(icon.Parent()->IsActive());
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("lantern/body has such a fill")));
}

TEST_F(ClipTest, EndsAsItsWrapSays) {
  ClipState& state = Slide("slide");
  const auto play = [&](ClipWrap wrap, float speed) {
    player.Stop();
    state.wrap = wrap;
    state.speed = speed;
    // Posted so that it starts within the first frame and not before it.
    world.Post([&] { player.Play("slide"); });
    return Path(6);
  };
  // The frame in which it begins shows its first pose.
  EXPECT_THAT(play(ClipWrap::Once, 1), ElementsAre(0, 2, 4, 6, 8, 8));
  EXPECT_FALSE(player.IsPlaying("slide"));
  // Backwards it starts at the end, and at double speed each frame is worth 4.
  EXPECT_THAT(play(ClipWrap::Once, -2), ElementsAre(8, 4, 0, 0, 0, 0));
  // The end of a loop is its beginning, so 8 is never shown.
  EXPECT_THAT(play(ClipWrap::Loop, 1), ElementsAre(0, 2, 4, 6, 0, 2));
  // Steps of 3 turn back at 8: 9 becomes 7, 12 becomes 4 and 15 becomes 1.
  EXPECT_THAT(play(ClipWrap::PingPong, 1.5f), ElementsAre(0, 3, 6, 7, 4, 1));
  EXPECT_THAT(play(ClipWrap::Clamp, 2), ElementsAre(0, 4, 8, 8, 8, 8));
  // Clamp rests at the end but still counts as playing, unlike once. Playing it again starts over.
  EXPECT_TRUE(player.IsPlaying("slide"));
  player.Play("slide");
  EXPECT_EQ(X(), 0);
}

TEST_F(ClipTest, EventsComeOnceEachAndInOrder) {
  Node& top = world.NewNode("top");
  node.SetParent(&top);
  auto& ear = world.NewNode("ear", &top).AddComponent<Ear>();
  // The events are listed out of order and one has no target. With no length or tracks, the last
  // event makes the clip one second long.
  ClipState& state = player.Add(&Clip("steps", R"json({"events": [
      {"time": 1, "call": "../ear:Hear(3)"}, {"time": 0, "call": "../ear:Hear(1)"},
      {"time": 0.25, "call": "../ear:Hear(2)"}, {"time": 0.5, "call": "gone:Hear(9)"}]})json"));
  struct Case {
    ClipWrap wrap;
    float speed;
    double step;
    int frames;
    std::string heard;
  };
  using enum ClipWrap;
  // A frame that skips the whole clip still brings each event. A ping-pong brings the event at a
  // turn once. In a backward loop the two ends meet, so 1 precedes 3. Two frames of 5.5 seconds
  // bring ten calls, far fewer than three for each of the eleven passes.
  const Case kCases[] = {{Once, 1, 0.1, 20, "123"},      {Once, 1, 9, 3, "123"},
                         {Once, -1, 0.1, 20, "321"},     {Loop, 1, 0.3, 8, "12312312"},
                         {Loop, -1, 0.3, 5, "13213"},    {PingPong, 1, 0.3, 8, "123212"},
                         {Loop, 1, 5.5, 2, "1231233123"}};
  for (const auto& [wrap, speed, step, frames, heard] : kCases) {
    player.Stop();
    state.wrap = wrap;
    state.speed = speed;
    player.Play("steps");
    for (int i = 0; i < frames; ++i) world.Frame(step);
    // Emptied here for the next case.
    EXPECT_EQ(std::exchange(ear.heard, ""), heard) << static_cast<int>(wrap) << " " << speed << " " << step;
  }
}

TEST_F(ClipTest, AnEventMayEndEverything) {
  auto& ear = node.AddComponent<Ear>();
  // Both events are due in the same frame, and an empty path means the node itself.
  const std::string_view kTwoEvents = R"json({"tracks": [{"property": "position", "keys": [[0, 1]]}],
      "events": [{"time": 0, "call": ":Hear(1)"}, {"time": 0, "call": ":Hear(2)"}]})json";
  player.Add(&Clip("last", kTwoEvents));
  ear.then = [&] {
    // The clip is destroyed and its name given to another while its first event is being
    // delivered; the second is still heard.
    made.clear();
    player.Add(&Clip("last", "{}"));
  };
  player.Play("last");
  world.Frame(0.1);
  EXPECT_EQ(ear.heard, "12");
  player.Add(&Clip("last", kTwoEvents));
  // The ear goes with the node, so only the world can be looked at afterwards.
  ear.then = [&] { node.DestroyNow(); };
  player.Play("last");
  world.Frame(0.1);
  EXPECT_THAT(world.Roots(), IsEmpty());
}

TEST_F(ClipTest, FadesFromOneClipToTheNext) {
  // A clip of a single key holds one pose, and looping keeps it playing for as long as a fade
  // needs.
  const auto turn = [&](std::string_view name, int x, int angle) {
    player.Add(&Clip(name, Join(R"({"wrap": "loop", "length": 1, "tracks": [
        {"property": "position.x", "keys": [[0, )",
                                x, R"(]]},
        {"property": "angles.z", "keys": [[0, )",
                                angle, "]]}]}")));
  };
  turn("left", 0, 350);
  turn("right", 8, 10);
  EXPECT_TRUE(player.CrossFade("left", 1));  // nothing to fade from
  EXPECT_NEAR(node.Rotation().Angles().z, 350, 0.01f);
  player.CrossFade("right", 1);
  // Each frame moves a quarter of the weight, and a quarter of 8 is 2.
  EXPECT_THAT(Path(2), ElementsAre(2, 4));
  // Halfway between 350 and 10 is 0 by the short way round, not 180.
  EXPECT_NEAR(std::remainder(node.Rotation().Angles().z, 360), 0, 0.01f);
  EXPECT_TRUE(player.IsPlaying("left"));
  EXPECT_THAT(Path(2), ElementsAre(6, 8));
  // The old clip stops once it has no weight left.
  EXPECT_FALSE(player.IsPlaying("left"));
  EXPECT_FALSE(player.CrossFade("missing"));
  // A fade to an unknown clip leaves the current one alone.
  EXPECT_TRUE(player.IsPlaying("right"));
}

TEST_F(ClipTest, StandsWithTheGameUnlessToldOtherwise) {
  ClipState& state = Slide("slide");
  player.Play("slide");
  world.SetTimeScale(0);
  EXPECT_THAT(Path(2), ElementsAre(0, 0));
  // Setting the time moves nothing until the clip is sampled or a frame advances it.
  state.SetNormalizedTime(0.5f);
  EXPECT_EQ(X(), 0);
  player.Sample();
  EXPECT_EQ(X(), 4);
  player.ignoreTimeScale = true;
  EXPECT_THAT(Path(1), ElementsAre(6));
  // A disabled state keeps its time, so it goes on from 6 to 8 later.
  state.enabled = false;
  EXPECT_THAT(Path(2), ElementsAre(6, 6));
  state.enabled = true;
  EXPECT_THAT(Path(1), ElementsAre(8));
}

TEST_F(ClipTest, WhatIsMissingIsZeroLong) {
  EXPECT_FALSE(player.PlayDefault());
  EXPECT_FALSE(player.Play("slide"));
  EXPECT_EQ(player.Length("slide"), 0);
  EXPECT_FALSE(player.IsPlaying("slide"));
  // The same clip under a second name has a speed of its own. The length stays that of the clip,
  // not of the playing time.
  player.Add(Slide("slide", "loop").Clip(), "copy").speed = 2;
  EXPECT_EQ(player.Length("copy"), 1);
  player.Play("copy");
  EXPECT_THAT(Path(1), ElementsAre(4));
  // The state outlives its clip: x stays where it was, and the length falls to zero.
  made.clear();
  EXPECT_THAT(Path(2), ElementsAre(4, 4));
  EXPECT_EQ(player.Length("copy"), 0);
  EXPECT_FALSE(player.IsPlaying());
}

TEST_F(ClipTest, SteadyPlayingAllocatesNothing) {
  world.NewNode("icon", &node).AddComponent<UISprite>();
  player.Add(&Clip("busy", R"({"wrap": "loop", "tracks": [
      {"property": "position", "keys": [[0, [0, 0]], [1, [10, 20]]]},
      {"node": "icon", "property": "color", "keys": [[0, "000000"], [1, "FF0000"]]},
      {"node": "icon", "property": "alpha", "keys": [[0, 0], [1, 1]]}]})"));
  Slide("slide", "loop");
  player.Play("busy");
  // So long a fade keeps both clips blending through all the frames that are measured.
  player.CrossFade("slide", 100);
  // Whatever is set up in the first frames is done before counting starts.
  Path(3);
  const size_t before = Allocations();
  // Two seconds, so the loops also wrap around.
  for (int i = 0; i < 20; ++i) world.Frame(0.1);
  EXPECT_EQ(Allocations(), before);
}

TEST(AnimationClip, ComesOutOfPackagesWithAllThatIsRightInIt) {
  const TempFolder folder;
  // The idle clip has an unknown field, a track without keys, one whose keys go back in time and a
  // call without a method separator. Each is reported, and the sound first track still works.
  WritePackage(folder.Path("hero.bundle"), {{"hero_run.clip", R"({"name": "run", "length": 0.5})"},
                                            {"hero_idle.clip", R"({"name": "idle", "widht": 1, "tracks": [
      {"property": "position", "keys": [[0, 1], [2, 1]]}, {"property": "scale"},
      {"property": "scale", "keys": [[2, 1], [1, 1]]}], "events": [{"time": 0, "call": "Hear"}]})"},
                                            {"hero.prefab", R"({"name": "hero", "components": [
      {"type": "ClipPlayer", "clips": ["hero_run", "hero_idle"], "clip": "hero_idle"}]})"}});
  World world;
  const auto package = MakeShared<Package>(folder.Path("hero.bundle"));
  // Listening starts before the prefab is loaded, since the complaints come while it loads.
  LoggedLines log;
  Node& hero = package->Load<Template>("hero.prefab")->Instantiate();
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("hero_idle.clip: widht"), HasSubstr("track 2"),
                                      HasSubstr("track 3"), HasSubstr("event 1")));
  const auto player = hero.GetComponent<ClipPlayer>();
  std::vector<std::string> names;
  for (const auto& state : player->States()) names.push_back(state->Name());
  // States are named by the name inside the clip, not by its file.
  EXPECT_THAT(names, ElementsAre("run", "idle"));
  // Here autoPlay was not turned off, so the prefab's chosen clip starts by itself.
  EXPECT_TRUE(player->IsPlaying("idle"));
  // A single number in a key stands for all three axes.
  EXPECT_EQ(hero.Position(), Vec3(1, 1, 1));
  EXPECT_EQ(player->Length("idle"), 2);
}

}  // namespace
}  // namespace game
