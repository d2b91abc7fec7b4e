#pragma once

#include <string>
#include <vector>

#include "protocol/activity.h"
#include "tables/rows/surveys.h"

// Surveys ask the player questions of a table, and pay for the answers.
namespace game::surveys {

using Question = questionTemplateVO;

std::vector<std::string> OptionsOf(const Question& question);  // their keys

// What the player has answered to one question so far.
struct Answer {
  std::vector<bool> chosen;  // by option
  std::string text;

  void Tap(const Question& question, size_t option);
  bool TakesText(const Question& question) const;
  bool IsGiven(const Question& question) const;

  // As it is sent and kept.
  Shared<AnswerNData> ToRecord(const Question& question) const;
  static Answer From(const Question& question, const AnswerNData* kept);
};

// What the device keeps of an unfinished survey. A text that can't be read holds no answers.
std::string ToText(const List<Shared<AnswerNData>>& answers);
List<Shared<AnswerNData>> FromText(std::string_view text);

}  // namespace game::surveys
