#pragma once

#include <optional>
#include <vector>

#include "data/guide/guide_table.h"

namespace game {

// A compulsory group and the step of it that is to be played next.
struct GuideProgress {
  static constexpr int32_t kSkipped = 999;

  int32_t step = 0;          // the group's id, in spite of the name
  int32_t detailedStep = 0;  // in the group, from 1
  bool operator==(const GuideProgress&) const = default;
};

// What the machine does to the game, and asks of it.
class GuideHost {
 public:
  virtual ~GuideHost() = default;

  virtual void ShowStep(const GuideStep& step) = 0;
  virtual void HideStep() = 0;
  virtual void WrapUp(const GuideStep& finished) = 0;  // its dialogue and its panels
  virtual void SaveChain(GuideProgress progress) = 0;
  virtual void SaveEvent(GuideProgress progress) = 0;
  virtual void Saved() {}
  virtual void BeginEchoWait() {}
  virtual void ShowBackdrop(bool /*shown*/) {}
  virtual void GroupFinished(const GuideGroup&) {}

  virtual bool HoldsStepsBack() { return false; }  // a dialogue or a demonstration plays
  virtual bool OwnsHero(int32_t /*heroId*/) { return false; }
  virtual bool CanFollow(const GuideGroup& /*lesson*/) { return true; }
  virtual bool IsNewbieUpOpen() { return false; }
};

// Which step of the guide a player is at, and what events make of that. It knows no panel, clock or network.
class GuideMachine {
 public:
  static constexpr int32_t kLastTutorialGroup = 199;
  static constexpr float kEchoPatience = 10, kBackdropDelay = 0.5f;  // seconds

  struct Position {
    Ptr<const GuideGroup> group;
    int32_t curStep = 1;

    explicit operator bool() const { return group != nullptr; }
    bool isFinished() const { return curStep > group->stepCount(); }
  };

  GuideMachine(const GuideTable& table, GuideHost& host) : table_(table), host_(host) {}

  // The server's record may hold a first-play marker in place of a step; `lastSaved` then stands in.
  void Load(GuideProgress saved, std::vector<int32_t> startedEvents, std::optional<GuideProgress> lastSaved);
  // Opens a group or shows a step at once; finishes a step in the next Step().
  void Process(EmGuideEvent e, int32_t arg);
  bool TryOpenGuide(EmGuideEvent e, int32_t arg);
  bool CouldOpenGuide(const GuideStep& first, EmGuideEvent e, int32_t arg) const;
  void Step(float realSeconds);
  void SaveEnded(GuideProgress progress);  // echoed, refused or lost

  void ShowGuide();                // the current step, or as soon as nothing holds it back
  void PauseGuide();               // hides it until the next ShowGuide()
  void CheckShow(EmGuideEvent e);  // shows or hides the step where this event calls for it
  void SetCurGroup(const GuideGroup& group, int32_t step = 1);
  bool NextGuide(int32_t stepCount);  // passes over so many steps; false if no lesson is on
  void FinishCurrentGuideGroup();     // ends the current lesson as skipped
  // Drops the current lesson. A compulsory one stays, unless `forceSkip`.
  void FinishNoneForcementGuideImmediately(bool forceSkip);
  void SkipAll();
  void ChangeInterruptRecoveryGroup(int32_t guideId, int32_t stepId);  // goes on from this step
  void TestOpenAGuide(int32_t groupID, int32_t step);                  // for developers
  void SetCurGuideStatusOnSvr(GuideProgress progress);
  void CheckFinishNewWave();  // the tutorial fight is over, and so are the lessons before it

  const GuideTable& Table() const { return table_; }
  const GuideProgress& Progress() const { return progress_; }
  const Position& curGroup() const { return current_; }
  Ptr<const GuideStep> GetCurGuideTemplate() const { return StepAhead(0); }
  Ptr<const GuideStep> GetNextGuideTemplate() const { return StepAhead(1); }
  bool IsFinishEventGuide(const GuideGroup& group) const;
  // The lesson on a new function that the player hasn't had yet; `IsTeachable` tells whether he can do it
  // now.
  Ptr<const GuideGroup> LessonAhead(int32_t functionID) const;
  bool IsTeachable(const GuideGroup& group) const;
  void PassOver(const GuideGroup& lesson);  // as if the player had had it
  // The lesson of this function plays, and its card is not confirmed yet.
  bool IsAtCardOf(int32_t functionID) const;
  bool isAllFinished() const { return all_finished_; }
  bool isMovingCamera = false;

 private:
  // An event on its way to finishing a step. It rests between stages while an echo is awaited. A drag takes
  // two steps, its start and its end, which finish together.
  struct Finishing {
    enum Stage { Test, SecondOfDrag, WrapUp, AfterRecovery, Done };
    EmGuideEvent event;
    int32_t arg;
    Stage stage = Test;
    Ptr<const GuideStep> row = nullptr;
  };

  void Reset();
  void PrepareRecovery(const GuideGroup& group);
  Ptr<const GuideStep> StepAhead(int32_t steps) const;
  Ptr<const GuideGroup> NextOfChain() const;
  Ptr<const GuideGroup> GroupOpenedBy(EmGuideEvent e, int32_t arg) const;
  void SaveCurGuideSatusToSvr();
  Finishing::Stage TryFinishGuideStep(Finishing& finishing);
  Finishing::Stage GoOn(const GuideStep& finished);
  void Advance();
  void EndGroup();
  void EndEchoWait();
  void HoldBack(const GuideStep& step);

  const GuideTable& table_;
  GuideHost& host_;
  GuideProgress progress_;
  std::vector<int32_t> started_events_;  // groups outside of the chain that the player has had
  Position current_;                     // the lesson that is on
  Position recovery_;                    // played before it goes on, when a login has interrupted it
  std::vector<Finishing> finishings_;
  std::optional<GuideProgress> awaited_;
  float awaited_for_ = 0;
  Ptr<const GuideStep> shown_;      // last; it may have been hidden since
  Ptr<const GuideStep> held_back_;  // until the dialogue or the demonstration is over
  bool show_after_echo_ = false, all_finished_ = false;
};

}  // namespace game
