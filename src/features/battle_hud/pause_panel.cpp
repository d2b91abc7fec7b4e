#include "data/pvp/fight.h"
#include "engine/ui/sprite.h"
#include "features/battle_hud/hud_part.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/UIBattlePausePanel.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/tokens.h"
#include "tables/rules/waves.h"

namespace game::battle_hud {
namespace {

// Pauses a fight. The player may switch sounds, go on, begin anew or leave.
class UIBattlePausePanel : public PanelOf<panels::UIBattlePausePanel> {
 public:
  void OnOpen() override {
    pause_ = PauseGame();
    // Before the very first fight is won, the player has neither heroes nor a city.
    leave_->SetActive(GameStateManager::Instance().WaveID != kTutorialWave);
    ShowSwitches();
  }
  void OnClose() override { pause_ = nullptr; }

  void OnMusicBtnClicked() {
    AudioMgr::SetMusicOn(!AudioMgr::IsMusicOn());
    ShowSwitches();
  }

  void OnSoundBtnClicked() {
    AudioMgr::SetVoiceOn(!AudioMgr::IsVoiceOn());
    ShowSwitches();
  }

  void OnContinueGame() { ClosePanel(); }
  void OnRestartGame() { CloseAndDo(CommandKind::Restart); }

  void OnBackMainCity() {
    if (CloseAndDo(CommandKind::Leave)) LeaveFight();
  }

 private:
  // Returns whether there is a fight.
  bool CloseAndDo(CommandKind kind) {
    ClosePanel();
    const auto fight = battle::RunningBattle::Get();
    if (fight) fight->Do({.kind = kind});
    return static_cast<bool>(fight);
  }

  void ShowSwitches() {
    music_->SetSprite(AudioMgr::IsMusicOn() ? "ui/switch_on" : "ui/switch_off");
    sound_->SetSprite(AudioMgr::IsVoiceOn() ? "ui/switch_on" : "ui/switch_off");
  }

  Field<Node> leave_{"mainBackBtn"};
  Field<UISprite> music_{"musicOnMark"};
  Field<UISprite> sound_{"soundOnMark"};
  PauseToken pause_;
};

const PanelClass<UIBattlePausePanel, &UIBattlePausePanel::OnMusicBtnClicked,
                 &UIBattlePausePanel::OnSoundBtnClicked, &UIBattlePausePanel::OnContinueGame,
                 &UIBattlePausePanel::OnRestartGame, &UIBattlePausePanel::OnBackMainCity>
    kPausePanel(panels::UIBattlePausePanel);

}  // namespace
}  // namespace game::battle_hud
