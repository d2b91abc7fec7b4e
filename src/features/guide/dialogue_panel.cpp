/*
 * Puts the current line of a dialogue on screen and goes from one line to the next. DialogueLogic
 * holds the dialogue and its index; SetData looks up the row at that index, ShowOnly turns on the
 * view that suits its type, and ShowLine fills that view. The back key is passed to the view as a
 * tap, while OnWordsClicked raises the shared index and either shows the next row or finishes the
 * dialogue. Lines of the EliteCopy kind are spoken by another screen, and the panel closes itself
 * once that screen is gone.
 */
#include "battle/view/level_manager_battle.h"
#include "data/guide/dialogue_logic.h"
#include "data/open_panels.h"
#include "engine/draw/texture.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/dialogue_views.h"
#include "features/guide/public/elite_dialogue_box.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/DialoguePanel.h"
#include "panels/SceneUIPanelCity.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"

namespace game::guide {
namespace {

// The first stage's hint about skills is not shown to one who has found them by himself.
bool TakeSkillOfFirstLevel() {
  // Asking also clears the flag, so one use of a skill drops one hint at most. Outside a fight the
  // answer is false.
  const Ref<LevelManagerBattle> fight = LevelManagerBattle::instance();
  return fight && std::exchange(fight->UseSkillAtFirstLevel, false);
}

// Shows the line that DialogueLogic points at.
class DialoguePanel : public PanelOf<panels::DialoguePanel>, public DialogueScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<DialogueScreen>::Fill(*this));
    if (!DialogueLogic::IsPlaying()) {
      LogInfo("there is no dialogue to show");
      return ClosePanel();
    }
    if (DialogueLogic::pauseGame()) Keep(PauseGame());
    SetData(*DialogueLogic::curDialogue());
  }

  void OnClose() override {
    // With no kind given, all four views go dark and the EliteDialogueBox is told to hide its line
    // too.
    ShowOnly(std::nullopt);
    // A panel that is released has no place in its manager any more, and its scene is ending.
    if (std::exchange(closed_city_overlay_, false) && GameStateManager::Instance().IsIn(GameState::GS_CITY) &&
        uimgr().TryGetPanel(PanelID()))
      Open(panels::SceneUIPanelCity);
  }

  // A screen that speaks lines itself may close before they are heard.
  void OnUpdate() override {
    if (speaks_elsewhere_ && !ScreenSlot<EliteDialogueBox>::Get()) ClosePanel();
  }

  // The back key goes on like a tap.
  void CloseClick() override {
    const auto dialogue = DialogueLogic::curDialogue();
    const auto line =
        dialogue ? DialogueLogic::GetDialogueTemplateVOByIndex(dialogue->curContentIndex) : nullptr;
    if (!line) return ClosePanel();
    switch (DialogueKind{line->dialogueType}) {
      // The first press may only complete the typing. If the line offers answers the key goes no
      // further, since one of them has to be picked.
      case DialogueKind::Speaker: return dialogueShowCtrl->OnWordsClicked();
      case DialogueKind::Storytelling: return storytellingCtrl->OnStoryClicked();
      case DialogueKind::SideTip: return dialogueShowTipsCtrl->OnWordsClicked();
      case DialogueKind::Texture: return dialogueShowType3->OnWordsClicked();
      // These hold nobody up: the key leaves the screen in which they stand, or what lies on it.
      case DialogueKind::EliteCopy: {
        const auto top = UIPanelManagerLocal::Instance().GetTopPanel();
        // A dialog open inside the top panel is left first; the panel itself gets the key only
        // when there was none to leave.
        if (top && !InnerDialog::LeaveOpen(top->node())) top->CloseClick();
        return;
      }
    }
  }

  void OnWordsClicked() override {
    const auto dialogue = DialogueLogic::curDialogue();
    if (!dialogue) return ClosePanel();  // it went with a lost login
    // Worked out before the index moves and before the dialogue may be finished, so that the event
    // still speaks of the line just heard: dialogue 202 at step 3 gives 20203.
    const int32_t finished = dialogue->dialogueID * 100 + dialogue->curStep();
    // lastContentIndex is itself still shown; the dialogue ends only when the index has passed it.
    if (++dialogue->curContentIndex > dialogue->lastContentIndex) {
      DialogueLogic::FinishDialogImmediatly(true);
    } else {
      SetData(*dialogue);
    }
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DialogueFinishAWord, finished);
  }

 private:
  void SetData(const DialogueContentGroup& dialogue) {
    const auto line = DialogueLogic::GetDialogueTemplateVOByIndex(dialogue.curContentIndex);
    if (!line) return;
    const DialogueKind kind{line->dialogueType};
    // The kind is tested first because TakeSkillOfFirstLevel uses up its flag; any other kind of
    // line must leave it set. A hint dropped here sets no marker either.
    if (kind == DialogueKind::SideTip && TakeSkillOfFirstLevel()) {
      ShowOnly(std::nullopt);
      return ScreenSlot<GuideScreen>::Call(&GuideScreen::HideMovingFinger);
    }
    if (kind != DialogueKind::SideTip && kind != DialogueKind::EliteCopy) DialogueLogic::PlayStart();
    ShowOnly(kind);
    ShowLine(*line);
    constexpr int32_t kMarkerOfLine = 10000;  // the markers of dialogues end in four zeros
    // A line with ID 202 sets the marker 2020000.
    MarkDialogueReached(line->ID * kMarkerOfLine);
  }

  void ShowLine(const DialogueTemplateVO& line) {
    switch (DialogueKind{line.dialogueType}) {
      case DialogueKind::Speaker: return dialogueShowCtrl->SetData(line);
      case DialogueKind::SideTip: return dialogueShowTipsCtrl->SetTips(line);
      case DialogueKind::Texture: return dialogueShowType3->SetTips(line);
      case DialogueKind::Storytelling:
        if (GameStateManager::Instance().IsIn(GameState::GS_CITY)) {
          // Remembered until OnClose, which opens the overlay again if the player is still in the
          // city.
          closed_city_overlay_ = true;
          CloseLocalPanel(panels::SceneUIPanelCity);
        }
        return storytellingCtrl->Show(line);
      case DialogueKind::EliteCopy:
        // The box has no view in this panel, so it is handed the same call that the views here
        // make when a tap goes on.
        return ScreenSlot<EliteDialogueBox>::Call(&EliteDialogueBox::ShowDialogue, line,
                                                  Callback<>(&Scope(), DialogueLogic::OnPanelClicked));
    }
  }

  void ShowOnly(std::optional<DialogueKind> kind) {
    // An empty kind equals none of these values, which is how std::nullopt hides everything.
    dialogueShowCtrl->node().SetActive(kind == DialogueKind::Speaker);
    storytellingCtrl->node().SetActive(kind == DialogueKind::Storytelling);
    dialogueShowTipsCtrl->node().SetActive(kind == DialogueKind::SideTip);
    dialogueShowType3->node().SetActive(kind == DialogueKind::Texture);
    speaks_elsewhere_ = kind == DialogueKind::EliteCopy;
    if (!speaks_elsewhere_) ScreenSlot<EliteDialogueBox>::Call(&EliteDialogueBox::HideDialogue);
  }

  Field<DialogueShowCtrl> dialogueShowCtrl{"dialogueShowCtrl"};
  Field<DialogueShowTipsCtrl> dialogueShowTipsCtrl{"dialogueShowTipsCtrl"};
  Field<DialogueStorytellingCtrl> storytellingCtrl{"storytellingCtrl"};
  Field<DialogueShowTypeThree> dialogueShowType3{"dialogueShowType3"};
  bool closed_city_overlay_ = false, speaks_elsewhere_ = false;
};

const PanelClass<DialoguePanel> kDialoguePanel(panels::DialoguePanel);
// OnOpen closes the panel at once when no dialogue is playing, so the sample has to start one
// beforehand.
const PanelSample kDialogueSample(panels::DialoguePanel,
                                  {.before = [] { DialogueLogic::PlayDialog(202, false); }});

}  // namespace
}  // namespace game::guide
