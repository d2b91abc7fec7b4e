/*
 * Turns a card over by narrowing its back to nothing and then widening its front. PlayTurnCardAni
 * resets both faces through InitUI before it starts the routine, so it can be called again in the
 * middle of a turn.
 */
#include "ui/widgets/motion/turn_card.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "shell/audio_manager.h"

namespace game {
namespace {

const ComponentClass<TurnCardCtrl> kTurnCardClass("TurnCardCtrl");

constexpr int32_t kTurnSound = 200012;

void ShowWidth(Node& face, float part) { face.SetScale({part, 1, 1}); }

}  // namespace

void TurnCardCtrl::InitUI() {
  // Otherwise a turn under way would go on changing the widths set below.
  StopRoutines();
  ShowWidth(*cardBack, 1);
  ShowWidth(*cardFront, 0);
}

void TurnCardCtrl::PlayTurnCardAni() {
  InitUI();
  AudioMgr::PlaySound(kTurnSound);
  StartRoutine(Turn());
}

Routine TurnCardCtrl::Turn() {
  for (float time = 0; time < TURNCARD_BACKTURN_TIME; time += world().Clock().delta) {
    // After 0.15 of the 0.3 seconds the back is at half its width.
    ShowWidth(*cardBack, 1 - time / TURNCARD_BACKTURN_TIME);
    co_await NextFrame();
  }
  // The loop ends before it draws the full time, so the end width is set here.
  ShowWidth(*cardBack, 0);
  for (float time = 0; time < TURNCARD_FRONTTURN_TIME; time += world().Clock().delta) {
    ShowWidth(*cardFront, time / TURNCARD_FRONTTURN_TIME);
    co_await NextFrame();
  }
  ShowWidth(*cardFront, 1);
}

}  // namespace game
