#pragma once

#include <optional>

#include "engine/base/shared.h"
#include "engine/base/signal.h"

namespace game {

struct DialogueTemplateVO;

// A line's dialogueType.
enum class DialogueKind : int32_t { Speaker, Storytelling, SideTip, Texture, EliteCopy };
// A choice is kind * 10000 + target.
enum class EmDialogueChoiceType : int32_t { otherDlg = 1, enterWave, finishCurDlg };

struct DialogueContentGroup {
  int32_t dialogueID = 0;
  int32_t firstContentIndex = 0, lastContentIndex = 0, curContentIndex = 0;

  int32_t curStep() const { return curContentIndex - firstContentIndex + 1; }
};

// The open dialogue panel, through its ScreenSlot.
class DialogueScreen {
 public:
  virtual ~DialogueScreen() = default;
  virtual void OnWordsClicked() = 0;
};

// Plays one conversation at a time in the dialogue panel.
class DialogueLogic {
 public:
  // Returns whether it began now. While another one plays it waits, in place of any that waited before. An id
  // without lines calls back at once; an id below 1 does nothing.
  static bool PlayDialog(int32_t dialogID, bool pauseGame, Callback<> endCallback = {});
  static bool IsPlaying() { return curDialogue() != nullptr; }
  static Ptr<DialogueContentGroup> curDialogue();
  static bool pauseGame();

  static void PlayStart();
  static void PlayEnd(bool callback);
  static void FinishDialogImmediatly(bool callback);
  static void FinishIfCurrent(int32_t dialogID);  // without its callback
  // Another dialogue takes the current one's place, and its callback.
  static void GoOnWith(int32_t dialogID, bool pauseGame);
  static void OnPanelClicked();
  // Once a frame: a dialogue whose panel was closed from outside, or never came, is over.
  static void Update();

  static std::optional<DialogueContentGroup> GetDialogueGroupByID(int32_t dialogueID);
  static Ptr<const DialogueTemplateVO> GetDialogueTemplateVOByIndex(int32_t index);

  // The dialogue of a newly reached level waits for the next battle or city scene.
  static void SetOpenNewWaveDlg(int32_t waveID);
  static void PlayWaveOpenDlg();
  static void RemoveCurrentData();
};

}  // namespace game
