/*
 * Plays the feedback panels as a player would: taps and typed text go in by node name, and the
 * checks read the screen, the open panels and the messages to the server. Sent() returns what has
 * gone out since it was last called, so a bare call clears the record before the step under test.
 * Serve() decides how the server answers from then on, which is how one test sees a refusal and a
 * success in turn.
 */
#include "data/feedback/feedback_data_center.h"
#include "engine/draw/image.h"
#include "engine/files.h"
#include "engine/input.h"
#include "features/feedback/public/prompt.h"
#include "panels/FeedBackInletPanel.h"
#include "panels/FeedBackListPanel.h"
#include "panels/FeedBackPanel.h"
#include "panels/FeedBackPopupPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

class FeedbackTest : public GameTest {};

TEST_F(FeedbackTest, AReportIsSentAndThenHeadsTheHistory) {
  Open(panels::FeedBackInletPanel);
  Tap("write");
  Tap("typeSelect");
  Tap("choiceGrid/1");
  // Drops what opening the form and choosing a type sent, so the next check sees only whether an
  // empty message goes out.
  Sent();
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());

  Type("messageInput", "Charged twice");
  Tap("send");
  // Sending asks first whether to add the log: "without" gives isLog=0, while "attach" in the
  // image test gives isLog=1.
  Tap("without");
  EXPECT_THAT(Sent(), Contains(testing::AllOf(HasSubstr("type=2"), HasSubstr("Charged twice"),
                                              HasSubstr("isLog=0"))));
  Tap("history");
  EXPECT_THAT(Texts("grid/0"), testing::IsSupersetOf({"A payment", "Open", "1 new"}));
}

TEST_F(FeedbackTest, ATapBesideTheFormClosesItOnlyWhileNothingIsWritten) {
  for (const std::string_view text : {"Charged twice", ""}) {
    Open(panels::FeedBackPanel);
    Type("messageInput", text);
    Pass(1);
    // A raw press near the corner, since Tap needs a node to aim at. The frame between Down and Up
    // lets the press be seen before its release.
    Input::Current().Down(0, {8, 8});
    Frames(1);
    Input::Current().Up(0, {8, 8});
    Settle();
    EXPECT_EQ(IsOpen(panels::FeedBackPanel), !text.empty());
  }
}

TEST_F(FeedbackTest, WhatIsRefusedKeepsItsTextAndIsNotThankedFor) {
  Open(panels::FeedBackPanel);
  Type("messageInput", "Charged twice");
  // The text is typed once for both rounds. The second round can only be thanked for if the
  // refusal left panel and text in place.
  for (const auto& [serving, thanked] : {std::pair(Serving::Refusing, false), {Serving::Usual, true}}) {
    Serve(serving);
    Tap("send");
    Tap("without");
    EXPECT_EQ(IsOpen(panels::FeedBackPanel), !thanked);
    EXPECT_EQ(testing::Matches(Contains(TextOf("feedBack51")))(Texts()), thanked);
  }

  Open(panels::FeedBackListPanel);
  Tap("grid/0");
  Serve(Serving::Refusing);
  Type("feedBackMsgInput", "Any news?");
  Tap("FeedBackListTalkPanel/send");
  EXPECT_THAT(Texts("feedBackMsgInput"), Contains("Any news?"));
  Serve(Serving::Usual);
  Tap("FeedBackListTalkPanel/send");
  // Shows that a refused message starts no cool-down: the repeated send goes through with no time
  // passed.
  EXPECT_THAT(Texts("grid"), Contains("Any news?")) << "without a wait";
  EXPECT_THAT(Texts("feedBackMsgInput"), testing::Not(Contains("Any news?")));
  Sent();
  // Waits so that only the empty input, and not the cool-down, can hold the message back.
  Pass(61);
  Tap("FeedBackListTalkPanel/send");
  EXPECT_THAT(Sent(), testing::Not(Contains(HasSubstr("CG_Send_Supple_Message")))) << "without a word";
}

TEST_F(FeedbackTest, ImagesAreAttachedAndRemovedAndABrokenOneIsRefused) {
  const Path folder = PersistentFolder() / "photos";
  Open(panels::FeedBackPanel);
  Tap("photoGrid/0");
  EXPECT_TRUE(std::filesystem::is_directory(folder)) << "the notice sends the player there";
  Tap("OKBtn");
  WriteFile(folder / "broken.png", "no image");
  WriteFile(folder / "mill.png", Image(4, 4).WritePng());
  // The choices follow the file names: broken.png is 0 and mill.png is 1.
  for (const char* step : {"photoGrid/0", "choiceGrid/0"}) Tap(step);
  EXPECT_THAT(Texts(), Contains(HasSubstr("cannot be read")));
  EXPECT_FALSE(IsShown("photoGrid/0/full"));

  // Puts mill.png into both places. The next tap on the filled place 0 removes it again, so 2 - 1
  // = 1 picture is sent.
  for (const char* step : {"photoGrid/0", "choiceGrid/1", "photoGrid/1", "choiceGrid/1"}) Tap(step);
  EXPECT_TRUE(IsShown("photoGrid/1/full"));
  Tap("photoGrid/0");
  Type("messageInput", "See for yourself");
  Tap("send");
  Tap("attach");
  EXPECT_THAT(Sent(), Contains(testing::AllOf(HasSubstr("isLog=1"), HasSubstr("pictureNum=1"))));
}

TEST_F(FeedbackTest, ThePromptShowsProgressInItsSecondMode) {
  Open(panels::FeedBackPopupPanel, {2, "feedBack51", "feedBack40"});
  EXPECT_FALSE(IsShown("attach"));
  // 1 of 4 makes 25%, written straight after the text of the key feedBack40, which is "Open".
  feedback::UpdateProgress(1, 4, "feedBack40");
  EXPECT_THAT(Texts("progressRoot"), Contains("Open25%"));
}

TEST_F(FeedbackTest, MessagesWaitForTheirCoolDownAndSettledReportsTakeNone) {
  Open(panels::FeedBackListPanel);
  Tap("grid/0");
  Type("feedBackMsgInput", "feedBack58");  // a text key, but the player's words
  Tap("send");
  EXPECT_THAT(Texts(), Contains("feedBack58"));
  Sent();
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());

  Tap("FeedBackListTalkPanel/closeButton");
  EXPECT_FALSE(IsShown("grid/0/unread")) << "it has just been read";
  Tap("grid/1");
  EXPECT_FALSE(IsShown("feedBackMsgInput"));
}

}  // namespace
}  // namespace game
