/*
 * Checks widgets that place texts and pictures: numbers made of sprites, letters on an arc, rising
 * messages and layouts that avoid a cut-out. The tests build the nodes, run frames where a widget
 * needs them, and read names and positions from the node tree. Messages are sent through static
 * calls of UIPopTipsManager and read back from the children of the view.
 */
#include <gmock/gmock.h>

#include "engine/device.h"
#include "support/interface.h"
#include "widgets/safe_area.h"
#include "widgets/screen_points.h"
#include "widgets/texts/image_num.h"
#include "widgets/tips/pop_tips.h"
#include "widgets/waiting/lines.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class TextsTest : public testing::Test, protected Interface {};

TEST_F(TextsTest, WritesNumbersWithPictures) {
  auto& number = Add<ImageNumCtrl>("power");
  number.textPreContent = std::string("num_0");
  number.SpriteWidth = 10;
  const auto written = [&](int64_t value) {
    number.ShowNum(value);
    std::string text;
    float last = -1000;
    // The children begin with the last digit, so they are read backwards and x must grow on the
    // way. Sprites without a name are left from longer numbers and are skipped.
    for (size_t i = number.node().Children().size(); i-- > 0;) {
      const auto sprite = number.node().Children()[i]->GetComponent<UISprite>();
      if (sprite->SpriteName().empty()) continue;
      EXPECT_GT(sprite->node().Position().x, last);
      last = sprite->node().Position().x;
      text += sprite->SpriteName() + " ";
    }
    return text;
  };
  EXPECT_EQ(written(9035), "num_10 num_01 num_04 num_06 ");  // these sprites begin with 1 for the digit 0
  // Four digits 10 wide are centred on 0, at -15, -5, 5 and 15, and child 0 is the rightmost.
  EXPECT_FLOAT_EQ(number.node().Children()[0]->Position().x, 15);
  EXPECT_EQ(written(0), "num_01 ");
  EXPECT_EQ(written(-7), "");
  number.zeroStart = true;
  number.textPreContent = std::string();
  // With zeroStart the sprites count from 0. The value needs more than 32 bits.
  EXPECT_EQ(written(12345678901), "1 2 3 4 5 6 7 8 9 0 1 ");
}

TEST_F(TextsTest, SpreadsLettersOnBothSidesOfTheTop) {
  auto& title = Add<MakeTopCircleTitle>("title");
  for (int i = 0; i < 4; ++i) NewNode("letter", &title.node());
  Frame();
  std::vector<float> angles;
  for (const Node* letter : title.node().Children()) {
    // Taking x before y measures the angle from the top, positive to the right. Four letters 50
    // degrees apart are spread evenly around 0.
    angles.push_back(std::atan2(letter->Position().x, letter->Position().y) / kDegrees);
  }
  EXPECT_THAT(angles, ElementsAre(FloatNear(-75, 0.1f), FloatNear(-25, 0.1f), FloatNear(25, 0.1f),
                                  FloatNear(75, 0.1f)));
}

// Texts of the messages in sight, with their heights.
std::vector<std::pair<std::string, int>> Messages(const Node& view) {
  std::vector<std::pair<std::string, int>> messages;
  for (const Node* tip : view.Children()) {
    const auto label = tip->IsActive() ? tip->GetComponentInChildren<UILabel>() : nullptr;
    if (label) messages.emplace_back(label->Text(), static_cast<int>(tip->Position().y));
  }
  return messages;
}

TEST_F(TextsTest, LetsMessagesRiseOneAfterTheOther) {
  // No view exists yet, so this text is dropped and must not turn up later.
  UIPopTipsManager::PopText("before anybody shows them");
  Node& view = Add<PopTipsView>("tips").node();
  // The messages have to move even while game time stands still.
  world.SetTimeScale(0);
  UIPopTipsManager::PopText("one");
  UIPopTipsManager::PopText("two", true, "ff0000");
  UIPopTipsManager::PopText("");
  Frames(2);
  // Messages wait for their turn: "two" follows some frames after "one", and the empty text gives
  // none.
  EXPECT_EQ(Messages(view).size(), 1u);
  Frames(8);
  ASSERT_EQ(Messages(view).size(), 2u);
  EXPECT_EQ(Messages(view)[1].first, "[ff0000]two[-]");
  Frames(24);
  EXPECT_THAT(Messages(view), ElementsAre(std::pair("[ff0000]two[-]", 0)));  // in the place of "one"
  Frames(40);
  EXPECT_THAT(Messages(view), ElementsAre());

  // The strips are used again, and the newest lies on top.
  const size_t strips = view.Children().size();
  for (const char* text : {"three", "four", "five"}) {
    Frames(28);
    UIPopTipsManager::PopText(text);
  }
  Frames(2);
  EXPECT_EQ(view.Children().size(), strips);
  // By now "three" has had 58 frames and is gone, "four" has had 30 and "five" 2. Key compares the
  // texts and ignores the heights.
  EXPECT_THAT(Messages(view), ElementsAre(testing::Key("four"), testing::Key("five")));
}

TEST_F(TextsTest, AMessageAtOnceTakesThePlaceOfTheLast) {
  Node& view = Add<PopTipsView>("tips").node();
  UIPopTipsManager::PopText("one", false);
  Frame(1);
  UIPopTipsManager::PopText("two", false);
  Frame(0.5);
  // The new message replaces the old one at the same place and gets its own full time: it is there
  // after 0.5 s and gone after 1.25 s.
  EXPECT_THAT(Messages(view), ElementsAre(std::pair("two", -200)));
  Frame(0.75);
  EXPECT_THAT(Messages(view), ElementsAre());
}

TEST_F(TextsTest, KeepsClearOfACutOut) {
  struct Phone : Device {
    Phone() : Device(Path()) {}
    Insets CutOut() const override { return {80, 0, 0, 0}; }
  } const phone;
  Add<SafeAreaCtrl>("main");
  float places[2] = {};
  for (const bool safe : {false, true}) {
    auto& widget = Add<UIWidget>("back");
    widget.SetSize({50, 50});
    widget.left = Edge{0, 16, true};
    if (safe) widget.node().AddComponent<SafeAreaAnchor>();
    Frame();
    places[safe] = widget.node().Position().x;
  }
  EXPECT_FLOAT_EQ(places[1] - places[0], 60);  // whatever the size of the cut-out
  // The box is 400 wide, so its centre may go no further left than -640 + 60 + 200 = -380.
  EXPECT_EQ(KeepOnScreen({-630, 0}, {400, 200}, {1280, 720}), Vec2(-380, 0));

  auto& bars = Add<UISafeAreaPanel>("bars");
  bars.showObj = &NewNode("shown", &bars.node());
  auto& screen = Add<UIWidget>("screen");
  screen.SetSize({1280, 720});
  bars.anchorObj = &screen.node();
  for (auto* bar : {&bars.left, &bars.right, &bars.bottom}) *bar = &Add<UISprite>("bar", bars.showObj.Get());
  UISafeAreaPanel::ShowSafeArea(true);
  // The bar lies outside the screen, from -700 to -640, and its right edge meets the screen's left
  // one.
  EXPECT_FLOAT_EQ(bars.left->BoxIn(root.node()).Right(), -640);
  EXPECT_FLOAT_EQ(bars.left->Width(), 60);
  EXPECT_FLOAT_EQ(bars.right->BoxIn(root.node()).x, 640);
  UISafeAreaPanel::ShowSafeArea(false);
  EXPECT_FALSE(bars.showObj->IsActive());
}

}  // namespace
}  // namespace game
