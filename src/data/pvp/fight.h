#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/request_sink.h"
#include "protocol/arena.h"
#include "shell/game_state.h"

namespace game {

enum class BattleType : int32_t;
enum class EmPVPType : int32_t;

// Where a fight leads back to: the scene in which it was begun, and there the mode's panel as it was left.
struct WayBack {
  std::string_view panel = {};
  Args args = {};                        // in place of those with which it was open
  std::string_view below = {};           // the screen below it, if that was not open
  int32_t function = 0;                  // one that may be taken from the player; the panel then stays closed
  std::optional<SceneStart> scene = {};  // another than the one of the beginning
};

// A fight from its request to its result, whether it is played, computed by the server or shown once more.
struct Fight {
  BattleType type{-1};  // the mode, as tables and rules name it; -1 for none
  EmPVPType pvpType{};  // the kind of a computed fight, which its answer does not say
  WayBack back = {};
  std::vector<Shared<ArenaEmbattleInfo>> team = {};  // plays in place of the player's line-up
  std::string report = {};                           // the key of an earlier fight that is only shown
  std::optional<bool> isWon = {};                    // of a report, where its list tells more than the answer

  // As the rival's row showed him, for the panel that tells of a gained rank.
  struct Opponent {
    int64_t power = 0;
    int32_t rank = 0, image = 0;
  };
  Opponent opponent = {};

  // The campaign's stage, and its level's stars before, from which the map counts up.
  struct Stage {
    int32_t waveID = 0, stars = 0;
  };
  std::optional<Stage> stage = {};
  int32_t trial = 0;  // the difficulty step that is tried on the campaign's second page

  bool IsReport() const { return !report.empty(); }
};

const Fight& CurrentFight();  // asked for or running
Fight& LastFight();           // the one that was left last, for the scene after it

// Makes the fight the current one; pass the result to the sender of its request. A refused or lost request
// drops it, and then calls `failed`. Whatever the fight shows at its end, LeaveFight() is the way on.
//
//   ClubCGMessage::CG_ClubBoss_battle(boss, heroes, true,
//                                     BeginFight({.type = BattleType::CLUBBOSS_BATTLE,
//                                                 .back = {panels::ClubWorldBossUIPanel}}));
[[nodiscard]] RequestEnded BeginFight(Fight fight, std::function<void()> failed = {});
void PrepareFight(Fight fight);  // for one that the server starts by itself

// Back to where the fight was begun, or at least to the city.
void LeaveFight();

// For the scenes: a fight runs from its scene's start until a scene without one starts. A played one that
// nobody prepared has only its type.
void EnterFight(std::optional<BattleType> played);
void EndFight();

}  // namespace game
