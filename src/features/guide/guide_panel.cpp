/*
 * Puts the guide's current step on the screen and leaves the pointing itself to GuidePointerCtrl.
 * SetGuide remembers the step in step_ and starts its delay; OnUpdate counts countdown_ down, and
 * ShowGuide then plays the dialogue, opens the step's panel and passes the step to the pointer.
 * ShowCurrentStep does nothing if step_ is already the current step, so it may be called
 * repeatedly. While open, the panel fills the GuideScreen slot, through which other code reaches
 * it.
 */
#include "data/guide/dialogue_logic.h"
#include "engine/scene/world.h"
#include "enums/guide.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/guide_pointer.h"
#include "features/guide/public/guide_engine.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/BeginnersGuidePanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/UIBattlePausePanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"

namespace game::guide {
namespace {

enum : int32_t { kTapNeverEnds = 1, kTapEndsGroup = 2 };  // a step's isForced

// Shows the guide's current step.
class BeginnersGuidePanel : public PanelOf<panels::BeginnersGuidePanel>, public GuideScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<GuideScreen>::Fill(*this));
    // Restores the mask if the panel reopens during the delay of a step that is still current. The
    // order of the tests matters: a running countdown means that step_ is set, and IsDragStep
    // dereferences it.
    maskBg->SetActive(countdown_ > 0 && step_ == GetCurGuideTemplate() && !IsDragStep());
    ShowCurrentStep();
  }

  // A step's delay outlasts the panel's closing.
  void OnClose() override {
    guidePointer->OnClose();
    if (countdown_ > 0) return;
    // With step_ cleared, the same step is shown afresh when the panel opens again. During a delay
    // it is kept together with its countdown.
    if (const auto step = std::exchange(step_, nullptr)) DialogueLogic::FinishIfCurrent(step->GuideText);
  }

  void ShowCurrentStep() override {
    const auto step = GetCurGuideTemplate();
    if (!step) return LogInfo("guideTmpl is null");
    if (step != step_) SetGuide(*step);
  }

  void RestUntilSaved() override {
    // The pointer goes but the mask stays on, so nothing is pointed at while the screen remains
    // covered.
    guidePointer->Hide();
    maskBg->SetActive(true);
  }

  void HideMovingFinger() override { guidePointer->HideMovingFinger(); }
  // True means that the key has been used up. A panel that may be closed comes first, then a free
  // screen gives the key back, and otherwise the pointer gets it, even if it finds nothing to
  // close.
  bool PressBackKey() override {
    const auto closer = PanelToClose();
    if (closer) {
      closer->CloseClick();
      return true;
    }
    // While it points at nothing, the screen is free, and with it the key. The first steps need their
    // screens.
    if (!maskBg->IsActive() && BeginnersGuideLogic::IsPlayerFree()) return false;
    guidePointer->PressBackKey();
    return true;
  }
  bool IsPointing() const override { return guidePointer->IsPointing(); }
  Ref<Node> GetBeginnerUIClickArea() override { return node().FindInTree("clickArea"); }

  void OnUpdate() override {
    if (countdown_ <= 0) return;
    // Only a step with both flags at 1 counts in game time, which follows the game's clock; the
    // others count real time and so run on through a pause.
    const bool in_game_time = step_->isPause == 1 && step_->isPauseTime == 1;
    countdown_ -= in_game_time ? world().Clock().delta : world().Clock().real_delta;
    if (countdown_ <= 0) ShowGuide();
  }

  // A tap that comes before the hand is seen, such as the second of two quick ones, is not one beside its
  // target.
  void OnBgClicked() {
    const auto step = GetCurGuideTemplate();
    if (!step || !IsPlaying() || !guidePointer->WasSeen()) return;
    // A step marked 2 always ends here and one marked 1 never does. Any other value leaves it to
    // the group, which ends unless it is a forced newbie guide.
    const bool ends = step->isForced == kTapEndsGroup ||
                      (step->isForced != kTapNeverEnds && !Machine()->curGroup().group->isNewbieForcedGuide);
    if (!ends) return guidePointer->PlayFocusEffect();
    Machine()->FinishNoneForcementGuideImmediately(step->isForced == kTapEndsGroup);
  }

  void OnClickSkipBtn() { SkipGuide(); }

 private:
  Ref<UIPanelCtrlBase> PanelToClose() const {
    const UIPanelManager& panels = UIPanelManagerLocal::Instance();
    // The order is the priority: the pause panel in a battle, then the large function card if the
    // step waits for its closing, and last the top panel of a fight in which nothing is pointed
    // at.
    const Ref<UIPanelCtrlBase> pause = panels.TryGetPanel(std::string(panels::UIBattlePausePanel));
    if (pause && pause->isUIActive()) return pause;
    const auto step = GetCurGuideTemplate();
    const Ref<UIPanelCtrlBase> card = panels.TryGetPanel(std::string(panels::OpenFunctionShinePanel));
    if (card && step && FinishEventOf(*step) == EmGuideEvent::NewFunctionOpenTipFinished) return card;
    // What the step waits for may never come, and a fight can always be left.
    const bool leaves_fight = !guidePointer->IsPointing() && GameStateManager::Instance().IsInPveBattle();
    return leaves_fight ? panels.GetTopPanel() : nullptr;
  }
  bool IsDragStep() const { return PresentationOf(*step_) == EmGuidePresentation::SkillDragging; }

  void SetGuide(const GuideStep& tmpl) {
    constexpr float kOneFrame = 0.001f;
    step_ = &tmpl;
    // The second argument is a delay, except for the event whose hero it names.
    const bool names_hero = OpenEventOf(tmpl) == EmGuideEvent::MountPointAppearAndHaveHero;
    // The table gives milliseconds, so 1500 becomes 1.5 seconds.
    countdown_ = names_hero ? 0 : static_cast<float>(tmpl.openArgument2) / 1000;
    // A drag step has at least a tiny delay, so ShowGuide runs from a later OnUpdate and not
    // inside this call.
    if (IsDragStep()) countdown_ = std::max(countdown_, kOneFrame);
    if (countdown_ <= 0) return ShowGuide();
    guidePointer->Hide();
    maskBg->SetActive(!IsDragStep());
  }

  void ShowGuide() {
    const GuideStep& step = *step_;
    const bool is_tip = PresentationOf(step) == EmGuidePresentation::Tip;
    // A tip step has its dialogue in a field of its own.
    DialogueLogic::PlayDialog(is_tip ? step.tipDialogID : step.GuideText, step.isPause == 1,
                              ReleaseHeldResult);
    OpenPanelOfStep(step.triggerToOpen);
    guidePointer->SetData(step);
  }

  Field<GuidePointerCtrl> guidePointer{"guidePointer"};
  Field<Node> maskBg{"maskBg"};
  Ptr<const GuideStep> step_;
  float countdown_ = 0;
};

const PanelClass<BeginnersGuidePanel, &BeginnersGuidePanel::OnBgClicked, &BeginnersGuidePanel::OnClickSkipBtn>
    kGuidePanel(panels::BeginnersGuidePanel);
const PanelSample kGuideSample(panels::BeginnersGuidePanel, {.before = [] {
                                 constexpr int32_t kFirstRecruit = 220, kPlayhouse = 4;
                                 TestOpenAGuide(kFirstRecruit, kPlayhouse);
                               }});

}  // namespace
}  // namespace game::guide
