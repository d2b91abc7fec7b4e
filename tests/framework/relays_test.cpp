#include <gmock/gmock.h>

#include "engine/scene/box_collider.h"
#include "engine/scene/component_class.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_class.h"
#include "framework/pointer_callbacks.h"
#include "framework/screen_relays.h"
#include "support/panels.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Receiver : public Component {
 public:
  void OnSlide(EmSlideDirection direction) { slides.push_back(direction); }
  std::vector<EmSlideDirection> slides;
};
const ComponentClass<Receiver, &Receiver::OnSlide> kReceiver("Test/Receiver");

class RelaysTest : public testing::Test, protected Panels {
 protected:
  Node& Touchable() {
    auto& widget = Add<UIWidget>("touchable");
    widget.SetSize({400, 400});
    widget.node().AddComponent<BoxCollider>();
    return widget.node();
  }
};

TEST_F(RelaysTest, OnlyAQuickLevelSweepIsASlide) {
  Node& node = Touchable();
  auto& receiver = node.AddComponent<Receiver>();
  node.SetActive(false);
  auto& slide = node.AddComponent<UISlideMessage>();
  slide.containPanel = &node.AddComponent<UIPanel>();
  slide.msgReceiver = &node;
  slide.msgHandle = std::string("OnSlide");
  slide.slideRegionWidth = 300;
  slide.slideRegionHeight = 300;
  node.SetActive(true);
  Frame();
  const auto sweep = [&](Vec2 from, Vec2 way, double seconds) {
    Down(from);
    Frame();
    Move(from + way * 0.2f);
    Frame();
    Move(from + way);
    Frame(seconds);
    Up(from + way);
    Frame();
  };
  sweep({0, 0}, {100, 10}, 0.1);
  sweep({0, 0}, {-100, 0}, 0.1);
  sweep({0, 0}, {60, 0}, 0.1);      // too short, as the first fifth only begins the drag
  sweep({0, 0}, {100, 58}, 0.1);    // too steep
  sweep({0, 0}, {100, 0}, 0.4);     // too slow
  sweep({-195, 0}, {120, 0}, 0.1);  // begins outside the region
  EXPECT_THAT(receiver.slides, ElementsAre(EmSlideDirection::right, EmSlideDirection::left));
}

TEST_F(RelaysTest, PartsMoveAndWidenWithTheShapeOfTheScreen) {
  auto& widget = Add<UIWidget>("part");
  widget.node().SetActive(false);
  auto& adaption = widget.node().AddComponent<UIFullScreenAdaption>();
  adaption.adaptionType = UIFullScreenAdaption::EmUIAdaptionType::both;
  adaption.percentPos3_2 = 10;
  adaption.percentPos16_9 = 20;
  adaption.width16_9 = 123.9f;
  widget.node().SetActive(true);
  EXPECT_NEAR(widget.node().Position().x, 640 * 1280.0 / 720 * 0.2, 0.1);
  EXPECT_EQ(widget.Width(), 123);
  MainScreen().pixel_width = 1440;
  Frame();
  EXPECT_NEAR(widget.node().Position().x, 256, 0.1);
}

TEST_F(RelaysTest, CallbacksOfTheScriptsHearPressesAndDrags) {
  Node& node = Touchable();
  std::string heard;
  auto& click = UIMouseEvent::On<UIMouseClick>(node);
  click.MouseActon = [&] { heard += "click "; };
  click.MousePress = [&](Node&) { heard += "press "; };
  click.OnLongPressDownCallBack = [&] { heard += "long "; };
  auto& drag = UIMouseEvent::On<UIMouseDrag>(node);
  drag.MouseEvent = [&](Node&) { heard += "drag "; };
  EXPECT_EQ(&UIMouseEvent::On<UIMouseClick>(node), &click);
  Frame();
  Tap({0, 0});
  EXPECT_EQ(std::exchange(heard, ""), "press press click ");
  Down({0, 0});
  Frames(3, 0.0625);
  EXPECT_EQ(std::exchange(heard, ""), "press long long ");
  Move({50, 0});
  Frame();
  Move({90, 0});
  Frames(2);
  Up({90, 0});
  Frame();
  EXPECT_EQ(heard, "drag press ");
}

TEST_F(RelaysTest, SomeScreensWaitForTheirFunction) {
  constexpr int kArenaFunction = 12;
  ports.closed_functions[kArenaFunction] = true;
  EXPECT_FALSE(CheckPanelFunction("City/ArenaPanel"));
  EXPECT_TRUE(CheckPanelFunction("City/MailPanel"));
  EXPECT_TRUE(CheckPanelFunction("City/NoSuchPanel"));
  EXPECT_TRUE(IsClubPanel("Club/ClubShop"));
  EXPECT_FALSE(IsClubPanel("City/MailPanel"));
}

}  // namespace
}  // namespace game
