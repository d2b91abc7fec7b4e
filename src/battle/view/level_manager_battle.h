#pragma once

#include <optional>

#include "battle/sim/commands.h"
#include "battle/sim/events.h"
#include "battle/view/battle_ports.h"
#include "engine/task.h"
#include "shell/level_manager.h"

namespace game {

namespace battle {
class BattleScene;
}

// The scene controller of every fight against a wave. It runs a BattleScene for the game state's wave, and
// tells the server, the mode and the guide how it goes.
class LevelManagerBattle : public LevelManagerBase {
 public:
  static Ref<LevelManagerBattle> instance();

  // The server's result has been stored. It is shown at once, or when the battle panel has played its ending.
  static void OnReceivePveBattleRecord(bool win);
  static void ContinuePlayBattleRecord();

  void InitUIPanel() override;
  void InitializeLevel() override;
  void PreLoadUI() override;
  void StartLevel() override;
  bool StartLevelOver() override;
  void Release(bool half) override;

  bool isFirstPlay = false;
  bool UseSkillAtFirstLevel = false;  // until a dialogue has taken note of it

  void OnUpdate() override;
  void OnDestroy() override { Release(false); }

 private:
  enum class Step { Idle, Loading, Loaded, OpeningPanel, Running, Failed };

  KXTask<> OpenPanelAndStart();
  void OnCommand(const battle::Command& command);
  void OnEvent(const battle::Event& event);
  void OnPhase(const battle::Event& event);
  void JudgeFirstPlay();
  void CheckBeginnersGuide();
  void SendHeroXyToServer();
  void ReportStartFight();
  void SendBattleRecord();
  bool TryOpenDialog(battle::EmDialogueType type, int32_t monsterID = 0, Callback<> ended = {});

  Ref<battle::BattleScene> scene_;
  Ref<Node> panel_;
  Step step_ = Step::Idle;
  bool start_wanted_ = false, was_opening_ = false;
  int32_t wave_id_ = 0;           // of the campaign
  int32_t next_script_tick_ = 0;  // when the story looks at the fight again
  int32_t marked_wave_ = 0;       // the latest wave of monsters that the story has been told of
  double fight_began_ = 0;        // real time
  std::optional<bool> result_;    // whether the server counts a win; until it is shown
};

}  // namespace game
