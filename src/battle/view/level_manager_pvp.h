#pragma once

#include "battle/view/boss_talk.h"
#include "data/pvp/replay_scene.h"
#include "engine/task.h"
#include "shell/level_manager.h"

namespace game {

namespace replay {
class ReplayScene;
struct Event;
}  // namespace replay

// The scene controller of every replayed fight. It runs a ReplayScene for the stored record, opens the
// overlay and, at the end, the result.
class LevelManagerPVP : public LevelManagerBase, public PvpReplayScene {
 public:
  static Ref<LevelManagerPVP> instance();

  void InitUIPanel() override;
  void InitializeLevel() override;
  void PreLoadUI() override;
  void StartLevel() override;
  bool StartLevelOver() override;
  void Release(bool half) override;
  void OnUpdate() override;
  void OnDestroy() override { Release(false); }

  void Replay() override;  // the same fight once more, from a result screen
  void JumpToFight() override;

 private:
  enum class Step { Idle, Loading, Loaded, OpeningPanel, Running, Failed };

  KXTask<> OpenPanelAndStart();
  void OnEvent(const replay::Event& event);
  bool GuideTakesOver() const;
  void TellGuide(int32_t skillId) const;
  void ReportDifference(const replay::Event& event) const;
  void TalkAsBoss(const replay::Event& event);
  void ShowEnd();

  Ref<replay::ReplayScene> scene_;
  Shared<Record> slot_;  // holds the ScreenSlot of the replayed fight
  Step step_ = Step::Idle;
  bool start_wanted_ = false, guided_ = false, ended_ = false;
  double ended_at_ = 0;  // real time
  replay::BossTalk boss_talk_;
};

}  // namespace game
