/*
 * Sorts the guide's rows into playing order, cuts them into groups and files the compulsory groups
 * either under the event that opens them or in the chain. The constructor does all of this once,
 * and the other methods only look things up. The steps are pointers into the rows passed in, so
 * those rows must outlive the table.
 */
#include "data/guide/guide_table.h"

#include <algorithm>

#include "core/numbers.h"
#include "enums/guide.h"

namespace game {
namespace {

constexpr int32_t kFirstPostBinding = 20000, kLastPostBinding = 29999;

// The range test relies on the numeric order of EmGuideEvent: an enumerator placed between its two
// ends counts as well.
bool OpensEventGuide(EmGuideEvent event) {
  using enum EmGuideEvent;
  return event == MountPointAppear || (event >= FirstBattleFiled && event <= DoubleTowerChapterAward);
}

GuideGroup GroupBeginningAt(const GuideStep& row, size_t step_index, size_t group_index) {
  // Id 7999 is still compulsory, 8000 is optional.
  const bool forced = row.groupID < GuideGroup::kFirstOptional;
  return {.groupID = row.groupID,
          .groupIndex = static_cast<int32_t>(group_index),
          .firstStepIndex = static_cast<int32_t>(step_index),
          .functionID = row.functionID,
          .openArgument = row.openArgument,
          .guideOpenEvent = OpenEventOf(row),
          .isEventGuide = forced && OpensEventGuide(OpenEventOf(row)),
          .isRepeated = row.repeatGuide == 1,
          .isNewbieForcedGuide = forced};
}

}  // namespace

GuideTable::GuideTable(std::span<const GuideStep> rows) {
  for (const GuideStep& row : rows) steps_.push_back(&row);
  // Grouping needs equal ids side by side. Rows with the same group and step keep their given
  // order.
  std::stable_sort(steps_.begin(), steps_.end(),
                   [](const GuideStep* a, const GuideStep* b) { return GuideTemplateCompare(*a, *b) < 0; });
  for (size_t i = 0; i < steps_.size(); ++i) {
    if (groups_.empty() || groups_.back().groupID != steps_[i]->groupID)
      groups_.push_back(GroupBeginningAt(*steps_[i], i, groups_.size()));
    groups_.back().lastStepIndex = static_cast<int32_t>(i);
  }
  // A second pass, because groups_ may reallocate while it grows and pointers taken earlier would
  // dangle. Optional groups enter neither list and keep chainIndex -1.
  for (GuideGroup& group : groups_) {
    if (group.isEventGuide) {
      by_event_[group.guideOpenEvent].push_back(&group);
    } else if (group.isNewbieForcedGuide) {
      group.chainIndex = static_cast<int32_t>(chain_.size());
      chain_.push_back(&group);
    }
  }
}

int GuideTable::GuideTemplateCompare(const GuideStep& d1, const GuideStep& d2) {
  const std::pair first(d1.groupID, d1.stepID), second(d2.groupID, d2.stepID);
  return (first > second) - (first < second);
}

Ptr<const GuideStep> GuideTable::GetGuideTemplateVOByIndex(int32_t index) const {
  return index >= 0 && index < std::ssize(steps_) ? steps_[index] : nullptr;
}

Ptr<const GuideStep> GuideTable::StepOf(const GuideGroup& group, int32_t step) const {
  // Counts by position, not by stepID: in a group on indexes 4 to 6, step 3 is index 6 and step 4
  // is null.
  return step >= 1 && step <= group.stepCount() ? steps_[group.firstStepIndex + step - 1] : nullptr;
}

std::optional<GuideGroup> GuideTable::GetGuideGroup(int32_t startIndex, int32_t groupID) const {
  const auto whole = Find(groupID);
  // For a group on indexes 4 to 6, a start of 2 gives 4 to 6, 5 gives 5 to 6, and 7 gives nothing.
  if (!whole || startIndex > whole->lastStepIndex) return std::nullopt;
  return GuideGroup{.groupID = groupID,
                    .firstStepIndex = std::max(startIndex, whole->firstStepIndex),
                    .lastStepIndex = whole->lastStepIndex};
}

Ptr<const GuideGroup> GuideTable::Find(int32_t groupID) const {
  const auto found = std::ranges::find(groups_, groupID, &GuideGroup::groupID);
  return found == groups_.end() ? nullptr : &*found;
}

Ptr<const GuideStep> GuideTable::FindStepAtPost(const GuideGroup& group, int32_t& startIndex) const {
  // Without a match, a start inside the group ends one past its last row.
  for (; startIndex >= 0 && startIndex <= group.lastStepIndex; ++startIndex) {
    const GuideStep* row = steps_[startIndex];
    if (row->finishArgument2 >= kFirstPostBinding && row->finishArgument2 <= kLastPostBinding) return row;
  }
  return nullptr;
}

std::span<const GuideGroup* const> GuideTable::EventGuides(EmGuideEvent event) const {
  const auto found = by_event_.find(event);
  return found == by_event_.end() ? std::span<const GuideGroup* const>() : found->second;
}

GuidePanelCall::GuidePanelCall(std::string_view text) : id(text.substr(0, text.find(','))) {
  // The id is shorter than the text only when a comma was found; the 1 skips that comma.
  if (id.size() < text.size()) numbers = MUtils::SplitToIntList(text.substr(id.size() + 1), ",");
}

}  // namespace game
