/*
 * The mail and task screens of the sample package are played through as a player would: open a
 * panel, tap nodes by path, collect, and look at texts, dots and owned items. Answer hands the
 * game a server message at once, WillAnswer prepares the reply to a later request, and Serve
 * changes how the server behaves. SignInAgain separates what the server keeps from what a panel
 * merely shows.
 */
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "panels/CommonRewardPanel.h"
#include "panels/DailyTaskBoxAwardPanel.h"
#include "panels/DailyTaskPanel.h"
#include "panels/MailPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UITaskNewPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "widgets/buttons/tabs.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;

constexpr int32_t kAchievements = 4;  // a page of the tasks, by its function

class ScriptScreensTest : public GameTest {
 protected:
  // For taps that grant something: the award brings up CommonRewardPanel, which has to go before
  // the test continues on the screen beneath.
  void TapAndCollect(std::string_view name) {
    Tap(name);
    Close(panels::CommonRewardPanel);
  }
};

TEST_F(ScriptScreensTest, ALettersGiftArrivesOnceAndTheReadLetterCanGo) {
  const int64_t gems = OwnedCount(EItemType::Diamond, 0);
  Open(panels::MailPanel);
  Tap("letters/1");  // without a gift
  Tap("letters/2");
  EXPECT_TRUE(IsShown("letters/2/waits"));
  TapAndCollect("collect");
  EXPECT_FALSE(IsShown("letters/2/waits"));
  EXPECT_FALSE(IsShown("collect"));
  // Both letters have been opened and the gift is taken, so both count as read and can be deleted.
  Tap("deleteRead");
  SignInAgain();
  Open(panels::MailPanel);
  EXPECT_THAT(Texts("letters"), ElementsAre("No letters today."));
  // Checked after the new sign-in, so the 100 gems were really booked, and booked once.
  EXPECT_EQ(OwnedCount(EItemType::Diamond, 0), gems + 100);
}

TEST_F(ScriptScreensTest, AllGiftsAreCollectedAtOnce) {
  const int64_t gems = OwnedCount(EItemType::Diamond, 0);
  Open(panels::MailPanel);
  TapAndCollect("collectAll");
  EXPECT_FALSE(IsShown("collectAll"));
  EXPECT_EQ(OwnedCount(EItemType::Diamond, 0), gems + 100);
}

TEST_F(ScriptScreensTest, TheMailboxSaysNothingThatItDoesNotKnow) {
  Open(panels::MailPanel);
  // The refused list leaves the panel with its old letters: the button must go after collecting,
  // yet the letters must stay, since nothing said that they are gone.
  WillAnswer("GC_Get_Email_List", R"({"feedback": -1001})");  // which would bring the letters anew
  TapAndCollect("collectAll");
  Pass(61);
  EXPECT_FALSE(IsShown("collectAll"));
  EXPECT_TRUE(IsShown("letters/0"));

  SignInAgain();
  // With a silent server no list arrives, and an unknown mailbox must not be presented as an empty
  // one.
  Serve(Serving::Silent);
  Open(panels::MailPanel);
  Pass(61);
  EXPECT_THAT(Texts(), testing::Not(Contains(TextOf("Mail_None"))));
}

TEST_F(ScriptScreensTest, ALetterWhoseGiftsWaitKeepsItsPlace) {
  Answer("GC_Get_Email_List", R"({"getEmailList": [
      {"key": 40001, "title": "Newer", "createtime": 2, "status": 1, "rewardDataList": [{"rewardKind": 2, "rewardCount": 1}]},
      {"key": 2, "title": "Older", "createtime": 1, "status": 1, "rewardDataList": [{"rewardKind": 2, "rewardCount": 1}]}]})");
  // Newer has the higher key and the later createtime. The second look makes sure that having been
  // opened once does not move it down while its gift waits.
  for (int look = 0; look < 2; ++look) {
    Open(panels::MailPanel);
    EXPECT_THAT(Texts("letters/0"), Contains("Newer"));
    Close(panels::MailPanel);
  }
}

TEST_F(ScriptScreensTest, TasksLeadToWhereTheyAreDone) {
  Open(panels::DailyTaskPanel);
  Tap("tasks/1/go");
  EXPECT_TRUE(IsOpen("City/UIFbLevelPanel"));
}

TEST_F(ScriptScreensTest, ATaskOfTheMapThatOneCameFromLeadsBackToIt) {
  Open(panels::UIFbLevelPanel);
  Open(panels::UITaskNewPanel, Args{});
  Tap("tasks/1/go");
  EXPECT_TRUE(IsOpen("City/UIFbLevelPanel"));
  EXPECT_FALSE(IsOpen("City/UITaskNewPanel"));
}

