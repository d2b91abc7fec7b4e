/*
 * Runs one conversation at a time, with room for a single one waiting behind it. A request finds
 * its lines as a range of indices in the sorted table, becomes the current group and opens the
 * panel; its end clears the state, calls back and then starts the waiting request. A check once a
 * frame ends a dialogue whose panel is neither open nor on its way, so that the guide can't hang
 * on it.
 */
#include "data/guide/dialogue_logic.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/open_panels.h"
#include "enums/guide.h"
#include "framework/ui_context.h"
#include "panels/DialoguePanel.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/by_column.h"
#include "tables/rows/guide.h"

namespace game {
namespace {

struct DialogueRequest {
  int32_t id = 0;
  bool pause = false;
  Callback<> ended;
};

struct DialogueState {
  std::optional<DialogueContentGroup> current;
  DialogueRequest playing, waiting;
  int32_t openings = 0;  // of the panel, under way
  int32_t waveOpenDlg = -1;
};
PerLogin<DialogueState> dialogues;

const std::vector<const DialogueTemplateVO*>& SortedLines() {
  // Outlives the login: it follows the table.
  static std::vector<const DialogueTemplateVO*> lines;
  // Outlives the login, like the lines.
  static uint32_t sorted_at = 0;
  // The pointers lead into the table, so they are collected again whenever the count of table
  // loads has changed.
  if (std::exchange(sorted_at, TableLoads()) == TableLoads()) return lines;
  lines.clear();
  for (const DialogueTemplateVO& line : DialogueTemplateVODataCenter::All()) lines.push_back(&line);
  std::ranges::sort(lines, {}, &DialogueTemplateVO::ID);
  return lines;
}

void OpenDialoguePanel() {
  ++dialogues->openings;
  UIPanelManagerGlobal::Instance().OpenPanelAwait(std::string(panels::DialoguePanel)).OnCompleted([] {
    // The floor of 0 matters when an opening completes after the state was reset: a count of -1
    // would hide the next opening from Update.
    dialogues->openings = std::max(0, dialogues->openings - 1);
  });
}

void CloseDialoguePanel() { CloseGlobalPanel(panels::DialoguePanel); }

void PlayRequest(DialogueRequest request) {
  DialogueLogic::PlayDialog(request.id, request.pause, std::move(request.ended));
}

}  // namespace

Ptr<DialogueContentGroup> DialogueLogic::curDialogue() {
  return dialogues->current ? &*dialogues->current : nullptr;
}

bool DialogueLogic::pauseGame() { return dialogues->playing.pause; }

std::optional<DialogueContentGroup> DialogueLogic::GetDialogueGroupByID(int32_t dialogueID) {
  const auto& lines = SortedLines();
  const auto belongs = [=](const DialogueTemplateVO* line) { return line->dialogueID == dialogueID; };
  const auto first = std::find_if(lines.begin(), lines.end(), belongs);
  if (dialogueID < 1 || first == lines.end()) return std::nullopt;
  const auto index = static_cast<int32_t>(first - lines.begin());
  // Takes the unbroken run from the first match. If the sorted lines belong to dialogues 5, 5, 7,
  // 7, 7, then 7 gives first 2, last 4 and current 2.
  const auto count = static_cast<int32_t>(std::find_if_not(first, lines.end(), belongs) - first);
  return DialogueContentGroup{dialogueID, index, index + count - 1, index};
}

Ptr<const DialogueTemplateVO> DialogueLogic::GetDialogueTemplateVOByIndex(int32_t index) {
  return index >= 0 && index < std::ssize(SortedLines()) ? SortedLines()[index] : nullptr;
}

bool DialogueLogic::PlayDialog(int32_t dialogID, bool pauseGame, Callback<> endCallback) {
  if (dialogID < 1) return false;
  if (IsPlaying()) {
    dialogues->waiting = {dialogID, pauseGame, std::move(endCallback)};
    return false;
  }
  // Stays empty for an id without lines, which the next test sees; the callback then runs while
  // nothing plays and may start a dialogue itself.
  dialogues->current = GetDialogueGroupByID(dialogID);
  if (!IsPlaying()) {
    if (endCallback) endCallback();
    return false;
  }
  dialogues->playing = {dialogID, pauseGame, std::move(endCallback)};
  OpenDialoguePanel();
  return true;
}

void DialogueLogic::PlayStart() {
  if (IsPlaying())
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DialoguePlayStarted, dialogues->playing.id);
}

// A dialogue that the callback starts takes the place of the waiting one.
void DialogueLogic::PlayEnd(bool callback) {
  // Everything is taken out of the state before the callback runs; otherwise a dialogue started by
  // it would be queued behind the one that has just ended.
  dialogues->current.reset();
  const DialogueRequest ended = std::exchange(dialogues->playing, {});
  DialogueRequest waiting = std::exchange(dialogues->waiting, {});
  if (callback && ended.ended) ended.ended();
  // If nothing waited, the request has id 0, which PlayDialog ignores.
  if (!IsPlaying()) PlayRequest(std::move(waiting));
}

void DialogueLogic::FinishDialogImmediatly(bool callback) {
  CloseDialoguePanel();
  PlayEnd(callback);
}

void DialogueLogic::FinishIfCurrent(int32_t dialogID) {
  if (IsPlaying() && dialogues->current->dialogueID == dialogID) FinishDialogImmediatly(false);
}

void DialogueLogic::GoOnWith(int32_t dialogID, bool pauseGame) {
  // Checked before anything is touched: an unknown target ends the current dialogue as usual,
  // callback included.
  if (!GetDialogueGroupByID(dialogID)) return FinishDialogImmediatly(true);
  CloseDialoguePanel();
  // Without this PlayDialog would take the old dialogue as still playing and only queue the new
  // one. A request that already waits stays waiting.
  dialogues->current.reset();
  PlayDialog(dialogID, pauseGame, std::exchange(dialogues->playing, {}).ended);
}

void DialogueLogic::OnPanelClicked() { ScreenSlot<DialogueScreen>::Call(&DialogueScreen::OnWordsClicked); }

// The guide goes on as if all had been heard.
void DialogueLogic::Update() {
  // An opening under way counts as present, since the screen's slot is still empty then.
  if (!IsPlaying() || dialogues->openings > 0 || ScreenSlot<DialogueScreen>::Get()) return;
  DialogueContentGroup& dialogue = *dialogues->current;
  dialogue.curContentIndex = dialogue.lastContentIndex;
  const int32_t finished = dialogue.dialogueID * 100 + dialogue.curStep();  // as steps of the guide name it
  PlayEnd(true);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DialogueFinishAWord, finished);
}

void DialogueLogic::SetOpenNewWaveDlg(int32_t waveID) {
  if (const auto row = FirstBy<&WaveDialogueTemplateVO::wave>(waveID))
    dialogues->waveOpenDlg = row->waveStart;
}

// Taking the id out makes it play once; the -1 left behind is below 1 and so does nothing.
void DialogueLogic::PlayWaveOpenDlg() { PlayDialog(std::exchange(dialogues->waveOpenDlg, -1), false); }

void DialogueLogic::RemoveCurrentData() { dialogues.Reset(); }

}  // namespace game
