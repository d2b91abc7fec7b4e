#pragma once

#include <span>

#include "battle/sim/setup.h"
#include "engine/base/port.h"
#include "engine/base/signal.h"

namespace game::battle {

class WaveRecord;

// What a mode is told of the course of its battle.
enum class BattleStep { Entered, Begun, Won, Lost, Left };  // Left: given up during the fight

// The mode in which a wave is fought: the campaign, a daily instance and so on.
class BattleModePort : public Port<BattleModePort> {
 public:
  // The setup already has the wave, the lent heroes, those of the campaign's formation, the locked posts and
  // the saved guards. The mode adds its placement, and whatever else it does differently.
  virtual void FillSetup(BattleSetup&) {}
  // The player has changed who stands where, and now fights or leaves.
  virtual void SavePlacement(const BattleSetup&, std::span<const Placement>) {}

  virtual void Reached(BattleStep, int32_t /*waveId*/) {}

  // One of these three ends the battle on the server. The handler of its answer stores the result and calls
  // LevelManagerBattle::OnReceivePveBattleRecord.
  virtual void CG_War_Report(WaveRecord&) {}
  virtual void CG_WarDaily_End(int32_t /*value*/) {}
  virtual void EndTutorialWave() {}

  virtual void OpenResult() {}  // the panel, with the stored result
  // The battle cannot go on, and its scene has no buttons: says why, and leads out.
  virtual void LeadOut(std::string_view /*textKey*/) {}
};

// The moment of a wave at which a dialogue is due.
enum class EmDialogueType : int32_t {
  NONE,
  waveOpenDlg,
  startBattleDlg,
  battlingDlg,
  battleWinDlg,
  enterBattleDlg,
  animEndDlg
};

// What the beginners' guide and the story do during a fight. A scripted placement is the command
// AutoSendHero.
class BattleStoryPort : public Port<BattleStoryPort> {
 public:
  // Pauses the game while it plays. Returns false if there is no such dialogue; `ended` is then not called.
  virtual bool PlayDialog(int32_t /*dialogueId*/, Callback<> /*ended*/) { return false; }
  virtual void EnterScene(int32_t /*waveId*/) {}  // also after a restart
  virtual void MonsterCreated(int32_t /*waveId*/, int32_t /*monsterId*/) {}
  virtual void UpdateAutoSendHero(int32_t /*waveId*/) {}  // every sixth tick of the fight
  virtual void WaveBegan(int32_t /*waveId*/, int32_t /*index*/) {}
  virtual bool HoldsResult() { return false; }  // a guide step shows the victory
};

}  // namespace game::battle
