#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "tables/rows/guide.h"

namespace game {

enum class EmGuideEvent : int32_t;
enum class EmGuidePresentation : int32_t;

using GuideStep = BeginnersGuideTemplateVO;

inline EmGuideEvent OpenEventOf(const GuideStep& step) { return EmGuideEvent{step.openEvent}; }
inline EmGuideEvent FinishEventOf(const GuideStep& step) { return EmGuideEvent{step.finishEvent}; }
inline EmGuidePresentation PresentationOf(const GuideStep& step) {
  return EmGuidePresentation{step.presentation};
}

// The steps that share a group id: one lesson.
struct GuideGroup {
  static constexpr int32_t kFirstOptional = 8000;

  int32_t groupID = 0;
  int32_t groupIndex = 0;
  int32_t chainIndex = -1;  // among the compulsory groups; -1 for all others
  int32_t firstStepIndex = 0, lastStepIndex = 0;
  int32_t functionID = 0, openArgument = 0;
  EmGuideEvent guideOpenEvent{};
  bool isEventGuide = false, isRepeated = false, isNewbieForcedGuide = false;

  // These wait until the player can do what they teach.
  static constexpr int32_t kDressing = 2010, kStrengthening = 2011, kRehearsals = 2215;
  int32_t stepCount() const { return lastStepIndex - firstStepIndex + 1; }
};

// The guide's rows in playing order. It holds nothing of a player.
class GuideTable {
 public:
  explicit GuideTable(std::span<const GuideStep> rows);
  GuideTable(const GuideTable&) = delete;

  static int GuideTemplateCompare(const GuideStep& d1, const GuideStep& d2);

  Ptr<const GuideStep> GetGuideTemplateVOByIndex(int32_t index) const;
  Ptr<const GuideStep> StepOf(const GuideGroup& group, int32_t step) const;  // from 1; null outside the group
  Ptr<const GuideGroup> Find(int32_t groupID) const;
  // The group's rows from `startIndex` on, with nothing but the id and the step indexes set.
  std::optional<GuideGroup> GetGuideGroup(int32_t startIndex, int32_t groupID) const;
  // The first row from `startIndex` on that points at a post; `startIndex` is left at it.
  Ptr<const GuideStep> FindStepAtPost(const GuideGroup& group, int32_t& startIndex) const;

  std::span<const GuideGroup> Groups() const { return groups_; }
  std::span<const GuideGroup* const> Chain() const { return chain_; }
  std::span<const GuideGroup* const> EventGuides(EmGuideEvent event) const;
  bool EndsChain(const GuideGroup& group) const { return !chain_.empty() && chain_.back() == &group; }

 private:
  std::vector<const GuideStep*> steps_;
  std::vector<GuideGroup> groups_;
  std::vector<const GuideGroup*> chain_;
  std::map<EmGuideEvent, std::vector<const GuideGroup*>> by_event_;
};

// A panel as a step names it: "City/HeroPanel,1,2".
struct GuidePanelCall {
  explicit GuidePanelCall(std::string_view text);
  bool IsGlobal() const { return id.find("Global") != id.npos; }

  std::string id;  // empty for none
  std::vector<int32_t> numbers;
};

}  // namespace game
