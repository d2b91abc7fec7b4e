/*
 * Checks how survey answers are collected, turned into records and kept until they are sent. A
 * table-driven test works on the answer type alone, while the others sign in as a player, tap
 * through the panels and look at what is shown and sent. The long test is one story whose steps
 * build on each other: a survey is half answered, closed, finished and sent, and then a later
 * event asks again.
 */
#include "data/surveys/surveys.h"
#include "data/dots/dots.h"
#include "enums/red_points.h"
#include "features/surveys/answers.h"
#include "panels/MainCityPanel.h"
#include "support/game_test.h"

namespace game::surveys {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

enum Kind { kOneOption, kAnyOptions, kText };  // a question's `type`
constexpr int32_t kLastAsksForText = 1;

Question Ask(Kind type, std::string_view options, int32_t set = 0) {
  Question question;
  question.ID = 7;
  question.type = type;
  question.des2Id = options;
  question.questionSet = set;
  return question;
}

TEST(SurveyAnswer, IsSentAsThePlayerChose) {
  struct Case {
    Question question;
    std::vector<size_t> taps;
    std::string_view text, options, other;
    bool given;
  };
  // In a single choice a later tap replaces the earlier one, so 0 then 2 gives "2". In a multiple
  // choice a second tap takes the option out again: 0, 2, 1, 1 leaves "0,2", and 1, 1 leaves
  // nothing, which doesn't count as given.
  const Case cases[] = {{Ask(kOneOption, "a|b|c"), {0, 2}, "", "2", "", true},
                        {Ask(kAnyOptions, "a|b|c"), {0, 2, 1, 1}, "", "0,2", "", true},
                        {Ask(kAnyOptions, "a|b"), {1, 1}, "", "", "", false},
                        {Ask(kOneOption, "a|b", kLastAsksForText), {1}, "rather so", "1", "rather so", true},
                        {Ask(kOneOption, "a|b", kLastAsksForText), {1, 0}, "rather so", "0", "", true},
                        {Ask(kText, ""), {}, "in my words", "", "in my words", true},
                        {Ask(kText, ""), {}, "", "", "", false}};
  for (const auto& [question, taps, text, options, other, given] : cases) {
    Answer answer = Answer::From(question, nullptr);
    for (const size_t option : taps) answer.Tap(question, option);
    // Set after the taps, so the case that moves from the last option to the first still holds
    // text; the record must leave it out.
    answer.text = text;
    const auto record = answer.ToRecord(question);
    EXPECT_EQ(record->answerStr, options);
    EXPECT_EQ(record->otherAnswerStr, other);
    EXPECT_EQ(answer.IsGiven(question), given);
    // The record goes through its text form and back, and the same options must be chosen
    // afterwards.
    EXPECT_EQ(Answer::From(question, &*FromText(ToText({record})).front()).chosen, answer.chosen);
  }
  EXPECT_TRUE(FromText("no answers").empty());
}

class SurveysTest : public GameTest {
 protected:
  SurveysTest() : GameTest("reveller") {}
};

TEST_F(SurveysTest, ATapOnAPrizeOnlyTellsWhatItIs) {
  Open("City/SurveyPanel");
  Sent();
  Tap("SurveyPanel/listGrid/1/awards/prefabAwardCtrl");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Begin_NewQuestionnaire"))));
  EXPECT_FALSE(IsOpen("City/SurveyListPanel"));
}

TEST_F(SurveysTest, ASurveyIsKeptWhileItWaitsAndSentOnce) {
  Open("City/SurveyPanel");
  Tap("SurveyPanel/listGrid/1");
  Tap("SurveyListPanel/send");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Complete"))));
  Tap("0/options/1");
  Tap("SurveyListPanel/closeButton");
  Tap("UILogPanel/OKBtn");
  EXPECT_FALSE(IsOpen("City/SurveyListPanel"));

  Tap("SurveyPanel/listGrid/1");
  // The option tapped before the panel was closed still counts.
  EXPECT_THAT(Texts("answered"), Contains("Questions with a star: 1/2"));
  Tap("SurveyListPanel/send");  // leads to what is missing
  Type("1/textRow/input", "Wren");
  Tap("SurveyListPanel/send");
  Settle();
  EXPECT_FALSE(IsOpen("City/SurveyListPanel"));
  // A new login shows that the survey is gone for good, and not merely hidden by the open panel.
  SignInAgain();
  Open("City/SurveyPanel");
  EXPECT_FALSE(IsShown("SurveyPanel/listGrid/1"));

  WillHold("activities", R"({"508": {"renews": true}})");
  Tap("SurveyPanel/listGrid/0");
  Tap("SurveyListPanel/closeButton");
  Tap("UILogPanel/OKBtn");
  EXPECT_FALSE(IsDotLit(EmRedPointType::SurveyNew));
  ComeBackAfter(11 * 24);  // the next event asks the same
  Open(panels::MainCityPanel);
  EXPECT_TRUE(IsDotLit(EmRedPointType::SurveyNew));
  Open("City/SurveyPanel");
  EXPECT_TRUE(IsShown("SurveyPanel/listGrid/1/dot"));
  Tap("SurveyPanel/listGrid/1");
  // The same questions start empty, although both were answered and sent during the earlier event.
  EXPECT_THAT(Texts("answered"), Contains("Questions with a star: 0/2"));
}

TEST_F(SurveysTest, TheNextLoginLeadsNobodyThereWhoHasAnsweredAll) {
  WillHold("activities", R"({"508": {"detail": {"activityItemBeanList": []}}})");
  SignInAgain();
  Open(panels::MainCityPanel);
  EXPECT_FALSE(MayHaveOpenSurvey());
}

}  // namespace
}  // namespace game::surveys
