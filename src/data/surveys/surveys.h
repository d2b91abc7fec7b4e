#pragma once

// Whether there are surveys to answer. They come as an activity.
namespace game {

bool MayHaveOpenSurvey();  // true until the server has told which there are
// Lit until the player has opened each of them.
void UpdateSurveyDot();

// What the store tells an open survey.
class SurveyListScreen {
 public:
  virtual ~SurveyListScreen() = default;
  virtual void OnSurveyCompleted() = 0;
};

}  // namespace game
