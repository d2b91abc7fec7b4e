/*
 * Checks what becomes of touches made while the game waits for an answer, between ShowFlower and
 * HideFlower. A tap made during the wait is carried out afterwards, unless it repeats the last one
 * or its target has gone. Most tests press and lift fingers directly at points that they looked up
 * beforehand, because the order of press, lift, wait and frame is what matters. The widget found
 * at such a point may have changed by the time the tap is made up for.
 */
#include "data/friends/friend_data_center.h"
#include "engine/input.h"
#include "engine/ui/dump.h"
#include "framework/panels/top_window.h"
#include "panels/FriendPanel.h"
#include "panels/MailPanel.h"
#include "panels/UIGameSetting.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "support/scene_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

class WaitingTest : public GameTest {
 protected:
  void TapAt(Vec2 point) {
    Input::Current().Down(0, point);
    Input::Current().Up(0, point);
    Frames(2);
  }
  // The answer comes late.
  void TapBeforeWaiting(Vec2 point) {
    // The finger goes down before the wait and lifts during it, so the tap is cut in half. Nothing
    // may open until the wait is over.
    Input::Current().Down(0, point);
    Frames(1);
    TopPanelWindow::ShowFlower();
    Input::Current().Up(0, point);
    Frames(5);
    EXPECT_FALSE(IsOpen(panels::MailPanel));
    TopPanelWindow::HideFlower();
    // Leaves time for the tap to be made up for, which does not happen in the frame that ends the
    // wait.
    Pass(1);
    Settle();
  }
};

TEST_F(WaitingTest, ATapIsMadeUpForAfterwardsUnlessItRepeatsTheLastOne) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Pass(2);
  const Vec2 mail = PointToTap("bottomGroup/mail").value();
  TapBeforeWaiting(mail);
  EXPECT_TRUE(IsOpen(panels::MailPanel));
  Close(panels::MailPanel);
  Pass(1);
  // The same button was the last to be tapped, so this tap is dropped and not made up for.
  TapBeforeWaiting(mail);
  EXPECT_FALSE(IsOpen(panels::MailPanel)) << "a purchase must not come twice";
  const Vec2 aside = {22, 0};
  Pass(1);
  // An ordinary tap left of the middle opens the panel. The next one lands 44 units to its right
  // on the same button and still counts as a repeat, so buttons are compared and not points.
  TapAt(mail - aside);
  Close(panels::MailPanel);
  Pass(1);
  TapBeforeWaiting(mail + aside);
  EXPECT_FALSE(IsOpen(panels::MailPanel)) << "wherever on the button";
}

TEST_F(WaitingTest, AFingerThatLiftsAfterTheWaitHasTapped) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Pass(2);
  const Vec2 mail = PointToTap("bottomGroup/mail").value();
  TopPanelWindow::ShowFlower();
  // Here the finger goes down during the wait and lifts after it. It counts as a normal tap with
  // nothing to make up for.
  Input::Current().Down(0, mail);
  Frames(2);
  TopPanelWindow::HideFlower();
  Input::Current().Up(0, mail);
  Settle();
  EXPECT_TRUE(IsOpen(panels::MailPanel));
}

TEST_F(WaitingTest, ATapThatIsMadeUpForEndsNoOther) {
  Open(panels::FriendPanel);
  const Vec2 first = PointToTap("friendListGrid/0/sendFirendshipBtn").value();
  const Vec2 second = PointToTap("friendListGrid/1/sendFirendshipBtn").value();
  TopPanelWindow::ShowFlower();
  Input::Current().Down(0, first);
  Input::Current().Up(0, first);
  Frames(2);
  // This finger is still down when the wait ends and the first tap is made up for. Carrying out
  // the first must not cancel the press in progress.
  Input::Current().Down(0, second);
  Frames(2);
  TopPanelWindow::HideFlower();
  Frames(2);
  Input::Current().Up(0, second);
  Settle();
  Pass(1);
  Settle();
  for (const int row : {0, 1}) EXPECT_THAT(Texts(Join("friendListGrid/", row)), Contains("Given")) << row;
}

