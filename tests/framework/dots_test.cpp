/*
 * Follows a red dot's news from source to screen: a dispatcher stores the latest payload of a key
 * and calls its handlers, a manager merges server entries into such payloads, and widgets turn
 * them into light or dark. The fixture feeds messages in at one end and reads the stored data or
 * the dot's image at the other. The recording handler writes to one static list shared by its
 * instances, so a test empties it between steps. The server's function switches are tested apart
 * from the dots, at the end.
 */
#include <gmock/gmock.h>

#include "enums/red_points.h"
#include "framework/dots/dot_widgets.h"
#include "framework/dots/waiting.h"
#include "support/panels.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes what it is called with.
struct Ear : Object {
  explicit Ear(std::string name) : name(std::move(name)) {}
  void Hear(const Payload& paras) {
    // A null payload is noted as "none" and one without values as "[]", so "anone" and "a[]" are
    // different calls.
    heard.push_back(name + (paras ? paras->empty() ? "[]" : paras->At(0).Text() : "none"));
    if (then) std::exchange(then, nullptr)();
  }
  std::string name;
  std::function<void()> then;
  static inline std::vector<std::string> heard;
  static std::vector<std::string> Take() { return std::exchange(heard, {}); }
};

TEST(EventDispatcher, RemembersForThoseWhoComeLater) {
  EventDispatcher bus;
  Ear a("a"), b("b");
  bus.RegisterEvent("x", {&a, &Ear::Hear});
  bus.DispatchEvent("x", MakePayload(1));
  // Registering calls the handler at once with the stored payload, hence "b1" without a new
  // dispatch. With nothing stored it gets null, hence the first "anone".
  bus.RegisterEvent("x", {&b, &Ear::Hear});
  bus.RegisterEvent("x", {&a, &Ear::Hear});  // now the last
  EXPECT_THAT(Ear::Take(), ElementsAre("anone", "a1", "b1", "a1"));
  bus.DispatchEvent("x", MakePayload());
  EXPECT_THAT(Ear::Take(), ElementsAre("b[]", "a[]"));

  // Deleting the key drops its data but not its handlers: SetData does not bring the key back, yet
  // a still hears the null dispatched below. Clear removes the handlers too, so nobody hears the
  // 3.
  bus.DeleteKey("x");
  bus.SetData("x", MakePayload(2));
  EXPECT_EQ(bus.GetData("x"), nullptr);
  bus.UnRegisterEvent("x", {&b, &Ear::Hear});
  bus.DispatchEvent("x", nullptr);
  bus.SetData("x", MakePayload(2));
  bus.Clear();
  bus.DispatchEvent("x", MakePayload(3));
  bus.DispatchEvent("", MakePayload(4));
  EXPECT_THAT(Ear::Take(), ElementsAre("anone"));
  EXPECT_FALSE(bus.HasData(""));
}

TEST(EventDispatcher, HandlersMayChangeTheListWhileTheyAreCalled) {
  EventDispatcher bus;
  Ear a("a"), b("b"), c("c");
  bus.RegisterEvent("x", {&a, &Ear::Hear});
  bus.RegisterEvent("x", {&b, &Ear::Hear});
  Ear::Take();
  // The running round keeps the handlers it began with: b is still called after its removal, and
  // c, which got "c1" on registering, is not called twice. The exception does not end the round.
  a.then = [&] {
    bus.UnRegisterEvent("x", {&b, &Ear::Hear});
    bus.RegisterEvent("x", {&c, &Ear::Hear});
    throw GameError("on purpose");
  };
  bus.DispatchEvent("x", MakePayload(1));
  EXPECT_THAT(Ear::Take(), ElementsAre("a1", "c1", "b1"));
  bus.DispatchEvent("x", MakePayload(2));
  EXPECT_THAT(Ear::Take(), ElementsAre("a2", "c2"));
}

class RedPointsTest : public testing::Test, protected Panels {
 protected:
  // Each entry is a type and its first parameter, which is negative if the dot went out.
  void Answer(std::initializer_list<std::pair<EmRedPointType, int>> entries) {
    GC_Red_Point_Msg message;
    message.redPointsList = MakeShared<RedPointList>();
    for (const auto& [type, param] : entries) {
      auto entry = MakeShared<RedPointInfo>();
      entry->type = static_cast<int32_t>(type);
      entry->isLight = param > 0;
      entry->param1 = std::abs(param);
      message.redPointsList->push_back(entry);
    }
    points.HandleRedPointMessage(message);
  }
  std::vector<int64_t> Listed(const std::string& key) {
    std::vector<int64_t> params;
    const Payload payload = points.eventDispatcher.GetData(key);
    // -1 means no payload under the key, as opposed to a stored list that is empty.
    if (!payload) return {-1};
    for (const auto& entry : *payload->At(0).As<Shared<RedPointList>>()) params.push_back(entry->param1);
    return params;
  }
  template <class T>
  T& AddDot(const std::string& key, const std::string& panel = "") {
    Node& node = NewNode("dot holder");
    // The holder is inactive while the fields are set, so the dot becomes active with its image,
    // key and panel in place.
    node.SetActive(false);
    auto& dot = node.AddComponent<T>();
    dot.redPointImage = &NewNode("dot", &node);
    dot.eventkey = key;
    dot.panelName = panel;
    node.SetActive(true);
    return dot;
  }
  static bool IsLit(const RedPointWidget& dot) { return dot.redPointImage->IsActive(); }

