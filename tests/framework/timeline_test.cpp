#include <gmock/gmock.h>

#include "engine/scene/component_class.h"
#include "support/log.h"
#include "support/panels.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Ringer : public Component {
 public:
  void Ring(int times) { rung.push_back(times); }
  void Rest() { rung.push_back(-1); }
  std::vector<int> rung;
};
const ComponentClass<Ringer, &Ringer::Ring, &Ringer::Rest> kRinger("Test/Ringer");

class TimelineTest : public testing::Test, protected Panels {
 protected:
  UTADirector& Direct(std::string name, std::string_view clips) {
    std::vector<std::string> errors;
    timelines.push_back(UTATimelineAsset::Parse(Join("{\"clips\": [", clips, "]}"), name, {}, errors));
    EXPECT_THAT(errors, IsEmpty());
    Node& node = NewNode(name);
    NewNode("card", &node).AddComponent<UIWidget>().SetSize({100, 50});
    node.SetActive(false);
    auto& director = node.AddComponent<UTADirector>();
    director.timeline = timelines.back().get();
    node.SetActive(true);
    return director;
  }
  static Node& Card(UTADirector& director) { return *director.node().Find("card"); }
  Callback<> Note(std::string name) {
    return [this, name] { ended.push_back(name); };
  }
  std::vector<std::unique_ptr<UTATimelineAsset>> timelines;
  std::vector<std::string> ended;
  LoggedLines log;
};

TEST_F(TimelineTest, ClipsBeginRunAndEndAtTheirTimes) {
  auto& director = Direct("show", R"(
    {"type": "Scale", "node": "card", "start": 0.25, "duration": 0.5, "atStart": "Disable", "m_ScaleType": "XAxis"})");
  director.Play(Note("end"));
  EXPECT_FALSE(Card(director).IsActive());
  Frame(0.5);
  EXPECT_TRUE(Card(director).IsActive());
  EXPECT_EQ(Card(director).Scale(), Vec3(0.5f, 1, 1));
  Frame(0.25);
  EXPECT_EQ(Card(director).Scale(), Vec3(1, 1, 1));
  EXPECT_FALSE(director.Playing());
  EXPECT_THAT(ended, IsEmpty());
  Frame();
  EXPECT_THAT(ended, ElementsAre("end"));

  // One long frame leaves nothing half-way or hidden.
  director.Play();
  Frame(2);
  EXPECT_TRUE(Card(director).IsActive());
  EXPECT_EQ(Card(director).Scale(), Vec3(1, 1, 1));
}

TEST_F(TimelineTest, SlidesInFromBeyondTheEdge) {
  auto& director = Direct("slide", R"(
    {"type": "OutOfScreenTranslation", "node": "card", "duration": 1, "m_AnimationType": "InFromRight"})");
  Card(director).SetPosition({20, 30});
  director.Play();
  EXPECT_NEAR(Card(director).Position().x, 640 + 50, 0.01f);
  EXPECT_NEAR(Card(director).Position().y, 30, 0.01f);
  director.Stop();
  EXPECT_NEAR(Card(director).Position().x, 20, 0.01f);
}

TEST_F(TimelineTest, EventsCallMethodsThatTakeOneArgument) {
  auto& director = Direct("ring", R"({"type": "Event", "start": 0.25, "calls": [
    {"target": "card", "method": "Ring", "int": 3}, {"target": "card", "method": "Rest"},
    {"target": "card", "method": "Ring", "float": 3}, {"target": "nobody", "method": "Ring", "int": 4}]})");
  auto& ringer = Card(director).AddComponent<Ringer>();
  director.Play();
  Frame(0.125);
  EXPECT_THAT(ringer.rung, IsEmpty());
  Frames(8, 0.125);
  EXPECT_THAT(ringer.rung, ElementsAre(3));
  EXPECT_THAT(log.Take(), ElementsAre("No param!"));
}

TEST_F(TimelineTest, AClipMayStartItsOwnTimelineAnew) {
  const char* clips = R"({"type": "OtherAnimation", "start": 0.25, "m_OtherAnimation": "again"},
    {"type": "AlphaFading", "node": "card", "start": 0.25, "duration": 0.25})";
  auto& director = Direct("again", clips);
  director.Play();
  Frames(8, 0.125);
  EXPECT_TRUE(director.Playing());
}

TEST_F(TimelineTest, SequencesChainByNameAlsoTheSameTwice) {
  const char* clip = R"({"type": "AlphaFading", "node": "card", "duration": 0.25})";
  auto& a = Direct("A", clip);
  auto& c = Direct("C", clip);
  context.timelines.PlaySequence("A;B;A;C");
  EXPECT_THAT(log.Take(), ElementsAre("Could not find a sequence with name B"));
  EXPECT_TRUE(a.Playing());
  Frames(3, 0.25);
  EXPECT_FALSE(c.Playing());
  Frame(0.125);
  EXPECT_TRUE(c.Playing());
  a.node().Destroy();
  Frame();
  context.timelines.PlaySequence("A");
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("name A")));
}

TEST_F(TimelineTest, ABlockingTimelineInFrontTakesTheTouches) {
  auto& director = Direct("block", R"({"type": "AlphaFading", "node": "card", "duration": 0.25})");
  std::vector<bool> told;
  context.timelines.OnUTAStatusChanged.Add(Callback<bool>([&](bool on) { told.push_back(on); }));
  director.Play();
  Frame(0.125);
  EXPECT_TRUE(events.Enabled());
  director.node().SetPosition({0, 0, -1});
  director.Play();
  Frame(0.125);
  EXPECT_FALSE(events.Enabled());
  Frames(2, 0.125);
  EXPECT_TRUE(events.Enabled());
  EXPECT_THAT(told, ElementsAre(false, true));
}

TEST_F(TimelineTest, ABlockingTimelineThatIsSwitchedOffGivesTheTouchesBack) {
  auto& director = Direct("block", R"({"type": "AlphaFading", "node": "card", "duration": 9})");
  director.node().SetPosition({0, 0, -1});
  director.Play();
  Frame();
  director.node().SetActive(false);
  Frame();
  EXPECT_FALSE(director.Playing());
  EXPECT_TRUE(events.Enabled());
}

TEST_F(TimelineTest, ScreensGoBackTheWayTheyCame) {
  const char* clip = R"({"type": "AlphaFading", "node": "card", "duration": 0.25})";
  UTAScreen* screens[3];
  for (int i = 0; i < 3; ++i) {
    auto& director = Direct(Join("S", i), clip);
    director.node().SetActive(false);
    screens[i] = &director.node().AddComponent<UTAScreen>();
    screens[i]->m_IsFirstScreen = i == 0;
    screens[i]->m_HideDirector = &director;
    director.node().SetActive(true);
  }
  auto& control = context.timelines;
  control.GoBack(/*in_sequence=*/true);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("more than one screen")));
  control.GoToScreenWithHistory(*screens[1], /*in_sequence=*/false);
  control.GoToScreenWithHistory(*screens[2], /*in_sequence=*/false);
  control.GoToScreenWithHistory(*screens[1], /*in_sequence=*/false);
  EXPECT_THAT(control.History(), ElementsAre(screens[1], screens[2], screens[0]));
  screens[2]->node().Destroy();
  Frame();
  control.GoBack(/*in_sequence=*/true);
  Frames(3, 0.25);
  EXPECT_FALSE(screens[1]->node().IsActive());
  EXPECT_TRUE(screens[0]->node().IsActive());
  EXPECT_THAT(control.History(), ElementsAre(screens[0]));
}

}  // namespace
}  // namespace game