TEST_F(WaitingTest, ATapFollowsTheEntryThatItMeant) {
  Open(panels::FriendPanel);
  Tap("applyTab");
  const Vec2 first = PointToTap("applyListGrid/0/accept").value();
  // Both points are taken before the first tap, while both applicants are in the list. The second
  // tap falls into the wait, and its applicant has moved up to row 0 before it is carried out. It
  // must reach him there and not the empty place, which leaves the list without a row.
  for (const Vec2 accept : {first, PointToTap("applyListGrid/1/accept").value()}) {
    Input::Current().Down(0, accept);
    Input::Current().Up(0, accept);
    Frames(1);
    TopPanelWindow::ShowFlower();
  }
  Settle();  // the first applicant is gone, and the second one has taken his place
  TopPanelWindow::HideFlower();
  Settle();
  Pass(1);
  Settle();
  EXPECT_FALSE(IsShown("applyListGrid/0"));
}

TEST_F(WaitingTest, AFingerPressesNothingThatHasComeOnlyBeneathIt) {
  Open(panels::FriendPanel);
  Tap("searchTab");
  const Vec2 add = PointToTap("searchListGrid/1/apply").value();
  // A second finger holds the button while finger 0 changes the tab. When it lifts, the friends'
  // list lies beneath it, and no button there may take the tap.
  Input::Current().Down(1, add);
  Frames(1);
  Tap("friendsTab");
  TopPanelWindow::ShowFlower();
  Input::Current().Up(1, add);
  Frames(2);
  TopPanelWindow::HideFlower();
  Pass(1);
  Settle();
  EXPECT_THAT(Texts("friendListGrid"), Not(Contains("Given")));
}

TEST_F(WaitingTest, OneSignTellsOfAWait) {
  TopPanelWindow::ShowFlower();
  Pass(2);
  EXPECT_TRUE(IsShown("flowerGo"));
  ForceInputCtrl::ShowForceInputPanel("Signing in");
  Frames(2);
  EXPECT_TRUE(IsShown("forceInputCtrl/objBg"));
  // Both waits are on, but only the blocker's sign is shown. The flower comes back once the
  // blocker is hidden, as its own wait has not ended.
  EXPECT_FALSE(IsShown("flowerGo"));
  ForceInputCtrl::Hide();
  Frames(2);
  EXPECT_TRUE(IsShown("flowerGo"));
  TopPanelWindow::HideFlower();
}

TEST_F(WaitingTest, NoTapGoesThroughAPanelThatComes) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Pass(2);
  // Both points are looked up while the city is free, as the second button is covered by the time
  // it is tapped.
  const Vec2 settings = PointToTap("rightGroup/settings").value(),
             beside = PointToTap("leftGrup/friends").value();
  Input::Current().Down(0, settings);
  Frames(1);
  Input::Current().Up(0, settings);
  Frames(1);
  // One frame after the first tap the settings are only just coming, and a tap on the city beneath
  // must already be stopped.
  Input::Current().Down(0, beside);
  Frames(1);
  Input::Current().Up(0, beside);
  Settle();
  EXPECT_TRUE(IsOpen(panels::UIGameSetting));
  EXPECT_FALSE(IsOpen(panels::FriendPanel));
}

TEST_F(WaitingTest, EachOfSeveralTapsIsMadeUpForUnlessItsRowShowsSomebodyElse) {
  Open(panels::FriendPanel);
  std::vector<Vec2> rows;
  for (const int row : {0, 1, 2})
    rows.push_back(PointToTap(Join("friendListGrid/", row, "/sendFirendshipBtn")).value());
  TopPanelWindow::ShowFlower();
  // Three taps on different rows during one wait. Each is kept and carried out, not only the last.
  for (const Vec2 point : rows) TapAt(point);
  TopPanelWindow::HideFlower();
  Pass(1);
  Settle();
  for (const int row : {0, 1, 2}) EXPECT_THAT(Texts(Join("friendListGrid/", row)), Contains("Given")) << row;

  Tap("applyTab");
  // Returns a copy of the list, so every call shows the state at that moment.
  const auto applicants = [] { return *FriendDataCenter::FriendDataBuffer()->applyList; };
  ASSERT_EQ(applicants().size(), 2u);
  const Vec2 refuse = PointToTap("applyListGrid/0/refuse").value();
  TopPanelWindow::ShowFlower();
  TapAt(refuse);
  // Accepts the first applicant while the tap that refuses him is still waiting. The second one
  // moves up into his row, so the tap has lost its target and must be dropped. Carried out by
  // place, it would refuse the wrong person and leave 0 applicants.
  FriendDataCenter::Operate(CG_Friend_OperationEnum::ArageAddFriend, applicants()[0]->roleId);
  Settle();
  TopPanelWindow::HideFlower();
  Pass(1);
  Settle();
  EXPECT_EQ(applicants().size(), 1u) << "nobody has refused the second one";
}

}  // namespace
}  // namespace game
