/*
 * Decides which guide group runs, which of its steps is on screen and what gets saved. An event
 * first tries to open a group, then to show the current step, and otherwise is queued until Step
 * tests whether it finishes that step. A finished step moves the position on, saves it and shows
 * or awaits the next one; the end of a group raises an event that can open another. A recovery
 * group, if set, plays before the current group and hides it from all lookups of the step. Showing
 * can be put off by a camera move, by the host or by a save whose echo is awaited.
 */
#include "data/guide/guide_machine.h"

#include <algorithm>

#include "engine/base/log.h"
#include "enums/guide.h"

namespace game {
namespace {

using Event = EmGuideEvent;

constexpr GuideProgress kAfterTutorialWave = {120, 1};
// While the newbie up is open, the recruit lesson is group 5230 and 1035 is refused; otherwise it
// is the other way round.
constexpr int32_t kRecruitFunctionID = 3, kPlainRecruitGroup = 1035, kNewbieUpGroup = 5230;

// Of the groups that wait for one of these, only the first can open, and only once.
constexpr Event kFirstOnlyEvents[] = {Event::MountPointAppear,           Event::FirstBattleFiled,
                                      Event::FirstGetEliteCopyPvp,       Event::FirstEnterEliteCopyPVP,
                                      Event::FirstEliteCopyPVPCastSkill, Event::FirstEnterClimbTowerPVP,
                                      Event::FirstClimbTowerCastSkill};
// For these the event alone opens a group; its openArgument isn't compared.
constexpr Event kEventsWithoutArgument[] = {Event::FirstBattleFiled, Event::FirstGetEliteCopyPvp,
                                            Event::FirstEnterEliteCopyPVP, Event::FirstEliteCopyPVPCastSkill};
constexpr Event kResumeEvents[] = {Event::EnterCity,
                                   Event::LoadingFinish,
                                   Event::NewFunctionOpenTipFinished,
                                   Event::LevelUpNotePanelClosed,
                                   Event::CameraAutoMoveFinished,
                                   Event::BgDragTipAnimationFinished};

bool IsAmong(std::span<const Event> events, Event e) { return std::ranges::count(events, e) > 0; }

bool EventMatches(Event wanted, int32_t wanted_arg, Event e, int32_t arg) {
  // Battle resources are a threshold: a wanted 50 is met by 60. Other events need the exact
  // argument.
  return e == wanted && (e == Event::BattleResourcesChanged ? arg >= wanted_arg : arg == wanted_arg);
}

bool IsMarker(const GuideGroup& group, int32_t step) {
  // In a group of five steps, 0 to 6 are real positions, 6 being the one past the end; 7 or -1 is
  // a marker, unless it equals kSkipped.
  return (step < 0 || step > group.stepCount() + 1) && step != GuideProgress::kSkipped;
}

}  // namespace

void GuideMachine::Reset() {
  // Ends the wait through the method, not by clearing the fields, because the backdrop may be up.
  // The saved progress and the started events survive a reset.
  EndEchoWait();
  finishings_.clear();
  current_ = recovery_ = {};
  shown_ = held_back_ = nullptr;
  show_after_echo_ = all_finished_ = isMovingCamera = false;
}

void GuideMachine::Load(GuideProgress saved, std::vector<int32_t> startedEvents,
                        std::optional<GuideProgress> lastSaved) {
  Reset();
  started_events_ = std::move(startedEvents);
  if (const auto group = table_.Find(saved.step); group && IsMarker(*group, saved.detailedStep))
    saved = lastSaved && lastSaved->step >= saved.step ? *lastSaved : GuideProgress{saved.step, 1};
  progress_ = saved;
  if (saved.step <= kLastTutorialGroup) {
    // Zero makes NextOfChain begin with the chain's first group, so an unfinished tutorial starts
    // over.
    progress_.step = 0;
    return;
  }
  const auto group = table_.Find(saved.step);
  // In a last group of four steps, a saved step 5 means that the whole chain is done.
  all_finished_ = !group || (table_.EndsChain(*group) && saved.detailedStep > group->stepCount());
  if (all_finished_) return;
  progress_.detailedStep = std::max(saved.detailedStep, 1);
  PrepareRecovery(*group);
}

// The last step that was finished says how to go on.
void GuideMachine::PrepareRecovery(const GuideGroup& group) {
  // The saved step is the one to be played next, so a saved 4 asks the row of step 3; a saved 1
  // asks its own row.
  const auto row = table_.StepOf(group, std::max(progress_.detailedStep - 1, 1));
  if (!row || row->stopGuideID == 0 || row->goOnID == 0) return;
  // A step's id is that of its group with two more digits.
  const Position next{table_.Find(row->goOnID / 100), row->goOnID % 100},
      first{table_.Find(row->stopGuideID)};
  // A goOnID of 12003 means step 3 of group 120. Both targets must exist before either position is
  // set.
  if (!first || !next || !table_.StepOf(*next.group, next.curStep))
    return LogError("guide step ", row->ID, " recovers to a step that does not exist");
  // The recovery group plays first; the group to go on with waits beneath it.
  current_ = next;
  recovery_ = first;
}

Ptr<const GuideStep> GuideMachine::StepAhead(int32_t steps) const {
  const Position& at = recovery_ ? recovery_ : current_;
  return at ? table_.StepOf(*at.group, at.curStep + steps) : nullptr;
}

bool GuideMachine::IsFinishEventGuide(const GuideGroup& group) const {
  return std::ranges::count(started_events_, group.groupID) > 0;
}

void GuideMachine::Process(Event e, int32_t arg) {
  // An event that opens a group or shows the awaited step is used up here and can't also finish
  // that step.
  if (TryOpenGuide(e, arg)) return;
  const auto step = GetCurGuideTemplate();
  if (!step) return;
  if (EventMatches(OpenEventOf(*step), step->openArgument, e, arg)) return ShowGuide();
  finishings_.push_back({e, arg});
}

Ptr<const GuideGroup> GuideMachine::LessonAhead(int32_t functionID) const {
  for (const GuideGroup* group : table_.EventGuides(Event::NewFunctionOpenTips)) {
    if (group->openArgument == functionID && !IsFinishEventGuide(*group)) return group;
  }
  return nullptr;
}

bool GuideMachine::IsTeachable(const GuideGroup& group) const { return host_.CanFollow(group); }

void GuideMachine::PassOver(const GuideGroup& lesson) {
  // Noted here as well as on the server, so that the lesson isn't offered again in this session.
  started_events_.push_back(lesson.groupID);
  host_.SaveEvent({lesson.groupID, GuideProgress::kSkipped});
}

bool GuideMachine::IsAtCardOf(int32_t functionID) const {
  if (!current_ || current_.curStep != 1) return false;
  const GuideStep& first = *table_.StepOf(*current_.group, 1);
  return OpenEventOf(first) == Event::NewFunctionOpenTips && first.openArgument == functionID;
}

bool GuideMachine::CouldOpenGuide(const GuideStep& first, Event e, int32_t arg) const {
  if (e == Event::DragFinished) return true;  // the chain goes on after it, whatever its next group awaits
  if (e != OpenEventOf(first)) return false;
  if (IsAmong(kEventsWithoutArgument, e)) return true;
  if (e == Event::MountPointAppearAndHaveHero && !host_.OwnsHero(first.openArgument2)) return false;
  if (e == Event::NewFunctionOpenTips && arg == kRecruitFunctionID &&
      first.groupID == (host_.IsNewbieUpOpen() ? kPlainRecruitGroup : kNewbieUpGroup))
    return false;
  return EventMatches(e, first.openArgument, e, arg);
}

Ptr<const GuideGroup> GuideMachine::NextOfChain() const {
  const auto saved = table_.Find(progress_.step);
  // Step 0 stands for a chain not begun. A saved group outside the chain has no successor.
  if (all_finished_ || (progress_.step != 0 && (!saved || saved->chainIndex < 0))) return nullptr;
  const size_t next = progress_.step == 0 ? 0 : saved->chainIndex + 1;
  return next < table_.Chain().size() ? table_.Chain()[next] : nullptr;
}

Ptr<const GuideGroup> GuideMachine::GroupOpenedBy(Event e, int32_t arg) const {
  const auto accepts = [&](const GuideGroup& group) {
    // Relies on each group having a step 1, as the result is dereferenced unchecked.
    return CouldOpenGuide(*table_.StepOf(group, 1), e, arg) && IsTeachable(group);
  };
  // The chain goes before the event guides, which are tried in the table's order.
  if (const auto next = NextOfChain(); next && accepts(*next)) return next;
  for (const GuideGroup* group : table_.EventGuides(e)) {
    if (IsAmong(kFirstOnlyEvents, e)) return !IsFinishEventGuide(*group) && accepts(*group) ? group : nullptr;
    if ((group->isRepeated || !IsFinishEventGuide(*group)) && accepts(*group)) return group;
  }
  return nullptr;
}

bool GuideMachine::TryOpenGuide(Event e, int32_t arg) {
  // Nothing opens while a group or a recovery is under way.
  const auto group = current_ || recovery_ ? nullptr : GroupOpenedBy(e, arg);
  if (!group) return false;
  SetCurGroup(*group);
  ShowGuide();
  return true;
}

void GuideMachine::SetCurGroup(const GuideGroup& group, int32_t step) {
  if (current_)
    return LogError("GuideGroup: groupID = ", current_.group->groupID, ", curStep = ", current_.curStep,
                    " is playing");
  current_ = {&group, step};
  // Whoever leaves the game before he has confirmed the card sees it again.
  if (OpenEventOf(*table_.StepOf(group, 1)) != Event::NewFunctionOpenTips) SaveCurGuideSatusToSvr();
}

void GuideMachine::SaveCurGuideSatusToSvr() {
  const GuideGroup& group = *current_.group;
  // Groups that aren't forced, or that repeat, leave no trace in the progress.
  if (!group.isNewbieForcedGuide || group.isRepeated) return;
  const GuideProgress progress{group.groupID, current_.curStep};
  if (group.isEventGuide) {
    // Runs again at later steps of the group, so the id can be listed several times;
    // IsFinishEventGuide only asks whether it occurs.
    started_events_.push_back(group.groupID);
    host_.SaveEvent(progress);
    return host_.Saved();
  }
  // Only the chain's saves are echoed.
  const auto next = GetCurGuideTemplate();
  const bool confirms = next && next->ServerConfirm > 0;
  if (confirms) {
    // Clears an older wait with its time and backdrop. The new one is set before the save goes
    // out, so that SaveEnded has something to compare the echo with.
    EndEchoWait();
    awaited_ = progress;
    host_.BeginEchoWait();
  }
  SetCurGuideStatusOnSvr(progress);
  host_.Saved();
}

void GuideMachine::SetCurGuideStatusOnSvr(GuideProgress progress) {
  progress_ = progress;
  host_.SaveChain(progress);
}

void GuideMachine::SaveEnded(GuideProgress progress) {
  // An echo of an earlier save doesn't match and leaves the wait running.
  if (awaited_ == progress) EndEchoWait();
}

void GuideMachine::EndEchoWait() {
  // The same limit at which Step raised the backdrop, so it is lowered only if it was shown.
  if (awaited_for_ >= kBackdropDelay) host_.ShowBackdrop(false);
  awaited_.reset();
  awaited_for_ = 0;
}

void GuideMachine::ShowGuide() {
  const auto step = GetCurGuideTemplate();
  if (!step || isMovingCamera) return;
  // The host is asked before the echo: a step held back here is remembered, and Step calls
  // ShowGuide again later.
  if (host_.HoldsStepsBack()) return HoldBack(*step);
  held_back_ = nullptr;
  show_after_echo_ = awaited_.has_value();
  if (show_after_echo_) return;
  shown_ = step;
  host_.ShowStep(*step);
}

// A tip that is being spoken is no step to come back to.
void GuideMachine::HoldBack(const GuideStep& step) {
  const bool speaks = shown_ == &step && PresentationOf(step) == EmGuidePresentation::Tip;
  held_back_ = speaks ? nullptr : &step;
}

void GuideMachine::PauseGuide() {
  if (!current_) return;
  // Only a step that was really on screen is remembered; one still waiting for its own event must
  // not appear after the pause.
  if (const auto step = GetCurGuideTemplate(); step && step == shown_) HoldBack(*step);
  host_.HideStep();
}

void GuideMachine::CheckShow(Event e) {
  if (e == Event::DialoguePlayStarted) PauseGuide();
  // Must come before the resume below, since ShowGuide does nothing while the camera moves.
  if (e == Event::CameraAutoMoveFinished) isMovingCamera = false;
  if (IsAmong(kResumeEvents, e)) ShowGuide();
}

void GuideMachine::Step(float realSeconds) {
  if (awaited_) {
    const bool was_brief = awaited_for_ < kBackdropDelay;
    awaited_for_ += realSeconds;
    // True only in the frame that crosses the limit, so the backdrop is raised once per wait.
    if (was_brief && awaited_for_ >= kBackdropDelay) host_.ShowBackdrop(true);
    // After this long the guide goes on without the echo.
    if (awaited_for_ >= kEchoPatience) EndEchoWait();
  }
  if (!awaited_ && std::exchange(show_after_echo_, false)) ShowGuide();

  // What these raise themselves has its turn in the next frame.
  std::vector<Finishing> running = std::exchange(finishings_, {});
  for (Finishing& finishing : running) {
    // Passes through as many stages as it can in one frame. A wait for an echo that begins on the
    // way stops it after the test, and it goes on from the same stage in a later frame.
    while (finishing.stage != Finishing::Done && (finishing.stage == Finishing::Test || !awaited_))
      finishing.stage = TryFinishGuideStep(finishing);
    if (finishing.stage == Finishing::Done) CheckShow(finishing.event);
  }
  std::erase_if(running, [](const Finishing& finishing) { return finishing.stage == Finishing::Done; });
  // Unfinished ones go before those raised meanwhile, which keeps the order of the events.
  finishings_.insert(finishings_.begin(), running.begin(), running.end());
  // The remembered step is shown only if it is still the current one; a stale one is dropped.
  if (held_back_ && !host_.HoldsStepsBack() && std::exchange(held_back_, nullptr) == GetCurGuideTemplate())
    ShowGuide();
}

GuideMachine::Finishing::Stage GuideMachine::TryFinishGuideStep(Finishing& finishing) {
  const bool dragged = finishing.event == Event::DragFinished;
  switch (finishing.stage) {
    case Finishing::Test: {
      // Kept because Advance moves the position on, while the wrap-up needs the step that was
      // finished.
      const auto row = finishing.row = GetCurGuideTemplate();
      if (!row) return Finishing::Done;
      // A finished drag is accepted by whichever step is current, without a look at its finish
      // event.
      if (!dragged && !EventMatches(FinishEventOf(*row), row->finishArgument, finishing.event, finishing.arg))
        return Finishing::Done;
      Advance();
      return dragged && !recovery_ ? Finishing::SecondOfDrag : Finishing::WrapUp;
    }
    case Finishing::SecondOfDrag:
      // A drag covers two steps, from 3 to 5 for example. On the last step the first advance
      // already ends the group, and the second is left out.
      if (current_ && !current_.isFinished()) Advance();
      return Finishing::WrapUp;
    case Finishing::WrapUp: return GoOn(*finishing.row);
    default: ShowGuide(); return Finishing::Done;
  }
}

void GuideMachine::Advance() {
  ++(recovery_ ? recovery_ : current_).curStep;
  // Steps of a recovery aren't saved; the progress belongs to the group beneath it.
  if (!recovery_) SaveCurGuideSatusToSvr();
}

GuideMachine::Finishing::Stage GuideMachine::GoOn(const GuideStep& finished) {
  host_.WrapUp(finished);
  if (recovery_ && recovery_.isFinished()) {
    recovery_ = {};
    current_ ? SaveCurGuideSatusToSvr() : host_.HideStep();
    // A stage of its own, because the save above may start a wait for an echo; the interrupted
    // group's step is shown after that.
    return Finishing::AfterRecovery;
  }
  if (!recovery_ && current_ && current_.isFinished()) {
    EndGroup();
  } else if (const auto next = GetCurGuideTemplate()) {
    // A step that follows directly replaces the finished one; another stays hidden until Process
    // meets its opening event.
    OpenEventOf(*next) == Event::PreStepFinished ? ShowGuide() : host_.HideStep();
  }
  return Finishing::Done;
}

void GuideMachine::EndGroup() {
  // Emptied first, because TryOpenGuide refuses while a group is current.
  const GuideGroup& group = *std::exchange(current_, {}).group;
  all_finished_ |= table_.EndsChain(group);
  host_.GroupFinished(group);
  // The argument is the last saved group of the chain, even when an event guide has ended.
  if (!TryOpenGuide(Event::FinishGuide, progress_.step)) host_.HideStep();
}

bool GuideMachine::NextGuide(int32_t stepCount) {
  if (recovery_) {
    // The steps are spent on the recovery alone. If they finish it, the group beneath advances by
    // 0 and is merely saved.
    recovery_.curStep += std::exchange(stepCount, 0);
    if (!recovery_.isFinished()) return true;
    recovery_ = {};
  }
  if (!current_) return false;
  current_.curStep += stepCount;
  SaveCurGuideSatusToSvr();
  return true;
}

void GuideMachine::FinishCurrentGuideGroup() {
  recovery_ = {};
  if (!current_) return host_.HideStep();
  const GuideGroup& group = *current_.group;
  const GuideProgress skipped{group.groupID, GuideProgress::kSkipped};
  if (group.isEventGuide) host_.SaveEvent(skipped);
  if (group.chainIndex >= 0) {
    progress_.step = group.groupID;  // it may have been reached by a recovery, and not saved yet
    host_.SaveChain(skipped);
  }
  host_.HideStep();
  // Goes on to whatever group the end opens, unlike FinishNoneForcementGuideImmediately, which
  // leaves the guide idle.
  EndGroup();
}

void GuideMachine::FinishNoneForcementGuideImmediately(bool forceSkip) {
  if (!current_ || (!forceSkip && current_.group->isNewbieForcedGuide)) return;
  const GuideGroup& group = *std::exchange(current_, {}).group;
  if (group.isEventGuide && !group.isRepeated) PassOver(group);
  host_.HideStep();
  host_.GroupFinished(group);
}

void GuideMachine::SkipAll() {
  Reset();
  // Has to follow Reset, which clears the flag.
  all_finished_ = true;
  SetCurGuideStatusOnSvr({GuideProgress::kSkipped, GuideProgress::kSkipped});
  host_.HideStep();
}

void GuideMachine::ChangeInterruptRecoveryGroup(int32_t guideId, int32_t stepId) {
  Reset();
  const auto group = table_.Find(guideId);
  all_finished_ = !group;
  if (!group || !table_.StepOf(*group, stepId)) return;
  // With no current group beneath, nothing is saved while it plays, and its end just hides the
  // step.
  recovery_ = {group, stepId};
  ShowGuide();
}

void GuideMachine::TestOpenAGuide(int32_t groupID, int32_t step) {
  const auto group = table_.Find(groupID);
  if (!group) return LogError("Group id = ", groupID, " is not found ");
  // Otherwise SetCurGroup would refuse; the group that was open is dropped without being reported
  // as finished.
  current_ = {};
  SetCurGroup(*group, step);
  ShowGuide();
}

void GuideMachine::CheckFinishNewWave() {
  if (progress_.step >= kAfterTutorialWave.step) return;
  host_.HideStep();
  current_ = recovery_ = {};
  // Lifts a chain that is behind group 120 to that group, so that NextOfChain looks for the one
  // after it.
  SetCurGuideStatusOnSvr(kAfterTutorialWave);
}

}  // namespace game