TEST_F(ScriptScreensTest, TheDayHasADoorOfItsOwn) {
  Open(panels::DailyTaskPanel);
  // With the day's awards taken, the achievement answered below, complete at 100 of 100, is what
  // remains to collect. UITaskNewPanel then opens there, while DailyTaskPanel still opens on the
  // day.
  TapAndCollect("claimAll");
  Close(panels::DailyTaskPanel);
  Answer("GC_Task_AllTaskList",
         R"({"taskInfos_DatasList": [{"taskId": 1011, "count": 100, "maxCount": 100, "taskState": 3}]})");
  Open(panels::UITaskNewPanel);
  EXPECT_FALSE(IsShown("dayPoints")) << "what can be collected comes first";
  Close(panels::UITaskNewPanel);
  Open(panels::DailyTaskPanel);
  EXPECT_TRUE(IsShown("dayPoints"));
}

TEST_F(ScriptScreensTest, AnAchievementsWayComesFromTheScriptsOwnTable) {
  Open(panels::UITaskNewPanel, {kAchievements});
  // The message carries an id, counts and a state but no destination, so the way has to be looked
  // up by the id 1011.
  Answer("GC_Task_AllTaskList",
         R"({"taskInfos_DatasList": [{"taskId": 1011, "count": 1, "maxCount": 100, "taskState": 2}]})");
  Tap("tasks/0/go");
  EXPECT_TRUE(IsOpen("City/UIFbLevelPanel"));
}

TEST_F(ScriptScreensTest, ADailyTaskEarnsThePointsThatOpenAChest) {
  const auto gold = [] { return OwnedCount(EItemType::Silver, 0); };
  const int64_t before = gold();
  Open(panels::DailyTaskPanel);
  // Too early: the tap shows the condition and must not grant anything. The task claimed next
  // earns the points that were lacking.
  Tap("chest1");
  EXPECT_THAT(Texts(), Contains("Earn 20 points today to open this chest."));
  Close(panels::DailyTaskBoxAwardPanel);
  TapAndCollect("tasks/0/claim");
  const int64_t with_task = gold();
  EXPECT_GT(with_task, before);
  EXPECT_TRUE(IsDotLit(EmRedPointType::DailyTaskCanDo)) << "for the chest";
  TapAndCollect("chest1");
  const int64_t with_chest = gold();
  EXPECT_GT(with_chest, with_task);
  SignInAgain();
  // The dot stays dark once the chest is taken, which confirms that the chest alone had kept it
  // lit.
  EXPECT_FALSE(IsDotLit(EmRedPointType::DailyTaskCanDo));
  EXPECT_EQ(gold(), with_chest);
}

TEST_F(ScriptScreensTest, TheTasksOpenWhereSomethingCanBeCollected) {
  const auto open_page = [&] {
    Open(panels::UITaskNewPanel, Args{});
    // Reads the selected index from the first tab control below periods. It goes from 0 to 2 once
    // claimAll has emptied the first page.
    return Find("UITaskNewPanel/periods").GetComponentsInChildren<UITabCtrl>().front()->curSelect();
  };
  EXPECT_EQ(open_page(), 0);
  TapAndCollect("claimAll");
  Close(panels::UITaskNewPanel);
  EXPECT_EQ(open_page(), 2);
}

TEST_F(ScriptScreensTest, NoWayElsewhereComesUnderTheFingerThatCollects) {
  for (const std::string_view page : {"daily", "achievements"}) {
    const auto open_page = [&] {
      Open(panels::UITaskNewPanel);
      Tap(page);
    };
    // Claimed rows make way, so another task can move up to tasks/0. If it had a go button there,
    // the next tap meant for claiming would leave the screen; the button may appear only after the
    // panel is opened anew.
    open_page();
    while (IsShown("tasks/0/claim")) TapAndCollect("tasks/0/claim");
    EXPECT_FALSE(IsShown("tasks/0/go")) << page;
    Close(panels::UITaskNewPanel);
    open_page();
    EXPECT_TRUE(IsShown("tasks/0/go")) << page;
    Close(panels::UITaskNewPanel);
  }
}

TEST_F(ScriptScreensTest, AClaimedAchievementMakesRoomForTheNext) {
  Open(panels::UITaskNewPanel, {kAchievements});
  EXPECT_THAT(Texts("tasks"), Contains("Reach VIP 1"));
  TapAndCollect("tasks/0/claim");
  // The next step takes the place of the claimed one without the panel being opened again.
  EXPECT_THAT(Texts("tasks"), Contains("Reach VIP 2"));
  Tap("daily");
  TapAndCollect("claimAll");
  EXPECT_FALSE(IsShown("claimAll"));
}

}  // namespace
}  // namespace game
