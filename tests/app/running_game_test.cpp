/*
 * Runs the game against canned server answers and checks what it sent, what arrived and which
 * panels can be tapped. The fixture subscribes to the bind e-mail data before a test's body
 * begins, so states holds each delivered bindState in order of arrival.
 */
#include "data_types/BindEmail.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"
#include "framework/ui_context.h"
#include "panels/HeroPanel.h"
#include "panels/RenamePanel.h"
#include "panels/UILogPanel.h"
#include "protocol/bindemail.h"
#include "protocol/role.h"
#include "shell/data_hub.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class RunningGameTest : public GameTest {
 protected:
  RunningGameTest() {
    const auto shown = [this](const Args& args) {
      states.push_back(args.at(0).As<Shared<GC_Show_Bindemail_Info_Msg>>()->bindState);
    };
    DynamicDataCenter::Current().RequestData(EmDataType::BindEmail, shown, false, false);
  }
  std::vector<int32_t> states;
};

TEST_F(RunningGameTest, RequestsAreListedOnceAndAnswersAreTheTestsOwn) {
  Answer("GC_Show_Bindemail_Info", R"({"bindState": 41})");
  // This one waits for the request below, while 41 is delivered without any request; hence 41
  // comes before 42.
  WillAnswer("GC_Show_Bindemail_Info", R"({"bindState": 42})");
  BindemailCGMessage::CG_Show_Bindemail_Info();
  RoleCGMessage::CG_Rename("Wax");
  Settle();
  EXPECT_THAT(states, ElementsAre(41, 42));
  EXPECT_THAT(Sent(), ElementsAre("CG_Show_Bindemail_Info", "CG_Rename name=\"Wax\""));
  // Reading Sent() also empties it, so a second look finds nothing.
  EXPECT_THAT(Sent(), IsEmpty());
  EXPECT_THROW(Answer("GC_Show_Bindemail_Info", R"({"misspelt": 1})"), GameError);
}

TEST_F(RunningGameTest, AFingerReachesOnlyWhatLiesOnTop) {
  Open(panels::HeroPanel);
  Open(panels::UILogPanel);
  // The log panel lies over the button; the same tap works once that panel is closed.
  EXPECT_THROW(Tap("HeroPanel/closeButton"), GameError);
  Close(panels::UILogPanel);
  Tap("HeroPanel/closeButton");
  Pass(1);
  EXPECT_FALSE(IsOpen(panels::HeroPanel));
}

TEST_F(RunningGameTest, ALinkToAGlobalPanelOpensOnTheGlobalManager) {
  UIPort::Get().OpenPanel(panels::RenamePanel);
  Settle();
  EXPECT_TRUE(UIPanelManagerGlobal::Instance().IsPanelOpen(panels::RenamePanel));
}

}  // namespace
}  // namespace game
