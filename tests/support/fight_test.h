/*
 * Drives a campaign fight from its request to its end. FightToTheResult sends the start message,
 * waits for loading and plays the battle; FightStage does the same and then returns to the city.
 */
#pragma once

#include "battle/view/drawn_fight.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/main_root.h"
#include "support/game_test.h"

namespace game {

// For tests that go through a campaign fight.
class FightTest : public GameTest {
 protected:
  using GameTest::GameTest;

  void FinishLoading() {
    // Gives up after 100 rounds, so a load that hangs can't hang the test; FightToTheResult then
    // throws if no fight stands.
    for (int i = 0; i < 100 && GameStateManager::Instance().IsLoading(); ++i) Settle();
  }
  void ConfirmTeam() {
    Tap("fightFomationBtn");
    Frames(5);
    Settle();
    FinishLoading();
  }
  void FightStage(int32_t wave) {  // from the city, and back there
    FightToTheResult(wave);
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
    FinishLoading();
  }
  void FightToTheResult(int32_t wave) {
    WarCGMessage::CG_War_Start(/*isFast=*/0, wave, /*num=*/1);
    Frames(5);
    Settle();
    FinishLoading();
    if (!GameStateManager::Instance().IsInPveBattle()) throw GameError(Join("no fight begins at ", wave));
    PlayFight();
  }
  void PlayFight() {
    battle::BattleScene& scene = *World::Current().FindComponent<battle::BattleScene>();
    scene.PlayAutomatically();
    Main::SetGameSpeed(4);
    for (int i = 0; i < 1000 && !scene.Sim().IsOver(); ++i) {
      Frames(10);
      if (IsShown("DialoguePanel")) Tap("DialoguePanel");
    }
    // Gives whatever follows the end of the simulation 300 frames and 20 settles to appear.
    for (int i = 0; i < 20; ++i) {
      Frames(15);
      Settle();
    }
  }
};

}  // namespace game
