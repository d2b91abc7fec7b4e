/*
 * Plays the scripted scenes at the beginning of the game: the intro video, the awakening, the
 * opening of the tutorial's fight and the text before the first stage. Each is a panel whose parts
 * are chained by callbacks, so that the end of a dialogue, an animation or a delay starts the next
 * part. The last part closes the panel and, depending on the scene, starts a fight or enters the
 * game. EnterTutorial chooses between the awakening and the tutorial's wave by a stored
 * preference.
 */
#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/guide/dialogue_logic.h"
#include "engine/draw/camera.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/city/public/main_city.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/dialogue_views.h"
#include "features/guide/public/guide_engine.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/BattlePanel.h"
#include "panels/PlayIntroVideoPanel.h"
#include "panels/StorytellingPanel.h"
#include "panels/TorvekVSMalrunPanel.h"
#include "panels/WakeUpInPalacePanel.h"
#include "platform/video_player.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rules/waves.h"
#include "widgets/scene/blur_filter.h"

namespace game::guide {
namespace {

// A text that leads into the first stage.
class StorytellingPanel : public PanelOf<panels::StorytellingPanel> {
 public:
  void OnOpen(std::string text, bool fadesIn) override {
    text_ = text;
    // Without the fade there is no tween whose end could be awaited, so its handler is called
    // directly.
    if (!fadesIn) return OnBgTweenerFinished();
    labelText->node().SetActive(false);
    // This also tells OnClick that the text is not there yet, so taps during the fade do nothing.
    closeTip->SetActive(false);
    bgTweener->onFinished.Assign(this, &StorytellingPanel::OnBgTweenerFinished);
    bgTweener->PlayForward();
    bgTweener->ResetToBeginning();
  }

  // The stage would be left without the guide's hand.
  void CloseClick() override { BeginnersGuideLogic::IsBeginnersGuideFinished() ? ClosePanel() : OnClick(); }

  void OnClick() {
    // A tap that is used up by completing the text goes no further; it takes another one to start
    // the battle.
    if (!closeTip->IsActive() || FinishTyping(*labelText)) return;
    if (BeginnersGuideLogic::IsBeginnersGuideFinished())
      return LogWarning("StoryTellingPanel.OnClick: unhandled");
    ClosePanel();
    BattleFieldDataCenter::StartFirstBattle();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::GamePrologueFinished);
  }

 private:
  void OnBgTweenerFinished() {
    closeTip->SetActive(true);
    labelText->node().SetActive(true);
    TypeText(*labelText, text_);
  }

  Field<UILabel> labelText{"labelText"};
  Field<TweenAlpha> bgTweener{"bgTweener"};
  Field<Node> closeTip{"closeTip"};
  std::string text_;
};

constexpr PlayerPreferEntries::Bool kHasWokenUp{"HasWokenUp"};

// Words in the dark, eyes that open, and then the tutorial.
class WakeUpInPalacePanel : public PanelOf<panels::WakeUpInPalacePanel> {
 public:
  void OnOpen() override {
    blackScreen->SetActive(true);
    openEyeAnima->SetActive(false);
    city::ShowStage(true);
    DialogueLogic::PlayDialog(blackScreenDlgId, false, {&Scope(), [this] { OnBlackScreenDlgPlayEnd(); }});
    if (const Ref<Camera> camera = Camera::Main()) {
      // OnClose only switches the filter off, so a later opening can find it on the camera and use
      // it again. Without a main camera blur_ stays empty, and the scene runs without the blur.
      blur_ = camera->node().GetComponent<BlurOptimizedMore>();
      if (!blur_) blur_ = &camera->node().AddComponent<BlurOptimizedMore>();
      blur_->SetEnabled(true);
    }
  }

  void OnClose() override {
    if (blur_) blur_->SetEnabled(false);
    // Once the game has left the login, the stage is no longer this panel's to hide.
    if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) city::ShowStage(false);
  }
  // With the login goes what it led to, and the title is in sight again.
  void OnUpdate() override {
    if (!Machine()) ClosePanel();
  }
  // Leaving the scene counts as having seen it: the preference is set and the tutorial begins.
  void CloseClick() override { OnWakeUpDlgPlayEnd(); }

  // Who taps is wide awake.
  void OnClick() {
    if (!opens_eyes_) return;
    // Without this the delayed call would still come, and it would lead to the dialogue a second
    // time.
    CancelCall(&WakeUpInPalacePanel::OnOpenEyeAnimaPlayEnd);
    openEyeAnima->SetActive(false);
    if (blur_) blur_->SetEnabled(false);
    OnCameraBlurFinished();
  }

 private:
  void OnBlackScreenDlgPlayEnd() {
    opens_eyes_ = true;
    blackScreen->SetActive(false);
    openEyeAnima->SetActive(true);
    for (UITweener* lid : openEyeAnima->GetComponentsInChildren<UITweener>()) {
      // The lids take just as long as the delayed call below, which therefore comes when they are
      // open.
      lid->duration = +openEyeTime;
      lid->PlayForward();
      lid->ResetToBeginning();
    }
    CallLater(&WakeUpInPalacePanel::OnOpenEyeAnimaPlayEnd, openEyeTime);
  }

  void OnOpenEyeAnimaPlayEnd() {
    openEyeAnima->SetActive(false);
    // Without a filter there is no animation to report its end, so the dialogue follows at once.
    if (!blur_) return OnCameraBlurFinished();
    blur_->PlayBlurAnimation({&Scope(), [this] { OnCameraBlurFinished(); }});
  }

  void OnCameraBlurFinished() {
    // Taps must do nothing from here on, or each would start the dialogue again.
    opens_eyes_ = false;
    DialogueLogic::PlayDialog(wakeUpDlgId, false, {&Scope(), [this] { OnWakeUpDlgPlayEnd(); }});
  }

