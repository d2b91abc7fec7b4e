#pragma once

#include "engine/base/port.h"

namespace game {

enum class EmGuideEvent : int32_t;

// The group of steps that is being played.
struct GuidePosition {
  int32_t groupID = 0;  // 0 without one
  int32_t step = 0;
  EmGuideEvent openEvent = {};
  int32_t openArgument = 0;
};

// The beginners' guide. Without one, events go nowhere and the player counts as having finished it.
class GuidePort : public Port<GuidePort> {
 public:
  virtual void ProcessEvent(EmGuideEvent, int32_t /*arg*/) {}
  virtual bool TryOpenGuide(EmGuideEvent, int32_t /*arg*/) { return false; }
  virtual void CacheGuideEvt(EmGuideEvent, int32_t /*arg*/) {}
  virtual void ExcuteCacheEvt() {}
  virtual bool IsBeginnersGuideFinished() { return true; }
  virtual bool IsNewbeWaveFinished() { return true; }
  virtual bool IsPlayerFree() { return true; }          // has come so far that most is open to him
  virtual bool IsQuiet() { return true; }               // has had nothing to show or say for a while
  virtual bool IsNotShowGetNewHero() { return false; }  // new heroes are not announced at this stage
  virtual bool HasPlayed() { return false; }
  virtual bool IsStepActive() { return false; }  // it is pointing at something now
  // Goes back where a step asks for that. False if the key does what it does without the guide.
  virtual bool PressBackKey() { return false; }
  virtual bool HasReached(int32_t /*group*/, int32_t /*step*/) { return true; }
  virtual void EnterNewbeWave(int32_t /*waveID*/) {}  // starts the tutorial battle
  virtual GuidePosition Position() { return {}; }
  virtual void OnLogout() {}
  virtual void SetCurGuideStatusOnSvr(int32_t /*groupID*/, int32_t /*stepID*/) {}
};

namespace BeginnersGuideLogic {

inline void ProcessEvent(EmGuideEvent e, int32_t arg = 0) { GuidePort::Get().ProcessEvent(e, arg); }
// True if the event started a group of steps.
inline bool TryOpenGuide(EmGuideEvent e, int32_t arg = 0) { return GuidePort::Get().TryOpenGuide(e, arg); }
// Keeps an event until ExcuteCacheEvt().
inline void CacheGuideEvt(EmGuideEvent e, int32_t arg = 0) { GuidePort::Get().CacheGuideEvt(e, arg); }
inline void ExcuteCacheEvt() { GuidePort::Get().ExcuteCacheEvt(); }

inline bool IsBeginnersGuideFinished() { return GuidePort::Get().IsBeginnersGuideFinished(); }
inline bool IsNewbeWaveFinished() { return GuidePort::Get().IsNewbeWaveFinished(); }  // the tutorial battle
inline bool HasPlayed() { return GuidePort::Get().HasPlayed(); }  // a group is past its first step
inline bool IsTeaching() { return GuidePort::Get().Position().groupID != 0; }  // a lesson is on
inline bool IsPlayerFree() { return GuidePort::Get().IsPlayerFree(); }

inline bool IsNotShowGetNewHero() { return GuidePort::Get().IsNotShowGetNewHero(); }
}  // namespace BeginnersGuideLogic
}  // namespace game
