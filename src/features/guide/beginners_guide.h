#pragma once

#include "data/guide/guide_machine.h"
#include "engine/scene/node.h"

// What the guide's own screens need of it.
namespace game::guide {

// The open guide panel, through its ScreenSlot.
class GuideScreen {
 public:
  virtual ~GuideScreen() = default;
  virtual void ShowCurrentStep() = 0;
  virtual void RestUntilSaved() = 0;  // keeps the player from tapping, and points at nothing
  virtual void HideMovingFinger() = 0;
  virtual bool PressBackKey() = 0;  // false if the step leaves the key to what lies below
  virtual bool IsPointing() const = 0;
  virtual Ref<Node> GetBeginnerUIClickArea() = 0;
};

// Null until the player's progress has come, and after the log-out.
Ptr<GuideMachine> Machine();
Ptr<const GuideStep> GetCurGuideTemplate();
Ptr<const GuideStep> GetNextGuideTemplate();
bool IsPlaying();
bool IsBeginnersGuideJustFinished();

void SkipGuide();
void OpenPanelOfStep(std::string_view call);
// First-play markers, as in guide_engine.h: how far a newcomer has come in the tutorial fight.
void MarkDialogueReached(int32_t dialogId);
void MarkTutorialReached(int32_t spanId);

// A step that speaks of a victory holds its result back until its dialogue is over.
bool HoldResultForStep();
void ReleaseHeldResult();

void MoveCamera(Vec3 pos);
bool MoveCamera(int32_t functionID);  // false if its building is in view, or there is none

void OpenIdleGuidePanel();
void LookForLateLessons();                 // once nothing loads or speaks
bool OpensAfterFight(int32_t functionID);  // it has opened in a fight, and is told of after it

}  // namespace game::guide