  RedPointManager& points = context.redPoints;
};

TEST_F(RedPointsTest, MergesWhatTheServerTells) {
  using enum EmRedPointType;
  constexpr EmRedPointType kNameless{20};  // whose key is the number
  Answer({{MailHaveNew, -1}});             // was never lit
  EXPECT_THAT(Listed("MailHaveNew"), ElementsAre(-1));
  Answer({{MailHaveNew, 1}, {MailHaveNew, 2}, {Friend, 1}, {kNameless, 3}});
  // The 2 is listed already and not doubled, -1 takes out the 1, and -9 matches nothing, so {1, 2}
  // becomes {2}.
  Answer({{MailHaveNew, 2}, {MailHaveNew, -1}, {MailHaveNew, -9}});
  EXPECT_THAT(Listed("MailHaveNew"), ElementsAre(2));
  EXPECT_THAT(Listed("20"), ElementsAre(3));
  Answer({{MailHaveNew, -2}});
  EXPECT_THAT(Listed("MailHaveNew"), IsEmpty());

  points.SetRole(1, 5);
  Answer({{Friend, 8}});
  // This empties the dispatcher but not what was merged for the role: for role 5 the 8 returns
  // beside the new 9, while role 6 starts from nothing.
  points.RemoveAllData();
  EXPECT_EQ(points.eventDispatcher.GetData("Friend"), nullptr);
  points.SetRole(1, 5);
  Answer({{Friend, 9}});
  EXPECT_THAT(Listed("Friend"), ElementsAre(8, 9));
  points.SetRole(1, 6);
  Answer({{Friend, 7}});
  EXPECT_THAT(Listed("Friend"), ElementsAre(7));
}

TEST_F(RedPointsTest, ACountOfRewardsLightsADotOfTheServer) {
  auto& dot = AddDot<UIRedPointServer>("LadderMatchReward");
  points.LadderMatchGetReward(3);
  EXPECT_TRUE(IsLit(dot));
  points.LadderMatchGetReward(0);
  EXPECT_FALSE(IsLit(dot));
}

TEST_F(RedPointsTest, DotsFollowTheirKeysAndGoOutWithTheirPanel) {
  EventDispatcher& bus = points.eventDispatcher;
  bus.DispatchEvent("MailHaveNew", MakePayload(1));
  // Two ids run together without a separator; closing the second of them is enough to put this dot
  // out.
  auto& late = AddDot<UIRedPoint>("MailHaveNew", "City/MailPanelCity/FriendPanel");
  auto& server = AddDot<UIRedPointServer>("MailHaveNew", "City/MailPanel");
  EXPECT_TRUE(IsLit(late) && IsLit(server));
  // The width of the number matters: a 64-bit zero leaves UIRedPoint lit, although an int zero
  // puts it out. UIRedPointServer goes dark for both.
  bus.DispatchEvent("MailHaveNew", MakePayload(int64_t{0}));
  EXPECT_TRUE(IsLit(late));
  EXPECT_FALSE(IsLit(server));
  bus.DispatchEvent("MailHaveNew", MakePayload(1));
  points.panelCloseDelegate("City/FriendPanel");
  EXPECT_FALSE(IsLit(late));
  EXPECT_TRUE(IsLit(server));
  constexpr int kFunctionOfTheDots = 199;
  ports.closed_functions[kFunctionOfTheDots] = true;
  points.DispatcherAllRedPoint();
  EXPECT_FALSE(IsLit(server));
}

struct HeroCell : Component, DotSubject {
  Value Subject() const override { return hero; }
  Value hero;
};

