/*
 * Turns an item's progress string into a coloured text, a bar value or a count of purchases left.
 * For texts, part 0 is the key and the later parts fill its placeholders; for bars, a target is
 * followed by the current value. The public methods differ in the part at which they start, in
 * whether a camp name replaces the first value, and in the suffix that picks the colour.
 */
#include "data/activities/progress_texts.h"

#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/heroes/hero_texts.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "protocol/common.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr size_t kMaxProgressValues = 10;
using ProgressValues = std::array<std::string, kMaxProgressValues>;

// A value that begins with "$" is a text key.
std::string ShownValue(std::string_view value) {
  return value.starts_with('$') ? Localization::Get(value.substr(1)) : std::string(value);
}

// Only a whole number is grouped; any other text comes back as it was.
std::string WithCommas(std::string value) {
  const auto number = ParseNumber<int64_t>(value);
  return number ? Format("{0:N0}", *number) : value;
}

// Ten parts are read however few the progress has, so ProgressParts must accept an index past its
// end.
ProgressValues ValuesFrom(const ProgressParts& parts, size_t first) {
  ProgressValues values;
  for (size_t i = 0; i < values.size(); ++i) values[i] = ShownValue(parts.Text(first + i));
  return values;
}

// Part 1 is read twice: as text with the others, then as the camp's number, whose name takes its
// place.
ProgressValues ValuesWithCamp(const ProgressParts& parts) {
  ProgressValues values = ValuesFrom(parts, 1);
  values.front() = MUtils::GetCampName(parts.Int(1));
  return values;
}

// As a number, it also chooses the form of a counted word.
FormatArg ArgumentOf(const std::string& value) {
  const auto number = ParseNumber<int64_t>(value);
  return number ? FormatArg(*number) : FormatArg(value);
}

// The suffix is part of the key that is looked up: "Kill" with "_Green" needs a text "Kill_Green".
// Without a key the result is empty and nothing is looked up.
std::string FillProgress(const ProgressParts& parts, std::string_view suffix, const ProgressValues& values) {
  if (parts.Text(0).empty()) return {};
  std::vector<FormatArg> args;
  std::ranges::transform(values, std::back_inserter(args), ArgumentOf);
  return FormatList(Localization::Get(Join(parts.Text(0), suffix)), args);
}

// Every state but these two counts as reached, so a state added to the enum would count as well.
bool IsReached(const ActivityItemBean& item) {
  const ActivityRewardState state{item.rewardState};
  return state != ActivityRewardState::unFinish && state != ActivityRewardState::OverTime;
}

// The current value follows its target. The share is 0 unless both are numbers and there is a target.
float ProgressShare(const ActivityItemBean& item, size_t target_part, const Ref<UILabel>& label) {
  // With "Kill#10#4" and target_part 1, the label shows "4/10" and the result is 0.4; a current
  // value of 12 would give 1.2.
  const ProgressParts parts(item.progress);
  const std::string target = ShownValue(parts.Text(target_part));
  const std::string current = ShownValue(parts.Text(target_part + 1));
  if (label) label->SetText(Join(WithCommas(current), "/", WithCommas(target)));
  const float whole = ParseNumber<float>(target).value_or(0);
  return whole == 0 ? 0 : ParseNumber<float>(current).value_or(0) / whole;
}

}  // namespace

std::string ProgressTexts::GetProgressText(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  return FillProgress(parts, IsReached(item) ? "_Green" : "_Red", ValuesFrom(parts, 1));
}

std::string ProgressTexts::GetSpecialProgressText(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  return FillProgress(parts, IsReached(item) ? "_Green" : "_Red", ValuesWithCamp(parts));
}

std::string ProgressTexts::GetNewSpecialProgressText(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  return FillProgress(parts, "", ValuesWithCamp(parts));
}

std::string ProgressTexts::GetSpecialProgressTextForTaskReach(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  // These suffixes are in lower case, unlike those above, and so belong to other keys.
  return FillProgress(parts, IsReached(item) ? "_green" : "_red", ValuesFrom(parts, 3));
}

float ProgressTexts::GetProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text) {
  return ProgressShare(item, 1, text);
}

float ProgressTexts::GetSpecialProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text) {
  return ProgressShare(item, 3, text);
}

int32_t ProgressTexts::GetLimitNum(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  // This progress has no text key: part 0 is the number bought and part 1 the limit. "2#5" gives 3
  // and "6#5" gives 0, as does a progress with more or fewer than two parts.
  return parts.size() == 2 ? std::max(0, parts.Int(1) - parts.Int(0)) : 0;
}

}  // namespace game