  void OnWakeUpDlgPlayEnd() {
    // Set before the wave is entered, so a tutorial that is broken off begins with its fight the
    // next time.
    kHasWokenUp.Set(true);
    GuidePort::Get().EnterNewbeWave(kTutorialWave);
    ClosePanel();
  }

  Field<Node> blackScreen{"blackScreen"}, openEyeAnima{"openEyeAnima"};
  Field<int> blackScreenDlgId{"blackScreenDlgId", 0}, wakeUpDlgId{"wakeUpDlgId", 0};
  Field<float> openEyeTime{"openEyeTime", 1.5f};
  Ref<BlurOptimizedMore> blur_;
  bool opens_eyes_ = false;
};

// The scene that opens the tutorial: words, a hero who steps forward, more words, and the fight begins.
class TorvekVSMalrunPanel : public PanelOf<panels::TorvekVSMalrunPanel> {
 public:
  void OnOpen() override {
    // The battle's panel is hidden and not closed. OnClose shows it again, also when OnUpdate ends
    // the scene early.
    ShowBattlePanel(false);
    DialogueLogic::PlayDialog(beforeFightDlgId, false, {&Scope(), [this] { OnBeforeFightDlgPlayEnd(); }});
  }
  // Its veil would lie over the result.
  void OnUpdate() override {
    if (const auto fight = battle::RunningBattle::Get(); fight && fight->Sim().IsOver()) ClosePanel();
  }

  void OnClose() override { ShowBattlePanel(true); }
  void CloseClick() override {}  // the fight begins at the scene's end

 private:
  void ShowBattlePanel(bool shown) {
    if (const auto panel = uimgr().TryGetPanel(std::string(panels::BattlePanel)))
      panel->node().SetUiHidden(!shown);
  }

  void OnBeforeFightDlgPlayEnd() {
    // Scheduled before the search for a hero, so the scene goes on even without a fight or a hero.
    // The delay is a field of its own and does not wait for his arrival, so it has to suit the
    // distance to torvekMovePos.
    CallLater(&TorvekVSMalrunPanel::OnTorvekMoveEnd, torvekMoveDuration);
    const auto fight = battle::RunningBattle::Get();
    if (!fight) return;
    for (const battle::TowerCtrl& post : fight->Sim().World().posts->Towers()) {
      // The first post with a hero decides; only he steps forward.
      if (!post.myHero) continue;
      LogInfo("found hero: ", post.myHero->actorInfo.myId);
      fight->Do({.kind = battle::CommandKind::MoveGuard, .post = post.towerID, .point = torvekMovePos});
      return;
    }
  }

  void OnTorvekMoveEnd() {
    DialogueLogic::PlayDialog(torvekDlgId, false, {&Scope(), [this] { OnTorvekDialogPlayEnd(); }});
  }

  void OnTorvekDialogPlayEnd() {
    ClosePanel();
    // The fight may have ended during the dialogue, so it is asked for again and not kept from
    // before.
    if (const auto fight = battle::RunningBattle::Get()) fight->Do({.kind = battle::CommandKind::AutoStart});
  }

  Field<int> beforeFightDlgId{"beforeFightDlgId", 0}, torvekDlgId{"torvekDlgId", 0};
  Field<float> torvekMoveDuration{"torvekMoveDuration", 1};
  Field<Vec3> torvekMovePos{"torvekMovePos"};
};

// Plays the intro, and then enters the game.
class PlayIntroVideoPanel : public PanelOf<panels::PlayIntroVideoPanel> {
 public:
  void OnOpen() override { StartRoutine(PlayAfterStart()); }

 private:
  static constexpr int startWaitFrameCount = 2, endWaitFrameCount = 3;

  Routine PlayAfterStart() {
    for (int frame = 0; frame < startWaitFrameCount; ++frame) co_await NextFrame();
    // The callback is no coroutine and cannot wait for frames itself, so it starts a second
    // routine.
    VideoPlayer::PlayIntroVideo({&Scope(), [this] { StartRoutine(OnVideoPlayEnd()); }});
  }

  Routine OnVideoPlayEnd() {
    GameStateManager& game = GameStateManager::Instance();
    // A session that skipped the start-up has no game to enter.
    if (game.GetCurState() == GameState::GS_NONE) co_return;
    game.EnterGame();
    // The panel stays for 3 more frames after EnterGame, so it still covers the screen while the
    // game is being entered.
    for (int frame = 0; frame < endWaitFrameCount; ++frame) co_await NextFrame();
    ClosePanel();
  }
};

const PanelClass<StorytellingPanel, &StorytellingPanel::OnClick> kStorytellingPanel(
    panels::StorytellingPanel);
// The arguments are those of StorytellingPanel::OnOpen, in its order: the text, and whether it
// fades in.
const PanelSample kStorytellingSample(panels::StorytellingPanel, {.args = [] {
                                        return Args{TextOf("Story_FirstStage"), true};
                                      }});
const PanelClass<WakeUpInPalacePanel, &WakeUpInPalacePanel::OnClick> kWakeUpPanel(
    panels::WakeUpInPalacePanel);
const PanelClass<TorvekVSMalrunPanel> kDuelPanel(panels::TorvekVSMalrunPanel);
const PanelClass<PlayIntroVideoPanel> kIntroVideoPanel(panels::PlayIntroVideoPanel);

}  // namespace

void EnterTutorial() {
  // Only OnWakeUpDlgPlayEnd sets the preference. If the awakening was closed because the login had
  // gone, it is still unset and the scene is played again.
  if (kHasWokenUp.Get()) return GuidePort::Get().EnterNewbeWave(kTutorialWave);
  Open(panels::WakeUpInPalacePanel);
}

}  // namespace game::guide
