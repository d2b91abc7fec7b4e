/*
 * Decides whether surveys are open and whether their red dot is lit. The activity list tells which
 * surveys the server offers, while stored preferences tell which of them the player has opened.
 * Messages about a completed survey lead to a new request or go to the survey screen.
 */
#include "data/surveys/surveys.h"

#include <algorithm>

#include "core/split.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/dots/dots.h"
#include "data/role/role_follower.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/rows/surveys.h"

namespace game {
namespace {

void GC_Complete_Questionnaire(const Shared<GC_Complete_Questionnaire_Msg>&) {
  ActivityDetails::RequestActivityDetail(ActivityType::SURVEY);
}

void GC_Complete_NewQuestionnaire(const Shared<GC_Complete_NewQuestionnaire_Msg>&) {
  ScreenSlot<SurveyListScreen>::Call(&SurveyListScreen::OnSurveyCompleted);
}

const AnswerHandlers kSurveyHandlers{GC_Complete_Questionnaire, GC_Complete_NewQuestionnaire};

// Lights the dot at first, until UpdateSurveyDot decides by the stored preferences.
const Registered<RoleFollower> kSurveyDot{{.loaded = [] { SetDot(EmRedPointType::SurveyNew, 1); }}};

// The next event may ask the same.
void ForgetLastEvent() {
  using Prefs = PlayerPreferEntries;
  if (!ListedActivities::TakeNewEdition(ActivityType::SurveyList)) return;
  Prefs::SurveyClickFirst.Delete();
  for (const answerTemplateVO& survey : answerTemplateVODataCenter::All()) {
    Prefs::SurveyClick.Delete(survey.ID);
    Prefs::SurveyList.Delete(survey.ID);
    Prefs::SurveyAllTime.Delete(survey.ID);
  }
}

}  // namespace

bool MayHaveOpenSurvey() {
  const auto surveys = ListedActivities::GetActivityByTYpe(ActivityType::SurveyList);
  // A missing activity or missing details count as open, since nothing is known yet. After that,
  // one unfinished survey is enough.
  return !surveys || !surveys->activityItemDetail ||
         std::ranges::any_of(surveys->Items(), [](const auto& survey) {
           return ActivityRewardState{survey->rewardState} == ActivityRewardState::unFinish;
         });
}

void UpdateSurveyDot() {
  // Has to come before the ids are read, because a new edition deletes them and so lights the dot
  // again.
  ForgetLastEvent();
  const std::string ids = PlayerPreferEntries::SurveyClickFirst.Get();
  const auto is_unopened = [](std::string_view id) { return !PlayerPreferEntries::SurveyClick.Get(id); };
  // With the ids "4,9" and only 4 opened, 9 keeps the dot lit.
  SetDot(EmRedPointType::SurveyNew,
         ids.empty() || std::ranges::any_of(Split(ids, ',', EmptyPieces::Dropped), is_unopened));
}

}  // namespace game