TEST_F(RedPointsTest, EachKindReadsItsOwnPayload) {
  const auto entry = [](int param, int lit) {
    auto made = MakeShared<RedPointInfo>();
    made->param1 = param;
    made->isLight = lit;
    return made;
  };
  // Entry 5 is there but unlit and 6 is lit, which tells dots that look for presence from dots
  // that look for light.
  const auto entries = MakePayload(MakeShared<RedPointList>(RedPointList{entry(5, 0), entry(6, 1)}));
  const auto subjects = MakeShared<List<Value>>(List<Value>{Value(41), Value(42)});
  const Payload kPayloads[] = {nullptr, MakePayload(0),           MakePayload(1),
                               entries, MakePayload(1, subjects), MakePayload(0, subjects)};
  // For each of these payloads: + lights the dot, - puts it out, = leaves it as it was.
  const auto expect = [&](RedPointWidget& dot, std::string_view lights) {
    std::string seen;
    for (const Payload& payload : kPayloads) {
      const auto light = dot.Read(payload);
      seen += light == DotRule::Light::On ? '+' : light == DotRule::Light::Off ? '-' : '=';
    }
    EXPECT_EQ(seen, lights) << dot.Class().Name();
  };
  const auto with_hero = [](RedPointWidget& dot) -> RedPointWidget& {
    dot.node().AddComponent<HeroCell>().hero = 42;
    return dot;
  };
  const auto for_entry = [](RedPointWidget& dot, int param) -> RedPointWidget& {
    dot.SetParams(param);
    return dot;
  };
  expect(AddDot<UIRedPoint>(""), "--+=+-");
  expect(AddDot<UIRedPointServer>(""), "--+-+-");
  expect(for_entry(AddDot<UIRedPointServerCondition>(""), 5), "--+-+-");
  expect(for_entry(AddDot<UIRedPointServerCondition>(""), 6), "--+++-");
  auto& detail = AddDot<UIRedPointServerDetail>("");
  detail.SetParams(5);
  // Entry 5 being in the list is enough here, though it is unlit; plain numbers put this dot out.
  expect(detail, "---+--");
  auto& activity = AddDot<UIRedPointServerActivity>("");
  activity.SetActivityID({5});
  expect(activity, "------");
  // The unlit 5 alone gave no light. The delegate adds the lit 6, and its ids are in force by the
  // time the list is read.
  activity.SetDelegate([&] { activity.SetActivityID({5, 6}); });
  expect(activity, "---+--");
  // The equipment dot looks for its hero 42 among the subjects and ignores the number, so 0 lights
  // it too. The fragment dot needs both the hero and the 1.
  expect(with_hero(AddDot<UIRedPointHeroEquip>("")), "-===++");
  expect(with_hero(AddDot<UIRedPointHeroFragment>("")), "----+-");
  expect(AddDot<UIRedPointHeroFragment>(""), "------");
  expect(AddDot<UIRedPointTask>(""), "---+--");
  expect(AddDot<UIRedPointBlackMarket>(""), "--+++-");
}

TEST_F(RedPointsTest, ADotIsLitAsLongAsAnyOfItsKeysIs) {
  auto& dot = AddDot<UIRedPointActivity>("", "City/SignInPanel");
  const auto after = [&](const char* news, int count) {
    points.eventDispatcher.DispatchEvent(news, MakePayload(count));
    return IsLit(dot);
  };
  EXPECT_TRUE(after("SignInCanSign", 1));
  EXPECT_TRUE(after("CanStrengthRaise", 0));
  EXPECT_TRUE(after("CanStrengthRaise", 1));
  // The state of each key is kept apart, so the 1 of CanStrengthRaise still holds the light.
  EXPECT_TRUE(after("SignInCanSign", 0));
  EXPECT_FALSE(after("CanStrengthRaise", 0));

  after("SignInCanSign", 1);
  FollowDots(dot.node(), "Friend,FriendApply");
  EXPECT_FALSE(IsLit(dot));
  EXPECT_FALSE(after("SignInCanSign", 1)) << "no longer its own";
  EXPECT_TRUE(after("FriendApply", 1));
  points.panelCloseDelegate("City/SignInPanel");
  // Closing the panel also forgot the 1 of FriendApply; had it been kept, this zero for the other
  // key would find the dot still lit.
  EXPECT_FALSE(after("Friend", 0));
}

TEST(FunctionSwitches, TheFirstEntryOfAFunctionCounts) {
  const auto bean = [](int id, int flag) {
    auto made = MakeShared<OffOnBean>();
    made->offOnId = id;
    made->offOnFlag = flag;
    return made;
  };
  constexpr int kReviewServer = 9999;
  FunctionOpenMgr switches;
  EXPECT_FALSE(switches.CheckFunctionOffByGM(7));
  GC_Offon_Msg message;
  // Flag 0 means off. The first entry for 7 decides and the second is passed over; entry 9999 with
  // flag 0 sets hideInReview.
  message.offOnDataList = MakeShared<List<Shared<OffOnBean>>>(
      List<Shared<OffOnBean>>{bean(7, 0), bean(7, 1), bean(kReviewServer, 0)});
  switches.ReceiveFunctionList(message);
  EXPECT_TRUE(switches.CheckFunctionOffByGM(7));
  EXPECT_TRUE(switches.hideInReview);
  // Flag 2 does not count as off, and an update for 8, which is not in the list, does not add it.
  switches.UpdateFunctionOffon(bean(7, 2));
  switches.UpdateFunctionOffon(bean(8, 0));
  EXPECT_FALSE(switches.CheckFunctionOffByGM(7) || switches.CheckFunctionOffByGM(8));
  switches.ReceiveFunctionList({});
  EXPECT_TRUE(switches.hideInReview);
}

}  // namespace
}  // namespace game
