/*
 * Turns taps and typed text into a survey answer, and that answer into a record and back. Choices
 * live as one flag per option, while a record holds the places of the chosen options as text. From
 * rebuilds the flags by replaying those places through Tap, so kept answers obey the same rules as
 * fresh ones. ToText and FromText carry whole lists of records as JSON.
 */
#include "features/surveys/answers.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/numbers.h"
#include "core/split.h"

// A player's answers to a survey, as they are chosen, kept and sent.
namespace game::surveys {
namespace {

enum Kind { kOneOption, kAnyOptions, kText };
constexpr int32_t kLastAsksForText = 1;  // a question's `questionSet`

}  // namespace

std::vector<std::string> OptionsOf(const Question& question) {
  std::vector<std::string> keys;
  if (question.type == kText) return keys;
  // Places are counted after empty pieces are dropped: "a||b" has options 0 and 1. Records refer
  // to options by these places.
  for (const std::string_view key : Split(question.des2Id, '|', EmptyPieces::Dropped)) keys.emplace_back(key);
  return keys;
}

void Answer::Tap(const Question& question, size_t option) {
  // This also drops the -1 that From may pass, which as a size_t is larger than any place.
  if (option >= chosen.size()) return;
  const bool was_chosen = chosen[option];
  if (question.type == kOneOption) std::fill(chosen.begin(), chosen.end(), false);
  // A single choice stays chosen when tapped again; with several choices a second tap takes it
  // back.
  chosen[option] = question.type == kOneOption || !was_chosen;
}

bool Answer::TakesText(const Question& question) const {
  return question.type == kText ||
         (question.questionSet == kLastAsksForText && !chosen.empty() && chosen.back());
}

bool Answer::IsGiven(const Question& question) const {
  // For questions with options only a choice counts, even if the last option asks for text and
  // none is typed.
  return question.type == kText ? !text.empty() : std::ranges::count(chosen, true) > 0;
}

Shared<AnswerNData> Answer::ToRecord(const Question& question) const {
  const auto record = MakeShared<AnswerNData>();
  record->questionId = question.ID;
  for (size_t option = 0; option < chosen.size(); ++option) {
    if (!chosen[option]) continue;
    // Options 0 and 2 become "0,2".
    if (!record->answerStr.empty()) record->answerStr += ",";
    record->answerStr += std::to_string(option);
  }
  if (TakesText(question)) record->otherAnswerStr = text;
  return record;
}

Answer Answer::From(const Question& question, const AnswerNData* kept) {
  Answer answer;
  answer.chosen.resize(OptionsOf(question).size());
  if (!kept) return answer;
  for (const std::string_view option : Split(kept->answerStr, ',', EmptyPieces::Dropped)) {
    answer.Tap(question, static_cast<size_t>(MUtils::PraseInt(option, -1)));
  }
  answer.text = kept->otherAnswerStr;
  return answer;
}

std::string ToText(const List<Shared<AnswerNData>>& answers) {
  nlohmann::json list = nlohmann::json::array();
  for (const auto& answer : answers) {
    list.push_back({{"questionId", answer->questionId},
                    {"answerStr", answer->answerStr},
                    {"otherAnswerStr", answer->otherAnswerStr}});
  }
  return list.dump();
}

List<Shared<AnswerNData>> FromText(std::string_view text) {
  List<Shared<AnswerNData>> answers;
  try {
    // Malformed text, a missing key or a value of the wrong type throws, and the catch drops the
    // entries read so far, so a partial list is not returned.
    for (const auto& entry : nlohmann::json::parse(text)) {
      const auto answer = answers.emplace_back(MakeShared<AnswerNData>());
      answer->questionId = entry.at("questionId");
      answer->answerStr = entry.at("answerStr");
      answer->otherAnswerStr = entry.at("otherAnswerStr");
    }
  } catch (const nlohmann::json::exception&) {
    answers.clear();
  }
  return answers;
}

}  // namespace game::surveys
