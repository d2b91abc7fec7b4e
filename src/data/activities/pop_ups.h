#pragma once

#include "data/activities/activity_screens.h"
#include "data/guide/dialogue_logic.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"

namespace game {

// Whether something may come now that the player hasn't asked for. Lessons, dialogues and the cards of new
// functions, which lead away, come first.
inline bool MayPopUp() {
  return !BeginnersGuideLogic::IsTeaching() && !DialogueLogic::IsPlaying() &&
         !ScreenSlot<FunctionShineScreen>::Get();
}

}  // namespace game
