#include "data/pvp/fight.h"
#include "engine/animation/easing.h"
#include "engine/app_events.h"
#include "engine/draw/spares.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "engine/ui/sprite.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "features/battle_hud/battle_effects.h"
#include "features/battle_hud/posted_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/BattlePanel.h"
#include "panels/UIBattlePausePanel.h"
#include "shell/game_state.h"
#include "shell/main_root.h"
#include "shell/menu_screen.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/tokens.h"

namespace game::battle_hud {
namespace {

// Hands the fight's events to its parts, and holds the speed and pause buttons.
class UIBattlePanel : public PanelOf<panels::BattlePanel>, public battle::BattleHud, public MenuScreen {
 public:
  UIBattlePanel() { motion = PanelMotion::None; }

  void OnOpen() override {
    parts_ = node().GetComponentsInChildren<HudPart>(Inactive::Include);
    content_->SetActive(HasFight());
    effects_->node().SetActive(HasFight());
    if (!HasFight()) return;
    Keep(ScreenSlot<battle::BattleHud>::Fill(*this));
    Keep(ScreenSlot<MenuScreen>::Fill(*this));
    if (AppEvents::Exists())
      AppEvents::Current().focused.Add(Callback<bool>(&Scope(), [this](bool focused) { OnFocus(focused); }));
    Init();
    MakeRoom();
  }

  void OnClose() override {
    club_pause_ = nullptr;
    Main::SetGameSpeed(1);
  }

  void OnLateUpdate() override {
    if (HasFight() && content_->IsActive()) return Refresh();
    // The parts hold handles of a fight that is gone, until the panel is opened for another.
    content_->SetActive(false);
    effects_->node().SetActive(false);
  }

  bool CloseMenu() override {
    if (!HasFight()) return false;
    const bool was_paused = club_pause_panel_->IsActive(), had_help = posted_->IsHelpOpen(),
               had_menu = Fight().SelectedPost().has_value();
    if (was_paused) OnContinueGame();
    posted_->onPopCloseBtnClick();
    Fight().SelectPost(std::nullopt);
    return was_paused || had_help || had_menu;
  }

  void CloseClick() override {
    if (!HasFight()) return ClosePanel();
    if (CloseMenu()) return;
    if (club_pause_) return OnContinueGame();
    IsDeploying(Sim()) ? posted_->onBackBtnClick() : OnPauseGame();
  }

  void OnBattleEvent(const battle::Event& event) override {
    if (event.kind == EventKind::Restarted) return Init();
    if (event.kind == EventKind::Refused) Explain(static_cast<Refusal>(event.id));
    if (event.kind == EventKind::FightCalled || event.kind == EventKind::BattleEnded) Interrupt();
    if (event.kind == EventKind::PhaseChanged) ApplySpeed();
    for (HudPart* part : parts_) part->OnBattleEvent(Sim(), event);
  }

  void OnPostSelected(std::optional<int32_t> post) override {
    for (HudPart* part : parts_) part->OnPostSelected(Sim(), post);
  }

  bool HoldBackResult() override { return effects_->HoldBackResult(); }

  void OnGameSpeed() {
    if (speed_ == 1 && !CheckFunction(EmFunctionID::PveSpeedDouble)) return;
    kChosenSpeed.Set(speed_ > 1 ? 1 : 2);
    ApplySpeed();
  }

  void OnPauseGame() {
    if (!Sim().IsFighting() || !CheckFunction(EmFunctionID::BattlingPause)) return;
    Interrupt();
    if (!GameStateManager::Instance().IsIn(GameState::GS_CLUB_PVE)) return Open(panels::UIBattlePausePanel);
    club_pause_ = PauseGame();
    club_pause_panel_->SetActive(true);
  }

  // The three buttons of the club's pause, which is a part of this panel.
  void OnContinueGame() {
    club_pause_ = nullptr;
    club_pause_panel_->SetActive(false);
  }

  void OnRestartGame() {
    OnContinueGame();
    Fight().Do({.kind = CommandKind::Restart});
  }

  void OnBackMainCity() {
    OnContinueGame();
    Fight().Do({.kind = CommandKind::Leave});
    LeaveFight();
  }

 private:
  static bool HasFight() { return static_cast<bool>(battle::RunningBattle::Get()); }
  static const BattleWorld& Sim() { return Fight().Sim().World(); }

  void Init() {
    // These two show the button, here as in replays. PveSpeedDouble allows this panel to use it.
    has_speed_ = IsFunctionOpen(EmFunctionID::BattleSpeedUp) && IsFunctionShown(EmFunctionID::SpeedDouble);
    has_pause_ = IsFunctionShown(EmFunctionID::BattlingPause);
    is_away_ = false;
    ApplySpeed();
    for (HudPart* part : parts_) part->Init(Sim());
    Refresh();
  }

