#pragma once

#include "battle/view/battle_ports.h"
#include "shell/guide.h"

namespace game::guide {

// The beginners' guide as the lower folders reach it. It moves the guide and the dialogues on once a frame.
class GuideEngine : public GuidePort, public Object {
 public:
  GuideEngine();

  void ProcessEvent(EmGuideEvent e, int32_t arg) override;
  bool TryOpenGuide(EmGuideEvent e, int32_t arg) override;
  void CacheGuideEvt(EmGuideEvent e, int32_t arg) override;
  void ExcuteCacheEvt() override;
  bool IsBeginnersGuideFinished() override;
  bool IsNewbeWaveFinished() override;
  bool IsPlayerFree() override;
  bool IsQuiet() override;
  bool IsNotShowGetNewHero() override;
  bool HasPlayed() override;
  bool IsStepActive() override;
  bool PressBackKey() override;
  GuidePosition Position() override;
  bool HasReached(int32_t group, int32_t step) override;
  void SetCurGuideStatusOnSvr(int32_t groupID, int32_t stepID) override;
  void EnterNewbeWave(int32_t waveID) override;
  void OnLogout() override;
};

// Starts this group at this step, whatever the player has done before; scripts do.
void TestOpenAGuide(int32_t group, int32_t step);
void ChangeInterruptRecoveryGroup(int32_t group, int32_t step);  // as after an interruption

void EnterTutorial();            // by the scene before its fight, for who hasn't been through that
void CheckFinishNewWave();       // the tutorial fight is over
void FinishCurrentGuideGroup();  // the rest of the current lesson is left out
// First-play markers: how far a newcomer has come within a step.
void MarkMonstersReached(int32_t spanId);
void MarkLoadingReached(int32_t loadingStep, int32_t isEnterBack);

// Dialogues and scripted heroes in a fight.
class BattleStory : public battle::BattleStoryPort {
 public:
  bool PlayDialog(int32_t dialogueId, Callback<> ended) override;
  void EnterScene(int32_t waveId) override;
  void MonsterCreated(int32_t waveId, int32_t monsterId) override;
  void UpdateAutoSendHero(int32_t waveId) override;
  void WaveBegan(int32_t waveId, int32_t index) override;
  bool HoldsResult() override;
};

}  // namespace game::guide