  // What shows for the first time in the middle of the fight should not have to ask for memory.
  void MakeRoom() {
    Spares::Prepare(node());
    for (UILabel* label : node().GetComponentsInChildren<UILabel>(Inactive::Include)) {
      const std::string text = label->Text();
      if (text.size() < kUsualText.size()) label->SetText(kUsualText);
      label->SizeWithin(0);
      label->PrintedSize();
      label->SetText(text);
    }
    for (UIBox* box : node().GetComponentsInChildren<UIBox>(Inactive::Include)) box->HeightFor(0);
  }

  void Refresh() {
    const BattleWorld& sim = Sim();
    ShowContent(IsDeploying(sim) || sim.IsFighting() || effects_->IsStartEffectOver(sim));
    speed_button_->node().SetActive(has_speed_ && !IsDeploying(sim));
    pause_button_->SetActive(has_pause_ && !IsDeploying(sim));
    for (HudPart* part : parts_) part->Refresh(sim);
    FitBottomRow();
    if (is_away_) PauseUnattended();
  }

  // Hidden rather than inactive, so that the layout is ready when it comes back. The bars slide in then.
  void ShowContent(bool shown) {
    content_->SetUiHidden(!shown);
    shown_seconds_ = shown ? shown_seconds_ + world().Clock().real_delta : 0;
    const float away = 1 - Ease(Easing::EaseOut, Ratio(shown_seconds_, kSlideSeconds));
    const Vec2 up{0, kSlideWay * away}, down{0, -kSlideWay * away};
    bottom_->SetSunk(down, down);
    for (UIWidget* bar : {&*top_, &*pace_}) bar->SetSunk(up, up);
  }

  // A large team shrinks the cards and skills rather than pushing them off the screen.
  void FitBottomRow() {
    const float needed = cards_->Width() + skills_->Width();
    const float zoom = needed > 0 ? Ratio(bottom_->Width() - kManaRoom, needed) : 1;
    if (zoom <= 0 || zoom == cards_->zoom) return;
    for (UIWidget* group : {&*cards_, &*skills_}) group->Set("zoom", zoom);
  }

  void Interrupt() {
    for (HudPart* part : parts_) part->Interrupt();
    Fight().HideAim();
    Fight().SelectPost(std::nullopt);
  }

  void OnFocus(bool focused) {
    is_away_ = !focused;
    if (!focused && HasFight()) Interrupt();
  }

  // A fight that has not begun yet, or that a lesson holds, pauses when it goes on.
  void PauseUnattended() {
    if (!Sim().IsFighting() || !IsFunctionOpen(EmFunctionID::BattlingPause) || world().pauses.Held()) return;
    is_away_ = false;
    OnPauseGame();
  }

  // The button shows the choice from the start, but only the fighting itself is sped up.
  void ApplySpeed() {
    speed_ = has_speed_ && IsFunctionOpen(EmFunctionID::PveSpeedDouble) ? kChosenSpeed.Get() : 1;
    speed_label_->SetText(Join("×", speed_));
    speed_button_->SetSprite(speed_ > 1 ? "ui/round_gold" : "ui/round_paper");
    Main::SetGameSpeed(Sim().IsFighting() ? static_cast<float>(speed_) : 1);
  }

  static constexpr PreferEntry<int32_t> kChosenSpeed{"BattleSpeed", 1};
  static constexpr std::string_view kUsualText = "000,000/000,000";
  static constexpr float kManaRoom = 376;
  static constexpr float kSlideSeconds = 0.4f, kSlideWay = 140;

  Field<Node> content_{"BattleUIContentRoot"};
  Field<BattleEffects> effects_{"BattleUIEffectRoot"};
  Field<UIBattlePostedPanel> posted_{"postPanel"};
  Field<UISprite> speed_button_{"gameSpeedGo"};
  Field<UILabel> speed_label_{"gameSpeed"};
  Field<Node> pause_button_{"pauseGameGo"};
  Field<Node> club_pause_panel_{"clubFbPausePanel"};
  Field<UIWidget> top_{"battleInfo"};
  Field<UIWidget> pace_{"paceButtons"};
  Field<UIWidget> bottom_{"bottomRow"};
  Field<UIWidget> cards_{"heroList"};
  Field<UIWidget> skills_{"skillTable"};

  std::vector<HudPart*> parts_;  // they live as long as the panel
  PauseToken club_pause_;
  int32_t speed_ = 1;
  float shown_seconds_ = 0;
  bool has_speed_ = false, has_pause_ = false;
  bool is_away_ = false;  // the player, in another window, and the fight hasn't been paused for that
};

const PanelClass<UIBattlePanel, &UIBattlePanel::OnGameSpeed, &UIBattlePanel::OnPauseGame,
                 &UIBattlePanel::OnContinueGame, &UIBattlePanel::OnRestartGame,
                 &UIBattlePanel::OnBackMainCity>
    kBattlePanel(panels::BattlePanel);
const PanelSample kBattleSample(panels::BattlePanel, {.before = [] {
                                  GameStateManager::Instance().StartFight(SceneStart::Battle,
                                                                          BattleType::NORMAL_BATTLE, 10103);
                                }});

}  // namespace
}  // namespace game::battle_hud
